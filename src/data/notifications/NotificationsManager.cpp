/*
 * Keeps one map of badges for each notification type in memory, and stores each map as one record
 * in the preferences, under a key made of the player's id and the type's name. The maps are
 * reached through Find, which first lets FollowPlayer switch to the player who is logged in at
 * that moment, so no separate call at login is needed. A change edits the map and ends in
 * Announce, which writes the type's whole map and then broadcasts the event.
 */
#include "data/notifications/NotificationsManager.h"

#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/storage/StoredRecord.h"
#include "model/player/User.h"
#include "json/Find.h"

#include <algorithm>
#include <utility>

namespace Tzor::Events {

namespace {

std::string StorageKey(std::string_view userId, std::string_view typeName)
{
    // Player "u1" and type name "X" give "NOTIFICATION_TYPE__u1_X". Before the first login the id
    // is empty, which gives "NOTIFICATION_TYPE___X", a record that belongs to no player.
    return fmt::format("NOTIFICATION_TYPE__{}_{}", userId, typeName);
}

std::string_view TypeName(NotificationType type)
{
    for (const auto& known : EnumNames(type))
        if (known.value == static_cast<int>(type))
            return known.name;
    return {};
}

} // namespace

NotificationsManager& NotificationsManager::Instance()
{
    static NotificationsManager instance;
    return instance;
}

NotificationsManager::NotificationsManager()
{
    // The order matters: Load runs while userId is still empty and so reads the badges from before
    // a login, and FollowPlayer can then hand them to a player who is already there.
    Load();
    FollowPlayer();
}

void NotificationsManager::StoreNewNotification(NotificationType type, std::string_view id, Json::Value data)
{
    Notifications* notifications = Find(type);
    if (!notifications)
        return;
    // A new id is stored and announced even with null data. For a known id only null over null is
    // skipped; storing an equal value again, say false over false, is still written and announced.
    const auto [entry, added] = notifications->try_emplace(std::string(id));
    if (!added && entry->second.is_null() && data.is_null())
        return;
    entry->second = std::move(data);
    Announce(type);
}

void NotificationsManager::StoreNewNotifications(NotificationType type, const std::vector<std::string>& ids)
{
    Notifications* notifications = Find(type);
    if (!notifications || ids.empty())
        return;
    // Ids that already have a badge keep their data, so a batch can't turn a read item's false
    // back into null.
    for (const std::string& id : ids)
        notifications->try_emplace(id);
    Announce(type);
}

void NotificationsManager::RemoveNotification(NotificationType type, std::string_view id)
{
    if (Notifications* notifications = Find(type); notifications && notifications->erase(std::string(id)) > 0)
        Announce(type);
}

void NotificationsManager::RemoveAllNotifications(NotificationType type)
{
    if (Notifications* notifications = Find(type)) {
        notifications->clear();
        Announce(type);
    }
}

int NotificationsManager::GetNotificationsCountForType(NotificationType type)
{
    const Notifications* notifications = Find(type);
    return notifications ? static_cast<int>(notifications->size()) : 0;
}

int NotificationsManager::GetNotificationsCountForID(NotificationType type, std::string_view id)
{
    const Notifications* notifications = Find(type);
    return notifications && notifications->contains(std::string(id)) ? 1 : 0;
}

Notifications NotificationsManager::GetNotifications(NotificationType type)
{
    const Notifications* notifications = GetNotificationsForType(type);
    return notifications ? *notifications : Notifications();
}

const Notifications* NotificationsManager::GetNotificationsForType(NotificationType type)
{
    return Find(type);
}

Json::Value NotificationsManager::GetNotificationForID(NotificationType type, std::string_view id)
{
    if (const Notifications* notifications = Find(type))
        if (const auto found = notifications->find(std::string(id)); found != notifications->end())
            return found->second;
    return nullptr;
}

static bool IsUnreadEntry(const Json::Value& value)
{
    // Only the JSON value true counts. A badge without data, or with an object as its data, isn't
    // unread.
    return value == Json::Value(true);
}

bool NotificationsManager::IsUnread(NotificationType type, std::string_view id)
{
    return IsUnreadEntry(GetNotificationForID(type, id));
}

int NotificationsManager::CountUnread(NotificationType type)
{
    const auto isUnread = [](const auto& entry) { return IsUnreadEntry(entry.second); };
    const Notifications* notifications = Find(type);
    return notifications ? static_cast<int>(std::ranges::count_if(*notifications, isUnread)) : 0;
}

void NotificationsManager::MarkAsRead(NotificationType type, std::string_view id)
{
    // The badge stays in the list and still counts in GetNotificationsCountForType; only
    // CountUnread goes down.
    StoreNewNotification(type, id, false);
}

std::string NotificationsManager::NotificationKey(NotificationType type)
{
    FollowPlayer();
    return StorageKey(userId, TypeName(type));
}

Notifications* NotificationsManager::Find(NotificationType type)
{
    FollowPlayer();
    // NONE has no entry in the store, because Load leaves it out, and that is why callers get null
    // for it.
    return Json::FindValue(store, type);
}

// Badges may be stored before anybody has logged in. The first player who logs in gets them, besides the badges that
// this player has kept from earlier runs.
void NotificationsManager::FollowPlayer()
{
    const auto* provider = Trevane::Services::ServiceLocator::Get<Trevane::Services::IUserProvider>();
    const Client::Model::User* user = provider ? provider->User() : nullptr;
    const std::string present = user ? user->id.value_or("") : "";
    // After a logout the last player's badges stay in use, since an empty id changes nothing.
    if (present.empty() || present == userId)
        return;

    // userId must change before Load, which builds its keys from it. The copy is needed because
    // Load overwrites the list of every type.
    const std::string before = std::exchange(userId, present);
    const auto early = store;
    Load();
    // Coming from another player, there is nothing to carry over: that player's changes were
    // stored as they were made.
    if (!before.empty())
        return;
    for (const auto& [type, notifications] : early) {
        if (notifications.empty())
            continue;
        // Early badges are added to the player's own, and win where both have the same id: early
        // {a} and stored {a, b} give {a, b} with the early data for a.
        for (const auto& [id, data] : notifications)
            store[type][id] = data;
        // Without this, the early badges would go to the next player too, after a restart. Save is
        // used and not Announce, so a mere read that ends up here broadcasts nothing.
        Engine::Preferences::Instance().DeleteKey(StorageKey({}, TypeName(type)));
        Save(type);
    }
}

void NotificationsManager::Load()
{
    for (const auto& type : EnumNames(NotificationType()))
        if (type.value != static_cast<int>(NotificationType::NONE))
            store[static_cast<NotificationType>(type.value)] =
                Trevane::ReadStored<Notifications>(StorageKey(userId, type.name));
}

void NotificationsManager::Save(NotificationType type)
{
    // The type must already be in the store, since the index operator would create an entry, and
    // one for NONE would end the rule that Find returns null for it.
    Trevane::WriteStored(StorageKey(userId, TypeName(type)), store[type]);
}

void NotificationsManager::Announce(NotificationType type)
{
    Save(type);
    Trevane::GameEventsManager::Instance().BroadcastMessage(Trevane::GameEventsConstants::NOTIFICATIONS_UPDATED);
}

} // namespace Tzor::Events
