/*
 * Lets the player pick a deck and confirm a battle, and shows the free chest slots and the rewards
 * left. Each form of Init goes through InternalInit and then hides what it doesn't need. A click
 * and the end of the timer both lead to Finish, which calls back and closes the popup.
 */
#include "ui/battle/matchmaking/BattleConfirmPopupController.h"

#include "data/player/CardManager.h"
#include "data/player/ChestSlots.h"
#include "data/player/InventoryManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/UserService.h"
#include "ui/battle/matchmaking/DeckPicker.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/TimerWidgetController.h"

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Client::UserService;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<BattleConfirmPopupController> battleConfirmClasses;

static std::string AmountLeftText(int amount)
{
    // Never shows a negative number: -1 becomes 0.
    return Localize("ID_AMOUNT_LEFT", {std::to_string(std::max(amount, 0))});
}

void BattleConfirmPopupController::Init(Callback onConfirm)
{
    InternalInit(std::move(onConfirm));
    SafeSetActive(timerController, false);
}

void BattleConfirmPopupController::OnlyDeckSelectInit(Callback onConfirm)
{
    Init(std::move(onConfirm));
    SafeSetActive(rewards, false);
}

void BattleConfirmPopupController::Init(double expiry, Callback onConfirm)
{
    InternalInit(std::move(onConfirm));
    // With a timer there is no close button.
    SafeSetActive(closeButton, false);
    SafeSetActive(rewards, false);
    // Running out of time counts as a confirmation: the callback runs just as after a click, but a
    // deck chosen in the picker isn't applied.
    const auto expire = [this] {
        if (confirmButton)
            confirmButton.Get()->SetState(Tzor::Trevane::UI::ButtonState::DISABLED);
        Finish();
    };
    if (auto* timer = timerController.Get())
        timer->Init(expiry, expire, Tzor::Trevane::Localize("ID_REVENGE_TIME_REMAINING"));
}

void BattleConfirmPopupController::InternalInit(Callback onConfirm)
{
    onClickConfirm = std::move(onConfirm);
    if (deckPicker)
        deckPicker.Get()->Init();

    const auto chests = InventoryManager::Instance().GetPVPChestsConfig();
    // Without a chest configuration no slot counts as taken.
    const int taken = chests ? static_cast<int>(chests->activeChests.size()) : 0;
    RichTextExtension::Text(chestSlotsLeftText, AmountLeftText(ChestSlots::MAX_CHEST_SLOTS - taken));
    ShowRewardsLeft();
    // Keeps the number current if the rewards change while the popup is open.
    ClientManager::Instance().Get<UserService>().onDailyRewards.Add(
        {this, &BattleConfirmPopupController::ShowRewardsLeft});
}

void BattleConfirmPopupController::ShowRewardsLeft()
{
    const int left = ClientManager::Instance().Get<UserService>().DailyRewards();
    RichTextExtension::Text(rewardsLeftText, AmountLeftText(left));
}

void BattleConfirmPopupController::OnClickConfirm()
{
    if (IsClosing())
        return;
    CardManager& cards = CardManager::Instance();
    // The deck has to change before Finish, whose callback may already rely on it.
    if (deckPicker)
        cards.ChangeSelectedDeck(deckPicker.Get()->SelectedDeck());
    Finish();
    // The popup may be gone by now, so this line uses only the local reference.
    cards.CallUpdateSelectedDeck(true);
}

void BattleConfirmPopupController::Finish()
{
    if (IsClosing())
        return;
    const Engine::Handle self(this);
    // Emptied before the call, so the callback runs once at most, even if it leads back here.
    if (const Callback confirmed = std::exchange(onClickConfirm, nullptr))
        confirmed();
    // The callback may have destroyed the popup.
    if (self)
        Close();
}

} // namespace Krel::UI
