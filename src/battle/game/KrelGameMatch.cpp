// What KrelGame does while the match runs: emotes, cards that come into the hand, scores, the end.

#include "battle/events/EventManager.h"
#include "battle/events/Reactions.h"
#include "battle/game/IBattleHud.h"
#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "data/gamedata/Gamedata.h"
#include "engine/time/Awaited.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "foundation/RandomUtility.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "model/match/MatchMessage.h"
#include "net/match/KrelPVPService.h"
#include "json/Json.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Model::GameTypes;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;

namespace {

constexpr double BOT_EMOTE_SECONDS = 2.5;
constexpr int BOT_EMOTES = 4; // the bot uses only the first emotes in the game data

} // namespace

// Equal scores such as 1:1 start sudden death and return true; 2:1 returns false. The |= keeps
// sudden death on once it has begun, even if a later call finds the scores unequal.
bool KrelGame::StartOvertime()
{
    const bool isDrawn = player.Score() == opponent.Score();
    inSuddenDeath |= isDrawn;
    return isDrawn;
}

// Turns a shown emote into a command of the simulation, so that it gets into the record. In a
// replay, OnRecordedEmote broadcasts this same message, so without the check of the game type each
// emote would be added again.
void KrelGame::OnEmote(const std::any& payload)
{
    const auto* emote = std::any_cast<Model::EmoteInfo>(&payload);
    if (!emote || !simulation || GameType() == GameTypes::REPLAY || GameType() == GameTypes::SPECTATE)
        return;
    // The bot's own emote arrives here too, with isPlayer false. Without that test the bot would
    // go on answering itself.
    if (emote->isPlayer && GameType() == GameTypes::PVE) {
        // Stopping the pending answer restarts the wait: emotes at 0 and 1 seconds get a single
        // answer, at 3.5 seconds.
        botEmote.Stop();
        botEmote = StartRoutine(RandomBotEmote());
    }
    simulation->AddAISystemCommand(
        simulation->NewEmoteCommand(emote->isPlayer ? player.slot : opponent.slot, Json::Write(*emote)));
}

// The bot answers with an emote of its own. After a quick series of emotes it answers only the last one.
Engine::Routine KrelGame::RandomBotEmote()
{
    co_await Engine::Seconds(BOT_EMOTE_SECONDS);
    const auto gamedata = Gamedata::CurrentGamedata();
    if (!gamedata || gamedata->pvpEmotesData.items.empty())
        co_return;
    // With 10 emotes, count is 4 and the bounds are 0 and 3; with 2 emotes they are 0 and 1. An
    // empty list has been ruled out above, as it would make the upper bound -1.
    const int count = std::min(BOT_EMOTES, static_cast<int>(gamedata->pvpEmotesData.items.size()));
    const auto& chosen = gamedata->pvpEmotesData.items[Tzor::Trevane::RandomUtility::RandRange(0, count - 1)];
    GameEventsManager::Instance().BroadcastMessage(KrelPVPService::EMOTE_MESSAGE,
                                                   Model::EmoteInfo{.emoteId = chosen.id, .isPlayer = false});
}

void KrelGame::AnswerAIEvent(const AIEvent& event)
{
    using enum AIEventTypes;
    // The rows leave out SEEN, so they also run while the battle catches up. Hands and mana have
    // to follow the simulation even when nothing is shown.
    static constexpr Reaction<KrelGame> REACTIONS[] = {
        {ENERGY_GENERATION, &KrelGame::OnManaChanged},
        {ENERGY_ESCALATION, &KrelGame::OnManaChangesFaster},
        {CARD_USED, &KrelGame::OnCardUsed},
        {CARD_LOAD, &KrelGame::OnCardLoad},
        {UPDATE_SPECIAL_COOLDOWN, &KrelGame::OnSpecialCooldown},
        {RESET_LOADOUT, &KrelGame::OnResetLoadout},
        {OBJECTIVE_SCORE, &KrelGame::OnObjectiveScore},
        {END_MATCH, &KrelGame::OnMatchOver},
        {EMOTE, &KrelGame::OnRecordedEmote},
    };
    React(*this, REACTIONS, event);
}

void KrelGame::OnManaChanged(const AIEvent&)
{
    for (KrelPlayer* side : {&player, &opponent})
        side->FollowMana();
}

void KrelGame::OnManaChangesFaster(const AIEvent&)
{
    for (const KrelPlayer* side : {&player, &opponent})
        side->SendManaUpdate();
}

// Takes the played card out of its player's hand, if this device shows that hand. A bot takes its cards out by itself,
// and another player's hand is hidden.
void KrelGame::OnCardUsed(const AIEvent& event)
{
    const auto* config = std::get_if<const AIConfig_UseCard*>(&event.arg);
    if (!config)
        return;
    const AIConfig_UseCard& use = **config;
    const bool isSeen = use.team == 0 || GameType() == GameTypes::REPLAY;
    if (isSeen)
        SideOfTeam(use.team).Loadout().UseCard(use.cardId);
    // LoadCard refreshes the HUD itself, so the HUD is refreshed once whichever branch is taken.
    if (isSeen && use.loadCard)
        LoadCard(SideOfTeam(use.team));
    else
        Neighbour<IBattleHud>().Refresh();
}

void KrelGame::OnCardLoad(const AIEvent& event)
{
    const int team = event.Number();
    // The same rule as in OnCardUsed: the local player's hand, or both hands in a replay.
    if (team == 0 || GameType() == GameTypes::REPLAY)
        LoadCard(SideOfTeam(team));
}

// Draws first and asks for the next card afterwards, so the event names the card that is queued
// now. With no next card there is no event, but the HUD is still refreshed.
void KrelGame::LoadCard(const KrelPlayer& side)
{
    side.Loadout().LoadCard();
    if (const auto* next = side.Hand().NextCard()) {
        // The float divisor keeps the fraction: 1500 becomes 1.5.
        const float cooldown = simulation->GameDataProvider().GetUseCardCooldown() / 1000.f;
        EventManager::Instance().Post(BattleHudEvent{BattleHudEvent::EventTypes::QUEUE_NEXT_CARD,
                                                     CardCooldownConfig{side.owner, next->model->id, cooldown}});
    }
    Neighbour<IBattleHud>().Refresh();
}

void KrelGame::OnSpecialCooldown(const AIEvent& event)
{
    // The tower may no longer be found, and then nothing is posted.
    if (const AgentView tower = simulation->GetAgentFromID(event.agentIndex))
        EventManager::Instance().Post(
            BattleHudEvent{BattleHudEvent::EventTypes::UPDATE_SPECIAL,
                           AbilityCooldownDecreaseConfig{SideOfTeam(tower.Team()).owner, event.Number()}});
}

void KrelGame::OnResetLoadout(const AIEvent&)
{
    player.Loadout().Reset();
}

// Only a replay broadcasts the recorded emote. In a live match the command came from such a
// broadcast, so sending it again would lead back to OnEmote, which would add another command.
void KrelGame::OnRecordedEmote(const AIEvent& event)
{
    const auto* emote = std::get_if<const PlayEmoteAISystemCommand*>(&event.arg);
    if (!emote || GameType() != GameTypes::REPLAY)
        return;
    try {
        GameEventsManager::Instance().BroadcastMessage(KrelPVPService::EMOTE_MESSAGE,
                                                       Json::Read<Model::EmoteInfo>((*emote)->emoteObj));
    } catch (const Json::Error&) {
        // A recorded emote that can't be read is left out, and the replay goes on.
    }
}

// The point goes to the side that didn't own the tower: for a tower of team 1, 1 - 1 gives team 0,
// the local player. An objective below 1 scores nothing. The king tower posts SCORE but not
// OBJECTIVE, and leaves the drop zone alone.
void KrelGame::OnObjectiveScore(const AIEvent& event)
{
    const AgentView tower = simulation->GetAgentFromID(event.agentIndex);
    if (!tower || tower.Objective() < 1)
        return;
    const KrelPlayer& scorer = SideOfTeam(1 - tower.Team());
    EventManager::Instance().Post(KrelGameEvent{KrelGameEvent::EventTypes::SCORE, &scorer});
    if (tower.Objective() == AISystem::KING_TOWER_OBJECTIVE)
        return;
    EventManager::Instance().Post(KrelGameEvent{KrelGameEvent::EventTypes::OBJECTIVE, &scorer});
    if (tower.Team() == 1)
        Neighbour<IBattleHud>().IncreaseDropZone(tower.Objective() == AISystem::LEFT_TOWER_OBJECTIVE);
}

// The result counts only if no play was lost on the way; otherwise the match goes back to the lost play and ends again.
void KrelGame::OnMatchOver(const AIEvent&)
{
    // Holds a handle because the answer may come after the battle's object is gone. The test of
    // MatchEnded keeps EndMatch from running twice when the match ends again after a restore.
    const auto finish = [living = Engine::Handle<KrelGame>(this)](bool isRestored) {
        KrelGame* self = living.Get();
        // A late play may have taken the match back to before its end while the server was asked.
        if (self && !isRestored && self->simulation->MatchOver() && !self->MatchEnded())
            self->StartRoutine(self->EndMatch());
    };
    if (GameType() == GameTypes::PVE) // all plays were made on this device, so none is missing
        finish(false);
    else
        clock->RestoreToServerCommandList(finish);
}

KrelGame::GameResults KrelGame::GameResult() const
{
    // A score of 2:3 gives a lead of -1, so the opponent wins.
    const int lead = player.Score() - opponent.Score();
    return lead == 0 ? GameResults::DRAW : lead > 0 ? GameResults::PLAYER_WIN : GameResults::OPPONENT_WIN;
}

Engine::Routine KrelGame::EndMatch()
{
    if (!IsWatched())
        MatchService().RememberEnd();
    // From here MatchEnded is true, which makes any later finish from OnMatchOver do nothing.
    ChangeState(GameStates::RESULTS);
    Neighbour<IBattleHud>().CloseBattleHud();
    const auto managers = Managers();
    for (const auto& manager : managers)
        if (manager)
            co_await manager.Get()->ShowMatchOver();
    // A watched match reports nothing, so its BATTLE_END carries a null response.
    if (IsWatched()) {
        co_await Engine::Seconds(Gamedata::ConstantWrapper().GetPostBattleSpectateDelay());
    } else {
        co_await SendMatchComplete();
        for (const auto& manager : managers)
            if (manager)
                co_await manager.Get()->FinishOutro();
    }
    EventManager::Instance().Post(BattleHudEvent{BattleHudEvent::EventTypes::BATTLE_END, matchResponse});
}

std::string KrelGame::SerializedGameData() const
{
    return Krel::SerializedGameData(gameData, simulation->GetSerializedCommands(), simulation->LocalPriority());
}

// Waits for the server's answer before the outro goes on. On an error matchResponse stays null,
// and EndMatch still carries on to BATTLE_END, so its listeners must expect null.
Engine::Routine KrelGame::SendMatchComplete()
{
    // The report is put together before the wait, so it holds the scores and the state as they
    // were when it was sent.
    const MatchReport report{.result = static_cast<int>(GameResult()),
                             .stars = player.Score(),
                             .opponentStars = opponent.Score(),
                             .gameData = SerializedGameData(),
                             .endType = {},
                             .state = simulation->CurrentState()};
    const Engine::Awaited<Error, Model::PVPMatchCompleteResponse> answer;
    MatchService().SendMatchComplete(report, answer);
    const auto [error, response] = co_await answer;
    if (!error)
        matchResponse = std::make_shared<Model::PVPMatchCompleteResponse>(response);
    // Needs the server's answer as well as the win; a win whose report failed doesn't set off the
    // trigger.
    if (matchResponse && GameResult() == GameResults::PLAYER_WIN)
        GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::BATTLE_END_WON);
}

} // namespace Krel
