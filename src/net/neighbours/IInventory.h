#pragma once
// Updates the player's inventory and chest slots from replies.

#include "model/player/Inventory.h"
#include "net/requests/Answer.h"

#include <map>
#include <string>

namespace Tzor::Client {

class IInventory
{
public:
    virtual ~IInventory() = default;

    virtual void GetInventory(Done callback) { callback({}); } // loads it from the server
    virtual void UpdateInventory(const Model::Inventory& /*inventory*/) {}
    virtual void ClearInventory() {}
    virtual void UpdateInventoryRecipes(const std::map<std::string, int>& /*amounts*/) {} // recipes won, by id
    virtual void NewChestReceived(const std::string& /*chestId*/) {}
    virtual bool HasAvailableChest() const { return false; } // whether a chest waits to be opened
};

} // namespace Tzor::Client
