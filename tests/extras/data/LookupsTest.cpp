#include "extras/data/Lookups.h"
#include "data/gamedata/Gamedata.h"
#include "extras/data/FontCharacters.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using testing::ElementsAre;

TEST(LookupsTest, ContentsOfTheCatalogueMayComeAsText)
{
    const auto contents = [](Json::Value value) { return GetProductContents({.productContents = std::move(value)}); };
    EXPECT_FALSE(contents(nullptr));
    EXPECT_FALSE(contents(""));
    EXPECT_FALSE(contents("[{"));
    EXPECT_TRUE(contents(boost::json::array())->empty());
    EXPECT_EQ(contents(R"([{"id": "a"}, {"id": "b"}])")->back().id, "b");
    EXPECT_EQ(contents({{{"id", "a"}, {"value", 3}}})->front().value, "3");
}

TEST(LookupsTest, RowsAreFoundByWhatTheySay)
{
    const auto gamedata = LoadGamedata(R"({
        "cards": {"pk": "id", "items": [{"id": "keep", "t": 3}, {"id": "knight", "t": 0}, {"id": "spire", "t": 3}]},
        "chatrooms": {"items": [{"id": "world"}, {"id": "r1", "priv": 1}, {"id": "guild", "priv": 2}]},
        "guildexperience": {"items": [{"level": 1, "exp_tot": 10}, {"level": 2, "exp_tot": 30}]},
        "telemetry": {"pk": "id", "items": [{"id": "net", "e_id": "never"}, {"id": "net", "e_id": "always", "freq": 1000}]}
    })");
    EXPECT_THAT(GetRoomIds(*gamedata, "u7"), ElementsAre("world", "r1_u7", "guild"));
    EXPECT_EQ(FindGuildLevelByXP(*gamedata, 11)->level, 2);
    EXPECT_FALSE(FindGuildLevelByXP(*gamedata, 31));
    EXPECT_TRUE(IsTelemetryEnabled(*gamedata, "net", "always"));
    EXPECT_FALSE(IsTelemetryEnabled(*gamedata, "net", "never"));
    EXPECT_THAT(GetCardsByType(*gamedata, gamedata->cards.items[0].cardType),
                ElementsAre(&gamedata->cards.items[0], &gamedata->cards.items[2]));
    EXPECT_THAT(GetDataByIds(gamedata->cards, {"spire", "gone", "keep"}),
                ElementsAre(&gamedata->cards.items[2], &gamedata->cards.items[0]));
}

TEST(LookupsTest, AFontNeedsEachCharacterOnce)
{
    LocalizationWrapper texts;
    texts.items = {{.text = "Été"}, {.text = "été 火é"}};
    EXPECT_EQ(GetUniqueCharacters(texts), "Été 火");
}
