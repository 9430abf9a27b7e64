// Tests of the game's own content: it can be read, everything that it names exists, and its units and decks play well.

#include "data/gamedata/Cards.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/TableLookup.h"
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "engine/File.h"
#include "model/store/Product.h"
#include "server/rules/Quests.h"
#include "simulation/AISystem.h"
#include "simulation/agents/AIAgentFactory.h"
#include "simulation/agents/StatusEffects.h"
#include "simulation/data/AILayouts.h"
#include "simulation/data/GameDataCache.h"
#include "simulation/match/Match.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/trim.hpp>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <regex>

using namespace Tzor::Client::Gamedata;
using GameplayCommon::CardTypes;
using Tzor::Client::Model::ProductWrapper;
using Tzor::Simulation::AgentData;

namespace {

// A function-local static loads the content at the first call, and every later test in the process
// shares the result. The returned reference stays good until the program ends. If loading throws,
// the static stays unset and the next caller tries again.
const Content& TheContent()
{
    static const Content content = LoadContent(SourcePath("content"));
    return content;
}

// Parses the game data out of TheContent() once. The static holds the owner and callers get a
// reference into it, so they may keep pointers to rows, as the league test does with its decks.
const GamedataWrapper& TheGamedata()
{
    static const auto gamedata = LoadGamedata(TheContent().gamedata);
    return *gamedata;
}

// Built on TheGamedata(), so asking for the provider first loads and parses everything that it
// needs. No test may change it, as they all share it.
const AISystemClientGameDataProvider& TheProvider()
{
    static const AISystemClientGameDataProvider provider(TheGamedata(), "content");
    return provider;
}

// Collects the ids of a table, and fails the test for every other id that is looked up.
struct Names
{
    std::string what;
    std::set<std::string> known;

    // Takes a pointer to the member that holds the id, so the same code serves cards, units,
    // products and other rows. An id that occurs twice fails the test here, when the table is
    // collected, because insert() then reports that nothing was added.
    template <class T> Names(std::string what, const std::vector<T>& rows, std::string T::*id) : what(std::move(what))
    {
        // The parameter `what` has been moved from by now, so the message has to read the member
        // through `this`.
        for (const T& row : rows)
            EXPECT_TRUE(known.insert(row.*id).second) << this->what << " " << row.*id << " is there twice";
    }

    // Uses EXPECT rather than ASSERT, so one run reports all the unknown ids instead of stopping
    // at the first.
    void Expect(const std::string& user, const std::string& id) const
    {
        EXPECT_TRUE(known.contains(id)) << user << " names the unknown " << what << " " << id;
    }
    // An empty list passes. Where a list must have a certain length, the caller checks that
    // itself.
    void Expect(const std::string& user, const std::vector<std::string>& ids) const
    {
        for (const std::string& id : ids)
            Expect(user, id);
    }
    // For fields that may be left empty. Fields that must name something go through Expect(),
    // where an empty id fails unless the table has such a row.
    void ExpectIfAny(const std::string& user, const std::string& id) const
    {
        if (!id.empty())
            Expect(user, id);
    }
};

// Ties the list of units of one kind of spawning to the list of their counts. They are pointers to
// members, so one loop can go through all kinds for whichever unit it has at hand.
struct UnitLists
{
    std::vector<std::string> AgentData::*units;
    std::vector<int> AgentData::*counts;
};
// Both the search for units in play and the check of the counts go through this table. A new kind
// of spawning needs a row here, or its units would not be followed and its counts not compared.
constexpr UnitLists SPAWN_LISTS[] = {{&AgentData::spawnUnitID, &AgentData::spawnCount},
                                     {&AgentData::spawnOnSpawnUnitID, &AgentData::spawnOnSpawnCount},
                                     {&AgentData::spawnOnDeathUnitID, &AgentData::spawnOnDeathCount},
                                     {&AgentData::spawnCustomUnitID, &AgentData::spawnCustomCount}};

// The units that cards put on the field, and all units that those spawn or turn into.
std::map<std::string, Tzor::Simulation::AgentDataPtr> UnitsInPlay()
{
    std::map<std::string, Tzor::Simulation::AgentDataPtr> units;
    const auto cache = Tzor::Simulation::GameDataCache::For(TheProvider());
    // The ids still to be visited. It starts with the units of all cards and grows with whatever
    // each visited unit brings along, until nothing new turns up.
    std::vector<std::string> open;
    for (const CardModel& card : TheGamedata().cards.items)
        open.insert(open.end(), card.unit.begin(), card.unit.end());
    while (!open.empty()) {
        const std::string id = std::move(open.back());
        open.pop_back();
        // Many cards share units, and units can lead back to each other: if A turns into B and B
        // into A, the second visit to A ends here. Without this the loop would never finish.
        if (units.contains(id))
            continue;
        const auto data = cache->CreateAgent(TheProvider(), "card", 1, id);
        // A unit that can't be made fails the test but doesn't end the search, so the others are
        // still collected. It stays out of the result, which lets callers use each pointer without
        // a check.
        EXPECT_TRUE(data) << id << " can't be made";
        if (!data)
            continue;
        units[id] = data;
        for (const UnitLists& list : SPAWN_LISTS)
            open.insert(open.end(), (*data.*list.units).begin(), (*data.*list.units).end());
        open.insert(open.end(), data->transformationIDs.begin(), data->transformationIDs.end());
    }
    return units;
}

// Two units that face each other in a field without towers.
struct Duel
{
    // By default the two stand 900 apart on the y axis, with the same x.
    struct Places
    {
        Tzor::Simulation::IntVector2 unit{9000, 9000};
        Tzor::Simulation::IntVector2 enemy{9000, 9900};
    };

    // Has to be declared before `unit` and `enemy`: members are initialised in the order of their
    // declaration, and Add() already uses the match to fill those two references.
    Tzor::Simulation::Match match{std::make_shared<AISystemClientGameDataProvider>(TheGamedata(), "content"),
                                  {.matchID = "a duel", .isSandbox = true}};
    // These refer to registers of agents that the match holds, so a test can read and change the
    // live unit between ticks. They must not be used after the duel is gone.
    Tzor::Simulation::AIRegisters& unit;
    Tzor::Simulation::AIRegisters& enemy;

    Duel(const std::string& unit, const std::string& enemy) : Duel(unit, enemy, Places()) {}
    // Inside the parentheses `unit` and `enemy` mean the parameters, not the members of the same
    // name. The unit is added first and so gets the lower agent index. It plays for slot 0, its
    // enemy for slot 1.
    Duel(const std::string& unit, const std::string& enemy, const Places& places)
        : unit(Add(unit, 0, places.unit)), enemy(Add(enemy, 1, places.enemy))
    {
    }

    // Puts the agent straight into the state of the match, without a card being played. It bears
    // the current agent index, which then moves on, so no two agents of a duel share one.
    Tzor::Simulation::AIRegisters& Add(const std::string& id, int slot, Tzor::Simulation::IntVector2 position)
    {
        Tzor::Simulation::AIAgent& agent = Tzor::Simulation::AIAgentFactory::CreateAgent(
            match, position, slot, match.CreateAgentData("card", 1, id), 0, true);
        agent.registers.spawnX = position.x;
        agent.registers.spawnY = position.y;
        match.state.agents.Register(agent, match.state.agentIndex++);
        return agent.registers;
    }
    // The tick is counted from the start of the match and is not a number of further ticks:
    // TickTo(5) followed by TickTo(15) runs ten more. A tick that has already passed does nothing.
    void TickTo(int tick)
    {
        while (match.TotalTicks() < tick)
            match.Tick();
    }
};

// A visitor for GamedataWrapper::Fields, which calls it with the name of each table and a pointer
// to the member. It keeps views of the names, not copies.
struct EmptyTables
{
    std::vector<std::string_view> names;

    template <class Table> void operator()(std::string_view name, Table GamedataWrapper::*table)
    {
        if ((TheGamedata().*table).items.empty())
            names.push_back(name);
    }
};

// Walks through the whole JSON tree and gathers each string that starts with "ID_", whatever field
// it is in, so new fields with texts are covered without a change here. Names of object members
// are not looked at, only their values. Numbers and other plain values fall through all branches.
void CollectTexts(const Json::Value& json, std::set<std::string>& keys)
{
    if (const auto* text = json.if_string(); text && text->starts_with("ID_"))
        keys.emplace(*text);
    else if (const auto* list = json.if_array())
        for (const Json::Value& entry : *list)
            CollectTexts(entry, keys);
    else if (const auto* object = json.if_object())
        for (const auto& [name, value] : *object)
            CollectTexts(value, keys);
}

// Finds placeholders of a single digit, such as {0}. Sorting lets a translation change their
// order: "{1} of {0}" and "{0}: {1}" give the same list. Repeated ones are kept, so a text that
// shows {0} twice differs from one that shows it once.
std::vector<std::string> Placeholders(const std::string& text)
{
    static const std::regex placeholder(R"(\{\d\})");
    std::vector<std::string> found(std::sregex_token_iterator(text.begin(), text.end(), placeholder), {});
    std::ranges::sort(found);
    return found;
}

} // namespace

TEST(ContentTest, ReadingNamesTheBrokenFile)
{
    const Tzor::Trevane::TemporaryFolder folder;
    EXPECT_THROW(LoadContent(folder.path), Json::Error); // an empty folder
    std::filesystem::create_directory(folder.path / "gamedata");
    // The list and the object are never closed, so parsing must fail. The message has to contain
    // the name of the file, or whoever edits the content would have to search for the mistake.
    Tzor::Trevane::WriteFile(folder.path / "gamedata" / "cards.json", R"({"items": [})");
    try {
        LoadContent(folder.path);
        // Reached only if nothing was thrown. An exception of another type isn't caught here and
        // fails the test as well.
        ADD_FAILURE() << "read a broken file";
    } catch (const Json::Error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("cards.json"));
    }
}

// The visitor gathers names rather than a count, so a failure lists the tables that are empty.
TEST(ContentTest, FillsEveryTable)
{
    EmptyTables empty;
    GamedataWrapper::Fields(empty);
    EXPECT_THAT(empty.names, testing::ElementsAre());
}

TEST(ContentTest, EveryTextExistsInEveryLanguage)
{
    const LocalizationWrapper& english = TheGamedata().localization;
    std::set<std::string> used;
    // Parsed again as plain JSON, because the typed tables don't tell which of their strings are
    // keys of texts.
    Json::Value tables = Json::ParseText(TheContent().gamedata);
    // The table of texts is left out: its own ids would be found in it anyway, so they prove
    // nothing about the other tables.
    tables.as_object().erase("localization");
    CollectTexts(tables, used);
    CollectTexts(Json::ParseText(TheContent().products), used);
    for (const UnitModel& unit : TheGamedata().units.items) {
        // The name of a unit is not written in its row but follows from the id: unit_bogleech
        // needs the text ID_UNIT_BOGLEECH.
        std::string key = "ID_" + unit.id;
        std::ranges::transform(key, key.begin(), [](char c) { return static_cast<char>(std::toupper(c)); });
        used.insert(key);
    }
    for (const std::string& key : used) // a key that ends in "_" stands for all that begin with it
        EXPECT_TRUE(key.ends_with('_') || FindByPK(english, key)) << "content/localisation/en lacks " << key;

    // More languages than these are welcome, and the loop below checks them in the same way.
    EXPECT_THAT(TheContent().languages,
                testing::IsSupersetOf({testing::Key("fr"), testing::Key("pt"), testing::Key("de"), testing::Key("ru"),
                                       testing::Key("es"), testing::Key("it")}));
    for (const auto& [language, file] : TheContent().languages) {
        auto texts = Json::Parse<LocalizationWrapper>(file);
        // The table has just been parsed, so it gets its index before FindByPK looks for rows in
        // it.
        CreateIndex(texts);
        // Together with the search for each English row below, equal sizes also reveal rows that
        // only the translation has.
        EXPECT_EQ(texts.items.size(), english.items.size()) << language;
        for (const LocalizationData& row : english.items) {
            const LocalizationData* text = FindByPK(texts, row.id);
            // ASSERT, because the next lines read through the pointer. The first missing text
            // therefore ends the test, and later languages are not checked in that run.
            ASSERT_TRUE(text) << "content/localisation/" << language << " lacks " << row.id;
            EXPECT_EQ(Placeholders(text->text), Placeholders(row.text)) << language << " " << row.id;
            // Both texts must be equal to their trimmed copies, so spaces at either end fail for
            // English as well as for the translation.
            for (const std::string& shown : {row.text, text->text})
                EXPECT_EQ(boost::trim_copy(shown), shown) << "the client trims " << row.id;
        }
    }
}

TEST(ContentTest, ThePrivacyPolicyIsCalledTheSameInTheSettingsAndBeforeTheFirstGame)
{
    for (const auto& [language, file] : TheContent().languages) {
        auto texts = Json::Parse<LocalizationWrapper>(file);
        CreateIndex(texts);
        // Lower case on both sides, because the name may be capitalised as a heading but not
        // within the longer text.
        const auto text = [&](const char* key) { return boost::to_lower_copy(FindByPK(texts, key)->text); };
        EXPECT_THAT(text("ID_CONSENT_POLICY"), testing::HasSubstr(text("ID_SETTINGS_PRIVACY"))) << language;
    }
}

TEST(ContentTest, BattleRowsNameWhatExists)
{
    const GamedataWrapper& gamedata = TheGamedata();
    const Names cards("card", gamedata.cards.items, &CardModel::id);
    const Names units("unit", gamedata.units.items, &UnitModel::id);
    const Names decks("deck", gamedata.pvpDecksData.items, &PvpDecksData::id);
    const Names bots("bot", gamedata.botBehaviour.items, &BotBehaviourData::id);

    // Either source will do: the game data, if it gives more than one entry for the layout, or the
    // offsets that AILayouts knows. No layout at all is fine too.
    const auto expectLayout = [](const std::string& user, const std::string& id) {
        EXPECT_TRUE(id.empty() || TheProvider().GetAILayout(id).size() > 1 ||
                    Tzor::Simulation::AILayouts::GetOffsets(id).size() > 0)
            << user << " names the unknown layout " << id;
    };
    for (const CardModel& card : gamedata.cards.items) {
        units.Expect(card.id, card.unit);
        EXPECT_FALSE(card.aiActions.empty()) << card.id << " can't be played by a bot";
        expectLayout(card.id, card.layout);
    }
    for (const auto& [id, data] : UnitsInPlay()) {
        // The map is keyed by the id that was asked for, so this checks that the data made for it
        // bears the same one.
        EXPECT_EQ(data->dataID, id);
        // There may be fewer counts than units, but not more: three units with two counts pass,
        // two units with three counts fail, since the last count would belong to no unit.
        for (const UnitLists& list : SPAWN_LISTS)
            EXPECT_LE((*data.*list.counts).size(), (*data.*list.units).size()) << id;
        for (const std::string& layout :
             {data->spawnLayout, data->spawnOnSpawnLayout, data->spawnOnDeathLayout, data->spawnCustomLayout})
            expectLayout(id, layout);
    }
    // Checks the other direction: a row in the table of units that no card leads to, directly or
    // through spawning and transformation, makes the numbers differ.
    EXPECT_EQ(UnitsInPlay().size(), gamedata.units.items.size()) << "some units never appear";

    for (const PvpDecksData& deck : gamedata.pvpDecksData.items) {
        cards.Expect(deck.id, deck.cards);
        cards.Expect(deck.id, deck.tower);
        // The set drops duplicates, so eight cards of which two are the same count as seven and
        // fail.
        EXPECT_EQ(std::set(deck.cards.begin(), deck.cards.end()).size(), 8u) << deck.id;
        const auto isTroop = [&](const std::string& id) {
            return FindByPK(gamedata.cards, id)->cardType == ::GameplayCommon::CardTypes::TROOP;
        };
        EXPECT_GE(std::ranges::count_if(deck.cards, isTroop), 5) << deck.id << ": a bot without a troop stops playing";
        // The tutorial's rivals are of league 0, but may have cards of league 1, which newcomers don't get yet.
        const int league = std::max(deck.leagueRequired, 1);
        // Also serves as the projection for the count below, which compares the league of each
        // card with 0.
        const auto leagueOf = [&](const std::string& id) { return FindByPK(gamedata.cards, id)->arenaUnlock; };
        for (const std::string& id : deck.cards)
            EXPECT_LE(leagueOf(id), league) << deck.id << " " << id;
        // With eight cards and at most six from league 0, at least two must come from a higher
        // league.
        EXPECT_LE(std::ranges::count(deck.cards, 0, leagueOf), 6) << deck.id << " is nearly a newcomer's own deck";
    }
    for (const FTEBattleData& battle : gamedata.fteBattles.items) {
        decks.Expect("tutorial battle", battle.deckId);
        bots.Expect("tutorial battle", battle.botBehaviourId);
        EXPECT_TRUE(FindByPK(gamedata.battleModes, battle.gameMode));
    }
}

TEST(ContentTest, OtherRowsNameWhatExists)
{
    const GamedataWrapper& gamedata = TheGamedata();
    std::vector<Tzor::Client::Model::Product> offered;
    // The parsed products are held by pointer. They are copied into a plain vector because Names
    // wants rows that it can read with a pointer to a member.
    for (const auto& product : Json::Parse<ProductWrapper>(TheContent().products).products)
        offered.push_back(*product);
    const Names products("product", offered, &Tzor::Client::Model::Product::id);
    const Names achievements("achievement", gamedata.achievements.items, &AchievementData::id);
    const Names leagues("league", gamedata.pvpLeaguesData.items, &PvpLeagueData::id);
    // Not const, since the ids of the cards are added below: a reward may name either an item or a
    // card, and one lookup then covers both.
    Names items("item or card", gamedata.items.items, &ItemData::id);
    for (const CardModel& card : gamedata.cards.items)
        items.known.insert(card.id);
    // Generic, because the tables keep their rewards in different types. What it needs is a `key`
    // and something that GetValue accepts. An amount of zero or less fails, as the player would
    // get nothing.
    const auto expectRewards = [&](const std::string& user, const auto& rewards) {
        for (const auto& reward : rewards) {
            items.Expect(user, reward.key);
            EXPECT_GT(GetValue(reward), 0) << user;
        }
    };

    for (const ItemData& item : gamedata.items.items)
        EXPECT_TRUE(FindByPK(gamedata.itemTypes, item.type)) << item.id;
    for (const auto& product : offered) {
        items.ExpectIfAny(product.id, product.recipeName);
        // The type of the drop decides where its key is looked up: chests are products, everything
        // else is an item or a card.
        for (const auto& drop : product.featuredItems)
            (drop.type == Tzor::Client::Consumables::Types::CHEST ? products : items).Expect(product.id, drop.key);
        // This and the loop after it check both directions: each product has a row in the
        // catalogue, and each row names a product.
        EXPECT_TRUE(FindFirst(gamedata.catalog, [&](const auto& row) { return row.productId == product.id; }))
            << product.id << " isn't in the catalogue";
    }
    for (const CatalogData& row : gamedata.catalog.items)
        products.Expect("catalogue", row.productId);
    for (const AchievementData& row : gamedata.achievements.items) {
        achievements.ExpectIfAny(row.id, row.prereq);
        EXPECT_THAT(row.resetFreq, testing::AnyOf("", AchievementData::DAILY, "WEEKLY")) << row.id;
        EXPECT_TRUE(Tzor::Server::CanBeCompleted(row)) << row.id;
        products.ExpectIfAny(row.id, row.productReward.empty() ? "" : row.productReward + "_0"); // for league 0
        expectRewards(row.id, row.rewards);
    }
    // The chest of a day is only the first part of an id, and each league has its own. With
    // leagues 0, 1 and 2, a chest "c" needs c_0, c_1 and c_2. They are looked up among the items
    // and cards, not among the products.
    for (const DailyLoginRewardsData& day : gamedata.dailyLoginRewards.items) {
        expectRewards("calendar", day.rewards);
        for (const PvpLeagueData& league : gamedata.pvpLeaguesData.items)
            if (!day.chest.empty())
                items.Expect("calendar", fmt::format("{}_{}", day.chest, league.number));
    }
    for (const auto& row : gamedata.playerExperience.items)
        expectRewards("player level", row.levelUpRewards);
    for (const auto& row : gamedata.guildExperience.items)
        expectRewards("guild level", row.rewards);
    for (const auto& row : gamedata.loginBonusRewards.items)
        expectRewards("login bonus", row.rewards);
    for (const auto& row : gamedata.pvpSeasonRewards.items) {
        expectRewards("season", row.soloRewards);
        expectRewards("season", row.guildRewards);
    }
    for (const auto& row : gamedata.seasonTiersData.items)
        products.Expect(row.id, row.reward);
    for (const TournamentData& row : gamedata.tournamentData.items) {
        // These three products are required, while the top reward after them may be left out.
        for (const std::string& product : {row.entryProduct, row.minRewardProduct, row.maxRewardProduct})
            products.Expect(row.id, product);
        products.ExpectIfAny(row.id, row.topReward);
        // Both ends count, because a player can leave without a win: with maxWins of 3 there must
        // be four products, ending in _0 to _3.
        for (int wins = 0; wins <= row.maxWins; ++wins)
            products.Expect(row.id, fmt::format("{}_{}", row.productReward, wins));
        products.Expect(row.id, row.oneTimeRewardsProduct);
        // The two lists belong together by position, so each number of wins needs exactly one
        // product.
        EXPECT_EQ(row.oneTimeRewardsAtWins.size(), row.oneTimeRewardsProduct.size());
    }
    const auto& rewardSets = gamedata.liveOpsEventsRewards;
    for (const LiveOpsEventData& row : gamedata.liveOpsEvents.items) {
        expectRewards(row.id, row.topRewardList);
        EXPECT_THAT(row.userType, testing::AnyOf("USER", LiveOpsEventData::GUILD)) << row.id;
        for (const std::string& set : row.rewardList)
            EXPECT_TRUE(FindByPK(rewardSets, set)) << row.id << " " << set;
    }
    for (const LiveOpsEventRewardData& row : rewardSets.items) {
        expectRewards(row.id, row.rewardItemList);
        products.ExpectIfAny(row.id, row.rewardProduct);
    }
    for (const FTEData& step : gamedata.fte.items)
        for (const std::string& id : step.prereqIds)
            EXPECT_TRUE(FindByPK(gamedata.fte, id)) << step.id << " " << id;
    // A pack has no row of its own. It exists if at least one sticker says that it belongs to it.
    for (const ChatRoomsData& room : gamedata.chatRooms.items)
        for (const std::string& pack : room.stickerPacks)
            EXPECT_TRUE(FindFirst(gamedata.chatStickers, [&](const auto& row) { return row.locPackId == pack; }))
                << room.id << " " << pack;
    // The order of the rows must follow the trophies. Neighbours with equal values are allowed.
    EXPECT_TRUE(std::ranges::is_sorted(gamedata.pvpLeaguesData.items, {}, &PvpLeagueData::trophiesForPromo));
}

// Every locked page or card has a text that says how to unlock it, and there is a way to do that.
TEST(ContentTest, WhatIsLockedTellsAWayToOpenIt)
{
    const GamedataWrapper& gamedata = TheGamedata();
    for (const FeatureData& row : gamedata.featureUnlock.items) {
        EXPECT_FALSE(row.titleId.empty() || row.descId.empty()) << row.id;
        // Comparing the two truth values demands exactly one of them: level 3 with league 0
        // passes, while level 3 with league 2 fails, and so does a row with neither.
        EXPECT_TRUE((row.level > 0) != (row.league > 0)) << row.id << " names one condition, which must open it";
        EXPECT_TRUE(row.level == 0 || FindByPK(gamedata.playerExperience, row.level)) << row.id;
        // Rows that depend on a level have league 0 and are looked up too, so a league with index
        // 0 has to exist.
        EXPECT_TRUE(GetLeagueByIndex(gamedata, row.league)) << row.id;
    }
    for (const CardModel& card : gamedata.cards.items)
        EXPECT_FALSE(GetNameForLeagueNumber(gamedata, card.arenaUnlock).empty()) << card.id;
    // League 0 is exempt. From league 1 on, a promotion must unlock at least one card.
    for (const PvpLeagueData& league : gamedata.pvpLeaguesData.items)
        EXPECT_FALSE(league.number > 0 && GetCardUnlocks(gamedata, league).empty()) << league.id << " brings nothing";
}

TEST(ContentTest, UnitsShowEachStatusEffect)
{
    // The file is searched as plain text and not parsed: an effect named "x" counts as shown if
    // "ec_status_x_default" occurs anywhere in it.
    const std::string pieces = Engine::ReadFile(SourcePath("content/pieces/units.yaml")).value_or("");
    for (const auto& effect : Tzor::Simulation::StatusEffects::All())
        EXPECT_TRUE(pieces.find(fmt::format("ec_status_{}_default", effect.name)) != std::string::npos ||
                    effect.name == "transform") // a unit that is transformed looks like another one
            << effect.name;
}

TEST(ContentTest, TogetherTheCardsDoAllThatUnitsCan)
{
    const auto units = UnitsInPlay();
    std::set<std::string_view> instructions;
    for (const auto& [id, data] : units)
        for (const auto& program : data->programs)
            for (const auto& instruction : program) {
                // Gathered over the programs of all units, because no single unit has to use
                // everything, only all of them together.
                instructions.insert(instruction.Info().mnemonic);
                EXPECT_NE(instruction.code, Tzor::Simulation::InstructionCode::ERR) << id;
            }
    // Programs in the game data can name only the instructions before JMP.
    constexpr auto NAMEABLE = static_cast<size_t>(Tzor::Simulation::InstructionCode::JMP);
    // Relies on the table having its rows in the order of InstructionCode, so that the first rows
    // are the ones before JMP.
    for (const auto& info : std::span(Tzor::Simulation::INSTRUCTION_TABLE).first(NAMEABLE))
        EXPECT_TRUE(instructions.contains(info.mnemonic)) << info.mnemonic;

    std::vector<std::pair<std::string_view, int AgentData::*>> abilities{
        {"tailwind", &AgentData::tailwindDiameter},
        {"knockback", &AgentData::knockbackForce},
        {"transformation", &AgentData::transformationDuration},
        {"stealth", &AgentData::stealthTime},
        {"charge", &AgentData::chargeTime},
        {"shield", &AgentData::shield},
        {"drain", &AgentData::drain},
        {"splash", &AgentData::splashDiameter},
        {"passive damage", &AgentData::passiveDamage},
        {"mana generation", &AgentData::energyGenerationTime},
    };
    // Effects that an attack can cause join the list by themselves. A new one therefore fails this
    // test until some unit in play has it, without a change here.
    for (const auto& effect : Tzor::Simulation::StatusEffects::All())
        if (effect.durations.onAttack)
            abilities.emplace_back(effect.name, effect.durations.onAttack);
    // A value above 0 in at least one unit is enough. Each ability is a pointer to a member, so
    // one predicate serves them all.
    for (const auto& [name, ability] : abilities)
        EXPECT_TRUE(std::ranges::any_of(units, [member = ability](const auto& unit) {
            return (*unit.second).*member > 0;
        })) << name;

    for (CardTypes type : {CardTypes::TROOP, CardTypes::BUILDING, CardTypes::SPELL, CardTypes::TOWER,
                           CardTypes::SPECIAL, CardTypes::SPANWED})
        EXPECT_TRUE(FindFirst(TheGamedata().cards, [&](const CardModel& card) { return card.cardType == type; }));
}

// The damage or frost that some units cause when they die must reach an enemy next to them.
TEST(ContentTest, LastStrikesLand)
{
    // Counted because the filter below might skip every unit, and the test would then pass without
    // having tried anything.
    int strikes = 0;
    for (const auto& [id, data] : UnitsInPlay()) {
        const bool freezes = data->freezeDurationOnDeath > 0;
        if (data->IsSpellOrSpecial() || (!freezes && data->deathDamage == 0))
            continue;
        Duel duel(id, "unit_bogleech");
        duel.TickTo(5);
        // Read just before the kill, so damage from the first five ticks doesn't count as a last
        // strike.
        const int health = duel.enemy.health;
        duel.unit.ApplyKill(duel.match, true);
        duel.TickTo(15);
        // A unit that freezes is judged by the frost alone, even if it also does damage. The frost
        // must still be there at tick 15, ten ticks after the kill.
        EXPECT_TRUE(freezes ? duel.enemy.freezeCount > 0 : duel.enemy.health < health) << id;
        ++strikes;
    }
    EXPECT_GT(strikes, 0);
}

// The ticks in which the unit strikes for the first three times, at an enemy that stands still and doesn't fall.
static std::vector<int> Strike(const std::string& id, const AgentData& data, const Duel::Places& places)
{
    Duel duel(id, data.targetType == 0 ? "unit_needlepost" : "unit_bogleech", places);
    std::vector<int> strikes;
    // Events of both sides arrive here, so the index of the agent picks out those of the unit. The
    // callback refers to locals of this function, which is fine as the match doesn't outlive them.
    duel.match.onEvent = [&](const Tzor::Simulation::AIEvent& event) {
        if (event.agentIndex == duel.unit.agentIndex && event.eventType == Tzor::Simulation::AIEventTypes::ATTACK)
            strikes.push_back(duel.match.TotalTicks());
    };
    // A unit that can't reach its enemy would otherwise run forever. After 400 ticks the list is
    // returned as it is, and callers see from its length that strikes are missing.
    while (strikes.size() < 3 && duel.match.TotalTicks() < 400) {
        // Repeated before each tick, so that neither side falls before the third strike, however
        // hard the other hits.
        duel.unit.health = duel.enemy.health = duel.enemy.registeredHealth = 1000;
        duel.unit.immuneCount = 2; // status effects from its enemy could change its pace
        duel.enemy.killFrame = 0;
        // Only the enemy is put back in its place. The unit may walk, which the test of the
        // field's edges and the river depends on.
        duel.enemy.posX = places.enemy.x;
        duel.enemy.posY = places.enemy.y; // some units push their enemy away
        duel.match.Tick();
    }
    return strikes;
}

// Units must keep the hit speed of their card even if their own program makes them wait for something else, as Skimmer
// waits for his stone.
TEST(ContentTest, UnitsStrikeAsOftenAsTheirCardsSay)
{
    for (const auto& [id, data] : UnitsInPlay()) {
        // Units without a hit speed have no pace to measure.
        if (data->hitSpeed == 0)
            continue;
        const std::vector<int> strikes = Strike(id, *data, {});
        // ASSERT, since the list is read at fixed positions below.
        ASSERT_EQ(strikes.size(), 3u) << id;
        // The pause between the second and third strike is used, because the time up to the first
        // also contains the approach.
        const int pause = (strikes[2] - strikes[1]) * Tzor::Simulation::AIMath::MILISECONDS_PER_TICK;
        // Ticks are coarser than milliseconds, so 5 percent either way is allowed: a hit speed of
        // 1200 accepts pauses from 1140 to 1260.
        EXPECT_NEAR(pause, data->hitSpeed, 0.05 * data->hitSpeed) << id;
    }
}

// Units must reach enemies at the edges of the field and at the river.
TEST(ContentTest, UnitsGetAtTheirEnemiesEverywhere)
{
    // The first place is that of the unit, the second that of its enemy. The last two cases put
    // them on different sides of the river, so the unit has to find the way over a bridge within
    // the 400 ticks of Strike().
    const std::pair<const char*, Duel::Places> cases[] = {
        {"at the field's edge", {{16300, 9000}, {17800, 9000}}},
        {"across the river, beside a bridge", {{5560, 14400}, {5440, 18400}}},
        {"across the river, far from the bridge", {{8000, 14400}, {5400, 17800}}},
    };
    // Buildings and spells don't walk, so only troops that strike are tried.
    for (const auto& [id, data] : UnitsInPlay())
        for (const auto& [where, places] : cases)
            if (data->hitSpeed > 0 && data->IsTroop()) {
                EXPECT_EQ(Strike(id, *data, places).size(), 3u) << id << " " << where;
            }
}

// Gives one side its cards and towers, all at level 1. The deck needs three towers: the first goes
// to objective 4, the second to 2 and the third to 1.
static void SetUpSide(Tzor::Simulation::AISystem& match, int slot, const PvpDecksData& deck)
{
    std::vector<Tzor::Simulation::AICardLevel> cards;
    for (const std::string& card : deck.cards)
        cards.push_back({card, 1});
    match.AddCardsForSlot(slot, cards, {{"card_earthsong", 1}}, true);
    for (const auto& [tower, objective] : {std::pair(0, 4), {1, 2}, {2, 1}})
        match.AddAISystemCommand(match.NewTowerCommand(slot, deck.tower[tower], 1, objective));
}

// The stars that each deck wins when bots play both.
static std::array<int, 2> LetBotsPlay(const PvpDecksData& deck, const PvpDecksData& other)
{
    using namespace Tzor::Simulation;
    constexpr int MANY_WINS = 1000; // bots play slowly against players with few wins
    // Static, so the many battles of the league test share one provider instead of building it for
    // each.
    static const auto provider =
        std::make_shared<AISystemClientGameDataProvider>(TheGamedata(), "content", DataBattleMode::REGULAR, MANY_WINS);
    // The id names both decks in order, so the return match with swapped sides has another id.
    AISystem match(provider, {.matchID = fmt::format("{} against {}", deck.id, other.id)});
    for (int slot : {0, 1}) {
        match.AddBotForSlot(slot);
        SetUpSide(match, slot, slot == 0 ? deck : other);
    }
    // Checked before the first tick, so a deck that the match refuses is reported as such and not
    // as an odd score.
    EXPECT_EQ(match.SetUpError(), "");
    while (match.ShouldTick()) {
        match.Tick();
        match.LateTick();
    }
    // The loop ends when the match wants no more ticks. This makes sure that it was decided by
    // then and that the score is final.
    EXPECT_TRUE(match.MatchOver());
    return {match.Score(0), match.Score(1)};
}

TEST(ContentTest, NoRivalOfALeagueBeatsOrFearsAllOthers)
{
    std::map<int, std::vector<const PvpDecksData*>> leagues;
    for (const PvpDecksData& deck : TheGamedata().pvpDecksData.items)
        if (deck.leagueRequired > 0) // decks of league 0 are for the tutorial
            leagues[deck.leagueRequired].push_back(&deck);
    // The lookup creates an empty list for a league without decks, which then fails the comparison
    // with 5. League 0 is let through before the lookup.
    for (const PvpLeagueData& league : TheGamedata().pvpLeaguesData.items)
        EXPECT_TRUE(league.number == 0 || leagues[league.number].size() >= 5) << league.id;

    int decided = 0, withoutTower = 0;
    for (const auto& [league, decks] : leagues) {
        std::map<std::string, int> lead; // for each deck, the battles won less those lost
        // Goes through ordered pairs, so each two decks meet twice, once on either side. Five
        // decks play 20 battles.
        for (const PvpDecksData* deck : decks)
            for (const PvpDecksData* other : decks) {
                if (deck == other)
                    continue;
                const auto [stars, otherStars] = LetBotsPlay(*deck, *other);
                // The sign of the difference: 3 stars against 1 give 1, the reverse gives -1, and
                // equal stars give 0.
                const int won = (stars > otherStars) - (stars < otherStars);
                lead[deck->id] += won;
                lead[other->id] -= won;
                decided += won != 0;
                withoutTower += stars + otherStars == 0;
            }
        // With n decks each plays 2(n - 1) battles, and its lead must stay below 2n - 3. For five
        // decks that is 8 battles and a limit of 7: seven victories and one defeat make 6 and
        // pass, seven victories and a draw fail. abs() applies the same limit to decks that lose.
        for (const auto& [deck, matches] : lead)
            EXPECT_LT(std::abs(matches), static_cast<int>(2 * decks.size()) - 3) << deck;
    }
    // These two keep the battles varied: many must have a winner, but in many others neither side
    // may win a star.
    EXPECT_GT(decided, 40);
    EXPECT_GT(withoutTower, 20);
}

// The tick in which a card's unit has walked up its lane to the bridge; 0 if it never gets there. `ahead` is a card of
// the same player that stands in the way; null for a free lane.
static int ReachBridge(const CardModel& card, const CardModel* ahead)
{
    using namespace Tzor::Simulation;
    static const auto provider = std::make_shared<AISystemClientGameDataProvider>(TheGamedata(), "content");
    AISystem match(provider, {.matchID = "a lane", .isFTE = true});
    for (int slot : {0, 1})
        for (const auto& [tower, objective] :
             {std::pair("card_tower_king", 4), {"card_tower_arena", 1}, {"card_tower_arena", 2}})
            match.AddAISystemCommand(match.NewTowerCommand(slot, tower, 1, objective));
    match.Tick();
    // Energy can't be set directly, so the state is copied, changed and put back. With 20, both
    // cards can be played in the same tick without waiting.
    AISystem::AISystemSnapshot rich = match.CreateSnapshot();
    rich.standing.players[0].energy = 20;
    match.RestoreAISystemState(rich);
    // Both cards go into column 3, so they share a lane. Only the row differs.
    const auto play = [&](const CardModel& played, int row) {
        const IntVector2 place = AIWorld::SnapToGrid({3, row});
        match.AddAISystemCommand(match.NewUseCardCommand(0, 1, played.id, match.TotalTicks(), 0, place.x, place.y));
    };
    // The friend is played first and in row 11, three rows nearer to the bridge than the card,
    // which starts in row 8 and has to pass it.
    if (ahead)
        play(*ahead, 11);
    play(card, 8);
    while (match.TotalTicks() < 600) {
        match.Tick();
        // The towers were given objectives 4, 1 and 2, so objective 0 leaves them out. If the card
        // brings several units, the first one past 13500 counts.
        for (const AgentView& unit : match.Agents())
            if (unit.Objective() == 0 && unit.Data().cardID == card.id && unit.PosY() > 13500)
                return match.TotalTicks();
    }
    return 0;
}

// A unit gets past its friends, also past units that guard a spot and return to it when they are pushed away.
TEST(ContentTest, NobodyIsHeldUpByAFriend)
{
    constexpr int PATIENCE = 60; // ticks
    int walkers = 0;
    for (const CardModel& card : TheGamedata().cards.items) {
        // Cards other than troops are not even tried. They get the same 0 as a troop that never
        // reaches the bridge.
        const int alone = card.cardType == CardTypes::TROOP ? ReachBridge(card, nullptr) : 0;
        if (alone == 0) // the unit stays where it was put
            continue;
        ++walkers;
        // The card itself is left out as its own friend, because ReachBridge() tells units apart
        // by the id of their card.
        for (const CardModel& ahead : TheGamedata().cards.items)
            if (ahead.id != card.id && (ahead.cardType == CardTypes::TROOP || ahead.cardType == CardTypes::BUILDING)) {
                const int arrival = ReachBridge(card, &ahead);
                // An arrival of 0 means never, so it has to be excluded before the comparison. A
                // unit that needs 200 ticks alone must arrive before tick 260 here.
                EXPECT_TRUE(arrival > 0 && arrival < alone + PATIENCE) << card.id << " behind " << ahead.id;
            }
    }
    // Guards against a pass without any pairs, for example if all units stopped walking.
    EXPECT_GT(walkers, 10);
}

// Plays the tutorial battle that follows after this many victories, and returns the newcomer's stars minus the rival's.
// The newcomer plays a card every `pause` seconds, or none if `pause` is 0. The cards come in the order of the deck:
// four at one bridge, then four at the other.
static int LeadInFirstBattle(int victories, int pause, const std::string& seed)
{
    using namespace Tzor::Simulation;
    // Made anew for each battle, unlike the other providers, because the number of victories is
    // part of it.
    const auto provider =
        std::make_shared<AISystemClientGameDataProvider>(TheGamedata(), "content", DataBattleMode::REGULAR, victories);
    AISystem match(provider, {.matchID = seed});
    // Only the towers are given here. The cards follow from the game data: all deck cards that are
    // unlocked in league 0, in the order of their table.
    PvpDecksData newcomer{.tower = {"card_tower_king", "card_tower_arena", "card_tower_arena"}};
    for (const CardModel& card : TheGamedata().cards.items)
        if (card.arenaUnlock == 0 && IsDeckCard(card))
            newcomer.cards.push_back(card.id);
    const auto& cards = newcomer.cards;
    // Slot 1 alone has a bot. Slot 0 does nothing except what the loop below orders.
    match.AddBotForSlot(1);
    SetUpSide(match, 0, newcomer);
    // Battles are numbered by the victories before them, so `victories` must be less than the
    // number of rows in fteBattles.
    SetUpSide(match, 1, *FindByPK(TheGamedata().pvpDecksData, TheGamedata().fteBattles.items[victories].deckId));
    EXPECT_EQ(match.SetUpError(), "");
    for (size_t played = 0; match.ShouldTick();) {
        // Testing `pause` first avoids a division by zero. Comparing with the last tick of each
        // period means that the first card comes after a full pause, not at tick 0.
        if (pause > 0 && match.TotalTicks() % AISystem::SecondsToTicks(pause) == AISystem::SecondsToTicks(pause) - 1) {
            // Integer division groups the cards by four: cards 0 to 3 go to column 14, 4 to 7 to
            // column 4, 8 to 11 to column 14 again.
            const IntVector2 bridge = AIWorld::SnapToGrid({played / 4 % 2 ? 4 : 14, 12});
            // The counter is raised only here, after the bridge has been chosen with its old
            // value. The remainder starts the deck over when all cards have been played.
            match.AddAISystemCommand(match.NewUseCardCommand(0, 1, cards[played++ % cards.size()], match.TotalTicks(),
                                                             0, bridge.x, bridge.y));
        }
        match.Tick();
        match.LateTick();
    }
    return match.Score(0) - match.Score(1);
}

TEST(ContentTest, FirstRivalsBeatWhoeverStandsIdleAndLoseToWhoeverPlays)
{
    for (int victories = 0; victories < std::ssize(TheGamedata().fteBattles.items); ++victories) {
        int won = 0;
        for (const char* seed : {"Pinefoot", "Tansynose", "Hazelpaw", "Sedgenose"}) {
            // Must hold for each seed: whoever does nothing has to lose, and a draw isn't enough.
            EXPECT_LT(LeadInFirstBattle(victories, 0, seed), 0) << victories << " " << seed;
            // A draw doesn't count as won. Together with the limit below, one of the four seeds
            // may go wrong for a newcomer who plays every 8 seconds.
            won += LeadInFirstBattle(victories, 8, seed) > 0;
        }
        EXPECT_GE(won, 3) << "after " << victories << " victories";
    }
}
