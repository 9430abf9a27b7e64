#pragma once
// Requests that the client sends without any action of the player: heartbeats, which keep the session going, and
// analytics.

#include "model/Telemetry.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class SessionService : public Service
{
public:
    using Service::Service;

    // Tells the server that the player is still there. While nobody is logged in, sends nothing and calls back at once.
    void HeartbeatCall(Done callback = {});

    void SendAnalytics(const Model::AnalyticsEvent& event);
    void SendOpenAnalytics(const Model::AnalyticsEvent& event); // also before the login
};

} // namespace Tzor::Client
