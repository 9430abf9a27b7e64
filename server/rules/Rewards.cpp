/*
 * Moves currency, items, cards, tokens and experience in and out of one account. Most gains end in
 * Give, which finds out what a key stands for and picks the balance or list it belongs to;
 * GiveProduct and GainExperience call it for each thing they hand out. Checks read the account's
 * records directly, while writes first open the record with Change or, through Open, with
 * ChangeSilently. The gold for victories is only computed here from the league and the day's
 * total, not paid out.
 */
#include "server/rules/Rewards.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/PlayerRecords.h"
#include "data/store/Products.h"
#include "foundation/ConstantWrapper.h"
#include "server/store/ChestContents.h"
#include "json/Find.h"

namespace Tzor::Server {

using Client::Consumables::Types;
using Client::Gamedata::FindByPK;
using GameplayCommon::CardTypes;

namespace {

constexpr int MAX_OWNED = 1'000'000'000;

void Add(int& owned, int quantity)
{
    // The sum is made in 64 bits, since two large ints could overflow before the clamp:
    // 900,000,000 owned plus 2,000,000,000 ends at 1,000,000,000. The result never drops below 0.
    owned = static_cast<int>(std::clamp(int64_t(owned) + quantity, int64_t(0), int64_t(MAX_OWNED)));
}

void AddItem(std::vector<Model::InventoryItem>& items, const std::string& id, int quantity)
{
    // An id has one entry per list, so a repeated gift raises the quantity of the entry that is
    // there.
    auto found = std::ranges::find(items, id, &Model::InventoryItem::id);
    if (found == items.end())
        found = items.insert(found, {.id = id});
    Add(found->quantity, quantity);
}

// The member that holds this currency; null if the type isn't a currency.
int Model::UserStat::*PurseFor(Types currency)
{
    // Pay and Give both rely on this mapping. A currency without a case here would be refused by
    // Pay, and Give would file it by its type in the inventory.
    switch (currency) {
    case Types::SOFT_CURRENCY:
        return &Model::UserStat::softCurrency;
    case Types::HARD_CURRENCY:
        return &Model::UserStat::premiumCurrency;
    case Types::PRISM_CURRENCY:
        return &Model::UserStat::prismCurrency;
    default:
        return nullptr;
    }
}

int GoldForVictory(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata)
{
    const auto* league = Client::Gamedata::GetLeagueByIndex(gamedata, account.stat->league);
    return league ? league->winCurrencyReward : 0;
}

int GoldLeftToday(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata)
{
    const int limit = Client::Gamedata::ConstantWrapper(gamedata).GetMaxCoinRewardPerDay();
    // The day's total can exceed the limit, for instance if the limit is lowered, so the
    // difference is held at 0.
    return std::max(limit - account.goldFromBattles.Today(), 0);
}

// Told::BY_CLIENT opens the record silently because the client adds those drops by itself from the
// reply.
template <class T> T& Open(Tracked<T>& record, Told told)
{
    return told == Told::BY_CLIENT ? record.ChangeSilently() : record.Change();
}

} // namespace

bool Pay(Account& account, Types currency, int price)
{
    const auto purse = PurseFor(currency);
    // A negative price is refused because subtracting it would raise the balance.
    if (!purse || price < 0 || (*account.stat).*purse < price)
        return false;
    account.stat.Change().*purse -= price;
    return true;
}

bool Owns(const Account& account, std::string_view item, int quantity)
{
    // A quantity of 0 or less is never owned, which also keeps Take from adding items through a
    // negative quantity.
    return quantity > 0 && Client::Model::GetItemQuantity(*account.inventory, item) >= quantity;
}

bool Take(Account& account, std::string_view item, int quantity)
{
    if (!Owns(account, item, quantity))
        return false;
    Model::Inventory& inventory = account.inventory.Change();
    for (auto* items : {&inventory.gems, &inventory.recipes, &inventory.potions}) {
        const auto found = std::ranges::find(*items, item, &Model::InventoryItem::id);
        if (found == items->end())
            continue;
        found->quantity -= quantity;
        // Used-up entries are removed rather than kept at 0. The erase invalidates `found`, so the
        // loop must end right after it.
        if (found->quantity == 0)
            items->erase(found);
        break;
    }
    return true;
}

void AddGem(Account& account, const std::string& gem, int quantity)
{
    AddItem(account.inventory.Change().gems, gem, quantity);
}

std::vector<Model::ProductDrop> GiveProduct(Account& account, const ContentNetwork& content, const std::string& id,
                                            Told told)
{
    std::vector<Model::ProductDrop> drops;
    const Model::Product* product = content.FindProduct(id);
    if (!product)
        return drops;
    if (auto chest = GetChestDataForProduct(*product)) {
        // With totalCards 10 and 3 featured cards, 7 are left to draw here, and the loop below
        // gives the 3.
        for (const Model::ProductDrop& item : product->featuredItems) // totalCards counts the featured cards as well
            chest->totalCards -= item.type == Types::CARD ? item.quantity : 0;
        drops = OpenChest(account, content.Gamedata(), *chest, told);
    }
    for (const Model::ProductDrop& item : product->featuredItems) {
        // A featured chest is opened at once, and what it held joins the drops. Everything else,
        // including a chest without chest data, goes through Give.
        const Model::Product* inner = content.FindProduct(item.key);
        const bool isChest = inner && item.type == Client::Consumables::Types::CHEST;
        if (const auto chest = isChest ? GetChestDataForProduct(*inner) : std::nullopt)
            std::ranges::copy(OpenChest(account, content.Gamedata(), *chest, told), std::back_inserter(drops));
        else
            drops.push_back(Give(account, content.Gamedata(), item.key, item.quantity, told));
    }
    return drops;
}

void GainExperience(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, int xp)
{
    Model::UserStat& stat = account.stat.Change();
    stat.xp += xp;
    // Experience is counted from the start of the present level. With 50 xp at level 3, a gain of
    // 100 and 120 required for level 4, the player reaches level 4 with 30 left. One gain can pass
    // several levels; at the last level of the table the xp just adds up.
    while (const auto* next = FindByPK(gamedata.playerExperience, stat.level + 1)) {
        if (stat.xp < next->xpReq)
            break;
        stat.xp -= next->xpReq;
        ++stat.level;
        // This function returns no drops that a reply could name, so the server has to send the
        // changed records.
        for (const auto& reward : next->levelUpRewards)
            Give(account, gamedata, reward.key, GetValue(reward), Told::BY_SERVER);
    }
}

void SetToken(Account& account, const Model::InventoryToken& token)
{
    RemoveToken(account, token.id);
    account.inventory.Change().tokens.push_back(token);
}

void RemoveToken(Account& account, const std::string& id)
{
    std::erase_if(account.inventory.Change().tokens, [&](const auto& token) { return token.id == id; });
}

int NextBattleReward(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata)
{
    // The last paid victory brings only what is left: with 50 left and 20 per victory, the rewards
    // are 20, 20 and 10.
    return std::min(GoldForVictory(account, gamedata), GoldLeftToday(account, gamedata));
}

int BattleRewardsLeft(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata)
{
    const int each = GoldForVictory(account, gamedata);
    // Rounds up, so that the smaller last reward counts too: (50 + 19) / 20 is 3. The check also
    // prevents a division by zero in leagues that pay nothing.
    return each > 0 ? (GoldLeftToday(account, gamedata) + each - 1) / each : 0;
}

void GiveLeagueCards(Account& account, const Client::Gamedata::GamedataWrapper& gamedata)
{
    for (const auto& card : gamedata.cards.items) {
        const bool isOfLeague = card.cardType == CardTypes::TOWER || card.cardType == CardTypes::SPECIAL;
        // Goes by the highest league, so falling back doesn't matter. Cards already owned are
        // skipped, which makes repeated calls harmless.
        if (isOfLeague && card.arenaUnlock <= account.stat->highestLeague && !FindCard(account, card.id))
            account.cards.Change().userCards.push_back(
                std::make_shared<Model::UserCard>(Model::UserCard{card.id, 1, 1}));
    }
}

// The pointer allows changes although the account is const, because the list holds shared
// pointers. Whoever writes through it must open account.cards as well, as Give does.
Model::UserCard* FindCard(const Account& account, std::string_view id)
{
    const auto& cards = account.cards->userCards;
    const auto* found = Json::FindRowIf(cards, [&](const auto& card) { return card && card->id == id; });
    return found ? found->get() : nullptr;
}

int RoomForCopies(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const std::string& cardId)
{
    const auto* model = FindByPK(gamedata.cards, cardId);
    if (!model)
        return 0;
    const Model::UserCard* card = FindCard(account, cardId);
    // A card not yet owned is measured as level 1 with no copies.
    return Client::Gamedata::RoomForCopies(gamedata, card ? card->level : 1, card ? card->accumulated : 0,
                                           model->rarity);
}

Model::ProductDrop Give(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const std::string& key,
                        int quantity, Told told)
{
    if (quantity < 1)
        return {};
    Model::ProductDrop drop{.key = key, .quantity = quantity};
    // Items are looked up before cards, so a key in both tables counts as an item. Only recipes
    // and cards follow `told`; the other records are opened with Change either way. Chests are
    // kept in the recipes list, and types without a branch of their own go to the potions.
    if (const auto* item = FindByPK(gamedata.items, key)) {
        drop.type = static_cast<Types>(item->type);
        if (const auto purse = PurseFor(drop.type))
            Add(account.stat.Change().*purse, quantity);
        else if (drop.type == Types::GEM)
            AddItem(account.inventory.Change().gems, key, quantity);
        else if (drop.type == Types::RECIPE)
            AddItem(Open(account.inventory, told).recipes, key, quantity);
        else if (drop.type == Types::CHEST)
            AddItem(account.inventory.Change().recipes, key, quantity);
        else
            AddItem(account.inventory.Change().potions, key, quantity);
    } else if (const auto* model = FindByPK(gamedata.cards, key)) {
        drop.type = Types::CARD;
        Model::UserCard* card = FindCard(account, key);
        auto& cards = Open(account.cards, told);
        if (!card)
            card = cards.userCards.emplace_back(std::make_shared<Model::UserCard>(Model::UserCard{key, 1})).get();
        // The room must be measured before the copies are added below. If 10 copies come and 6
        // fit, the drop has quantity 6 and overflowQty 4, and at 5 gold per copy the player gets
        // 20 gold.
        drop.quantity = std::min(quantity, RoomForCopies(account, gamedata, key));
        drop.overflowQty = quantity - drop.quantity;
        drop.overflowCurrency =
            drop.overflowQty *
            Client::Gamedata::ConstantWrapper(gamedata).GetCardOverdraftConversionForRarity(model->rarity);
        Add(card->accumulated, drop.quantity);
        if (drop.overflowCurrency > 0)
            Add(account.stat.Change().softCurrency, drop.overflowCurrency);
    } else {
        return {};
    }
    return drop;
}

} // namespace Tzor::Server
