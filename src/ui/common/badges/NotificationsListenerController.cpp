/*
 * Keeps a badge's number and visibility in step with the NotificationsManager. OnEnable, SetType
 * and the NOTIFICATIONS_UPDATED event all lead to Refresh, which asks the virtual
 * GetNotificationCount. A subclass thus changes how things are counted without touching the
 * display.
 */
#include "ui/common/badges/NotificationsListenerController.h"

#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Tzor::Events {

static const Engine::ComponentClasses<NotificationsListenerController, NotificationsMultipleTypesController>
    badgeClasses;

void NotificationsListenerController::SetType(NotificationType type)
{
    notificationType = type;
    Refresh();
}

int NotificationsListenerController::GetNotificationCount() const
{
    return NotificationsManager::Instance().GetNotificationsCountForType(notificationType);
}

void NotificationsListenerController::OnEnable()
{
    // Draws the badge at once, since the event reports only later changes.
    Refresh();
    Trevane::GameEventsManager::Instance().RegisterListener(Trevane::GameEventsConstants::NOTIFICATIONS_UPDATED,
                                                            {this, &NotificationsListenerController::OnUpdated});
}

void NotificationsListenerController::Refresh()
{
    const int count = GetNotificationCount();
    Krel::UI::ToggleObjects(notificationObjects, count > 0);
    ::UI::RichTextExtension::Text(notificationCount, std::to_string(count));
}

int NotificationsMultipleTypesController::GetNotificationCount() const
{
    // The call names the base class because a plain call would come back to this override and
    // never end.
    if (notificationTypeList.empty())
        return NotificationsListenerController::GetNotificationCount();
    NotificationsManager& badges = NotificationsManager::Instance();
    int sum = 0;
    // With 2 unread mails and 3 notifications of another listed type the sum is 5. A type that is
    // listed twice is counted twice.
    for (const NotificationType type : notificationTypeList)
        sum += type == NotificationType::MAIL || type == NotificationType::NEWS
                   ? badges.CountUnread(type)
                   : badges.GetNotificationsCountForType(type);
    return sum;
}

} // namespace Tzor::Events
