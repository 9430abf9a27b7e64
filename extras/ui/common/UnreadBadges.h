#pragma once
// Badges that count the unread notifications of one type. This game uses NotificationsMultipleTypesController, which
// takes any list of types.

#include "data/notifications/NotificationsManager.h"
#include "ui/common/badges/NotificationsListenerController.h"

namespace Tzor::Events {

class NotificationsMailController : public NotificationsListenerController
{
public:
    int GetNotificationCount() const override
    {
        return NotificationsManager::Instance().CountUnread(NotificationType::MAIL);
    }
};

class NotificationsNewsController : public NotificationsListenerController
{
public:
    static int GetActiveNotificationCount()
    {
        return NotificationsManager::Instance().CountUnread(NotificationType::NEWS);
    }
    int GetNotificationCount() const override { return GetActiveNotificationCount(); }
};

} // namespace Tzor::Events
