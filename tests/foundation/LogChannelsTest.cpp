/*
 * Checks that each debug channel takes its state from a preference when Debug::Initialize runs.
 * Log lines go to a list in the meantime.
 */
#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "foundation/log/DebugChannels.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Tzor::Trevane {

namespace {

class LogChannelsTest : public testing::Test
{
protected:
    // Runs before the members are destroyed, so no line can reach a list that is gone.
    ~LogChannelsTest() override { Engine::SetLogSink(previous); }

    Engine::Preferences preferences;
    std::vector<std::string> lines;
    // Keeps the former sink for the destructor. It must be declared after lines, which the new
    // sink fills.
    Engine::LogSink previous =
        Engine::SetLogSink([this](Engine::LogLevel, std::string_view line) { lines.emplace_back(line); });
};

} // namespace

TEST_F(LogChannelsTest, DebugChannelsFollowTheirPreferences)
{
    Debug::Initialize();
    EXPECT_TRUE(DebugChannelManager::ChannelEnabled(0));
    // Without preferences only channel 0 is on.
    for (int i = 1; i <= 11; ++i)
        EXPECT_FALSE(DebugChannelManager::ChannelEnabled(i));

    preferences.SetInt("channelDBG_GENERAL", 0);
    preferences.SetInt("channelPVP", 1);
    // The preferences are read only here, so a change needs another call to take effect.
    Debug::Initialize();
    EXPECT_FALSE(DebugChannelManager::ChannelEnabled(0));
    EXPECT_TRUE(DebugChannelManager::ChannelEnabled(static_cast<int>(DebugChannel::PVP)));
}

} // namespace Tzor::Trevane
