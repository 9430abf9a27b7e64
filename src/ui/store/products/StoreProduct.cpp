/*
 * Builds an offer from either of its two sources and decides at that moment whether it is sold out
 * or the player's stack is full. The result is a snapshot: later changes to the player's cards
 * show up only in a newly built offer.
 */
#include "ui/store/products/StoreProduct.h"

#include "data/gamedata/CardLevels.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/ICards.h"
#include "store/ProductsManager.h"
#include "ui/cards/CardRules.h"

namespace Krel::UI {

using namespace Tzor::Client;

// Members are set in the order of their declaration, and `product` comes after those read from
// `source`, so the move does no harm. The body has to use `product`, because `source` is null by
// then.
StoreProduct::StoreProduct(std::shared_ptr<Product> source)
    : id(source->id), viewId(id), price(source->price), priceType(source->currencyType),
      contents(source->featuredItems), expiresAt(source->expiresAt), product(std::move(source))
{
    if (const auto original = Model::GetOriginalProduct(*product))
        originalPrice = ProductsManager::FormatPrice(*original);
    if (product->bought)
        active = StoreProductAvailability::SOLD_OUT;
}

StoreProduct::StoreProduct(const PrismShopItem& item)
    : id(item.key), viewId(id), price(static_cast<float>(item.price)), priceType(ConsumableType::SOFT_CURRENCY),
      shopItem(item)
{
    // Sold out takes precedence, so the stack is not even looked up then.
    if (item.maxQuantity < 1)
        active = StoreProductAvailability::SOLD_OUT;
    else if (HasMaxStack(id))
        active = StoreProductAvailability::MAX_STACK;
}

bool HasMaxStack(const std::string& cardId)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const auto card = Neighbour<ICards>().GetUserCardById(cardId);
    const CardModelPtr model = CardRules::Find(cardId);
    // If the game data, the player's card or its model is missing, the stack counts as not full.
    return gamedata && card && model && Gamedata::IsMaxStack(*gamedata, card->level, card->accumulated, model->rarity);
}

} // namespace Krel::UI
