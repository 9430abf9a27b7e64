#pragma once
// Seconds by the device's clock since the program started. Unlike Engine::Clock::RealTime it goes on while the device
// sleeps, which tells how long the app was away; setting the clock moves it too.

namespace Tzor::Trevane {

struct TimeHelper
{
    static double RealtimeSinceStartup();
};

} // namespace Tzor::Trevane
