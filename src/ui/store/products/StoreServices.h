#pragma once
// The store's services for other screens, in the service registry. IStoreProductViewsProvider is there from start-up
// on, the other two only while the store's page exists and is unlocked, so callers check for null.

#include "ui/store/products/StoreProductView.h"

#include <map>

namespace Krel::UI {

class IStoreProductViewsProvider
{
public:
    virtual ~IStoreProductViewsProvider() = default;

    virtual void AddViewForProduct(ProductViewPtr view) = 0; // ignored if its id is empty or already has a view
    virtual ProductViewPtr GetViewForStoreProduct(const std::string& id) = 0; // null if no view has this id
};

// What a bundle promises besides its chest.
struct GuaranteedItems
{
    int softCurrency = 0;
    int hardCurrency = 0;
    std::map<std::string, int> cards{};
    std::map<std::string, int> tickets{}; // how many of each ticket, by its token id
};

// Shows drops that the server has already given the player. They fly from the cell that was tapped last.
class IStoreDropHandler
{
public:
    virtual ~IStoreDropHandler() = default;

    virtual void ShowDropsReceived(const std::vector<ProductDrop>& drops) = 0;
    // Reveals the drops out of the chest with this id, except for the guaranteed items, which fly afterwards.
    virtual void ShowDropsReceived(std::vector<ProductDrop> drops, const std::string& chestId,
                                   const GuaranteedItems& guaranteed) = 0;
};

class IStoreRefresher
{
public:
    virtual ~IStoreRefresher() = default;

    // Whether the store is to be fetched again. The fetch follows within a second and resets this.
    virtual bool RefreshStore() const = 0;
    virtual void SetRefreshStore(bool refresh) = 0;
};

} // namespace Krel::UI
