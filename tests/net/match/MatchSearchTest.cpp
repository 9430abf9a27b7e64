#include "MatchTest.h"
#include "foundation/Providers.h"
#include "model/gamedata/GamedataWrapper.h"

using namespace Tzor::Client;

namespace {

using MatchSearchTest = MatchTest;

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

    Push("matchFound", "{ match_id: 'other', playerData: { requestId: 'theirs' } }");
    Push("matchFound", "{ match_id: 'a', playerData: { requestId: 'mine', slot: 1 } }");
    Push("matchFound", "{ match_id: 'b', playerData: { requestId: 'mine' } }");
    EXPECT_EQ(TakeOutcomes(), "search found a\n");
    EXPECT_EQ(Matches().CurrentMatch()->matchId, "a");
    EXPECT_EQ(Matches().ClientSlot(), 1);
}

TEST_F(MatchSearchTest, GivenUpBeforeItWasAcceptedIsWithdrawnAtOnceAndNotSentAgain)
{
    client.Session().token = "token"; // the requests of a login have ids
    peer.Run("held['/match/request'] = []; held['/match/cancel'] = []");
    const auto found = [&](const char* name, const Json::Value& requestId) {
        Push("matchFound",
             fmt::format("{{ match_id: '{}', playerData: {{ requestId: {} }} }}", name, Json::WriteText(requestId)));
    };
    Search().SendMatchRequest({}, Note("first"));
    Settle();
    Search().SendMatchRequestCancel([&](const Error& error) { outcomes += error ? "not cancelled\n" : "cancelled\n"; });
    Settle();
    const Json::Value first = peer.Evaluate("asked.find((each) => each[0] === '/match/request')[2]");
    EXPECT_EQ(peer.Evaluate("asked.find((each) => each[0] === '/match/cancel')[1].m_req_id"), first);
    EXPECT_EQ(TakeOutcomes(), "") << "the match may have been found by now";
    Elapse(5);
    Settle();
    EXPECT_EQ(TakeOutcomes(), "cancelled\nfirst failed: ID_ERROR_ABORTED\n");
    EXPECT_EQ(peer.Evaluate("asked.filter((each) => each[0] === '/match/request').length"), 1);

    Search().SendMatchRequest({}, Note("second"));
    found("a", first);
    EXPECT_EQ(TakeOutcomes(), "");
    found("b", peer.Evaluate("asked.findLast((each) => each[0] === '/match/request')[2]"));
    EXPECT_EQ(TakeOutcomes(), "second found b\n");
}

TEST_F(MatchSearchTest, IsCancelledUnlessAMatchComesFirst)
{
    peer.Run("answers['/match/request'] = { m_req_id: 'first', b_id: 'b', wait_time: 7 }");
    const auto cancel = [&] {
        Search().SendMatchRequestCancel(
            [&](const Error& error) { outcomes += error ? error->message + "\n" : "cancelled\n"; });
    };
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    cancel();
    EXPECT_EQ(Asked("/match/cancel"), WITHDRAWN);
    Settle();
    EXPECT_EQ(TakeOutcomes(), "cancelled\nsearch failed: ID_ERROR_ABORTED\n");

    peer.Run("answers['/match/request'].m_req_id = 'second'; held['/match/cancel'] = []");
    Search().SendMatchRequest({}, Note("search"));
    Settle();
    cancel();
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
    peer.Run("held['/match/request'][0](null, { result: { m_req_id: 'third' } })");
    Settle();
    cancel();
    EXPECT_EQ(TakeOutcomes(), "search found b\nID_ERROR_ABORTED\n");
}

TEST_F(MatchSearchTest, EndsWithTheGameAndWithTheConnection)
{
    peer.Run("answers['/match/request'] = { m_req_id: 'first', b_id: 'b', wait_time: 7 }");
    int withdrawn = 0;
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
    Push("matchFound", "{ match_id: 'a' }");
    EXPECT_EQ(TakeOutcomes(), "refused failed: full\n");

    peer.Run("delete answers['/match/request']");
    Search().SendMatchRequest({}, Note("search"));
    peer.Run("socket.emit('matchFound', { message: 'no arena', silent: true }, null)");
    Settle();
    EXPECT_EQ(TakeOutcomes(), "search failed: no arena\n");
    EXPECT_EQ(Matches().CurrentMatch(), nullptr);

    client.Session().stat->league = 0;
    Search().SendMatchRequest({}, Note("tournament"), {}, "cup");
    EXPECT_EQ(TakeOutcomes(), "tournament failed: \n");
    EXPECT_EQ(display.Messages(), "You need to be in League 1 or higher to play in tournaments.");
    EXPECT_EQ(Asked("/match/request/tournament"), "[]");
}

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
    Push("matchFound", "{ match_id: 'a' }");
    EXPECT_EQ(TakeOutcomes(), "own failed: \n");
    EXPECT_EQ(display.Messages(), "ID_DIRECT_MATCH_WAIT_TIME_EXPIRED");

    Search().DirectBattleRequest(
        2, [](const std::string&) {}, Note("own"));
    Settle();
    Push("matchFound", "{ match_id: 'b' }");
    Elapse(31);
    EXPECT_EQ(TakeOutcomes(), "own found b\n");
}

TEST_F(MatchSearchTest, OfAnotherServiceEndsByItsOwnRequestOrInTime)
{
    const auto wait = [&](const char* name) {
        return Search().WaitForMatch(
            60, [this] { outcomes += "expired\n"; }, Note(name));
    };
    wait("first");
    Elapse(61);
    const Done onFirstAnswer = wait("second");
    const Done onAnswer = wait("third");
    onFirstAnswer(ResponseError{.message = "late"});
    onAnswer({});
    Settle();
    EXPECT_EQ(TakeOutcomes(), "expired\nsecond failed: ID_ERROR_ABORTED\n");
    onAnswer(ResponseError{.message = "refused"});
    EXPECT_EQ(TakeOutcomes(), "third failed: refused\n");
}

TEST_F(MatchSearchTest, OfANewPlayerIsPartOfTheTutorial)
{
    tables.Edit([](auto& edited) { edited.fteBattles.items.resize(1); });

    for (const char* path : {"/match/request/fte", "/match/request/tournament"}) {
        Search().SendMatchRequest({}, Note("search"), {}, "cup");
        const std::string asked = Asked(path);
        EXPECT_NE(asked.find(R"("tournament":"cup")"), std::string::npos) << path << asked;
        client.Session().stat->totalWins++;
    }
}
