/*
 * Helpers that turn a store product into what the player sees, and that run the purchase of cards.
 * Both public purchase functions go through PurchaseCards, which checks the gold, opens the upsell
 * if it is short, sends the request and reports the outcome. Price styles rest on UserCanBuy, and
 * cell layouts are derived from the layout that the data model gives for a drop. No state is kept
 * here: balances are read from LocalPlayer at each call.
 */
#include "ui/store/StoreUtilities.h"

#include "data/player/PlayerRecords.h"
#include "foundation/Neighbour.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/ILanguage.h"
#include "store/ProductsManager.h"
#include "store/billing/InAppPurchaseManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/store/products/StoreServices.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Krel::UI::StoreUtilities {

using namespace Tzor::Client;
using Style = MaterialPresetAnimation::MaterialStyles;
using Tzor::Trevane::Localize;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

void PurchaseCards(const PrismShopItem& item, bool all, bool inStore, const std::function<void(bool)>& report)
{
    const int price = all ? item.priceMulti : item.price;
    if (LocalPlayer::Stat().softCurrency < price)
        return UpsellPopupController::Open(UpsellState::USE_OTHER_CURRENCY, inStore, price, [=] {
            // The capture copies the item and the callback, since this runs after the caller's
            // references may be gone. With a price of 300 and 250 gold the upsell opens. If the
            // balance is at least 300 when it calls back, the purchase starts over and passes the
            // check; otherwise the caller gets false.
            if (LocalPlayer::Stat().softCurrency >= price)
                PurchaseCards(item, all, inStore, report);
            else
                report(false);
        });

    // The loading view is held from the moment this lambda is made, before the request goes out,
    // until the answer releases it.
    const auto answer = [report, waiting = HeldLoadingView(LoadingViewType::UI)](
                            const Error& error, const std::optional<Model::PrismShop>& shop) {
        waiting.Release();
        // An answer with neither an error nor a shop counts as a failure: the caller gets false,
        // and ShowPurchaseError gets an empty error, for which it shows the general failure popup.
        report(!error && shop);
        if (!error && shop)
            return;
        ShowPurchaseError(error);
        if (auto* store = ServiceLocator::Get<IStoreRefresher>()) // the store may show more cards than are left
            store->SetRefreshStore(true);
    };
    if (all)
        ProductsManager::Instance().BuyMultiplePrismShopItems(item, answer);
    else
        ProductsManager::Instance().BuyPrismShopItem(item, answer);
}

} // namespace

std::string FormatPrice(const StoreProduct& product)
{
    // A real-money price is shown as the text in productInfo. Until that is there, the other
    // overload formats the number and puts "? " in front.
    if (product.priceType == ConsumableType::IN_APP_PURCHASE && product.product && product.product->productInfo)
        return product.product->productInfo->price;
    return FormatPrice(product.priceType, product.price);
}

std::string FormatPrice(ConsumableType priceType, float price)
{
    return (priceType == ConsumableType::IN_APP_PURCHASE ? "? " : "") + PriceWithSymbol(priceType, price);
}

bool UserCanBuy(const StoreProduct& product)
{
    if (product.priceType == ConsumableType::IN_APP_PURCHASE)
        return InAppPurchaseManager::InAppPurchaseAvailable();
    return (product.priceType == ConsumableType::SOFT_CURRENCY || product.priceType == ConsumableType::HARD_CURRENCY) &&
           static_cast<float>(GetCurrency(LocalPlayer::Stat(), product.priceType)) >= product.price;
}

Style GetPriceMaterialStyle(const StoreProduct& product)
{
    // Affordability comes first, so a sold-out product that the player can't afford is INVALID,
    // not DISABLED. StorePriceController relies on this when it chooses between the price and a
    // reason.
    if (!UserCanBuy(product))
        return Style::INVALID;
    return product.active == StoreProductAvailability::AVAILABLE ? Style::IDLE : Style::DISABLED;
}

void ShowPurchaseError(const Error& error)
{
    if (error && (!error->silent || error->message == ResponseError::Aborted().message))
        return;
    const bool isCancelled = error && error->message == "Cancel";
    Alert::Show({.title = Localize(isCancelled ? "ID_4_PURCHASE_CANCEL_TITLE" : "ID_4_PURCHASE_ERROR_TITLE"),
                 .message = Localize(isCancelled ? "ID_4_PURCHASE_CANCEL_BODY" : "ID_4_PURCHASE_ERROR_BODY"),
                 .isFailure = !isCancelled,
                 .uiLayer = UILayer::POPUP});
}

void ShowProbabilities()
{
    const auto& gamedata = ClientManager::Instance().Session().gamedata;
    if (!gamedata || gamedata->url.empty())
        return;
    // The page lies in the same folder as the game data. From "a/b/data.json" this keeps "a/b",
    // and with the locale "en" the page is "a/b/probability_loc_en.html".
    const std::string folder = gamedata->url.substr(0, gamedata->url.rfind('/'));
    DeepLinksManager::OpenOutside(fmt::format("{}/probability_loc_{}.html", folder, Neighbour<ILanguage>().Locale()));
}

void ShowInfoTooltip(std::string_view textKey, const Engine::SceneObject& target)
{
    if (auto* tooltip = UIPrefabsManager::Load<GlobalTooltipController>("Krel/Tooltips/GlobalTooltip")) {
        tooltip->yOffset = 10;
        tooltip->Init(Localize(textKey));
        GlobalTooltipController::ShowStatsTooltip(tooltip, target, UILayer::DIALOGUE);
    }
}

void OnPurchasePrism(const PrismShopItem& item, bool inStore, std::function<void(bool)> successCallback)
{
    PurchaseCards(item, false, inStore, successCallback);
}

void OnPurchaseMultiplePrism(const PrismShopItem& item, bool inStore, std::function<void(bool)> successCallback)
{
    PurchaseCards(item, true, inStore, successCallback);
}

std::string GetStoreItemLayout(const StoreProductView& view, int dropCount)
{
    const std::string inBundle = GetBundleItemLayout({.type = view.consumableType, .key = view.viewId});
    // Keeps the text before the first underscore, or all of it if there is none. A layout that
    // starts with "chest_" becomes "chest", or "chest_single" if the view's own type isn't CHEST
    // and there is exactly one drop.
    const std::string kind = inBundle.substr(0, inBundle.find('_'));
    return kind == "chest" && view.consumableType != ConsumableType::CHEST && dropCount == 1 ? "chest_single" : kind;
}

std::string GetBundleItemLayout(const ProductDrop& drop)
{
    return Model::GetLayout(drop);
}

} // namespace Krel::UI::StoreUtilities
