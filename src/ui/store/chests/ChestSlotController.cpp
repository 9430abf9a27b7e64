/*
 * Draws one chest slot and works out what it costs to open its chest early. Init stores the new
 * config and marks the view as outdated; OnLateUpdate then calls SetState, which plays the clips
 * and starts the countdown. When the time is up, OnUnlocked sets the state to READY and has the
 * view redrawn in the same way. A click on a ready chest runs the action from Init, and on other
 * chests it opens the popup. The price functions also serve that popup and the row of slots.
 */
#include "ui/store/chests/ChestSlotController.h"

#include "audio/AudioManager.h"
#include "data/player/InventoryManager.h"
#include "data/player/PlayerRecords.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "tutorial/FtueComponent.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/chests/ChestInfoPopupController.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/products/StoreProduct.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ChestSlotController> chestSlotClasses;

int GetUnlockSeconds(const Tzor::Client::Model::Product& chest)
{
    // tokenRefresh counts hours: 0.5 gives 1800 seconds.
    return static_cast<int>(chest.tokenRefresh * 3600);
}

// The price falls in proportion to the time left and is rounded up. With 3 hours to unlock (10800
// seconds), a price of 60 and 5400 seconds left, it is 5400 * 60 / 10800 = 30. With one second
// left it is still 1.
int GetScalingEmeraldCost(const ChestSlotConfig& slot, double now)
{
    if (!slot.product)
        return 0;
    const int fullPrice = std::max(0, static_cast<int>(slot.product->price));
    // The countdown is a moment in server time; below 1 it means that no timer has been started.
    if (slot.countdown < 1)
        return fullPrice;
    // At least 1, so that a chest without an unlock time doesn't cause a division by zero.
    const auto total = static_cast<float>(std::max(1, GetUnlockSeconds(*slot.product)));
    // The subtraction is done in double and only the difference becomes a float, which couldn't
    // hold large times to the second.
    const float price = std::ceil(static_cast<float>(slot.countdown - now) * slot.product->price / total);
    // Once the timer has run out the difference is negative, and the price stays at 0. A countdown
    // longer than the unlock time costs no more than the full price.
    return static_cast<int>(std::clamp(price, 0.f, static_cast<float>(fullPrice)));
}

int GetScalingEmeraldCost(const ChestSlotConfig& slot)
{
    return GetScalingEmeraldCost(slot, LocalPlayer::ServerTime());
}

bool CanPayHardCurrency(int price)
{
    return GetTotalPremiumCurrency(LocalPlayer::Stat()) >= price;
}

// The countdown routines call this each second, so the colour also follows a change in what the
// player owns.
void ShowHardCurrencyPrice(Engine::Label& label, int price)
{
    using ::UI::UIColorsHelper;
    label.SetText(PriceWithSymbol(ConsumableType::HARD_CURRENCY, price));
    label.SetColor(CanPayHardCurrency(price) ? UIColorsHelper::GetDefaultPriceColor()
                                             : UIColorsHelper::GetLowCurrencyPriceColor());
}

// Whether the tutorial may point at the slot. It can block all else until a chest is opened. So it mustn't wait for one
// that isn't there, that takes hours, or that can only be paid for while the timer of another runs.
static bool CanSoonBeOpened(const ChestSlotConfig& slot)
{
    constexpr int A_MOMENT = 60; // seconds
    // A locked chest fails the test. An opening one passes with 59 seconds left, but not with 60.
    return slot.state == SlotState::IDLE || slot.state == SlotState::READY ||
           (slot.state == SlotState::OPENING && slot.countdown - LocalPlayer::ServerTime() < A_MOMENT);
}

// Writes into the existing config instead of replacing the pointer, so a popup opened from this
// slot sees the new values.
void ChestSlotController::Init(const ChestSlotConfig& slot, ChestAction action)
{
    *config = slot;
    onOpenChest = std::move(action);
    // The view is drawn later, so several calls before the next late update lead to one SetState.
    // A slot that is bound as empty and at once again with its new chest is drawn just with the
    // chest.
    shouldSetState = true;
    if (config->product)
        chestIcon.Get()->SetSprite(GetChestPicture(config->product->id));
}

void ChestSlotController::OnLateUpdate()
{
    // The flag is cleared before the call, because SetState can set it again through OnUnlocked.
    // Clearing it afterwards would lose that request.
    if (std::exchange(shouldSetState, false))
        SetState(config->state);
}

void ChestSlotController::SetState(SlotState state)
{
    // Ends the routine and the timer of the previous state, which would otherwise go on updating
    // the slot.
    StopRoutines();
    timeWidget.Get()->StopRoutines();
    Engine::ClipPlayer& clips = *stateAnimation.Get();
    clips.Replay("ChestSlotEmptySlot"); // all other clips begin from its pose
    config->state = state;

    if (state == SlotState::IDLE || state == SlotState::LOCKED) {
        ShowLocked();
    } else if (state == SlotState::OPENING) {
        clips.Play("ChestSlotCooking");
        // Without an end time there is nothing to count, so the clip plays alone.
        if (config->product && config->countdown > 0)
            StartRoutine(ShowUnlocking());
    } else if (state == SlotState::READY) {
        clips.Play("ChestSlotOpen");
    } else if (state != SlotState::EMPTY) {
        Engine::LogError("Unhandled chest state: {}", static_cast<int>(state));
    }
    // Set after ShowLocked, which needs the state from before to tell whether a chest has just
    // arrived.
    previousState = state;
    Object().GetOrAdd<Tzor::FTE::FtueComponent>().SetId(
        CanSoonBeOpened(*config) ? fmt::format("CHEST_SLOT_{}", config->slot) : "");
}

void ChestSlotController::ShowLocked()
{
    // The sound and the intro belong to a chest that drops into an empty slot. Other redraws go
    // straight to the clip that the intro leads to.
    if (previousState == SlotState::EMPTY) {
        AudioManager::PlayIdFromAudioBank("ui_toaster_drop");
        stateAnimation.Get()->Play("ChestSlotLockedIntro");
        stateAnimation.Get()->Queue("ChestSlotLocked");
    } else {
        stateAnimation.Get()->Play("ChestSlotLocked");
    }
    if (const auto& chest = config->product) {
        arenaText.Get()->SetText(GetChestLeagueText(chest->recipeName));
        timeText.Get()->SetText(Tzor::Trevane::TimeSpanExtension::GetFormattedTime(GetUnlockSeconds(*chest), 2));
    }
}

Engine::Routine ChestSlotController::ShowUnlocking()
{
    // If the time has already passed, OnUnlocked may run within this call. The state is then
    // READY, and the loop isn't entered.
    timeWidget.Get()->Init(config->countdown, [this] { OnUnlocked(); });
    while (config->state == SlotState::OPENING && config->product) {
        const double total = std::max(1, GetUnlockSeconds(*config->product));
        // The share of the time that has passed: with 10800 seconds in total and 2700 left it is 1
        // - 0.25 = 0.75.
        progressBar.Get()->Set(static_cast<float>(1 - (config->countdown - LocalPlayer::ServerTime()) / total));
        ShowHardCurrencyPrice(*priceText.Get(), GetScalingEmeraldCost(*config));
        co_await Engine::Seconds(1);
    }
}

// If the time has already passed, the timer calls this while SetState is still running. So OnLateUpdate changes the
// view later.
void ChestSlotController::OnUnlocked()
{
    // The slot may have been emptied or given another state since the timer was started.
    if (!config->product || config->state != SlotState::OPENING)
        return;
    config->state = SlotState::READY;
    shouldSetState = true;
    // Without this, the next Refresh would bind the slot with its old state.
    InventoryManager::Instance().SetChestSlotInfo(*config);
}

void ChestSlotController::OnClickChest()
{
    using Callouts = GlobalCalloutsController;
    const SlotState state = State();
    if (state == SlotState::EMPTY)
        Callouts::ShowCallout(Tzor::Trevane::Localize("ID_2_2_EMPTY_SLOT_CALLOUT"),
                              {.uiPosition = Callouts::GetPresetPosition(Callouts::PresetPosition::BOTTOM)});
    else if (state == SlotState::IDLE || state == SlotState::OPENING || state == SlotState::LOCKED)
        OpenPopup();
    else if (state == SlotState::READY && onOpenChest)
        onOpenChest(config, {});
    // Sent after a click in any state, even on an empty slot.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::HUB_CHEST_SLOT_CLICKED);
}

void ChestSlotController::OpenPopup()
{
    // The popup gets the shared config and the same action, so its choices reach the code that
    // handles a click on a ready chest.
    if (auto* popup =
            WindowsManager::Open<ChestInfoPopupController>(ChestInfoPopupController::TEMPLATE, UILayer::POPUP))
        popup->Init(config, onOpenChest);
}

} // namespace Krel::UI
