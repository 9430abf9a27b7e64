/*
 * Keeps one bit per debug channel and lets a message through only if its bit is set. Init copies
 * the stored switches into these bits, and logging then looks at the bits alone, so a switch
 * stored later has no effect until Init runs again or the channel is switched directly.
 */
#include "foundation/log/DebugChannels.h"

#include "engine/Log.h"
#include "engine/device/Preferences.h"

#include <bitset>

namespace Tzor::Trevane {

namespace {

constexpr int CHANNEL_COUNT = static_cast<int>(DebugChannel::DBG_NUM_CHANNELS);

std::bitset<CHANNEL_COUNT> channels;

void Switch(int index, bool on)
{
    // Other indices are ignored, since operator[] of std::bitset doesn't check its range.
    if (index >= 0 && index < CHANNEL_COUNT)
        channels[index] = on;
}

} // namespace

std::string DebugChannelUtility::FormatChannelPref(DebugChannel channel)
{
    for (const auto& known : EnumNames(channel))
        if (known.value == static_cast<int>(channel))
            return "channel" + std::string(known.name);
    // Reached by a value that has no name in the list, such as DBG_NUM_CHANNELS, which gives
    // channel11.
    return "channel" + std::to_string(static_cast<int>(channel));
}

bool DebugChannelUtility::HasChannelPref(DebugChannel channel)
{
    return Engine::Preferences::Instance().HasKey(FormatChannelPref(channel));
}

bool DebugChannelUtility::GetChannelPref(DebugChannel channel)
{
    return Engine::Preferences::Instance().GetInt(FormatChannelPref(channel)) != 0;
}

void DebugChannelUtility::SetChannelPref(DebugChannel channel, int value)
{
    Engine::Preferences::Instance().SetInt(FormatChannelPref(channel), value);
}

void DebugChannelManager::Init()
{
    for (int i = 0; i < CHANNEL_COUNT; ++i)
        channels[i] = DebugChannelUtility::GetChannelPref(static_cast<DebugChannel>(i));
    // Has to follow the loop, which would clear this bit again. A missing key turns the general
    // channel on, but a stored 0 keeps it off.
    if (!DebugChannelUtility::HasChannelPref(DebugChannel::DBG_GENERAL))
        channels[0] = true;
}

bool DebugChannelManager::ChannelEnabled(int index)
{
    return index >= 0 && index < CHANNEL_COUNT && channels[index];
}

void DebugChannelManager::EnableChannel(int index)
{
    Switch(index, true);
}

void DebugChannelManager::DisableChannel(int index)
{
    Switch(index, false);
}

} // namespace Tzor::Trevane

namespace Tzor {

void Debug::LogError(std::string_view text, Trevane::DebugChannel channel)
{
    if (editorShowDebug && Trevane::DebugChannelManager::ChannelEnabled(static_cast<int>(channel)))
        Engine::WriteLog(Engine::LogLevel::ERROR, text);
}

} // namespace Tzor
