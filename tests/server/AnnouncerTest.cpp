#include "engine/time/Clock.h"
#include "model/events/Season.h"
#include "model/guild/Guild.h"
#include "peers/PlainClient.h"
#include "server/rules/LiveEvents.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor;
using namespace Client::Model;

namespace {

struct News : testing::Test
{
    News() { EXPECT_EQ(server.Start(), ""); }

    // Acknowledges the next push about changed records, and returns the reply's envelope with the records.
    static Json::Value Fetch(PlainClient& client, const PlainClient::Headers& headers = {})
    {
        const PlainClient::Push push = client.Await("recordsChanged");
        EXPECT_TRUE(push.mustAck);
        return client.Emit("/user/ack", {{"_msg_id_", push.id}}, headers).envelope;
    }

    static bool Brings(const PlainClient::Reply& reply, std::string_view record)
    {
        return reply.envelope.as_object().contains(record);
    }

    Engine::ManualClock clock;
    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
};

} // namespace

TEST_F(News, AnApplicantHearsAtOnceThatTheyWereLetInAndWhatTheyHaveReached)
{
    PlainClient leader(server), applicant(server), bystander(server);
    server.AddToGuild(leader.id, Server::SAMPLE_GUILD, GuildUserStatus::LEADER);
    Fetch(leader);
    std::string guild;
    server.EditGuild(Server::SAMPLE_GUILD, [&](auto& record) {
        guild = *record.guild.id;
        record.guild.guildType = GuildTypes::ASK_TO_JOIN;
        record.guild.minPoints = 0;
    });
    ASSERT_FALSE(applicant.Emit("/guild/join", {{"guild", guild}, {"msg", "May I?"}}).error);
    const auto application = leader.Await("/chat/message-received").payload.at("_t");
    ASSERT_FALSE(leader.Emit("/guild/approve", {{"messageId", application}}).error);

    EXPECT_EQ(Text(Fetch(applicant).at("stat").at("guild_id")), guild);
    EXPECT_EQ(Json::ToText(applicant.Await("achievementReceived").payload.at("items")), R"([{"id":"join_guild"}])");
    EXPECT_FALSE(applicant.HasReceived("recordsChanged")) << "it was told already";
    EXPECT_FALSE(bystander.HasReceived("recordsChanged"));
    EXPECT_FALSE(leader.HasReceived("recordsChanged")) << "their own replies tell them";
}

TEST_F(News, EachDeviceHearsWhatAnotherHasChangedOnce)
{
    const PlainClient::Headers phone{{"tzor-device-id", "phone"}}, tablet{{"tzor-device-id", "tablet"}};
    PlainClient first(server), second(server.Address());
    second.token = first.token;
    second.OpenSocket();
    for (int turn = 0; turn < 2; ++turn) { // skips the first replies, which bring all records
        first.Emit("/user/heartbeat", nullptr, phone);
        second.Emit("/user/heartbeat", nullptr, tablet);
    }

    const auto claimed = first.Emit("/user/checkDailyRewards", nullptr, phone);
    EXPECT_GT(claimed.result.at("drops").as_array().size(), 0u);
    const Json::Value news = Fetch(second, tablet);
    EXPECT_EQ(news.at("user").at("last_login_claimed"), claimed.envelope.at("user").at("last_login_claimed"));
    EXPECT_TRUE(news.as_object().contains("cards")) << "the first has added the cards by itself";

    for (int turn = 0; turn < 2; ++turn) {
        EXPECT_FALSE(Brings(first.Emit("/user/heartbeat", nullptr, phone), "user"));
        EXPECT_FALSE(Brings(second.Emit("/user/heartbeat", nullptr, tablet), "user"));
    }
    EXPECT_FALSE(second.HasReceived("recordsChanged"));

    const std::string letter = Text(second.Get("/gifts").result.at("gifts").at(0).at("_uid"));
    EXPECT_FALSE(first.Emit("/gifts/claim", {{"gift_uid", letter}}, phone).error);
    EXPECT_EQ(Text(second.Await("giftClaimed").payload.at("gift_uid").at(0)), letter);
}

TEST_F(News, TheCalendarBringsQuestsPrizesAndSeasonsWithoutARequest)
{
    PlainClient client(server);
    client.Get("/gifts");
    server.Edit(client.id, [](Server::Account& account) {
        account.stat.Change().league = 3;
        CountForLiveEvents(account, Server::EventDeed::TOWER, 900);
    });
    Fetch(client);
    const auto season = Json::Read<GetPVPSeasonInfoResponse>(client.Get("/user/pvpInfo").result).seasonInfo.value();

    clock.Advance(86400);
    EXPECT_EQ(client.Await("achievementUpdate").payload.at("quests").at(0).at("e_at").as_int64(),
              (int64_t(clock.UtcTime()) / 86400 + 1) * 86400);
    EXPECT_GT(client.Await("dailyRewards").payload.at("daily_rewards").as_int64(), 0);
    std::vector<std::string> letters;
    for (int day = 0; day < 31; ++day) {
        clock.Advance(86400);
        server.CatchUp();
        while (client.HasReceived("giftReceived"))
            letters.push_back(Text(client.Await("giftReceived").payload.at("_id")));
    }
    EXPECT_THAT(letters, testing::ElementsAre(testing::StartsWith("event_towerfall@"), "season"));
    EXPECT_TRUE(client.HasReceived("recordsChanged"));
    server.Edit(client.id,
                [&](const Server::Account& account) { EXPECT_EQ(account.stat->pvpSeason, season.currentSeason + 1); });
}
