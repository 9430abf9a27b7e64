/*
 * Fills a store cell with a product and provides a catalogue read from a text resource. The two
 * classes meet only in the ServiceLocator: TestProducts registers there before it loads, and a
 * preview asks for whichever provider is registered when it starts or is refreshed.
 */
#include "extras/ui/store/StoreCellWidgetPreview.h"

#include "assets/AssetLibrary.h"
#include "assets/AssetLoader.h"
#include "data/gamedata/ReadPayload.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ServiceLocator.h"
#include "ui/store/cells/StoreTiles.h"

namespace Krel::UI {

using Tzor::Trevane::Services::ServiceLocator;

static const Engine::ComponentClasses<StoreCellWidgetPreview, TestProducts> storePreviewClasses;

void StoreCellWidgetPreview::Refresh()
{
    // A copy, so later edits of the field show only after the next Refresh.
    auto shown = std::make_shared<Product>(product);
    if (const auto* catalogue = ServiceLocator::Get<IStoreProvider>(); catalogue && !useMockProduct) {
        const auto products = catalogue->Products();
        if (const auto found = std::ranges::find(products, productId, &Product::id); found != products.end())
            shown = *found;
    }
    StoreProductView::AddStoreProductViewForKey(std::make_shared<StoreProductView>(*shown));
    if (auto* cell = Object().Get<StoreBaseCellController>())
        cell->Init(std::make_shared<StoreProduct>(shown));
}

void TestProducts::OnCreate()
{
    ServiceLocator::Register<IStoreProvider>(*this);
    GetStore({});
}

void TestProducts::OnDestroy()
{
    ServiceLocator::Unregister<IStoreProvider>(*this);
}

void TestProducts::GetStore(Tzor::Client::Done onComplete)
{
    using namespace Tzor::Client;
    const auto file = Engine::Resources::Load<Engine::TextAsset>("products");
    // A missing file counts as empty text. If no products can be read, the list becomes empty
    // instead of keeping its former entries, and the revision still rises.
    const auto store = Gamedata::ReadPayload<Model::StoreResponse>(Json::Value(file ? file->bytes : ""), "products");
    products = store && store->products ? *store->products : Model::Products();
    ++revision;
    if (onComplete)
        onComplete({});
}

} // namespace Krel::UI
