/*
 * Finds random packs and offer variants by combining the store's products with the catalog rows of
 * the game data. The first two functions start from the store's products and return rows;
 * GetProductsForGachaPack goes the other way, from the rows with a pack's id to products.
 */
#include "extras/store/Gacha.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/store/Products.h"

namespace Krel {

using namespace Tzor::Client;

std::vector<const CatalogData*> GetGachaCatalogsForID(const ProductsManager& store, const std::string& packId)
{
    std::vector<const CatalogData*> rows;
    // A product without a catalog row is skipped.
    for (const ProductsManager::ProductPtr& product : store.FilterByCategory(ProductsManager::ProductCategory::GACHA))
        if (const CatalogData* row = GetCatalogData(*product); row && row->id == packId)
            rows.push_back(row);
    return rows;
}

std::vector<const CatalogData*> GetUniqueGachaPacks(const ProductsManager& store)
{
    std::vector<const CatalogData*> packs;
    // Several products can share a pack id; the first row found stands for the pack, so the
    // store's order decides.
    for (const ProductsManager::ProductPtr& product : store.FilterByCategory(ProductsManager::ProductCategory::GACHA))
        if (const CatalogData* row = GetCatalogData(*product);
            row && !std::ranges::count(packs, row->id, &CatalogData::id))
            packs.push_back(row);
    return packs;
}

ProductsManager::ProductList GetProductsForGachaPack(const ProductsManager& store, const CatalogData& pack)
{
    ProductsManager::ProductList list;
    // Without game data the list stays empty; rows whose product the store doesn't know are left
    // out.
    if (const auto gamedata = Gamedata::CurrentGamedata())
        for (const CatalogData* row : Gamedata::FindMultipleByPK(gamedata->catalog, pack.id))
            if (const ProductsManager::ProductPtr product = store.GetOriginalProductById(row->productId))
                list.push_back(product);
    return list;
}

ProductsManager::ProductPtr GetSplitProductById(const ProductsManager& store, const std::string& id)
{
    // The order is a priority: the plain id wins over its variants, and "_split" over "_split_a"
    // and "_split_b".
    for (const char* suffix : {"", "_split", "_split_a", "_split_b"})
        if (const ProductsManager::ProductPtr product = store.GetOriginalProductById(id + suffix))
            return product;
    return nullptr;
}

} // namespace Krel
