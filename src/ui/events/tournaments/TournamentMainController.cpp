/*
 * Runs the page of a tournament that the player has entered: it shows the deck, switches between
 * the objects for battle and for completion, and starts a match, a claim or a quit. OnCreate
 * stores the manager's shared tournament, and Refresh reads its current values, so it runs again
 * when the timer ends and after a quit. Claiming requires a completed tournament and quitting one
 * that isn't. A claim ends in the callback given to Init.
 */
#include "ui/events/tournaments/TournamentMainController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "modes/MenuMode.h"
#include "ui/battle/matchmaking/SearchOpponentController.h"
#include "ui/events/EventInfoPopupController.h"
#include "ui/events/tournaments/TournamentPrizesController.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

using Tzor::Client::Model::HubScreens;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<TournamentMainController> tournamentMainClass;

void TournamentMainController::OnCreate()
{
    // If there is no manager or tournament, the member keeps its default Tournament, so the other
    // methods can still read it without a null check.
    const TournamentManager* manager = TournamentManager::Existing();
    if (!manager || !manager->Tournament())
        return;
    tournament = manager->Tournament();
    data = FindTournamentData(tournament->activeTournamentId);
    auto& events = GameEventsManager::Instance();
    events.RegisterWhileActive(GameEventsConstants::ON_KREL_MENU_FADE_IN_COMPLETE, this,
                               &TournamentMainController::PlayIdleFx);
    events.RegisterWhileActive(GameEventsConstants::ON_CURRENT_TOURNAMENT_TIMER_ENDED, this,
                               &TournamentMainController::Refresh);
    // If a draft takes 10 picks and only 7 were made, the partial draft is shown. In the other
    // cases the loadout is used, or an empty deck if there is none.
    if (tournament->completed && CountDrafted(*tournament) < GetDraftSize()) // the time ran out during the draft
        ShowDraftedDeck(*deckController.Get(), *tournament);
    else
        deckController.Get()->InitUnfiltered(tournament->loadout.value_or(UserCards()));
    Refresh();
}

// Plays nothing without a menu configuration. On another hub screen, or when no fade is running,
// the effect starts at once.
void TournamentMainController::OnEnable()
{
    // If the menu is still fading in on this page, the event at the end of the fade calls PlayIdleFx.
    if (const auto menu = MenuMode::CurrentConfig();
        menu && (menu->HubScreen != HubScreens::RANKINGS || !WindowsManager::IsFading()))
        PlayIdleFx();
}

void TournamentMainController::Init(std::function<void()> complete)
{
    onComplete = std::move(complete);
}

void TournamentMainController::Refresh()
{
    ToggleObjects(battleStateObjects, !tournament->completed);
    ToggleObjects(completedStateObjects, tournament->completed);
    // With maxWins = 12, a completed tournament shows the effect at 12 wins but not at 11. Without
    // game data the maximum is unknown, so the effect stays off.
    SafeSetActive(maxWinFx, tournament->completed && data && tournament->wins >= data->maxWins);
}

void TournamentMainController::OnTabWillBecomeInactive()
{
    // Refresh is what turns the effect on again.
    SafeSetActive(maxWinFx, false);
}

void TournamentMainController::PlayIdleFx()
{
    if (idleFx)
        idleFx.Get()->PlayEC();
}

void TournamentMainController::OnClickBattle()
{
    // Captures nothing from this page, so it can run even if the page is gone by the time a match
    // is found.
    const auto onMatchFound = [](const Tzor::Client::Model::KrelMatchFoundResponse& match) {
        if (MenuMode* menu = MenuMode::Current())
            menu->LoadIntoKrelGameMode(match, HubScreens::RANKINGS);
    };
    if (auto* search = OpenPopup<SearchOpponentController>(SearchOpponentController::TOURNAMENT_PATH))
        search->Init(nullptr, nullptr, onMatchFound, {}, true);
}

void TournamentMainController::OnClickClaim()
{
    if (!tournament->completed)
        return;
    // The callback may destroy this page, and onComplete with it. The local copy keeps the
    // function alive until the call returns.
    const auto onShown = [this] {
        if (const auto complete = onComplete)
            complete();
    };
    TournamentManager::Instance().ClaimReward(
        BeginTournamentClaim({.owner = this,
                              .chestId = "tournament",
                              .tournamentWins = tournament->wins,
                              .tournamentName = data ? Localize(data->nameLocId) : "",
                              .onShown = onShown}));
}

void TournamentMainController::OnClickQuit()
{
    if (tournament->completed)
        return;
    // The alert may still be open when the page is destroyed, so the button's action checks a
    // Handle first.
    const auto quit = [self = Engine::Handle(this)] {
        if (self)
            self.Get()->Quit();
    };
    Alert::Show({.title = Localize("ID_TOURNAMENT_RESET_TITLE"),
                 .message = Localize("ID_TOURNAMENT_RESET_TEXT"),
                 .windowActions = {quit},
                 .buttonInfo = {Localize("ID_BUTTON_CONFIRM")},
                 .uiLayer = UILayer::POPUP});
}

void TournamentMainController::Quit()
{
    // The Tournament in the reply isn't used here: Refresh reads the shared one that OnCreate
    // stored.
    TournamentManager::Instance().QuitTournament(quitting.Expect([this](const Tournament&) { Refresh(); }));
}

void TournamentMainController::OnClickInfo()
{
    if (data)
        OpenEventInfo(data->id, data->nameLocId);
}

void TournamentMainController::OnClickPrizes()
{
    // Without game data the condition gives null before OpenPopup is reached, so no empty popup
    // appears.
    if (auto* prizes = data ? OpenPopup<TournamentPrizesController>() : nullptr)
        prizes->Init(*data);
}

} // namespace Krel::UI
