#pragma once
// What the player owns besides cards and currencies, and the chests in the hub's slots. Made once at start-up, after
// ClientManager; main thread only. Nothing is held before the first login.

#include "engine/SingleInstance.h"
#include "engine/scene/Handle.h"
#include "model/store/ChestSlots.h"
#include "net/neighbours/IInventory.h"

#include <memory>
#include <optional>
#include <string>

namespace Krel {

class InventoryManager : public Engine::SingleInstance<InventoryManager>,
                         public Engine::Tracked,
                         public Tzor::Client::IInventory
{
public:
    using Inventory = Tzor::Client::Model::Inventory;
    using Done = Tzor::Client::Done;

    InventoryManager();
    ~InventoryManager() override;
    InventoryManager(const InventoryManager&) = delete;

    const std::optional<Inventory>& Held() const { return inventory; }
    int GetQuantity(const std::string& id) const; // of gems, potions and recipes; 0 if the player has none

    // Loads the inventory from the server. Recipes are merged into those that are known, so that their order stays.
    void GetInventory(Done callback) override;
    void UpdateInventory(const Inventory& update) override;
    void ClearInventory() override { inventory.reset(); }
    void UpdateInventoryRecipes(const std::map<std::string, int>& amounts) override;
    // For other games: in this one, no drop is a gem or a potion.
    void UpdateInventoryGems(const std::map<std::string, int>& amounts);
    void UpdateInventoryPotions(const std::map<std::string, int>& amounts);

    // Takes away a used recipe before the server does. False if there is none.
    bool TakeRecipe(const std::string& id);

    void SellItem(const std::string& itemId, int quantity, Done callback);
    void CraftGem(const std::string& gemId, int quantity, Done callback);
    void UsePotion(const std::string& potionId, const std::string& targetId, Done callback);

    std::optional<Tzor::Client::Model::PVPChestsConfig> GetPVPChestsConfig() const;
    void SetChestSlotInfo(const Tzor::Client::Model::ChestSlotConfig& config) const;
    void NewChestReceived(const std::string& chestId) override;
    bool HasAvailableChest() const override;

private:
    using Items = std::vector<Tzor::Client::Model::InventoryItem>;

    void Add(Items Inventory::*list, const std::map<std::string, int>& amounts);
    Tzor::Client::Answer<std::optional<Inventory>> Take(Done callback);

    std::optional<Inventory> inventory;
};

} // namespace Krel
