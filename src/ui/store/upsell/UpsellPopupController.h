#pragma once
// Opens when the player can't pay for something. It sells them the gold that they lack, or sends them to the store for
// dewdrops:
//
//     UpsellPopupController::Open(UpsellState::USE_OTHER_CURRENCY, false, price, [self] { ...try again... });
//
// The completion runs once when the player leaves, whether they bought or not, but not if other code closes the window.
// It may be empty, and must capture Handles.

#include "ui/cards/popups/CardPopups.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class UpsellPopup;

class UpsellPopupController : public WindowController, public CardPopups::ISoftCurrencyUpsell
{
public:
    static constexpr char UPSELL_POPUP_PREFAB[] = "Krel/4.0_Store/4.3_Upsell";

    enum class UpsellState
    {
        USE_OTHER_CURRENCY, // the player is short of soft currency
        BUY_HARD_CURRENCY,
    };

    // `cost` is the whole price, not only what is missing. If the template is missing, the completion runs at once.
    static void Open(UpsellState state, bool inStore, int cost, Callback onComplete = {});

    void Init(UpsellState state, bool inStore, int cost, Callback onComplete);
    void OfferSoftCurrency(int cost, Callback onComplete) override;

    void ShowGoToStore();
    void OnStoreButtonClick();
    void UpsellComplete(); // runs the completion and closes

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("goToStorePopup", &UpsellPopupController::goToStorePopup);
        f("upsellPopup", &UpsellPopupController::upsellPopup);
        f.Method("UpsellComplete", &UpsellPopupController::UpsellComplete);
    }

private:
    Engine::Handle<UpsellPopup> goToStorePopup;
    Engine::Handle<UpsellPopup> upsellPopup;
    Callback onCompleteCallback;
};

using UpsellState = UpsellPopupController::UpsellState;

} // namespace Krel::UI
