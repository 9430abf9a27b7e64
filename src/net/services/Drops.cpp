/*
 * Converts a gift's items to typed drops, and passes the cards and recipes among drops on to the
 * neighbours that keep them.
 */
#include "net/services/Drops.h"

#include "engine/Log.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IGameItems.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/IProducts.h"

namespace Tzor::Client {

std::vector<Model::ProductDrop> GetGiftDrops(const Model::Gift& gift)
{
    std::vector<Model::ProductDrop> drops;
    // Items of unknown type are logged and left out, so the result can be shorter than the gift's
    // list.
    for (const Model::GiftItem& item : gift.items)
        if (const auto type = Neighbour<IGameItems>().TypeOf(item.key); type != Consumables::Types::NONE)
            drops.push_back({.type = type, .key = item.key, .quantity = item.quantity});
        else
            Engine::LogWarning("gift {} holds the unknown item {}", gift.uid, item.key);
    return drops;
}

void UpdateClientWithDrops(const std::vector<Model::ProductDrop>& drops)
{
    // Sums quantities by key: drops of 2 and 1 of the same card become one entry of 3. Drops of
    // other types are passed over here.
    std::map<std::string, int> cards, recipes;
    for (const Model::ProductDrop& drop : drops) {
        if (drop.type == Consumables::Types::CARD)
            cards[drop.key] += drop.quantity;
        else if (drop.type == Consumables::Types::RECIPE)
            recipes[drop.key] += drop.quantity;
    }
    if (!cards.empty())
        Neighbour<ICards>().UpdateCardAmounts(cards);
    if (!recipes.empty()) {
        Neighbour<IProducts>().UpdateProductsWithRecipes(recipes);
        Neighbour<IInventory>().UpdateInventoryRecipes(recipes);
    }
}

} // namespace Tzor::Client
