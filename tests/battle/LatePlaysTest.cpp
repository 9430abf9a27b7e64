// However plays reach this client, its battle ends up the same as everybody else's.

#include "BattleTest.h"

#include "net/match/KrelPVPService.h"

#include <algorithm>
#include <random>

using namespace Krel;

TEST_F(BattleTest, IsTheSameHoweverPlaysArrive)
{
    struct Arrival
    {
        const char* name;
        int first; // ticks of the two plays
        int second;
        int firstArrives; // the tick at which the first play arrives; 0: it is lost
        int secondArrives;
        bool asksAtOnce; // asks the server for lost plays at once, not only at the end
    };
    constexpr Arrival ARRIVALS[] = {
        {"in time", 200, 260, 180, 230, false},
        {"late, each gone back to", 200, 260, 290, 300, false},
        {"the first one after the second", 200, 260, 320, 290, false},
        {"the first one lost, the second early", 200, 260, 0, 230, true},
        {"the first one lost, the second late", 200, 260, 0, 300, true},
        {"both found at the end", 200, 260, 0, 0, false},
        // A play may have to wait for mana until after the player's next play.
        {"the second runs before the first, and came before it", 300, 260, 280, 230, false},
        {"the second runs before the first, which is lost", 300, 260, 0, 230, true},
        {"both run in one tick, in which the second waits for the first", 260, 260, 400, 230, false},
    };
    for (const Arrival& arrival : ARRIVALS) {
        SCOPED_TRACE(arrival.name);
        tables.SetConstant("battle_restore_on_missed_action", arrival.asksAtOnce ? "true" : "false");
        const Action first = Play("1", arrival.first), second = Play("2", arrival.second, "1");
        const uint64_t expected = PlainReplay({first, second});
        ServerKnows({first, second});
        answers.clear();
        KrelGame& battle = Start();
        for (int tick = 2; tick < 420; ++tick) {
            ASSERT_NO_FATAL_FAILURE(PlayTo(battle, tick));
            if (tick == arrival.firstArrives)
                battle.ProcessPvpAction(first, Note("1"));
            if (tick == arrival.secondArrives) {
                battle.ProcessPvpAction(second, Note("2"));
                battle.ProcessPvpAction(second, Note("again"));
            }
        }
        EXPECT_EQ(Finish(battle), expected);
        EXPECT_EQ(answers.find("1+ ") != std::string::npos, arrival.firstArrives != 0) << answers;
        EXPECT_EQ(answers.find("2+ ") != std::string::npos, arrival.secondArrives != 0) << answers;
        EXPECT_EQ(std::ranges::count(answers, ' '), (arrival.firstArrives ? 1 : 0) + (arrival.secondArrives ? 2 : 0))
            << answers;
    }
}

// Both players' plays come in any order, early, late, twice or never, while the server's list grows.
TEST_F(BattleTest, EndsLikeTheServersListOfPlays)
{
    constexpr int BATTLES = 80, PLAYS = 6;
    for (int seed = 0; seed < BATTLES; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        const auto pick = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
        tables.SetConstant("battle_restore_on_missed_action", seed % 2 ? "true" : "false");

        std::vector<int> sent(PLAYS); // ticks
        std::ranges::generate(sent, [&] { return pick(1, 800); });
        std::ranges::sort(sent);
        std::vector<Action> plays;
        std::multimap<int, int> arrivals; // plays by the tick at which they arrive
        std::string last[2];
        for (int i = 0; i < PLAYS; ++i) {
            const int slot = pick(0, 1);
            const std::string id = std::to_string(i + 1);
            const int tick = (sent[i] + 30 + pick(0, 90)) / 10 * 10; // often the same tick for several plays
            plays.push_back(Play(id, tick, std::exchange(last[slot], id), slot));
            plays.back().command->cardId = DECK[pick(0, 7)];
            plays.back().command->positionX = pick(0, 17) * 1000 + 500;
            if (seed % 3 == 0 || pick(0, 4) > 0)
                arrivals.emplace(sent[i] + (pick(0, 1) ? pick(1, 30) : pick(1, 400)), i);
            if (pick(0, 4) == 0)
                arrivals.emplace(sent[i] + pick(1, 400), i);
        }
        const uint64_t expected = PlainReplay(plays);

        std::vector<int> answered;
        KrelGame& battle = Start();
        size_t known = 0;
        for (int tick = 1; tick < END && !battle.MatchEnded(); ++tick) {
            ASSERT_NO_FATAL_FAILURE(Step(battle));
            const size_t before = known;
            while (known < plays.size() && sent[known] <= tick)
                ++known;
            if (known != before)
                ServerKnows({plays.begin(), plays.begin() + static_cast<std::ptrdiff_t>(known)});
            for (auto [next, end] = arrivals.equal_range(tick); next != end; ++next) {
                answered.push_back(0);
                battle.ProcessPvpAction(plays[next->second], [&, i = answered.size() - 1](bool) { ++answered[i]; });
            }
        }
        PlayToEnd(battle);
        EXPECT_EQ(Replay(battle.Simulation().GetSerializedCommands()), expected) << "what it saves";
        EXPECT_EQ(Finish(battle), expected);
        EXPECT_EQ(std::ranges::count(answered, 1), static_cast<std::ptrdiff_t>(answered.size()));
    }
}

TEST_F(BattleTest, GoesOnWhenAPlayArrivesWhileItsEndIsChecked)
{
    const Action play = Play("1", 700);
    const uint64_t expected = PlainReplay({play});
    ServerKnows({Play("2", 5000)}); // a play after the end, which mustn't keep the match from ending
    KrelGame& battle = Start();
    PlayTo(battle, END);
    battle.ProcessPvpAction(play, Note("1"));
    PlayToEnd(battle);
    battle.ProcessPvpAction(Play("3", 300), Note("3")); // too late: the result has been reported
    EXPECT_EQ(Finish(battle), expected);
    EXPECT_EQ(answers, "1+ 3- ");
}

TEST_F(BattleTest, GoesBackOnlyWhereGameDataWantsIt)
{
    tables.SetConstant("battle_restore_on_invalid_tick", "false");
    const uint64_t expected = PlainReplay({});
    ServerKnows({Play("1", 200)});
    KrelGame& battle = Start();
    PlayTo(battle, 250);
    battle.ProcessPvpAction(Play("1", 200), Note("1"));
    EXPECT_EQ(Finish(battle), expected);
    EXPECT_EQ(answers, "1- ");
}

TEST_F(BattleTest, LeavesOutAPlayFromBeforeItsBeginning)
{
    const Action play = Play("2", 200);
    const uint64_t expected = PlainReplay({play});
    KrelGame& battle = Start();
    PlayTo(battle, 250);
    battle.ProcessPvpAction(Play("1", -5), Note("1"));
    battle.ProcessPvpAction(play, Note("2"));
    EXPECT_EQ(Finish(battle), expected);
    EXPECT_EQ(answers, "2+ 1- ");
}

// After a restart of the program, the match is already running, and all plays come from the server's list.
TEST_F(BattleTest, IsRejoinedWithAllItsPlays)
{
    const std::vector<Action> plays = {Play("1", 40), Play("2", 100, "", 0), Play("3", 230, "1")};
    ServerKnows(plays);
    KrelData record = Record();
    record.forceReconnect = true;
    EXPECT_EQ(Finish(Start(record)), PlainReplay(plays));
}

// The opponent has played while this client was loading, so those plays never reached it.
TEST_F(BattleTest, LearnsWhatWasPlayedWhileItLoaded)
{
    auto& matches = client.Get<Tzor::Client::KrelPVPService>();
    matches.SendReady({});
    ASSERT_TRUE(Await([&] { return matches.Ready(); }));
    ServerKnows({Play("1", 200)});
    KrelData record = Record();
    record.forceClientSlot = false;
    KrelGame& battle = Start(record);
    EXPECT_TRUE(Await([&] { return battle.Simulation().IsDuplicateCommand("1"); }));
    Leave(battle);
}

// The server refuses to send its list of plays. The battle goes on with those that have arrived, and asks again at its
// end.
TEST_F(BattleTest, OutlastsAServerThatRefusesItsList)
{
    tables.SetConstant("battle_restore_on_missed_action", "true");
    Answer("/match/get-match-commands", ErrorReply(400));
    KrelGame& battle = Start();
    PlayTo(battle, 100);
    battle.ProcessPvpAction(Play("2", 150, "1"), Note("2"));
    PlayTo(battle, 400);
    EXPECT_EQ(Seen("/match/get-match-commands").size(), 1u);

    const std::vector<Action> plays = {Play("1", 120), Play("2", 150, "1")};
    ServerKnows(plays);
    EXPECT_EQ(Finish(battle), PlainReplay(plays));
    EXPECT_EQ(answers, "2+ ");
}
