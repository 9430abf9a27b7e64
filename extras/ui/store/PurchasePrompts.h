#pragma once
// The prompts that the store had before its checkout popups. For callers outside the store's page.

#include "ui/store/products/StoreProduct.h"

namespace Krel::UI::StoreUtilities {

Engine::Color GetPriceColor(const StoreProduct& product); // for labels without the styles of GetPriceMaterialStyle
void ShowPurchaseConfirmation();
void PurchaseConfirmationPopup(const StoreProduct& product, std::function<void()> onComplete);

} // namespace Krel::UI::StoreUtilities
