#pragma once
// The tiles of the store. Each shows one offer, and a tap starts its purchase.

#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/store/cells/StoreCellParts.h"

#include <any>

namespace Krel::UI {

class StoreBaseCellController : public Engine::Component
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/StoreCellWidget";

    enum class State
    {
        IDLE,
        INACTIVE, // the offer can't be bought, and a tap only says so
    };

    // May be called again for another product. Background and layout are only replaced if the product needs others.
    void Init(StoreProductPtr product);
    void OnClick();
    void HidePrice(); // for an offer that is sold by other means; the cell then ignores taps

    const StoreProductPtr& Offer() const { return storeProduct; }
    State CurrentState() const { return currentState; }
    std::string GetLayoutId() const;
    std::string GetBackgroundId() const;

    template <class F> static void Fields(F& f)
    {
        f("backgroundContainer", &StoreBaseCellController::backgroundContainer);
        f("layoutContainer", &StoreBaseCellController::layoutContainer);
        f("price", &StoreBaseCellController::priceController);
        f("bonusLabel", &StoreBaseCellController::storeBonusLabel);
        f("decorators", &StoreBaseCellController::decorators);
        f("button", &StoreBaseCellController::button);
        f.Method("OnClick", &StoreBaseCellController::OnClick);
    }

protected:
    virtual void SetLayout(const DecoratorConfig& config);
    void Fill(StoreBaseCellLayout* layout, const DecoratorConfig& config) const;

    Engine::Handle<Engine::SceneObject> layoutContainer;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnMaxStack(const std::any& cardId);
    void SetState(State state);

    Engine::Handle<Engine::SceneObject> backgroundContainer;
    Engine::Handle<StorePriceController> priceController;
    Engine::Handle<StoreBonusLabelController> storeBonusLabel;
    StoreDecorators decorators;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;

    StoreProductPtr storeProduct;
    ProductViewPtr productView; // may be null
    State currentState = State::IDLE;
    std::string shownBackground;
    std::string shownLayout;
};

// A cell as wide as the store, which shows all that the offer contains side by side.
class StoreLargeCellController : public StoreBaseCellController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/StoreLargeCellWidget";

    template <class F> static void Fields(F& f)
    {
        StoreBaseCellController::Fields(f);
        f("chestCardAmounts", &StoreLargeCellController::chestCardAmountsContainer);
    }

private:
    void SetLayout(const DecoratorConfig& config) override;

    Engine::Handle<Engine::SceneObject> chestCardAmountsContainer;
};

// The cell of a subscription. Its layout is a part of its template.
class StoreSubscriptionCellController : public StoreBaseCellController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/StoreSubscriptionCellWidget";

    template <class F> static void Fields(F& f)
    {
        StoreBaseCellController::Fields(f);
        f("cellLayout", &StoreSubscriptionCellController::cellLayout);
    }

private:
    void SetLayout(const DecoratorConfig& config) override { Fill(cellLayout.Get(), config); }

    Engine::Handle<StoreBundleCellLayout> cellLayout;
};

} // namespace Krel::UI
