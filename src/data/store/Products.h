#pragma once
// Reads the store's records: offers, their contents, and what is free.

#include "data/gamedata/Consumables.h"
#include "model/store/ChestData.h"
#include "model/store/Product.h"

#include <memory>
#include <optional>
#include <string>

namespace Tzor::Client::Model {

// Anything that can be bought, as screens show it.
struct GenericProduct
{
    std::string id;
    std::string itemId; // id of the first item in the product; empty if it holds nothing
    float price = 0;
    Consumables::Types currencyType{};
    Consumables::Types consumableType = Consumables::Types::ABILITY;
};

GenericProduct MakeGenericProduct(const Product& product);
GenericProduct MakeGenericProduct(const PrismShopItem& item);

// The product's row of the current game data, valid until the game data is replaced. Null if it has none.
const Gamedata::CatalogData* GetCatalogData(const Product& product);

bool IsIAP(const Product& product); // paid with real money
bool IsSubscriptionActive(const Product& product);
int SubscriptionDaysRemaining(const Product& product);

// The product that a sale offers at a lower price. Null if there is none, or if the platform's store doesn't know it.
std::shared_ptr<Product> GetOriginalProduct(Product& sale);

// The gifts that the buyer's guild gets with the offer; null if there are none. Every call returns the same list.
std::shared_ptr<const std::vector<ProductDrop>> GetGuildGifts(Product& product);

std::optional<ChestData> GetChestDataForProduct(const Product& product); // none if it is no chest

int GetTotal(const ProductTokens& tokens);
void ForceRemoveToken(ProductTokens& tokens); // counts a token as used before the server does

// The item, card or type that the drop is shown as. If game data doesn't know it, the first function returns nothing,
// and the second a consumable without name and icon.
std::optional<Gamedata::Consumable> MakeConsumable(const ProductDrop& drop);
Gamedata::Consumable ToConsumable(const ProductDrop& drop);

// How the store shows the drop: the end of a template's name, such as "card_bundle".
std::string GetLayout(const ProductDrop& drop);

} // namespace Tzor::Client::Model
