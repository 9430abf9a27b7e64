/*
 * Turns an endpoint's options into calls on a new RequestBuilder; Latency and Off lock the weak
 * client for just one call and do without it when it is gone.
 */
#include "net/requests/Service.h"

namespace Tzor::Client {

std::shared_ptr<RequestBuilder> Service::Prepare(const char* path, const EndpointOptions& options) const
{
    auto request = std::make_shared<RequestBuilder>(client, path);
    if (options.background)
        request->Background();
    if (options.forceSocket)
        request->ForceSocket();
    if (options.forceNonFatal)
        request->ForceNonFatalRequest();
    // Zero or less leaves the builder's own setting untouched, and so it is for the timeout.
    if (options.maxAttempts > 0)
        request->MaxAttempts(options.maxAttempts);
    if (options.timeoutSeconds > 0)
        request->Timeout(options.timeoutSeconds);
    if (options.repeated)
        request->Repeated();
    return request;
}

int Service::Latency() const
{
    const auto living = client.lock();
    return living ? living->GetAverageLatency() : 0;
}

void Service::Off(const std::string& event)
{
    if (const auto living = client.lock())
        living->Off(event);
}

} // namespace Tzor::Client
