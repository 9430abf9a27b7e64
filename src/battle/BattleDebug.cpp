/*
 * Puts a card into a running match by hand, and tells the profiler when to take snapshots and
 * keeps the added commands as JSON text.
 */
#include "battle/BattleDebug.h"

#include "json/Json.h"

namespace Krel {

void Debug_SpawnActor(Tzor::Simulation::AISystem& match, Tzor::Simulation::IntVector2 position,
                      const std::string& cardId, int level, int team)
{
    match.AddAISystemCommand(match.NewUseCardCommand(match.TeamToSlot(team), level, cardId, match.TotalTicks() + 1, 0,
                                                     position.x, position.y));
}

bool BattleProfiler::ShouldTakeSnapshot(int totalTicks)
{
    // The interval is tested before the modulo, which can't take zero; 50 gives ticks 0, 50, 100.
    return config && config->takeSnapshots && config->snapshotInterval > 0 &&
           totalTicks % config->snapshotInterval == 0;
}

void BattleProfiler::CommandAdded(const Tzor::Simulation::AISystemCommand& command)
{
    commands.push_back(Json::WriteText(command));
}

} // namespace Krel
