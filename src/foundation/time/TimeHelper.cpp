/*
 * Passes on the engine clock's RealTime through a static call.
 */
#include "foundation/time/TimeHelper.h"

#include "engine/time/Clock.h"

namespace Tzor::Trevane {

double TimeHelper::RealtimeSinceStartup()
{
    return Engine::Clock::Instance().RealTime();
}

} // namespace Tzor::Trevane
