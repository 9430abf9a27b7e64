#pragma once
// Badges that show how many notifications of a type the NotificationsManager has. A button gets one with
//
//     .: {News: {use: count_badge, counts: new_cards}}
//
// The component must be on an object that stays active, above the objects that it shows and hides.

#include "canvas/text/Label.h"
#include "model/player/Notification.h"

#include <any>

namespace Tzor::Events {

class NotificationsListenerController : public Engine::Component
{
public:
    NotificationType Type() const { return notificationType; }
    void SetType(NotificationType type);

    virtual int GetNotificationCount() const; // how many notifications of its type are pending

    template <class F> static void Fields(F& f)
    {
        f("notificationCount", &NotificationsListenerController::notificationCount);
        f("notificationObjects", &NotificationsListenerController::notificationObjects);
        f("notificationType", &NotificationsListenerController::notificationType);
    }

private:
    void OnEnable() override;
    void OnUpdated(const std::any&) { Refresh(); }
    void Refresh();

    Engine::Handle<Engine::Label> notificationCount;
    std::vector<Engine::Handle<Engine::SceneObject>> notificationObjects; // shown while the count is above 0
    NotificationType notificationType = NotificationType::NONE;
};

// Counts the notifications of all types in `notificationTypeList`; mail and news count only while they are unread. If
// the list is empty, counts those of `notificationType`.
class NotificationsMultipleTypesController : public NotificationsListenerController
{
public:
    int GetNotificationCount() const override;

    template <class F> static void Fields(F& f)
    {
        NotificationsListenerController::Fields(f);
        f("notificationTypeList", &NotificationsMultipleTypesController::notificationTypeList);
    }

private:
    std::vector<NotificationType> notificationTypeList;
};

} // namespace Tzor::Events
