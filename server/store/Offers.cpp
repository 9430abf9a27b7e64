/*
 * Works out what the store shows one player: products, the daily card shop, free chests, the
 * subscription and the weekly stamps. Stored state is brought up to date when it is asked for,
 * which is why functions that look like queries take an account they can change. FindOffer and
 * OfferedCardShop return copies fitted to the player, while CurrentSubscription and CurrentStamps
 * return references into the account. LimitTimers and CountLostDays correct stored times after the
 * clock was wrong or the server missed whole days.
 */
#include "server/store/Offers.h"

#include "data/gamedata/GuildAndChat.h"
#include "data/player/PlayerRecords.h"
#include "foundation/ConstantWrapper.h"
#include "server/Calendar.h"
#include "server/Chance.h"
#include "server/rules/Rewards.h"
#include "server/store/ChestContents.h"

namespace Tzor::Server {

using namespace Client::Gamedata;

namespace {

constexpr int CARD_SHOP_REFRESH_PRICE = 10; // hard currency

struct CardOffer
{
    int rarity;
    int copies;
    int price; // of one copy, in soft currency
};
// Each entry asks for one item of the daily stock, so equal entries mean several different cards
// of that rarity.
constexpr CardOffer CARD_OFFERS[] = {{0, 20, 10}, {0, 20, 10}, {0, 20, 10}, {1, 5, 100}, {1, 5, 100}, {2, 1, 1000}};

// Null for a player without a guild; callers then count no perks.
const GuildPerksData* PerksOf(const World& world, const Account& account)
{
    return account.stat->guildId.empty() ? nullptr : FindGuildPerks(world.content.Gamedata(), account.stat->guildLevel);
}

// A free chest arrives after each interval, until the player holds as many as they may. Then the timer stands still.
void CountFreeChests(const World& world, Account& account, Model::Product& product)
{
    const GuildPerksData* perks = PerksOf(world, account);
    const int most = std::max(product.tokens.value_or(Model::ProductTokens{.maxFreeTokens = 1}).maxFreeTokens,
                              perks ? perks->freeChestQty : 0);
    const int64_t interval = std::max<int64_t>(1, product.tokenRefresh * SECONDS_IN_HOUR);
    FreeChests& chests = account.store.freeChests;
    // An account with nextAt 0 has never had a free chest counted, and gets the first one at once.
    chests.nextAt = chests.nextAt == 0 ? UtcSeconds() : AtMostAhead(chests.nextAt, interval);
    // Catches up on the intervals since the last call. With 4 hours, room for 2 chests, none held
    // and nextAt 9 hours ago, it adds two and stops; the time left over is not saved.
    for (; chests.nextAt <= UtcSeconds() && chests.count < most; chests.nextAt += interval)
        ++chests.count;
    // While the player is full, each call puts nextAt a whole interval ahead, so taking a chest
    // doesn't bring the next one at once.
    if (chests.count >= most)
        chests.nextAt = UtcSeconds() + interval;
    // The client shows a countdown whenever `expiresAt` is in the future, so the time is sent only if no chest is left.
    product.tokens = {.count = chests.count,
                      .expiresAt = chests.count > 0 ? 0 : chests.nextAt,
                      .maxFreeTokens = most,
                      .totalUsedCount = chests.used};
}

// Whether this is today's stock. A stock from a later day was made while the clock was wrong.
bool IsInStock(const Model::PrismShop& shop)
{
    return shop.expiresAt > UtcSeconds() && shop.expiresAt <= EndOfToday();
}

// Adapts the product to the player. False if it isn't offered to them.
bool Personalise(const World& world, Account& account, Model::Product& product)
{
    const StoreRecord& record = account.store;
    const Subscription& subscription = CurrentSubscription(world, account);
    const bool isWeekly =
        product.category == "EVENT" || product.category == "GUILD_OFFER" || product.category == "TARGETED_OFFER";
    if (isWeekly || product.id.ends_with("_sale"))
        product.expiresAt = static_cast<int>(EndOfThisWeek());
    if (const auto bought = record.boughtIn.find(product.id); bought != record.boughtIn.end()) {
        const bool inThisWeek = bought->second == CurrentWeek();
        if (product.category == "TARGETED_OFFER" && !inThisWeek)
            return false; // once bought, a targeted offer doesn't come back in later weeks
        // A weekly product bought in week 10 is marked as bought in that week, and a GUILD_OFFER
        // or EVENT one is on sale again in week 11. Other products stay bought for good.
        product.bought = !isWeekly || inThisWeek;
    }

    if (product.tokens && !product.recipeName.empty())
        product.tokens->inventory = GetItemQuantity(*account.inventory, product.recipeName);
    if (product.category == "FREE_CHEST") {
        // The underscore matters: league 3 must not match an id that ends in _13. Chests of other
        // leagues are still sent, but under another category.
        if (product.id.ends_with(fmt::format("_{}", account.stat->league)))
            CountFreeChests(world, account, product);
        else
            product.category = "HIDDEN_CHEST";
    }
    if (product.id == subscription.productId && subscription.expiresAt > UtcSeconds()) {
        product.subscriptionExpiresAt = static_cast<int>(subscription.expiresAt);
        product.subscriptionNextClaimAt = static_cast<int>(subscription.nextClaimAt);
    }
    return product.category != "GUILD_OFFER" || !account.stat->guildId.empty();
}

} // namespace

Model::Products OfferedProducts(const World& world, Account& account)
{
    Model::Products offered;
    for (const auto& product : world.content.Products())
        if (const auto offer = FindOffer(world, account, product->id))
            offered.push_back(offer);
    return offered;
}

// Null if the id is unknown or the product isn't offered. Personalise writes into a copy, since
// the product in the content serves all players.
std::shared_ptr<Model::Product> FindOffer(const World& world, Account& account, std::string_view id)
{
    const Model::Product* product = world.content.FindProduct(id);
    const auto offer = product ? std::make_shared<Model::Product>(*product) : nullptr;
    return offer && Personalise(world, account, *offer) ? offer : nullptr;
}

void RestockCardShop(const World& world, Account& account)
{
    Model::PrismShop& shop = account.store.cardShop;
    int lastId = shop.products.empty() ? 0 : shop.products.back().id; // ids are never used again
    // The right side is evaluated before the assignment, so IsInStock still sees the old stock:
    // restocking on the same day counts as a refresh, and the first stock of a day starts at 0. No
    // payment is taken here.
    shop = {.id = account.id,
            .expiresAt = EndOfToday(),
            .refreshCount = IsInStock(shop) ? shop.refreshCount + 1 : 0,
            .refreshPrice = CARD_SHOP_REFRESH_PRICE};
    for (const CardOffer& offer : CARD_OFFERS) {
        std::vector<std::string> cards = CardsOnOffer(world.content.Gamedata(), offer.rarity, account.stat->league);
        // Cards picked for earlier offers drop out. If none is left, the offer is left out too, so
        // there can be fewer items than offers.
        std::erase_if(cards,
                      [&](const auto& id) { return std::ranges::count(shop.products, id, &Model::ProductDrop::key); });
        if (cards.empty())
            continue;
        Model::PrismShopItem& item = shop.products.emplace_back();
        item.type = Client::Consumables::Types::CARD;
        item.key = cards[RandomBetween(0, cards.size() - 1)];
        item.quantity = 1;
        item.id = ++lastId;
        item.price = offer.price;
        item.maxQuantity = offer.copies;
    }
}

Model::PrismShop OfferedCardShop(const World& world, Account& account)
{
    if (!IsInStock(account.store.cardShop))
        RestockCardShop(world, account);
    const GuildPerksData* perks = PerksOf(world, account);
    const ConstantWrapper constants(world.content.Gamedata());
    const int bulkQuantity = constants.GetPrismShopBuyMultipleAmount();
    const int bulkDiscount = constants.GetPrismShopBuyMultipleDiscount();

    // Works on a copy. If the result were stored, the guild discount would be taken off again at
    // each call.
    Model::PrismShop shop = account.store.cardShop;
    for (Model::PrismShopItem& item : shop.products) {
        // If the player has no room for any copy of a card, its stock isn't set to 0, which would look sold out.
        if (const int room = RoomForCopies(account, world.content.Gamedata(), item.key); room > 0)
            item.maxQuantity = std::min(item.maxQuantity, room);
        item.price = static_cast<int>(std::lround(item.price * (1 - (perks ? perks->cardDiscount : 0))));
        // Needs the reduced price and quantity from above. With a price of 90, 5 copies, and a
        // bulk discount of 10 from 5 copies on, it comes to 90 * 5 * 90 / 100 = 405.
        item.priceMulti =
            item.price * item.maxQuantity * (item.maxQuantity >= bulkQuantity ? 100 - bulkDiscount : 100) / 100;
        item.bought = item.maxQuantity == 0;
    }
    return shop;
}

void LimitTimers(const World& world, Account& account)
{
    for (Model::InventoryToken& timer : account.inventory.Change().tokens) {
        int64_t longest = SECONDS_IN_DAY; // only a chest's timer may run longer
        for (const auto& product : world.content.Products())
            if (product->category == "PVP_CHEST" && product->recipeName == timer.referenceId)
                longest = static_cast<int64_t>(product->tokenRefresh * SECONDS_IN_HOUR);
        timer.expiresAt = static_cast<int>(AtMostAhead(timer.expiresAt, longest));
    }
    account.store.chestAdAt = AtMostAhead(account.store.chestAdAt, 0);
}

void CountLostDays(World& world)
{
    constexpr char SERVER[] = "server";
    const int64_t* found = world.lastDay.Find(SERVER);
    // On the first run `last` is today, so `lost` is -1 and only the day is recorded.
    const int64_t last = found ? *found : CurrentDay();
    if (found && last == CurrentDay())
        return;
    // Stored before any days are added, so another call on the same day can't add them twice.
    world.lastDay[SERVER] = CurrentDay();
    // Only whole days in between count: from day 100 to day 104, the lost ones are 101 to 103. A
    // clock set back gives a negative number.
    const int64_t lost = CurrentDay() - last - 1;
    if (lost <= 0)
        return;
    // Leaves out subscriptions whose next claim is later than the day after `last`: such a time was computed while the
    // clock was ahead.
    const auto isRunning = [&](const Subscription& known) {
        return known.expiresAt > last * SECONDS_IN_DAY && known.nextClaimAt <= (last + 2) * SECONDS_IN_DAY;
    };
    for (const auto& [id, account] : world.accounts.All())
        if (isRunning(account.store.subscription))
            world.accounts.Change(id)->store.subscription.expiresAt += lost * SECONDS_IN_DAY;
}

Subscription& CurrentSubscription(const World& world, Account& account)
{
    Subscription& running = account.store.subscription;
    if (const Model::Product* product = world.content.FindProduct(running.productId)) {
        const int64_t days = int64_t(product->clubCardDays) * running.purchases;
        // Caps the end at what was bought: two purchases of 30 days can't run beyond 60 days from
        // the start of today.
        running.expiresAt = std::min(running.expiresAt, (CurrentDay() + days) * SECONDS_IN_DAY);
        // Older records hold the time of day of the last claim, but the next share is due from midnight.
        running.nextClaimAt = std::min(DayOf(running.nextClaimAt) * SECONDS_IN_DAY, EndOfToday());
    }
    return running;
}

Model::UserStampEvent& CurrentStamps(Account& account)
{
    Model::UserStampEvent& stamps = account.store.stamps;
    const Model::StampEvent event{.id = fmt::format("stamps_{}", CurrentWeek()),
                                  .hcCount = 2,
                                  .hcReward = "stamp_reward_hc",
                                  .scCount = 3,
                                  .scReward = "stamp_reward_sc",
                                  .chestCount = 3,
                                  .chestReward = fmt::format("store_chest_amber_{}", account.stat->league),
                                  .startsAt = StartOfWeek(CurrentWeek()),
                                  .endsAt = EndOfThisWeek(),
                                  .isActive = true};
    if (stamps.id != event.id) {
        // A complete row of stamps survives the change of week, cut to the number needed; an
        // incomplete one is lost. With 3 needed, 5 becomes 3 and 2 becomes 0.
        const auto kept = [](int count, int needed) { return count >= needed ? needed : 0; };
        stamps = {event.id, kept(stamps.hcCount, event.hcCount), kept(stamps.scCount, event.scCount),
                  kept(stamps.chestCount, event.chestCount)};
    }
    // Set on each call, so the chest reward follows the player's league even within the week.
    stamps.stampEvent = event;
    return stamps;
}

} // namespace Tzor::Server
