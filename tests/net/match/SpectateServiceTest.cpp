#include "MatchTest.h"

using namespace Tzor::Client;

namespace {

struct SpectateServiceTest : MatchTest
{
    // The ids of the plays that wait for the battle.
    std::string Kept()
    {
        std::string ids;
        for (const auto& action : Spectating().MissedActions())
            ids += action.actionId.value_or("") + " ";
        return ids;
    }
};

} // namespace

TEST_F(SpectateServiceTest, KeepsEveryPlayUntilTheBattleRuns)
{
    battle.isRunning = false;
    const std::string action = "/spectate/match-action";

    // Two plays arrive before the answer: one of the match watched before, and one of this match.
    peer.Run("held['/match/spectate'] = []; globalThis.command = { card_id: 'card' }");
    std::string watched;
    Spectating().SpectateMatch("friend", [&](const Error&, const auto& match) { watched = match.match->matchId; });
    Push(action, "{ match_id: 'old', action_id: '1', command }");
    Push(action, "{ match_id: 'a', action_id: '2', command }");
    peer.Run("held['/match/spectate'][0](null, { result: { match: { match_id: 'a' }, start_ts: 50, spectators: 3 } })");
    Settle();
    EXPECT_EQ(watched, "a");
    EXPECT_EQ(Kept(), "2 ");
    EXPECT_EQ(Matches().StartTimestamp(), 50);
    EXPECT_EQ(Matches().Spectators(), 3);

    // The socket is lost for a moment, and with it the push of play 3.
    peer.Run("answers['/match/get-match-commands'] = { use_card_commands: [{ action_id: '3', card_id: 'card' }] };"
             "globalThis.old = socket; frames.terminate()");
    ASSERT_TRUE(Await([&] {
        clock.Advance(0.01);
        return Spectating().MissedActions().size() > 1;
    }));
    EXPECT_EQ(Asked("/match/rejoin-match"), R"([{"match_id":"a","spectate":true}])");
    EXPECT_EQ(Kept(), "2 3 ");

    battle.isRunning = true;
    Push(action, "{ match_id: 'a', action_id: '4', command }");
    Push(action, "{ action_id: '5', command }");
    EXPECT_EQ(battle.plays, "4 5 ");
    Spectating().LeaveMatch();
    EXPECT_EQ(Asked("/match/leave-spectate"), R"([{"match_id":"a"}])");
    EXPECT_EQ(Kept(), "");
}

// The server answers the repeated request as it did before the socket was lost. Play 3 was made and pushed in between.
TEST_F(SpectateServiceTest, MissesNoPlayIfTheSocketIsLostBeforeTheAnswer)
{
    battle.isRunning = false;
    peer.Run("held['/match/spectate'] = [];"
             "answers['/match/get-match-commands'] = { use_card_commands: [{ action_id: '3', card_id: 'card' }] }");
    Spectating().SpectateMatch("friend", [](auto&&...) {});
    Settle();
    peer.Run("frames.terminate()");
    ASSERT_TRUE(Await([&] {
        clock.Advance(0.05);
        return peer.Evaluate("held['/match/spectate'].length") == 2;
    }));
    peer.Run("held['/match/spectate'][1](null, { result: { match: { match_id: 'a' } } })");
    Settle();
    Settle();
    EXPECT_EQ(Kept(), "3 ");
}
