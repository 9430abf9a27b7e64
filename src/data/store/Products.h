#pragma once
// What the records of the store mean: offers, their contents and free entries.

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
    std::string itemId; // of the first thing that it holds; empty if it holds nothing
    float price = 0;
    Consumables::Types currencyType{};
    Consumables::Types consumableType = Consumables::Types::ABILITY;
};

GenericProduct MakeGenericProduct(const Product& product);
GenericProduct MakeGenericProduct(const PrismShopItem& item);

// Its row of the current game data, valid until that is replaced. Null if it has none.
const Gamedata::CatalogData* GetCatalogData(const Product& product);

bool IsIAP(const Product& product); // paid with real money
bool IsSubscriptionActive(const Product& product);
int SubscriptionDaysRemaining(const Product& product);

// What a sale is a cheaper form of. Null if there is none, or the platform's store doesn't know it.
std::shared_ptr<Product> GetOriginalProduct(Product& sale);

// What the guild gets when somebody buys the offer, always the same list; null if the guild gets nothing.
std::shared_ptr<const std::vector<ProductDrop>> GetGuildGifts(Product& product);

std::optional<ChestData> GetChestDataForProduct(const Product& product); // none if it is no chest

int GetTotal(const ProductTokens& tokens);
void ForceRemoveToken(ProductTokens& tokens); // one was used

// The drop as its item, card or type is shown. None if game data doesn't know it.
std::optional<Gamedata::Consumable> MakeConsumable(const ProductDrop& drop);
std::string GetLayout(const ProductDrop& drop); // ends the name of the template that shows it in the store

} // namespace Tzor::Client::Model
