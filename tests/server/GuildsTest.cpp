/*
 * Starts a game server on the sample content for each test and plays guild members against it
 * through plain clients. Requests go out by Get, Post or Emit, pushed messages come back through
 * Await, and the stored result is read from the server's own records. States that would take long
 * to reach by requests, such as a rank, a score or a nearly full level, are written straight into
 * accounts or the guild record before the request under test. Time is a manual clock shared with
 * the server, so tests step it by minutes, days or weeks to see donations, talk and quests move
 * on.
 */
#include "engine/time/Clock.h"
#include "model/player/Profile.h"
#include "model/player/Quest.h"
#include "model/store/Mailbox.h"
#include "peers/PlainClient.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor;
using namespace Client::Model;
using testing::ElementsAre;

namespace {

// Googletest builds a new fixture for each test, so guild levels, messages and accounts changed in
// one test don't reach the next.
struct SampleGuilds : testing::Test
{
    // Start reports trouble as text, and an empty text means success. Fatal assertions can't be
    // used in a constructor, so a failure here is recorded and the test body still runs.
    SampleGuilds() { EXPECT_EQ(server.Start(), ""); }

    // Puts the client into the sample guild without the join route, which lets a test pick any
    // rank. The assertion leaves only this helper when it fails; the calling test goes on.
    void Enlist(const PlainClient& client, GuildUserStatus status = GuildUserStatus::MEMBER)
    {
        ASSERT_TRUE(server.AddToGuild(client.id, Server::SAMPLE_GUILD, status));
    }

    // Reads the guild as the client is shown it. The guild is dereferenced unchecked, so the
    // client has to be a member.
    static Guild GuildOf(PlainClient& client)
    {
        return *Json::Read<GuildInfoResponse>(client.Get("/guild/user-info").result).guild;
    }

    // Messages of other types that arrive first are taken from the client and dropped, so await
    // them in the order in which they come. The loop itself has no limit.
    static ChatMessage AwaitMessage(PlainClient& client, GuildMessageTypes type)
    {
        while (true)
            if (const auto message = Json::Read<ChatMessage>(client.Await("/chat/message-received").payload);
                message.messageType == type)
                return message;
    }

    // Uses the editing call merely to read: the callback copies the account out, so it can be
    // looked at after Edit has returned. Call it again after a request to see what the request
    // changed.
    Server::Account AccountOf(const PlainClient& client)
    {
        Server::Account copy;
        server.Edit(client.id, [&](const Server::Account& account) { copy = account; });
        return copy;
    }

    // Has to stand before the server: members are built in this order and destroyed in reverse, so
    // the clock is there for the server's whole life.
    Engine::ManualClock clock;
    // The 1000 coins are the base of the sums in the tests below, such as 1000 + 6 after one
    // donation.
    Server::GameServer server{{.contentFolder = SourcePath("content"),
                               .onNewAccount = [](auto& account) { account.stat.Change().softCurrency = 1000; },
                               .inhabited = true}};
};

} // namespace

// The counts and names are those of the sample content, so adding or renaming a guild there
// changes the numbers here.
TEST_F(SampleGuilds, AreFoundByEveryFilterAndHaveMembersWithDecks)
{
    PlainClient client(server);
    const auto search = [&](const SearchGuildQuery& query) {
        std::vector<std::string> names;
        for (const auto& guild :
             Json::Read<GuildSearchResponse>(client.Post("/guild/search", Json::Write(query)).result).guilds)
            names.push_back(guild->name);
        return names;
    };
    // Without the filter on joining there are 12 guilds. The next search leaves canJoin at its
    // default and finds 7, so 5 are closed to this newcomer.
    EXPECT_EQ(search({.name = "*", .region = "*", .canJoin = false}).size(), 12u);
    EXPECT_EQ(search({.name = "*", .region = "*"}).size(), 7u); // those that a player without trophies can join
    for (const auto& [language, first] :
         {std::pair("de", "Die Wurzelbande"), {"es", "Luciérnagas"}, {"en", "Acorn Academy"}}) {
        // The language is changed on the same account before each search, so the order of the
        // results has to follow the account and not the query, which is empty.
        server.Edit(client.id, [language = language](auto& account) { account.user.Change().language = language; });
        EXPECT_EQ(search({}).at(0), first) << "a newcomer finds no guild of their own language";
    }
    // Capitals find a name in mixed case and one word finds a name of two, so the search has to
    // fold case beyond ASCII and match parts of names.
    EXPECT_THAT(search({.name = "ЛЕСНАЯ", .canJoin = false}), ElementsAre("Лесная братва"));
    EXPECT_THAT(search({.guildType = "1"}), ElementsAre("Maple Moths"));
    EXPECT_THAT(search({.region = "EU", .minMembers = 16, .canJoin = false}), ElementsAre("Lantern Keepers"));

    const auto top = Json::Read<UserSeasonLeaderboard>(client.Get("/leaderboards/global/user").result).current;
    // A new player stands behind more than 200 others, which shows that the board is filled with
    // sample players.
    EXPECT_GT(top.user.position, 200);
    // The field is called nickname, but the route is given an id here. The player at the top must
    // have a profile that opens like any other.
    const auto profile = client.Post("/user/loadout", {{"nickname", top.topLeaderboardList.at(0).id}});
    EXPECT_FALSE(profile.error);
    EXPECT_GT(Json::Read<UserProfileResponse>(profile.result).user.lastLogin, 0);
    const auto guilds = Json::Read<GuildsLeaderboardResponse>(client.Get("/leaderboards/global/guild").result);
    const auto isFull = [](const auto& row) { return row.totalMembers == row.maxMembers; };
    EXPECT_EQ(std::ranges::count_if(guilds.topGuildsLeaderboardList, isFull), 1) << "only the Lantern Keepers are";
}

// Each row is one attempt: the ranks of both before it, the action, and the ranks expected after
// it.
TEST_F(SampleGuilds, RanksSayWhoMayDoWhat)
{
    using enum GuildUserStatus;
    struct Case
    {
        GuildUserStatus actor, target;
        const char* action;
        GuildUserStatus actorThen, targetThen;
    };
    // A kicked target ends at NONE. In the last row a leader promotes a co-leader and they change
    // places: the target becomes LEADER and the actor CO_LEADER.
    for (const Case& test : {Case{MEMBER, MEMBER, "kick", MEMBER, MEMBER},
                             {ELDER, MEMBER, "kick", ELDER, NONE},
                             {ELDER, MEMBER, "promote", ELDER, MEMBER},
                             {CO_LEADER, ELDER, "promote", CO_LEADER, CO_LEADER},
                             {CO_LEADER, CO_LEADER, "demote", CO_LEADER, CO_LEADER},
                             {CO_LEADER, MEMBER, "demote", CO_LEADER, MEMBER},
                             {LEADER, CO_LEADER, "demote", LEADER, ELDER},
                             {LEADER, CO_LEADER, "promote", CO_LEADER, LEADER}}) {
        // New players for each row, so that a rank gained or lost in one row doesn't change the
        // start of the next.
        PlainClient actor(server), target(server);
        Enlist(actor, test.actor);
        Enlist(target, test.target);
        // The target's id goes in under both names, so one body serves kick, promote and demote.
        const auto reply =
            actor.Post(std::string("/guild/") + test.action, {{"userId", target.id}, {"targetId", target.id}});
        SCOPED_TRACE(fmt::format("{} {} {}", int(test.actor), test.action, int(test.target)));
        // Every permitted action changes the target's rank, so an unchanged rank stands for a
        // refusal. An elder who kicks a member turns MEMBER into NONE and gets no error; one who
        // promotes a member leaves MEMBER and gets one.
        EXPECT_EQ(reply.error.has_value(), test.targetThen == test.target);
        EXPECT_EQ(AccountOf(actor).stat->guildUserStatus, test.actorThen);
        EXPECT_EQ(AccountOf(target).stat->guildUserStatus, test.targetThen);
    }
}

TEST_F(SampleGuilds, DonationsPayWithPerksRaiseTheLevelAndCountForAWeek)
{
    PlainClient asking(server), giving(server), unlucky(server);
    Enlist(unlucky);
    Enlist(asking);
    Enlist(giving);
    server.EditGuild(Server::SAMPLE_GUILD, [](auto& record) { record.guild.xp = 3999; }); // one short of level 4
    // With 50 copies in stock, the refusals further down come from the limit on donations and not
    // from having nothing to give.
    server.Edit(giving.id, [](auto& account) { account.cards.Change().userCards[0]->accumulated = 50; });
    // The sample members donate as well, so the week's total doesn't start at zero and only the
    // difference can be checked.
    const int donated = GuildOf(giving).weeklyDonations;

    const auto asked = asking.Post("/guild/donation/ask", {{"itemId", "card_thornguard"}});
    server.Edit(unlucky.id, [](auto& account) { account.cards.Change().userCards.clear(); });
    EXPECT_TRUE(unlucky.Post("/guild/donation/ask", {{"itemId", "card_thornguard"}}).error) << "they haven't found it";
    // A donation names the request by the `_t` of the message that asking returned. The same body
    // is used for all donations below.
    const Json::Value request{{"messageId", asked.result.at("message").at("_t")}};
    EXPECT_FALSE(giving.Post("/guild/donation/send", request).error);
    // Awaited by the one who asked, not by the giver, so the change has to be pushed to other
    // members too.
    const auto pushed = Json::Read<Guild>(asking.Await("/guild/update").payload);
    // The donation adds 2 to the guild: 3999 + 2 = 4001, which passes the 4000 of level 4 and
    // leaves 1.
    EXPECT_EQ(std::pair(pushed.level, pushed.xp), std::pair(4, 1));
    EXPECT_EQ(AccountOf(giving).stat->softCurrency, 1000 + 6);
    EXPECT_EQ(AccountOf(giving).stat->xp, 2);
    EXPECT_EQ(AccountOf(asking).stat->guildLevel, 4);
    EXPECT_EQ(AccountOf(asking).gifts.at(0).id, "guild_level");

    // One card was already given, so `given` is the number of donations made before each attempt.
    // Those at 1, 2 and 3 pass, those at 4 and 5 are refused, which makes the 4 donations expected
    // below.
    for (int given = 1; given < 6; ++given)
        EXPECT_EQ(giving.Post("/guild/donation/send", request).error.has_value(), given >= 4) << given;
    EXPECT_EQ(GuildOf(giving).weeklyDonations, donated + 4);
    const auto ownThisWeek = [&] {
        const auto members = giving.Get("/guild/leaderboard?guild=" + AccountOf(giving).stat->guildId);
        const auto board = Json::Read<GuildLeaderboardResponse>(members.result).weeklyLeaderboard.at(0).items;
        // Dereferences the search result unchecked, so the giver must have a row on the board even
        // in a week with a score of 0.
        return std::ranges::find(board, giving.id, &WeeklyLeaderboardItem::refId)->score;
    };
    EXPECT_EQ(ownThisWeek(), 4);
    // Exactly seven days, so whatever weekday the test starts on, the clock lands in the next
    // week.
    clock.Advance(7 * 86400);
    giving.LogIn();
    EXPECT_EQ(ownThisWeek(), 0);
}

TEST_F(SampleGuilds, InvitationsCantBuryAMailboxInWhichGiftsStillArrive)
{
    PlainClient buyer(server), flooded(server);
    const auto mail = [&] { return *Json::Read<GetGiftsResponse>(flooded.Get("/gifts").result).gifts; };
    const size_t before = mail().size();
    int refused = 0;
    for (int guild = 0; guild < 200; ++guild) {
        // Changing the sender's guild id makes each of the 200 invitations come from a different
        // guild, so none is refused merely as a repetition.
        server.Edit(buyer.id, [&](auto& account) { account.stat.Change().guildId = std::to_string(guild); });
        refused += buyer.Post("/guild/invite-user", {{"nickname", flooded.id}}).error.has_value();
    }
    // 200 - 170 = 30 invitations get through, and the mailbox grows by just those 30.
    EXPECT_EQ(refused, 170);
    EXPECT_EQ(mail().size(), before + 30);
    // Declining one takes it out of the mailbox, from 30 to 29, and so the next invitation fits.
    EXPECT_FALSE(flooded.Post("/gifts/reply-to-guild-invite", {{"accept", false}, {"gift_uid", mail()[0].uid}}).error);
    EXPECT_FALSE(buyer.Post("/guild/invite-user", {{"nickname", flooded.id}}).error) << "there is room again";

    // The loop left the buyer with the guild id 199, which has to go before they join the sample
    // guild.
    server.Edit(buyer.id, [&](auto& account) { account.stat.Change().guildId.clear(); });
    Enlist(buyer);
    Enlist(flooded);
    ASSERT_FALSE(buyer.Post("/products/buy", {{"productId", "guild_picnic"}}).error);
    // What one member buys reaches another one's mailbox although invitations had filled their
    // share of it. The new gift is expected at the front of the list.
    const Gift gift = mail().at(0);
    EXPECT_EQ(gift.items.at(0).quantity, 250);
    const auto claimed = Json::Read<ClaimGiftResponse>(flooded.Post("/gifts/claim", {{"gift_uid", gift.uid}}).result);
    EXPECT_GT(claimed.drops.size(), 1u) << "a chest comes on top";
}

TEST_F(SampleGuilds, AProfileKeepsWhatIsNobodysBusiness)
{
    PlainClient curious(server), rich(server);
    Enlist(curious);
    const std::string guild = AccountOf(curious).stat->guildId;
    // Gives the player something in each field that is checked: had the values been zero or absent
    // anyway, the test couldn't tell hiding from emptiness.
    server.Edit(rich.id, [&](auto& account) {
        account.stat.Change().lastIap = 5;
        account.stat.Change().trophies = 70;
        account.guildInvites = {"another", guild};
    });
    const auto profile = Json::Read<UserProfileResponse>(curious.Post("/user/loadout", {{"nickname", rich.id}}).result);
    EXPECT_EQ(profile.stat.trophies, 70);
    EXPECT_EQ(profile.stat.guildSeasonTrophies, 70);
    // One sum covers three amounts. The player owns 1000 coins and has 5 as lastIap, so zero means
    // that the reply left them out.
    EXPECT_EQ(profile.stat.softCurrency + profile.stat.premiumCurrency + profile.stat.lastIap, 0);
    // Of the two invitations the viewer sees only the one from their own guild.
    EXPECT_THAT(profile.guildInvites, ElementsAre(guild));
}

TEST_F(SampleGuilds, EachMemberClaimsTheWeeksQuestOnce)
{
    PlainClient first(server), second(server);
    Enlist(first);
    Enlist(second);
    const auto quest = Json::Read<AchievementsQuestsResponse>(first.Get("/achievements/guild").result).quests.at(0);
    const Json::Value claim{{"a_id", quest.achievements.at(0).id}};
    EXPECT_GT(quest.achievements[0].progress, 0);
    // The quest has some progress from the sample members, but a claim is refused until its goal
    // is reached.
    EXPECT_TRUE(first.Post("/achievements/guild-claim", claim).error);

    // The points of one member finish the quest for the whole guild: the second client claims
    // further down without having scored.
    server.EditGuild(Server::SAMPLE_GUILD, [&](auto& record) { record.members[first.id].questScore.Add(200); });
    // Taken after the points were added and before the first claim, so the difference in xp at the
    // end comes from claims alone.
    const Guild before = GuildOf(first);
    const auto board =
        Json::Read<GuildLeaderboardResponse>(first.Get("/leaderboards/quest?guildId=" + *before.id).result);
    EXPECT_EQ(board.leaderboard.at(0).refId, first.id);
    // Members without points get no row, so the board is shorter than the list of members.
    EXPECT_LT(std::ssize(board.leaderboard), before.totalUsers);
    EXPECT_FALSE(first.Post("/achievements/guild-claim", claim).error);
    EXPECT_TRUE(first.Post("/achievements/guild-claim", claim).error);
    // Only this account is raised to guild level 4, which brings it 6 instead of 5 premium
    // currency for the same quest.
    server.Edit(second.id, [](auto& account) { account.stat.Change().guildLevel = 4; });
    EXPECT_FALSE(second.Post("/achievements/guild-claim", claim).error);
    // Two members claimed, yet the guild gets its 200 once.
    EXPECT_EQ(GuildOf(first).xp, before.xp + 200);
    EXPECT_EQ(AccountOf(first).stat->premiumCurrency, 100 + 5);
    EXPECT_EQ(AccountOf(second).stat->premiumCurrency, 100 + 6);
    EXPECT_GT(AccountOf(first).stat->softCurrency, 1000 + 400) << "the chest comes on top";
}

TEST_F(SampleGuilds, WhoLeavesTakesTheirRequestsAlongButNotTheirTowers)
{
    PlainClient leaver(server), member(server);
    Enlist(leaver);
    Enlist(member);
    const std::string name = *AccountOf(leaver).user->nickname;
    // Counts what the leaver still has open, as another member sees it on connecting. A challenge
    // counts only while it is open, so a closed one may stay in the chat.
    const auto requests = [&] {
        const auto chat = Json::Read<ConnectResponse>(member.Emit("/chat/connect").result).lastMessages;
        return std::ranges::count_if(chat, [&](const auto& message) {
            const bool isOffer =
                message->messageType == GuildMessageTypes::FRIENDLY_BATTLE && message->statusCounter == CHALLENGE_OPEN;
            return message->from == name && (isOffer || message->messageType == GuildMessageTypes::ASK_DONATION);
        });
    };
    leaver.Post("/guild/donation/ask", {{"itemId", "card_thornguard"}});
    leaver.Post("/guild/friendly/request", {{"message", "Come"}, {"selected_deck", 0}});
    EXPECT_EQ(requests(), 2);
    // Scored before leaving. The remaining member can claim afterwards only if these points stay
    // with the guild.
    server.EditGuild(Server::SAMPLE_GUILD, [&](auto& record) { record.members[leaver.id].questScore.Add(200); });
    ASSERT_FALSE(leaver.Post("/guild/leave").error);
    EXPECT_EQ(requests(), 0) << "nobody could answer them any more";
    EXPECT_FALSE(member.Post("/achievements/guild-claim", {{"a_id", "weekly_towers"}}).error);
}

TEST_F(SampleGuilds, NobodyPushesOutWhatTheOthersWroteAndAskedFor)
{
    PlainClient asking(server), stranger(server), talker(server);
    Enlist(asking);
    Enlist(talker);
    for (PlainClient* member : {&asking, &talker})
        ASSERT_FALSE(member->Post("/guild/donation/ask", {{"itemId", "card_thornguard"}}).error);
    ASSERT_FALSE(asking.Emit("/guild/message/send", {{"msg", "Anybody?"}}).error);
    // Holds the texts and donation requests present before the flood, those of the sample members
    // included. None of them may be missing later.
    std::vector<ChatMessage> written;
    const auto edit = [&](const auto& change) { server.EditGuild(Server::SAMPLE_GUILD, change); };
    edit([&](const auto& record) {
        std::ranges::copy_if(record.messages, std::back_inserter(written), [](const ChatMessage& message) {
            return message.messageType == GuildMessageTypes::TEXT ||
                   message.messageType == GuildMessageTypes::ASK_DONATION;
        });
    });
    // Looks for each kept message by its timestamp, then checks the record itself: at most 330
    // messages, as many senders as messages, and order by time. A message dropped without its
    // sender would break the second rule.
    const auto expectAllWritten = [&](const char* after) {
        edit([&](const auto& record) {
            for (const ChatMessage& message : written)
                EXPECT_NE(std::ranges::find(record.messages, message.timestamp, &ChatMessage::timestamp),
                          record.messages.end())
                    << message.message << " after " << after;
            EXPECT_LE(record.messages.size(), 330u) << after;
            EXPECT_EQ(record.messages.size(), record.senders.size()) << after;
            EXPECT_TRUE(std::ranges::is_sorted(record.messages, {}, &ChatMessage::timestamp)) << after;
        });
    };

    const Json::Value guild{{"guild", AccountOf(asking).stat->guildId}};
    // Enough trophies to be let in, which a newcomer with none might not be.
    server.Edit(stranger.id, [](auto& account) { account.stat.Change().trophies = 1000; });
    for (int visit = 0; visit < 60; ++visit) {
        ASSERT_FALSE(stranger.Post("/guild/join", guild).error);
        ASSERT_FALSE(stranger.Post("/guild/leave").error);
    }
    expectAllWritten("60 visits");
    // From here on joining leaves an application in the chat instead of making the stranger a
    // member, so no leaving is needed between attempts.
    edit([](auto& record) { record.guild.guildType = GuildTypes::ASK_TO_JOIN; });
    for (int applicant = 0; applicant < 120; ++applicant) {
        ASSERT_FALSE(stranger.Post("/guild/join", guild).error);
        // The list is sorted by time, so the last message is the application just made. Giving it
        // another sender keeps the 120 from counting as repeated applications of one player.
        edit([](auto& record) { record.senders[record.messages.back().timestamp] = "another"; });
    }
    expectAllWritten("120 applications");
    // Replies aren't checked: what matters is that one member's lines, kept or not, don't displace
    // those of others.
    for (int line = 0; line < 200; ++line)
        talker.Emit("/guild/message/send", {{"msg", fmt::format("Line {}", line)}});
    expectAllWritten("200 messages of one member");
}

TEST_F(SampleGuilds, WhoeverGoesBeforeAnyCardCameMayAskAnewAtOnce)
{
    const Json::Value card{{"itemId", "card_thornguard"}};
    // Four cases: left or kicked, each with no card or one card received. New players in each keep
    // the waiting times apart.
    for (const bool isKicked : {false, true}) {
        for (const int received : {0, 1}) {
            PlainClient asking(server), leader(server);
            Enlist(asking);
            Enlist(leader, GuildUserStatus::LEADER);
            server.Edit(leader.id, [](auto& account) { account.cards.Change().userCards[0]->accumulated = 50; });
            const auto asked = asking.Post("/guild/donation/ask", card);
            EXPECT_TRUE(asking.Post("/guild/donation/ask", card).error) << "the next one has to wait";
            if (received > 0)
                leader.Post("/guild/donation/send", {{"messageId", asked.result.at("message").at("_t")}});
            if (isKicked)
                leader.Post("/guild/kick", {{"targetId", *AccountOf(asking).user->nickname}});
            else
                asking.Post("/guild/leave");
            // Confirms that they are really out, since the check after coming back means nothing
            // if they never left.
            ASSERT_EQ(AccountOf(asking).stat->guildId, "");
            Enlist(asking);
            // An error is expected exactly when a card came: with 0 cards the wait is dropped,
            // with 1 it outlasts both leaving and returning.
            EXPECT_EQ(asking.Post("/guild/donation/ask", card).error.has_value(), received > 0) << isKicked;
        }
    }
}

TEST_F(SampleGuilds, GoOnInLaterWeeks)
{
    // The clock moves on after each round, so the checks run in three successive weeks. Each round
    // takes a new client, and the numbers come from the sample members' own activity.
    for (int week = 0; week < 3; ++week, clock.Advance(7 * 86400)) {
        PlainClient client(server);
        Enlist(client);
        const Guild guild = GuildOf(client);
        EXPECT_GT(guild.weeklyDonations, 0) << week;
        const auto quest = Json::Read<AchievementsQuestsResponse>(client.Get("/achievements/guild").result).quests[0];
        EXPECT_GT(quest.achievements.at(0).progress, 50) << week;
        const auto board = client.Get("/leaderboards/quest?guildId=" + *guild.id);
        EXPECT_GT(Json::Read<GuildLeaderboardResponse>(board.result).leaderboard.size(), 5u) << week;
    }
}

TEST_F(SampleGuilds, ShareCardsWithThePlayersAmongThem)
{
    PlainClient client(server);
    Enlist(client);
    const auto copies = [&] {
        const auto cards = AccountOf(client).cards->userCards;
        return (*std::ranges::find_if(cards, [](const auto& card) { return card->id == "card_thornguard"; }))
            ->accumulated;
    };
    // Each call connects to the chat anew and keeps only the donation requests. It goes by Post
    // and also serves after the socket is closed.
    const auto requests = [&] {
        auto messages = Json::Read<ConnectResponse>(client.Post("/chat/connect").result).lastMessages;
        std::erase_if(messages,
                      [](const auto& message) { return message->messageType != GuildMessageTypes::ASK_DONATION; });
        return messages;
    };
    const size_t before = requests().size();
    ASSERT_FALSE(client.Post("/guild/donation/ask", {{"itemId", "card_thornguard"}}).error);
    const int owned = copies();
    // Round 0 sees the request itself with a counter of 0. Every minute after that brings one
    // donation, so rounds 1 to 3 find as many cards more than before.
    for (int given = 0; given <= 3; ++given) { // each message but the first brings one card
        const auto message = AwaitMessage(client, GuildMessageTypes::ASK_DONATION);
        EXPECT_EQ(message.statusCounter, given);
        EXPECT_EQ(copies(), owned + given);
        clock.Advance(60);
    }
    client.CloseSocket();
    // Twenty minutes are enough for the remaining cards to come with nobody connected.
    clock.Advance(20 * 60);
    const auto own = requests().back();
    EXPECT_EQ(own->statusCounter, own->payload->donationMax) << "also while the player was away";
    EXPECT_GT(own->donationNicknames.size(), 1u);
    clock.Advance(86400);
    // The client's own request and one by a sample member make two more than before. Repeating the
    // count below without moving the clock must not bring another.
    EXPECT_EQ(requests().size(), before + 2) << "one of them asks, too";
    EXPECT_EQ(copies(), owned + own->payload->donationMax);
    EXPECT_EQ(requests().size(), before + 2);

    // The time of the member's request. Any later request in the chat would be a second one on the
    // same day.
    const int64_t lastAsked = requests().back()->timestamp;
    for (int line = 0; line < 100; ++line) // as many as a chat keeps
        client.Post("/guild/message/send", {{"msg", "Hi"}});
    for (const auto& request : requests())
        EXPECT_LE(request->timestamp, lastAsked) << "they ask once a day, whatever has become of their request";
}

TEST_F(SampleGuilds, WelcomeNewcomersAndTalkNowAndThen)
{
    PlainClient client(server);
    std::string guild;
    // The client isn't a member yet, so the guild's id is read from the record and not through
    // GuildOf.
    server.EditGuild(Server::SAMPLE_GUILD, [&](const auto& record) { guild = *record.guild.id; });
    server.Edit(client.id, [](auto& account) { account.stat.Change().trophies = 1000; });
    const auto join = [&] {
        EXPECT_FALSE(client.Post("/guild/join", {{"guild", guild}}).error);
        AwaitMessage(client, GuildMessageTypes::JOINED_GUILD);
    };
    // Goes minute by minute and stops at the first message, so the clock doesn't run past it into
    // later talk. After 20 silent minutes it waits without moving time further.
    const auto listen = [&] {
        for (int minute = 0; minute < 20 && !client.HasReceived("/chat/message-received"); ++minute)
            clock.Advance(60);
        return AwaitMessage(client, GuildMessageTypes::TEXT);
    };
    join();
    EXPECT_THAT(listen().message, testing::StartsWith("Welcome"));
    client.Post("/guild/leave");
    join();
    // Ten minutes pass in silence after the second arrival; the next text, within another 20
    // minutes, is a welcome again.
    clock.Advance(600);
    EXPECT_FALSE(client.HasReceived("/chat/message-received")) << "not each time that somebody comes and goes";
    EXPECT_THAT(listen().message, testing::StartsWith("Welcome"));

    std::set<std::string> heard;
    for (int conversation = 0; conversation < 7; ++conversation) {
        std::set<std::string> speakers;
        for (int line = 0; line < 3; ++line) {
            const auto message = listen();
            // insert reports false for a line already heard, so all 7 * 3 = 21 lines must differ.
            EXPECT_TRUE(heard.insert(message.message).second) << message.message;
            speakers.insert(message.from);
        }
        // Three lines from two speakers: it is a conversation, with one of them speaking twice.
        EXPECT_EQ(speakers.size(), 2u);
    }
    client.CloseSocket(); // members talk only while a player is online
    server.CatchUp();
    clock.Advance(3600);
    const auto chat = Json::Read<ConnectResponse>(client.Post("/chat/connect").result).lastMessages;
    // If the last message is one heard before, nobody spoke during the hour without players.
    EXPECT_TRUE(heard.contains(chat.back()->message)) << chat.back()->message;
}

TEST_F(SampleGuilds, QuestOffersAndTournamentsAllEndOnMonday)
{
    constexpr int64_t MONDAY = 2'000'419'200; // 23 May 2033
    // One second before midnight UTC, so the current week ends at this very Monday. At MONDAY
    // itself the end would be a week later.
    clock.SetUtcTime(MONDAY - 1);
    PlainClient client(server);
    Enlist(client);
    // The three replies differ in shape, so the number is looked for in their text, whatever field
    // holds it.
    for (const char* path : {"/achievements/guild", "/products", "/tournament/get"})
        EXPECT_THAT(Json::ToText(client.Get(path).result), testing::HasSubstr(std::to_string(MONDAY))) << path;
}

TEST_F(SampleGuilds, LimitsOfTextsCountLettersAndNotBytes)
{
    PlainClient client(server);
    Enlist(client);
    std::string text;
    // The letter takes three bytes in UTF-8: 128 letters are 384 bytes and must pass, while 384
    // letters must not. A limit of 128 counted in bytes would refuse the first text.
    for (int letter = 0; letter < 128; ++letter)
        text += "森";
    EXPECT_FALSE(client.Post("/guild/friendly/request", {{"message", text}, {"selected_deck", 0}}).error);
    EXPECT_TRUE(client.Post("/guild/friendly/request", {{"message", text + text + text}, {"selected_deck", 0}}).error);
}
