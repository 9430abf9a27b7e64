#pragma once
// The badges that tell the player of something new.

#include "model/player/Notification.h"

#include <string_view>

namespace Tzor::Client {

class IBadges
{
public:
    virtual ~IBadges() = default;

    // Adds or replaces the badge of this id.
    virtual void StoreNewNotification(Events::NotificationType /*type*/, std::string_view /*id*/, Json::Value /*data*/)
    {
    }
    virtual void RemoveNotification(Events::NotificationType /*type*/, std::string_view /*id*/) {}
    virtual Events::Notifications GetNotifications(Events::NotificationType /*type*/) { return {}; }
};

} // namespace Tzor::Client
