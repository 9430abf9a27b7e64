#pragma once
// Log messages in colours and in groups that a developer switches on and off on the device; the switches outlive the
// run. For our other games: this one logs with Engine::LogError and similar functions, and uses DebugChannels for what
// only developers want to read.
//
//     LogManager::Instance().LogWarning("no free voice", LogChannel::AUDIO);
//
// Needs preferences. Main thread only.

#include "json/Fields.h"

#include <map>
#include <string_view>

namespace Engine {
enum class LogLevel;
}

namespace Tzor::Trevane {

enum class LogChannel
{
    GENERAL,
    AI,
    ANIMATION,
    AUDIO,
    RENDERING,
    SERVER,
    GAMEPLAY,
    UI,
};
JSON_ENUM(LogChannel, GENERAL, AI, ANIMATION, AUDIO, RENDERING, SERVER, GAMEPLAY, UI)

enum class LogColor
{
    GENERAL, // no colour
    GREEN,
    RED,
    ORANGE,
};

class LogManager
{
public:
    static constexpr char LOG_MANAGER_PLAYER_PREFS_KEY[] = "LOG_MANAGER_PLAYER_PREFS_KEY";

    bool logsEnabled = true; // false silences all channels

    // Reads the switches; channels that have none yet are on.
    LogManager();
    static LogManager& Instance();

    void Log(std::string_view text, LogChannel channel, LogColor color = LogColor::GENERAL);
    void LogWarning(std::string_view text, LogChannel channel, LogColor color = LogColor::GENERAL);
    void LogError(std::string_view text, LogChannel channel, LogColor color = LogColor::GENERAL);

    void ToggleChannel(LogChannel channel, bool toggle);

private:
    void Write(Engine::LogLevel level, std::string_view text, LogChannel channel, LogColor color);
    void Save();

    std::map<LogChannel, bool> channelDict;
};

} // namespace Tzor::Trevane
