/*
 * Keeps the player's mailbox, news and season up to date and keeps the badges in step with them. A
 * full fetch replaces the lists and reconciles the badges, while pushes add or remove single gifts
 * in between. Claiming a gift or answering an invitation removes it locally once the server has
 * agreed. Every removal of a single gift goes through Forget, so that the entry and its badge go
 * together.
 */
#include "net/services/GiftService.h"

#include "engine/Log.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/neighbours/IBadges.h"
#include "net/requests/Endpoints.h"
#include "net/services/Drops.h"

#include <algorithm>
#include <set>

namespace Tzor::Client {

namespace {

using Events::NotificationType;

// Gives each new item a badge, and removes the badges of items that are gone.
void UpdateBadges(NotificationType type, const std::set<std::string>& ids)
{
    // Badges that already exist are left alone, so an entry that was read doesn't turn unread with
    // each fetch. With ids {a, b} and badges {b, c}, a gets a badge, b keeps its own and c loses
    // it.
    IBadges& badges = Neighbour<IBadges>();
    // Both loops compare with this local copy, so removing badges in the second one doesn't
    // disturb the iteration.
    const Events::Notifications present = badges.GetNotifications(type);
    for (const std::string& id : ids)
        if (!present.contains(id))
            badges.StoreNewNotification(type, id, true);
    for (const auto& [id, data] : present)
        if (!ids.contains(id))
            badges.RemoveNotification(type, id);
}

// False if the gift wasn't there.
bool Forget(std::vector<Model::Gift>& gifts, const std::string& uid)
{
    // The badge goes even if the list doesn't hold the gift; the result speaks of the list only.
    Neighbour<IBadges>().RemoveNotification(NotificationType::MAIL, uid);
    return std::erase_if(gifts, [&](const Model::Gift& gift) { return gift.uid == uid; }) > 0;
}

void TellScreens()
{
    using namespace Trevane;
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_MESSAGING_UPDATE);
}

} // namespace

// Gifts that arrive while the player is online, or that another device claims, update the badges and screens at once.
void GiftService::OnStart()
{
    Listen<Model::Gift>("giftReceived", [this](const Model::Gift& gift) {
        // The same gift may already be in the list, for example from a fetch. A second entry would
        // show it twice.
        if (std::ranges::count(gifts, gift.uid, &Model::Gift::uid) > 0)
            return;
        // The front is the place of the newest gift, which keeps the order that Gifts() promises.
        gifts.insert(gifts.begin(), gift);
        Neighbour<IBadges>().StoreNewNotification(NotificationType::MAIL, gift.uid, true);
        TellScreens();
    });
    Listen<Model::ClaimGiftResponse>("giftClaimed", [this](const Model::ClaimGiftResponse& claimed) {
        bool isNews = false; // stays false if this device has claimed the gifts itself
        // The |= operator doesn't short-circuit, so Forget runs for each uid even after the first
        // hit.
        for (const std::string& uid : claimed.giftsClaimed)
            isNews |= Forget(gifts, uid);
        if (isNews)
            TellScreens();
    });
}

void GiftService::GetGiftsAndNews(Answer<Model::GetGiftsResponse> callback)
{
    Send(Endpoints::GIFTS, {},
         [this, callback = std::move(callback)](const Error& error, const Model::GetGiftsResponse& response) {
             if (error) {
                 callback(error, {});
                 return;
             }
             // The reply is const, and the news must be sorted. The caller gets this copy, with
             // its news in the same order as the stored ones.
             Model::GetGiftsResponse result = response;
             // A part that the reply leaves out keeps its old list and badges. An empty list, in
             // contrast, clears both.
             if (result.gifts) {
                 gifts = *result.gifts;
                 std::set<std::string> ids;
                 for (const Model::Gift& gift : gifts)
                     ids.insert(gift.uid);
                 UpdateBadges(NotificationType::MAIL, ids);
             }
             if (result.newsData) {
                 // The server's order isn't relied on for news, unlike that of the gifts.
                 std::ranges::sort(*result.newsData, std::greater{}, &Model::NewsData::timestamp);
                 news = *result.newsData;
                 std::set<std::string> ids;
                 for (const Model::NewsData& entry : news)
                     ids.insert(entry.id);
                 UpdateBadges(NotificationType::NEWS, ids);
             }
             if (result.seasonInfo)
                 currentSeason = result.seasonInfo;
             callback({}, result);
         });
}

void GiftService::ClaimGift(const Model::Gift& gift, Answer<Model::ClaimGiftResponse> callback)
{
    // The gift is captured by value: the caller's reference may point into Gifts(), which can
    // change before the answer comes.
    Send(Endpoints::CLAIM_GIFT, {{"gift_uid", gift.uid}},
         [this, gift, callback = std::move(callback)](const Error& error, const Model::ClaimGiftResponse& response) {
             if (!error) {
                 // The gift's own items and those that the reply adds are joined first, because
                 // UpdateClientWithDrops must be called just once for each reply.
                 std::vector<Model::ProductDrop> drops = GetGiftDrops(gift);
                 drops.insert(drops.end(), response.drops.begin(), response.drops.end());
                 UpdateClientWithDrops(drops);
                 // Once the gift is gone from the list, a giftClaimed push for it finds nothing
                 // and triggers no broadcast.
                 Forget(gifts, gift.uid);
             }
             callback(error, response);
         });
}

void GiftService::ReplyToGuildInvite(bool accept, const Model::Gift* gift, Done callback)
{
    // A null gift is allowed and leaves gift_uid out of the request.
    Members body{{"accept", accept}};
    if (gift)
        body["gift_uid"] = gift->uid;
    // The uid is copied, so the caller's pointer needs to be valid only during this call. A
    // refused invitation is forgotten just like an accepted one.
    Send(Endpoints::REPLY_TO_INVITE, body,
         Done([this, uid = gift ? gift->uid : "", callback = std::move(callback)](const Error& error) {
             if (!error && !uid.empty())
                 Forget(gifts, uid);
             callback(error);
         }));
}

std::vector<Model::Gift> GiftService::GetSortedPlayerSeasonRewards() const
{
    std::vector<Model::Gift> rewards;
    std::ranges::copy_if(gifts, std::back_inserter(rewards), IsPvpSeasonGift);
    // Gifts without a payload count as season 0, so seasons 3, none and 5 become 5, 3, none. The
    // stable sort keeps gifts of one season in mailbox order.
    std::ranges::stable_sort(rewards, std::greater{},
                             [](const Model::Gift& gift) { return gift.payload ? gift.payload->pvpSeason : 0; });
    return rewards;
}

bool IsPvpSeasonGift(const Model::Gift& gift)
{
    return gift.type == "pvp_seasons";
}

} // namespace Tzor::Client
