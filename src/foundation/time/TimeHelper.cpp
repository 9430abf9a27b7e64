#include "foundation/time/TimeHelper.h"

#include "engine/time/Clock.h"

namespace Tzor::Trevane {

double TimeHelper::RealtimeSinceStartup()
{
    static const double start = Engine::Clock::Instance().UtcTime();
    return Engine::Clock::Instance().UtcTime() - start;
}

} // namespace Tzor::Trevane
