/*
 * Plays the same match with the bot switched off and on, and checks whether cards get played. The
 * switch is static and so outlives a match.
 */
#include "extras/simulation/SandboxSwitches.h"

#include "../../simulation/TestMatch.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

TEST(SandboxSwitches, ABotCanBeSwitchedOff)
{
    // The round with false comes last, so the switch is left at false for whatever runs next in
    // this process.
    for (const bool isInactive : {true, false}) {
        SandboxSwitches::BotInactive = isInactive;
        const auto system = MakeMatch(std::make_shared<TestGameData>());
        system->AddBotForSlot(1);
        for (int slot : {0, 1})
            system->AddCardsForSlot(slot, {{"guard"}, {"archers"}, {"wasps"}, {"barracks"}, {"meteor"}}, {}, false);
        AddTowers(*system);
        TickTo(*system, 1500);
        EXPECT_EQ(system->CurrentState().executeUseCardCommands == 0, isInactive);
    }
}

} // namespace Tzor::Simulation
