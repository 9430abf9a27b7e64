// Settings, inventory, mailbox, quests and the store's shelves.

#include "data/gamedata/ConstantWrapper.h"
#include "data/gamedata/Tables.h"
#include "model/player/Achievement.h"
#include "model/store/Product.h"
#include "server/Beginner.h"
#include "server/Guilds.h"
#include "server/LiveEvents.h"
#include "server/Quests.h"
#include "server/Rewards.h"
#include "server/Seasons.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/sample/SampleNews.h"

namespace Tzor::Server {

using Client::Gamedata::AchievementData;
using Client::Gamedata::FindByPK;

namespace {

constexpr size_t MAX_STEPS = 1000;
constexpr size_t MAX_STEP_ID = 100;

void AddStep(Account& player, const std::string& step)
{
    auto& steps = *player.settings.fte;
    if (!step.empty() && step.size() <= MAX_STEP_ID && steps.size() < MAX_STEPS &&
        std::ranges::find(steps, step) == steps.end())
        steps.push_back(step);
}

// How far the player is with what the condition asks for; none if nobody counts it.
std::optional<int> Measure(const Account& player, std::string_view condition)
{
    if (condition == "wins")
        return player.stat->totalWins;
    if (condition == "guild")
        return !player.stat->guildId.empty();
    if (condition == "league")
        return player.stat->highestLeague;
    if (condition != "upgrades")
        return {};
    int upgrades = 0;
    for (const auto& card : player.cards->userCards)
        upgrades += card->level - 1;
    return upgrades;
}

// The player's progress in an achievement. None for one that is reset regularly, or whose condition isn't counted.
std::optional<Model::Achievement> Judge(const Account& player, const AchievementData& row)
{
    if (!row.resetFreq.empty() || row.conditions.size() != 1 || !row.conditions.begin()->second.is_number())
        return {};
    const auto& [condition, wanted] = *row.conditions.begin();
    const auto progress = Measure(player, condition);
    if (!progress)
        return {};
    const int total = wanted.to_number<int>();
    return Model::Achievement{.id = row.id,
                              .completed = *progress >= total,
                              .progress = std::min(*progress, total),
                              .total = total,
                              .claimed = std::ranges::find(player.claimedAchievements, row.id) !=
                                         player.claimedAchievements.end()};
}

Model::AchievementsQuestsResponse ListAchievements(const Call& call)
{
    Model::AchievementsQuestsResponse response{.quests = {ListDailyQuests(call.world, call.Player())}};
    for (const AchievementData& row : call.world.content.Gamedata().achievements.items)
        if (const auto achievement = Judge(call.Player(), row))
            response.achievements.push_back(*achievement);
    return response;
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
    return GetSettings(call);
}

// One of the cards that the tutorial offers, once. The client adds it itself.
Reply ChooseCard(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    const Client::Gamedata::ConstantWrapper constants(gamedata);
    const std::string card = call.Text("card_id");
    const auto& steps = *call.Player().settings.fte;
    if (card.empty() || constants.GetStringConstant("fte_choose_card_ids").find(card) == std::string::npos ||
        !FindByPK(gamedata.cards, card))
        return Refuse();
    if (std::ranges::count(steps, CHOSEN_CARD_STEP)) // a client that has missed the answer asks again
        return FindCard(call.Player(), card) ? Reply() : Refuse();
    AddStep(call.Player(), CHOSEN_CARD_STEP);
    Give(call.Player(), gamedata, card, constants.GetIntConstant("fte_choose_card_amount", 0));
    return {};
}

Reply SaveOptions(Call& call)
{
    const auto sent = call.Body<Model::UserSettings>().options;
    auto& options = call.Player().settings.options;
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
    const int value = item ? item->sellValue : 0;
    if (request.quantity < 1 || value < 1 || !Take(player, request.itemId, request.quantity))
        return Refuse();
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
    const auto needed = [&](const auto& item) { return GetValue(item) * request.quantity; };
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
    if ((type != XP_POTION && type != PVE_ENERGY_POTION && type != PVP_ENERGY_POTION) || !Take(player, potion->id, 1))
        return Refuse();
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
    CatchUpWithLiveEvents(call.world);
    const Model::PVPSeasonInfo season = CatchUpWithSeason(call.world, call.Player());
    return Model::GetGiftsResponse{call.Player().gifts, ListSampleNews(season), season};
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
    player.gifts.erase(gift);
    return Model::ClaimGiftResponse{{uid}, drops}; // the client knows the gift's own items
}

Reply AnswerGuildInvite(Call& call)
{
    Account& player = call.Player();
    const auto gift = std::ranges::find(player.gifts, call.Text("gift_uid"), &Model::Gift::uid);
    if (gift == player.gifts.end() || !gift->payload)
        return Refuse(404);
    const std::string guild = gift->payload->guildId;
    const std::string inviter = gift->from;
    player.gifts.erase(gift);
    std::erase(player.guildInvites, guild);
    if (!call.Flag("accept"))
        return {};
    const auto error = JoinGuild(call.world, guild, player, {.inviter = inviter});
    return error ? Reply(*error) : Reply();
}

Reply GetAchievements(Call& call)
{
    return ListAchievements(call);
}

Reply ClaimAchievement(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Account& player = call.Player();
    if (const auto drops = ClaimDailyQuest(call.world, player, call.Text("a_id")))
        return Model::ClaimQuestResponse{Model::ProductDropWrapper{.drops = drops}, ListAchievements(call)};

    const AchievementData* row = FindByPK(gamedata.achievements, call.Text("a_id"));
    const auto achievement = row ? Judge(player, *row) : std::nullopt;
    if (!achievement || !achievement->completed || achievement->claimed)
        return Refuse();
    player.claimedAchievements.push_back(row->id);
    auto drops = GiveProduct(player, call.world.content, row->productReward);
    for (const auto& reward : row->rewards)
        drops.push_back(Give(player, gamedata, reward.key, GetValue(reward)));
    return Model::ClaimQuestResponse{.rewards = Model::ProductDropWrapper{.drops = drops},
                                     .achievements = ListAchievements(call)};
}

} // namespace Tzor::Server
