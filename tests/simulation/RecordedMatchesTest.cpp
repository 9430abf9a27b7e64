// Every build of the game must compute the same match, whatever compiler, options and processor made it. Builds can't
// play against each other here, so each one is compared with results that were recorded once.
//
// The matches have game data of their own: RecordedMatches.json, and the timings of TestGameData. If you change these
// or a rule on purpose, replace the old line of numbers by the one that the failing test prints, and give the game a
// new "gameplay_data_version" (ReplayVersionTest prints it), since old replays would show other matches. Any other
// difference is a desync between players: the digests by tick, printed by two builds, tell when it starts.

#include "TestMatch.h"
#include "support/Folders.h"
#include "json/Json.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <fstream>

namespace Tzor::Simulation {

namespace {

constexpr int TOWER_LEVEL = 15; // so high that the towers stand until every card was played

struct RecordedGameData : TestGameData
{
    std::vector<AICardLevel> deckCards; // all that a player can have, at mixed levels
    std::vector<AICardLevel> abilityCards;

    RecordedGameData()
    {
        std::ifstream file(SourcePath("tests/simulation/RecordedMatches.json"));
        const Json::Value json = Json::ParseText(std::string{std::istreambuf_iterator<char>(file), {}});
        escalationMultiplier = 20;
        constants = {{"ms_json", Json::ToText(json.at("moveSpeeds"))},
                     {"battle_boost_percentage", "35"},
                     {"battle_slow_percentage", "35"},
                     {"battle_stone_percentage", "140"}};
        bot.actionFrequency = 1.5F;
        for (const Json::Value& unit : json.at("units").as_array())
            AddUnit(Json::Read<std::string>(unit.at("id")), Json::ToText(unit.at("stats")));
        for (const auto& card : Json::Read<std::vector<AICardModel>>(json.at("cards"))) {
            using enum GameplayCommon::CardTypes;
            AddCard(card);
            if (card.cardType == SPECIAL)
                abilityCards.push_back({card.id, 4});
            else if (card.cardType != TOWER && card.cardType != SPANWED)
                deckCards.push_back({card.id, 1 + static_cast<int>(deckCards.size()) * 5 % 13});
        }
        Json::Read(json.at("programs"), programs);
        for (const Json::Value& layout : json.at("layouts").as_array())
            for (const auto& offset : Json::Read<std::vector<std::vector<int>>>(layout.at("offsets")))
                layouts[Json::Read<std::string>(layout.at("id"))].push_back({offset.at(0), offset.at(1)});
    }
};

std::unique_ptr<AISystem> MakeRecorded(const std::shared_ptr<RecordedGameData>& data, int number, int localSlot,
                                       bool hasClock)
{
    data->manaInterval = hasClock ? 40 : 15; // 15: scripted players can always pay
    auto match =
        std::make_unique<AISystem>(data, MatchSettings{.matchID = fmt::format("match {}", number), .isFTE = !hasClock});
    match->SetLocalPriority(localSlot);
    const char* arenaTowers[] = {"card_tower_arena", "card_tower_briar", "card_tower_dew"};
    for (int slot : {0, 1}) {
        match->AddAISystemCommand(match->NewTowerCommand(slot, "card_tower_king", TOWER_LEVEL, 4));
        for (int objective : {1, 2})
            match->AddAISystemCommand(
                match->NewTowerCommand(slot, arenaTowers[(number + objective) % 3], TOWER_LEVEL, objective));
    }
    return match;
}

// Two bots with eight cards each.
std::unique_ptr<AISystem> MakeBotMatch(const std::shared_ptr<RecordedGameData>& data, int number, int localSlot)
{
    auto match = MakeRecorded(data, number, localSlot, true);
    for (int slot : {0, 1}) {
        std::vector<AICardLevel> deck;
        for (int i = 0; i < AICardLoadout::MAX_CARD_COUNT; ++i)
            deck.push_back(
                data->deckCards[((number + slot) * AICardLoadout::MAX_CARD_COUNT + i) % data->deckCards.size()]);
        const AICardLevel& ability = data->abilityCards[(number + slot) % data->abilityCards.size()];
        match->AddBotForSlot(slot);
        EXPECT_TRUE(match->AddCardsForSlot(slot, deck, {ability}, true));
    }
    return match;
}

// Both sides play every card there is, again and again, until a king tower falls.
std::unique_ptr<AISystem> MakeScriptedMatch(const std::shared_ptr<RecordedGameData>& data, int number, int localSlot)
{
    auto match = MakeRecorded(data, number, localSlot, false);
    for (int slot : {0, 1})
        EXPECT_TRUE(match->AddCardsForSlot(slot, data->deckCards, data->abilityCards, true));
    std::vector<AICardLevel> cards = data->deckCards;
    cards.insert(cards.end(), data->abilityCards.begin(), data->abilityCards.end());
    for (int i = 0; i < 200; ++i) {
        const AICardLevel& card = cards[i / 2 * 7 % cards.size()];
        const bool isSpell = data->GetCardModel(card.cardID)->cardType == GameplayCommon::CardTypes::SPELL;
        const TestPlay play{30 + i / 2 * 75, i % 2, card.cardID.c_str(), 1500 + i * 7919 % 15000,
                            4000 + i * 3571 % (isSpell ? 18000 : 10000)};
        const auto command = MakePlay(*match, play, i + 1);
        command->level = card.level;
        match->AddAISystemCommand(command);
    }
    return match;
}

// Returns the digests of every 100th tick and of the last one.
std::vector<uint64_t> PlayToTheEnd(AISystem& match)
{
    std::vector<uint64_t> digests;
    while (match.ShouldTick() && match.TotalTicks() < 9000) {
        match.Tick();
        if (match.TotalTicks() % 100 == 0 || !match.ShouldTick())
            digests.push_back(match.Digest());
    }
    return digests;
}

} // namespace

TEST(RecordedMatchesTest, AreTheSameInEveryBuild)
{
    const auto data = std::make_shared<RecordedGameData>();
    std::vector<uint64_t> matches;
    std::string byTick;
    for (const auto make : {MakeBotMatch, MakeBotMatch, MakeBotMatch, MakeBotMatch, MakeScriptedMatch}) {
        const int number = static_cast<int>(matches.size());
        const std::vector<uint64_t> digests = PlayToTheEnd(*make(data, number, 0));
        EXPECT_EQ(PlayToTheEnd(*make(data, number, 1)), digests) << "match " << number << " on the other side";
        uint64_t& all = matches.emplace_back();
        for (uint64_t digest : digests)
            all = all * 31 + digest;
        byTick += fmt::format("match {}: {:x}\n", number, fmt::join(digests, " "));
    }
    EXPECT_EQ(fmt::format("{:016x}", fmt::join(matches, " ")),
              "b4b45a190a697d24 102e8b4673a15cba 049d9e51cdb6ebfd c79de7fe6faec49e b012fe8f9ed7ec8c")
        << "digests of every 100th tick:\n"
        << byTick;
}

// A match that is restored from a snapshot goes on in the same way, whatever the cards do.
TEST(RecordedMatchesTest, GoOnFromTheirSnapshots)
{
    const auto data = std::make_shared<RecordedGameData>();
    const auto straight = MakeScriptedMatch(data, 4, 0);
    while (straight->ShouldTick() && straight->TotalTicks() < 6000) {
        const AISystem::AISystemSnapshot snapshot = straight->CreateSnapshot();
        const std::string json = straight->SnapshotAISystemStateJson();
        TickTo(*straight, snapshot.totalTicks + 250);
        for (bool fromText : {false, true}) {
            const auto fresh = MakeScriptedMatch(data, 4, 1);
            if (fromText)
                ASSERT_TRUE(fresh->RestoreAISystemState(json));
            else
                fresh->RestoreAISystemState(snapshot);
            TickTo(*fresh, straight->TotalTicks());
            ASSERT_EQ(AISystem::FirstDifference(fresh->CreateSnapshot(), straight->CreateSnapshot()), "")
                << "from tick " << snapshot.totalTicks << (fromText ? " as text" : "");
        }
    }
}

} // namespace Tzor::Simulation
