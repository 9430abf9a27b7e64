#include "net/services/GuildService.h"

#include "../match/MatchTest.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IChat.h"

#include <gmock/gmock.h>

using namespace Tzor::Client;

namespace {

struct TestChat : IChat
{
    void Connect() override { calls += "connect "; }
    void Disconnect() override { calls += "disconnect "; }
    void ClearMessages() override { calls += "clear "; }
    void UpdateMessage(const Model::ChatMessage& message, bool) override
    {
        calls += fmt::format("update {} ", message.timestamp);
    }
    void RemoveMessageAtTimestamp(int64_t timestamp) override { calls += fmt::format("remove {} ", timestamp); }

    std::string TakeCalls() { return std::exchange(calls, {}); }
    std::string calls;
};

struct GuildCards : ICards
{
    void DecrementAccumulated(const std::string& id) override { given += id + " "; }
    std::string given;
};

class GuildServiceTest : public ClientFixture
{
protected:
    void SetUp() override
    {
        LogIn();
        client.Session().stat->guildId = "mine";
        chat.TakeCalls();
    }

    GuildService& Guilds() { return client.Get<GuildService>(); }

    Error Finish(const std::function<void(Done)>& request)
    {
        std::optional<Error> answer;
        request([&](const Error& error) { answer = error; });
        EXPECT_TRUE(Await([&] { return answer.has_value(); }));
        return answer.value_or(std::nullopt);
    }

    Registered<IChat, TestChat> chat;
    Registered<ICards, GuildCards> cards;
};

} // namespace

TEST_F(GuildServiceTest, LeavingTakesTheChatAlong)
{
    Answer("/guild/leave", ErrorReply(400), {"{}"});
    EXPECT_TRUE(Finish([&](Done done) { Guilds().LeaveGuild(done); }));
    EXPECT_EQ(chat.TakeCalls(), "disconnect connect ");
    EXPECT_FALSE(Finish([&](Done done) { Guilds().LeaveGuild(done); }));
    EXPECT_EQ(chat.TakeCalls(), "disconnect clear ");
}

TEST_F(GuildServiceTest, RemembersTheMembersOfTheOwnGuild)
{
    Answer(
        "/guild/leaderboard",
        R"({"result":{"leaderboard":[{"id":"u1"}],"weekly":[{"l_type":"w_don","items":[{"ref_id":"r","score":4}]}]}})");
    const auto known = [&](const char* guild) {
        size_t members = 0;
        Finish([&](Done done) {
            Guilds().GetGuildLeaderboard(guild, [&, done](const Error& error, const auto&) {
                members = Guilds().UserGuildLeaderboard() ? Guilds().UserGuildLeaderboard()->leaderboard.size() : 0;
                done(error);
            });
        });
        return members;
    };
    EXPECT_EQ(known("other"), 0u);
    EXPECT_EQ(known("mine"), 1u) << "the caller sees it already";
    EXPECT_EQ(known("other"), 1u);
    EXPECT_EQ(GetWeeklyDonationsForUserRef(*Guilds().UserGuildLeaderboard(), "r"), 4);
    EXPECT_EQ(GetWeeklyDonationsForUserRef(*Guilds().UserGuildLeaderboard(), "x"), 0);
    client.Session().stat->guildId.clear();
    EXPECT_EQ(known("other"), 0u);
}

TEST_F(GuildServiceTest, TakesOverWhatRepliesSayOfTheOwnGuild)
{
    const auto icon = [&] { return client.UserStat()->guildIcon; };
    const auto inform = [&] {
        Finish([&](Done done) { Guilds().GetUserGuildInfo([done](const Error& error, const auto&) { done(error); }); });
    };
    Answer("/guild/user-info", R"({"result":{"guild":{"icon":"wolf"},"daily_donations":3}})",
           {R"({"result":{"guild":{"icon":"bear"}}})", "{}", ErrorReply(400)});
    inform();
    EXPECT_EQ(icon(), "wolf");
    for (int i = 0; i < 3; ++i) {
        inform();
        EXPECT_EQ(icon(), "bear");
        EXPECT_EQ(Guilds().DailyDonations(), 3);
    }

    for (const char* id : {"joined", ""}) { // what has let the player in or out didn't bring the statistics
        Answer("/guild/user-info", *id ? fmt::format(R"({{"result":{{"guild":{{"_id":"{}"}}}}}})", id) : "{}");
        Answer("/user/stat", fmt::format(R"({{"stat":{{"guild_id":"{}"}}}})", id));
        inform();
        EXPECT_EQ(client.UserStat()->guildId, id);
    }

    Answer("/guild/update", R"({"result":{"icon":"owl"}})", {"{}", ErrorReply(400)});
    for (int i = 0; i < 3; ++i) {
        Finish([&](Done done) {
            Guilds().UpdateGuild({.name = "Moss"}, [done](const Error& error, const auto&) { done(error); });
        });
        EXPECT_EQ(icon(), "owl");
    }
}

TEST_F(GuildServiceTest, AGuildWithoutABadgeIsSentWithoutAnIcon)
{
    const auto sent = [&](const char* path, const std::string& icon) {
        Finish([&](Done done) {
            const Model::Guild guild{.name = "Moss", .icon = icon};
            const auto answer = [done](const Error& error, const auto&) { done(error); };
            if (path == std::string("/guild"))
                Guilds().CreateGuild(guild, answer);
            else
                Guilds().UpdateGuild(guild, answer);
        });
        return Json::ParseText(LastRequest(path).body()).as_object();
    };
    for (const char* path : {"/guild", "/guild/update"}) {
        EXPECT_FALSE(sent(path, "").contains("icon")) << path;
        EXPECT_EQ(sent(path, "owl").at("icon"), "owl") << path;
    }
}

TEST_F(GuildServiceTest, DonationsCostACard)
{
    Answer("/guild/donation/send", R"({"result":{"message":{"_t":7,"payload":{"i_id":"knight"}},"daily_donations":2}})",
           {R"({"result":{"message":{"_t":7}}})", R"({"result":null})", ErrorReply(400)});
    for (const bool isRefused : {false, false, false, true})
        EXPECT_EQ(Finish([&](Done done) {
                      Guilds().SendDonation(7, [done](const Error& error, const auto&) { done(error); });
                  }).has_value(),
                  isRefused);
    EXPECT_EQ(cards.given, "knight ");
    EXPECT_EQ(Guilds().DailyDonations(), 2);
    EXPECT_EQ(LastRequest("/guild/donation/send").body(), R"({"messageId":7})");
}

TEST_F(GuildServiceTest, HandlesRequestsToJoin)
{
    Answer("/guild/approve", R"({"result":{"message":{"_t":7,"_c":-1}}})");
    Finish([&](Done done) { Guilds().ApproveUser(7, [done](const Error& error, const auto&) { done(error); }); });
    EXPECT_EQ(chat.TakeCalls(), "update 7 ");
    EXPECT_EQ(display.Messages(), "ID_ERROR_USER_ALREADY_IN_GUILD");
    Finish([&](Done done) { Guilds().DenyUser(8, [done](const Error& error, const auto&) { done(error); }); });
    EXPECT_EQ(chat.TakeCalls(), "remove 8 ");
}

TEST_F(GuildServiceTest, FriendlyBattlesExpire)
{
    std::string heard;
    const auto ask = [&] {
        heard.clear();
        Guilds().FriendlyRequest(
            "Who dares?", 1, "level", [&] { heard += "expired "; },
            [&](const auto&, const Error& error) { heard += error ? "refused " : "match "; });
    };
    Answer("/guild/friendly/request", ErrorReply(400), {R"({"result":{"message":{"_t":9}}})"});
    ask();
    Pass(70);
    EXPECT_EQ(heard, "refused ");
    display.alerts.clear();
    ask();
    ASSERT_TRUE(Await([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "expired ");
    EXPECT_EQ(display.Messages(), "ID_20_GUILDS_FRIENDLYBATTLE_EXPIRED");

    Finish([&](Done done) { Guilds().FriendlyCancel(done); });
    EXPECT_EQ(LastRequest("/guild/friendly/cancel").body(), R"({"message_id":9})");

    Answer("/guild/friendly/accept", ErrorReply(400), {"{}"});
    for (const bool hasMessage : {true, false}) {
        std::optional<Error> answer;
        Guilds().FriendlyAccept(0, 9, [&](const auto&, const Error& error) { answer = error; });
        ASSERT_TRUE(Await([&] { return answer.has_value(); }));
        ASSERT_TRUE(*answer);
        EXPECT_EQ(!(*answer)->message.empty(), hasMessage);
    }
}

TEST_F(MatchTest, AFriendlyBattleMayBeginBeforeItsRequestIsAnswered)
{
    const auto offered = [note = Note("offer")](const auto& match, const Error& error) { note(error, match); };
    peer.Run("held['/guild/friendly/request'] = []");
    client.Get<GuildService>().FriendlyRequest("Who dares?", 2, "level", {}, offered);
    Push("matchFound", "{ match_id: 'b', playerData: { slot: 1 } }");
    EXPECT_EQ(TakeOutcomes(), "offer found b\n");
    peer.Run("held['/guild/friendly/request'][0](null, { result: { message: { _t: 9 } } })");
    Settle();
    EXPECT_EQ(Asked("/guild/friendly/cancel"), "[]");

    const auto answer = [note = Note("accept")](const auto& match, const Error& error) { note(error, match); };
    peer.Run("held['/guild/friendly/accept'] = []");
    client.Get<GuildService>().FriendlyAccept(2, 1500000000001, answer);
    Push("matchFound", "{ match_id: 'a', playerData: { slot: 1 } }");
    EXPECT_EQ(TakeOutcomes(), "accept found a\n");
    EXPECT_EQ(Asked("/guild/friendly/accept"), R"([{"message_id":1500000000001,"selected_deck":2,"lat":0}])");
    peer.Run("held['/guild/friendly/accept'][0]({ message: 'late' }, null)");
    Settle();
    EXPECT_EQ(TakeOutcomes(), "") << "it has been answered";
}

TEST_F(MatchTest, AFriendlyBattleIsWithdrawnByItsMessageAsSoonAsThatIsKnown)
{
    const auto offer = [&] {
        client.Get<GuildService>().FriendlyRequest(
            "Who dares?", 2, "level", {},
            [note = Note("offer")](const auto& match, const Error& error) { note(error, match); });
        Settle();
    };
    const auto cancel = [&] {
        client.Get<GuildService>().FriendlyCancel(
            [this](const Error& error) { outcomes += error ? "not cancelled\n" : "cancelled\n"; });
        Settle();
        Frame();
    };
    peer.Run("answers['/guild/friendly/request'] = { message: { _t: 9 } }");
    offer();
    cancel();
    EXPECT_EQ(TakeOutcomes(), "cancelled\noffer failed: ID_ERROR_ABORTED\n");
    EXPECT_EQ(Asked("/guild/friendly/cancel"), R"([{"message_id":9}])");

    peer.Run("held['/guild/friendly/request'] = []");
    offer();
    cancel();
    EXPECT_EQ(TakeOutcomes(), "");
    peer.Run("held['/guild/friendly/request'][0](null, { result: { message: { _t: 10 } } })");
    Settle();
    Settle();
    EXPECT_EQ(Asked("/guild/friendly/cancel"), R"([{"message_id":10}])");
    EXPECT_EQ(TakeOutcomes(), "cancelled\noffer failed: ID_ERROR_ABORTED\n");

    peer.Run("held['/guild/friendly/request'] = []; held['/guild/friendly/cancel'] = []");
    offer();
    cancel();
    for (int seconds = 0; seconds < 20; ++seconds) {
        clock.Advance(1);
        Settle();
    }
    EXPECT_EQ(Asked("/guild/friendly/cancel"), R"([{"message_id":0}])") << "once, since it names no challenge";
    EXPECT_EQ(TakeOutcomes(), "cancelled\noffer failed: ID_ERROR_ABORTED\n");
}
