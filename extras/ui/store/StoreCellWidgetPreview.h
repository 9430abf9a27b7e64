#pragma once
// For work on the store's templates without a server. Only unfinished templates have these components.

#include "engine/scene/Component.h"
#include "store/IStoreProvider.h"

namespace Krel::UI {

// Fills the cell on its object with a product of the catalogue or with its own product.
class StoreCellWidgetPreview : public Engine::Component
{
public:
    bool useMockProduct = false;
    std::string productId;
    Tzor::Client::Model::Product product; // shown with useMockProduct, or if the catalogue has no product of that id

    void Refresh();

    template <class F> static void Fields(F& f)
    {
        f("useMockProduct", &StoreCellWidgetPreview::useMockProduct);
        f("productId", &StoreCellWidgetPreview::productId);
        f("product", &StoreCellWidgetPreview::product);
        f.Method("Refresh", &StoreCellWidgetPreview::Refresh);
    }

private:
    void OnStart() override { Refresh(); }
};

// Replaces ProductsManager, unless that has registered first. Reads the products from the text resource "products", the
// JSON of a StoreResponse. The card shop is empty.
class TestProducts : public Engine::Component, public IStoreProvider
{
public:
    Tzor::Client::Model::Products Products() const override { return products; }
    const Tzor::Client::Model::PrismShop* PrismShop() const override { return &prismShop; }
    int Revision() const override { return revision; }
    void GetStore(Tzor::Client::Done onComplete) override;
    void RegisterOnGetStoreComplete(const Engine::Listener<>&) override {} // the listeners are never called
    void UnregisterOnGetStoreComplete(const Engine::Listener<>&) override {}

private:
    void OnCreate() override;
    void OnDestroy() override;

    Tzor::Client::Model::Products products;
    Tzor::Client::Model::PrismShop prismShop;
    int revision = 0;
};

} // namespace Krel::UI
