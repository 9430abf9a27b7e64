/*
 * Sends heartbeats and analytics events. Heartbeats depend on a logged-in user and can report
 * back, while analytics events go out without a callback, so their callers don't learn of a
 * failure.
 */
#include "net/services/SessionService.h"

#include "net/client/ClientManager.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

void SessionService::HeartbeatCall(Done callback)
{
    if (ClientManager::Instance().User())
        Send(Endpoints::HEARTBEAT, {}, std::move(callback));
    else if (callback)
        callback({});
}

void SessionService::SendAnalytics(const Model::AnalyticsEvent& event)
{
    Send(Endpoints::ANALYTICS, event);
}

void SessionService::SendOpenAnalytics(const Model::AnalyticsEvent& event)
{
    Send(Endpoints::OPEN_ANALYTICS, event);
}

} // namespace Tzor::Client
