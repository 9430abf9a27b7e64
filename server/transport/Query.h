#pragma once

#include "json/Json.h"

#include <string_view>

namespace Tzor::Server {

// The values of "path?name=value&...", all of them texts; null without a query.
Json::Value ParseQuery(std::string_view target);

} // namespace Tzor::Server
