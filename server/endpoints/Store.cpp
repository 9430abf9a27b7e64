// The store: purchases, the card shop, subscriptions and stamps.

#include "data/gamedata/TableLookup.h"
#include "data/store/Products.h"
#include "data/store/ReceiptFormats.h"
#include "foundation/ConstantWrapper.h"
#include "net/transport/Url.h"
#include "server/Calendar.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Guilds.h"
#include "server/rules/Mailbox.h"
#include "server/store/ChestContents.h"
#include "server/store/Offers.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/data/SplitText.h"

namespace Tzor::Server {

namespace {

using Currency = Client::Consumables::Types;

// The purchases of a category earn stamps of one kind.
struct StampRow
{
    std::string_view category;
    std::string_view type; // how the client names the stamps when it claims their reward
    // Pointers to members let AddStamp and ClaimStampReward treat all kinds alike: count is the
    // player's progress, needed the goal and reward the product given for reaching it. A new kind
    // of stamp needs only a new row in the table.
    int Model::UserStampEvent::*count;
    int Model::StampEvent::*needed;
    std::string Model::StampEvent::*reward;
};
constexpr StampRow STAMP_ROWS[] = {
    {"STORE_CHEST", "chest_count", &Model::UserStampEvent::chestCount, &Model::StampEvent::chestCount,
     &Model::StampEvent::chestReward},
    {"VAULT", "hc_count", &Model::UserStampEvent::hcCount, &Model::StampEvent::hcCount, &Model::StampEvent::hcReward},
    {"ESSENCE", "sc_count", &Model::UserStampEvent::scCount, &Model::StampEvent::scCount, &Model::StampEvent::scReward},
};

Client::ResponseError CantAfford()
{
    return Refuse(402, "ID_ERROR_NOT_AFFORDABLE");
}

// Refuses a receipt for good, so that the client discards it. If it was only repeated, the player sees no error.
Client::ResponseError RefuseReceipt(bool isRepeated)
{
    return {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 410, .silent = isRepeated};
}

// The id of a chest ends with its league: "store_chest_amber_3".
int LeagueOfChest(std::string_view id)
{
    // Without an underscore, rfind returns npos, which wraps to 0 when 1 is added, so the whole id
    // is parsed. Text that isn't a number gives 0.
    return Simulation::ParseNumber<int>(id.substr(id.rfind('_') + 1)).value_or(0);
}

// Counts the purchase towards the stamps of its category, up to the goal. With a goal of 5, a
// sixth purchase leaves the count at 5 until the reward is claimed. Products of other categories
// earn nothing.
void AddStamp(Account& player, const Model::Product& product)
{
    Model::UserStampEvent& stamps = CurrentStamps(player);
    for (const StampRow& row : STAMP_ROWS)
        if (row.category == product.category)
            stamps.*row.count = std::min(stamps.*row.count + 1, stamps.stampEvent.*row.needed);
}

void SendGuildGifts(World& world, const Account& buyer, const Model::Product& product)
{
    const GuildRecord* guild = FindGuild(world, buyer);
    Model::Gift gift{.id = "guild_offer",
                     .subject = "ID_GUILD_GIFT_SUBJECT",
                     .from = buyer.user->nickname.value_or(""),
                     .message = "ID_GUILD_GIFT_MESSAGE",
                     .timeStamp = UtcSeconds(),
                     .type = "guild_offer"};
    // The id may name a product, which is sent whole, or else an item, of which one is sent.
    if (const std::string& whole = product.guildProductGiftId; world.content.FindProduct(whole))
        gift.productId = whole;
    else if (!whole.empty())
        gift.items.push_back({whole, 1});
    // Entries have the form key:quantity, separated by commas, so "sc:100,gem:5" gives two items.
    // An entry that doesn't split into two parts is skipped, and a quantity that can't be read
    // becomes 0.
    for (const std::string_view entry : Simulation::SplitText(product.guildGifts, ","))
        if (const auto parts = Simulation::SplitText(entry, ":"); parts.size() == 2)
            gift.items.push_back({std::string(parts[0]), Simulation::ParseNumber<int>(parts[1]).value_or(0)});
    if (!guild || (gift.items.empty() && gift.productId.empty()))
        return;
    for (const auto& [id, member] : guild->members)
        if (id != buyer.id)
            SendMail(world, *world.accounts.Change(id), gift);
}

// Hands over a product that has been paid for.
Model::ProductDropWrapper Deliver(Call& call, const Model::Product& product)
{
    // Nothing is checked or charged from here on, so callers must have settled the payment first.
    Account& player = call.Player();
    Model::ProductDropWrapper result{.drops = GiveProduct(player, call.world.content, product.id)};
    if (product.oneTimeOnly)
        player.store.boughtIn[product.id] = CurrentWeek();
    if (product.clubCard) {
        Subscription& running = CurrentSubscription(call.world, player);
        // A lapsed subscription starts afresh at the end of today. Its first claim opens only
        // then, because the purchase has already handed out today's share.
        if (running.expiresAt <= UtcSeconds())
            running = {.expiresAt = EndOfToday(), .nextClaimAt = EndOfToday(), .purchases = 0};
        running.productId = product.id;
        // A running subscription is extended from its present end. For a new 30-day card, the end
        // is 29 days after the end of today, which makes 30 days with today.
        running.expiresAt += (product.clubCardDays - 1) * SECONDS_IN_DAY; // the purchase itself pays for one day
        ++running.purchases;
        result.subscriptionNextClaimAt = static_cast<int>(running.nextClaimAt);
    }
    AddStamp(player, product);
    SendGuildGifts(call.world, player, product);
    return result;
}

// Repeats the answer to an order that was delivered before. If the game was closed before the answer came, the client
// sends the receipt again, and the player has yet to see what was in their chest.
Reply RepeatLastOrder(Account& player)
{
    // The client already has the order's cards, but adds them once more. The next reply corrects that.
    player.cards.Change();
    player.cards.ChangeSilently();
    return player.store.lastOrder;
}

// What was paid for is delivered even if the offer has ended since.
Reply BuyWithReceipt(Call& call, const Model::Product& product, const std::string& receipt)
{
    StoreRecord& record = call.Player().store;
    const auto address = Client::ParseUrl(call.world.content.Descriptor().url);
    const auto purchase = Model::CheckTestReceipt(receipt, record.billingKey);
    // A receipt counts only if the server's own URL has a loopback host, the receipt passes the
    // check against this player's billing key, and it names the bundle of the requested product.
    // Anything else is refused for good, with an error shown.
    if (!address || !address->IsLoopback() || !purchase || purchase->productId != product.productBundleId)
        return RefuseReceipt(false);
    // After orders A and B, sending B again returns the stored answer, while sending A again is
    // refused silently. Neither is delivered twice.
    if (std::ranges::count(record.orders, purchase->orderId) > 0)
        return purchase->orderId == record.lastOrder.receipt ? RepeatLastOrder(call.Player()) : RefuseReceipt(true);
    // From here on, another copy of the receipt is treated as a repeat.
    record.orders.push_back(purchase->orderId);
    call.Player().stat.Change().lastIap = static_cast<int>(UtcSeconds());
    Model::ProductDropWrapper result = Deliver(call, product);
    // Must be set before the answer is stored, because a repeated receipt is recognised by
    // comparing its order id with lastOrder.receipt.
    result.receipt = purchase->orderId;
    record.lastOrder = result;
    return result;
}

} // namespace

Reply GetProducts(Call& call)
{
    return Model::ProductWrapper{OfferedProducts(call.world, call.Player())};
}

Reply GetStore(Call& call)
{
    return Model::StoreResponse{.products = OfferedProducts(call.world, call.Player()),
                                .prismShop = OfferedCardShop(call.world, call.Player()),
                                .userStampEvents = std::vector{CurrentStamps(call.Player())}};
}

Reply BuyProduct(Call& call)
{
    const auto request = call.Body<Model::BuyProductRequest>();
    const Model::Product* product = call.world.content.FindProduct(request.productId);
    // Looked up among all products rather than current offers, so a receipt is honoured after its
    // offer has ended. Purchases with game currency must go through FindOffer below.
    if (product && IsIAP(*product))
        return BuyWithReceipt(call, *product, request.receipt.value_or(""));
    if (product && product->category == "FREE_CHEST")
        return OpenFreeChest(call);
    const auto offer = FindOffer(call.world, call.Player(), request.productId);
    // A subscription that is still running can't be bought again here; only a purchase with a
    // receipt extends it.
    if (!offer || offer->bought ||
        (offer->clubCard && CurrentSubscription(call.world, call.Player()).expiresAt > UtcSeconds()))
        return Refuse();
    if (offer->category == "PVP_CHEST")
        return OpenBattleChest(call, *offer, request.freeToken);
    // A chest ending in _3 is refused to a player in league 2.
    if (offer->category == "STORE_CHEST" && LeagueOfChest(offer->id) > call.Player().stat->league)
        return Refuse();

    // The price of these products is one piece of the item in recipeName, and currency isn't
    // touched.
    if (offer->category == "HIDDEN" || offer->category == "HIDDEN_CHEST") { // won, never sold
        if (!Take(call.Player(), offer->recipeName, 1))
            return Refuse();
    } else if (!Pay(call.Player(), offer->currencyType, static_cast<int>(offer->price))) {
        return CantAfford();
    }
    return Deliver(call, *offer);
}

Reply ClaimSubscription(Call& call)
{
    Subscription& running = CurrentSubscription(call.world, call.Player());
    // The claim must name the running product and fall between the next claim time and the expiry,
    // the latter excluded.
    if (running.productId != call.Text("product_id") || UtcSeconds() >= running.expiresAt ||
        UtcSeconds() < running.nextClaimAt)
        return Refuse();
    // Moves the next claim to the end of today, which limits the player to one claim a day.
    running.nextClaimAt = EndOfToday();
    return Model::ProductDropWrapper{
        .drops = GiveProduct(call.Player(), call.world.content, running.productId, Told::BY_SERVER),
        .subscriptionNextClaimAt = static_cast<int>(running.nextClaimAt)};
}

Reply GetCardShop(Call& call)
{
    return OfferedCardShop(call.world, call.Player());
}

Reply RefreshCardShop(Call& call)
{
    // The price is read from the shop as it stands before restocking, and a failed payment leaves
    // the stock as it was.
    if (!Pay(call.Player(), Currency::HARD_CURRENCY, OfferedCardShop(call.world, call.Player()).refreshPrice))
        return CantAfford();
    RestockCardShop(call.world, call.Player());
    return GetCardShop(call);
}

Reply BuyFromCardShop(Call& call)
{
    Account& player = call.Player();
    const auto wanted = call.Body<Model::PrismShopItem>();
    // This is a copy, so the item's price and quantity stay as offered while the stored shop is
    // changed below.
    const Model::PrismShop shop = OfferedCardShop(call.world, player);
    const auto item = std::ranges::find(shop.products, wanted.id, &Model::PrismShopItem::id);
    // The client adds the cards that it asked for, so the request must agree with the shop.
    if (item == shop.products.end() || item->bought || item->key != wanted.key ||
        (wanted.buyMulti && wanted.maxQuantity != item->maxQuantity))
        return Refuse();
    // Checked before payment, so that nobody pays for a card they have no room for.
    if (RoomForCopies(player, call.world.content.Gamedata(), item->key) == 0)
        return Refuse();
    if (!Pay(player, Currency::SOFT_CURRENCY, wanted.buyMulti ? item->priceMulti : item->price))
        return CantAfford();
    // A multiple purchase takes the whole remaining stock at its own price. With 3 copies left, it
    // leaves 0, while a single purchase leaves 2.
    const int copies = wanted.buyMulti ? item->maxQuantity : 1;
    // The position in the copy is used as the index into the stored shop, so OfferedCardShop must
    // keep the order of the stored products.
    player.store.cardShop.products[item - shop.products.begin()].maxQuantity -= copies;
    Give(player, call.world.content.Gamedata(), item->key, copies);
    return GetCardShop(call);
}

Reply BuySoftCurrency(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    const int64_t rate = Client::Gamedata::ConstantWrapper(gamedata).GetSoftCurrencyRate();
    const int64_t amount = call.Number("qty");
    // A rate below 1 would break the division, and the upper limit keeps the amount and the price
    // within an int.
    if (rate < 1 || amount < 1 || amount > 10'000'000)
        return Refuse();
    // Rounds the price up, so that a part of a unit costs a whole one: at a rate of 20, an amount
    // of 50 costs (50 + 19) / 20 = 3.
    if (!Pay(call.Player(), Currency::HARD_CURRENCY, static_cast<int>((amount + rate - 1) / rate)))
        return CantAfford();
    Give(call.Player(), gamedata, "sc", static_cast<int>(amount));
    return {};
}

Reply BuySticker(Call& call)
{
    Account& player = call.Player();
    const auto& gamedata = call.world.content.Gamedata();
    const auto* sticker = FindByPK(gamedata.chatStickers, call.Text("stickerId"));
    // A sticker without a price isn't for sale, and one that is already unlocked is refused before
    // any payment.
    if (!sticker || sticker->cost.empty() || std::ranges::count(player.stat->unlockedStickers, sticker->id) > 0)
        return Refuse();
    // Only the first cost entry is charged. Its key leads to an item, whose type says which
    // currency to take.
    const auto* currency = FindByPK(gamedata.items, sticker->cost.front().key);
    if (!currency || !Pay(player, static_cast<Currency>(currency->type), GetValue(sticker->cost.front())))
        return CantAfford();
    player.stat.Change().unlockedStickers.push_back(sticker->id);
    return {};
}

Reply ClaimStampReward(Call& call)
{
    Model::UserStampEvent& stamps = CurrentStamps(call.Player());
    const auto* row = std::ranges::find(STAMP_ROWS, call.Text("type"), &StampRow::type);
    if (row == std::end(STAMP_ROWS) || stamps.*row->count < stamps.stampEvent.*row->needed)
        return Refuse();
    // Reset before the response copies the stamps, so the client sees the count back at 0 together
    // with its reward.
    stamps.*row->count = 0;
    return Model::ClaimStampEventResponse{
        .stampEvents = std::vector{stamps},
        .drops = GiveProduct(call.Player(), call.world.content, stamps.stampEvent.*row->reward)};
}

} // namespace Tzor::Server
