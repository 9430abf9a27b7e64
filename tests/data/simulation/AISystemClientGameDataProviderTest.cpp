/*
 * Checks how game data tables are turned into what the battle simulation asks for: timings, cards,
 * units, layouts, programs and the bot. The tests load one small set of tables, build a provider
 * on it for a battle mode and a number of wins, and compare its answers. The last two go a step
 * further, into a match's set-up and into the stats of a card's units.
 */
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "data/gamedata/Gamedata.h"
#include "data/simulation/CardData.h"
#include "simulation/AISystem.h"
#include "json/Json.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using testing::ElementsAre;
using Tzor::Simulation::AISystem;
using Tzor::Simulation::IntVector2;

namespace {

// The tables have gaps and bad entries on purpose: a second row for brick, no row for ghost, no
// stats for crack, malformed positions in the layout, and a battle whose bot doesn't exist. Tests
// rely on these, so a repaired row would change their results.
std::shared_ptr<const GamedataWrapper> SomeGamedata()
{
    return LoadGamedata(R"({
        "constant": {"pk": "id", "items": [
            {"id": "mana_threshold", "value": "56"}, {"id": "card_cooldown", "value": "1200"}]},
        "battlemodes": {"pk": "id", "items": [
            {"id": "REGULAR", "im": 4, "rt": 120, "et": 60, "mif": 0, "eif": 20, "ol": 30},
            {"id": "DRAFT", "im": 7, "rt": 90, "et": 45, "mif": 70, "eif": 0, "ol": 60}]},
        "ftebattles": {"pk": "id", "items": [{"id": 1, "ai": "gentle"}, {"id": 2, "ai": "nobody"}]},
        "botbehaviour": {"pk": "id", "items": [
            {"id": "gentle", "action_freq": 6.5, "card_wait": 2}, {"id": "0"}, {"id": "1", "action_freq": 3}]},
        "cards": {"pk": "id", "items": [
            {"id": "wall", "t": "SPANWED", "c": 3, "airoles": ["TANK", "SUPPORT"], "un": ["brick", "ghost", "crack"],
             "ct": [2, 5], "of": [-1], "lo": "pair"}]},
        "units": {"pk": "id", "items": [
            {"id": "brick", "stats": "{\"hhp\": 100, \"gro\": \"hhp:10:add\"}"},
            {"id": "brick", "stats": "{\"hhp\": 999}"},
            {"id": "crack"}]},
        "layouts": {"pk": "id", "items": [{"id": "pair", "lo": ["1:0", "bad", "2:x", "-1:2", "3:4:5"]}]},
        "programs": {"pk": "id", "items": [
            {"id": "b", "state": 2, "spc": 7, "commands": ["WAIT:sct"], "orcond": ["bmv==1"]}, {"id": "a"}]}
    })");
}

} // namespace

TEST(AISystemClientGameDataProviderTest, TimesFollowTheBattleMode)
{
    const auto gamedata = SomeGamedata();
    // Without a mode the provider uses REGULAR. Its "mif" of 0 counts as not set, so the mana
    // interval falls back to the constant 56, while its "eif" of 20 is used as it is.
    const AISystemClientGameDataProvider regular(*gamedata, "1");
    EXPECT_EQ(regular.GetInitialManaForPlayer(), 4);
    EXPECT_EQ(regular.GetManaInterval(), 56); // from the constant "mana_threshold"
    EXPECT_EQ(regular.GetEscalationMultiplier(), 20);
    EXPECT_EQ(regular.GetRegularTimer(), 120);
    EXPECT_EQ(regular.GetEscalationTimer(), 60);
    EXPECT_EQ(regular.GetOvertimeLength(), 30);
    EXPECT_EQ(regular.GetUseCardCooldown(), 1200);
    EXPECT_EQ(regular.GetVersion(), "1");

    const AISystemClientGameDataProvider draft(*gamedata, "1", DataBattleMode::DRAFT);
    EXPECT_EQ(draft.GetInitialManaForPlayer(), 7);
    EXPECT_EQ(draft.GetManaInterval(), 70);
    // The other way round in DRAFT: "mif" is 70, and the "eif" of 0 falls back to 56.
    EXPECT_EQ(draft.GetEscalationMultiplier(), 56);
}

TEST(AISystemClientGameDataProviderTest, ConvertsRows)
{
    auto gamedata = SomeGamedata();
    const AISystemClientGameDataProvider provider(*gamedata, "1");
    // Gives up the test's own hold on the tables. The provider was built from a reference and must
    // still be able to answer all the lookups below.
    gamedata.reset(); // as when an update replaces the game data

    const auto card = provider.GetCardModel("wall");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->cost, 3);
    // The type is spelled this way both in the table and in the enum; the two have to match.
    EXPECT_EQ(card->cardType, GameplayCommon::CardTypes::SPANWED);
    EXPECT_THAT(card->aiRoles, ElementsAre(GameplayCommon::BotAIRoles::TANK, GameplayCommon::BotAIRoles::SUPPORT));
    EXPECT_THAT(card->levelOffset, ElementsAre(-1));
    EXPECT_EQ(provider.GetUnitModel("brick")->statsJSON, R"({"hhp": 100, "gro": "hhp:10:add"})"); // from its first row
    EXPECT_FALSE(provider.GetUnitModel("ghost"));
    // Entries that aren't exactly two numbers are skipped: "bad" has no colon, "2:x" no second
    // number and "3:4:5" one part too many.
    EXPECT_THAT(provider.GetAILayout("pair"), ElementsAre(IntVector2{1, 0}, IntVector2{-1, 2}));
    // An unknown layout gives an empty list, and an unknown constant below gives an empty text.
    EXPECT_THAT(provider.GetAILayout("three"), ElementsAre());
    EXPECT_EQ(provider.GetConstant("mana_threshold"), "56");
    EXPECT_EQ(provider.GetConstant("none"), "");

    const auto programs = provider.GetAIPrograms();
    ASSERT_EQ(programs.size(), 2u);
    // Programs keep the order of the table, b before a. Fields that the row lacks are written with
    // defaults, here "andcond" and "bypass".
    EXPECT_EQ(
        Json::WriteText(programs[0]),
        R"({"id":"b","andcond":[],"orcond":["bmv==1"],"spc":7,"state":2,"commands":["WAIT:sct"],"bypass":false})");
    EXPECT_EQ(programs[1].id, "a");
}

TEST(AISystemClientGameDataProviderTest, TheBotFollowsThePlayersWins)
{
    const auto gamedata = SomeGamedata();
    // With 0 wins battle 1 names "gentle". With 1 win battle 2 names "nobody", which has no row,
    // so row "1" steps in. With 2 wins there is neither a battle 3 nor a row "2", which leaves the
    // default "bot" with frequency 0.
    for (const auto& [wins, id, frequency] :
         std::vector<std::tuple<int, const char*, float>>{{0, "gentle", 6.5f}, {1, "1", 3.0f}, {2, "bot", 0.0f}}) {
        const auto bot = AISystemClientGameDataProvider(*gamedata, "1", DataBattleMode::REGULAR, wins).GetBotData();
        EXPECT_EQ(bot.id, id) << wins;
        EXPECT_EQ(bot.actionFrequency, frequency) << wins;
    }
}

TEST(AISystemClientGameDataProviderTest, MissingRowsRefuseTheMatch)
{
    const auto gamedata = SomeGamedata();
    // Sets up a match with a single card and returns its error; an empty text means that it can
    // start. The error is read after the cards are added, because a missing card shows up only
    // then.
    const auto start = [&](DataBattleMode mode, const char* card) {
        AISystem match(std::make_shared<AISystemClientGameDataProvider>(*gamedata, "1", mode), {.matchID = "match"});
        match.AddCardsForSlot(0, {{card, 1}}, {}, false);
        return match.SetUpError();
    };
    EXPECT_EQ(start(DataBattleMode::REGULAR, "wall"), "");
    EXPECT_NE(start(DataBattleMode::TOURNAMENT, "wall"), ""); // the table of battle modes lacks this one
    EXPECT_THAT(start(DataBattleMode::REGULAR, "moat"), testing::HasSubstr("moat"));
}

TEST(CardDataTest, HoldsTheStatsOfEachUnit)
{
    const auto gamedata = SomeGamedata();
    const AISystemClientGameDataProvider provider(*gamedata, "");
    // The card is at level 4 and its offset for brick is -1, which makes the units level 3. Health
    // starts at 100 and grows by 10 for each level after the first: 100 + 2 * 10 = 120.
    const CardData card(provider, Keep(gamedata, &gamedata->cards.items[0]), 4);
    ASSERT_EQ(card.units.size(), 2u); // two bricks; "ghost" has no row and "crack" no stats
    for (const UnitData& unit : card.units) {
        EXPECT_EQ(unit.cardID, "wall");
        EXPECT_EQ(unit.level, 3);
        EXPECT_EQ(unit.data->health, 120);
    }
    EXPECT_EQ(card.GetAgentDatas().size(), 2u);
    // A missing card is allowed and simply has no units.
    EXPECT_TRUE(CardData(provider, nullptr, 4).units.empty());
}
