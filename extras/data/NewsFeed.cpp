/*
 * Loads the news resource, parses its JSON and passes the items on to the badges. A missing
 * resource and unreadable JSON both end in nullopt, but only the latter is logged.
 */
#include "extras/data/NewsFeed.h"

#include "assets/AssetLibrary.h"
#include "assets/AssetLoader.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/Log.h"
#include "json/Json.h"

namespace Tzor::Client::Model {

std::optional<NewsFeed> GetNewsFeed()
{
    // The asset library may not exist yet, which counts as a missing resource.
    Engine::AssetLibrary* assets = Engine::AssetLibrary::Existing();
    const auto text = assets ? assets->Load<Engine::TextAsset>("news") : nullptr;
    if (!text)
        return {};
    try {
        auto feed = Json::Parse<NewsFeed>(text->bytes);
        StoreNewsNotifications(feed.news);
        return feed;
    } catch (const Json::Error& error) {
        Engine::LogError("the built-in news can't be read: {}", error.what());
        return {};
    }
}

void StoreNewsNotifications(const std::optional<std::vector<NewsData>>& news)
{
    using Events::NotificationType;
    if (!news)
        return;
    Events::NotificationsManager& badges = Events::NotificationsManager::Instance();
    if (news->empty())
        badges.RemoveAllNotifications(NotificationType::NEWS);
    // The count is checked first so that reading the same news again doesn't store a second badge
    // for an item that still has one.
    for (const NewsData& item : *news)
        if (badges.GetNotificationsCountForID(NotificationType::NEWS, item.id) == 0)
            badges.StoreNewNotification(NotificationType::NEWS, item.id, true);
}

} // namespace Tzor::Client::Model
