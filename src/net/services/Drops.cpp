#include "net/services/Drops.h"

#include "foundation/Neighbour.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/IProducts.h"

namespace Tzor::Client {

void UpdateClientWithDrops(const std::vector<Model::ProductDrop>& drops)
{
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
