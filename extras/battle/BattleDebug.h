#pragma once
// For tools in which developers try out units and rules in a running battle. The tests in tests/journeys set up their
// fights with it.

#include "battle/game/KrelGame.h"

namespace Krel {

// Lets the card's units enter at that position in the next tick, whether or not the team holds the card. To the match
// it is a normal play, so it costs mana and is part of replays. An opponent's client isn't told.
void Debug_SpawnActor(Tzor::Simulation::AISystem& match, Tzor::Simulation::IntVector2 position,
                      const std::string& cardId, int level, int team);

// Adds another play of the battle's first card, at tick 230, and takes the battle back in time to run it. False if the
// battle can't go back.
bool RestoreToDebugCommandList(KrelGame& battle);

// Continues the battle from a snapshot that AISystem::SnapshotAISystemStateJson has written. False if it can't be read.
bool ResimulateFromSnapshot(KrelGame& battle, const std::string& json);

// Records the commands of a match, and asks for snapshots as often as the battle's debug settings say. Ordinary battles
// have no profiler.
class BattleProfiler : public Tzor::Simulation::AISystem::IAISystemProfiler
{
public:
    std::vector<std::string> commands; // as JSON

    explicit BattleProfiler(const Tzor::Client::Model::KrelData& record) : config(record.debugConfig) {}

    bool ShouldTakeSnapshot(int totalTicks) override;
    void PublishSnapshot(const Tzor::Simulation::AISystemSnapshotDescription&, int) override {}
    void CommandAdded(const Tzor::Simulation::AISystemCommand& command) override;

private:
    std::optional<Tzor::Client::Model::DebugConfig> config;
};

} // namespace Krel
