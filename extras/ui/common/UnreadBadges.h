#pragma once
// Badges that count only what is unread of one type. Here NotificationsMultipleTypesController does that for any list.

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
