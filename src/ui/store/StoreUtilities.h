#pragma once
// Prices as the store shows them, the names of its item templates, and the purchase of cards.

#include "net/requests/Answer.h"
#include "ui/framework/text/MaterialPresetAnimation.h"
#include "ui/store/products/StoreProductView.h"

namespace Krel::UI::StoreUtilities {

// The price as rich text, with the currency's symbol.
std::string FormatPrice(const StoreProduct& product);
std::string FormatPrice(ConsumableType priceType, float price);

// Whether the player has enough gold or dewdrops or, for a price in real money, whether billing works. Free tokens
// don't count.
bool UserCanBuy(const StoreProduct& product);
MaterialPresetAnimation::MaterialStyles GetPriceMaterialStyle(const StoreProduct& product);

// Tells the player that a purchase has failed, or that they cancelled it on the platform's sheet. Does nothing if the
// request was aborted or if the error has already had a popup.
void ShowPurchaseError(const Tzor::Client::Error& error);
void ShowProbabilities(); // opens the page with the chances of all drops in the browser
void ShowInfoTooltip(std::string_view textKey, const Engine::SceneObject& target);

// Buys one copy of the card, or all that are left. If gold is short, the upsell opens first. The callback is called
// exactly once, or never if other code closes the upsell.
void OnPurchasePrism(const PrismShopItem& item, bool inStore, std::function<void(bool)> successCallback);
void OnPurchaseMultiplePrism(const PrismShopItem& item, bool inStore, std::function<void(bool)> successCallback);

// The layout that shows the product in a StoreItemCell. "pf_store_item_" and this text make the template's name.
std::string GetStoreItemLayout(const StoreProductView& view, int dropCount);
std::string GetBundleItemLayout(const ProductDrop& drop);

} // namespace Krel::UI::StoreUtilities
