/*
 * Keeps one view for each id and rebuilds them when the catalogue's revision or the language
 * changes. Both public methods call FollowCatalogue first, so nobody has to announce a change.
 */
#include "ui/store/products/StoreProductViewRegistry.h"

#include "foundation/Neighbour.h"
#include "net/neighbours/ILanguage.h"
#include "store/IStoreProvider.h"
#include "json/Find.h"

namespace Krel::UI {

using Tzor::Trevane::Services::ServiceLocator;

void StoreProductViewRegistry::OnCreate()
{
    ServiceLocator::Register<IStoreProductViewsProvider>(*this);
}

void StoreProductViewRegistry::OnDestroy()
{
    ServiceLocator::Unregister<IStoreProductViewsProvider>(*this);
}

void StoreProductViewRegistry::AddViewForProduct(ProductViewPtr view)
{
    // Must come before the insertion: otherwise the next look-up could notice a new catalogue and
    // throw the added view away.
    FollowCatalogue();
    if (view && !view->viewId.empty())
        viewById.emplace(view->viewId, view);
}

ProductViewPtr StoreProductViewRegistry::GetViewForStoreProduct(const std::string& id)
{
    FollowCatalogue();
    return Json::ValueOr(viewById, id);
}

void StoreProductViewRegistry::FollowCatalogue()
{
    const auto* catalogue = ServiceLocator::Get<IStoreProvider>();
    if (!catalogue)
        return;
    // The language counts as well, because a view holds texts that were already translated when it
    // was made.
    const std::pair now(catalogue->Revision(), Tzor::Client::Neighbour<Tzor::Client::ILanguage>().Locale());
    // `madeFor` is updated before the views are made, since AddViewForProduct calls this method
    // again. That inner call then finds nothing new and returns, where it would otherwise recurse
    // without end.
    if (std::exchange(madeFor, now) == now)
        return;
    viewById.clear();
    // The first view with an id stays, so a product wins over a shop item with the same id.
    for (const auto& product : catalogue->Products())
        AddViewForProduct(std::make_shared<StoreProductView>(*product));
    if (const auto* shop = catalogue->PrismShop())
        for (const PrismShopItem& item : shop->products)
            AddViewForProduct(std::make_shared<StoreProductView>(item));
}

} // namespace Krel::UI
