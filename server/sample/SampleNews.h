#pragma once
// The news of the local server. One item comes with each season; the others greet a new player, and have the date on
// which the player joined.

#include "model/events/Season.h"
#include "model/store/News.h"

namespace Tzor::Server {

constexpr char ADVERTISED_OFFER[] = "offer_first_steps"; // an id in content/store/products.json

std::vector<Client::Model::NewsData> ListSampleNews(const Client::Model::PVPSeasonInfo& season, int64_t joinedAt,
                                                    bool advertises);

} // namespace Tzor::Server
