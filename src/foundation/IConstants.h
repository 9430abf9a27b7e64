#pragma once
// The constants of the game data, read with what to go on with when one is missing or unreadable, or when there is no
// game data yet.

#include <string>
#include <string_view>

namespace Tzor::Client {

class IConstants
{
public:
    virtual ~IConstants() = default;

    virtual int GetIntConstant(std::string_view /*key*/, int fallback) const { return fallback; }
    virtual bool GetBoolConstant(std::string_view /*key*/, bool fallback) const { return fallback; }
    virtual std::string GetStringConstant(std::string_view /*key*/) const { return {}; }
};

} // namespace Tzor::Client
