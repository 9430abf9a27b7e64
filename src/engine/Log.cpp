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

constexpr std::string_view PREFIXES[] = {"", "warning: ", "error: "};

} // namespace

void WriteLog(LogLevel level, std::string_view text)
{
    SinkSlot& slot = Slot();
    std::lock_guard lock(slot.mutex);
    if (slot.sink)
        return slot.sink(level, text);
    const std::string line = fmt::format("{}{}\n", PREFIXES[static_cast<int>(level)], text);
    std::fwrite(line.data(), 1, line.size(), stderr); // may fail, as on a full disk; fmt::print would throw then
}

LogSink SetLogSink(LogSink sink)
{
    SinkSlot& slot = Slot();
    std::lock_guard lock(slot.mutex);
    return std::exchange(slot.sink, std::move(sink));
}

} // namespace Engine
