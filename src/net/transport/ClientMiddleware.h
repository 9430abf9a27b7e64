#pragma once
// The hooks around every request of a Client: some add headers before each attempt, others see each final answer before
// the caller does. Lives as long as its Client.

#include "model/Response.h"

#include <functional>
#include <optional>
#include <vector>

namespace Tzor::Client {

class ClientMiddleware
{
public:
    using RequestHook = std::function<void(RequestBuilder& request)>;

    // If there is an error, `reply` is empty and lacks its originalRequest.
    using ResponseHook =
        std::function<void(const std::optional<ResponseError>& error, const BaseResponseWrapper& reply)>;

    // Hooks run in the order in which they were added.
    ClientMiddleware& BeforeRequest(RequestHook hook);
    ClientMiddleware& AfterResponse(ResponseHook hook);

    void ExecuteBeforeRequest(RequestBuilder& request) const;
    void ExecuteAfterResponse(const std::optional<ResponseError>& error, const BaseResponseWrapper& reply) const;

private:
    std::vector<RequestHook> requestMiddlewares;
    std::vector<ResponseHook> responseMiddlewares;
};

} // namespace Tzor::Client
