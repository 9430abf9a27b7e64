#pragma once
// The decorators that fill one label or one picture. Given neither a product view nor a drop, they change nothing.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "ui/store/cells/StoreDecorator.h"

namespace Krel::UI {

// The base of the decorators that fill the label on their own object.
class StoreLabel : public StoreDecorator
{
public:
    void ConfigView(const DecoratorConfig& config) override;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override; // shows the drop like a product

protected:
    virtual void Show(Engine::Label& label, const StoreProductView& view) const = 0;
};

class StoreNameLabel : public StoreLabel
{
    void Show(Engine::Label& label, const StoreProductView& view) const override { label.SetText(view.nameLoc); }
};

class StoreDescriptionLabel : public StoreLabel
{
    void Show(Engine::Label& label, const StoreProductView& view) const override { label.SetText(view.descLoc); }
};

// Shows the quantity in its currency's colour. Empty for a single item.
class StoreQuantityLabel : public StoreLabel
{
public:
    std::string format; // the key of a text that holds the quantity as "{0}"; may be empty

    std::string GetFormattedQuantity(int quantity) const;

    template <class F> static void Fields(F& f) { f("format", &StoreQuantityLabel::format); }

private:
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

class StoreRarityLabel : public StoreLabel
{
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

// Shows the league of a chest.
class StoreArenaLabel : public StoreLabel
{
public:
    using StoreLabel::ConfigView;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override;

private:
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

// Shows how many days follow today's in a subscription that runs, or else how long one lasts.
class StoreSubscriptionDaysLabel : public StoreLabel
{
public:
    using StoreLabel::ConfigView;
    void ConfigView(const DecoratorConfig& config, const ProductDrop&) override { ConfigView(config); }

private:
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

// Shows the product's picture in the image on the same object. An image that ends in ".png" isn't part of the game, and
// is skipped.
class StoreProductIcon : public StoreDecorator
{
public:
    static std::string GetChestImage(std::string_view chestId); // a path below Krel/CommonIcons

    void ConfigView(const DecoratorConfig& config) override;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override;

private:
    void Show(const std::string& name, const std::string& fallback);
};

} // namespace Krel::UI
