// However plays reach this client, it ends up in the battle that everybody else sees.

#include "BattleTest.h"

using namespace Krel;

TEST_F(BattleTest, IsTheSameHoweverPlaysArrive)
{
    const Action first = Play("1", 200), second = Play("2", 260, "1");
    struct Arrival
    {
        const char* name;
        int firstAt; // tick; 0: it is lost
        int secondAt;
        bool rebuildsAtOnce; // else at the end
    };
    constexpr Arrival arrivals[] = {
        {"in time", 180, 230, false},
        {"late, each rolled back to", 290, 300, false},
        {"the first one after the second", 320, 290, false},
        {"the first one lost, and the second early", 0, 230, true},
        {"the first one lost, and the second late", 0, 300, true},
        {"both found at the end", 0, 0, false},
    };
    uint64_t expected = 0;
    for (const Arrival& arrival : arrivals) {
        SCOPED_TRACE(arrival.name);
        constants.values["battle_restore_on_missed_action"] = arrival.rebuildsAtOnce ? "true" : "false";
        // Plays after the end must not keep it from ending.
        ServerKnows({Play("1", 200), Play("2", 260, "1"), Play("3", 5000, "2")});
        answers.clear();
        KrelGame& battle = Start();
        std::string heard;
        for (int tick = 2; tick < 350; ++tick) {
            PlayTo(battle, tick);
            if (tick == arrival.firstAt)
                battle.ProcessPvpAction(Play("1", 200), Note("1")), heard += "1";
            if (tick == arrival.secondAt) {
                battle.ProcessPvpAction(Play("2", 260, "1"), Note("2")), heard += "2";
                battle.ProcessPvpAction(Play("2", 260, "1"), Note("again"));
            }
        }
        const uint64_t digest = Finish(battle);
        expected = expected ? expected : digest;
        EXPECT_EQ(digest, expected);
        for (const char* id : {"1", "2"})
            EXPECT_EQ(answers.find(std::string(id) + "+ ") != std::string::npos, heard.find(id) != std::string::npos)
                << answers;
        EXPECT_EQ(answers.find('-'), std::string::npos) << answers;
        EXPECT_EQ(std::ranges::count(answers, '+'), heard.size() + (arrival.secondAt ? 1 : 0)) << answers;
    }
}

TEST_F(BattleTest, GoesOnWhenAPlayArrivesWhileItsEndIsChecked)
{
    KrelGame& undisturbed = Start();
    undisturbed.ProcessPvpAction(Play("1", 700), {});
    const uint64_t expected = Finish(undisturbed);

    KrelGame& battle = Start();
    PlayTo(battle, END);
    battle.ProcessPvpAction(Play("1", 700), Note("1"));
    EXPECT_EQ(Finish(battle), expected);
    EXPECT_EQ(answers, "1+ ");
}

TEST_F(BattleTest, KeepsItsSnapshotsWhenAPlayIsOlderThanAllOfThem)
{
    KrelGame& undisturbed = Start();
    undisturbed.ProcessPvpAction(Play("2", 200), {});
    const uint64_t expected = Finish(undisturbed);

    KrelGame& battle = Start();
    PlayTo(battle, 250);
    battle.ProcessPvpAction(Play("1", -5), Note("1"));
    battle.ProcessPvpAction(Play("2", 200), Note("2"));
    EXPECT_EQ(Finish(battle), expected);
    EXPECT_EQ(answers, "2+ 1- ");
}
