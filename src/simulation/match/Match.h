#pragma once
// One match from the inside. All rules of the simulation get it as a parameter; there is no global match, so several
// can run at the same time. Everything is in the frame of slot 0: slot and team are the same number, slot 0 stands at
// small y.
//
// Only the simulation uses it. The rest of the program uses AISystem, where teams and positions are as the local player
// sees them.

#include "simulation/agents/AIDamageOrder.h"
#include "simulation/agents/TargetSearch.h"
#include "simulation/data/GameDataCache.h"
#include "simulation/data/IGameDataProvider.h"
#include "simulation/match/AIEvent.h"
#include "simulation/match/InputLog.h"
#include "simulation/match/MatchSettings.h"
#include "simulation/match/MatchState.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Tzor::Simulation {

class Match
{
public:
    Match(std::shared_ptr<const IGameDataProvider> provider, MatchSettings settings);
    Match(const Match&) = delete;

    MatchState state;
    TargetSearch targets;
    InputLog input;

    // Percentages from game data.
    int boost = 30;
    int slow = 30;
    int stoneBonus = 50;
    int localPriority = 0; // the slot whose refused plays are announced
    int shortMana = 0;     // how many plays were refused for lack of mana; AISystem::AddShortMana counts them
    MatchSettings settings;

    const IGameDataProvider& GameData() const { return *provider; }
    GameDataCache& Cache() const { return *cache; }
    // Null if the unit is unknown or unreadable; callers then do without it.
    AgentDataPtr CreateAgentData(const std::string& cardID, int level, const std::string& unitID) const
    {
        return cache->CreateAgent(*provider, cardID, level, unitID);
    }

    // -- Time: Match.cpp

    void Reseed(); // back to the first random number
    void Tick();
    void LateTick(); // frees damage orders that are done, as Tick does when it begins
    int TotalTicks() const { return state.totalTicks; }
    bool ShouldTick() const { return running; }
    void Stop() { running = false; }
    void Restore(const MatchState& snapshot); // call it between ticks; a stopped match goes on from an earlier snapshot
    static int SecondsToTicks(int seconds);
    static int TicksToSeconds(int ticks);

    // -- Agents: MatchAgents.cpp. Null stands for an agent that is gone; that is normal.

    AIAgent* GetAgentFromID(int agentIndex) { return state.agents.Find(agentIndex); }
    AIRegisters* GetAgentRegFromID(int agentIndex)
    {
        AIAgent* agent = state.agents.Find(agentIndex);
        return agent ? &agent->registers : nullptr;
    }
    bool IsValidAgentID(int agentIndex) // in the register, and active
    {
        const AIAgent* agent = state.agents.Find(agentIndex);
        return agent && agent->registers.active;
    }
    // The id, as text, of any agent that has ever been in the match; empty for 0.
    std::string_view GetAgentName(int agentIndex) const;
    AIRegisters* GetKingTower(int slot);
    void RegisterTowerAgents(std::span<const int> places);

    // -- Damage orders: MatchAgents.cpp

    // Stores a copy of the order and returns it. The match accepts it later in this tick; until then the caller may
    // complete it. Post DAMAGE_ORDER once it is complete.
    AIDamageOrder& QueueDamageOrder(const AIDamageOrder& order);
    // The newest order of that source against that target, or against any target if targetID is 0. Null if there is
    // none.
    AIDamageOrder* FindDamageOrder(int sourceID, int targetID);
    // Cancels the source's orders for attacks that it hasn't struck or fired yet.
    void RemoveDamagerOrdersBy(int sourceID);
    // Visits all accepted orders of that source, even those that were executed or called off in this tick.
    template <class Function> void ForEachOrderOf(int sourceID, Function function)
    {
        for (size_t i = 0; i < state.damageOrders.size(); ++i)
            if (AIDamageOrder& order = state.orders[state.damageOrders[i]]; order.sourceID == sourceID)
                function(order);
    }
    AgentIndexList strikeTargets; // the current strike's targets besides the main one; outdated between strikes
    void AddTransformConfig(const AIConfig_Transform& config) { state.transforms.push_back(config); }

    // -- Commands: MatchCommands.cpp. A command that is added after its tick doesn't run, unless it is a play, tower or
    // emote and the match is rolled back.

    void AddAISystemCommand(int tick, CreateAgentAISystemCommand command);
    // The parent spawns the config's units after the config's delay.
    void QueueSpawn(const AIRegisters& parent, AIConfig_Spawn config, std::optional<AIConfig_Agent> agentConfig = {});
    // A card play from outside or by a bot. False if it is already known, or refused because its slot or card is
    // unknown or its level absurd.
    bool AddAISystemCommand(const std::shared_ptr<UseCardAISystemCommand>& play, bool byBot, bool delayed = false);
    // Any command from outside. A delayed play is announced and recorded when its tick begins.
    bool AddInput(const AISystemCommand& command, bool delayed);
    std::function<void(const AISystemCommand&)> onCommandAdded; // may be empty
    int GetNextCommandIndex() { return ++commandIndex; }
    std::shared_ptr<UseCardAISystemCommand> NewUseCardCommand(int slot, int level, const std::string& cardID, int tick,
                                                              int spawnDelay, int x, int y);
    // The positions of a formation around a point, for the player in that slot.
    std::vector<IntVector2> GetLayout(const std::string& id, int x, int y, int slot) const;

    // -- Energy and cooldowns: MatchEnergy.cpp

    AISystemPlayer& GetAIPlayerForSlot(int slot) { return state.standing.players[slot]; }
    const AISystemPlayer& GetAIPlayerForSlot(int slot) const { return state.standing.players[slot]; }
    void GainEnergy(int slot);
    bool SpendEnergy(int slot, int amount); // false, and nothing spent, if there isn't enough
    bool SpecialIsAvailable(int slot) const;
    void StartUseCardCooldown(int slot, AIConfig_UseCard config);

    // -- Events: Match.cpp. Scoring (MatchScore.cpp) hears them first, then the bots, then everybody outside.

    void Post(AIEventTypes type, const AIRegisters* agent = nullptr, const AIEventArg& argument = {});
    std::function<void(const AIEvent&)> onEvent; // for listeners outside; may be empty

private:
    void ExecuteAIStateChanges();
    void ExecuteDamageOrders();
    int ExecuteCommandsForTick();
    void AIAgentSnapshot();
    void ReleaseAgents();
    void RetireOrders();
    void RetireCommands();
    void AnnounceDelayedPlays();
    void Announce(const AISystemCommand& command);
    int ExecuteTowers();
    int ExecutePlays();
    void CountCooldowns();
    void RunTransformConfig();
    void Score(const AIEvent& event);
    void ScoreTower(const AIRegisters& tower, const AIEvent& event);
    std::string ScoreText() const;
    void EndMatch();

    void RegisterAgent(AIAgent& agent, const CreateAgentAISystemCommand& command);
    void PlayCard(const UseCardAISystemCommand& play, const std::shared_ptr<const AICardModel>& model);
    void Execute(UseCardAISystemCommand& play);
    void Execute(const CreateTowerAISystemCommand& tower);
    void Execute(const CreateAgentAISystemCommand& command);
    void Execute(const SpawnUnitsAISystemCommand& command);
    void Execute(const DamageAISystemCommand& command);

    std::shared_ptr<const IGameDataProvider> provider;
    std::shared_ptr<GameDataCache> cache;
    std::vector<AIAgent*> agentBuffer; // this tick's agents by AgentIndex
    int maxMana = 0;
    int regularTimeTicks = 0;
    int escalationTimeTick = 0;
    int overTimeTicks = 0;
    int specialCooldownTicks = 0;
    int commandIndex = 1;
    bool running = true;
};

} // namespace Tzor::Simulation
