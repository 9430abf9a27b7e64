#pragma once
// The settings that the server keeps for the player.

#include "net/requests/Answer.h"

#include <string_view>

namespace Tzor::Client {

class ISettings
{
public:
    virtual ~ISettings() = default;

    virtual void GetSettings(Done callback) { callback({}); } // loads them from the server
    virtual bool HasCompletedStep(std::string_view /*tutorialStep*/) const { return false; }
    virtual void Clear() {}
};

} // namespace Tzor::Client
