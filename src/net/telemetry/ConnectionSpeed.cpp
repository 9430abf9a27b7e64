/*
 * Grades the average latency by two thresholds from the game data and tells the listeners, going
 * back to NORMAL once when tracking is switched off.
 */
#include "net/telemetry/ConnectionSpeed.h"

#include "foundation/ConstantWrapper.h"

namespace Tzor::Client {

void ConnectionSpeed::Check(int averageLatencyMs)
{
    const Gamedata::ConstantWrapper constants;
    if (constants.IsConnectivityTracked()) {
        isTracking = true;
        // The critical threshold itself already counts as CRITICAL, while an average equal to the
        // slow one is still NORMAL.
        if (averageLatencyMs >= constants.GetCriticalSlowResponseThreshold())
            SetStatus(SpeedConnectionStatus::CRITICAL);
        else if (averageLatencyMs > constants.GetSlowResponseThreshold())
            SetStatus(SpeedConnectionStatus::SLOW);
        else
            SetStatus(SpeedConnectionStatus::NORMAL);
    } else if (std::exchange(isTracking, false)) {
        SetStatus(SpeedConnectionStatus::NORMAL);
    }
}

void ConnectionSpeed::SetStatus(SpeedConnectionStatus value)
{
    status = value;
    onStatusChange.Call(value);
}

} // namespace Tzor::Client
