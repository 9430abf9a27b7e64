#pragma once
// The two views in the upsell's window, which shows one of them at a time.

#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/store/products/StoreProduct.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Krel::UI {

// The view that says that the player is short of hard currency.
class UpsellPopup : public Engine::Component
{
public:
    void Init(UpsellPopupController& window, int missing, std::function<void()> onComplete = {}); // also shows the view
    void OnMainButtonClick();
    void Exit() { Object().SetActive(false); }

    template <class F> static void Fields(F& f)
    {
        f("titleText", &UpsellPopup::titleText);
        f("dialogueText", &UpsellPopup::dialogueText);
        f("button", &UpsellPopup::button);
        f.Method("OnMainButtonClick", &UpsellPopup::OnMainButtonClick);
    }

protected:
    virtual void SetUpPopup();
    void SetTexts(std::string title, std::string dialogue);

    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;
    Engine::Handle<UpsellPopupController> controller;
    int amountMissing = 0;

private:
    Engine::Handle<Engine::Label> titleText;
    Engine::Handle<Engine::Label> dialogueText;
    std::function<void()> onCompleteCallback;
};

// The view that sells the missing soft currency.
class UpsellCurrencyPopup : public UpsellPopup
{
public:
    // The price of this much soft currency in hard currency, rounded up. The same number if the game data has no rate.
    static int ConvertToHardCurrency(int softCurrency);

    void OnBuyWithHardCurrencyButton();

    template <class F> static void Fields(F& f)
    {
        UpsellPopup::Fields(f);
        f.Method("OnBuyWithHardCurrencyButton", &UpsellCurrencyPopup::OnBuyWithHardCurrencyButton);
    }

private:
    void SetUpPopup() override;
    bool CanPay() const;

    ServerRequest purchase{this};
};

} // namespace Krel::UI
