/*
 * Fills the two views of the upsell window and turns their clicks into calls on that window. Init
 * stores the window and the amount, shows the object and then calls SetUpPopup, which
 * UpsellCurrencyPopup overrides to show a price. The window is completed when the purchase calls
 * back, while a player who can't pay is sent to the other view.
 */
#include "ui/store/upsell/UpsellViews.h"

#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "store/ProductsManager.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<UpsellPopup, UpsellCurrencyPopup> upsellFaceClasses;

void UpsellPopup::Init(UpsellPopupController& window, int missing, std::function<void()> onComplete)
{
    controller = &window;
    amountMissing = missing;
    if (onComplete)
        onCompleteCallback = std::move(onComplete);
    Object().SetActive(true);
    SetUpPopup();
}

void UpsellPopup::OnMainButtonClick()
{
    if (onCompleteCallback)
        onCompleteCallback();
}

void UpsellPopup::SetUpPopup()
{
    SetTexts(Localize("ID_4_3_UPSELL_GO_TO_STORE_TITLE"), Localize("ID_4_3_UPSELL_GO_TO_STORE_DESC"));
}

void UpsellPopup::SetTexts(std::string title, std::string dialogue)
{
    if (titleText)
        titleText.Get()->SetText(std::move(title));
    if (dialogueText)
        dialogueText.Get()->SetText(std::move(dialogue));
}

int UpsellCurrencyPopup::ConvertToHardCurrency(int softCurrency)
{
    using namespace Tzor::Client;
    // The rate is the soft currency that one unit of hard currency buys. At a rate of 100, 250
    // becomes (250 + 99) / 100 = 3, and 200 gives exactly 2. The lower bound of 1 prevents a
    // division by zero, and 64 bits keep the sum from overflowing.
    const int64_t rate = std::max(1, Gamedata::ConstantWrapper().GetSoftCurrencyRate());
    return static_cast<int>((softCurrency + rate - 1) / rate);
}

bool UpsellCurrencyPopup::CanPay() const
{
    return GetTotalPremiumCurrency(LocalPlayer::Stat()) >= ConvertToHardCurrency(amountMissing);
}

void UpsellCurrencyPopup::SetUpPopup()
{
    using Style = MaterialPresetAnimation::MaterialStyles;
    SetTexts(Localize("ID_4_3_UPSELL_BUY_SOFT_TITLE"),
             Localize("ID_4_3_UPSELL_BUY_SOFT_DESC",
                      {CurrencySymbol(ConsumableType::SOFT_CURRENCY), std::to_string(amountMissing)}));
    if (auto* buy = button.Get()) {
        buy->SetText(fmt::format("{} {} {}", Localize("ID_BUTTON_USE"), CurrencySymbol(ConsumableType::HARD_CURRENCY),
                                 ConvertToHardCurrency(amountMissing)));
        // The material only marks a price that is too high; buying at that price leads to the
        // store view.
        buy->SetTextMaterial(CanPay() ? Style::IDLE : Style::INVALID);
    }
}

void UpsellCurrencyPopup::OnBuyWithHardCurrencyButton()
{
    if (!controller)
        return;
    if (!CanPay())
        return controller.Get()->ShowGoToStore();
    // Asks for the missing soft currency, not for its price. Closing the window is left to the
    // callback.
    ProductsManager::Instance().PurchaseEssence(amountMissing,
                                                purchase.Expect([this] { controller.Get()->UpsellComplete(); }));
}

} // namespace Krel::UI
