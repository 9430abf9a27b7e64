#pragma once
// How a product or a reward is shown, on whichever screen:
//
//     if (const auto view = StoreProductView::GetStoreProductViewForKey(productId))
//         name.SetText(view->nameLoc);
//
// Every product and card-shop item has a view as soon as the catalogue has loaded. A new catalogue replaces all views,
// but a view that somebody still holds stays valid.

#include "model/gamedata/BaseGameData.h"
#include "ui/store/products/StoreProduct.h"

namespace Krel::UI {

struct StoreProductView;
using ProductViewPtr = std::shared_ptr<const StoreProductView>;

struct StoreProductView
{
    // One entry of a bundle.
    struct NestedView
    {
        std::string viewId;
        int quantity = 0;
    };

    std::string viewId;
    std::string nameLoc; // in the player's language, like descLoc
    std::string descLoc;
    ConsumableType consumableType{};
    bool subscription = false;
    int league = -1;                     // below 0: labels take the league from the id
    std::string image;                   // a sprite, or a template below Krel/CommonIcons; may be empty
    std::vector<std::string> bonusLabel; // the lines of the ribbon over the product
    int quantity = 0;
    std::string cellBackground;
    std::vector<Tzor::Client::Gamedata::GamedataKeyValueStringInteger> contents;

    StoreProductView() = default;
    explicit StoreProductView(std::string id) : viewId(std::move(id)) {}
    explicit StoreProductView(const Product& product);
    explicit StoreProductView(const PrismShopItem& item);
    StoreProductView(std::string id, const ProductDrop& drop);

    static ProductViewPtr GetStoreProductViewForKey(const std::string& id); // null if no view has this id
    static void AddStoreProductViewForKey(ProductViewPtr view);             // ignored if its id already has a view

    // The entries of a bundle: the view's `contents` or, if there are none, the product's. Makes missing views.
    std::vector<NestedView> GetNestedViews(const StoreProduct& product) const;
    std::vector<StoreProductView> GetBundleItems(const StoreProduct& product) const; // each entry's view and quantity

    int CardRarity() const; // the rarity of the card, or of the first card in its contents; 0 without one

    // Copies all but the contents. If the quantity is below 1 or the id is empty, the view's own is kept.
    static StoreProductView Clone(const StoreProductView& view, int quantity = 0, std::string id = {});
    void Override(const StoreProductView& payload);
    std::string ToString() const;

    // These are the members that the payload of a product can set.
    template <class F> static void Fields(F& f)
    {
        f("NameLoc", &StoreProductView::nameLoc);
        f("DescLoc", &StoreProductView::descLoc);
        f("league", &StoreProductView::league);
        f("img", &StoreProductView::image);
        f("bonus", &StoreProductView::bonusLabel);
        f("qty", &StoreProductView::quantity);
        f("cell_bg", &StoreProductView::cellBackground);
        f("contents", &StoreProductView::contents);
    }
};

} // namespace Krel::UI
