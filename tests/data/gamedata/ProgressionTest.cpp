/*
 * Tests the functions that read the rules of progress out of the game tables: card levels, battle
 * modes, leagues, player levels and daily rewards. A test builds its tables from JSON text with
 * LoadGamedata or from rows with MakeGamedata, then passes them to functions that look up an
 * answer. The player's league also depends on a registered service. Much of what is checked is the
 * answer for a missing row, an unknown key or a number out of range.
 */
#include "data/gamedata/Progression.h"
#include "data/gamedata/BattleModes.h"
#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "foundation/ServiceLocator.h"

#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using namespace Tzor::Client::Model;
using testing::ElementsAre;
using testing::Field;

namespace {

// A table with fifteen rows. For each rarity, the rows from ends[rarity] on hold -1: its cards can't reach those
// levels. A negative number in `ends` means that they can reach all levels.
std::shared_ptr<const GamedataWrapper> WithLevels(std::array<int, 4> ends)
{
    GamedataWrapper tables;
    tables.cardLevelRequirements.pk = "level";
    for (int i = 0; i < 15; ++i) {
        // The index starts at 0 and the level at 1, so an end of 5 leaves numbers on levels 1 to 5
        // and puts the first -1 on level 6. Rarities 0 to 3 need 10, 20, 30 and 40 copies, so a
        // result shows which column was read.
        const auto needed = [&](int rarity) { return ends[rarity] >= 0 && i >= ends[rarity] ? -1 : 10 * (rarity + 1); };
        tables.cardLevelRequirements.items.push_back({i + 1, needed(0), needed(1), needed(2), needed(3)});
    }
    tables.constants = {.pk = "id", .items = {{"overflow_Legendary", "5"}}, .index = {}};
    return MakeGamedata(std::move(tables));
}

} // namespace

TEST(CardLevelsTest, RaritiesEndAtTheirFirstUnreachableLevel)
{
    // Each case pairs the ends with the expected maximum levels. An end of 5 gives level 4, and a
    // rarity without any -1 gives 20, although the table has just fifteen rows.
    const std::vector<std::pair<std::array<int, 4>, std::array<int, 4>>> cases = {
        {{13, 11, 8, 5}, {12, 10, 7, 4}},
        {{-1, 8, 8, 5}, {20, 7, 8, 4}}, // if two rarities end in the same row, the second gets one level more
        {{-1, -1, -1, -1}, {20, 20, 20, 20}},
    };
    for (const auto& [ends, levels] : cases)
        for (int rarity = 0; rarity < 4; ++rarity)
            EXPECT_EQ(MaxLevelForRarity(WithLevels(ends)->cardLevelRequirements, rarity), levels[rarity])
                << ends[1] << ", rarity " << rarity;
}

TEST(CardLevelsTest, AStackIsFullWithAllDuplicatesAndTheOverflow)
{
    const auto gamedata = WithLevels({13, 11, 8, 5}); // legendary cards end at level 4 and need 40 copies for a level
    // From level 2 to level 4, two steps of 40 copies remain and the overflow adds 5, so a full
    // stack holds 85. With 44 copies there is room for 41, and with 90 the room is 0 instead of
    // negative. At level 4 the overflow of 5 is all that counts.
    EXPECT_EQ(RoomForCopies(*gamedata, 2, 44, 3), 41);
    EXPECT_EQ(RoomForCopies(*gamedata, 2, 90, 3), 0);
    EXPECT_FALSE(IsMaxStack(*gamedata, 2, 84, 3));
    EXPECT_TRUE(IsMaxStack(*gamedata, 2, 85, 3));
    EXPECT_TRUE(IsMaxStack(*gamedata, 4, 5, 3));
    EXPECT_FALSE(IsMaxStack(*gamedata, 4, 4, 3));
    EXPECT_TRUE(IsCardMaxLevel(*gamedata, 4, 3));
    EXPECT_EQ(RequiredDuplicatesForLevel(gamedata->cardLevelRequirements, 2, 7), 10); // rarity 7 counts as common
    EXPECT_EQ(RequiredDuplicatesForLevel(gamedata->cardLevelRequirements, 99, 0), 0);
}

TEST(BattleModesTest, FindsLevelsAndBots)
{
    const auto gamedata = LoadGamedata(R"({
        "battlemodes": {"pk": "id", "items": [{"id": 4, "clo": [9, 0, 7, 6]}]},
        "cardupgradexp": {"pk": "level", "items": [{"level": 2, "xp_com": 4, "xp_leg": 50}]},
        "ftebattles": {"pk": "id", "items": [{"id": 3, "ai": "easy"}]},
        "botbehaviour": {"pk": "id", "items": [{"id": "easy"}, {"id": "2"}, {"id": "5"}]}
    })");
    // The results fit a position one past the second argument: 2 reads the 6, 0 reads the 0, which
    // is raised to 1, and 3 runs off the end and gives 1. A mode without a row gives 1 as well.
    EXPECT_EQ(GetCardLevelForBattleMode(*gamedata, 2, DataBattleMode::DRAFT), 6);
    EXPECT_EQ(GetCardLevelForBattleMode(*gamedata, 0, DataBattleMode::DRAFT), 1);
    EXPECT_EQ(GetCardLevelForBattleMode(*gamedata, 3, DataBattleMode::DRAFT), 1);
    EXPECT_EQ(GetCardLevelForBattleMode(*gamedata, 2, DataBattleMode::REGULAR), 1);
    EXPECT_EQ(GetXpReward(*gamedata, 2, 3), 50);
    EXPECT_EQ(GetXpReward(*gamedata, 2, 7), 0);
    // The battle's id is one more than the number passed in: 2 finds battle 3, while 5 would need
    // a battle 6.
    EXPECT_EQ(GetCurrentFteBot(*gamedata, 2)->id, "easy");
    EXPECT_EQ(GetCurrentFteBot(*gamedata, 5), nullptr);
    EXPECT_EQ(GetCurrentBotByWins(*gamedata, 5)->id, "5");
}

TEST(LeaguesTest, TrophiesChooseLeagueAndTier)
{
    const auto gamedata = LoadGamedata(R"({
        "pvpleagues": {"items": [{"id": "a", "num": 0}, {"id": "b", "num": 1, "req": 400, "lid": "arena_b"},
                                 {"id": "c", "num": 8, "req": 800}]},
        "seasonleagues": {"items": [{"id": "t1", "req": 3000}, {"id": "t2", "req": 3500}]}
    })");
    // A league begins exactly at its req, so 399 is still "a" and 400 is "b". A negative number
    // matches no league and gets the last row.
    for (const auto& [trophies, league] :
         std::vector<std::pair<int, const char*>>{{0, "a"}, {399, "a"}, {400, "b"}, {5000, "c"}, {-5, "c"}})
        EXPECT_EQ(GetLeagueByTrophies(*gamedata, trophies)->id, league) << trophies;
    EXPECT_FALSE(GetTierByTrophies(*gamedata, 2999));
    EXPECT_EQ(GetTierByTrophies(*gamedata, 3000)->id, "t1");
    EXPECT_EQ(GetTierByTrophies(*gamedata, 9000)->id, "t2");
    // Tiers are numbered on from the leagues, whose highest num is 8. An unknown tier gets 9, the
    // first number after them.
    EXPECT_EQ(GetLeagueIndexForTierId(*gamedata, "t2"), 10);
    EXPECT_EQ(GetLeagueIndexForTierId(*gamedata, "none"), 9);
    // Just one league has a lid, so the random choice has a single possible result. Rows without
    // one must be passed over.
    EXPECT_EQ(GetRandomLevelID(*gamedata), "arena_b");

    const auto empty = LoadGamedata("{}");
    EXPECT_FALSE(GetLeagueByTrophies(*empty, 10));
    EXPECT_FALSE(GetTierByTrophies(*empty, 10));
    EXPECT_EQ(GetRandomLevelID(*empty), "sc_lvl_arena_merged");
}

TEST(LeaguesTest, FindsWhatBelongsToThePlayerAndToEvents)
{
    const auto gamedata = LoadGamedata(R"({
        "cards": {"items": [{"id": "x", "u": 2}, {"id": "hidden", "u": 2, "d": -2}, {"id": "y", "u": 3},
                            {"id": "z", "u": 2, "d": -1}]},
        "pvpleagues": {"items": [{"num": 2, "loc_id": "ID_LEAGUE_2"}]},
        "liveeventsrewards": {"items": [{"id": "s", "from": 11}, {"id": "s", "from": 1}, {"id": "o"},
                                        {"id": "s", "from": 2}]},
        "eventinfo": {"items": [{"id": "ev1"}, {"id": "ev2"}, {"id": "ev10"}]}
    })");
    // A d of -2 keeps a card out, a d of -1 doesn't.
    EXPECT_THAT(GetCardUnlocks(*gamedata, gamedata->pvpLeaguesData.items[0]), ElementsAre("x", "z"));
    EXPECT_THAT(GetRewardsForEventId(*gamedata, "s"),
                ElementsAre(Field(&LiveOpsEventRewardData::from, 1), Field(&LiveOpsEventRewardData::from, 2),
                            Field(&LiveOpsEventRewardData::from, 11)));
    // "ev10" is found too, because part of an id is enough to match.
    EXPECT_EQ(GetEventInfo(*gamedata, "ev1").size(), 2);

    using namespace Tzor::Trevane::Services;
    struct : IUserStatProvider
    {
        Tzor::Client::Model::UserStat stat{.league = 2};
        const Tzor::Client::Model::UserStat* UserStat() const override { return &stat; }
        const Tzor::Client::Model::UserStat* PreviousUserStat() const override { return nullptr; }
        void StoreCurrentUserStat() override {}
        bool Initialized() const override { return true; }
    } provider;
    EXPECT_FALSE(GetPlayerLeague(*gamedata));
    ServiceLocator::Register<IUserStatProvider>(provider);
    EXPECT_EQ(GetPlayerLeague(*gamedata), &gamedata->pvpLeaguesData.items[0]);
    // The provider is a local object, so it must leave the locator before the test ends. The
    // checks above use EXPECT, which doesn't return early, so this line is reached even if they
    // fail.
    ServiceLocator::Unregister<IUserStatProvider>(provider);
}

TEST(ProgressionTest, LevelsPayAndUnlock)
{
    const auto gamedata = LoadGamedata(R"({
        "playerexperience": {"pk": "level", "items": [{"level": 1}, {"level": 5}, {"level": 4, "exp_req": 200,
            "rewards": [{"k": "sc", "v": "100"}, {"k": "nothing", "v": "1"}, {"k": "knight", "v": 2}]}]},
        "items": {"pk": "id", "items": [{"id": "sc", "type": 6}]},
        "cards": {"pk": "id", "items": [{"id": "knight"}]},
        "featureunlock": {"pk": "id", "items": [{"id": "guild", "lvl": 3, "league": 2}]}
    })");
    // Progress at level 3 is measured against the row of level 4: 50 of 200 is 0.25, and 250 of
    // 200 is held at 1.
    EXPECT_FLOAT_EQ(CompletedLevelPercentage(gamedata->playerExperience, 3, 50), 0.25f);
    EXPECT_FLOAT_EQ(CompletedLevelPercentage(gamedata->playerExperience, 3, 250), 1);
    EXPECT_FLOAT_EQ(CompletedLevelPercentage(gamedata->playerExperience, 4, 0), 1); // a level that needs nothing
    EXPECT_FLOAT_EQ(CompletedLevelPercentage(gamedata->playerExperience, 5, 0), 1);
    EXPECT_EQ(GetMaxLevel(gamedata->playerExperience), 5);

    // "nothing" is neither an item nor a card, so it yields no drop. Quantities may be texts or
    // numbers.
    const std::vector<ProductDrop> drops = GetLevelDrops(*gamedata, *FindByPK(gamedata->playerExperience, 4));
    ASSERT_EQ(drops.size(), 2);
    EXPECT_EQ(drops[0].type, Tzor::Client::Consumables::Types::SOFT_CURRENCY);
    EXPECT_EQ(drops[0].quantity, 100);
    EXPECT_EQ(drops[1].type, Tzor::Client::Consumables::Types::CARD);
    EXPECT_EQ(drops[1].key, "knight");

    // Level and league must both suffice. With false as the last argument the same requirements
    // don't lock, and a feature without a row is open.
    EXPECT_TRUE(IsLocked(*gamedata, "guild", {.level = 3, .league = 1}, true));
    EXPECT_TRUE(IsLocked(*gamedata, "guild", {.level = 2, .league = 2}, true));
    EXPECT_FALSE(IsLocked(*gamedata, "guild", {.level = 3, .league = 2}, true));
    EXPECT_FALSE(IsLocked(*gamedata, "guild", {.level = 1, .league = 0}, false));
    EXPECT_FALSE(IsLocked(*gamedata, "chat", {.level = 1, .league = 0}, true));
}

TEST(ProgressionTest, DaysPayItemsOrTheChestOfTheLeague)
{
    const auto gamedata = LoadGamedata(R"({
        "items": {"pk": "id", "items": [{"id": "hc", "type": 7}]},
        "dailyrewardcalendar": {"pk": "day", "items": [
            {"day": 1, "daily_reward": [{"k": "hc", "v": "5"}, {"k": "hc", "v": "9"}]},
            {"day": 2, "daily_reward": [{"k": "gone", "v": "5"}]}, {"day": 3}, {"day": 4, "product": "chest_daily"}]}
    })");
    const std::vector<DailyLoginRewardsData>& days = gamedata->dailyLoginRewards.items;
    // Just the first reward of a day is paid, so the quantity is 5 and not 9. An unknown key or an
    // empty day gives no drop.
    EXPECT_EQ(GetRewardDrop(*gamedata, days[0], 4)->quantity, 5);
    EXPECT_FALSE(GetRewardDrop(*gamedata, days[1], 4));
    EXPECT_FALSE(GetRewardDrop(*gamedata, days[2], 4));
    // The last argument is appended to the key of the product.
    EXPECT_EQ(GetRewardDrop(*gamedata, days[3], 4)->key, "chest_daily_4");
}
