// What belongs to one player alone: settings, the steps of the tutorial, inventory, mailbox and quests.

#include "data/gamedata/Tables.h"
#include "foundation/ConstantWrapper.h"
#include "model/player/Achievement.h"
#include "model/store/Product.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Beginner.h"
#include "server/rules/Guilds.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Mailbox.h"
#include "server/rules/Quests.h"
#include "server/rules/Rewards.h"
#include "server/rules/Seasons.h"
#include "server/sample/SampleNews.h"
#include "server/store/Shelves.h"

namespace Tzor::Server {

using Client::Gamedata::FindByPK;

namespace {

// The two limits bound what a client can make the server store: at most 1000 steps of 100 bytes
// each.
constexpr size_t MAX_STEPS = 1000;
constexpr size_t MAX_STEP_ID = 100;

void AddStep(Account& player, const std::string& step)
{
    auto& steps = *player.settings.fte;
    // A step that is empty, too long, one too many or already there is passed over without an
    // error, so a client may send the same step repeatedly.
    if (!step.empty() && step.size() <= MAX_STEP_ID && steps.size() < MAX_STEPS &&
        std::ranges::find(steps, step) == steps.end())
        steps.push_back(step);
}

} // namespace

Reply GetSettings(Call& call)
{
    CompleteWhatWasLearned(call.Player(), call.world.content.Gamedata());
    return call.Player().settings;
}

Reply CompleteStep(Call& call)
{
    AddStep(call.Player(), call.Text("fte_id"));
    return call.Player().settings;
}

Reply CompleteSteps(Call& call)
{
    if (const Json::Value* steps = call.Member("fte_list"))
        for (const std::string& step : Json::Read<std::vector<std::string>>(*steps))
            AddStep(call.Player(), step);
    // Unlike CompleteStep, this ends like a request for the settings, so CompleteWhatWasLearned
    // runs after the new steps are in.
    return GetSettings(call);
}

// Gives the player one of the cards that the tutorial offers, once. The client adds it to its collection itself.
Reply ChooseCard(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    const Client::Gamedata::ConstantWrapper constants(gamedata);
    const std::string card = call.Text("card_id");
    const auto& steps = *call.Player().settings.fte;
    // The constant is one text with all the ids, and a mere part of an id would be found in it
    // too. The look-up in the table of cards makes sure that the id is a whole one.
    if (card.empty() || constants.GetFTEChooseCardIds().find(card) == std::string::npos ||
        !FindByPK(gamedata.cards, card))
        return Refuse();
    // The step records that the choice was made, so nothing more is given from here on. A repeated
    // request succeeds if the player has the card it names; a different card that they lack is
    // refused.
    if (std::ranges::count(steps, CHOSEN_CARD_STEP)) // a client that has missed the answer asks again
        return FindCard(call.Player(), card) ? Reply() : Refuse();
    AddStep(call.Player(), CHOSEN_CARD_STEP);
    Give(call.Player(), gamedata, card, constants.GetFTEChooseCardAmount());
    return {};
}

Reply SaveOptions(Call& call)
{
    const auto sent = call.Body<Model::UserSettings>().options;
    auto& options = call.Player().settings.options;
    // Just the three volumes are taken from what was sent, each brought into 0 to 1: 1.5 is stored
    // as 1. The other settings in the body are ignored.
    options = {std::clamp(sent.musicVol, 0.0f, 1.0f), std::clamp(sent.sfxVol, 0.0f, 1.0f),
               std::clamp(sent.ambienceVol, 0.0f, 1.0f)};
    return call.Player().settings;
}

Reply CompleteRating(Call& call)
{
    call.Player().settings.rateMyAppComplete = true;
    return call.Player().settings;
}

Reply GetInventory(Call& call)
{
    return *call.Player().inventory;
}

Reply SellItem(Call& call)
{
    const auto request = call.Body<Model::SellItemRequest>();
    Account& player = call.Player();
    const auto* item = FindByPK(call.world.content.Gamedata().items, request.itemId);
    // An unknown item gets the value 0 and is refused together with those that can't be sold.
    const int value = item ? item->sellValue : 0;
    // Take must stay the last condition: it removes the items at once, and a refusal after it
    // would cost the player what they wanted to sell.
    if (request.quantity < 1 || value < 1 || !Take(player, request.itemId, request.quantity))
        return Refuse();
    // Three items with a sell value of 20 bring 60.
    Give(player, call.world.content.Gamedata(), "sc", request.quantity * value);
    return *player.inventory;
}

Reply CraftGem(Call& call)
{
    const auto request = call.Body<Model::CraftGemRequest>();
    Account& player = call.Player();
    const auto& gamedata = call.world.content.Gamedata();
    const auto* gem =
        Client::Gamedata::FindFirst(gamedata.gems, [&](const auto& row) { return row.id == request.gemId; });
    // For the whole order: a gem that takes 2 of an item needs 6 of it for a quantity of 3.
    const auto needed = [&](const auto& item) { return GetValue(item) * request.quantity; };
    // All ingredients are checked before the first is taken, so that a refused order leaves the
    // inventory as it was. The limit of 1000 also keeps the products in `needed` small.
    if (!gem || request.quantity < 1 || request.quantity > 1000 || gem->requiredLevel > player.stat->level ||
        !std::ranges::all_of(gem->requiredItems,
                             [&](const auto& item) { return Owns(player, item.key, needed(item)); }))
        return Refuse();
    for (const auto& item : gem->requiredItems)
        Take(player, item.key, needed(item));
    AddGem(player, gem->id, request.quantity);
    return *player.inventory;
}

// Potions for kinds of battle that this server doesn't hold are refused, so that they aren't lost.
Reply UsePotion(Call& call)
{
    using enum Client::Consumables::Types;
    constexpr int EXPERIENCE_PER_POTION = 25;
    Account& player = call.Player();
    const auto& gamedata = call.world.content.Gamedata();
    const auto* potion = FindByPK(gamedata.items, call.Text("potion_id"));
    const auto type = potion ? static_cast<Client::Consumables::Types>(potion->type) : NONE;
    // The type is checked before Take, so a potion is used up just when one of the branches below
    // applies it. An unknown id has the type NONE and ends here too.
    if ((type != XP_POTION && type != PVE_ENERGY_POTION && type != PVP_ENERGY_POTION) || !Take(player, potion->id, 1))
        return Refuse();
    // Change marks the stat for the next reply. The response itself carries the inventory alone,
    // so the client learns of its new energy or experience this way.
    Model::UserStat& stat = player.stat.Change();
    if (type == XP_POTION)
        GainExperience(player, gamedata, EXPERIENCE_PER_POTION);
    else // the energy is full from now on
        (type == PVE_ENERGY_POTION ? stat.pveEnergyRecoveryTime : stat.pvpEnergyRecoveryTime) =
            Engine::Clock::Instance().UtcTime();
    return Model::UsePotionResponse{*player.inventory};
}

Reply GetGifts(Call& call)
{
    // Events and season are brought up to date first, so that whatever this adds to the mailbox is
    // in the list below.
    CatchUpWithLiveEvents(call.world);
    const Model::PVPSeasonInfo season = CatchUpWithSeason(call.world, call.Player());
    const auto offer = FindOffer(call.world, call.Player(), ADVERTISED_OFFER);
    const int64_t joinedAt = call.Player().user->createdAt;
    // The news mention the offer just while there is one that the player hasn't bought.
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
    // `gift` points into the player's list, so everything must be read from it before RemoveMail.
    // `uid` is a copy and can still be used in the response.
    for (const Model::GiftItem& item : gift->items)
        Give(player, call.world.content.Gamedata(), item.key, item.quantity);
    const auto drops = GiveProduct(player, call.world.content, gift->productId);
    RemoveMail(call.world, player, uid);
    return Model::ClaimGiftResponse{{uid}, drops}; // the client knows the gift's own items
}

// An invitation that can't be followed now, as the guild is full, stays to be answered later.
Reply AnswerGuildInvite(Call& call)
{
    Account& player = call.Player();
    const auto gift = std::ranges::find(player.gifts, call.Text("gift_uid"), &Model::Gift::uid);
    if (gift == player.gifts.end() || gift->type != "guild_invite" || !gift->payload)
        return Refuse(404);
    // A copy, because joining the guild or removing mail may change the list that `gift` points
    // into, while the invitation is needed to the end.
    const Model::Gift invitation = *gift;
    // Declining skips the guild and goes straight to the removal. A failed attempt to join returns
    // before it.
    if (call.Flag("accept"))
        if (const auto error = JoinGuild(call.world, invitation.payload->guildId, player, {.inviter = invitation.from}))
            return *error;
    RemoveMail(call.world, player, invitation.uid);
    // Whether accepted or declined, the guild no longer counts as having invited this player.
    std::erase(player.guildInvites, invitation.payload->guildId);
    return {};
}

Reply GetAchievements(Call& call)
{
    return ListAchievements(call.world, call.Player());
}

Reply ClaimAchievement(Call& call)
{
    const auto drops = ClaimQuest(call.world, call.Player(), call.Text("a_id"));
    if (!drops)
        return Refuse();
    // The list is made after the claim, so that it already shows the quest as claimed.
    return Model::ClaimQuestResponse{Model::ProductDropWrapper{.drops = drops},
                                     ListAchievements(call.world, call.Player())};
}

} // namespace Tzor::Server
