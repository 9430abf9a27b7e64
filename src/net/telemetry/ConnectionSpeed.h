#pragma once
// Whether the server answers slowly, for the screens that warn the player of it before a match. Measured only while the
// game data asks for it.

#include "engine/events/Listeners.h"

namespace Tzor::Client {

enum class SpeedConnectionStatus
{
    NORMAL,
    SLOW,
    CRITICAL,
};

class ConnectionSpeed
{
public:
    // Called after each reply, also when the status stays as it was.
    Engine::Listeners<SpeedConnectionStatus> onStatusChange;

    SpeedConnectionStatus Status() const { return status; }

    void Check(int averageLatencyMs);

private:
    void SetStatus(SpeedConnectionStatus value);

    SpeedConnectionStatus status = SpeedConnectionStatus::NORMAL;
    bool isTracking = false;
};

} // namespace Tzor::Client
