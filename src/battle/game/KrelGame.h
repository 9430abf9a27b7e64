#pragma once
// One battle: sets up the simulation and both sides from the start record, begins when the server says so, plays cards,
// and reports the result. There is one at a time, on an object of its own that is destroyed after the battle:
//
//     auto& battle = world.Create("KrelGame").Add<KrelGame>();
//     if (!battle.Init(BuildDataFromResponse(match, false)))
//         return battle.CleanUp();     // refused: the game data lacks something that the battle needs
//     battle.StartIntro();
//
// The simulation's events tell what happens within the match, as seen from the local player's side. The battle's bus
// (battle/events/BattleEvents.h) tells what happens to the battle as a whole. In the game, the object is made from the
// template "KrelGame", whose managers (KrelManager) show the battle.

#include "battle/clock/ActorManager.h"
#include "battle/events/BattleEvents.h"
#include "battle/game/KrelManager.h"
#include "battle/game/KrelPlayer.h"
#include "battle/records/BattleRecord.h"
#include "engine/scene/Singleton.h"
#include "model/gamedata/Battles.h"
#include "model/match/GameResults.h"
#include "model/match/MatchComplete.h"
#include "net/neighbours/IBattle.h"
#include "simulation/AISystem.h"

#include <any>
#include <functional>
#include <memory>
#include <optional>

namespace Krel {

class KrelGame : public Engine::Singleton<KrelGame>,
                 public Tzor::Client::IBattle,
                 public Tzor::Simulation::IAIEventListener
{
public:
    enum class GameStates
    {
        LOADING,
        INTRO,
        RUNNING,
        RESULTS,
        ENDING,
    };
    using GameResults = Tzor::Client::Model::GameResults;

    // Every event of the simulation, after the battle has handled it. Listen here rather than to the simulation: here,
    // an exception in a listener is logged and can't break the tick.
    Engine::Listeners<const Tzor::Simulation::AIEvent&> onAIEvent;

    ~KrelGame() override;

    bool Init(KrelData record);
    Engine::Routine InitManagers(); // after a successful Init
    void StartIntro();

    const KrelData& GameData() const { return gameData; }
    Tzor::Client::Model::GameTypes GameType() const { return gameData.gameType; }
    // Null if game data doesn't know the mode.
    const Tzor::Client::Gamedata::BattleModesData* BattleModeData() const { return battleModeData.get(); }
    GameStates GameState() const { return gameState; }
    bool MatchEnded() const { return gameState >= GameStates::RESULTS; }

    // Valid once Init has succeeded.
    const KrelPlayer& Player() const { return player; }
    const KrelPlayer& Opponent() const { return opponent; }
    const KrelPlayer& GetPlayerByTag(PlayerTags tag) const { return tag == PlayerTags::PLAYER ? player : opponent; }
    const MatchResponse& Response() const { return matchResponse; } // null until BATTLE_END
    GameResults GameResult() const;                                 // as it stands; final once the match has ended
    std::string SerializedGameData() const;                         // for replays: FormatReplayData reads it
    Tzor::Simulation::AISystem& Simulation() { return *simulation; }
    ActorManager& Clock() const { return *clock; }

    // Plays a card from the hand as soon as there is enough mana. `spawnSuccess` is called once, and told whether
    // the card was played.
    void SendSpawnCardAction(const Tzor::Simulation::AICardData& card, Tzor::Simulation::IntVector2 position,
                             std::function<void(bool)> spawnSuccess);

    void SendSpawnCardAction(const LoadoutController::CardData& card, Tzor::Simulation::IntVector2 position,
                             std::function<void(bool)> spawnSuccess);
    static int GetSpawnDelay(); // ticks from a play's spawn tick until it runs; 0 outside of a battle

    // The HUD calls this when regular time has run out. True if the scores are equal, so that the match goes on.
    bool StartOvertime();
    bool InSuddenDeath() const { return inSuddenDeath; }

    // Tears the battle down and destroys its object. With redirectAfterCleanUp, the game goes back to the menu.
    void CleanUp(bool redirectAfterCleanUp);

    // The level at which a card fights in this mode. For towers, the rarity is Gamedata::TOWER_RARITY.
    int GetOverrideLevelForRarity(int originalLevel, int rarity) const;

    bool IsRunning() const override { return simulation != nullptr; }
    void PauseAI() override;
    void CleanUp() override { CleanUp(false); }
    void UpdateSpectators(int count) override;
    bool NeedsServer() const override
    {
        return !IsRunning() || MatchEnded() || GameType() != Tzor::Client::Model::GameTypes::PVE;
    }
    bool IsWatched() const override
    {
        using Tzor::Client::Model::GameTypes;
        return gameData.gameType == GameTypes::REPLAY || gameData.gameType == GameTypes::SPECTATE;
    }
    int LocalSlot() const override { return simulation ? simulation->LocalPriority() : 0; }
    bool ProcessPvpAction(const Tzor::Client::Model::KrelMatchAction& action,
                          std::function<void(bool)> callback) override;

private:
    using AIEvent = Tzor::Simulation::AIEvent;

    void OnCreate() override;
    std::vector<Engine::Handle<KrelManager>> Managers() const;
    void OnAIEvent(const AIEvent& event) override { onAIEvent.Call(event); }
    void OnEmote(const std::any& payload);
    Engine::Routine RandomBotEmote();
    Engine::Routine Intro();
    void ChangeState(GameStates state);

    void TakeCurrentMatch();
    bool CreateSimulation();
    void CreateSides();
    void CreateTowerAgents();
    void LoadCommands();

    KrelPlayer& SideOfTeam(int team) { return team == 0 ? player : opponent; }
    void LoadCard(const KrelPlayer& side);

    void AnswerAIEvent(const AIEvent& event);
    void OnManaChanged(const AIEvent& event);
    void OnManaChangesFaster(const AIEvent& event);
    void OnCardUsed(const AIEvent& event);
    void OnCardLoad(const AIEvent& event);
    void OnSpecialCooldown(const AIEvent& event);
    void OnResetLoadout(const AIEvent& event);
    void OnObjectiveScore(const AIEvent& event);
    void OnMatchOver(const AIEvent& event);
    void OnRecordedEmote(const AIEvent& event);

    std::string NextPlayNumber() const;
    Engine::Routine EndMatch();
    Engine::Routine SendMatchComplete();

    KrelData gameData;
    std::shared_ptr<const Tzor::Client::Gamedata::BattleModesData> battleModeData;
    std::unique_ptr<Tzor::Simulation::AISystem> simulation;
    ActorManager* clock = nullptr; // a component of the same object
    Engine::RoutineHandle botEmote;
    KrelPlayer player;
    KrelPlayer opponent;
    GameStates gameState = GameStates::LOADING;
    MatchResponse matchResponse;
    bool inSuddenDeath = false;
};

} // namespace Krel
