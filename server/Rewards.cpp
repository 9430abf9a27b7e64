/*
 * Moves currencies, items and cards in and out of an account. Give looks a key up among the items
 * first and then among the cards, and so decides which part of the account grows; GiveProduct
 * calls it for what a product holds. Pay and Take check first and change nothing when they return
 * false. Changes go through Tracked, so that the client's copy follows with the next reply.
 */
#include "server/Rewards.h"

#include "data/gamedata/Tables.h"
#include "data/player/PlayerRecords.h"

namespace Tzor::Server {

using Client::Consumables::Types;
using Client::Gamedata::FindByPK;

namespace {

constexpr int MAX_OWNED = 1'000'000'000;
constexpr int DAILY_BATTLE_REWARDS = 10;

void Add(int& owned, int quantity)
{
    // Added in 64 bits, as the sum may not fit an int, and then kept from 0 to MAX_OWNED:
    // 999,999,990 and 20 more make 1,000,000,000.
    owned = static_cast<int>(std::clamp(int64_t(owned) + quantity, int64_t(0), int64_t(MAX_OWNED)));
}

void AddItem(std::vector<Model::InventoryItem>& items, const std::string& id, int quantity)
{
    auto found = std::ranges::find(items, id, &Model::InventoryItem::id);
    if (found == items.end())
        found = items.insert(found, {.id = id});
    Add(found->quantity, quantity);
}

// Null for what is no currency.
int Model::UserStat::*PurseFor(Types currency)
{
    // Pay and Give share this choice of the field. The pointer to a member lets Pay read the
    // balance without marking the record as changed.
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

template <class T> T& Open(Tracked<T>& record, Told told)
{
    // What the client has already added to its own copy isn't marked, so this change alone doesn't
    // send the record again.
    return told == Told::BY_CLIENT ? record.ChangeSilently() : record.Change();
}

} // namespace

bool Pay(Account& account, Types currency, int price)
{
    // A negative price is refused because subtracting it would add money.
    const auto purse = PurseFor(currency);
    if (!purse || price < 0 || (*account.stat).*purse < price)
        return false;
    account.stat.Change().*purse -= price;
    return true;
}

bool Owns(const Account& account, std::string_view item, int quantity)
{
    // Quantities below 1 count as not owned. Take relies on this: a negative quantity would
    // otherwise increase what the player has.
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
        // Used up items leave the list rather than stay with a quantity of 0. The erase
        // invalidates `found`, and the loop ends here.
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

std::vector<Model::ProductDrop> GiveProduct(Account& account, const ContentNetwork& content, const std::string& id)
{
    std::vector<Model::ProductDrop> drops;
    const Model::Product* product = content.FindProduct(id);
    if (!product)
        return drops;
    for (const Model::ProductDrop& item : product->featuredItems)
        drops.push_back(Give(account, content.Gamedata(), item.key, item.quantity));
    // A product that features no items stands for a single item or card, named by recipeName.
    if (drops.empty())
        drops.push_back(Give(account, content.Gamedata(), product->recipeName, 1));
    return drops;
}

int BattleRewardsLeft(const Account& account)
{
    return DAILY_BATTLE_REWARDS - account.paidBattles.Today();
}

Model::UserCard* FindCard(const Account& account, std::string_view id)
{
    const auto& cards = account.cards->userCards;
    // Entries may be null and are skipped. The card found can be changed even through a const
    // account, since the list holds pointers; whoever changes it must mark account.cards as well,
    // as Give does.
    const auto found = std::ranges::find_if(cards, [&](const auto& card) { return card && card->id == id; });
    return found == cards.end() ? nullptr : found->get();
}

Model::ProductDrop Give(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const std::string& key,
                        int quantity, Told told)
{
    // An empty drop tells that nothing was given; the same goes for a key that is neither an item
    // nor a card.
    if (quantity < 1)
        return {};
    Model::ProductDrop drop{.key = key, .quantity = quantity};
    if (const auto* item = FindByPK(gamedata.items, key)) {
        drop.type = static_cast<Types>(item->type);
        // `told` matters just for recipes and cards. Currencies, gems, chests and potions are sent
        // to the client in either case.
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
    } else if (FindByPK(gamedata.cards, key)) {
        drop.type = Types::CARD;
        Model::UserCard* card = FindCard(account, key);
        auto& cards = Open(account.cards, told);
        // The raw pointer stays valid while the list grows, as the card itself is held by a shared
        // pointer.
        if (!card)
            card = cards.userCards.emplace_back(std::make_shared<Model::UserCard>(Model::UserCard{key, 1})).get();
        Add(card->accumulated, quantity);
    } else {
        return {};
    }
    return drop;
}

} // namespace Tzor::Server
