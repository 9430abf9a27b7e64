// How products become views, prices and layouts, and which drops of a bundle come from its chest.

#include "engine/scene/World.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/products/ChestBundles.h"
#include "ui/store/products/StoreProductViewRegistry.h"

#include <gmock/gmock.h>

namespace Krel::UI {

namespace {

constexpr ConsumableType GOLD = ConsumableType::SOFT_CURRENCY;
constexpr ConsumableType DEW = ConsumableType::HARD_CURRENCY;
constexpr ConsumableType CARD = ConsumableType::CARD;

// The default payload is the empty one, so an offer made without it takes its values from the
// drops and the name set here.
std::shared_ptr<Product> MakeOffer(std::string id, std::vector<ProductDrop> items, std::string_view payload = "")
{
    return std::make_shared<Product>(Product{
        .id = std::move(id), .name = "name", .featuredItems = std::move(items), .payload = Json::Value(payload)});
}

// Keeps the order of the drops and ends each with a space, so a comparison checks order as well as
// content. The type is not printed.
std::string ListDrops(const std::vector<ProductDrop>& drops)
{
    std::string text;
    for (const ProductDrop& drop : drops)
        text += fmt::format("{}:{} ", drop.key, drop.quantity);
    return text;
}

} // namespace

TEST(StoreRules, APayloadOverridesOnlyWhatItSays)
{
    const std::vector<ProductDrop> gold{{.type = GOLD, .quantity = 500}};
    // None of these may change the view: an empty payload, a zero quantity with an empty name, and
    // an array where an object is expected.
    for (const char* payload : {"", R"({"qty": 0, "NameLoc": ""})", "[1]"}) {
        const StoreProductView view(*MakeOffer("a", gold, payload));
        EXPECT_EQ(view.quantity, 500) << payload;
        EXPECT_EQ(view.nameLoc, "name") << payload;
        // Here -1 means that no league was given. Zero is a real league, so unlike a zero quantity
        // it must override, as checked below.
        EXPECT_EQ(view.league, -1) << payload;
    }
    const StoreProductView view(*MakeOffer("a", gold, R"({"qty": 3, "NameLoc": "x", "league": 0, "bonus": ["+5%"]})"));
    EXPECT_EQ(view.quantity, 3);
    EXPECT_EQ(view.nameLoc, "x");
    EXPECT_EQ(view.league, 0);
    EXPECT_EQ(view.consumableType, GOLD);
    EXPECT_THAT(view.bonusLabel, testing::ElementsAre("+5%"));
}

TEST(StoreRules, TheContentsOfABundleGetViewsAndAreGuaranteedBesideItsChest)
{
    // The registry has to exist before the first offer, because views are added and looked up
    // through static calls that are not handed a world.
    Engine::World world;
    world.Create("Core").Add<StoreProductViewRegistry>();
    // Registers the view before wrapping the product, so later bundles can refer to the product by
    // its id.
    const auto offer = [](std::shared_ptr<Product> product) {
        StoreProductView::AddStoreProductViewForKey(std::make_shared<StoreProductView>(*product));
        return StoreProduct(product);
    };
    offer(MakeOffer("pouch", {{.type = GOLD, .quantity = 1000}}));
    offer(MakeOffer("pouch", {{.type = DEW, .quantity = 1}}));
    EXPECT_EQ(StoreProductView::GetStoreProductViewForKey("pouch")->quantity, 1000) << "the first view stays";

    // The pouch entries add up to 200 + 50 = 250. Their type comes from the registered pouch view,
    // but the amounts come from the entries, not from that view's 1000. Of the two chests, the
    // last one listed is found.
    const StoreProduct listed = offer(MakeOffer("listed", {{.type = DEW, .quantity = 9}}, R"({"contents": [
        {"k": "chest_a_1", "v": "1"}, {"k": "pouch", "v": "200"}, {"k": "pouch", "v": "50"}, {"k": "chest_b_1", "v": "1"}]})"));
    EXPECT_TRUE(ChestBundles::IsBundle(listed));
    EXPECT_EQ(ChestBundles::FindChestId(listed), "chest_b_1");
    EXPECT_EQ(ChestBundles::GetGuaranteedItems(listed).softCurrency, 250);
    EXPECT_EQ(ChestBundles::GetGuaranteedItems(listed).hardCurrency, 0) << "its contents stand for its drops";

    // Without a contents list the product's own id serves as the chest id, and its drops are the
    // guaranteed items.
    const StoreProduct unlisted =
        offer(MakeOffer("big_chest", {{.type = GOLD, .quantity = 70}, {.type = CARD, .key = "owl", .quantity = 2}}));
    EXPECT_FALSE(ChestBundles::IsBundle(unlisted));
    EXPECT_EQ(ChestBundles::FindChestId(unlisted), "big_chest");
    EXPECT_EQ(ChestBundles::GetGuaranteedItems(unlisted).cards, (std::map<std::string, int>{{"owl", 2}}));
    EXPECT_TRUE(StoreProductView::GetStoreProductViewForKey("SoftCurrency")) << "a drop without a key";
}

TEST(StoreRules, OnlyTheLastDropThatEqualsAGuaranteedItemLeavesTheChest)
{
    // Both gold drops of 500 match, but only the later one is taken. Three owls do not equal the
    // guaranteed two, so they stay.
    std::vector<ProductDrop> drops{{GOLD, "early", 500}, {CARD, "owl", 3},
                                   {CARD, "fox", 2},     {GOLD, "late", 500},
                                   {DEW, "dew", 7},      {ConsumableType::RECIPE, "tournament_token_1", 4},
                                   {GOLD, "none", 0}};
    const auto split = ChestBundles::SplitGuaranteedFromChestDrops(
        drops, {.softCurrency = 500, .cards = {{"owl", 2}, {"fox", 2}}, .tickets = {{"tournament_token_1", 4}}});
    // The split drops come out from the back of the list to the front, while those left in the
    // chest keep their order.
    EXPECT_EQ(ListDrops(split), "tournament_token_1:4 late:500 fox:2 ");
    EXPECT_EQ(ListDrops(drops), "early:500 owl:3 dew:7 none:0 ");
}

TEST(StoreRules, PricesCarryTheirSymbols)
{
    using StoreUtilities::FormatPrice;
    EXPECT_EQ(FormatPrice(GOLD, 1500), "<sprite=\"currency\" index=0>1500");
    EXPECT_EQ(FormatPrice(ConsumableType::PRISM_CURRENCY, 5), "<sprite=\"currency\" index=4>5");
    EXPECT_EQ(FormatPrice(CARD, 5), "5");

    // With no store information the price falls back to the number after a question mark.
    StoreProduct offer(
        std::make_shared<Product>(Product{.currencyType = ConsumableType::IN_APP_PURCHASE, .price = 4.99f}));
    EXPECT_EQ(FormatPrice(offer), "? 4.99");
    // Set on the shared product after the offer was built, so formatting must read it at call
    // time. The store's text is then used unchanged.
    offer.product->productInfo = {.price = "5,49 €"};
    EXPECT_EQ(FormatPrice(offer), "5,49 €");

    // A price of zero alone does not make an offer buyable.
    offer.priceType = ConsumableType::PRISM_CURRENCY;
    offer.price = 0;
    EXPECT_FALSE(StoreUtilities::UserCanBuy(offer));
}

TEST(StoreRules, AnItemsLayoutFollowsItsTypeAndItsId)
{
    // A chest, card or currency type decides the layout whatever the id says, so "chestnut" stays
    // a card. For RECIPE and NONE the id decides, and there a count of 1 gives "chest_single"
    // while 2 gives "chest".
    const std::tuple<ConsumableType, const char*, int, const char*> cases[] = {
        {ConsumableType::CHEST, "box", 1, "chest"},
        {CARD, "chestnut", 1, "card"},
        {GOLD, "gold_chest", 1, "currency"},
        {ConsumableType::RECIPE, "moon_chest_2", 1, "chest_single"},
        {ConsumableType::NONE, "moon_chest_2", 2, "chest"},
        {ConsumableType::RECIPE, "ticket", 1, "currency"}};
    for (const auto& [type, id, count, layout] : cases) {
        StoreProductView view(id);
        view.consumableType = type;
        EXPECT_EQ(StoreUtilities::GetStoreItemLayout(view, count), layout) << id;
    }
}

} // namespace Krel::UI
