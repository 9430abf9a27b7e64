#pragma once
// Prices as the store shows them, the names of its item templates, and the purchase of cards.

#include "net/requests/Answer.h"
#include "ui/framework/text/MaterialPresetAnimation.h"
#include "ui/store/products/StoreProductView.h"

namespace Krel::UI::StoreUtilities {

// Markup, with the currency's symbol.
std::string FormatPrice(const StoreProduct& product);
std::string FormatPrice(ConsumableType priceType, float price);

int Balance(ConsumableType currency); // of soft or hard currency; 0 of all others

// With gold or dewdrops that the player has, or with real money while billing works. Free tokens don't count.
bool UserCanBuy(const StoreProduct& product);
MaterialPresetAnimation::MaterialStyles GetPriceMaterialStyle(const StoreProduct& product);

// Unless the player has been told already, as the connection does of what the server refuses. The platform's "Cancel"
// has words of its own.
void ShowPurchaseError(const Tzor::Client::Error& error);
void ShowProbabilities(); // the page of odds, in the browser
void ShowInfoTooltip(std::string_view textKey, const Engine::SceneObject& target);

// One copy, or all that are left. If gold is short, the upsell comes first; should that be closed from outside, the
// callback is never called. Otherwise it is called exactly once.
void OnPurchasePrism(const PrismShopItem& item, bool inStore, std::function<void(bool)> successCallback);
void OnPurchaseMultiplePrism(const PrismShopItem& item, bool inStore, std::function<void(bool)> successCallback);

// What follows "pf_store_item_" in the name of the template that shows it (StoreItemCell).
std::string GetStoreItemLayout(const StoreProductView& view, int dropCount);
std::string GetBundleItemLayout(const ProductDrop& drop);

inline bool NamesChest(std::string_view id)
{
    return id.find("chest") != std::string_view::npos;
}

} // namespace Krel::UI::StoreUtilities
