/*
 * Matches the products in a store with a game data catalogue to find the packs on offer and the
 * product variants shown to the player. The fixture acts as the game data provider and registers
 * itself with the service locator, where code under test can find it. Products and catalogue are
 * listed in different orders on purpose of comparison, so the expected lists also show which of
 * the two a function follows.
 */
#include "extras/store/Gacha.h"

#include "data/gamedata/Gamedata.h"
#include "engine/device/Preferences.h"
#include "engine/scene/World.h"
#include "foundation/ServiceLocator.h"
#include "net/client/ClientManager.h"

#include <gmock/gmock.h>

namespace Krel {

using Tzor::Trevane::Services::IGamedataProvider;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

// A catalogue with two packs of heroes. The first is sold singly or in tens.
struct GachaTest : testing::Test, IGamedataProvider
{
    // Members are built in this order, and core needs the world. The client is added to core
    // before the store.
    Engine::Preferences preferences;
    Engine::World world;
    Engine::SceneObject& core = world.Create("Core");
    Tzor::Client::ClientManager& client = core.Add<Tzor::Client::ClientManager>();
    ProductsManager& store = core.Add<ProductsManager>();

    GachaTest()
    {
        // The provider is registered before the products are handed over, so game data is within
        // reach from then on. The tables are ready by now, as members are built before the
        // constructor's body runs.
        ServiceLocator::Register<IGamedataProvider>(*this);
        ProductsManager::ProductList list;
        for (const auto& [id, category] : {std::pair("heroes_10", "GACHA"),
                                           {"elves_1", "GACHA"},
                                           {"heroes_1", "GACHA"},
                                           {"unlisted", "GACHA"},
                                           {"gold", "ESSENCE"},
                                           {"offer_split_b", "SPECIALS"},
                                           {"deal_split", "SPECIALS"},
                                           {"deal_split_a", "SPECIALS"}})
            list.push_back(
                std::make_shared<ProductsManager::Product>(ProductsManager::Product{.id = id, .category = category}));
        store.UpdateProducts(list);
    }
    // The locator outlives the fixture, so leaving it registered would give the next test a
    // dangling provider.
    ~GachaTest() override { ServiceLocator::Unregister<IGamedataProvider>(*this); }

    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> Gamedata() const override { return tables; }
    bool Initialized() const override { return true; }

    // "heroes_100" is in the catalogue but not in the store, and "unlisted" is in the store but
    // not here. Neither may turn up in a result.
    const std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> tables =
        Tzor::Client::Gamedata::LoadGamedata(R"({"catalog": {"pk": "id", "items": [
            {"id": "heroes", "product_id": "heroes_1"}, {"id": "gold", "product_id": "gold"},
            {"id": "heroes", "product_id": "heroes_10"}, {"id": "heroes", "product_id": "heroes_100"},
            {"id": "elves", "product_id": "elves_1"}]}})");
};

// Takes a pointer to a member, so that one helper serves catalogue entries and products alike.
// Each ID is followed by a space, the last one too.
template <class List> std::string Ids(const List& list, auto id)
{
    std::string ids;
    for (const auto& entry : list)
        ids += std::invoke(id, *entry) + " ";
    return ids;
}

} // namespace

TEST_F(GachaTest, APackIsOfferedOnceWithAllThatSellIt)
{
    const auto packs = GetUniqueGachaPacks(store);
    // The packs come in the order of the store. "heroes_10" brings in heroes, and "heroes_1" adds
    // nothing new. Gold is in both lists but its category isn't GACHA.
    EXPECT_EQ(Ids(packs, &CatalogData::id), "heroes elves ");
    // Stops the test here, since front() of an empty list is undefined.
    ASSERT_FALSE(packs.empty());
    // The entries follow the store, where the ten-pack stands first, while the products below
    // follow the catalogue, which starts with the single one.
    EXPECT_EQ(Ids(GetGachaCatalogsForID(store, "heroes"), &CatalogData::productId), "heroes_10 heroes_1 ");
    EXPECT_EQ(Ids(GetProductsForGachaPack(store, *packs.front()), &ProductsManager::Product::id),
              "heroes_1 heroes_10 ");
}

TEST_F(GachaTest, ThePlayerSeesTheVariantThatTheServerOffers)
{
    // An exact ID wins for gold. The others are found by their ID plus "_split", with or without a
    // further suffix. For "deal" two products would fit, and the one listed first is returned.
    for (const auto& [id, variant] : {std::pair("gold", "gold"), {"offer", "offer_split_b"}, {"deal", "deal_split"}}) {
        const auto product = GetSplitProductById(store, id);
        EXPECT_EQ(product ? product->id : "", variant);
    }
    EXPECT_FALSE(GetSplitProductById(store, "none"));
}

} // namespace Krel
