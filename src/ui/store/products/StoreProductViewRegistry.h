#pragma once
// The registry behind StoreProductView::GetStoreProductViewForKey. It exists from the start of the game to its end. It
// follows the catalogue by itself: the first look-up after a change replaces all views.

#include "engine/scene/Component.h"
#include "ui/store/products/StoreServices.h"

namespace Krel::UI {

class StoreProductViewRegistry : public Engine::Component, public IStoreProductViewsProvider
{
public:
    void AddViewForProduct(ProductViewPtr view) override;
    ProductViewPtr GetViewForStoreProduct(const std::string& id) override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void FollowCatalogue();

    std::map<std::string, ProductViewPtr> viewById;
    std::optional<std::pair<int, std::string>> madeFor; // the catalogue's revision, and the language
};

} // namespace Krel::UI
