#pragma once
// A match at one tick, to compare two runs of it: the local player's with the opponent's, or with the server's.

#include "json/Fields.h"

#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Simulation {

struct AISystemSnapshotDescription
{
    // The names of the values that snapshotMD5 holds for each agent.
    static constexpr std::string_view AGENT_VALUES =
        "*;AgentID;Slot;Objective;TargetID;TargetDistance;Health;RegisteredHealth;PosX;PosY;MoveX;MoveY;OverlapX;"
        "OverlapY;RechargeTime;LifetimeCount;Charge;Combo;PC;Subroutine;Timer;;ProgramIndex;NewTargetFlag;Attacking;"
        "Destroy";

    int snapshotHash = 0;    // of serializedSnapshot
    std::string snapshotMD5; // not a digest, but the values of all agents, joined with ";"
    int tick = 0;
    std::vector<std::string> logs;
    std::string serializedSnapshot; // JSON

    template <class F> static void Fields(F& f)
    {
        f("snapshotHash", &AISystemSnapshotDescription::snapshotHash);
        f("snapshotMD5", &AISystemSnapshotDescription::snapshotMD5);
        f("tick", &AISystemSnapshotDescription::tick);
        f("logs", &AISystemSnapshotDescription::logs);
        f("serializedSnapshot", &AISystemSnapshotDescription::serializedSnapshot);
    }
};

} // namespace Tzor::Simulation
