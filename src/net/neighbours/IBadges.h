#pragma once
// The badges that tell of something new.

#include "model/player/Notification.h"

#include <string>

namespace Tzor::Client {

class IBadges
{
public:
    virtual ~IBadges() = default;

    // Adds or replaces the badge of this id.
    virtual void StoreNewNotification(Events::NotificationType /*type*/, const std::string& /*id*/,
                                      const Json::Value& /*data*/)
    {
    }
    virtual Events::Notifications GetNotifications(Events::NotificationType /*type*/) const { return {}; }
    virtual void RemoveNotification(Events::NotificationType /*type*/, const std::string& /*id*/) {}
};

} // namespace Tzor::Client
