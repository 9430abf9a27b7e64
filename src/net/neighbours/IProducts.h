#pragma once
// The store's products and the billing of the phone's platform.

#include "model/store/Product.h"
#include "net/requests/Answer.h"

#include <map>
#include <string>

namespace Tzor::Client {

class IProducts
{
public:
    virtual ~IProducts() = default;

    // The chests that can be won in battles.
    virtual Model::Products GetBattleChests() const { return {}; }

    // Null if the store has no such product. GetProductById prefers a sale of the product.
    virtual std::shared_ptr<Model::Product> GetProductById(const std::string& /*id*/) const { return nullptr; }
    virtual std::shared_ptr<Model::Product> GetOriginalProductById(const std::string& /*id*/) const { return nullptr; }

    virtual void ResetIAPCallback() {}
    virtual void GetProductsAndPrismShop(Done callback) { callback(ResponseError::Aborted()); }
    virtual void ValidateOldReceipts() {}                                                    // of unconfirmed purchases
    virtual void UpdateProductsWithRecipes(const std::map<std::string, int>& /*amounts*/) {} // recipes won, by id
};

class IBilling
{
public:
    virtual ~IBilling() = default;

    virtual void Initialize(const std::string& /*key*/) {} // with the key that the server sends
    virtual bool IsBillingInitialized() const { return false; }
};

} // namespace Tzor::Client
