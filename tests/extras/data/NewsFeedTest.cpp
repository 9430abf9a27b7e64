/*
 * Checks how stored news lists turn into notifications: a known entry keeps its read mark, a
 * missing list changes nothing and an empty one clears them.
 */
#include "extras/data/NewsFeed.h"

#include "data/notifications/NotificationsManager.h"
#include "engine/device/Preferences.h"

#include <gtest/gtest.h>

using namespace Tzor;
using namespace Tzor::Events;

TEST(NewsFeed, BuiltInNewsAreNewOnceAndGoWithTheirList)
{
    const Engine::Preferences preferences;
    using Client::Model::StoreNewsNotifications;
    using News = std::vector<Client::Model::NewsData>;
    NotificationsManager& manager = NotificationsManager::Instance();
    const auto type = NotificationType::NEWS;
    StoreNewsNotifications(News{{.id = "one"}, {.id = "two"}});
    manager.MarkAsRead(type, "one");
    StoreNewsNotifications(News{{.id = "one"}, {.id = "three"}});
    EXPECT_EQ(manager.GetNotificationForID(type, "one"), false);
    // The count covers "one", "two" and "three": the second list left out "two" without removing
    // it, and "one" was not added twice.
    EXPECT_EQ(manager.GetNotificationsCountForType(type), 3);
    StoreNewsNotifications(std::nullopt);
    EXPECT_EQ(manager.GetNotificationsCountForType(type), 3) << "there was no list";
    StoreNewsNotifications(News());
    EXPECT_EQ(manager.GetNotificationsCountForType(type), 0);
}
