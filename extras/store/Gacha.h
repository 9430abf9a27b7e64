#pragma once
// Packs of random heroes, and offers in several variants, which the stores of our other games sell.

#include "model/gamedata/Store.h"
#include "store/ProductsManager.h"

namespace Krel {

using Tzor::Client::Gamedata::CatalogData;

// Rows of the current game data: valid until that is replaced.
std::vector<const CatalogData*> GetGachaCatalogsForID(const ProductsManager& store, const std::string& packId);
std::vector<const CatalogData*> GetUniqueGachaPacks(const ProductsManager& store);
ProductsManager::ProductList GetProductsForGachaPack(const ProductsManager& store, const CatalogData& pack);

// The variant of the offer that the server has chosen for this player. Null if there is none.
ProductsManager::ProductPtr GetSplitProductById(const ProductsManager& store, const std::string& id);

} // namespace Krel
