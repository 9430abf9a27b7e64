/*
 * Keeps one list of hooks for requests and one for answers, and runs each from front to back.
 */
#include "net/transport/ClientMiddleware.h"

namespace Tzor::Client {

ClientMiddleware& ClientMiddleware::BeforeRequest(RequestHook hook)
{
    requestMiddlewares.push_back(std::move(hook));
    return *this;
}

ClientMiddleware& ClientMiddleware::AfterResponse(ResponseHook hook)
{
    responseMiddlewares.push_back(std::move(hook));
    return *this;
}

void ClientMiddleware::ExecuteBeforeRequest(RequestBuilder& request) const
{
    // The hooks share one request, so each sees what earlier ones changed. None may add a hook
    // meanwhile, which could move the list.
    for (const auto& hook : requestMiddlewares)
        hook(request);
}

void ClientMiddleware::ExecuteAfterResponse(const std::optional<ResponseError>& error,
                                            const BaseResponseWrapper& reply) const
{
    for (const auto& hook : responseMiddlewares)
        hook(error, reply);
}

} // namespace Tzor::Client
