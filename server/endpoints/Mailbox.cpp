// Reading the mailbox, taking what it brings, and answering invitations to guilds.

#include "server/rules/Mailbox.h"
#include "model/store/Product.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Guilds.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Rewards.h"
#include "server/rules/Seasons.h"
#include "server/sample/SampleNews.h"
#include "server/store/Offers.h"

namespace Tzor::Server {

Reply GetGifts(Call& call)
{
    CatchUpWithLiveEvents(call.world);
    const Model::PVPSeasonInfo season = CatchUpWithSeason(call.world, call.Player());
    const auto offer = FindOffer(call.world, call.Player(), ADVERTISED_OFFER);
    const int64_t joinedAt = call.Player().user->createdAt;
    return Model::GetGiftsResponse{ListMail(call.Player()), ListSampleNews(season, joinedAt, offer && !offer->bought),
                                   season};
}

Reply ClaimGift(Call& call)
{
    Account& player = call.Player();
    const std::string uid = call.Text("gift_uid");
    const auto gift = std::ranges::find(player.gifts, uid, &Model::Gift::uid);
    if (gift == player.gifts.end())
        return Refuse(404);
    for (const Model::GiftItem& item : gift->items)
        Give(player, call.world.content.Gamedata(), item.key, item.quantity);
    const auto drops = GiveProduct(player, call.world.content, gift->productId);
    RemoveMail(call.world, player, uid);
    return Model::ClaimGiftResponse{{uid}, drops}; // without the gift's own items, which the client knows
}

// If the player can't join now, for example since the guild is full, the invitation stays to be answered later.
Reply AnswerGuildInvite(Call& call)
{
    Account& player = call.Player();
    const auto gift = std::ranges::find(player.gifts, call.Text("gift_uid"), &Model::Gift::uid);
    if (gift == player.gifts.end() || gift->type != "guild_invite" || !gift->payload)
        return Refuse(404);
    const Model::Gift invitation = *gift;
    if (call.Flag("accept"))
        if (const auto error = JoinGuild(call.world, invitation.payload->guildId, player, {.inviter = invitation.from}))
            return *error;
    RemoveMail(call.world, player, invitation.uid);
    std::erase(player.guildInvites, invitation.payload->guildId);
    return {};
}

} // namespace Tzor::Server
