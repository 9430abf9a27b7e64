/*
 * Fills a scrolling list with a cell for each available tournament, and opens a popup when a cell
 * is tapped. The list's Init pairs each instance with its game data, and the adapter passes each
 * pair to a cell's Init. The countdown then drives the cell's look through ShowState, while
 * OnClickCell works out the state for itself. The join callback travels from the list through the
 * cell to the confirmation popup.
 */
#include "ui/events/tournaments/TournamentListController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/events/EventInfoPopupController.h"
#include "ui/events/tournaments/TournamentConfirmController.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<TournamentListCellController, TournamentListController> tournamentListClasses;

void TournamentListCellController::Init(const TournamentListCellConfig& newConfig, TournamentJoinCallback join)
{
    config = newConfig;
    onJoin = std::move(join);
    SafeSetActive(content, config.tournament != nullptr);
    if (!config.tournament)
        return;
    name.Get()->SetText(Tzor::Trevane::Localize(config.tournament->nameLocId));
    ShowTournamentIcons(*config.tournament, icon, bgIcon);
    // Asking for the chest at maxWins gives the best prize that the tournament offers.
    ShowTournamentPrize(*config.tournament, config.tournament->maxWins, topPrizeCurrency, topPrizeCards);
    timer.Get()->Show(config.tournamentConfig.startTime, config.tournamentConfig.endTime,
                      [this](EventState state) { ShowState(state); });
}

// The countdown also calls ShowState when the page is opened again. The entry fee is then updated, since the player may
// have bought tickets.
void TournamentListCellController::ShowState(EventState state)
{
    // A tournament in preview keeps an active button, because a tap on it opens the event's info.
    button.Get()->SetState(state == EventState::COMPLETE ? ButtonState::DISABLED : ButtonState::ACTIVE);
    SafeSetActive(runningGroup, state == EventState::ACTIVE);
    SafeSetActive(waitingGroup, state != EventState::ACTIVE);
    if (!config.tournament)
        return;
    for (const auto& label : entryFee)
        label.Get()->SetText(TournamentManager::GetEntryFeeText(*config.tournament));
}

void TournamentListCellController::OnClickCell()
{
    if (!config.tournament)
        return;
    const TournamentConfig& instance = config.tournamentConfig;
    // Worked out at the moment of the tap, so a cell that still looks as if it is running can't
    // open the confirmation once the end time has passed.
    const EventState state = GetEventState(instance.startTime, instance.endTime);
    if (state == EventState::PREVIEW)
        OpenEventInfo(instance.gamedataId, config.tournament->nameLocId);
    // A preview also leaves here, after its info has been opened.
    if (state != EventState::ACTIVE)
        return;
    if (auto* popup = OpenPopup<TournamentConfirmController>(TournamentConfirmController::GetPath(*config.tournament)))
        popup->Init(config.tournament, instance, onJoin);
}

void TournamentListController::Init(TournamentJoinCallback onJoin)
{
    using Cell = TournamentListCellController;
    using CellConfig = Cell::TournamentListCellConfig;
    // The lambda keeps its own copy of onJoin, so cells can be filled after this method has
    // returned.
    tournamentCellConfigs.Attach<Cell>(
        scrollView, Cell::PATH, [onJoin](Cell& cell, const CellConfig& config, int) { cell.Init(config, onJoin); });

    std::vector<CellConfig> configs;
    // Without a state or a list of tournaments, SetItems gets an empty list.
    if (const auto& state = TournamentManager::Instance().Tournament(); state && state->availableTournaments)
        for (const TournamentConfig& instance : *state->availableTournaments)
            configs.push_back({FindTournamentData(instance.gamedataId), instance});
    tournamentCellConfigs.SetItems(std::move(configs));
}

} // namespace Krel::UI
