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

    void FoundGuild(PlainClient& leader, const PlainClient& member)
    {
        patient.Edit(leader.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
        EXPECT_FALSE(leader.Post("/guild", {{"name", "Fern"}}).error);
        EXPECT_TRUE(patient.AddToGuild(member.id, "Fern", GuildUserStatus::MEMBER));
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
    for (const size_t size : {0, 10'000})
        EXPECT_FALSE(Cancel(player, std::string(size, 'x')))
            << size << ": no search has such a name, so this one goes on";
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

    Search(player, "3");
    clock.Advance(4);
    Search(player, "4");
    clock.Advance(4);
    EXPECT_FALSE(player.HasReceived("matchFound")) << "the wait for the bot has begun anew, too";
    clock.Advance(2);
    EXPECT_TRUE(AwaitMatch(player).isAsync);
}

// Somebody who has lost their login during the offer doesn't know that it is still open.
TEST_F(MatchmakingTest, AnOldOfferToTheGuildEndsNoRankedBattle)
{
    PlainClient player(patient), mate(patient);
    FoundGuild(player, mate);
    const auto offered = player.Post("/guild/friendly/request", {{"message", "Come"}, {"selected_deck", 0}});
    const Json::Value& message = offered.result.at("message");

    Search(player, "1");
    clock.Advance(6);
    const std::string ranked = AwaitMatch(player).matchId;
    EXPECT_TRUE(mate.Post("/guild/friendly/accept", {{"message_id", message.at("_t")}, {"selected_deck", 0}}).error);
    EXPECT_EQ(Text(player.Get("/match/reconnect?match_id=").result.at("match_id")), ranked);
}

// A client that hasn't got the answer to its offer knows only the id of its own request.
TEST_F(MatchmakingTest, AnOfferToTheGuildIsWithdrawnByTheIdOfItsRequestOrItsMessage)
{
    PlainClient player(patient), mate(patient);
    FoundGuild(player, mate);
    const auto offer = [&](const char* name) {
        return player.Emit("/guild/friendly/request", {{"selected_deck", 0}}, {{"tzor-req-id", name}});
    };
    const auto idOf = [](const PlainClient::Reply& offered) { return offered.result.at("message").at("_t"); };
    const auto withdraw = [&](const Json::Value& message) {
        return !player.Emit("/guild/friendly/cancel", {{"message_id", message}}).error;
    };
    const auto accept = [&](const Json::Value& message) {
        return !mate.Post("/guild/friendly/accept", {{"message_id", message}, {"selected_deck", 0}}).error;
    };

    const Json::Value first = idOf(offer("1"));
    EXPECT_TRUE(Cancel(player, "1"));
    EXPECT_TRUE(withdraw(first)) << "the client asks again once it knows the message";
    EXPECT_FALSE(accept(first));
    EXPECT_TRUE(Cancel(player, "2"));
    EXPECT_TRUE(offer("2").error) << "it was withdrawn before it came";

    const Json::Value second = idOf(offer("3"));
    for (const int unknown : {0, 7})
        EXPECT_FALSE(withdraw(unknown)) << unknown;
    EXPECT_TRUE(withdraw(second));
    EXPECT_FALSE(accept(second));

    const Json::Value third = idOf(offer("4"));
    EXPECT_TRUE(accept(third));
    EXPECT_FALSE(withdraw(third)) << "the battle takes place";
    EXPECT_FALSE(Cancel(player, "4"));
    EXPECT_EQ(AwaitMatch(player).matchId, AwaitMatch(mate).matchId);
}
