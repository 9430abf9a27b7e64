/*
 * Declares a basic checkout popup and its variants for bundles, guild offers and chests. Code
 * opens a variant by its TEMPLATE and then calls the shared Init, which isn't virtual; the
 * variants differ in their override of SetView. The guild variant extends the bundle variant and
 * so shows the product's cell too. Each Fields function names the members for binding and passes
 * on to its parent's first.
 */
#pragma once
// The popups in which the player confirms a purchase for gold or dewdrops. A checkout only shows the offer, and calls
// back once when the player confirms. The store then buys, and closes the checkout. It closes by itself when the offer
// ends.

#include "ui/common/hud/GlobalTopBarController.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/cells/StoreDecorator.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

// The button, the labels and the top bar are tested before they are used, so a template may leave
// them out.
class StoreCheckoutPopupController : public WindowController
{
public:
    // The derived classes hide this constant with their own. It isn't virtual, so the code that
    // opens a popup has to name the exact class.
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/4.2.1_CurrencyCheckout";

    // An empty onBuy is allowed: a click then calls nothing.
    void Init(const StoreProductPtr& product, Callback onBuy);
    virtual void OnClickBuy();
    void OnClickShowProbabilities();

    // The strings are the names seen from outside, and they can differ from the members: "buy" is
    // bound to button. A member can be renamed freely, but a changed string no longer matches the
    // template.
    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("topBar", &StoreCheckoutPopupController::topBarContainer);
        f("titleText", &StoreCheckoutPopupController::titleText);
        f("descriptionText", &StoreCheckoutPopupController::descriptionText);
        f("buy", &StoreCheckoutPopupController::button);
        f("decorators", &StoreCheckoutPopupController::decorators);
        f.Method("OnClickBuy", &StoreCheckoutPopupController::OnClickBuy);
        f.Method("OnClickShowProbabilities", &StoreCheckoutPopupController::OnClickShowProbabilities);
    }

protected:
    // Called by Init once buyCallback is set. An override that skips this version has to call
    // ShowPrice itself.
    virtual void SetView(const StoreProductPtr& product, const DecoratorConfig& config);
    void ShowPrice(const StoreProduct& product);
    void LockTopBar(bool locked);

    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;
    // Empty after the first click, until Init sets it again.
    Callback buyCallback;

private:
    Engine::Routine CloseAt(double time);

    Engine::Handle<PopupTopBarContainer> topBarContainer;
    Engine::Handle<Engine::Label> titleText;
    Engine::Handle<Engine::Label> descriptionText;
    StoreDecorators decorators;
    // Holds the routine of CloseAt, so that Init can stop it before another offer is shown.
    Engine::RoutineHandle ending;
};

class StoreBundleCheckoutPopupController : public StoreCheckoutPopupController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/4.2.4_BundleCheckout";

    template <class F> static void Fields(F& f)
    {
        // Without this call the inherited members, such as the buy button, wouldn't be bound.
        StoreCheckoutPopupController::Fields(f);
        f("cellContainer", &StoreBundleCheckoutPopupController::cellContainer);
    }

protected:
    void SetView(const StoreProductPtr& product, const DecoratorConfig& config) override;

private:
    // The parent under which the product's large cell is loaded. If it isn't set, the bundle is
    // shown without a cell.
    Engine::Handle<Engine::SceneObject> cellContainer;
};

class StoreGuildOfferCheckoutPopupController : public StoreBundleCheckoutPopupController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/4.2.4.1_GuildGiftCheckout";

    template <class F> static void Fields(F& f)
    {
        StoreBundleCheckoutPopupController::Fields(f);
        f("guildGifts", &StoreGuildOfferCheckoutPopupController::guildGiftsContainer);
    }

private:
    // Private, yet still reached: Init calls it through the base's virtual function.
    void SetView(const StoreProductPtr& product, const DecoratorConfig& config) override;

    Engine::Handle<Engine::SceneObject> guildGiftsContainer;
};

// The checkout of a chest. Decorators show its name and description.
class StoreChestCheckoutPopupController : public StoreCheckoutPopupController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/4.2.3_ChestCheckout";

    template <class F> static void Fields(F& f)
    {
        StoreCheckoutPopupController::Fields(f);
        f("chestIcon", &StoreChestCheckoutPopupController::chestIcon);
        f("contents", &StoreChestCheckoutPopupController::contents);
    }

private:
    void SetView(const StoreProductPtr& product, const DecoratorConfig& config) override;

    Engine::Handle<Engine::Image> chestIcon;
    // Filled only if the product carries chest data.
    Engine::Handle<ChestContentsView> contents;
};

} // namespace Krel::UI
