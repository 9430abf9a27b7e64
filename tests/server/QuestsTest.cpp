/*
 * Tests how quests and achievements react to joining and leaving a guild, and how a finished quest
 * that nobody claimed in time reaches the player as a letter with its reward. One fixture starts
 * an inhabited server and puts a guild invitation into a player's mail. The other keeps its world
 * in a temporary file and moves a manual clock, so that days can pass with the server running or
 * stopped. Progress is written straight into accounts and guild records, and the results are then
 * read through a client or from those records.
 */
#include "server/rules/Quests.h"
#include "data/gamedata/LoadContent.h"
#include "engine/time/Clock.h"
#include "model/store/Mailbox.h"
#include "peers/PlainClient.h"
#include "server/World.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

using namespace Tzor;
using testing::ElementsAre;

namespace {

struct Invited : testing::Test
{
    Invited()
    {
        // An ASSERT can't stand in a constructor, because it returns from the function, so a
        // failed start is only recorded here.
        EXPECT_EQ(server.Start(), "");
        // The client needs a server that has started, which is why the member is optional and
        // filled only now.
        player.emplace(server);
        Client::Model::GiftMessagePayload guild;
        server.EditGuild(Server::SAMPLE_GUILD, [&](const auto& record) { guild.guildId = *record.guild.id; });
        server.Edit(player->id, [&](Server::Account& account) {
            // Replaces the whole mailbox. Both gifts carry the same payload, so only the type
            // tells the invitation from the other mail.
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
        // Waits for one push at least, then drains those that are already there, so that only the
        // latest one counts.
        Json::Value log = client.Await("achievementUpdate").payload;
        while (client.HasReceived("achievementUpdate"))
            log = client.Await("achievementUpdate").payload;
        return Json::ToText(log).find("daily_donate") != std::string::npos;
    }

    void SetGuildId(const char* id)
    {
        // Changes the account alone. The member lists of the guilds stay as they are.
        server.Edit(player->id, [&](Server::Account& account) { account.stat.Change().guildId = id; });
    }

    // Declared before the player, so that it is destroyed after the client that uses it.
    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
    std::optional<PlainClient> player;
};

struct UnclaimedQuests : testing::Test
{
    UnclaimedQuests() { EXPECT_EQ(server.Start(), ""); }

    // The days pass with or without a server.
    void GoOn(int days, bool isRunning)
    {
        if (isRunning)
            return clock.Advance(days * 86400.);
        // The clock moves only between Stop and Start, so the server never sees the midnights in
        // between and has to catch up from its file.
        EXPECT_EQ(server.Stop(), "");
        clock.Advance(days * 86400.);
        EXPECT_EQ(server.Start(), "");
    }

    // What letters about quests have brought. Claims them. They are dated at the end of their quest.
    static std::vector<std::string> OpenLetters(PlainClient& client, int64_t endOfQuest = 0)
    {
        // Claims what it finds, so a further call returns only letters that have come since. With
        // the default for endOfQuest the caller has to expect no letter, as the date of any letter
        // is compared with it.
        client.LogIn();
        std::vector<std::string> letters;
        const auto mail = Json::Read<Client::Model::GetGiftsResponse>(client.Get("/gifts").result);
        for (const Client::Model::Gift& gift : mail.gifts.value())
            if (gift.subject == "ID_QUEST_GIFT_SUBJECT") {
                const auto claimed = client.Post("/gifts/claim", {{"gift_uid", gift.uid}});
                EXPECT_FALSE(claimed.result.at("drops").as_array().empty());
                EXPECT_EQ(gift.timeStamp, endOfQuest);
                std::string& contents = letters.emplace_back(gift.productId);
                // Builds one text per letter: the product, then quantity and key of each item, as
                // in "pvp_chest_amber_2 60 sc".
                for (const auto& item : gift.items)
                    contents += fmt::format(" {} {}", item.quantity, item.key);
            }
        return letters;
    }

    static bool Claim(PlainClient& client, const char* path, const char* quest)
    {
        return !client.Post(path, {{"a_id", quest}}).error;
    }

    // The order matters: the folder and the clock must exist before the server and outlive it,
    // since members are destroyed in reverse.
    const Trevane::TemporaryFolder folder;
    Engine::ManualClock clock;
    Server::GameServer server{{.storeFile = folder.path / "players.db", .contentFolder = SourcePath("content")}};
};

} // namespace

TEST_F(Invited, AnInvitationOutlastsARefusalAndOtherMailIsNone)
{
    EXPECT_FALSE(Accept("season"));
    // A player who is in a guild already can't accept. The refusal must leave the invitation in
    // the mail, or the attempt after the next change would fail.
    SetGuildId("another");
    EXPECT_FALSE(Accept("invitation"));
    SetGuildId("");
    EXPECT_TRUE(Accept("invitation"));
    // The accepted invitation is gone and the other gift is still there.
    EXPECT_EQ(player->Get("/gifts").result.at("gifts").as_array().size(), 1u);
}

TEST_F(Invited, JoiningIsAnAchievementThatIsPushedAndPaidOnce)
{
    const Json::Value claim{{"a_id", "join_guild"}};
    // Nothing can be claimed before the player has joined. The same claim then succeeds once and
    // fails when it is repeated.
    EXPECT_TRUE(player->Post("/achievements/claim", claim).error);
    ASSERT_TRUE(Accept("invitation"));
    EXPECT_EQ(Json::ToText(player->Await("achievementReceived").payload.at("items")), R"([{"id":"join_guild"}])");
    EXPECT_FALSE(player->Post("/achievements/claim", claim).error);
    EXPECT_TRUE(player->Post("/achievements/claim", claim).error);
    EXPECT_FALSE(player->HasReceived("achievementReceived"));
}

TEST_F(Invited, OnlyWhoHasSomebodyToGiveCardsToIsAskedForThem)
{
    // Looks at the list that the client asks for, while IsAskedForCards looks at the pushes. Both
    // have to follow the guild.
    const auto isListed = [&] {
        return Json::ToText(player->Get("/achievements").result).find("daily_donate") != std::string::npos;
    };
    EXPECT_FALSE(isListed());
    ASSERT_TRUE(Accept("invitation"));
    EXPECT_TRUE(IsAskedForCards(*player));
    ASSERT_FALSE(player->Post("/guild/leave").error);
    EXPECT_FALSE(IsAskedForCards(*player));

    server.Edit(player->id, [](Server::Account& account) {
        // Five gifts complete the quest although the player has left the guild, so it has to show
        // up in the list again.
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
    // The founder gets a push because somebody else joins, and another one when that player
    // leaves, without any request of their own.
    ASSERT_FALSE(player->Post("/guild/join", {{"guild", guild.result.at("guild").at("_id")}}).error);
    EXPECT_TRUE(IsAskedForCards(founder));
    ASSERT_FALSE(player->Post("/guild/leave").error);
    EXPECT_FALSE(IsAskedForCards(founder));
}

TEST_F(Invited, ThePlacesOnTheRainbowRoadFollowTheFlawlessWins)
{
    const auto places = [&] { return Json::ToText(player->Get("/leaderboards/rainbow/position").result); };
    // Zero stands for having no place yet, as the player has neither wins nor a guild.
    EXPECT_EQ(places(), R"({"positions":{"user":0,"guild":0}})");
    ASSERT_TRUE(Accept("invitation"));
    // More wins than anybody in the sample world has, which puts both the player and the guild
    // first.
    server.Edit(player->id, [](Server::Account& account) { account.stat.Change().totalThreeStarWins = 100'000; });
    EXPECT_EQ(places(), R"({"positions":{"user":1,"guild":1}})");
}

TEST_F(UnclaimedQuests, ComeByLetterOnceTheirDayIsOver)
{
    for (const bool isRunning : {true, false}) {
        SCOPED_TRACE(isRunning);
        PlainClient client(server);
        int gold = 0;
        server.Edit(client.id, [&](Server::Account& account) {
            account.stat.Change().league = 2;
            // Three quests in three states: this one is finished and unclaimed, the spells lack
            // one, and the donations are finished but claimed by hand below. Only the first may
            // come by letter.
            account.questProgress["daily_three_wins"].Add(3);
            account.questProgress["daily_play_spells"].Add(7); // one is missing
            account.questProgress["daily_donate"].Add(5);
            gold = account.stat->softCurrency;
        });
        EXPECT_TRUE(Claim(client, "/achievements/claim", "daily_donate"));
        EXPECT_THAT(OpenLetters(client), ElementsAre());
        // Taken before the clock moves, because the letter bears the end of the quest's day even
        // if the server starts again twenty days later.
        const int64_t midnight = Server::EndOfToday();
        GoOn(isRunning ? 1 : 20, isRunning);
        EXPECT_FALSE(Claim(client, "/achievements/claim", "daily_three_wins"));
        EXPECT_THAT(OpenLetters(client, midnight), ElementsAre("pvp_chest_amber_2 60 sc"));
        // The letter brings 60. The other 40 have to come from the quest that was claimed by hand
        // before midnight.
        server.Edit(client.id, [&](const auto& account) { EXPECT_GE(account.stat->softCurrency, gold + 40 + 60); });
        // Letters are sent once: two more days bring nothing new.
        GoOn(2, isRunning);
        EXPECT_THAT(OpenLetters(client), ElementsAre());
    }
}

TEST_F(UnclaimedQuests, AreSettledBeforeAnythingIsCountedForTheNewDay)
{
    PlainClient client(server);
    const auto win = [&](int battles) {
        server.Edit(client.id, [&](auto& account) { account.questProgress["daily_three_wins"].Add(battles); });
    };
    win(3);
    const int64_t midnight = Server::EndOfToday();
    // Stops the clock half a second before midnight and then a tenth of a second after it. The
    // second step advances by 0.1 + 0.5 = 0.6 seconds.
    for (const double untilMidnight : {0.5, -0.1}) {
        clock.Advance(double(midnight) - untilMidnight - clock.UtcTime());
        // A request on each side of midnight gives the server the chance to notice the new day
        // before the next win is counted.
        client.Get("/stats");
    }
    // This win belongs to the new day. It must neither wipe out the three of yesterday nor bring a
    // second letter.
    win(1);
    EXPECT_THAT(OpenLetters(client, midnight), testing::SizeIs(1));
}

// Midnight may pass while the server is busy with a battle's result, and its calendar comes only after that.
TEST(Quests, OutliveWhatIsCountedForTheNextDayOrWeek)
{
    Engine::ManualClock clock;
    // A bare world has no running server that could settle old quests, so the counting functions
    // have to do it themselves.
    Server::World world;
    world.content.Publish(Client::Gamedata::LoadContent(SourcePath("content")), "");
    Server::Account& player = world.accounts.Create();
    Server::GuildRecord& guild = world.guilds["fern"];
    // The record must name the current week, or the 200 points would not belong to a quest that
    // ends during the test.
    guild = {.guild = {.id = "fern"}, .questWeek = Server::CurrentWeek()};
    guild.members[player.id].questScore.Add(200);
    player.stat.Change().guildId = "fern";
    player.questProgress["daily_three_wins"].Add(3);

    // Seven days end both the day and the week, whatever weekday the clock starts on.
    clock.Advance(7 * 86400);
    CountForQuests(world, player, Server::QuestCondition::WINS);
    CountForGuildQuest(world, player, 3);
    // Also fixes the order of the letters: the guild's comes before the player's own.
    EXPECT_THAT(player.gifts, ElementsAre(testing::Field(&Client::Model::Gift::id, "weekly_towers"),
                                          testing::Field(&Client::Model::Gift::id, "daily_three_wins")));
    // The counters start afresh: one win instead of 3 + 1, and below 3 points instead of 200 + 3.
    EXPECT_EQ(player.questProgress["daily_three_wins"].Today(), 1);
    EXPECT_EQ(guild.members[player.id].questScore.ThisWeek(), 3);
}

TEST_F(UnclaimedQuests, OfAGuildComeByLetterToEachMemberWhoCouldHaveClaimedThem)
{
    for (const bool isClaimed : {true, false}) { // by one of them, which brings the guild its experience
        SCOPED_TRACE(isClaimed);
        PlainClient leader(server), member(server), leaver(server), absent(server);
        const std::string guild = isClaimed ? "Fern" : "Moss";
        server.Edit(leader.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
        ASSERT_FALSE(leader.Post("/guild", {{"name", guild}}).error);
        for (const PlainClient* each : {&member, &leaver, &absent})
            server.AddToGuild(each->id, guild);
        // Last seen a week ago, so this member could not have claimed the quest and gets no
        // letter.
        server.Edit(absent.id, [](Server::Account& account) { account.user.Change().lastLogin -= 7 * 86400; });
        server.EditGuild(guild, [&](auto& record) {
            // Only together do the two reach 150 + 50 = 200 points. The points of the one who
            // leaves still count for the guild, though the leaver gets no letter.
            record.members[leaver.id].questScore.Add(150);
            record.members[member.id].questScore.Add(50);
        });
        ASSERT_FALSE(leaver.Post("/guild/leave").error);
        // The claim is sent only in the first round. In the second the condition is false at once
        // and both sides are false.
        EXPECT_EQ(isClaimed && Claim(leader, "/achievements/guild-claim", "weekly_towers"), isClaimed);

        const int64_t endOfWeek = Server::EndOfThisWeek();
        GoOn(15, isClaimed);
        // Who has claimed by hand gets no letter. The other member gets one in both rounds, since
        // a claim pays only the one who makes it.
        EXPECT_THAT(OpenLetters(leader, endOfWeek), testing::SizeIs(isClaimed ? 0 : 1));
        EXPECT_THAT(OpenLetters(member, endOfWeek), ElementsAre("pvp_chest_moon_0 400 sc 5 hc"));
        EXPECT_THAT(OpenLetters(leaver), ElementsAre());
        EXPECT_THAT(OpenLetters(absent), ElementsAre());
        // The guild has its experience once, whether a claim or the end of the week brought it.
        server.EditGuild(guild, [](const auto& record) { EXPECT_EQ(record.guild.xp, 200); });
    }
}

// Older servers didn't note in which week the guild's latest quest was.
TEST_F(UnclaimedQuests, OfAGuildThatAnOlderServerHasStoredAreClaimedOnlyOnce)
{
    PlainClient leader(server);
    server.Edit(leader.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    ASSERT_FALSE(leader.Post("/guild", {{"name", "Fern"}}).error);
    server.EditGuild("Fern", [&](Server::GuildRecord& record) {
        record.questWeek = 0;
        // Last week's leavers alone had reached 200 points. Without a noted week the server must
        // not take that for a quest that still has to be paid.
        record.questScoreOfLeavers = {Server::CurrentWeek() - 1, 200};
        record.members[leader.id].questScore.Add(200);
    });
    EXPECT_TRUE(Claim(leader, "/achievements/guild-claim", "weekly_towers"));
    // No time passes; this only stops the server and starts it again from its file.
    GoOn(0, false);
    EXPECT_THAT(OpenLetters(leader), ElementsAre());
    EXPECT_FALSE(Claim(leader, "/achievements/guild-claim", "weekly_towers"));
    server.EditGuild("Fern", [](const auto& record) { EXPECT_EQ(record.guild.xp, 200); });
}
