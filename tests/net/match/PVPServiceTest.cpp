/*
 * Follows one turn-based match from the request to the end of the login, with the test's peer as
 * the server.
 */
#include "net/match/PVPService.h"
#include "MatchTest.h"

using namespace Tzor::Client;

using PVPServiceTest = MatchTest;

TEST_F(PVPServiceTest, LeadsThroughATurnBasedMatch)
{
    PVPService& turns = client.Get<PVPService>();
    turns.SendMatchRequest({"card"}, [&](const Error&, const auto& found) { outcomes += found->opponent.nickname; });
    EXPECT_EQ(Asked("/match/request"), R"([["card"]])");
    Push("matchFound", "{ match_id: 'a', opponent: { nickname: 'Zoë' }, seed: 3 }");
    // The search is already answered by match a, so this find neither calls back nor replaces the
    // match.
    Push("matchFound", "{ match_id: 'b' }");
    EXPECT_EQ(TakeOutcomes(), "Zoë");
    EXPECT_EQ(turns.MatchID(), "a");

    Push("startGame", "{ match_id: 'b' }");
    EXPECT_FALSE(turns.IsReady());
    Push("startGame", "{ match_id: 'a' }");
    EXPECT_TRUE(turns.IsReady());
    Push("checkConnection", "{ match_id: 'a' }");
    EXPECT_EQ(Asked("/match/connectionVerified"), R"([{"match_id":"a"}])");

    // The login waits for the server, too.
    turns.SendCheckConnection();
    Push("pvpAction", "{ match_id: 'a' }");
    // The entry that is left is the login's, since EndlessSignIn never answers.
    EXPECT_EQ(display.loading.size(), 1u);
    client.Disconnect();
    EXPECT_TRUE(display.loading.empty());
}
