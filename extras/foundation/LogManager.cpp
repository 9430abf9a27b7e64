/*
 * Filters log messages by channel, with switches held in one map that is loaded from the
 * preferences when the object is made. The public log methods differ only in the level they hand
 * to Write, which checks the switches and adds the colour. ToggleChannel saves the map at once, so
 * a switch needs no separate call to last; logsEnabled isn't saved.
 */
#include "extras/foundation/LogManager.h"

#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "json/Json.h"

namespace Tzor::Trevane {

LogManager::LogManager()
{
    try {
        const auto stored = Engine::Preferences::Instance().GetString(LOG_MANAGER_PLAYER_PREFS_KEY, "{}");
        Json::Read(Json::ParseText(stored), channelDict);
    } catch (const Json::Error& error) {
        Engine::LogError("the stored log channels are unreadable, all are on: {}", error.what());
        // Drops whatever was read before the error, so that the loop below turns every channel on.
        channelDict.clear();
    }

    bool added = false;
    // emplace leaves an existing entry alone, so a stored false stays false. It stands before the
    // `||`, or the first added channel would keep the later ones from being entered.
    for (const auto& channel : EnumNames(LogChannel()))
        added = channelDict.emplace(static_cast<LogChannel>(channel.value), true).second || added;
    if (added)
        Save();
}

LogManager& LogManager::Instance()
{
    static LogManager instance;
    return instance;
}

void LogManager::Log(std::string_view text, LogChannel channel, LogColor color)
{
    Write(Engine::LogLevel::INFO, text, channel, color);
}

void LogManager::LogWarning(std::string_view text, LogChannel channel, LogColor color)
{
    Write(Engine::LogLevel::WARNING, text, channel, color);
}

void LogManager::LogError(std::string_view text, LogChannel channel, LogColor color)
{
    Write(Engine::LogLevel::ERROR, text, channel, color);
}

void LogManager::ToggleChannel(LogChannel channel, bool toggle)
{
    const auto found = channelDict.find(channel);
    // The constructor enters every named channel, so only a number outside the enum ends here.
    if (found == channelDict.end())
        return Engine::LogError("LogManager does not contain channel: {}", static_cast<int>(channel));
    found->second = toggle;
    Save();
}

void LogManager::Write(Engine::LogLevel level, std::string_view text, LogChannel channel, LogColor color)
{
    static constexpr std::string_view COLORS[] = {"", "green", "red", "orange"};

    const auto enabled = channelDict.find(channel);
    if (!logsEnabled || enabled == channelDict.end() || !enabled->second)
        return;

    const auto index = static_cast<size_t>(color);
    // An unknown colour is reported, but the message itself is still written, just without colour
    // tags.
    if (index >= std::size(COLORS))
        Engine::LogError("Unhandled log color: {}", index);
    if (index == 0 || index >= std::size(COLORS))
        Engine::WriteLog(level, text);
    else
        Engine::WriteLog(level, fmt::format("<color={}>{}</color>", COLORS[index], text));
}

void LogManager::Save()
{
    // Channels are written by name, so the stored switches don't depend on the order of the enum.
    Engine::Preferences::Instance().SetString(LOG_MANAGER_PLAYER_PREFS_KEY,
                                              Json::WriteText(channelDict, {.enums = Json::EnumForm::NAME}));
}

} // namespace Tzor::Trevane
