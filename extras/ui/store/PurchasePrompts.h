#pragma once
// How the store asked and answered before it had its checkout popups, which show the price and what is bought. For
// callers that have no page of the store around them.

#include "ui/store/products/StoreProduct.h"

namespace Krel::UI::StoreUtilities {

Engine::Color GetPriceColor(const StoreProduct& product); // for labels without the styles of GetPriceMaterialStyle
void ShowPurchaseConfirmation();
void PurchaseConfirmationPopup(const StoreProduct& product, std::function<void()> onComplete);

} // namespace Krel::UI::StoreUtilities
