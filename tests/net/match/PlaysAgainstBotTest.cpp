/*
 * Checks what becomes of the plays reported in a match against a bot when answers are lost, the
 * socket breaks or the login ends. The peer logs a request in `asked` before it answers or holds
 * it, so a play can have arrived although the client never hears so. The tests therefore empty the
 * log with Told, cause the trouble, and then read what was sent again and in which order.
 */
#include "MatchTest.h"

using namespace Tzor::Client;

namespace {

class PlaysAgainstBotTest : public MatchTest
{
protected:
    // The search has to come before the push, which answers it. Unlike EnterMatch, this notes no
    // outcome, so `outcomes` stays empty for the restarts that follow.
    void EnterMatchAgainstBot(const char* id)
    {
        Search().SendMatchRequest({}, [](auto&&...) {});
        Push("matchFound", fmt::format("{{ match_id: '{}', match_async: true, playerData: {{}} }}", id));
    }

    void ReportPlay(const char* number)
    {
        Tzor::Simulation::UseCardAISystemCommand play;
        play.actionID = number;
        client.Get<PlaysAgainstBot>().ReportPlay(play);
    }

    // The server carries requests out, but their answers are lost.
    void LoseAnswers() { peer.Run("held = { '/match/act': [], '/match/leave-room': [], '/user/heartbeat': [] }"); }
    // The held answers are dropped with their arrays, so a play that was sent before can only be
    // confirmed if the client sends it again.
    void FindAnswers() { peer.Run("held = {}"); }

    // What the server was told since the last call: the numbers of reported plays, and the paths of other requests. If
    // a play came several times, only the last time counts.
    std::string Told()
    {
        // splice(0) empties the log, including the requests outside /match/ that are filtered out.
        // Keeping the last occurrence turns "1 2 1" into "2 1". Unlike Asked, this doesn't settle
        // first, so the caller has to wait until the requests have arrived.
        const auto all = peer.Evaluate("asked.splice(0).filter((each) => each[0].startsWith('/match/'))"
                                       ".map((each) => each[1]?.command?.action_id ?? each[0])"
                                       ".filter((each, i, all) => all.lastIndexOf(each) === i).join(' ')");
        return std::string(all.as_string());
    }

    void SendResult()
    {
        // Reset, since a test may send several results. An error leaves it false, so waiting for
        // it means waiting for a success.
        isCompleted = false;
        Matches().SendMatchComplete({.result = 1, .stars = 3},
                                    [this](const Error& error, const auto&) { isCompleted = !error; });
    }

    std::string AwaitRestart()
    {
        // Note adds at least a name and a line break, so text in `outcomes` shows that the search
        // was answered. It must be empty before, or the wait would end at once.
        Search().SendMatchReconnect(Note("restart"));
        EXPECT_TRUE(Await([&] { return !outcomes.empty(); }));
        return TakeOutcomes();
    }

    bool isCompleted = false;
};

} // namespace

// No time passes here, so nothing waits for it.
TEST_F(PlaysAgainstBotTest, HoldUpNeitherTheResultNorTheNextStartWhateverTheServerSays)
{
    for (const char* answer :
         {"() => {}", "(ack) => ack()", "(ack) => ack(null, null)", "(ack) => ack(null, 'no document')",
          "(ack) => ack({ message: 'no' }, null)", "(ack) => ack({ message: 'no', fatal: true }, null)",
          "(ack) => ack({ message: 'no', retriable: true }, null)",
          "(ack) => ack({ message: 'no', retriable: true, fatal: true }, null)",
          "(ack) => ack({ message: 'no', ignore: true }, null)",
          "(ack) => ack({ message: 'no', statusCode: 400 }, null)",
          "(ack) => ack({ message: 'no', statusCode: 420 }, null)",
          "(ack) => ack({ message: 'no', statusCode: 430 }, null)",
          "(ack) => ack({ message: 'no', statusCode: 503, retriable: true, fatal: true }, null)"}) {
        SCOPED_TRACE(answer);
        // The peer calls held[path].push(ack). Here push isn't an array's but the function from
        // the list, so it handles the ack at once: "() => {}" never answers, and "(ack) => ack()"
        // answers with neither error nor result.
        const std::string answerPlays =
            fmt::format("held = {{ '/match/act': {{ push: {0} }}, '/match/leave-room': {{ push: {0} }} }}", answer);
        // Compared below, to show that none of these answers, not even a fatal error, costs the
        // client its login.
        const auto login = client.CurrentClient();
        EnterMatchAgainstBot("a");
        peer.Run(answerPlays + "; answers['/match/ready'] = { error: { message: 'no' } }");
        Matches().SendReady({});
        ReportPlay("1");
        ReportPlay("2");
        SendResult();
        ASSERT_TRUE(Await([&] { return isCompleted; }));

        EnterMatchAgainstBot("b");
        LoseAnswers();
        ReportPlay("3");
        client.Get<PlaysAgainstBot>().ReportLeaving("b");
        Settle();
        ASSERT_EQ(client.CurrentClient(), login);
        EXPECT_EQ(display.Messages(), "");
        Connect();
        // Now the heartbeat fails as well. Still the restart first sends play 3 and the leaving,
        // whose answers were lost, and only then asks to reconnect.
        peer.Run(answerPlays + "; answers['/user/heartbeat'] = { error: { message: 'no', retriable: true } }");
        Told();
        EXPECT_EQ(AwaitRestart(), "restart nothing\n");
        EXPECT_EQ(Told(), "3 /match/leave-room /match/reconnect");
        AwaitRestart();
        EXPECT_EQ(Told(), "/match/reconnect") << "the plays are forgotten";
        peer.Run("answers = {}");
    }
}

TEST_F(PlaysAgainstBotTest, ReachTheServerBeforeTheResultAlsoOnABadLine)
{
    struct Case
    {
        const char* fault;
        double seconds;
    };
    // Without a fault the socket stays, and passing time alone leads to the repetition. In the
    // other case the socket is cut, so the client has to rejoin the match before it sends the
    // plays.
    for (const auto& [fault, seconds] : {Case{"", 3}, {"frames.terminate()", 2}}) {
        SCOPED_TRACE(fault);
        EnterMatchAgainstBot("a");
        Told();
        LoseAnswers();
        ReportPlay("1");
        ReportPlay("2");
        SendResult();
        Settle();
        // Play 2 and the result wait behind play 1, which has arrived but isn't confirmed.
        EXPECT_EQ(Told(), "1");
        peer.Run(fault);
        FindAnswers();
        Elapse(seconds);
        EXPECT_TRUE(Await([&] {
            clock.Advance(0.001); // until the client has a new socket
            return isCompleted;
        }));
        // *fault is the first character, which is zero for the empty text. Play 1 comes a second
        // time, as its answer was lost, and the result stays behind both plays.
        EXPECT_EQ(Told(), *fault ? "/match/rejoin-match 1 2 /match/complete" : "1 2 /match/complete");
    }
}

TEST_F(PlaysAgainstBotTest, AreSentAgainAfterTheConnectionWasRenewedUnlessTheyAreConfirmed)
{
    EnterMatchAgainstBot("a");
    LoseAnswers();
    ReportPlay("1");
    for (int round = 1; round <= 5; ++round) {
        Settle();
        if (round == 3) { // the first play's last one
            ReportPlay("2");
            ReportPlay("3");
        }
        // An answered heartbeat ends the round. The plays' own answers are still held, so the
        // client sends the unconfirmed ones again.
        peer.Run("held['/user/heartbeat'].at(-1)(null, {})");
    }
    Settle(); // the last round of these two has begun
    // The held answers begin with one for play 1 and end with one for play 3. Confirming these two
    // leaves only play 2 open, even though the answer for play 1 belongs to an early sending.
    const char* confirmFirstAndLast = "for (const play of [0, -1]) held['/match/act'].at(play)(null, {})";
    peer.Run(confirmFirstAndLast);
    Settle();
    Told();
    FindAnswers();
    // Renews only the connection of the current client, without a new login.
    client.CurrentClient()->Disconnect();
    client.CurrentClient()->Connect();
    ASSERT_TRUE(Await([&] { return client.CurrentClient()->IsSocketOpen(); }));
    Settle();
    EXPECT_EQ(Told(), "/match/rejoin-match 2");
}

// The client hears that its login has expired, and stores the play for the next one.
TEST_F(PlaysAgainstBotTest, OutliveAnExpiredLogin)
{
    // The stored play belongs to this player. A restart under another id must neither send nor
    // discard it, so that it still goes out when "me" is back.
    client.Session().playerId = "me";
    EnterMatchAgainstBot("a");
    peer.Run("answers['/match/act'] = answers['/user/heartbeat'] = { error: { message: 'expired', statusCode: 420 } }");
    ReportPlay("1");
    ASSERT_TRUE(Await([&] { return !client.CurrentClient(); }));
    peer.Run("answers = {}");
    Connect();
    Told();
    client.Session().playerId = "another player on this device";
    AwaitRestart();
    EXPECT_EQ(Told(), "/match/reconnect");
    client.Session().playerId = "me";
    AwaitRestart();
    EXPECT_EQ(Told(), "1 /match/reconnect");
}

TEST_F(PlaysAgainstBotTest, LeaveNobodyWaitingWhenTheNextLoginOrSearchBegins)
{
    EnterMatchAgainstBot("a");
    LoseAnswers();
    ReportPlay("1");
    Search().SendMatchReconnect(Note("restart"));
    Settle();
    // The restart is still waiting for play 1 when the new login begins. Its callback must come
    // nevertheless, with no match.
    Connect();
    EXPECT_TRUE(Await([&] { return !outcomes.empty(); }));
    EXPECT_EQ(TakeOutcomes(), "restart nothing\n");

    peer.Run("answers = { '/match/reconnect': { match_id: 'a', playerData: {} } }");
    Search().SendMatchReconnect(Note("restart"));
    // The new search replaces the waiting restart. The server would now offer match a, but the
    // restart has to end with nothing, and the late heartbeat answer must not bring that match in.
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    peer.Run("held['/user/heartbeat'].at(-1)(null, {}); held = {}");
    EXPECT_TRUE(Await([&] { return !outcomes.empty(); }));
    EXPECT_EQ(TakeOutcomes(), "restart nothing\n");
    EXPECT_FALSE(Matches().CurrentMatch());
}

TEST_F(PlaysAgainstBotTest, AreFollowedByTheNewsThatATrainingWasLeftButNotThatItWasCutOff)
{
    Search().SendTrainingMatchRequest({}, [](auto&&...) {});
    Push("matchFound", "{ match_id: 'a', match_async: true, playerData: {} }");
    Matches().JoinMatchRoom();
    LoseAnswers();
    Matches().LeaveMatchRoom();
    EXPECT_EQ(Asked("/match/leave-room"), R"([{"match_id":"a","lat":0,"start_time":0}])");
    // The answer to the leaving of match a was lost, so it's repeated before the client reconnects
    // and joins match b.
    peer.Run("held = {}; answers = { '/match/reconnect': { match_id: 'b', training: true, playerData: {} } }");
    Connect();
    Told();
    AwaitRestart();
    Settle();
    EXPECT_EQ(Told(), "/match/leave-room /match/reconnect /match/rejoin-match");
    EXPECT_TRUE(Matches().IsTraining());

    Matches().JoinMatchRoom();
    // This time the connection ends before the room is left. Such a leaving isn't kept for later,
    // so the next restart reports none.
    client.Disconnect();
    Matches().LeaveMatchRoom();
    Connect();
    AwaitRestart();
    EXPECT_EQ(Asked("/match/leave-room"), "[]");
}
