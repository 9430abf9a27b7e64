/*
 * Runs the checkout for cards that are bought singly or all at once. Init and Refresh hand the
 * product to the base class and keep the second callback; SetView shows the stock and the price
 * for all. A tap goes through Buy, which locks the window before it runs the callback. The buttons
 * are freed by a SetView that has copies left, and the Play methods animate what was bought.
 */
#include "ui/store/checkout/StoreCardCheckoutPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Text.h"
#include "net/neighbours/ICards.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/controls/SkipAnimation.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/cells/StoreCharacterCard.h"
#include "ui/store/checkout/StoreCardCheckoutAnimationController.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<StoreCardCheckoutPopupController> cardCheckoutClasses;

void StoreCardCheckoutPopupController::Init(const StoreProductPtr& product, Callback onBuyOne, Callback onBuyAll)
{
    StoreCheckoutPopupController::Init(product, std::move(onBuyOne));
    buyMultipleCallback = std::move(onBuyAll);
    cardId = product->id;
    // The view is looked up by viewId, while cardId holds the product's id, by which the card and
    // the player's own copy are found.
    if (storeCard)
        storeCard.Get()->ConfigView({StoreProductView::GetStoreProductViewForKey(product->viewId)});
    // Refresh leaves this out: from here on the pile shifts itself with the purchases, and
    // SetGroupPosition would add to that shift.
    if (auto* pile = cardAnimationGroup.Get())
        pile->SetGroupPosition(pile->CurrentCount());
}

void StoreCardCheckoutPopupController::Refresh(const StoreProductPtr& product, Callback onBuyOne, Callback onBuyAll)
{
    StoreCheckoutPopupController::Init(product, std::move(onBuyOne));
    buyMultipleCallback = std::move(onBuyAll);
    cardId = product->id;
    if (storeCard)
        storeCard.Get()->RefreshBar();
}

void StoreCardCheckoutPopupController::SetView(const StoreProductPtr& product, const DecoratorConfig& config)
{
    StoreCheckoutPopupController::SetView(product, config);
    // A product without a shop item gets a default one here.
    const PrismShopItem item = product->shopItem.value_or(PrismShopItem());
    const std::string left = std::to_string(item.maxQuantity);
    // Comes before the sold-out check, so that with no copies the pile still shows its grey card.
    if (cardAnimationGroup)
        cardAnimationGroup.Get()->Setup(item.maxQuantity);
    if (item.maxQuantity < 1)
        return SetSoldOutState();

    LockButtons(false);
    if (auto* buyAll = multiButton.Get()) {
        using Style = MaterialPresetAnimation::MaterialStyles;
        const auto gold = ConsumableType::SOFT_CURRENCY;
        buyAll->SetText(StoreUtilities::FormatPrice(gold, static_cast<float>(item.priceMulti)));
        // Too little currency changes the look of the price, but doesn't lock the button. A
        // balance equal to the price counts as enough.
        buyAll->SetTextMaterial(LocalPlayer::Stat().softCurrency < item.priceMulti ? Style::INVALID : Style::IDLE);
    }
    if (multiQuantityText)
        multiQuantityText.Get()->SetText(Localize("ID_4_2_CHECKOUT_BUY_X_CARDS", {left}));
    if (cardsLeftAmount)
        cardsLeftAmount.Get()->SetText(left);
}

// Reached from SetView if nothing is left, and at the end of PlayBuyAll. A second call sets the
// same values again.
void StoreCardCheckoutPopupController::SetSoldOutState()
{
    LockButtons(true);
    SafeSetActive(offers, false);
    SafeSetActive(soldOutObject, true);
    if (cardsLeftAmount)
        cardsLeftAmount.Get()->SetText("0");
}

void StoreCardCheckoutPopupController::LockButtons(bool locked)
{
    for (auto* each : {button.Get(), multiButton.Get()})
        if (each)
            each->interactable = !locked;
}

void StoreCardCheckoutPopupController::Skip()
{
    for (ISkippable* animation : Object().GetAllBelow<ISkippable>())
        if (animation->IsPlaying())
            animation->Skip();
}

// Takes the callback by value, since a purchase replaces the popup's callbacks.
void StoreCardCheckoutPopupController::Buy(Callback purchase)
{
    Skip();
    // Both locks come before the callback: if it refreshes the popup at once, a lock set
    // afterwards would undo the unlocking in SetView.
    LockTopBar(true);
    LockButtons(true);
    if (purchase)
        purchase();
}

void StoreCardCheckoutPopupController::ShowSuccessCallout()
{
    using Callouts = GlobalCalloutsController;
    if (const CardModelPtr card = CardRules::Find(cardId))
        Callouts::ShowCallout(Localize("ID_STORE_CALLOUT_CARD_PURCHASED", {UICardUtility::GetLocalizedName(*card)}),
                              {.uiPosition = Callouts::GetPresetPosition(Callouts::PresetPosition::TOP)});
}

void StoreCardCheckoutPopupController::PlayBuyOne()
{
    if (auto* pile = cardAnimationGroup.Get()) {
        // Refresh has already set the pile to what is left, so the bought copy is put back and
        // then taken off: with 3 left, the pile starts at 4 and goes down to 3. After the last
        // copy this is vital, as the sequence does nothing at a count of 0.
        pile->Setup(pile->CurrentCount() + 1);
        pile->PlayBuy1Sequence();
    }
}

void StoreCardCheckoutPopupController::PlayBuyAll(Callback onComplete)
{
    LockTopBar(false);
    LockButtons(true);
    if (storeCard)
        storeCard.Get()->RefreshBar();
    // The sold-out state waits until the pile is done, and onComplete follows it. Without a pile
    // both happen at once, so the caller is still told.
    const auto finish = [this, onComplete] {
        SetSoldOutState();
        if (onComplete)
            onComplete();
    };
    if (cardAnimationGroup)
        cardAnimationGroup.Get()->PlayBuyAllSequence(finish);
    else
        finish();
}

void StoreCardCheckoutPopupController::OnClickCard()
{
    // A card that the player doesn't own is shown at level 1.
    const UserCardPtr owned = Tzor::Client::Neighbour<Tzor::Client::ICards>().GetUserCardById(cardId);
    if (const CardModelPtr card = CardRules::Find(cardId))
        CardPopups::ShowInfo(card, owned ? owned->level : 1);
}

} // namespace Krel::UI
