/*
 * Fills the row of chest slots from InventoryManager and carries out what the player chooses
 * there. Refresh binds a config to each slot and holds new chests back in newChests until
 * PlayChestReceivedAnimation shows them. A choice made in a slot or in its popup arrives at
 * OnOpenChest, which picks the request by the slot's state. When a request succeeds, the slot is
 * updated, then the inventory is fetched, which leads back to Refresh. The completion passed along
 * tells the caller how it ended.
 */
#include "ui/store/chests/ChestGroupController.h"

#include "data/gamedata/Gamedata.h"
#include "data/player/InventoryManager.h"
#include "data/player/SettingsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "modes/MenuMode.h"
#include "net/client/ClientManager.h"
#include "store/ProductsManager.h"
#include "tutorial/FtueManager.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/rewards/RewardClaim.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;

static const Engine::ComponentClasses<ChestGroupController> chestGroupClasses;

// Starts the tutorial's lesson about push messages. Only a device that has registered for them can get any.
static void OfferChestNotifications()
{
    const bool isReachable = !Tzor::Client::ClientManager::Instance().Push().DeviceToken().empty();
    if (isReachable && !std::ranges::count(SettingsManager::Instance().GetCompletedFteIds(), "fte_hub_05"))
        Tzor::FTE::FtueManager::CheckAndStartSequence(
            Tzor::Client::Gamedata::ConstantWrapper().GetPushNotificationsFTEID(), false);
}

void ChestGroupController::OnCreate()
{
    // ChestInfoPopupController sends this message once an ad has shortened a timer.
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::REFRESH_CHEST_SLOTS, this,
                                                      &ChestGroupController::FetchShortenedTime);
}

void ChestGroupController::Init(std::shared_ptr<MenuConfig> menu)
{
    // Has to be set before Refresh, which reads LoggingIn from it.
    config = std::move(menu);
    Refresh();

    // The login goes on without the store if that can't be fetched. Which chests there are is known only once it comes.
    // The store's page fetches it, but not while that is locked, as during the tutorial's lesson about chests.
    if (auto* catalogue = ProductsManager::Existing(); catalogue && catalogue->GetBattleChests().empty()) {
        // Outside a login, Refresh leaves new chests hidden, so they are shown by a separate call.
        // During a login Refresh has already shown them, and that call finds an empty list.
        catalogue->RegisterOnGetStoreComplete({this, [this] {
                                                   Refresh();
                                                   PlayChestReceivedAnimation();
                                               }});
        if (IsScreenLocked(HubScreens::REWARDS))
            catalogue->GetStore({});
    }
}

void ChestGroupController::CreateSlots()
{
    // Children that the object already has are removed, so that just the loaded slots remain.
    Tzor::Trevane::UI::UIUtility::ClearChildren(&Object());
    for (int i = 0; i < SLOT_COUNT; ++i) {
        auto* slot = UIPrefabsManager::Load<ChestSlotController>("Krel/2.0_MainHub/ChestSlot", &Object());
        // The row then stays shorter, and Refresh binds only the slots that exist. If none was
        // loaded, the next Refresh tries again.
        if (!slot)
            return;
        slot->Object().name = fmt::format("ChestSlot{}", i);
        chestSlots.emplace_back(slot);
    }
}

void ChestGroupController::Refresh()
{
    // The list is built anew from the inventory below; old entries would otherwise be shown twice.
    newChests.clear();
    if (chestSlots.empty())
        CreateSlots();
    const auto chests = InventoryManager::Instance().GetPVPChestsConfig();
    if (!chests)
        return;

    int filled = 0;
    for (size_t i = 0; i < std::min(chestSlots.size(), chests->chestConfigs.size()); ++i) {
        // A copy, so that hiding a new chest below doesn't change the inventory's own record.
        ChestSlotConfig slot = chests->chestConfigs[i];
        // Counted before a new chest is hidden: three old chests and a new one make 4, a full row.
        filled += slot.state != SlotState::EMPTY;
        if (slot.newChest) {
            // Stored before the state is overwritten, so the list keeps the chest's real state
            // while the slot is drawn empty.
            newChests.emplace_back(i, slot);
            slot.state = SlotState::EMPTY;
        }
        Bind(slot, i);
    }
    // The game's last run may have ended right after a battle, before the battle's chests were shown. A login during a
    // lesson presents no rewards, so nothing else would show these chests.
    if (!config || config->LoggingIn)
        PlayChestReceivedAnimation();
    if (filled == SLOT_COUNT)
        OfferChestNotifications();
}

void ChestGroupController::PlayChestReceivedAnimation()
{
    // The list is emptied before the loop, so another call finds nothing and shows no chest a
    // second time.
    for (auto& [index, slot] : std::exchange(newChests, {})) {
        slot.newChest = false;
        Bind(slot, index);
        // Passes on the cleared newChest flag, so that the next Refresh doesn't hide the chest
        // again.
        InventoryManager::Instance().SetChestSlotInfo(slot);
    }
}

void ChestGroupController::Bind(const ChestSlotConfig& slot, size_t index)
{
    // The callback holds a handle to the row instead of a bare pointer, because the slot hands it
    // on to a popup, which may outlast the row.
    if (ChestSlotController* view = chestSlots[index].Get())
        view->Init(slot, [self = Engine::Handle(this)](const ChestSlotPtr& chosen, Completion onComplete) {
            // A click on a ready chest comes with an empty completion. One that does nothing takes
            // its place, because the methods below call it without a test.
            if (self)
                self.Get()->OnOpenChest(
                    chosen, onComplete ? std::move(onComplete) : [](bool) {});
        });
}

void ChestGroupController::OnOpenChest(const ChestSlotPtr& slot, Completion onComplete)
{
    // A slot without a product counts as empty whatever its state says, so the code after this may
    // use slot->product.
    const SlotState state = slot->product ? slot->state : SlotState::EMPTY;
    if (state == SlotState::IDLE)
        return StartChestTimer(slot, std::move(onComplete));
    if (state == SlotState::READY)
        return OpenChest(slot, std::move(onComplete));
    // Nothing can be done with such a slot. Reporting true lets the popup close instead of leaving
    // it open with disabled buttons.
    if (state != SlotState::OPENING && state != SlotState::LOCKED)
        return onComplete(true);

    const int price = GetScalingEmeraldCost(*slot);
    if (CanPayHardCurrency(price))
        return OpenChest(slot, std::move(onComplete));
    // Here true only lets the chest's popup close; no chest has been opened.
    UpsellPopupController::Open(UpsellState::BUY_HARD_CURRENCY, false, price, [onComplete] { onComplete(true); });
}

void ChestGroupController::StartChestTimer(const ChestSlotPtr& slot, Completion onComplete)
{
    // The slot is marked as opening before the fetch. If that fails, Refresh still finds the new
    // state in InventoryManager.
    const auto started = [this, slot, onComplete] {
        slot->state = SlotState::OPENING;
        InventoryManager::Instance().SetChestSlotInfo(*slot);
        FetchInventory(onComplete);
    };
    ProductsManager::Existing()->StartPVPChestTimer(
        slot->product->recipeName, slot->product->id,
        timerStart.Expect(started, [onComplete](const auto&) { onComplete(false); }));
}

void ChestGroupController::OpenChest(const ChestSlotPtr& slot, Completion onComplete)
{
    // The slot is emptied before the inventory is fetched, so that a failed fetch doesn't bring
    // the opened chest back into the row.
    const auto emptySlot = [this, slot, onComplete] {
        slot->state = SlotState::EMPTY;
        slot->product = nullptr;
        InventoryManager::Instance().SetChestSlotInfo(*slot);
        GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::HUB_CHEST_DROPS_RECEIVED);
        FetchInventory(onComplete);
    };
    // Keeps its own pointer to the product, since emptySlot clears the one in the slot.
    const auto chest = slot->product;
    const auto tellTutorial = [] {
        GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::HUB_CHEST_REVEAL_COMPLETE);
    };
    // Only onGranted changes the slot. After a failure the chest stays where it is, and the caller
    // gets false.
    const RewardClaim claim{.owner = this,
                            .chestId = chest->id,
                            .onFailed = [onComplete](const auto&) { onComplete(false); },
                            .onGranted = emptySlot,
                            .onShown = tellTutorial};

    // A countdown below 1 means that no timer runs. A locked chest with countdown 0 is thus bought
    // through CallBuyProduct with isReady false, and one whose timer still runs through
    // BuyPVPChestWithTimer.
    const bool isReady = slot->state == SlotState::READY;
    if (isReady || slot->countdown < 1)
        ProductsManager::Existing()->CallBuyProduct(chest, isReady, {}, claim.Begin());
    else
        ProductsManager::Existing()->BuyPVPChestWithTimer(chest, claim.Begin());
}

void ChestGroupController::FetchShortenedTime()
{
    FetchInventory([](bool) {});
}

// If the request fails, the slots are filled from the inventory that is already known.
void ChestGroupController::FetchInventory(Completion onComplete)
{
    // Takes any arguments, so that it can serve as the handler for success and for failure alike.
    // Both report true, because the action before the fetch has already succeeded.
    const auto answered = [this, onComplete](const auto&...) {
        Refresh();
        onComplete(true);
    };
    InventoryManager::Instance().GetInventory(inventoryFetch.Expect(answered, answered));
}

} // namespace Krel::UI
