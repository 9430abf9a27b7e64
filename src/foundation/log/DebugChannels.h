#pragma once
// Groups of messages that only developers want to read. The developers' start menu switches the groups on and off, and
// reads the stored switches; in a game that was started without that menu, all groups are off.
//
//     Debug::LogError("a play has come late", DebugChannel::PVP);
//
// Needs preferences; main thread only.

#include "json/Fields.h"

#include <string>
#include <string_view>

namespace Tzor::Trevane {

enum class DebugChannel
{
    DBG_GENERAL,
    DBG_RENDERING,
    DBG_CUSTOM1,
    DBG_CUSTOM2,
    PVP,
    ABILITIES,
    AI,
    AUDIO,
    OUTPUT,
    SERVER,
    FX,
    DBG_NUM_CHANNELS,
};
JSON_ENUM(DebugChannel, DBG_GENERAL, DBG_RENDERING, DBG_CUSTOM1, DBG_CUSTOM2, PVP, ABILITIES, AI, AUDIO, OUTPUT, SERVER,
          FX)

// The stored switches: integers, of which all but 0 mean on.
struct DebugChannelUtility
{
    static std::string FormatChannelPref(DebugChannel channel);
    static bool HasChannelPref(DebugChannel channel);
    static bool GetChannelPref(DebugChannel channel);
    static void SetChannelPref(DebugChannel channel, int value); // doesn't write the preferences to the disk
};

// Which channels are on in this run. Changes aren't stored.
struct DebugChannelManager
{
    static void Init();
    static bool ChannelEnabled(int index);
    static void EnableChannel(int index);
    static void DisableChannel(int index);
};

} // namespace Tzor::Trevane

namespace Tzor {

struct Debug
{
    static inline bool editorShowDebug = false;

    static void Initialize() { Trevane::DebugChannelManager::Init(); }

    // Logs only while editorShowDebug is set and the channel is on.
    static void LogError(std::string_view text, Trevane::DebugChannel channel = Trevane::DebugChannel::DBG_GENERAL);
};

} // namespace Tzor
