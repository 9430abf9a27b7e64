/*
 * Checks that a turn-based match and a live one can run side by side, although their pushes share
 * names. The service has to tell them apart by match id and by whether it is waiting for a match,
 * and must leave the live match's state alone. The first test gives it a connection of its own,
 * the second uses the one that the client provides.
 */
#include "extras/net/match/PVPService.h"
#include "../../../net/match/MatchTest.h"

using namespace Tzor::Client;

using PVPServiceTest = MatchTest;

// The pushes of turn-based and of live matches have the same names. Here the server sends each push to all connections.
TEST_F(PVPServiceTest, LeadsThroughATurnBasedMatchBesideALivingOne)
{
    EnterMatch("living");
    // Takes the live match's request off the record, so the next look shows only that of the
    // turn-based one.
    Asked("/match/request");
    const auto connection = std::make_shared<Client>(client.Network(), client.Http(), peer.Address());
    connection->Connect();
    ASSERT_TRUE(Await([&] { return connection->IsSocketOpen(); }));
    auto turns = std::make_shared<PVPService>(connection);
    // Lets both connections settle after each push, so a wrong reaction on either side has
    // happened before the expectations are checked.
    const auto push = [&](const char* event, const char* payload) {
        peer.Run(fmt::format("io.emit('{}', null, {{ payload: {} }})", event, payload));
        Settle(*connection);
        Settle();
    };

    turns->SendMatchRequest({"card"}, [&](const Error&, const auto& found) { outcomes += found->opponent.nickname; });
    EXPECT_EQ(Asked("/match/request"), R"([["card"]])");
    push("matchFound", "{ match_id: 'a', opponent: { nickname: 'Zoë' }, seed: 3 }");
    // Nobody is waiting for a match any more, so this one must neither call back nor replace "a".
    push("matchFound", "{ match_id: 'b' }");
    EXPECT_EQ(TakeOutcomes(), "Zoë");
    EXPECT_EQ(turns->MatchID(), "a");
    EXPECT_EQ(Matches().CurrentMatch()->matchId, "living");

    // A start for another match is ignored; only the id "a" makes the service ready.
    push("startGame", "{ match_id: 'b' }");
    EXPECT_FALSE(turns->IsReady());
    push("startGame", "{ match_id: 'a' }");
    EXPECT_TRUE(turns->IsReady());
    EXPECT_FALSE(Matches().Ready());
    push("checkConnection", "{ match_id: 'a' }");
    EXPECT_EQ(Asked("/match/connectionVerified"), R"([{"match_id":"a"}])");

    turns->SendCheckConnection(); // shows a loading view until the match is complete
    turns->SendMatchComplete(1, 3, {});
    push("startGame", "{ match_id: 'living' }");
    EXPECT_TRUE(Matches().Ready()) << "the end of the one leaves the other's pushes alone";
    connection->Disconnect();
    client.Disconnect();
    EXPECT_TRUE(display.loading.empty());
}

TEST_F(PVPServiceTest, IsThereAtEveryLoginLikeTheOthers)
{
    EnterMatch("living");
    Asked("/match/request");
    client.Get<PVPService>().SendMatchRequest(
        {"card"}, [&](const Error&, const auto& found) { outcomes += found ? found->matchId : "none"; });
    // The request must have reached the server before the push goes out, or the answer could come
    // ahead of its question.
    ASSERT_TRUE(Await([&] { return Asked("/match/request") != "[]"; }));
    peer.Run("io.emit('matchFound', null, { payload: { match_id: 'turns' } })");
    ASSERT_TRUE(Await([&] { return !outcomes.empty(); }));
    EXPECT_EQ(TakeOutcomes(), "turns");
    EXPECT_EQ(client.Get<PVPService>().MatchID(), "turns");
    EXPECT_EQ(Matches().CurrentMatch()->matchId, "living");

    client.Disconnect();
    // Disconnecting also forgets the match, so the next login starts without an old id.
    EXPECT_EQ(client.Get<PVPService>().MatchID(), "");
}
