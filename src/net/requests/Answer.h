#pragma once
// The callbacks of functions that ask the server or wait for another part of the client. Each is called exactly once,
// on the main thread, with an error or with the result. After an error the result is empty.

#include "model/Response.h"

#include <functional>
#include <optional>

namespace Tzor::Client {

using Error = std::optional<ResponseError>;

using Done = std::function<void(const Error& error)>;

template <class T> using Answer = std::function<void(const Error& error, const T& result)>;

} // namespace Tzor::Client
