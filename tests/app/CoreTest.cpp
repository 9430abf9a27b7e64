#include "app/Core.h"
#include "engine/device/Preferences.h"
#include "engine/time/Clock.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace Tzor::Trevane {

TEST(Core, KeepsThePreferencesWhileItRuns)
{
    const TemporaryFolder folder;
    Engine::ManualClock clock;
    Core core({.dataFolder = folder.path, .offlineTexts = SourcePath("content/offline")});
    const auto change = [](int value) { Engine::Preferences::Instance().SetInt("changed", value); };
    const auto valueOnDisk = [&folder] {
        const DevicePreferences another(folder.path);
        return Engine::Preferences::Instance().GetInt("changed");
    };

    change(1);
    for (int frame = 0; frame < 60; ++frame) {
        clock.Advance(0.1);
        core.world.Step();
    }
    EXPECT_EQ(valueOnDisk(), 1);
    change(2);
    core.world.SetPaused(true);
    EXPECT_EQ(valueOnDisk(), 2) << "the system may end the program in the background";
}

} // namespace Tzor::Trevane
