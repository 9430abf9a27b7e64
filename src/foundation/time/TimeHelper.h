#pragma once
// Seconds since the program started, including those in which the device slept.

namespace Tzor::Trevane {

struct TimeHelper
{
    static double RealtimeSinceStartup();
};

} // namespace Tzor::Trevane
