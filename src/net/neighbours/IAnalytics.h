#pragma once
// Reports to the analytics what players do.

#include "model/player/User.h"

namespace Tzor::Client {

class IAnalytics
{
public:
    virtual ~IAnalytics() = default;

    virtual void ReportUserEvent(const Model::User& /*user*/) {} // called after the account has changed
};

} // namespace Tzor::Client
