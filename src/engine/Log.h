#pragma once
// The log of the whole program, at three levels. Any thread may write to it. Lines go to standard error unless a sink
// takes them, as a test or a screen does.
//
//     Engine::LogWarning("no text for {}", key);
//
// The compiler checks format texts, so a text from outside can't be used as one.

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>
#include <utility>

namespace Engine {

enum class LogLevel
{
    INFO,
    WARNING,
    ERROR,
};

void WriteLog(LogLevel level, std::string_view text);

using LogSink = std::function<void(LogLevel, std::string_view)>;

// Installs a sink and returns the previous one, so that it can be restored. An empty sink means standard error. A sink
// is called by one thread at a time, and must not write to the log.
LogSink SetLogSink(LogSink sink);

template <class... Args> void LogInfo(fmt::format_string<Args...> text, Args&&... args)
{
    WriteLog(LogLevel::INFO, fmt::format(text, std::forward<Args>(args)...));
}

template <class... Args> void LogWarning(fmt::format_string<Args...> text, Args&&... args)
{
    WriteLog(LogLevel::WARNING, fmt::format(text, std::forward<Args>(args)...));
}

template <class... Args> void LogError(fmt::format_string<Args...> text, Args&&... args)
{
    WriteLog(LogLevel::ERROR, fmt::format(text, std::forward<Args>(args)...));
}

} // namespace Engine
