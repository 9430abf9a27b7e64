// How KrelGame plays the player's cards, and passes on the plays that the server sends.

#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "net/match/PlaysAgainstBot.h"
#include "simulation/data/ParseNumber.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Model::GameTypes;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;

int KrelGame::GetSpawnDelay()
{
    return Existing() ? Gamedata::ConstantWrapper().GetSpawnDelayTicks() : 0;
}

void KrelGame::SendSpawnCardAction(const LoadoutController::CardData& card, IntVector2 position,
                                   std::function<void(bool)> spawnSuccess)
{
    if (const AICardData* played = card.model ? player.Loadout().Find(card.model->id) : nullptr)
        SendSpawnCardAction(*played, position, std::move(spawnSuccess));
    else if (spawnSuccess)
        spawnSuccess(false);
}

void KrelGame::SendSpawnCardAction(const AICardData& card, IntVector2 position, std::function<void(bool)> spawnSuccess)
{
    // The player may have played this card already: the HUD shows a card until its play runs, and an old hand while a
    // battle against the bot catches up. The server would ignore a second play, so its battle would differ from
    // this device's.
    const bool isOldHand = GameType() != GameTypes::PVP && clock->IsFastUpdating();
    if (isOldHand || simulation->IsOnItsWay(card.model->id)) {
        if (spawnSuccess)
            spawnSuccess(false);
        return;
    }
    const int slot = player.slot, cost = card.model->cost;
    const int spawnDelayTicks = GetSpawnDelay();
    int spawnTick = simulation->TotalTicks() + simulation->GetTicksUntilEnoughEnergy(slot, cost, false);
    if (GameType() != GameTypes::PVP && simulation->TotalTicks() >= spawnTick + spawnDelayTicks) {
        clock->ShowLowConnectivityIndicator(); // the play's tick has already passed
        spawnTick = simulation->TotalTicks() + 1;
    }
    const auto play = simulation->NewUseCardCommand(slot, card.level, card.model->id, spawnTick, spawnDelayTicks,
                                                    position.x, position.y);
    play->reserved = simulation->RegisterSpendEnergy(slot, cost);
    if (GameType() != GameTypes::PVP) {
        play->actionID = NextPlayNumber();
        ClientManager::Instance().Get<PlaysAgainstBot>().ReportPlay(*play);
        MatchService().UpdateUsedCards(card.model->id);
        clock->AddPlay(play, std::move(spawnSuccess));
    } else {
        MatchService().SendAction(*play, std::move(spawnSuccess));
    }
    GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::BATTLE_CARD_PLAYED);
}

// The number for the player's next play against the bot. It follows the highest number in the battle's commands, so the
// numbers also go on after a restart of the program.
std::string KrelGame::NextPlayNumber() const
{
    int last = 0;
    for (const AISystemCommand& command : simulation->GetSerializedCommands())
        if (const auto* play = std::get_if<ActorManager::Play>(&command))
            last = std::max(last, ParseNumber<int>((*play)->actionID).value_or(0));
    return std::to_string(last + 1);
}

bool KrelGame::ProcessPvpAction(const Model::KrelMatchAction& action, std::function<void(bool)> callback)
{
    if (!clock || !action.command)
        return IBattle::ProcessPvpAction(action, std::move(callback));
    clock->ProcessPvpAction(action, std::move(callback));
    return true;
}

} // namespace Krel
