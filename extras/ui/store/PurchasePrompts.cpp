/*
 * Picks a color for a price label and shows two alerts, one that only informs and one that carries
 * an action. The color follows the style from GetPriceMaterialStyle, the product's name comes from
 * the view registered for its id, and no state is kept between calls.
 */
#include "extras/ui/store/PurchasePrompts.h"

#include "foundation/text/Text.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/popups/Alert.h"
#include "ui/store/StoreUtilities.h"

namespace Krel::UI::StoreUtilities {

using Tzor::Trevane::Localize;

Engine::Color GetPriceColor(const StoreProduct& product)
{
    using Colors = ::UI::UIColorsHelper;
    using Style = MaterialPresetAnimation::MaterialStyles;
    // Any style besides INVALID and IDLE gets the inactive color, including one that is added
    // later.
    const Style style = GetPriceMaterialStyle(product);
    return style == Style::INVALID ? Colors::GetLowCurrencyPriceColor()
           : style == Style::IDLE  ? Colors::GetDefaultPriceColor()
                                   : Colors::GetInactivePriceColor();
}

void ShowPurchaseConfirmation()
{
    Alert::Show({.title = Localize("ID_4_PURCHASE_CONFIRMATION_TITLE"),
                 .message = Localize("ID_4_PURCHASE_CONFIRMATION_BODY"),
                 .uiLayer = UILayer::POPUP});
}

void PurchaseConfirmationPopup(const StoreProduct& product, std::function<void()> onComplete)
{
    // There may be no view for this id; the name is then left empty.
    const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(product.id);
    Alert::Show({.title = Localize("Confirm purchase"),
                 .message = Localize(fmt::format("Are you sure you want to buy {}?", view ? view->nameLoc : "")),
                 .windowActions = {std::move(onComplete)},
                 .buttonInfo = {"PURCHASE"},
                 .uiLayer = UILayer::POPUP});
}

} // namespace Krel::UI::StoreUtilities
