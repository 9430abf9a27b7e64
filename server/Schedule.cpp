/*
 * Keeps actions sorted by due time and runs them from the earliest.
 */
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
    const auto isDue = [&] { return !actions.empty() && actions.begin()->first <= now; };
    if (!isDue())
        return;
    // Taken out before it runs, so that an action may itself schedule others.
    while (isDue())
        actions.extract(actions.begin()).mapped()();
    if (afterwards)
        afterwards();
}

} // namespace Tzor::Server
