#pragma once
// The row of chest slots on the battle page, and the requests to the server for them. InventoryManager knows which
// chest is in which slot.

#include "ui/common/hub/HubWidgets.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/store/chests/ChestSlotController.h"

namespace Krel::UI {

class ChestGroupController : public Engine::Component, public IChestGroup
{
public:
    static constexpr int SLOT_COUNT = 4;

    void Init(std::shared_ptr<MenuConfig> menu) override;
    void Refresh();

    // Shows the chests that the last battle has brought. They stay hidden until this is called.
    void PlayChestReceivedAnimation() override;

private:
    using Completion = std::function<void(bool succeeded)>;

    void OnCreate() override;

    void CreateSlots();
    void Bind(const ChestSlotConfig& slot, size_t index);
    void OnOpenChest(const ChestSlotPtr& slot, Completion onComplete);
    void StartChestTimer(const ChestSlotPtr& slot, Completion onComplete);
    void OpenChest(const ChestSlotPtr& slot, Completion onComplete);
    void FetchInventory(Completion onComplete);
    void FetchShortenedTime(); // after an ad, since its answer needn't bring the inventory

    std::shared_ptr<MenuConfig> config;
    std::vector<Engine::Handle<ChestSlotController>> chestSlots;
    std::vector<std::pair<size_t, ChestSlotConfig>> newChests; // not shown yet; with the index of their slot
    ServerRequest timerStart{this};
    ServerRequest inventoryFetch{this};
};

} // namespace Krel::UI
