#include "peers/PlainClient.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor;

namespace {

struct Invited : testing::Test
{
    Invited()
    {
        EXPECT_EQ(server.Start(), "");
        player.emplace(server);
        Client::Model::GiftMessagePayload guild;
        server.EditGuild(Server::SAMPLE_GUILD, [&](const auto& record) { guild.guildId = *record.guild.id; });
        server.Edit(player->id, [&](Server::Account& account) {
            account.gifts = {{.uid = "invitation", .type = "guild_invite", .payload = guild},
                             {.uid = "season", .type = "pvp_seasons", .payload = guild}};
        });
    }

    bool Accept(const char* uid)
    {
        return !player->Post("/gifts/reply-to-guild-invite", {{"accept", true}, {"gift_uid", uid}}).error;
    }

    // Whether the day's quests in the latest push ask the player to give cards away.
    static bool IsAskedForCards(PlainClient& client)
    {
        Json::Value log = client.Await("achievementUpdate").payload;
        while (client.HasReceived("achievementUpdate"))
            log = client.Await("achievementUpdate").payload;
        return Json::ToText(log).find("daily_donate") != std::string::npos;
    }

    void SetGuildId(const char* id)
    {
        server.Edit(player->id, [&](Server::Account& account) { account.stat.Change().guildId = id; });
    }

    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
    std::optional<PlainClient> player;
};

} // namespace

TEST_F(Invited, AnInvitationOutlastsARefusalAndOtherMailIsNone)
{
    EXPECT_FALSE(Accept("season"));
    SetGuildId("another");
    EXPECT_FALSE(Accept("invitation"));
    SetGuildId("");
    EXPECT_TRUE(Accept("invitation"));
    EXPECT_EQ(player->Get("/gifts").result.at("gifts").as_array().size(), 1u);
}

TEST_F(Invited, JoiningIsAnAchievementThatIsPushedAndPaidOnce)
{
    const Json::Value claim{{"a_id", "join_guild"}};
    EXPECT_TRUE(player->Post("/achievements/claim", claim).error);
    ASSERT_TRUE(Accept("invitation"));
    EXPECT_EQ(Json::ToText(player->Await("achievementReceived").payload.at("items")), R"([{"id":"join_guild"}])");
    EXPECT_FALSE(player->Post("/achievements/claim", claim).error);
    EXPECT_TRUE(player->Post("/achievements/claim", claim).error);
    EXPECT_FALSE(player->HasReceived("achievementReceived"));
}

TEST_F(Invited, OnlyWhoHasSomebodyToGiveCardsToIsAskedForThem)
{
    const auto isListed = [&] {
        return Json::ToText(player->Get("/achievements").result).find("daily_donate") != std::string::npos;
    };
    EXPECT_FALSE(isListed());
    ASSERT_TRUE(Accept("invitation"));
    EXPECT_TRUE(IsAskedForCards(*player));
    ASSERT_FALSE(player->Post("/guild/leave").error);
    EXPECT_FALSE(IsAskedForCards(*player));

    server.Edit(player->id, [](Server::Account& account) {
        account.questProgress["daily_donate"].Add(5);
        account.stat.Change().softCurrency = 500;
    });
    EXPECT_TRUE(isListed()) << "what was done before leaving can still be claimed";
    EXPECT_FALSE(player->Post("/achievements/claim", {{"a_id", "daily_donate"}}).error);
    EXPECT_TRUE(isListed()) << "the client takes its badge down when it sees the claim";

    PlainClient founder(server);
    server.Edit(founder.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    const auto guild = founder.Post("/guild", {{"name", "Moss"}});
    ASSERT_FALSE(guild.error);
    EXPECT_FALSE(IsAskedForCards(founder)) << "nobody else is there";
    ASSERT_FALSE(player->Post("/guild/join", {{"guild", guild.result.at("guild").at("_id")}}).error);
    EXPECT_TRUE(IsAskedForCards(founder));
    ASSERT_FALSE(player->Post("/guild/leave").error);
    EXPECT_FALSE(IsAskedForCards(founder));
}

TEST_F(Invited, ThePlacesOnTheRainbowRoadFollowTheFlawlessWins)
{
    const auto places = [&] { return Json::ToText(player->Get("/leaderboards/rainbow/position").result); };
    EXPECT_EQ(places(), R"({"positions":{"user":0,"guild":0}})");
    ASSERT_TRUE(Accept("invitation"));
    server.Edit(player->id, [](Server::Account& account) { account.stat.Change().totalThreeStarWins = 100'000; });
    EXPECT_EQ(places(), R"({"positions":{"user":1,"guild":1}})");
}
