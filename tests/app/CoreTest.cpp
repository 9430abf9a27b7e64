/*
 * Checks that a running Core writes changed preferences to disk, both in the course of its frames
 * and at once when it is paused.
 */
#include "app/Core.h"
#include "engine/device/Preferences.h"
#include "engine/time/Clock.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

namespace Tzor::Trevane {

TEST(Core, KeepsThePreferencesWhileItRuns)
{
    const TemporaryFolder folder;
    Engine::ManualClock clock;
    Core core({.dataFolder = folder.path, .offlineTexts = SourcePath("content/offline")});
    const auto change = [](int value) { Engine::Preferences::Instance().SetInt("changed", value); };
    const auto valueOnDisk = [&folder] {
        // While it lives, this second object read from the folder answers as the instance, so the
        // lambda sees the file and not the Core's memory.
        const DevicePreferences another(folder.path);
        return Engine::Preferences::Instance().GetInt("changed");
    };

    change(1);
    for (int frame = 0; frame < 60; ++frame) {
        clock.Advance(0.1);
        core.world.Step();
    }
    // The frames pass on the manual clock, but the writing thread needs real time, hence a real
    // deadline.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (valueOnDisk() != 1 && std::chrono::steady_clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::milliseconds(5)); // another thread writes
    EXPECT_EQ(valueOnDisk(), 1);
    change(2);
    core.world.SetPaused(true);
    EXPECT_EQ(valueOnDisk(), 2) << "the system may end the program in the background";
}

} // namespace Tzor::Trevane
