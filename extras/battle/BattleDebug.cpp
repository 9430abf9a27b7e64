/*
 * Steers a running battle through its own means: units enter by ordinary card commands, and jumps
 * in time go through the battle's clock and the match's saved state. The profiler keeps commands
 * as text and decides which ticks get a snapshot.
 */
#include "extras/battle/BattleDebug.h"

#include "json/Json.h"

namespace Krel {

using Tzor::Simulation::AISystem;

void Debug_SpawnActor(Tzor::Simulation::AISystem& match, Tzor::Simulation::IntVector2 position,
                      const std::string& cardId, int level, int team)
{
    match.AddAISystemCommand(match.NewUseCardCommand(match.TeamToSlot(team), level, cardId, match.TotalTicks() + 1, 0,
                                                     position.x, position.y));
}

bool RestoreToDebugCommandList(KrelGame& battle)
{
    constexpr int SPAWN_TICK = 200, SPAWN_DELAY = 30;
    AISystem& match = battle.Simulation();
    // Only the card is taken from the first play found; the new one is for slot 0, at level 1 and
    // position 0, 0.
    for (const auto& command : match.GetSerializedCommands())
        if (const auto* first = std::get_if<ActorManager::Play>(&command)) {
            battle.Clock().AddPlay(match.NewUseCardCommand(0, 1, (*first)->cardId, SPAWN_TICK, SPAWN_DELAY, 0, 0), {});
            return battle.Clock().MakeUpForLatePlays();
        }
    return false;
}

bool ResimulateFromSnapshot(KrelGame& battle, const std::string& json)
{
    // Comes before the restore, and so happens even if the snapshot is then refused.
    battle.Clock().PrepareToGoBack();
    return battle.Simulation().RestoreAISystemState(json);
}

bool BattleProfiler::ShouldTakeSnapshot(int totalTicks)
{
    // The interval is tested before the division, which must not be by 0. An interval of 50
    // selects ticks 0, 50 and 100.
    return config && config->takeSnapshots && config->snapshotInterval > 0 &&
           totalTicks % config->snapshotInterval == 0;
}

void BattleProfiler::CommandAdded(const Tzor::Simulation::AISystemCommand& command)
{
    commands.push_back(Json::WriteText(command));
}

} // namespace Krel
