/*
 * Runs the popup for the chest of one slot: what it holds, how long it takes, and the buttons that
 * fit its state. Init keeps the slot's shared config, and Refresh and ShowState draw everything
 * from it. The main button hands the chest to the action given to Init, through RunAction. The
 * watch button requests an ad, and for an idle chest it has the timer started first. Answers can
 * arrive after the popup is gone, so their handlers hold an Engine::Handle and test it before they
 * touch the popup.
 */
#include "ui/store/chests/ChestInfoPopupController.h"

#include "data/store/Products.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "store/ProductsManager.h"
#include "store/ads/AdSettings.h"
#include "tutorial/FtueManager.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/HeldLoadingView.h"

namespace Krel::UI {

namespace FyberUtils = ::UI::FyberUtils;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;
using Tzor::Trevane::TutorialTriggers;
using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<ChestInfoPopupController> chestInfoClasses;

static std::string HoursSavedByAd()
{
    return Localize("ID_CHEST_AD_HOURS", {std::to_string(FyberUtils::GetFyberPVPChestTimerDecreaseTime())});
}

void ChestInfoPopupController::Init(ChestSlotPtr slot, ChestAction action)
{
    // Shared with the slot's view and not copied, so a state that changes there is seen here too.
    chestConfig = std::move(slot);
    onOpenChest = std::move(action);
    Refresh();
}

void ChestInfoPopupController::Refresh()
{
    // The product can be cleared while the popup is open, as happens when the chest has been
    // opened. Then there is nothing left to show.
    if (!chestConfig || !chestConfig->product)
        return Close();
    const Tzor::Client::Model::Product& chest = *chestConfig->product;
    chestName.Get()->SetText(Localize(chest.name));
    chestRank.Get()->SetText(GetChestLeagueText(chest.recipeName));
    chestIcon.Get()->SetSprite(GetChestPicture(chest.id, true));
    unlockTime.Get()->SetText(Tzor::Trevane::TimeSpanExtension::GetFormattedTime(GetUnlockSeconds(chest), 2));
    if (const auto data = GetChestDataForProduct(chest))
        contents.Get()->Show(*data);
    ShowState();
}

void ChestInfoPopupController::ShowState()
{
    const SlotState state = chestConfig->state;
    // Relies on the order of the enum: the states handled below have to lie between IDLE and
    // READY.
    if (state < SlotState::IDLE || state > SlotState::READY) {
        Engine::LogError("Unhandled chest state: {}", static_cast<int>(state));
        return Close();
    }
    SafeSetActive(unlockTimeGroup, state == SlotState::IDLE);
    SafeSetActive(unlockingGroup, state == SlotState::OPENING);
    SafeSetActive(unlockingMessageGroup, state == SlotState::LOCKED);
    SafeSetActive(readyGroup, state == SlotState::READY);

    buyButton.Get()->SetState(state == SlotState::READY ? ButtonState::SELECTED : ButtonState::ACTIVE, false);
    buyText.Get()->SetText(Localize(state == SlotState::IDLE ? "ID_2_2_START_UNLOCK" : "ID_2_2_BUTTON_OPENNOW"));
    // Starting an idle chest's timer and opening a ready chest cost nothing; opening a chest
    // before its time does.
    const bool costsDewdrops = state == SlotState::OPENING || state == SlotState::LOCKED;
    SafeSetActive(priceText, costsDewdrops);
    buyButton.Get()->Object().SetSiblingIndex(costsDewdrops ? 0 : 1);
    // Refresh can run again on an open popup, and the earlier FollowPrice would go on beside the
    // new one.
    StopRoutines();
    StartRoutine(FollowPrice());
    ShowWatchButton();
    // Has to come after ShowWatchButton, because it depends on whether that has just shown the
    // watch button.
    SafeSetActive(waitButton, costsDewdrops && !watchButton.Get()->Object().IsActive());

    // The countdown is the moment at which the timer ends, not a number of seconds. The popup
    // closes then, and the slot shows that the chest is ready.
    if (state == SlotState::OPENING && chestConfig->countdown > 0)
        timeLeft.Get()->Init(chestConfig->countdown, [this] { Close(); });
}

Engine::Routine ChestInfoPopupController::FollowPrice()
{
    // The price is set once in any state, and then each second while the chest is opening, since
    // it falls with the time left.
    do {
        ShowHardCurrencyPrice(*priceText.Get(), GetScalingEmeraldCost(*chestConfig));
        co_await Engine::Seconds(1);
    } while (chestConfig->state == SlotState::OPENING);
}

void ChestInfoPopupController::ShowWatchButton()
{
    // A locked chest has no running timer to shorten. An idle one qualifies because OnClickWatch
    // starts its timer first.
    const bool canHurry = chestConfig->state == SlotState::IDLE || chestConfig->state == SlotState::OPENING;
    const bool isOffered = canHurry && FyberUtils::IsFyberEnabled() && !Tzor::FTE::FtueManager::InTutorial();
    SafeSetActive(watchButton, isOffered);
    if (!isOffered)
        return;

    const auto* pause = FyberUtils::GetFyberPVPChestTimerToken();
    const bool isPaused = FyberUtils::IsOnCooldown(pause);
    watchButton.Get()->SetState(isPaused ? ButtonState::DISABLED : ButtonState::ACTIVE);
    ::UI::TimerWidgetController& timer = *watchVideoTimer.Get();
    // A disabled buy button means that a request is under way. A refresh would enable the buttons
    // again and allow a second one.
    const auto offerAgain = [this] {
        if (buyButton.Get()->interactable)
            Refresh();
    };
    // The doubled braces come out of fmt::format as "{0}", which leaves a place for the timer to
    // put the remaining time after the icon.
    if (isPaused)
        timer.Init(pause->expiresAt, offerAgain, fmt::format("{} {{0}}", Constants::INLINE_ICON_TIMER));
    else
        timer.timeLabel.Get()->SetText(fmt::format("{} {}", Constants::INLINE_ICON_TIMER, HoursSavedByAd()));
}

void ChestInfoPopupController::DisableButtons()
{
    buyButton.Get()->SetState(ButtonState::DISABLED);
    watchButton.Get()->SetState(ButtonState::DISABLED);
}

void ChestInfoPopupController::RunAction(Callback followUp)
{
    if (!onOpenChest)
        return;
    // Read before the action runs, because the action works on the same shared config and sets its
    // state to OPENING once the timer has started.
    const bool startsTimer = chestConfig->state == SlotState::IDLE;
    DisableButtons();
    // The followUp callbacks use the popup's bare this pointer, so they may run only while the
    // handle still finds it.
    onOpenChest(chestConfig, [self = Engine::Handle(this), followUp](bool succeeded) {
        if (self && succeeded)
            followUp();
    });
    // Sent without waiting for the answer to the request.
    if (startsTimer)
        GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::HUB_CHEST_START_UNLOCK);
}

void ChestInfoPopupController::OnButtonClick()
{
    RunAction([this] { Close(); });
}

void ChestInfoPopupController::OnClickWatch()
{
    // Tested again at the click, since the pause may have begun after the button was drawn.
    if (!chestConfig || !FyberUtils::IsFyberEnabled() ||
        FyberUtils::IsOnCooldown(FyberUtils::GetFyberPVPChestTimerToken()))
        return;
    // An ad shortens a running timer, so an idle chest needs its timer first. RequestAd follows
    // only if that start succeeds.
    if (chestConfig->state == SlotState::IDLE)
        RunAction([this] { RequestAd(); });
    else if (chestConfig->state == SlotState::OPENING)
        RequestAd();
}

// The chest's timer may end during the ad and close the popup; the slots are refreshed all the same.
void ChestInfoPopupController::RequestAd()
{
    DisableButtons();
    ProductsManager::Existing()->RequestPVPChestAd(
        [self = Engine::Handle(this), waiting = HeldLoadingView(LoadingViewType::UI)](const auto& error, const auto&) {
            // Comes before the test for an error, so that the loading view goes away in both
            // cases.
            waiting.Release();
            if (error) {
                Engine::LogWarning("the ad for a chest earned nothing: {}", error->message);
                return FyberUtils::ShowFyberTransactionError();
            }
            // ChestGroupController answers by fetching the inventory, from which the slots are
            // drawn again. This doesn't need the popup, so it comes before the test of the handle.
            GameEventsManager::Instance().BroadcastMessage(Tzor::Trevane::GameEventsConstants::REFRESH_CHEST_SLOTS);
            ChestInfoPopupController* popup = self.Get();
            if (!popup)
                return;
            GlobalCalloutsController::ShowCallout(HoursSavedByAd(), {.worldPosition = popup->Object().WorldPosition()});
            popup->Close();
        });
}

} // namespace Krel::UI
