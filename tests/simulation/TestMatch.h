#pragma once
// Matches for the tests: both sides with a deck and three towers each.

#include "simulation/AISystem.h"

#include "TestGameData.h"

namespace Tzor::Simulation {

struct TestPlay
{
    int tick = 0;
    int slot = 0;
    const char* card = "";
    int x = 0; // in the frame of who plays
    int y = 0;
};

inline std::unique_ptr<AISystem> MakeMatch(std::shared_ptr<const IGameDataProvider> data, int localSlot = 0,
                                           bool isReplay = false)
{
    auto system = std::make_unique<AISystem>(std::move(data), isReplay, false, "a match", false);
    system->SetLocalPriority(localSlot);
    return system;
}

inline void AddTowers(AISystem& system)
{
    for (int slot : {0, 1})
        for (int objective : {1, 2, 4})
            system.AddAISystemCommand(system.NewTowerCommand(slot, objective == 4 ? "keep" : "turret", 1, objective));
}

// The action id is the number of the play in its list, so that every client orders them alike.
inline std::shared_ptr<UseCardAISystemCommand> MakePlay(AISystem& system, const TestPlay& play, int number)
{
    const auto command = system.NewUseCardCommand(play.slot, 1, play.card, play.tick, 0, play.x, play.y);
    command->actionID = std::to_string(number);
    return command;
}

inline void TickTo(AISystem& system, int tick)
{
    while (system.TotalTicks() < tick && system.ShouldTick()) {
        system.Tick();
        system.LateTick();
    }
}

} // namespace Tzor::Simulation
