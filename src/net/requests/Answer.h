#pragma once
// The callbacks with which everything that asks the server, or waits for another part of the client, is called. Each is
// called exactly once, on the main thread, with an error or with the result; beside an error the result is an empty
// one.

#include "model/Response.h"

#include <functional>
#include <optional>

namespace Tzor::Client {

using Error = std::optional<ResponseError>;

using Done = std::function<void(const Error& error)>;

template <class T> using Answer = std::function<void(const Error& error, const T& result)>;

} // namespace Tzor::Client
