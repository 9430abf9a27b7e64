#pragma once
// What keeps a session going and what is told about it, without anybody asking.

#include "model/Telemetry.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class SessionService : public Service
{
public:
    using Service::Service;

    // Tells the server that the player is still there. Without a player it answers at once.
    void HeartbeatCall(Done callback = {});

    void SendAnalytics(const Model::AnalyticsEvent& event);
    void SendOpenAnalytics(const Model::AnalyticsEvent& event); // also before the login
};

} // namespace Tzor::Client
