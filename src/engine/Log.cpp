#include "engine/Log.h"

#include <cstdio>
#include <mutex>

namespace Engine {

namespace {

struct SinkSlot
{
    std::mutex mutex;
    LogSink sink;
};

// Never destroyed: objects that end with the program may still log.
SinkSlot& Slot()
{
    static auto* slot = new SinkSlot;
    return *slot;
}

constexpr std::string_view Prefixes[] = {"", "warning: ", "error: "};

} // namespace

void WriteLog(LogLevel level, std::string_view text)
{
    SinkSlot& slot = Slot();
    std::lock_guard lock(slot.mutex);
    if (slot.sink)
        slot.sink(level, text);
    else
        fmt::print(stderr, "{}{}\n", Prefixes[static_cast<int>(level)], text);
}

LogSink SetLogSink(LogSink sink)
{
    SinkSlot& slot = Slot();
    std::lock_guard lock(slot.mutex);
    return std::exchange(slot.sink, std::move(sink));
}

} // namespace Engine
