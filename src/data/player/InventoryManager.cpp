/*
 * Holds the player's inventory, requests changes to it and answers questions about quantities and
 * chests. Requests to the server go through Take, which merges the returned inventory before the
 * caller hears of the result. Rewards that arrive as amounts are added directly by Add, without a
 * request. The arrangement of chests isn't kept here: each chest function makes a ChestSlots for
 * the current user, which works on the preferences.
 */
#include "data/player/InventoryManager.h"

#include "data/player/ChestSlots.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "foundation/ServiceLocator.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IProducts.h"
#include "net/services/PlayerServices.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using Model::InventoryItem;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

UserInventoryService& InventoryService()
{
    return ClientManager::Instance().Get<UserInventoryService>();
}

// Made anew for each call, since the storage keys contain the user's id; after a change of user
// the next call uses that user's slots. Without a known user there are no slots.
std::optional<ChestSlots> PlayersSlots()
{
    const Model::User* user = ClientManager::Instance().User();
    return user && user->id ? std::optional<ChestSlots>(std::in_place, *user->id) : std::nullopt;
}

} // namespace

InventoryManager::InventoryManager()
{
    // Registered under the interface, through which other code can find it. The destructor takes
    // it back, so that the entry doesn't outlive the object.
    ServiceLocator::Register<IInventory>(*this);
}

InventoryManager::~InventoryManager()
{
    ServiceLocator::Unregister<IInventory>(*this);
}

// Searches gems, potions and recipes in this order and returns the first match. An unknown id
// gives 0, as does an inventory that hasn't arrived yet. Tokens aren't searched.
int InventoryManager::GetQuantity(const std::string& id) const
{
    if (inventory)
        for (const Items* items : {&inventory->gems, &inventory->potions, &inventory->recipes})
            if (const auto item = std::ranges::find(*items, id, &InventoryItem::id); item != items->end())
                return item->quantity;
    return 0;
}

// Makes the callback for a request that returns the inventory: it takes over the inventory, then calls the caller's
// callback.
Answer<std::optional<Model::Inventory>> InventoryManager::Take(Done callback)
{
    // The handle guards against an answer that comes after the manager is gone. The caller's
    // callback runs regardless, also after an error.
    return [this, living = Engine::Handle(this), callback = std::move(callback)](const Error& error,
                                                                                 const std::optional<Inventory>& left) {
        if (left && living)
            UpdateInventory(*left);
        callback(error);
    };
}

void InventoryManager::GetInventory(Done callback)
{
    InventoryService().GetInventory(Take(std::move(callback)));
}

void InventoryManager::SellItem(const std::string& itemId, int quantity, Done callback)
{
    InventoryService().SellItem(itemId, quantity, Take(std::move(callback)));
}

void InventoryManager::CraftGem(const std::string& gemId, int quantity, Done callback)
{
    InventoryService().CraftGem(gemId, quantity, Take(std::move(callback)));
}

void InventoryManager::UsePotion(const std::string& potionId, const std::string& targetId, Done callback)
{
    InventoryService().UsePotion(
        potionId, targetId,
        [take = Take(std::move(callback))](const Error& error, const std::optional<Model::UsePotionResponse>& reply) {
            // The reply wraps the inventory, so it is unpacked here for the callback that Take
            // made. Without a reply only the error is passed on.
            take(error, reply ? std::optional(reply->inventory) : std::nullopt);
        });
}

// The first inventory is taken over whole. Later ones replace the tokens and merge the recipes, so
// that recipes already held keep their order.
void InventoryManager::UpdateInventory(const Inventory& update)
{
    if (!inventory) {
        inventory = update;
        return;
    }
    // Recipes missing from the update are used up and must go, or GetQuantity would still report
    // them.
    std::erase_if(inventory->recipes, [&](const InventoryItem& item) {
        return std::ranges::find(update.recipes, item.id, &InventoryItem::id) == update.recipes.end();
    });
    for (const InventoryItem& item : update.recipes) {
        const auto held = std::ranges::find(inventory->recipes, item.id, &InventoryItem::id);
        if (held != inventory->recipes.end())
            held->quantity = item.quantity;
        else
            inventory->recipes.push_back(item);
    }
    inventory->tokens = update.tokens;
}

// Amounts are added to what is held, not set: 2 held and 3 more give 5. An id that isn't held yet
// gets its own entry. Before the inventory is loaded the amounts are ignored.
void InventoryManager::Add(Items Inventory::*list, const std::map<std::string, int>& amounts)
{
    if (!inventory)
        return;
    Items& items = (*inventory).*list;
    for (const auto& [id, amount] : amounts) {
        const auto held = std::ranges::find(items, id, &InventoryItem::id);
        if (held != items.end())
            held->quantity += amount;
        else
            items.push_back({id, amount});
    }
}

void InventoryManager::UpdateInventoryRecipes(const std::map<std::string, int>& amounts)
{
    Add(&Inventory::recipes, amounts);
}

bool InventoryManager::TakeRecipe(const std::string& id)
{
    if (!inventory)
        return false;
    const auto held = std::ranges::find(inventory->recipes, id, &InventoryItem::id);
    if (held == inventory->recipes.end())
        return false;
    // The last one removes the entry: 2 becomes 1 and stays, 1 becomes 0 and is erased.
    if (--held->quantity < 1)
        inventory->recipes.erase(held);
    return true;
}

void InventoryManager::UpdateInventoryGems(const std::map<std::string, int>& amounts)
{
    Add(&Inventory::gems, amounts);
}

void InventoryManager::UpdateInventoryPotions(const std::map<std::string, int>& amounts)
{
    Add(&Inventory::potions, amounts);
}

// Nothing is returned until both the user and the inventory are known. Though const, the call can
// rewrite the stored slots, because ChestSlots::Get saves a new layout.
std::optional<Model::PVPChestsConfig> InventoryManager::GetPVPChestsConfig() const
{
    const auto slots = PlayersSlots();
    if (!inventory || !slots)
        return {};
    return slots->Get(*inventory, Neighbour<IProducts>().GetBattleChests(),
                      Gamedata::ConstantWrapper().GetPVPChestTokenId(), ClientManager::Instance().GetUTCTime());
}

void InventoryManager::SetChestSlotInfo(const Model::ChestSlotConfig& config) const
{
    if (const auto slots = PlayersSlots())
        slots->SetChestSlotInfo(config);
}

void InventoryManager::NewChestReceived(const std::string& chestId)
{
    if (const auto slots = PlayersSlots())
        slots->NewChestReceived(chestId);
}

bool InventoryManager::HasAvailableChest() const
{
    const auto config = GetPVPChestsConfig();
    // Only idle chests count as available; locked, opening and ready ones don't.
    return config && std::ranges::find(config->chestConfigs, Model::SlotState::IDLE, &Model::ChestSlotConfig::state) !=
                         config->chestConfigs.end();
}

} // namespace Krel
