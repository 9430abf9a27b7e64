#pragma once
// Seconds since the program started. They go on while the device sleeps, which tells how long the app was away.

namespace Tzor::Trevane {

struct TimeHelper
{
    static double RealtimeSinceStartup();
};

} // namespace Tzor::Trevane
