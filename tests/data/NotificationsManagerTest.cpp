/*
 * Checks when the notifications manager announces a change and what it keeps for each player.
 * Notifications are grouped by type, then by id, and are stored in the preferences under the
 * player's name. The manager finds the player through the ServiceLocator, so the lifetime of a
 * Login object is the time between login and logout. Badge counts the announcements.
 */
#include "data/notifications/NotificationsManager.h"
#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "model/player/User.h"

#include <gtest/gtest.h>

namespace Tzor::Events {

namespace {

using Trevane::GameEventsConstants;
using Trevane::GameEventsManager;
using Trevane::Services::ServiceLocator;

// The id is set before the provider is registered, so whoever asks for the user finds it complete.
struct Login : Trevane::Services::IUserProvider
{
    Client::Model::User user;

    explicit Login(std::string id)
    {
        user.id = std::move(id);
        ServiceLocator::Register<IUserProvider>(*this);
    }
    ~Login() override { ServiceLocator::Unregister<IUserProvider>(*this); }

    const Client::Model::User* User() const override { return &user; }
};

// The listener is bound to this object, and it counts calls without looking at what they carry.
struct Badge : Engine::Tracked
{
    int updates = 0;
    void OnUpdate(const std::any&) { ++updates; }
    Badge()
    {
        GameEventsManager::Instance().RegisterListener(GameEventsConstants::NOTIFICATIONS_UPDATED,
                                                       {this, &Badge::OnUpdate});
    }
};

class NotificationsManagerTest : public testing::Test
{
protected:
    Engine::Preferences preferences;
    Badge badge;
};

} // namespace

TEST_F(NotificationsManagerTest, AnnouncesOnlyWhatChanges)
{
    NotificationsManager manager;
    const auto type = NotificationType::MAIL;
    manager.StoreNewNotification(type, "gift");
    // The same value again is no change. A different value is, even null, and an entry holding
    // null still counts as a notification.
    manager.StoreNewNotification(type, "gift");
    EXPECT_EQ(badge.updates, 1);
    manager.StoreNewNotification(type, "gift", true);
    manager.StoreNewNotification(type, "gift", nullptr);
    EXPECT_EQ(badge.updates, 3);
    EXPECT_EQ(manager.GetNotificationsCountForType(type), 1);

    manager.RemoveNotification(type, "other");
    EXPECT_EQ(badge.updates, 3);
    manager.RemoveNotification(type, "gift");
    // Announced although the type is already empty, unlike removing an unknown id: 3 + 1 + 1 makes
    // 5.
    manager.RemoveAllNotifications(type);
    EXPECT_EQ(badge.updates, 5);
    EXPECT_EQ(manager.GetNotificationsCountForID(type, "gift"), 0);

    // NONE takes no entries: nothing is stored, announced or returned.
    manager.StoreNewNotification(NotificationType::NONE, "gift", true);
    manager.RemoveAllNotifications(NotificationType::NONE);
    EXPECT_EQ(badge.updates, 5);
    EXPECT_EQ(manager.GetNotificationsForType(NotificationType::NONE), nullptr);
}

TEST_F(NotificationsManagerTest, KeepsEachPlayersBadgesBetweenRuns)
{
    {
        const Login login("u");
        NotificationsManager manager;
        manager.StoreNewNotification(NotificationType::STORE, "NewSpecial", 1);
        manager.StoreNewNotification(NotificationType::MAIL, "read", false);
    }
    // Both the player's id and the type are part of the key, and the value is a JSON object from
    // id to value.
    EXPECT_EQ(preferences.GetString("NOTIFICATION_TYPE__u_MAIL"), R"({"read":false})");
    // Broken JSON has to read as no notifications, without harm to the other types. The log is
    // silenced meanwhile and its former sink put back afterwards.
    preferences.SetString("NOTIFICATION_TYPE__u_NEWS", "[1,");

    const auto sink = Engine::SetLogSink([](auto, auto) {});
    NotificationsManager manager; // before the login
    // Stored while nobody is logged in, this joins what the next player has stored: "read" and
    // "early" make the 2 below.
    manager.StoreNewNotification(NotificationType::MAIL, "early", true);
    {
        const Login login("u");
        EXPECT_EQ(manager.GetNotificationForID(NotificationType::STORE, "NewSpecial"), 1);
        EXPECT_EQ(manager.GetNotificationForID(NotificationType::MAIL, "read"), false);
        EXPECT_EQ(manager.GetNotificationForID(NotificationType::MAIL, "early"), true);
        EXPECT_EQ(manager.GetNotificationsCountForType(NotificationType::NEWS), 0);
    }
    Engine::SetLogSink(sink);
    EXPECT_EQ(manager.GetNotificationsCountForType(NotificationType::MAIL), 2) << "logging out loses nothing";

    // The second player sees neither the first one's notifications nor the early one, which went
    // to "u".
    const Login other("v");
    EXPECT_EQ(manager.GetNotificationsCountForType(NotificationType::MAIL), 0);
}

} // namespace Tzor::Events
