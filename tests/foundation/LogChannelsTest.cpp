#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "foundation/elsewhere/LogManager.h"
#include "foundation/log/DebugChannels.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Tzor::Trevane {

namespace {

class LogChannelsTest : public testing::Test
{
protected:
    ~LogChannelsTest() override { Engine::SetLogSink(previous); }

    Engine::Preferences preferences;
    std::vector<std::string> lines;
    Engine::LogSink previous =
        Engine::SetLogSink([this](Engine::LogLevel, std::string_view line) { lines.emplace_back(line); });
};

} // namespace

TEST_F(LogChannelsTest, SwitchesOutliveTheRun)
{
    {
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

TEST_F(LogChannelsTest, StoredSwitchesAreCompletedOrStartAnew)
{
    const std::string all = R"({"GENERAL":true,"AI":true,"ANIMATION":true,"AUDIO":true,"RENDERING":true,)"
                            R"("SERVER":true,"GAMEPLAY":true,"UI":true})";
    const std::string withoutAi = R"({"GENERAL":true,"AI":false,"ANIMATION":true,"AUDIO":true,"RENDERING":true,)"
                                  R"("SERVER":true,"GAMEPLAY":true,"UI":true})";
    for (const auto& [stored, expected] : std::vector<std::pair<std::string, std::string>>{
             {"{}", all}, {"[1", all}, {R"({"AI":"x"})", all}, {R"({"AI":false})", withoutAi}}) {
        preferences.SetString(LogManager::LOG_MANAGER_PLAYER_PREFS_KEY, stored);
        const LogManager log;
        EXPECT_EQ(preferences.GetString(LogManager::LOG_MANAGER_PLAYER_PREFS_KEY), expected) << stored;
    }
}

TEST_F(LogChannelsTest, DebugChannelsFollowTheirPreferences)
{
    Debug::Initialize();
    EXPECT_TRUE(DebugChannelManager::ChannelEnabled(0));
    for (int i = 1; i <= 11; ++i)
        EXPECT_FALSE(DebugChannelManager::ChannelEnabled(i));

    preferences.SetInt("channelDBG_GENERAL", 0);
    preferences.SetInt("channelPVP", 1);
    Debug::Initialize();
    EXPECT_FALSE(DebugChannelManager::ChannelEnabled(0));
    EXPECT_TRUE(DebugChannelManager::ChannelEnabled(static_cast<int>(DebugChannel::PVP)));
}

} // namespace Tzor::Trevane
