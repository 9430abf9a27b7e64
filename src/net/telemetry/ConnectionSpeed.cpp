#include "net/telemetry/ConnectionSpeed.h"

#include "foundation/IConstants.h"
#include "foundation/Neighbour.h"

namespace Tzor::Client {

void ConnectionSpeed::Check(int averageLatencyMs)
{
    const auto& constants = Neighbour<IConstants>();
    if (constants.GetBoolConstant("track_connectivity", false)) {
        isTracking = true;
        if (averageLatencyMs >= constants.GetIntConstant("critical_slow_response_threshold", 0))
            SetStatus(SpeedConnectionStatus::CRITICAL);
        else if (averageLatencyMs > constants.GetIntConstant("slow_response_threshold", 0))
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
