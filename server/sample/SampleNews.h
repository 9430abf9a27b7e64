#pragma once
// The news of the local server. They are dated from the season's start, so that each month has fresh ones.

#include "model/events/Season.h"
#include "model/store/News.h"

namespace Tzor::Server {

constexpr char ADVERTISED_OFFER[] = "offer_first_steps"; // of content/store/products.json

std::vector<Client::Model::NewsData> ListSampleNews(const Client::Model::PVPSeasonInfo& season, bool advertises);

} // namespace Tzor::Server
