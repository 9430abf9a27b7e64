#pragma once
// The news that is built into the client, for those of our games that have no server for their news. The server's news
// comes with the mail (net/services/GiftService.h).

#include "model/store/News.h"

namespace Tzor::Client::Model {

// Reads the built-in resource "news" and gives its items their badges. nullopt if it is missing or unreadable.
std::optional<NewsFeed> GetNewsFeed();

// Each item that has no badge yet gets one. An empty list removes all badges of news; nullopt changes nothing.
void StoreNewsNotifications(const std::optional<std::vector<NewsData>>& news);

} // namespace Tzor::Client::Model
