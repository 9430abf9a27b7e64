#pragma once
// The analytics of what players do.

#include "model/player/User.h"

namespace Tzor::Client {

class IAnalytics
{
public:
    virtual ~IAnalytics() = default;

    virtual void ReportUserEvent(const Model::User& /*user*/) {} // the account has changed
};

} // namespace Tzor::Client
