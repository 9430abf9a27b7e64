/*
 * Tests how the client's match search ends: with a match, a refusal, a withdrawal, a time-out or
 * the end of the game or connection. The server is a scripted peer: answers holds its prepared
 * replies, held keeps callbacks back until a test calls them, and asked records the requests. A
 * test sets up the script, begins a search, pushes events such as matchFound, and compares the
 * collected outcomes as text. That text also shows the order in which the callbacks of a search
 * and of its withdrawal were called. Requests and answers need Settle, Frame or Elapse to get
 * through, so these calls belong to the order being tested.
 */
#include "MatchTest.h"
#include "foundation/Providers.h"
#include "model/gamedata/GamedataWrapper.h"

using namespace Tzor::Client;

namespace {

// Adds the withdrawal of a search and a look at the ids in the peer's record. An entry there has
// the path at index 0, the body at 1 and the id of the request at 2.
class MatchSearchTest : public MatchTest
{
protected:
    // The withdrawal writes to the same outcomes as the searches. It says "cancelled" on success,
    // and ID_ERROR_ABORTED when a match came first.
    void Cancel()
    {
        Search().SendMatchRequestCancel(
            [this](const Error& error) { outcomes += error ? error->message + "\n" : "cancelled\n"; });
    }

    // The id under which the latest request to this path was sent.
    std::string IdOf(const char* path)
    {
        return std::string(
            peer.Evaluate(fmt::format("asked.findLast((each) => each[0] === '{}')[2]", path)).get_string());
    }

    // What the latest withdrawal calls the search.
    std::string WithdrawnId()
    {
        return std::string(
            peer.Evaluate("asked.findLast((each) => each[0] === '/match/cancel')[1].m_req_id").get_string());
    }
};

// The withdrawal repeats what the server said when it accepted the search, here the answer with
// the id "first", and adds whether it was a direct match.
constexpr char WITHDRAWN[] = R"([{"m_req_id":"first","b_id":"b","wait_time":7,"direct_match":false}])";

} // namespace

TEST_F(MatchSearchTest, TakesTheMatchOfItsOwnRequestAndNoOther)
{
    peer.Run("answers['/match/request'] = { m_req_id: 'mine', wait_time: 7 }");
    int waitTime = 0;
    Search().SendMatchRequest({.towers = {std::make_shared<Model::UserCard>(Model::UserCard{.id = "tower"})}},
                              Note("search"), [&](const auto& accepted) { waitTime = accepted.waitTime; });
    EXPECT_EQ(Asked("/match/request"),
              R"([{"cards":[],"tower":[{"id":"tower","level":0,"acc":0}],"specials":[],"lat":0,"sim_version":0}])");
    EXPECT_EQ(waitTime, 7);

    // The first match belongs to another request and is passed over. The second carries this
    // search's id and ends it, so the third finds no search waiting, although its id fits.
    Push("matchFound", "{ match_id: 'other', playerData: { requestId: 'theirs' } }");
    Push("matchFound", "{ match_id: 'a', playerData: { requestId: 'mine', slot: 1 } }");
    Push("matchFound", "{ match_id: 'b', playerData: { requestId: 'mine' } }");
    EXPECT_EQ(TakeOutcomes(), "search found a\n");
    EXPECT_EQ(Matches().CurrentMatch()->matchId, "a");
    EXPECT_EQ(Matches().ClientSlot(), 1);

    // A server may give all searches of a player the same name.
    Search().SendMatchRequest({}, Note("first"));
    Settle();
    // A new search ends the one before it with ID_ERROR_ABORTED. Since both have the id "mine",
    // the match has to go to the one still waiting.
    Search().SendMatchRequest({}, Note("second"));
    Settle();
    Push("matchFound", "{ match_id: 'c', playerData: { requestId: 'mine' } }");
    EXPECT_EQ(TakeOutcomes(), "first failed: ID_ERROR_ABORTED\nsecond found c\n");
}

TEST_F(MatchSearchTest, GivenUpBeforeItWasAcceptedIsWithdrawnAtOnceAndNotSentAgain)
{
    // An entry in held makes the peer keep the callbacks of that path, so neither the search nor
    // its withdrawal is answered until the test does it.
    peer.Run("held['/match/request'] = []; held['/match/cancel'] = []");
    Search().SendMatchRequest({}, Note("first"));
    Settle();
    const std::string first = IdOf("/match/request");
    Cancel();
    Settle();
    // The server hasn't named the search yet, so the withdrawal uses the id under which the client
    // sent the request.
    EXPECT_EQ(WithdrawnId(), first);
    EXPECT_EQ(TakeOutcomes(), "") << "the match may have been found by now";
    Elapse(8);
    Settle();
    // The withdrawal doesn't wait forever for its answer: after these seconds both callbacks are
    // called though the server has said nothing.
    EXPECT_EQ(TakeOutcomes(), "cancelled\nfirst failed: ID_ERROR_ABORTED\n");
    EXPECT_EQ(peer.Evaluate("asked.filter((each) => each[0] === '/match/request').length"), 1);

    // The server has a name of its own for the search, and tells it late.
    peer.Run("held['/match/request'][0](null, { result: { m_req_id: 'x', b_id: 'b' } })");
    Settle();
    // The late answer brings a second name for the abandoned search, so the client withdraws it
    // again under that one.
    EXPECT_EQ(WithdrawnId(), "x");

    Search().SendMatchRequest({}, Note("second"));
    // Both names of the abandoned search are remembered, so its matches aren't taken for the new
    // one. The id "y" is unknown, and as the second request is still unanswered, it can only be
    // the server's name for that.
    Push("matchFound", "{ match_id: 'a', playerData: { requestId: '" + first + "' } }");
    Push("matchFound", "{ match_id: 'b', playerData: { requestId: 'x' } }");
    EXPECT_EQ(TakeOutcomes(), "");
    Push("matchFound", "{ match_id: 'c', playerData: { requestId: 'y' } }");
    EXPECT_EQ(TakeOutcomes(), "second found c\n");
}

// Without a token in the answer to the login, requests have no ids.
TEST_F(MatchSearchTest, WithoutAnIdIsWithdrawnOnceItsAnswerNamesIt)
{
    // With neither an id of its own nor one from the server, the client can't name the search. It
    // sends no withdrawal until the answer brings "x".
    client.Session().token.clear();
    peer.Run("held['/match/request'] = []");
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    Cancel();
    EXPECT_EQ(Asked("/match/cancel"), "[]");
    peer.Run("held['/match/request'][0](null, { result: { m_req_id: 'x' } })");
    Settle();
    EXPECT_EQ(TakeOutcomes(), "cancelled\nsearch failed: ID_ERROR_ABORTED\n");
    // There is no b_id and the wait time is 0 because the answer contained neither.
    EXPECT_EQ(Asked("/match/cancel"), R"([{"m_req_id":"x","wait_time":0,"direct_match":false}])");
}

// The player must know whether there is a match, whatever the server calls the search.
TEST_F(MatchSearchTest, IsOverOnceTheServerHasAnsweredItAndItsWithdrawal)
{
    peer.Run("held['/match/request'] = []");
    // Leaves a search whose request is unanswered and whose withdrawal has been sent. Nothing may
    // be reported at this point, since a match is still possible.
    const auto begin = [&] {
        Search().SendMatchRequest({}, Note("search"));
        Settle();
        Cancel();
        Settle();
        EXPECT_EQ(TakeOutcomes(), "");
    };
    // Answers the latest request held back. The text is the argument list of its callback, the
    // error first and then the result.
    const auto answer = [&](const char* arguments) {
        peer.Run(fmt::format("held['/match/request'].pop()({})", arguments));
        Settle();
        Settle(); // the next withdrawal has been answered, too
        Frame();  // so the callbacks are called
    };
    const char* const over = "cancelled\nsearch failed: ID_ERROR_ABORTED\n";
    // An answer with a name, one without a result and a refusal all have to lead to the same end.
    for (const char* arguments : {"null, { result: { m_req_id: 'x' } }", "null, null", "{ message: 'no' }, null"}) {
        begin();
        answer(arguments);
        EXPECT_EQ(TakeOutcomes(), over) << arguments;
    }

    begin();
    Push("matchFound", "{ match_id: 'a', playerData: { requestId: 'y' } }");
    EXPECT_EQ(TakeOutcomes(), "search found a\nID_ERROR_ABORTED\n");
    // The answer now says that "y" is the search which has already led to match "a". Withdrawing
    // it as a leftover would give up that match.
    answer("null, { result: { m_req_id: 'y' } }");
    EXPECT_EQ(TakeOutcomes(), "");
    EXPECT_NE(WithdrawnId(), "y") << "it's being fought";

    Search().SendMatchRequest({}, Note("search"));
    Push("matchFound", "{ match_id: 'b' }");
    // Called for its effect: Asked forgets the requests it returns, so the check below sees only
    // withdrawals sent after this.
    Asked("/match/cancel");
    answer("{ message: 'no', silent: true }, null");
    EXPECT_EQ(Asked("/match/cancel"), "[]") << "it's being fought";
}

TEST_F(MatchSearchTest, IsNotTakenForAnEarlierOneThatCouldNotBeCancelled)
{
    // A withdrawal refused with 404 makes the client ask for the match by /match/reconnect. That
    // question is held back, so it's still open when the next search begins.
    peer.Run("answers['/match/cancel'] = { error: { message: 'found', statusCode: 404 } };"
             "held['/match/reconnect'] = []");
    Search().SendMatchRequest({}, Note("first"));
    Settle();
    Cancel();
    Settle();
    Settle(); // the client has asked for the match by now
    Search().SendMatchRequest({}, Note("second"));
    Settle();
    EXPECT_EQ(TakeOutcomes(), "cancelled\nfirst failed: ID_ERROR_ABORTED\n");

    peer.Run("held['/match/cancel'] = []");
    Cancel();
    // This answers the question asked for the first search. It says that there is no match, but
    // must not settle the second search, whose own withdrawal is unanswered.
    peer.Run("held['/match/reconnect'][0](null, {})");
    Settle();
    EXPECT_EQ(TakeOutcomes(), "") << "the server hasn't answered the second withdrawal";
}

TEST_F(MatchSearchTest, ThatArrivedBeforeTheLineBrokeMayHaveFoundAMatch)
{
    peer.Run("held['/match/request'] = []");
    // The server no longer has the search because it has found a match: the withdrawal fails, and
    // the reconnect that follows brings match "a".
    peer.Run("answers['/match/cancel'] = { error: { message: 'found', statusCode: 404, silent: true } };"
             "answers['/match/reconnect'] = { match_id: 'a' }");
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    peer.Run("frames.terminate()");
    ASSERT_TRUE(Await([&] { return !client.CurrentClient()->IsSocketOpen(); }));
    // Given up while the socket is closed, so the client can't find out yet how the search ended,
    // and reports nothing until it is connected again.
    Cancel();
    EXPECT_EQ(TakeOutcomes(), "");
    clock.Advance(1.5); // then the socket opens again
    ASSERT_TRUE(Await([&] { return client.CurrentClient()->IsSocketOpen(); }));
    clock.Advance(1.6);
    ASSERT_TRUE(Await([&] { return !outcomes.empty(); }));
    EXPECT_EQ(TakeOutcomes(), "search found a\nID_ERROR_ABORTED\n");
}

TEST_F(MatchSearchTest, IsCancelledUnlessAMatchComesFirst)
{
    peer.Run("answers['/match/request'] = { m_req_id: 'first', b_id: 'b', wait_time: 7 }");
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    Cancel();
    EXPECT_EQ(Asked("/match/cancel"), WITHDRAWN);
    Settle();
    EXPECT_EQ(TakeOutcomes(), "cancelled\nsearch failed: ID_ERROR_ABORTED\n");

    // The withdrawal is held back, so the match arrives between its sending and its answer. The
    // match counts, even though the server then confirms the withdrawal.
    peer.Run("answers['/match/request'].m_req_id = 'second'; held['/match/cancel'] = []");
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    Cancel();
    Settle();
    Push("matchFound", "{ match_id: 'a', playerData: { requestId: 'second' } }");
    peer.Run("held['/match/cancel'][0](null, {})");
    Settle();
    EXPECT_EQ(TakeOutcomes(), "search found a\nID_ERROR_ABORTED\n");
    Push("startGame", "{ match_id: 'a', start_timestamp_ms: 5 }");
    EXPECT_TRUE(Matches().Ready());

    // The opponent is found even before the request is accepted.
    peer.Run("held['/match/request'] = []");
    Search().SendMatchRequest({}, Note("search"), [this](const auto&) { outcomes += "accepted\n"; });
    Push("matchFound", "{ match_id: 'b', playerData: { requestId: 'third' } }");
    // The answer comes after the match, so the callback for acceptance is no longer called:
    // "accepted" is missing from the outcomes. The withdrawal finds no search left and fails.
    peer.Run("held['/match/request'][0](null, { result: { m_req_id: 'third' } })");
    Settle();
    Cancel();
    EXPECT_EQ(TakeOutcomes(), "search found b\nID_ERROR_ABORTED\n");
}

TEST_F(MatchSearchTest, EndsWithTheGameAndWithTheConnection)
{
    peer.Run("answers['/match/request'] = { m_req_id: 'first', b_id: 'b', wait_time: 7 }");
    int withdrawn = 0;
    // Both ways to end are tried in turn on the same client. The peer's record isn't emptied in
    // between, so the count of withdrawals is 1 after the first and 2 after the second.
    const std::function<void()> ends[] = {[&] { world.Quit(); }, [&] { client.Disconnect(); }};
    for (const auto& end : ends) {
        Search().SendMatchRequest({}, Note("search"));
        Settle();
        end();
        ASSERT_TRUE(Await([&] { return !outcomes.empty(); }));
        EXPECT_EQ(TakeOutcomes(), "search failed: ID_ERROR_ABORTED\n");
        ++withdrawn;
        EXPECT_TRUE(Await([&] {
            return peer.Evaluate("asked.filter((each) => each[0] === '/match/cancel').length") == withdrawn;
        })) << "the server would go on searching";
    }
}

TEST_F(MatchSearchTest, FailsOnce)
{
    peer.Run("answers['/match/request'] = { error: { message: 'full', silent: true } }");
    Search().SendMatchRequest({}, Note("refused"));
    Settle();
    // The refused search is over, so a match that arrives now must not call its callback again.
    Push("matchFound", "{ match_id: 'a' }");
    EXPECT_EQ(TakeOutcomes(), "refused failed: full\n");

    peer.Run("delete answers['/match/request']");
    Search().SendMatchRequest({}, Note("search"));
    // The event itself can carry an error as its first argument, in place of the match.
    peer.Run("socket.emit('matchFound', { message: 'no arena', silent: true }, null)");
    Settle();
    EXPECT_EQ(TakeOutcomes(), "search failed: no arena\n");
    EXPECT_EQ(Matches().CurrentMatch(), nullptr);

    peer.Run("held = { '/match/request': [], '/match/cancel': [] }");
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    Cancel();
    peer.Run("socket.emit('matchFound', { message: 'no arena', silent: true }, null)");
    Settle();
    // The server's own error ends the search before the withdrawal is answered, so it's reported
    // with that message instead of ID_ERROR_ABORTED. As there is no match, the withdrawal counts
    // as successful.
    EXPECT_EQ(TakeOutcomes(), "search failed: no arena\ncancelled\n");

    // The league is checked in the client: the search fails with an empty message, the player sees
    // the reason, and no request is sent.
    client.Session().stat->league = 0;
    Search().SendMatchRequest({}, Note("tournament"), {}, "cup");
    EXPECT_EQ(TakeOutcomes(), "tournament failed: \n");
    EXPECT_EQ(display.Messages(), "You need to be in League 1 or higher to play in tournaments.");
    EXPECT_EQ(Asked("/match/request/tournament"), "[]");
}

// The searches here go by a code instead of an id. Each has to call its callback once, whichever
// end comes first, and the others must then stay silent. Elapse(31) goes past the time-out.
TEST_F(MatchSearchTest, ForAFriendEndsWithTheFirstOfAnswerRefusalAndTime)
{
    // After a refusal, the time-out reports nothing more.
    peer.Run("answers['/match/direct/accept'] = { error: { message: 'no such code', silent: true } }");
    Search().AcceptDirectBattleRequest(2, "code", Note("refused"));
    EXPECT_EQ(Asked("/match/direct/accept"), R"([{"match_code":"code","selected_deck":2,"lat":0,"sim_version":0}])");
    Elapse(31);
    EXPECT_EQ(TakeOutcomes(), "refused failed: no such code\n");
    EXPECT_TRUE(display.alerts.empty() && display.callouts.empty());

    // Nobody accepts in time.
    peer.Run("answers['/match/direct/request'] = { match_code: 'code' }");
    Search().DirectBattleRequest(
        2, [&](const std::string& code) { outcomes += code + "\n"; }, Note("own"));
    Settle();
    EXPECT_EQ(TakeOutcomes(), "code\n");
    Elapse(31);
    // Comes after the time-out, so it must not be taken. The failure has an empty message because
    // the player has already been told by an alert.
    Push("matchFound", "{ match_id: 'a' }");
    EXPECT_EQ(TakeOutcomes(), "own failed: \n");
    EXPECT_EQ(display.Messages(), "ID_DIRECT_MATCH_WAIT_TIME_EXPIRED");

    // The match may come before the answer to the request. It carries an id that only the server knows.
    display.alerts.clear();
    peer.Run("held['/match/direct/request'] = []");
    Search().DirectBattleRequest(
        2, [](const std::string&) {}, Note("own"));
    // The code isn't known yet and the id is unfamiliar, but the search takes the match. Neither
    // the late code nor the time-out may change that afterwards.
    Push("matchFound", "{ match_id: 'b', playerData: { requestId: 'x' } }");
    peer.Run("held['/match/direct/request'][0](null, { result: { match_code: 'code' } })");
    Settle();
    Elapse(31);
    EXPECT_EQ(TakeOutcomes(), "own found b\n");
    EXPECT_EQ(display.Messages(), "");
}

TEST_F(MatchSearchTest, ForATrainingIsWithdrawnIfItTakesTooLong)
{
    peer.Run("held['/match/request/train'] = []");
    Search().SendTrainingMatchRequest({}, Note("training"));
    Settle();
    const std::string id = IdOf("/match/request/train");
    Elapse(31);
    Settle();
    EXPECT_EQ(TakeOutcomes(), "training failed: \n");
    // The request was never answered, so the client's own id is the only name the withdrawal can
    // use.
    EXPECT_EQ(WithdrawnId(), id);
}

TEST_F(MatchSearchTest, OfAnotherServiceEndsByItsOwnRequestOrInTime)
{
    // WaitForMatch returns a function to which the other service passes the answer to its own
    // request. An error ends the wait, while a success leaves it waiting for the match.
    const auto wait = [&](const char* name) {
        return Search().WaitForMatch(
            60, [this] { outcomes += "expired\n"; }, Note(name));
    };
    wait("first");
    // One second more than the 60 allowed. Only the time-out callback is called, and the callback
    // for the match stays silent.
    Elapse(61);
    const auto onFirstAnswer = wait("second");
    const auto onAnswer = wait("third");
    // The third wait has replaced the second, so the late error of the second request must not end
    // the third.
    onFirstAnswer(ResponseError{.message = "late"}, {});
    onAnswer({}, {});
    Settle();
    EXPECT_EQ(TakeOutcomes(), "expired\nsecond failed: ID_ERROR_ABORTED\n");
    onAnswer(ResponseError{.message = "refused"}, {});
    EXPECT_EQ(TakeOutcomes(), "third failed: refused\n");
}

TEST_F(MatchSearchTest, OfANewPlayerIsPartOfTheTutorial)
{
    // With a single tutorial battle, the first search goes to the tutorial's path. The win added
    // at the end of the first round sends the second search to the tournament. Both requests have
    // to name the tournament.
    tables.Edit([](auto& edited) { edited.fteBattles.items.resize(1); });

    for (const char* path : {"/match/request/fte", "/match/request/tournament"}) {
        Search().SendMatchRequest({}, Note("search"), {}, "cup");
        const std::string asked = Asked(path);
        EXPECT_NE(asked.find(R"("tournament":"cup")"), std::string::npos) << path << asked;
        client.Session().stat->totalWins++;
    }
}
