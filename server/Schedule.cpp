#include "server/Schedule.h"

#include "engine/time/Clock.h"

namespace Tzor::Server {

void Schedule::After(double seconds, Action action)
{
    actions.emplace(Engine::Clock::Instance().RealTime() + seconds, std::move(action));
}

void Schedule::Run()
{
    const double now = Engine::Clock::Instance().RealTime();
    while (!actions.empty() && actions.begin()->first <= now)
        actions.extract(actions.begin()).mapped()();
}

} // namespace Tzor::Server
