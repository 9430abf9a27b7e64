#pragma once
// The mailbox: gifts, guild invitations and season rewards.

#include "model/events/Season.h"
#include "model/store/News.h"
#include "model/store/ProductDrop.h"
#include "json/Fields.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct GiftItem
{
    std::string key; // an item or a card
    int quantity = 0;

    template <class F> static void Fields(F& f)
    {
        f("k", &GiftItem::key);
        f("v", &GiftItem::quantity);
    }
};

struct GiftMessagePayload
{
    int userRank = 0;
    int guildRank = 0;
    int pvpSeason = 0;
    int seasonTrophies = 0;
    int highestTrophies = 0;
    std::string productId;
    std::vector<std::string> msgArgs; // for {0}, {1}... of the message
    std::string guildId;
    std::string guildName;
    std::string guildIcon;

    template <class F> static void Fields(F& f)
    {
        f("user_rank", &GiftMessagePayload::userRank);
        f("guild_rank", &GiftMessagePayload::guildRank);
        f("season", &GiftMessagePayload::pvpSeason);
        f("trophies", &GiftMessagePayload::seasonTrophies);
        f("h_trophies", &GiftMessagePayload::highestTrophies);
        f("product_id", &GiftMessagePayload::productId);
        f("msg_args", &GiftMessagePayload::msgArgs);
        f("guild_id", &GiftMessagePayload::guildId);
        f("guild_name", &GiftMessagePayload::guildName);
        f("guild_icon", &GiftMessagePayload::guildIcon);
    }
};

struct Gift
{
    std::string id;
    std::string uid;     // identifies the gift in a claim
    std::string subject; // a text id or a text, like the next two
    std::string from;
    std::string message;
    std::string productId;
    std::vector<GiftItem> items;
    int64_t timeStamp = 0; // UTC seconds
    std::string type;
    std::optional<GiftMessagePayload> payload;

    template <class F> static void Fields(F& f)
    {
        f("_id", &Gift::id);
        f("_uid", &Gift::uid);
        f("subject", &Gift::subject);
        f("from", &Gift::from);
        f("message", &Gift::message);
        f("product_id", &Gift::productId);
        f("orig_items", &Gift::items);
        f("timestamp", &Gift::timeStamp);
        f("type", &Gift::type);
        f("payload", &Gift::payload);
    }
};

// If a list is absent, the client keeps the one it has.
struct GetGiftsResponse
{
    std::optional<std::vector<Gift>> gifts;
    std::optional<std::vector<NewsData>> newsData;
    std::optional<PVPSeasonInfo> seasonInfo;

    template <class F> static void Fields(F& f)
    {
        f("gifts", &GetGiftsResponse::gifts);
        f("news", &GetGiftsResponse::newsData);
        f("pvp_info_result", &GetGiftsResponse::seasonInfo);
    }
};

struct ClaimGiftResponse
{
    std::vector<std::string> giftsClaimed; // Gift::uid
    std::vector<ProductDrop> drops;        // what came besides the gift's own items

    template <class F> static void Fields(F& f)
    {
        f("gift_uid", &ClaimGiftResponse::giftsClaimed);
        f("drops", &ClaimGiftResponse::drops);
    }
};

} // namespace Tzor::Client::Model
