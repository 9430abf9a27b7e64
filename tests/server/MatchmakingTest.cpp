#include "MatchesTest.h"

namespace {

// Here a search meets other players after a second, and the bot after five.
struct MatchmakingTest : MatchesTest
{
    MatchmakingTest() { EXPECT_EQ(patient.Start(), ""); }

    // Players name their searches, as clients do, so that they can withdraw them without an answer.
    PlainClient::Reply Search(PlainClient& client, const std::string& name)
    {
        return client.Emit("/match/request", DeckOf(client), {{"tzor-req-id", name}});
    }

    static bool Cancel(PlainClient& client, const std::string& name)
    {
        return !client.Emit("/match/cancel", {{"m_req_id", name}}).error;
    }

    GameServer patient{{.contentFolder = SourcePath("content"),
                        .onNewAccount = [](Server::Account& account) { account.stat.Change().league = 1; }}};
};

} // namespace

// While a line stands still, a player can search, give up and search again. All of that arrives together.
TEST_F(MatchmakingTest, NobodyIsDrawnIntoAMatchThatWasGivenUp)
{
    PlainClient waiting(patient), hasty(patient);
    Search(waiting, "1");
    clock.Advance(2);
    EXPECT_FALSE(Search(hasty, "1").error);
    EXPECT_TRUE(Cancel(hasty, "1"));
    clock.Advance(1.1);
    EXPECT_FALSE(waiting.HasReceived("matchFound"));

    EXPECT_TRUE(Cancel(hasty, "2")) << "on another connection, a withdrawal can be faster than its search";
    EXPECT_TRUE(Search(hasty, "2").error);
    EXPECT_FALSE(Search(hasty, "3").error);
    EXPECT_TRUE(Cancel(hasty, "1")) << "of an earlier search, which doesn't end this one";
    clock.Advance(1.1);
    EXPECT_EQ(AwaitMatch(hasty).matchId, AwaitMatch(waiting).matchId);
    EXPECT_FALSE(Cancel(hasty, "3")) << "the other player is already loading the match";
}

// A search's name stays with its match, and in the replay.
TEST_F(MatchmakingTest, NoNameFillsTheMemory)
{
    PlainClient player(patient);
    const Json::Value search = Search(player, std::string(10'000, 'x')).result;
    EXPECT_LT(Text(search.at("m_req_id")).size(), 100);
    EXPECT_TRUE(Cancel(player, Text(search.at("m_req_id"))));
    clock.Advance(6);
    EXPECT_FALSE(player.HasReceived("matchFound"));
}

TEST_F(MatchmakingTest, WhoeverBeginsAnewHasGivenUpTheRest)
{
    PlainClient player(patient), other(patient);
    const auto offer = [&] {
        return Json::Value{
            {"match_code", player.Post("/match/direct/request", {{"selected_deck", 0}}).result.at("match_code")},
            {"selected_deck", 0}};
    };
    const Json::Value first = offer(), second = offer();
    EXPECT_TRUE(other.Post("/match/direct/accept", first).error);
    Search(player, "1");
    EXPECT_TRUE(other.Post("/match/direct/accept", second).error);

    // A client that has started again no longer waits for what it was looking for.
    const Json::Value third = offer();
    player.LogIn();
    EXPECT_TRUE(other.Post("/match/direct/accept", third).error);
    Search(player, "2");
    player.LogIn();
    clock.Advance(6);
    EXPECT_FALSE(player.HasReceived("matchFound"));
}

// Somebody who has lost their login during the offer doesn't know that it is still open.
TEST_F(MatchmakingTest, AnOldOfferToTheGuildEndsNoRankedBattle)
{
    PlainClient player(patient), mate(patient);
    patient.Edit(player.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    EXPECT_FALSE(player.Post("/guild", {{"name", "Fern"}}).error);
    EXPECT_TRUE(patient.AddToGuild(mate.id, "Fern", GuildUserStatus::MEMBER));
    const auto offered = player.Post("/guild/friendly/request", {{"message", "Come"}, {"selected_deck", 0}});
    const Json::Value& message = offered.result.at("message");

    Search(player, "1");
    clock.Advance(6);
    const std::string ranked = AwaitMatch(player).matchId;
    EXPECT_TRUE(mate.Post("/guild/friendly/accept", {{"message_id", message.at("_t")}, {"selected_deck", 0}}).error);
    EXPECT_EQ(Text(player.Get("/match/reconnect?match_id=").result.at("match_id")), ranked);
}
