#pragma once
// The badges that tell the player of something new, by type and by an id that the feature chooses. They are stored on
// the device, for each player separately. Every change is stored at once and announced with NOTIFICATIONS_UPDATED.
// Register only payload listeners for that event: once it has had a plain listener, payload listeners no longer hear
// it.
//
// Needs preferences. Lives for the whole run; main thread only. Nothing happens for the type NONE.

#include "model/player/Notification.h"
#include "net/neighbours/IBadges.h"

#include <map>
#include <string>
#include <string_view>

namespace Tzor::Events {

class NotificationsManager : public Client::IBadges
{
public:
    static NotificationsManager& Instance();
    NotificationsManager();

    // Adds a badge, or replaces the data of an existing one. Nothing happens if the badge exists and both its data and
    // the new data are null.
    void StoreNewNotification(NotificationType type, std::string_view id, Json::Value data = nullptr) override;
    void StoreNewNotifications(NotificationType type, const std::vector<std::string>& ids); // announced as one change
    void RemoveNotification(NotificationType type, std::string_view id) override;
    void RemoveAllNotifications(NotificationType type);

    int GetNotificationsCountForType(NotificationType type);
    int GetNotificationsCountForID(NotificationType type, std::string_view id); // 0 or 1

    Notifications GetNotifications(NotificationType type) override;

    // The list itself, which follows all changes; null for NONE.
    const Notifications* GetNotificationsForType(NotificationType type);

    // The badge's data; null if there is no such badge or it has no data.
    Json::Value GetNotificationForID(NotificationType type, std::string_view id);

    // A letter or a news item keeps its badge as long as it exists. The badge's data is true until the player opens the
    // item, then false.
    bool IsUnread(NotificationType type, std::string_view id);
    int CountUnread(NotificationType type);
    void MarkAsRead(NotificationType type, std::string_view id);

    // The key under which a type's notifications are stored for the present player, for code that moves or copies them.
    std::string NotificationKey(NotificationType type);

private:
    Notifications* Find(NotificationType type);
    void FollowPlayer();
    void Load();
    void Save(NotificationType type);
    void Announce(NotificationType type);

    std::string userId; // the last player who was logged in; empty before the first login
    std::map<NotificationType, Notifications> store;
};

} // namespace Tzor::Events
