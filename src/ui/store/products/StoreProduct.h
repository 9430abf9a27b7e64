#pragma once
// An offer as the store's cells and checkouts hold it: a product of the catalogue, or an item of the card shop. Each
// rebuild of the store makes new offers. An old one that a checkout still holds stays valid, but is no longer updated.

#include "engine/Math.h"
#include "model/store/Product.h"
#include "model/store/Section.h"

#include <functional>

namespace Krel::UI {

using Tzor::Client::Model::PrismShopItem;
using Tzor::Client::Model::Product;
using Tzor::Client::Model::ProductDrop;
using Tzor::Client::Model::Section;
using ConsumableType = Tzor::Client::Consumables::Types;

enum class StoreProductAvailability
{
    AVAILABLE,
    SOLD_OUT,
    MAX_STACK,
    SUBSCRIPTION_ACTIVE,
};

struct StoreProduct;
using StoreProductPtr = std::shared_ptr<StoreProduct>;

struct StoreProduct
{
    explicit StoreProduct(std::shared_ptr<Product> source);
    explicit StoreProduct(const PrismShopItem& item);

    std::string id; // the id of the product, or of the card that the item sells
    std::string viewId;
    float price = 0;
    ConsumableType priceType{};
    std::string originalPrice; // the price before the sale, as shown; empty without a sale
    std::vector<ProductDrop> contents;
    double expiresAt = 0; // UTC seconds; 0 if the offer has no end
    StoreProductAvailability active = StoreProductAvailability::AVAILABLE;

    // Exactly one of these is set.
    std::shared_ptr<Product> product;
    std::optional<PrismShopItem> shopItem;

    // The store sets these two. `position` is the tapped cell's, in world coordinates.
    Section sectionType = Section::NONE;
    std::function<void(const StoreProductPtr&, glm::vec3 position)> buyAction;
};

bool HasMaxStack(const std::string& cardId); // whether the player has as many copies as they can keep

} // namespace Krel::UI
