#pragma once
// The parts of a cell: its price, its ribbon, and the layouts that show what it sells.

#include "ui/framework/text/MaterialPresetAnimation.h"
#include "ui/store/cells/StoreDecorator.h"

namespace Krel::UI {

// Shows a product's price, in colours that follow the player's balances.
class StorePriceController : public Engine::Component
{
public:
    void SetProduct(StoreProductPtr shown);
    void RefreshColor();

    template <class F> static void Fields(F& f)
    {
        f("originalPriceGroup", &StorePriceController::originalPriceGroup);
        f("originalPrice", &StorePriceController::originalPrice);
        f("currentPrice", &StorePriceController::currentPrice);
        f("presets", &StorePriceController::presetAnimators);
    }

private:
    void OnCreate() override;
    void OnEnable() override;

    Engine::Handle<Engine::SceneObject> originalPriceGroup;
    Engine::Handle<Engine::Label> originalPrice;
    Engine::Handle<Engine::Label> currentPrice;
    std::vector<Engine::Handle<MaterialPresetAnimation>> presetAnimators;
    StoreProductPtr product;
};

// The ribbon of a special offer: more of the goods ("+24%"), or a lower price ("-40%"), each on its own background.
class StoreBonusLabelController : public Engine::Component
{
public:
    void Set(const std::vector<std::string>& lines); // shows the first two lines

    template <class F> static void Fields(F& f)
    {
        f("topText", &StoreBonusLabelController::topText);
        f("botText", &StoreBonusLabelController::botText);
        f("more", &StoreBonusLabelController::more);
        f("cheaper", &StoreBonusLabelController::cheaper);
    }

private:
    Engine::Handle<Engine::Label> topText;
    Engine::Handle<Engine::Label> botText;
    Engine::Handle<Engine::SceneObject> more;
    Engine::Handle<Engine::SceneObject> cheaper;
};

class StoreBaseCellLayout : public Engine::Component
{
public:
    void SetDecorators(const DecoratorConfig& config) { ConfigureDecorators(decorators, config); }
    virtual void SetBundleItems(const StoreProductView& /*view*/, const StoreProduct& /*product*/) {}

    template <class F> static void Fields(F& f) { f("decorators", &StoreBaseCellLayout::decorators); }

private:
    StoreDecorators decorators;
};

// Shows the first two items of a bundle. If there is only one, the second slot is hidden.
class StoreBundleCellLayout : public StoreBaseCellLayout
{
public:
    void SetBundleItems(const StoreProductView& view, const StoreProduct& product) override;

    template <class F> static void Fields(F& f)
    {
        StoreBaseCellLayout::Fields(f);
        f("item1", &StoreBundleCellLayout::item1);
        f("item2", &StoreBundleCellLayout::item2);
    }

private:
    Engine::Handle<Engine::SceneObject> item1;
    Engine::Handle<Engine::SceneObject> item2;
};

} // namespace Krel::UI
