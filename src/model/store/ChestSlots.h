#pragma once
// The four slots in which chests from battles wait. The server knows only how many chests there are and the running
// timer; the slots are kept on the device.

#include "model/player/Inventory.h"
#include "model/store/Product.h"
#include "json/Fields.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

enum class SlotState
{
    NONE = -1,
    EMPTY = 0,
    IDLE = 1, // may start opening
    OPENING = 2,
    LOCKED = 3, // waits while another one opens or is ready
    READY = 4,
};
JSON_ENUM(SlotState, NONE, EMPTY, IDLE, OPENING, LOCKED, READY)

// A slot as it is stored.
struct PrefsChestInfo
{
    std::string id; // Product::recipeName of the chest; empty for an empty slot
    int slot = 0;
    bool newChest = false; // its arrival wasn't shown yet
    SlotState state{};

    template <class F> static void Fields(F& f)
    {
        f("Id", &PrefsChestInfo::id);
        f("Slot", &PrefsChestInfo::slot);
        f("NewChest", &PrefsChestInfo::newChest);
        f("State", &PrefsChestInfo::state);
    }
};

// A slot as screens see it.
struct ChestSlotConfig
{
    SlotState state{};
    int countdown = 0;                // UTC seconds at which an OPENING chest is ready
    std::shared_ptr<Product> product; // null: empty
    int slot = 0;
    bool newChest = false;
};

struct PVPChestsConfig
{
    Products activeChests; // a chest that is owned twice is here twice
    std::optional<InventoryToken> chestToken;
    bool timerInProgress = false;
    std::vector<ChestSlotConfig> chestConfigs;
};

} // namespace Tzor::Client::Model
