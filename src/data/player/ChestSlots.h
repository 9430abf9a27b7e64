#pragma once
// The arrangement of the chests that wait in the hub's slots. The server knows only how many of each kind there are
// and which one is being opened. The slots are kept in the preferences, for each player separately, and arranged again
// when they no longer fit the chests that the player owns.

#include "model/store/ChestSlots.h"

#include <string>
#include <vector>

namespace Krel {

using Tzor::Client::Model::ChestSlotConfig;
using Tzor::Client::Model::Inventory;
using Tzor::Client::Model::InventoryToken;
using Tzor::Client::Model::PrefsChestInfo;
using Tzor::Client::Model::Product;
using Tzor::Client::Model::Products;
using Tzor::Client::Model::PVPChestsConfig;

class ChestSlots
{
public:
    static constexpr int MAX_CHEST_SLOTS = 4;

    explicit ChestSlots(const std::string& userId)
        : key(userId + "_CHEST_CONFIGS_PREFS_KEY"), timerKey(userId + "_SHOWN_CHEST_TIMER")
    {
    }

    // The slots with the inventory's chests. `chests` are the store's products for them; `now` is the server's time.
    PVPChestsConfig Get(const Inventory& inventory, const Products& chests, const std::string& timerToken,
                        double now) const;

    void NewChestReceived(const std::string& recipeName) const; // puts the chest into the first free slot, if any
    void SetChestSlotInfo(const ChestSlotConfig& config) const;

private:
    std::vector<PrefsChestInfo> Load() const; // empty if none were stored or they can't be read
    void Save(const std::vector<PrefsChestInfo>& slots) const;

    const std::string key;
    const std::string timerKey; // the end of the timer that the slots have shown last
};

} // namespace Krel
