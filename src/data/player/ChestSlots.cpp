/*
 * Matches the stored slots with the chests in the inventory and with the timer's token. Get lists
 * the owned chests, loads the slots, lays them out anew if they contradict that list or the timer,
 * and builds from them what the hub shows. NewChestReceived and SetChestSlotInfo change single
 * slots between two such calls; each loads the slots, edits them and saves them again. Both leave
 * the work to the next Get if nothing is stored yet. The timer's end is stored beside the slots,
 * so that Get can recognise a token whose chest was already dealt with.
 */
#include "data/player/ChestSlots.h"

#include "data/player/PlayerRecords.h"
#include "foundation/storage/StoredRecord.h"

#include <algorithm>

namespace Krel {

using Tzor::Client::Model::GetItemQuantity;
using Tzor::Client::Model::SlotState;

namespace {

// Whether the timer's token is for this chest. It names either the chest's product or its recipe.
bool RefersTo(const std::optional<InventoryToken>& token, const Product& chest)
{
    // An empty reference must match nothing, or it would fit any chest whose recipe name is empty.
    return token && !token->referenceId.empty() &&
           (token->referenceId == chest.id || token->referenceId == chest.recipeName);
}

bool IsOccupied(const PrefsChestInfo& slot)
{
    return slot.state != SlotState::EMPTY && slot.state != SlotState::NONE;
}

bool BlocksOthers(const PrefsChestInfo& slot)
{
    return slot.state == SlotState::OPENING || slot.state == SlotState::READY;
}

// Whether the timer runs for a chest of this recipe, which several products may share.
bool RefersTo(const PVPChestsConfig& config, const std::string& recipeName)
{
    return std::ranges::any_of(config.activeChests, [&](const auto& chest) {
        return chest->recipeName == recipeName && RefersTo(config.chestToken, *chest);
    });
}

// False if a timer runs, but no slot shows it. That happens if the program ended after it had asked the server to start
// the timer, and before the answer came. With such slots the player couldn't open any chest.
bool IsTimerShown(const std::vector<PrefsChestInfo>& slots, const PVPChestsConfig& config)
{
    return std::ranges::any_of(slots, BlocksOthers) ||
           std::ranges::none_of(config.activeChests,
                                [&](const auto& chest) { return RefersTo(config.chestToken, *chest); });
}

// Checks the stored slots against the inventory: their number, the timer, the state of each slot,
// and finally whether they hold exactly the owned chests. A single mismatch makes Get lay out all
// slots again.
bool IsValid(const std::vector<PrefsChestInfo>& slots, const PVPChestsConfig& config, double now)
{
    if (slots.size() != ChestSlots::MAX_CHEST_SLOTS || !IsTimerShown(slots, config))
        return false;
    std::vector<std::string> placed, owned;
    for (const PrefsChestInfo& slot : slots) {
        const bool isTimed = RefersTo(config, slot.id);
        // A slot may be opening only if the token is for its recipe. A ready slot needs a token,
        // and if that is for its recipe, the time must be up: with an end of 1000 it fails at 900
        // and passes at 1000.
        if ((slot.state == SlotState::OPENING && !isTimed) ||
            (slot.state == SlotState::READY && (!config.chestToken || (isTimed && now < config.chestToken->expiresAt))))
            return false;
        if (IsOccupied(slot))
            placed.push_back(slot.id);
    }
    for (const auto& chest : config.activeChests)
        owned.push_back(chest->recipeName);
    // Sorting makes the order of the slots irrelevant, while duplicates still count: two chests of
    // one recipe don't match a single one.
    std::ranges::sort(placed);
    std::ranges::sort(owned);
    return placed == owned;
}

// Fills the slots in the order of the owned chests. Chests beyond the last slot get none, and
// slots beyond the last chest stay empty with an empty id.
std::vector<PrefsChestInfo> LayOut(const PVPChestsConfig& config, double now)
{
    std::vector<PrefsChestInfo> slots;
    bool isTimedPlaced = false;
    for (int i = 0; i < ChestSlots::MAX_CHEST_SLOTS; ++i) {
        PrefsChestInfo& slot = slots.emplace_back(PrefsChestInfo{.slot = i, .state = SlotState::EMPTY});
        if (i >= static_cast<int>(config.activeChests.size()))
            continue;
        const Product& chest = *config.activeChests[i];
        slot.id = chest.recipeName;
        // Several chests may fit the token, but only one timer runs, so the first of them gets it.
        if (!isTimedPlaced && RefersTo(config.chestToken, chest)) {
            isTimedPlaced = true;
            slot.state = now < config.chestToken->expiresAt ? SlotState::OPENING : SlotState::READY;
        } else {
            slot.state = config.timerInProgress ? SlotState::LOCKED : SlotState::IDLE;
        }
    }
    return slots;
}

} // namespace

PVPChestsConfig ChestSlots::Get(const Inventory& inventory, const Products& chests, const std::string& timerToken,
                                double now) const
{
    PVPChestsConfig config;
    if (const InventoryToken* token = GetToken(inventory, timerToken))
        config.chestToken = *token;
    for (const auto& chest : chests) {
        // One entry is added per chest owned, so a quantity of 2 puts the same product in twice. A
        // negative quantity would turn into a huge count in insert, hence the lower limit of 0.
        const int quantity = std::max(GetItemQuantity(inventory, chest->recipeName), 0);
        config.activeChests.insert(config.activeChests.end(), quantity, chest);
        if (quantity > 0 && RefersTo(config.chestToken, *chest) && now < config.chestToken->expiresAt)
            config.timerInProgress = true;
    }

    std::vector<PrefsChestInfo> slots = Load();
    // The server may keep the token after the timer's chest was opened. It mustn't make the next such chest ready.
    Engine::Preferences& preferences = Engine::Preferences::Instance();
    // Example: the slots showed a timer that ended at 1000, and its chest is gone from them. A
    // token that still says 1000 is dropped, while one with another end is kept. This must come
    // before IsValid, which would otherwise miss the timer in the slots and have them laid out
    // with a ready chest.
    if (config.chestToken && now >= config.chestToken->expiresAt && std::ranges::none_of(slots, BlocksOthers) &&
        preferences.GetInt(timerKey) == config.chestToken->expiresAt)
        config.chestToken.reset();
    if (!IsValid(slots, config, now)) {
        slots = LayOut(config, now);
        if (!chests.empty()) // until the store is loaded, no chests are known, and the stored slots must stay
            Save(slots);
    }
    // Remembers the end of the timer that the slots now show, for the comparison above in later
    // calls.
    if (config.chestToken && std::ranges::any_of(slots, BlocksOthers))
        preferences.SetInt(timerKey, config.chestToken->expiresAt);
    for (const PrefsChestInfo& slot : slots) {
        ChestSlotConfig& shown = config.chestConfigs.emplace_back();
        shown.state = slot.state;
        shown.slot = slot.slot;
        shown.newChest = slot.newChest;
        for (const auto& chest : config.activeChests)
            if (!slot.id.empty() && chest->recipeName == slot.id)
                shown.product = chest;
        // The countdown is the moment at which the timer ends, not the time left.
        if (slot.state == SlotState::OPENING && config.chestToken)
            shown.countdown = config.chestToken->expiresAt;
    }
    return config;
}

void ChestSlots::NewChestReceived(const std::string& recipeName) const
{
    std::vector<PrefsChestInfo> slots = Load();
    if (slots.empty())
        return; // the chest gets its slot in the next Get
    // A slot is free if its id is empty, whatever its state. If none is free, the slots are stored
    // unchanged.
    const auto free = std::ranges::find(slots, "", &PrefsChestInfo::id);
    if (free != slots.end()) {
        free->id = recipeName;
        free->newChest = true;
        free->state = std::ranges::any_of(slots, BlocksOthers) ? SlotState::LOCKED : SlotState::IDLE;
    }
    Save(slots);
}

void ChestSlots::SetChestSlotInfo(const ChestSlotConfig& config) const
{
    std::vector<PrefsChestInfo> slots = Load();
    if (slots.empty())
        return;
    if (config.slot >= 0 && config.slot < static_cast<int>(slots.size())) {
        PrefsChestInfo& slot = slots[config.slot];
        // Without a product the id becomes empty, which frees the slot for NewChestReceived.
        slot.id = config.product ? config.product->recipeName : "";
        slot.state = config.state;
        slot.newChest = config.newChest;
    }
    // Worked out after the change, so starting a timer locks the idle chests, and emptying the
    // slot that blocked them makes them idle again.
    const bool isBlocked = std::ranges::any_of(slots, BlocksOthers);
    for (PrefsChestInfo& slot : slots)
        if (slot.state == SlotState::IDLE || slot.state == SlotState::LOCKED)
            slot.state = isBlocked ? SlotState::LOCKED : SlotState::IDLE;
    Save(slots);
}

std::vector<PrefsChestInfo> ChestSlots::Load() const
{
    return Tzor::Trevane::ReadStored<std::vector<PrefsChestInfo>>(key);
}

void ChestSlots::Save(const std::vector<PrefsChestInfo>& slots) const
{
    Tzor::Trevane::WriteStored(key, slots);
}

} // namespace Krel
