#pragma once
// The checkout of the card shop, for one copy or all that are left. It stays open after a purchase: the store then
// calls Refresh with what is left, and then PlayBuyOne or PlayBuyAll.

#include "ui/store/checkout/StoreCheckoutPopups.h"

namespace Krel::UI {

class StoreCardCheckoutAnimationController;
class StoreCharacterCard;

class StoreCardCheckoutPopupController : public StoreCheckoutPopupController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/4.2.2_CardCheckout";

    // The product must be an item of the card shop.
    void Init(const StoreProductPtr& product, Callback onBuyOne, Callback onBuyAll);
    using WindowController::Refresh;
    void Refresh(const StoreProductPtr& product, Callback onBuyOne, Callback onBuyAll);

    void ShowSuccessCallout();
    void PlayBuyOne(); // plays the purchase of one copy; call Refresh first
    void PlayBuyAll(Callback onComplete = {});

    void OnClickBuy() override { Buy(buyCallback); }
    void OnClickBuyMultiple() { Buy(buyMultipleCallback); }
    void OnClickCard();

    template <class F> static void Fields(F& f)
    {
        StoreCheckoutPopupController::Fields(f);
        f("buyAll", &StoreCardCheckoutPopupController::multiButton);
        f("multiQuantityText", &StoreCardCheckoutPopupController::multiQuantityText);
        f("cardsLeftAmount", &StoreCardCheckoutPopupController::cardsLeftAmount);
        f("pile", &StoreCardCheckoutPopupController::cardAnimationGroup);
        f("offers", &StoreCardCheckoutPopupController::offers);
        f("soldOut", &StoreCardCheckoutPopupController::soldOutObject);
        f("storeCard", &StoreCardCheckoutPopupController::storeCard);
        f.Method("OnClickBuyMultiple", &StoreCardCheckoutPopupController::OnClickBuyMultiple);
        f.Method("OnClickCard", &StoreCardCheckoutPopupController::OnClickCard);
    }

private:
    void SetView(const StoreProductPtr& product, const DecoratorConfig& config) override;
    void SetSoldOutState();
    void LockButtons(bool locked);
    void Skip();
    void Buy(Callback purchase);

    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> multiButton;
    Engine::Handle<Engine::Label> multiQuantityText;
    Engine::Handle<Engine::Label> cardsLeftAmount;
    Engine::Handle<StoreCardCheckoutAnimationController> cardAnimationGroup;
    Engine::Handle<Engine::SceneObject> offers; // holds the buttons to buy one copy or all
    Engine::Handle<Engine::SceneObject> soldOutObject;
    Engine::Handle<StoreCharacterCard> storeCard;

    std::string cardId;
    Callback buyMultipleCallback;
};

} // namespace Krel::UI
