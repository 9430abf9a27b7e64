#pragma once
// One match as the rest of the program sees it. It advances by a thirtieth of a second at each call of Tick; nothing
// else moves it. Players act through commands, events tell what happens, and views show the agents. Positions are as
// the local player sees them: their own side is team 0, at small y. Only positions in commands are as the acting player
// sees them.
//
// Set up in this order: constructor, LocalPriority, bots, cards, towers, recorded commands. If no match can run with
// the game data (a card without a row or with endless units, a mana interval of 0), SetUpError says why and Tick does
// nothing.
//
// A match belongs to the thread that made it; several may run on different threads. Between ticks its state can be
// saved and restored (snapshots). If CleanUp or a restore is called from within an event, it takes effect when the tick
// has ended.

#include "simulation/agents/AgentView.h"
#include "simulation/data/IGameDataProvider.h"
#include "simulation/match/AIEventManager.h"
#include "simulation/match/AISystemCommands.h"
#include "simulation/match/AISystemSnapshotDescription.h"
#include "simulation/match/AISystemState.h"
#include "simulation/match/AITraces.h"
#include "simulation/match/MatchSettings.h"
#include "simulation/match/MatchState.h"
#include "simulation/maths/AIMath.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Simulation {

class Match;

struct AICardLevel
{
    std::string cardID;
    int level = 1;
};

class AISystem
{
public:
    static constexpr int KING_TOWER_OBJECTIVE = Simulation::KING_TOWER_OBJECTIVE;
    static constexpr int LEFT_TOWER_OBJECTIVE = 1;
    static constexpr int RIGHT_TOWER_OBJECTIVE = 2;
    static constexpr int FRAMES_PER_SECOND = AIMath::TICKS_PER_SECOND;
    static constexpr int MILISECONDS_PER_TICK = AIMath::MILISECONDS_PER_TICK;

    // A snapshot: the match's state between two ticks. Only an AISystem can read it.
    using AISystemSnapshot = MatchState;

    class IAISystemProfiler
    {
    public:
        virtual ~IAISystemProfiler() = default;
        virtual bool ShouldTakeSnapshot(int totalTicks) = 0;
        virtual void PublishSnapshot(const AISystemSnapshotDescription& description, int currentTick) = 0;
        virtual void CommandAdded(const AISystemCommand& command) = 0;
    };

    AISystem(std::shared_ptr<const IGameDataProvider> gameDataProvider, MatchSettings settings);
    ~AISystem();

    // The match that the calling thread made last; null once that match is cleaned up or destroyed.
    static AISystem* Instance();
    void CleanUp(); // stops the match for good

    // -- Set-up

    int LocalPriority() const; // the local player's slot
    void SetLocalPriority(int slot);
    void AddBotForSlot(int slot);
    // Call it before the first tick. False if a card is unknown or brings too many units. Each call deals the cards of
    // both sides again, slot 0 first, so the order of the calls doesn't matter.
    bool AddCardsForSlot(int slot, const std::vector<AICardLevel>& cards, const std::vector<AICardLevel>& abilityCards,
                         bool randomize);
    const std::string& SetUpError() const { return setUpError; }

    // -- Ticks

    void Tick();
    void LateTick(); // removes finished damage orders; to be called after one or several ticks
    void PauseAI();  // stops the match; only a restore to an earlier tick makes it go on
    bool ShouldTick() const;
    bool MatchOver() const;
    int TotalTicks() const;
    int TimeTicksSince(int timeTick) const { return TotalTicks() - timeTick; }
    static int GetTotalFixedUpdateCount() { return Instance() ? Instance()->TotalTicks() : 0; }
    static int SecondsToTicks(int seconds);
    static int TicksToSeconds(int ticks);

    // -- Commands

    std::shared_ptr<UseCardAISystemCommand> NewUseCardCommand(int slot, int level, const std::string& cardID, int tick,
                                                              int spawnDelay, int x, int y);
    std::shared_ptr<CreateTowerAISystemCommand> NewTowerCommand(int slot, const std::string& cardID, int level,
                                                                int objectiveIndex);
    std::shared_ptr<PlayEmoteAISystemCommand> NewEmoteCommand(int slot, Json::Value emote);
    void AddAISystemCommand(const AISystemCommand& command);
    // For a command that must not be announced or recorded before its tick comes.
    void AddAISystemDelayedCommand(const AISystemCommand& command);
    bool IsDuplicateCommand(const std::string& actionID) const;
    // The first tick since `begin` that ran without one of its plays, because the play came too late. To agree with
    // what everybody else sees, the match must go back to an earlier tick and run again.
    std::optional<int> FirstTickWithoutItsPlays(int begin) const;
    void LoadSerializedCommands(const AISystemCommands& commands);
    const AISystemCommands& GetSerializedCommands() const;
    int GetNextCommandIndex();

    // -- Players

    const std::string& MatchId() const;
    AISystemState CurrentState() const; // a copy with the reserved mana filled in, cheap enough for once a frame
    int Score(int slot) const;
    int Objective(int slot) const;
    int GetEnergy(int slot) const;
    int GetAvailableEnergy(int slot) const; // without the reserved mana
    int GetTicksUntilEnoughEnergy(int slot, int amount, bool actual) const;
    bool IsOnItsWay(std::string_view cardId) const; // whether the local player's play of this card is yet to run
    // Reserves mana for a play that is being sent, until the match has that play or the reservation is dropped.
    [[nodiscard]] EnergyReservation RegisterSpendEnergy(int slot, int amount);
    int GetPlayerCooldownFrames() const; // ticks until a card that is played now is replaced in the hand
    bool SpecialIsAvailable(int slot) const;
    AICardLoadout& Loadout(int slot); // a human's hand is changed through this; a bot changes its own
    void AddShortMana();

    // Record rollbacks, late plays and missed plays for the match report.
    void AppendRestoreSimTicks(const std::string& text);
    void AppendLateUseCardCommandId(const std::string& actionID);
    void AppendMissedUseCardCommandId(const std::string& actionID);

    // -- Agents

    AgentView GetAgentFromID(int agentIndex) const;
    std::vector<AgentView> Agents() const;
    std::vector<AgentView> GetAllRegistersByTeam(int team) const; // active agents, the lowest AgentIndex first
    // The enemies that a unit of this slot at the position could hit with this range and target type.
    std::vector<AgentView> GetAgentsFromRange(IntVector2 position, int slot, int range, int size, int targetType) const;
    // The enemies that would see a unit of this slot at the position.
    std::vector<AgentView> GetAgentsFromAgentSight(IntVector2 position, int slot, int moveType, int size) const;
    std::vector<AIDamageOrder> DamageOrders() const;
    // The newest order of that source against that target, or against any target if targetID is 0.
    std::optional<AIDamageOrder> FindDamageOrder(int sourceID, int targetID) const;

    // -- The arena

    int SlotToTeam(int slot) const;
    int TeamToSlot(int team) const;
    std::vector<IntVector2> GetLayout(const std::string& id, int x, int y, int slot) const;
    // The cell nearest to this one in which the local player may drop the card. Cells of buildings that they have
    // already played, but that don't stand yet, count as taken.
    IntVector2 SnapInSpawnableArea(IntVector2 cell, int cardType, bool freeSpawn) const;
    bool CheckValidGrid(IntVector2 cell, int cardType, bool freeSpawn) const;

    // -- Events

    AIEventManager& Events() { return events; }
    // Sends the listeners an event that comes from the presentation. The match itself doesn't get it.
    void PostEvent(const AIEvent& event) { events.Post(event); }

    // -- Snapshots

    AISystemSnapshot CreateSnapshot() const;
    std::string SnapshotAISystemStateJson() const;
    void RestoreAISystemState(const AISystemSnapshot& snapshot);
    // If the text can't be read or names a unit that game data doesn't know, it returns false and changes nothing.
    bool RestoreAISystemState(const std::string& json);
    // The digests of two matches are equal if both will go on in the same way, whichever side is the local one.
    uint64_t Digest() const;
    // The values of all agents as one line, by which the server's and the client's run of a match are compared.
    std::string DescribeAgents() const;
    // Names the first agent and value in which two snapshots differ; empty if they are equal.
    static std::string FirstDifference(const AISystemSnapshot& a, const AISystemSnapshot& b);

    void RegisterProfiler(IAISystemProfiler& profiler);
    void UnRegisterProfiler(IAISystemProfiler& profiler);
    bool IsProfilerRegistered(const IAISystemProfiler& profiler) const;
    void SnapshotAISystemProfile(); // publishes the match to all profilers that want this tick

    const IGameDataProvider& GameDataProvider() const;
    AITraces& Traces() { return traces; }

private:
    struct Deck
    {
        std::vector<AICardData> cards;
        std::vector<AICardData> abilityCards;
        bool randomize = false;
    };

    void AddInput(const AISystemCommand& command, bool delayed);
    LocalFrame Frame() const;
    AIWorld WorldWithReservedCells() const;
    bool MakeCards(const std::vector<AICardLevel>& cards, std::vector<AICardData>& made);
    bool CheckCard(const std::string& cardID);
    void CheckTower(const CreateTowerAISystemCommand& tower);
    void Refuse(const std::string& reason);
    void Forward(const AIEvent& event);
    int ReservedEnergy(int slot) const;
    template <class Condition> std::vector<AgentView> FindEnemies(int slot, Condition condition) const;

    std::unique_ptr<Match> match;
    AIEventManager events;
    AITraces traces;
    std::vector<IAISystemProfiler*> profilers;
    std::string setUpError;
    std::array<std::optional<Deck>, 2> decks;
    std::vector<std::weak_ptr<const int>> reservations; // mana for plays that the match doesn't have yet
    bool ticking = false;
    bool cleanUpAfterTick = false;
    std::unique_ptr<const AISystemSnapshot> restoreAfterTick;
};

} // namespace Tzor::Simulation
