#pragma once
// Badges that count the unread notifications of one type. This game uses NotificationsMultipleTypesController, which
// takes any list of types.

#include "ui/common/badges/NotificationsListenerController.h"

namespace Tzor::Events {

class NotificationsMailController : public NotificationsListenerController
{
public:
    int GetNotificationCount() const override { return CountUnread(NotificationType::MAIL); }
};

class NotificationsNewsController : public NotificationsListenerController
{
public:
    static int GetActiveNotificationCount() { return CountUnread(NotificationType::NEWS); }
    int GetNotificationCount() const override { return GetActiveNotificationCount(); }
};

} // namespace Tzor::Events
