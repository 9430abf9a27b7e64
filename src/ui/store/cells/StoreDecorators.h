#pragma once
// The decorators that fill one label or one picture. Without a view they leave it as it is.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "ui/store/cells/StoreDecorator.h"

namespace Krel::UI {

// Beside its label.
class StoreLabel : public StoreDecorator
{
public:
    void ConfigView(const DecoratorConfig& config) override;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override; // like a view of the drop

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

// Empty for a single thing; in its currency's colour.
class StoreQuantityLabel : public StoreLabel
{
public:
    std::string format; // the key of a text with "{0}"; may be empty

    std::string GetFormattedQuantity(int quantity) const;

    template <class F> static void Fields(F& f) { f("format", &StoreQuantityLabel::format); }

private:
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

class StoreRarityLabel : public StoreLabel
{
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

// The league of a chest.
class StoreArenaLabel : public StoreLabel
{
public:
    using StoreLabel::ConfigView;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override;

private:
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

// The days that are left of a subscription that runs, or else its length.
class StoreSubscriptionDaysLabel : public StoreLabel
{
public:
    using StoreLabel::ConfigView;
    void ConfigView(const DecoratorConfig& config, const ProductDrop&) override { ConfigView(config); }

private:
    void Show(Engine::Label& label, const StoreProductView& view) const override;
};

// Beside its image. A picture whose name ends in ".png" is none of the game's own, and isn't shown.
class StoreProductIcon : public StoreDecorator
{
public:
    static std::string GetChestImage(std::string_view chestId); // below Krel/CommonIcons

    void ConfigView(const DecoratorConfig& config) override;
    void ConfigView(const DecoratorConfig& config, const ProductDrop& drop) override;

private:
    void Show(const std::string& name, const std::string& fallback);
};

} // namespace Krel::UI
