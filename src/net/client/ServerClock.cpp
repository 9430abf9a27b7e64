#include "net/client/ServerClock.h"

#include "engine/time/Clock.h"

namespace Tzor::Client {

void ServerClock::Synchronise(double serverMs)
{
    if (serverMs > serverTs) {
        serverTs = serverMs;
        deltaTs = Engine::Clock::Instance().RealTime();
    }
}

double ServerClock::GetUTCTimeMilliseconds() const
{
    return serverTs + (Engine::Clock::Instance().RealTime() - deltaTs) * 1000;
}

std::tm ServerClock::GetLocalTimeByUTCTimestamp(int64_t seconds)
{
    const auto time = static_cast<std::time_t>(seconds);
    std::tm calendar{};
    localtime_r(&time, &calendar);
    return calendar;
}

} // namespace Tzor::Client
