#pragma once
// How a product or a reward is shown, on whichever screen:
//
//     if (const auto view = StoreProductView::GetStoreProductViewForKey(productId))
//         name.SetText(view->nameLoc);
//
// Every product and card-shop item has one as soon as the catalogue has loaded. A new catalogue replaces them all; one
// that is held stays valid.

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
    std::string nameLoc; // in the player's language, like the next
    std::string descLoc;
    ConsumableType consumableType{};
    bool subscription = false;
    int league = -1;                     // below 0, whoever shows it takes it from the id
    std::string image;                   // a sprite, or a template below Krel/CommonIcons; may be empty
    std::vector<std::string> bonusLabel; // the lines of its ribbon
    int quantity = 0;
    std::string cellBackground;
    std::vector<Tzor::Client::Gamedata::GamedataKeyValueStringInteger> contents;

    StoreProductView() = default;
    explicit StoreProductView(std::string id) : viewId(std::move(id)) {}
    explicit StoreProductView(const Product& product);
    explicit StoreProductView(const PrismShopItem& item);
    StoreProductView(std::string id, const ProductDrop& drop);

    static ProductViewPtr GetStoreProductViewForKey(const std::string& id); // null if there is none
    static void AddStoreProductViewForKey(ProductViewPtr view);             // never replaces one

    // Its own contents, or else the product's drops. Each gets a view if it has none yet.
    std::vector<NestedView> GetNestedViews(const StoreProduct& product) const;
    std::vector<StoreProductView> GetBundleItems(const StoreProduct& product) const; // their views, in their amounts

    int CardRarity() const; // of the card that it shows or holds first; 0 without one

    // Without the contents. A quantity below 1 and an empty id keep the view's own.
    static StoreProductView Clone(const StoreProductView& view, int quantity = 0, std::string id = {});
    void Override(const StoreProductView& payload);
    std::string ToString() const;

    // What the payload of a product may say.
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
