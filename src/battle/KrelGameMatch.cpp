// What KrelGame does while the match runs: card plays, emotes, scores, the end.

#include "battle/KrelGame.h"
#include "battle/MatchService.h"
#include "data/gamedata/Gamedata.h"
#include "foundation/IConstants.h"
#include "foundation/Neighbour.h"
#include "foundation/RandomUtility.h"
#include "foundation/events/GameEventsManager.h"
#include "model/match/MatchMessage.h"
#include "net/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "json/Json.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Model::GameTypes;
using Tzor::Trevane::GameEventsManager;

namespace {

constexpr double BOT_EMOTE_SECONDS = 2.5;
constexpr int BOT_EMOTES = 4; // it knows the first ones of the table

} // namespace

// Plays a card from the player's hand, at the earliest when there is mana for it. At tick 500,
// with 20 ticks to go until then, the spawn tick is 520, and a delay of 30 lets it take place at
// 550. Outside PVP the play goes directly to the clock; in PVP it goes to the server first.
void KrelGame::SendSpawnCardAction(const AICardData& card, IntVector2 position, std::function<void(bool)> spawnSuccess)
{
    const int slot = player.slot, cost = card.model->cost;
    const int spawnDelayTicks = Neighbour<IConstants>().GetIntConstant("battle_spawn_delay_ticks", 30);
    int spawnTick = simulation->TotalTicks() + simulation->GetTicksUntilEnoughEnergy(slot, cost, false);
    // True when the wait is so far below zero that even the delay doesn't make up for it: at tick
    // 500 with a delay of 30, a wait of -30 gives 470, and 470 + 30 is no longer ahead. The play
    // then starts at 501.
    if (GameType() != GameTypes::PVP && simulation->TotalTicks() >= spawnTick + spawnDelayTicks) {
        clock->ShowLowConnectivityIndicator(); // its tick has gone by already
        spawnTick = simulation->TotalTicks() + 1;
    }
    // The mana is set aside before any answer, so a second card played meanwhile can't count on
    // it. A refusal gives it back: in AddPlay for a local play, below for one sent to the server.
    simulation->RegisterSpendEnergy(slot, cost);
    const auto play = simulation->NewUseCardCommand(slot, card.level, card.model->id, spawnTick, spawnDelayTicks,
                                                    position.x, position.y);
    if (GameType() != GameTypes::PVP) {
        play->cost = cost; // to be given back if it is refused
        MatchService().UpdateUsedCards(card.model->id);
        clock->AddPlay(play, std::move(spawnSuccess));
    } else {
        MatchService().SendAction(*play, [living = Engine::Handle<KrelGame>(this), slot, cost,
                                          spawnSuccess = std::move(spawnSuccess)](bool tookPlace) {
            const KrelGame* self = living.Get();
            // While ProcessPvpAction passes on the match's answer, answeredByMatch is set and the
            // mana is left to the match. A refund here is for a play that was refused without
            // getting that far.
            if (!tookPlace && self && self->simulation && !self->answeredByMatch)
                self->simulation->RefundEnergy(slot, cost);
            // The caller gets its answer even if the game is gone by then.
            if (spawnSuccess)
                spawnSuccess(tookPlace);
        });
    }
    GameEventsManager::Instance().BroadcastMessage("battle_card_played");
}

// The result says that the action was taken on, not that the play took place; that comes through
// the callback. Without a clock or a command the default of IBattle decides.
bool KrelGame::ProcessPvpAction(const Model::KrelMatchAction& action, std::function<void(bool)> callback)
{
    if (!clock || !action.command)
        return IBattle::ProcessPvpAction(action, std::move(callback));
    clock->ProcessPvpAction(action, [this, living = Engine::Handle<KrelGame>(this), callback](bool tookPlace) {
        if (!callback)
            return;
        // The flag is set just for the time of the callback, where the lambda of
        // SendSpawnCardAction reads it. The callback may end the game, so the handle is asked
        // again before the flag is cleared.
        if (living)
            answeredByMatch = true;
        callback(tookPlace);
        if (living)
            answeredByMatch = false;
    });
    return true;
}

// Turns an emote message into a command of the side that sent it. Replays must stop here:
// ShowRecordedEmote sends the same message, and adding a command for it would bring the emote back
// as a new event.
void KrelGame::OnEmote(const std::any& payload)
{
    const auto* emote = std::any_cast<Model::EmoteInfo>(&payload);
    if (!emote || !simulation || GameType() == GameTypes::REPLAY || GameType() == GameTypes::SPECTATE)
        return;
    // The bot answers the player but not itself, as its own emotes have isPlayer false. Each new
    // emote restarts the wait: after emotes at 0, 1 and 2 seconds there is one answer, at 4.5.
    if (emote->isPlayer && GameType() == GameTypes::PVE) {
        botEmote.Stop();
        botEmote = StartRoutine(RandomBotEmote());
    }
    simulation->AddAISystemCommand(
        simulation->NewEmoteCommand(emote->isPlayer ? player.slot : opponent.slot, Json::Write(*emote)));
}

// After a quick series of emotes the bot answers the last one.
Engine::Routine KrelGame::RandomBotEmote()
{
    co_await Engine::Seconds(BOT_EMOTE_SECONDS);
    const auto gamedata = Gamedata::CurrentGamedata();
    if (!gamedata || gamedata->pvpEmotesData.items.empty())
        co_return;
    // A table of 10 emotes leaves the bot the first 4, indices 0 to 3; a table of 3 leaves it
    // indices 0 to 2.
    const int count = std::min(BOT_EMOTES, static_cast<int>(gamedata->pvpEmotesData.items.size()));
    const auto& chosen = gamedata->pvpEmotesData.items[Tzor::Trevane::RandomUtility::RandRange(0, count - 1)];
    // The answer takes the same way as the player's emote, through OnEmote into the simulation.
    GameEventsManager::Instance().BroadcastMessage(KrelPVPService::EMOTE_MESSAGE,
                                                   Model::EmoteInfo{.emoteId = chosen.id, .isPlayer = false});
}

// Carries the simulation's events over to the two sides and to the listeners of this battle.
// CreateSimulation registers it for them.
void KrelGame::OnAIEvent(const AIEvent& event)
{
    switch (event.eventType) {
    case AIEventTypes::ENERGY_GENERATION:
        for (KrelPlayer* side : {&player, &opponent})
            if (side->FollowMana())
                onMana.Call(*side);
        break;
    case AIEventTypes::ENERGY_ESCALATION:
        for (const KrelPlayer* side : {&player, &opponent})
            onMana.Call(*side);
        break;
    case AIEventTypes::CARD_USED:
        if (const auto* use = std::get_if<const AIConfig_UseCard*>(&event.arg))
            OnCardUsed(**use);
        break;
    case AIEventTypes::CARD_LOAD:
        // The event's number is the team. Outside a replay just the hand of team 0 is kept up to
        // date, as in OnCardUsed.
        if (event.Number() == 0 || GameType() == GameTypes::REPLAY)
            SideOfTeam(event.Number()).Loadout().LoadCard();
        break;
    case AIEventTypes::RESET_LOADOUT:
        // Sent by ActorManager before it adds missing plays.
        player.Loadout().Reset();
        break;
    case AIEventTypes::OBJECTIVE_SCORE:
        OnObjectiveScore(event);
        break;
    case AIEventTypes::END_MATCH:
        OnMatchOver();
        break;
    case AIEventTypes::EMOTE:
        if (const auto* emote = std::get_if<const PlayEmoteAISystemCommand*>(&event.arg);
            emote && GameType() == GameTypes::REPLAY)
            ShowRecordedEmote((*emote)->emoteObj);
        break;
    default:
        break;
    }
}

// The bot moves its own hand, and nobody sees that of another player.
void KrelGame::OnCardUsed(const AIConfig_UseCard& use)
{
    if (use.team != 0 && GameType() != GameTypes::REPLAY)
        return;
    AICardLoadout& hand = SideOfTeam(use.team).Loadout();
    hand.UseCard(use.cardId);
    // The used card leaves the hand before the next one is loaded.
    if (use.loadCard)
        hand.LoadCard();
}

void KrelGame::ShowRecordedEmote(const Json::Value& recorded)
{
    try {
        GameEventsManager::Instance().BroadcastMessage(KrelPVPService::EMOTE_MESSAGE,
                                                       Json::Read<Model::EmoteInfo>(recorded));
    } catch (const Json::Error&) {
        // Somebody else's replay; it goes on without the emote.
    }
}

// A fallen tower scores for the other side: one of team 0 counts for team 1. The agent may be gone
// already, and agents with an objective below 1 don't count.
void KrelGame::OnObjectiveScore(const AIEvent& event)
{
    const AgentView tower = simulation->GetAgentFromID(event.agentIndex);
    if (tower && tower.Objective() >= 1)
        onScore.Call(SideOfTeam(1 - tower.Team()));
}

// The result counts only if no play was lost on the way; otherwise the match goes back to it and ends anew.
void KrelGame::OnMatchOver()
{
    // The answer is true when missing plays have changed the past. The match then runs on and
    // reports its end again, so nothing is finished now. A replay or a failed request gives false,
    // and the result stands as it is.
    const auto finish = [living = Engine::Handle<KrelGame>(this)](bool isRestored) {
        KrelGame* self = living.Get();
        // A late play may have taken the match back to before its end while the server was asked.
        if (self && !isRestored && self->simulation->MatchOver())
            self->EndMatch();
    };
    clock->RestoreToServerCommandList(finish);
}

// Compares the scores from the player's view: 3 to 1 is a win, 1 to 1 a draw.
KrelGame::GameResults KrelGame::GameResult() const
{
    const int lead = player.Score() - opponent.Score();
    return lead == 0 ? GameResults::DRAW : lead > 0 ? GameResults::PLAYER_WIN : GameResults::OPPONENT_WIN;
}

// An end that is reported twice counts once. The state changes to RESULTS before the result is
// sent, so listeners needn't wait for the server.
void KrelGame::EndMatch()
{
    if (MatchEnded())
        return;
    ChangeState(GameStates::RESULTS);
    SendMatchComplete();
}

Engine::Routine KrelGame::EndWatchedBattle()
{
    co_await Engine::Seconds(Neighbour<IConstants>().GetIntConstant("post_battle_spectate_delay", 2));
    onBattleEnd.Call({});
}

std::string KrelGame::SerializedGameData() const
{
    return Krel::SerializedGameData(gameData, simulation->GetSerializedCommands(), simulation->LocalPriority());
}

// Reports the result to the server and passes its response to onBattleEnd. A replay or a watched
// match has nothing to report and ends after a short wait with an empty response.
void KrelGame::SendMatchComplete()
{
    if (GameType() == GameTypes::REPLAY || GameType() == GameTypes::SPECTATE) {
        StartRoutine(EndWatchedBattle());
        return;
    }
    const MatchReport report{.result = static_cast<int>(GameResult()),
                             .stars = player.Score(),
                             .opponentStars = opponent.Score(),
                             .gameData = SerializedGameData(),
                             .endType = {},
                             .state = simulation->CurrentState()};
    MatchService().SendMatchComplete(report, [living = Engine::Handle<KrelGame>(this)](
                                                 const Error& error, const Model::PVPMatchCompleteResponse& response) {
        KrelGame* self = living.Get();
        if (!self)
            return;
        // The message of victory waits for the server's answer and is left out after an error.
        // onBattleEnd is called in both cases, with an empty response for an error, so that
        // whoever waits for the end isn't left hanging.
        if (!error && self->GameResult() == GameResults::PLAYER_WIN)
            GameEventsManager::Instance().BroadcastMessage("battle_end_won");
        self->onBattleEnd.Call(error ? MatchResponse() : MatchResponse(response));
    });
}

} // namespace Krel
