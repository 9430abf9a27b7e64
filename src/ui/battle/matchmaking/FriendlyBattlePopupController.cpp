/*
 * Init keeps the callback, fills in the default message, lists the arenas in two selectors and
 * starts the deck picker. OnClickFight reads these controls back into a Config, closes the popup
 * and passes the Config on. The index of the name selector leads straight into levelIds, so
 * SetUpStages has to extend the names and levelIds together.
 */
#include "ui/battle/matchmaking/FriendlyBattlePopupController.h"

#include "data/gamedata/Leagues.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "ui/battle/matchmaking/DeckPicker.h"
#include "ui/common/LeagueText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/controls/TextInputController.h"
#include "ui/framework/widgets/ArrowSelector.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<FriendlyBattlePopupController> friendlyBattleClasses;

void FriendlyBattlePopupController::Init(std::function<void(const Config&)> confirmed)
{
    onConfirm = std::move(confirmed);
    if (battleMessage)
        battleMessage.Get()->SetCurrentText(Localize("ID_FRIENDLY_BATTLE_DEFAULT_MESSAGE"));
    SetUpStages();
    if (deckPicker)
        deckPicker.Get()->Init();
}

void FriendlyBattlePopupController::SetUpStages()
{
    const auto gamedata = Gamedata::CurrentGamedata();
    if (!gamedata)
        return;
    const int reached = LocalPlayer::Stat().league;
    std::vector<std::string> names, numbers;
    std::string ownName, ownNumber;
    for (const Gamedata::PvpLeagueData& league : gamedata->pvpLeaguesData.items) {
        // Skipped leagues get no entry in any of the lists, so an index in a selector is not an
        // index into the game data.
        if (league.number > reached)
            continue;
        names.push_back(Localize(league.locId));
        numbers.push_back(LeagueText(league.number));
        levelIds.push_back(league.levelId);
        if (league.number == reached) {
            ownName = names.back();
            ownNumber = numbers.back();
        }
    }
    if (stageNameSelector)
        stageNameSelector.Get()->Init(std::move(names), ownName);
    if (stageNumberSelector)
        stageNumberSelector.Get()->Init(std::move(numbers), ownNumber);
}

void FriendlyBattlePopupController::OnClickFight()
{
    Config config;
    config.message = battleMessage ? battleMessage.Get()->GetCurrentText() : "";
    config.selectedDeck = deckPicker ? deckPicker.Get()->SelectedDeck() : 0;
    const int stage = stageNameSelector ? stageNameSelector.Get()->GetCurrentIndex() : -1;
    // Without a usable index the level is drawn at random. If there is no game data either,
    // levelId stays empty.
    if (stage >= 0 && stage < std::ssize(levelIds))
        config.levelId = levelIds[stage];
    else if (const auto gamedata = Gamedata::CurrentGamedata())
        config.levelId = Gamedata::GetRandomLevelID(*gamedata);

    // The callback is taken out before the popup closes, so a second click finds none, and the
    // call below needs no member of this object.
    const auto confirmed = std::exchange(onConfirm, nullptr);
    Close();
    if (confirmed)
        confirmed(config);
}

} // namespace Krel::UI
