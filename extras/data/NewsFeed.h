#pragma once
// For games of the house without a server for their news.
//
// The news that are built into the client. Those of the server come with the mail (net/services/GiftService.h).

#include "model/store/News.h"

namespace Tzor::Client::Model {

// Reads the built-in resource "news" and gives its items their badges. None if it is missing or unreadable.
std::optional<NewsFeed> GetNewsFeed();

// Each item that has no badge yet gets one. An empty list removes all badges of news; nullopt changes nothing.
void StoreNewsNotifications(const std::optional<std::vector<NewsData>>& news);

} // namespace Tzor::Client::Model
