/*
 * Checks that a log manager keeps its channel switches in the preferences and applies them to each
 * line. The fixture diverts the engine's log into a list, so the tests compare exactly what got
 * through.
 */
#include "extras/foundation/LogManager.h"

#include "engine/Log.h"
#include "engine/device/Preferences.h"

#include <gtest/gtest.h>

namespace Tzor::Trevane {

namespace {

class LogManagerTest : public testing::Test
{
protected:
    // The sink writes to this fixture, so it is replaced here, before the members are destroyed.
    ~LogManagerTest() override { Engine::SetLogSink(previous); }

    Engine::Preferences preferences;
    // Declared before previous, whose initializer installs the sink that appends to this list.
    std::vector<std::string> lines;
    Engine::LogSink previous =
        Engine::SetLogSink([this](Engine::LogLevel, std::string_view line) { lines.emplace_back(line); });
};

} // namespace

TEST_F(LogManagerTest, SwitchesOutliveTheRun)
{
    {
        // The inner scope ends the first manager, so the second can know of the switch only from
        // the preferences.
        LogManager log;
        log.LogError("too loud", LogChannel::AUDIO, LogColor::RED);
        log.ToggleChannel(LogChannel::AUDIO, false);
        log.LogError("too loud", LogChannel::AUDIO, LogColor::RED);
        EXPECT_EQ(lines, (std::vector<std::string>{"<color=red>too loud</color>"}));
    }
    LogManager log;
    log.Log("still too loud", LogChannel::AUDIO);
    log.Log("shown", LogChannel::UI);
    EXPECT_EQ(lines.back(), "shown");
    EXPECT_EQ(lines.size(), 2u);
}

TEST_F(LogManagerTest, StoredSwitchesAreCompletedOrStartAnew)
{
    const std::string all = R"({"GENERAL":true,"AI":true,"ANIMATION":true,"AUDIO":true,"RENDERING":true,)"
                            R"("SERVER":true,"GAMEPLAY":true,"UI":true})";
    const std::string withoutAi = R"({"GENERAL":true,"AI":false,"ANIMATION":true,"AUDIO":true,"RENDERING":true,)"
                                  R"("SERVER":true,"GAMEPLAY":true,"UI":true})";
    // Broken JSON and a value of the wrong type fall back to all channels on; a valid partial
    // record keeps its AI switch and gains the other seven.
    for (const auto& [stored, expected] : std::vector<std::pair<std::string, std::string>>{
             {"{}", all}, {"[1", all}, {R"({"AI":"x"})", all}, {R"({"AI":false})", withoutAi}}) {
        preferences.SetString(LogManager::LOG_MANAGER_PLAYER_PREFS_KEY, stored);
        const LogManager log;
        EXPECT_EQ(preferences.GetString(LogManager::LOG_MANAGER_PLAYER_PREFS_KEY), expected) << stored;
    }
}

} // namespace Tzor::Trevane
