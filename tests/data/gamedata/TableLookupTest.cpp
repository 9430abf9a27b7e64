/*
 * Tests the way from a game data document to a typed value: parsing, finding rows by key, reading
 * numbers out of texts, and the constants with their fallbacks. A table names its key column in
 * pk, and tables from LoadGamedata and MakeGamedata can be searched alike. The rows that a search
 * finds are part of the tables, so code that holds one across an update has to go through Keep. A
 * document as a whole is either read or refused with an exception, whereas a single value that
 * can't be read gives way to a default.
 */
#include "data/gamedata/TableLookup.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Progression.h"
#include "foundation/ConstantWrapper.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using testing::ElementsAre;

TEST(TableLookupTest, FindsRowsByTheMemberThatPkNames)
{
    // Keys are written in several ways on purpose: DRAFT is a word for an enum and level 2 a text
    // for a number, yet both are found by their typed value. The unknown table has items of the
    // wrong kind, which must not stop the rest from loading.
    const auto gamedata = LoadGamedata(R"({
        "battlemodes": {"pk": "id", "items": [{"id": 0, "im": 5}, {"id": "DRAFT", "im": 7}]},
        "playerexperience": {"pk": "level", "items": [{"level": 1}, {"level": "2", "exp_req": 40}]},
        "telemetry": {"pk": "id", "items": [{"id": "a", "freq": 1}, {"id": "b"}, {"freq": 9}, {"id": "a", "freq": 3}]},
        "items": {"pk": "no_member", "items": [{"id": "sc"}]},
        "unknown_table": {"items": 3}
    })");

    ASSERT_TRUE(FindByPK(gamedata->battleModes, DataBattleMode::DRAFT));
    EXPECT_EQ(FindByPK(gamedata->battleModes, DataBattleMode::DRAFT)->initialMana, 7);
    EXPECT_FALSE(FindByPK(gamedata->battleModes, DataBattleMode::FTE));
    EXPECT_EQ(FindByPK(gamedata->playerExperience, 2)->xpReq, 40); // `level`, the key, is an inherited member

    // With a repeated key, the single lookup gives the first row and the multiple one gives them
    // in table order.
    EXPECT_EQ(FindByPK(gamedata->telemetry, "a")->frequency, 1);
    EXPECT_THAT(FindMultipleByPK(gamedata->telemetry, "a"),
                ElementsAre(&gamedata->telemetry.items[0], &gamedata->telemetry.items[3]));
    EXPECT_FALSE(FindByPK(gamedata->telemetry, "")); // an empty key doesn't find the row that has none
    EXPECT_THAT(FindMultipleByPK(gamedata->telemetry, "c"), ElementsAre());

    // The pk names a column that the rows don't have, so nothing is found, not even by the id.
    EXPECT_FALSE(FindByPK(gamedata->items, "sc"));
    EXPECT_FALSE(FindByPK(gamedata->cards, "sc")); // a table that the document lacks
}

TEST(TableLookupTest, FindsEveryRowOfALargeTable)
{
    GamedataWrapper tables;
    tables.localization.pk = "id";
    // The ids repeat after 2000 rows, so ID_0 to ID_999 have two rows and the others one. The text
    // holds the row's number: ID_5 is in rows 5 and 2005, and row 5 must come first.
    for (int i = 0; i < 3000; ++i)
        tables.localization.items.push_back({fmt::format("ID_{}", i % 2000), std::to_string(i)});
    const auto gamedata = MakeGamedata(tables);
    for (int i = 0; i < 2000; ++i) {
        const auto rows = FindMultipleByPK(gamedata->localization, fmt::format("ID_{}", i));
        // ASSERT stops at the first bad id, before front() could be called on an empty result.
        ASSERT_EQ(rows.size(), i < 1000 ? 2 : 1) << i;
        ASSERT_EQ(rows.front()->text, std::to_string(i));
    }
    EXPECT_FALSE(FindByPK(gamedata->localization, "ID_2000"));
}

TEST(TableLookupTest, KeptRowsOutliveTheUpdate)
{
    auto gamedata = LoadGamedata(R"({"cards": {"pk": "id", "items": [{"id": "knight", "c": 3}]}})");
    // Keep ties the row to the tables it lies in. Without that, the assignment below would release
    // the last owner of the old tables and leave card dangling. A row that wasn't found stays
    // null.
    const std::shared_ptr<const CardModel> card = Keep(gamedata, FindByPK(gamedata->cards, "knight"));
    EXPECT_FALSE(Keep(gamedata, FindByPK(gamedata->cards, "none")));
    gamedata = LoadGamedata("{}");
    EXPECT_EQ(card->cost, 3);
}

TEST(TableLookupTest, RefusesABrokenDocument)
{
    // The texts are an empty reply, an error page, a word where a number belongs and a list
    // instead of an object. They raise the same type of exception, so a caller needs one handler.
    for (const char* text : {"", "<html>404</html>", R"({"cards": {"items": [{"c": "three"}]}})", "[]"})
        EXPECT_THROW(LoadGamedata(text), Json::Error) << text;
}

TEST(TableLookupTest, ReadsTheNewWordsOfANewerServer)
{
    // MONTHLY is a word that the achievements don't know. Its row is left out of the result, but
    // the document still loads and the other row survives.
    const auto gamedata = LoadGamedata(R"({
        "achievements": {"pk": "id", "items": [{"id": "moon", "reset_freq": "MONTHLY"}, {"id": "once"}]},
        "liveevents": {"pk": "id", "items": [{"id": "race", "user_type": "PLAYER"}]}})");
    EXPECT_EQ(gamedata->liveOpsEvents.items.at(0).userType, "PLAYER");
    const auto achievements = GetAchievements(*gamedata);
    ASSERT_EQ(achievements.size(), 1u);
    EXPECT_EQ(achievements[0]->id, "once");
}

TEST(TableLookupTest, ReadsNumbersInTexts)
{
    // Blanks around a number and a leading plus are accepted, but the whole text must be the
    // number: "12abc" gives 0, not 12. A value too large for an int gives 0 instead of being cut
    // off.
    for (const auto& [text, expected] : std::vector<std::pair<const char*, int>>{
             {"7", 7}, {" 7\n", 7}, {"+7", 7}, {"-7", -7}, {"12abc", 0}, {"1.5", 0}, {"", 0}, {"99999999999", 0}})
        EXPECT_EQ(GetValue(GamedataKeyValueStringInteger{"k", text}), expected) << text;
    // Words such as nan and inf would parse as floats in C++, so they have to be turned down
    // explicitly.
    for (const auto& [text, expected] : std::vector<std::pair<const char*, float>>{
             {"0.25", 0.25f}, {" -2 ", -2}, {"nan", 0}, {"inf", 0}, {"1,5", 0}, {"", 0}})
        EXPECT_EQ(GetValue(GamedataKeyValueStringFloat{"k", text}), expected) << text;
}

namespace {

// Takes rows instead of a map, so that a test can repeat a key.
std::shared_ptr<const GamedataWrapper> WithConstants(std::vector<ConstantData> rows)
{
    GamedataWrapper tables;
    tables.constants = {.pk = "id", .items = std::move(rows), .index = {}};
    return MakeGamedata(std::move(tables));
}

} // namespace

TEST(ConstantWrapperTest, GoesOnWithTheFallback)
{
    const auto gamedata = WithConstants({{"int", " 12 "},
                                         {"text", "twelve"},
                                         {"on", " True"},
                                         {"digit", "1"},
                                         {"half", "0.5"},
                                         {"twice", "none"},
                                         {"twice", "4"}});
    const ConstantWrapper constants(*gamedata);
    EXPECT_EQ(constants.GetIntConstant("int", 3), 12);
    EXPECT_EQ(constants.GetIntConstant("text", 3), 3);
    EXPECT_EQ(constants.GetIntConstant("missing", 3), 3);
    EXPECT_EQ(constants.GetDoubleConstant("half", 3), 0.5);
    EXPECT_EQ(constants.GetFloatConstant("missing", 3), 3);
    EXPECT_TRUE(constants.GetBoolConstant("on", false));
    // "1" is no truth value here, so the answer follows the fallback, whichever it is.
    EXPECT_FALSE(constants.GetBoolConstant("digit", false));
    EXPECT_TRUE(constants.GetBoolConstant("digit", true));
    EXPECT_EQ(constants.GetStringConstant("text"), "twelve");
    EXPECT_EQ(constants.GetStringConstant("missing"), "");
    // The first row with this key holds no number, so the search goes on to the second.
    EXPECT_EQ(constants.GetConstantIntByID("twice"), 4);
}

TEST(ConstantWrapperTest, SharedValuesHaveTheirOwnRules)
{
    const auto none = WithConstants({});
    EXPECT_EQ(ConstantWrapper(*none).GetHeartbeatTimeout(), 90);
    EXPECT_EQ(ConstantWrapper(*none).GetGuildDescriptionLength(), 100);
    EXPECT_EQ(ConstantWrapper(*none).GetCardOverdraftLimitForRarity(2), 1);
    EXPECT_THAT(ConstantWrapper(*none).GetSupportedLanguages(), ElementsAre("en"));

    // Zero, a negative number and a word are all replaced by the default here. Rarity 2 is looked
    // up by its name, Epic, and rarity 7, which has none, by its number.
    const auto some = WithConstants({{"heartbeat_timeout", "0"},
                                     {"max_pvp_chest_slots", "-3"},
                                     {"sticker_cooldown_time", "soon"},
                                     {"overflow_Epic", "30"},
                                     {"overflow_7", "5"},
                                     {"rma_enabled", "2"},
                                     {"season_reset_level_check", "2"},
                                     {"supported_lang", "fr,,de"}});
    const ConstantWrapper constants(*some);
    EXPECT_EQ(constants.GetHeartbeatTimeout(), 90);
    EXPECT_EQ(constants.GetMaxPVPChestSlots(), 4);
    EXPECT_EQ(constants.GetStickerCooldownTime(), 5000);
    EXPECT_EQ(constants.GetCardOverdraftLimitForRarity(2), 30);
    EXPECT_EQ(constants.GetCardOverdraftLimitForRarity(7), 5);
    // The two flags read the same "2" differently: one takes it as on, the other as off.
    EXPECT_TRUE(constants.IsRMAEnabled());
    EXPECT_FALSE(constants.GetSeasonResetLevelCheck());
    // "en" is put in front of the listed languages, and the gap between two commas stays as an
    // empty entry.
    EXPECT_THAT(constants.GetSupportedLanguages(), ElementsAre("en", "fr", "", "de"));
}
