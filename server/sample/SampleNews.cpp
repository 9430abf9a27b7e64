/*
 * Builds a player's list of news from the season and the date on which the player joined. The
 * lambda `add` derives an item's id, texts and date from a short name and the payload, so that
 * each call states only what is special about its item. Items are added by falling pin priority,
 * with the unpinned one last.
 */
#include "server/sample/SampleNews.h"

#include <fmt/format.h>

namespace Tzor::Server {

std::vector<Client::Model::NewsData> ListSampleNews(const Client::Model::PVPSeasonInfo& season, int64_t joinedAt,
                                                    bool advertises)
{
    using Payload = Client::Model::NewsDataPayload;
    std::vector<Client::Model::NewsData> news;

    const auto add = [&](const std::string& name, const char* category, const char* icon, const char* picture,
                         const Payload& payload) {
        // The season's item gets the number in its id, so SEASON becomes SEASON_7 in season 7 and
        // differs from the SEASON_6 before it. This relies on season numbers above 0.
        const bool isOfSeason = payload.season > 0;
        news.push_back({.id = isOfSeason ? fmt::format("{}_{}", name, season.currentSeason) : name,
                        .category = category,
                        .title = "ID_NEWS_" + name,
                        .description = "ID_NEWS_" + name + "_DESC",
                        .message = payload.cellLink.empty() ? "ID_NEWS_" + name + "_TEXT" : "",
                        .image = std::string("ui_bundle/Krel/5.0_Messaging/Pictures/") + picture,
                        .icon = icon,
                        .timestamp = isOfSeason ? season.startTime : joinedAt,
                        .isPinned = payload.pinPriority > 0,
                        .payload = payload});
    };
    add("SEASON", "EVENT", "icon_chest_season", "league_canopy_bg",
        {.pinPriority = 3,
         .buttons = {{"ID_LEADERBOARDS_TITLE", "vortiglade://leaderboards"}},
         .timer = season.endTime,
         .visualAdLayout = "Season",
         .season = season.currentSeason});
    add("WELCOME", "NEWS", "icon_lantern", "news_welcome", {.pinPriority = 2, .buttons = {{"ID_NEWS_READ", ""}}});
    // The only item with a cellLink, for which `add` leaves the message empty.
    if (advertises)
        add("STARTER", "NEWS", "icon_starter", "league_hollow_bg",
            {.pinPriority = 1,
             .buttons = {{"ID_NEWS_TO_STORE", ""}},
             .visualAdLayout = "Product",
             .productId = ADVERTISED_OFFER,
             .cellLink = "vortiglade://store/offer"});
    add("GUILDS", "UPDATE", "icon_guilds", "news_guilds",
        {.buttons = {{"ID_LEADERBOARD_GUILDS", "vortiglade://guilds"}}});
    return news;
}

} // namespace Tzor::Server
