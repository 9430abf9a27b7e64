/*
 * Looks things up in the game's tables and the player's inventory by id, type, level or the start
 * of an id. A lookup that fails gives an empty result or a fallback type rather than an error.
 * Many results point into the loaded tables, so those have to outlive them.
 */
#include "extras/data/Lookups.h"
#include "data/gamedata/Gamedata.h"
#include "extras/data/Characters.h"
#include "extras/data/FontCharacters.h"
#include "extras/data/QuestData.h"
#include "json/Json.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using testing::ElementsAre;

TEST(LookupsTest, ContentsOfTheCatalogueMayComeAsText)
{
    const auto contents = [](Json::Value value) { return GetProductContents({.productContents = std::move(value)}); };
    EXPECT_FALSE(contents(nullptr));
    EXPECT_FALSE(contents(""));
    EXPECT_FALSE(contents("[{"));
    // An empty list is still a list, unlike null, empty text or broken text, which give no result
    // at all.
    EXPECT_TRUE(contents(boost::json::array())->empty());
    EXPECT_EQ(contents(R"([{"id": "a"}, {"id": "b"}])")->back().id, "b");
    // The number 3 arrives as text.
    EXPECT_EQ(contents({{{"id", "a"}, {"value", 3}}})->front().value, "3");
}

TEST(LookupsTest, RowsAreFoundByWhatTheySay)
{
    const auto gamedata = LoadGamedata(R"({
        "cards": {"pk": "id", "items": [{"id": "keep", "t": 3}, {"id": "knight", "t": 0, "d": 2017010112},
                                         {"id": "spire", "t": 3}]},
        "chatrooms": {"items": [{"id": "world"}, {"id": "r1", "priv": 1}, {"id": "guild", "priv": 2}]},
        "guildexperience": {"items": [{"level": 1, "exp_tot": 10}, {"level": 2, "exp_tot": 30}]},
        "telemetry": {"pk": "id", "items": [{"id": "net", "e_id": "never"}, {"id": "net", "e_id": "always", "freq": 1000}]}
    })");
    // Only the room with "priv" 1 gets the user's id appended, which makes it a room for each
    // user.
    EXPECT_THAT(GetRoomIds(*gamedata, "u7"), ElementsAre("world", "r1_u7", "guild"));
    // The first level whose total isn't below the experience counts: 11 is past 10 but within 30.
    // Above the last total there is no level.
    EXPECT_EQ(FindGuildLevelByXP(*gamedata, 11)->level, 2);
    EXPECT_FALSE(FindGuildLevelByXP(*gamedata, 31));
    // Both rows share the id "net", so the event id has to match as well. The row without a
    // frequency stays off.
    EXPECT_TRUE(IsTelemetryEnabled(*gamedata, "net", "always"));
    EXPECT_FALSE(IsTelemetryEnabled(*gamedata, "net", "never"));
    EXPECT_THAT(GetAvailableCardKeys(*gamedata), ElementsAre("keep", "spire"));
    EXPECT_THAT(GetCardsByType(*gamedata, gamedata->cards.items[0].cardType),
                ElementsAre(&gamedata->cards.items[0], &gamedata->cards.items[2]));
    // The order is that of the ids asked for, not of the table, and unknown ids are dropped.
    EXPECT_THAT(GetDataByIds(gamedata->cards, {"spire", "gone", "keep"}),
                ElementsAre(&gamedata->cards.items[2], &gamedata->cards.items[0]));
}

TEST(LookupsTest, AnythingThatIsOwnedHasAKind)
{
    using namespace Tzor::Client::Consumables;
    const auto gamedata = LoadGamedata(R"({
        "items": {"pk": "id", "items": [{"id": "gold", "type": 6}]},
        "evolution": {"pk": "id", "items": [{"id": "egg", "next_id": "bird"},
                                            {"id": "bird", "chr_req_items": [{"k": "gold", "v": 5}]}]}
    })");
    // Here an unknown id keeps its place as null, so results still line up with the ids.
    const auto found = FindItems(*gamedata, {"gone", "gold"});
    ASSERT_EQ(found.size(), 2u);
    EXPECT_FALSE(found[0]);
    EXPECT_TRUE(found[1] && IsCurrency(found[1]->type));
    EXPECT_FALSE(IsCurrency(Types::PRISM_CURRENCY));
    EXPECT_EQ(GetType(24), Types::CARD);
    EXPECT_EQ(GetType(5), Types::SOFT_CURRENCY) << "no type has this number";
    for (const auto& [type, icon] : {std::pair(Types::GEM, "Gem"), {static_cast<Types>(5), "SoftCurrency"}})
        EXPECT_TRUE(
            Tzor::Client::Model::GetCurrencyIconPath({.currencyType = type}).ends_with(std::string("/") + icon));

    // The tuple holds references, so both names stand for the rows in the table itself.
    const auto& [egg, bird] = std::tie(gamedata->evolution.items[0], gamedata->evolution.items[1]);
    // The requirements belong to the stage being reached: the egg needs what the bird lists. The
    // bird has no next stage, so its own list doesn't count.
    EXPECT_EQ(GetNextEvoCharacterRequiredItems(*gamedata, egg)->at(0).key, "gold");
    EXPECT_FALSE(GetNextEvoCharacterRequiredItems(*gamedata, bird));

    const auto quest = Json::Parse<QuestData>(R"({"id": "q", "value": 3, "rewards": [{"k": "gold", "v": 7},
                                                                                     {"k": "gone", "v": 1}]})");
    // A reward whose id is in no table is left out.
    ASSERT_EQ(quest.Rewards(*gamedata).size(), 1u);
    EXPECT_EQ(quest.Rewards(*gamedata)[0].quantity, 7);
}

TEST(LookupsTest, TheFirstItemWithTheStartOfAnIdCounts)
{
    using namespace Tzor::Client::Model;
    const Inventory inventory{.gems = {{.id = "ruby", .quantity = 1}},
                              .recipes = {{.id = "potion_map", .quantity = 2}},
                              .potions = {{.id = "potion_blue", .quantity = 3}}};
    // "potion" fits both a recipe and a potion. The result of 3 shows that potions are searched
    // before recipes, and that quantities aren't added up. The longer "potion_m" fits just the
    // recipe.
    for (const auto& [start, quantity] : {std::pair("potion", 3), {"potion_m", 2}, {"r", 1}, {"gold", 0}})
        EXPECT_EQ(GetAnyQuantity(inventory, start), quantity) << start;
}

TEST(LookupsTest, AFontNeedsEachCharacterOnce)
{
    LocalizationWrapper texts;
    texts.items = {{.text = "Été"}, {.text = "été 火é"}};
    // Characters come in the order they first appear. Capital and small letters count separately,
    // and those of several bytes stay whole.
    EXPECT_EQ(GetUniqueCharacters(texts), "Été 火");
}
