// The chat's channels, for which this server replaces the hosted chat service.

#include "engine/time/Clock.h"
#include "peers/PlainClient.h"
#include "server/rules/WordFilter.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <set>

using namespace Tzor;
using testing::ElementsAre;
using testing::Pair;

namespace {

constexpr char PUBLISHED[] = "/channel/published";

// The status code of the refusal; 0 if there is none.
int StatusOf(const PlainClient::Reply& reply)
{
    return reply.error ? reply.error->statusCode : 0;
}

int Subscribe(PlainClient& client, const std::string& channelId)
{
    return StatusOf(client.Emit("/channel/subscribe", {{"channelId", channelId}}));
}

int Say(PlainClient& client, const Quib::Post& post)
{
    return StatusOf(client.Emit("/channel/publish", Json::Write(post)));
}

// The messages come oldest first. With a count of 1 the single element is the newest message, and
// the front of a longer page is where the next older page ends.
std::vector<Quib::Message> Latest(PlainClient& client, boost::json::object query)
{
    return Json::Read<std::vector<Quib::Message>>(client.Post("/channel/latest", query).result);
}

Quib::Message Hear(PlainClient& client)
{
    return Json::Read<Quib::Message>(client.Await(PUBLISHED).payload);
}

// Whether another message was pushed to the client. All earlier pushes have arrived when the heartbeat is answered.
bool HasHeardMore(PlainClient& client)
{
    client.Emit("/user/heartbeat");
    return client.HasReceived(PUBLISHED);
}

struct Channels : testing::Test
{
    Channels()
    {
        EXPECT_EQ(server.Start(), "");
        server.EditGuild(Server::SAMPLE_GUILD, [&](const auto& record) { guildId = *record.guild.id; });
    }

    Engine::ManualClock clock;
    // An inhabited world has talk in the glade from the start. Several tests call at(0) on its
    // history before anybody has spoken, which would throw if it were empty.
    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
    std::string guildId;
};

} // namespace

TEST_F(Channels, SubscribersHearEachOtherUnderTheirTrueNames)
{
    PlainClient fern(server), moss(server), absent(server);
    fern.Post("/user/set-nickname", {{"nickname", "Fern"}});
    Subscribe(fern, "glade");
    Subscribe(moss, "glade");
    // Carries a false sender along: fern claims moss's id and nickname, but the message must
    // arrive with fern's own.
    fern.Emit("/channel/publish", {{"channelId", "glade"}, {"body", "Hi 🦉"}, {"from", moss.id}, {"nick", "Moss"}});
    for (PlainClient* listener : {&fern, &moss}) {
        const Quib::Message heard = Hear(*listener);
        EXPECT_EQ(std::tie(heard.from, heard.nick, heard.to, heard.body),
                  std::tie(fern.id, "Fern", "glade", "Hi 🦉"));
        EXPECT_EQ(heard.created, static_cast<int64_t>(clock.UtcTime() * 1000));
    }
    EXPECT_FALSE(HasHeardMore(absent));

    moss.Emit("/channel/unsubscribe", {{"channelId", "glade"}});
    // With persist off, the message is still kept in the glade. In fern's own support channel the
    // same wish is granted: the message is accepted but leaves no trace in the history.
    Say(fern, {.channelId = "glade", .body = "Gone?", .persist = false});
    EXPECT_EQ(Hear(fern).body, "Gone?");
    EXPECT_FALSE(HasHeardMore(moss));
    EXPECT_EQ(Latest(absent, {{"channelId", "glade"}, {"count", 1}}).at(0).body, "Gone?") << "it may be reported";
    EXPECT_EQ(Say(fern, {.channelId = "support_" + fern.id, .body = "Gone", .persist = false}), 0);
    EXPECT_TRUE(Latest(fern, {{"channelId", "support_" + fern.id}, {"count", 1}}).empty());
}

TEST_F(Channels, InhabitantsTalkInTheGladeWhileSomebodyListens)
{
    PlainClient client(server);
    // Ids grow with time, so this one parts what was there before from what is said during the
    // test.
    const int64_t before = Latest(client, {{"channelId", "glade"}, {"count", 1}}).at(0).id;
    const auto saidInAnHour = [&] {
        // The hour passes in sixty steps, with the server catching up after each minute. The count
        // of 100 asked for below lies well above the 45 lines allowed, so no talk is cut off
        // unnoticed.
        for (int minute = 0; minute < 60; ++minute) {
            clock.Advance(60);
            server.CatchUp();
        }
        auto talk = Latest(client, {{"channelId", "glade"}, {"count", 100}});
        std::erase_if(talk, [&](const Quib::Message& message) { return message.id <= before; });
        return talk;
    };
    EXPECT_TRUE(saidInAnHour().empty()) << "nobody listens";

    Subscribe(client, "glade");
    const auto talk = saidInAnHour();
    std::set<std::string> lines;
    for (const Quib::Message& message : talk)
        EXPECT_TRUE(lines.insert(message.body).second) << "said twice: " << message.body;
    EXPECT_GE(talk.size(), 15u);
    EXPECT_LE(talk.size(), 45u);
    // Pushes are taken in the order they came, so the first one heard must be the first line of
    // the hour.
    EXPECT_EQ(Hear(client).body, talk.at(0).body);
}

TEST_F(Channels, LetOnlyThoseInWhoBelongThere)
{
    PlainClient member(server), leaver(server), stranger(server);
    for (PlainClient* client : {&member, &leaver}) {
        server.AddToGuild(client->id, Server::SAMPLE_GUILD);
        EXPECT_EQ(Subscribe(*client, guildId), 0);
        EXPECT_EQ(Subscribe(*client, "support_" + client->id), 0);
    }
    // Somebody else's guild and support channel, names without an id, an unknown name and an empty
    // one are all refused alike. One payload serves all four paths; the report lacks a message id
    // and still gets 403, so the refusal of access comes first.
    for (const std::string& channel :
         std::vector<std::string>{guildId, "support_" + member.id, "support", "guild", "other", ""})
        for (const char* path : {"/channel/subscribe", "/channel/latest", "/channel/publish", "/channel/report"})
            EXPECT_EQ(StatusOf(stranger.Emit(path, {{"channelId", channel}, {"count", 5}, {"body", "Hi"}})), 403)
                << path << " " << channel;
    EXPECT_EQ(StatusOf(PlainClient(server.Address()).Post("/channel/latest", {{"channelId", "glade"}})), 401);
    EXPECT_EQ(Subscribe(stranger, "notices"), 0);
    EXPECT_EQ(Say(stranger, {"notices", "Hear me"}), 403);

    // Nothing unsubscribes the leaver, so leaving the guild must itself end the subscription. The
    // member hears the message first, which proves that it was sent before the leaver's silence
    // counts.
    leaver.Post("/guild/leave");
    Say(member, {guildId, "Now that they are gone"});
    EXPECT_EQ(Hear(member).body, "Now that they are gone");
    EXPECT_FALSE(HasHeardMore(leaver));
}

TEST_F(Channels, HistoryComesInPagesWithoutGaps)
{
    PlainClient client(server);
    const auto all = Latest(client, {{"channelId", "glade"}, {"count", 1'000'000}});
    ASSERT_GT(all.size(), 30u);
    EXPECT_GT(all.back().created - all.front().created, 2 * 86'400'000);
    EXPECT_TRUE(std::ranges::is_sorted(all, {}, &Quib::Message::created));

    auto paged = Latest(client, {{"channelId", "glade"}, {"count", 7}});
    ASSERT_EQ(paged.size(), 7u);
    // Each page ends just before the oldest message so far. The first 7 and 20 further pages reach
    // back 147 messages; once the history is used up, pages are empty and insert nothing. A longer
    // history would make the comparison fail.
    for (int page = 0; page < 20; ++page) {
        const auto older = Latest(client, {{"channelId", "glade"}, {"count", 7}, {"before", paged.front().id}});
        paged.insert(paged.begin(), older.begin(), older.end());
    }
    EXPECT_EQ(Json::WriteText(paged), Json::WriteText(all));
    EXPECT_TRUE(Latest(client, {{"channelId", "glade"}, {"count", -1}}).empty());
}

TEST_F(Channels, DropWhatASenderMayNotClaim)
{
    PlainClient client(server);
    server.AddToGuild(client.id, Server::SAMPLE_GUILD);
    // The client hears its own message, so the data returned is what the server let through. One
    // push is taken per call, which keeps the calls from reading each other's messages.
    const auto dataIn = [&](const std::string& channel) {
        Subscribe(client, channel);
        Say(client,
            {channel, "Obey", {{"clientId", "7"}, {"type", "professor"}, {"guildUserStatus", "LEADER"}, {"x", "y"}}});
        return Hear(client).data;
    };
    // Of the four entries sent, clientId passes in all three channels, type just in the support
    // channel, and x in none. The guild status isn't taken from the sender: LEADER becomes MEMBER,
    // the true rank, and is dropped outside the guild.
    EXPECT_THAT(dataIn("glade"), ElementsAre(Pair("clientId", "7")));
    EXPECT_THAT(dataIn(guildId), ElementsAre(Pair("clientId", "7"), Pair("guildUserStatus", "MEMBER")));
    EXPECT_THAT(dataIn("support_" + client.id), ElementsAre(Pair("clientId", "7"), Pair("type", "professor")));

    const auto sticker = [](const char* id) {
        return Quib::Post{"glade", "", {{"type", Quib::DataType::STICKER}, {"sticker_id", id}}};
    };
    EXPECT_EQ(Say(client, {"glade", ""}), 400);
    EXPECT_EQ(Say(client, {"glade", std::string(10'000, 'W')}), 400);
    EXPECT_EQ(Say(client, sticker("sticker_acorn")), 0);
    EXPECT_EQ(Say(client, sticker("sticker_frog")), 400);
    // The acorn needs no unlocking, the frog does: the same post is refused before this edit and
    // accepted after it.
    server.Edit(client.id, [](auto& account) { account.stat.Change().unlockedStickers = {"sticker_frog"}; });
    EXPECT_EQ(Say(client, sticker("sticker_frog")), 0);
}

TEST_F(Channels, FilterWhereTheRoomAsksForIt)
{
    PlainClient client(server);
    // The sender's wish for no filter counts in the support channel; the glade filters anyway.
    for (const auto& [channel, kept] :
         {std::pair<std::string, std::string>("glade", "You *****"), {"support_" + client.id, "You idiot"}}) {
        Say(client, {.channelId = channel, .body = "You idiot", .filter = false});
        EXPECT_EQ(Latest(client, {{"channelId", channel}, {"count", 1}}).at(0).body, kept);
    }
    // Whole words are replaced with one asterisk per letter, not per byte: the Cyrillic word has 5
    // letters in 10 bytes and gets 5. Case is ignored and MrIdiot goes entirely, all 7 letters,
    // while words that merely contain a coarse one stay.
    EXPECT_EQ(Server::FilterWords("🦉IDIOTS, «Идиот»! Scheiße… MrIdiot iDiOt; a mishit, MISHIT, süß"),
              "🦉******, «*****»! *******… ******* *****; a mishit, MISHIT, süß");
}

TEST_F(Channels, KeepAReportWithTheMessageAsItWasSaid)
{
    PlainClient client(server);
    const Quib::Message said = Latest(client, {{"channelId", "glade"}, {"count", 1}}).at(0);
    const auto report = [&](const char* channel, int64_t id) {
        return StatusOf(client.Post("/channel/report", Json::Write(Quib::Report{.channelId = channel,
                                                                                .body = "invented",
                                                                                .messageId = std::to_string(id),
                                                                                .userId = "somebody",
                                                                                .offense = "Spam"})));
    };
    EXPECT_EQ(report("glade", said.id), 0);
    // Repeating a report succeeds but adds nothing; one record is expected at the end.
    EXPECT_EQ(report("glade", said.id), 0);
    EXPECT_EQ(report("seekers", said.id), 400);
    EXPECT_EQ(report("notices", said.id), 403);

    std::vector<Server::MessageReport> reports;
    server.EditChannels([&](const auto& records) {
        for (const auto& [id, report] : records.reports.All())
            reports.push_back(report);
    });
    EXPECT_EQ(Json::WriteText(reports), Json::WriteText(std::vector{Server::MessageReport{client.id, said, "Spam"}}));
}

TEST(ChannelRecords, OutliveTheServerAndStayBounded)
{
    const Trevane::TemporaryFolder folder;
    Server::GameServer server({.storeFile = folder.path / "world.db", .contentFolder = SourcePath("content")});
    ASSERT_EQ(server.Start(), "");
    server.EditChannels([](Server::ChannelRecords& records) {
        // 30 senders with 20 messages each, ids 1 to 600. That stays below the 100 that one sender
        // may keep, so just the total of 500 takes effect.
        for (int i = 0; i < 600; ++i)
            records.Add({.from = std::to_string(i % 30), .to = "glade", .body = "old"});
    });
    // Starting again must bring the records back from the store file; the next id, 601, shows that
    // the numbering goes on.
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    Say(client, {"glade", "new"});
    server.EditChannels([](Server::ChannelRecords& records) {
        EXPECT_EQ(records.history["glade"].size(), 500u);
        EXPECT_EQ(records.history["glade"].back().id, 601);
        // A thousand more from one sender: ids run up to 1601, but just 100 of these messages are
        // kept, and the other 400 places remain with those who spoke before.
        for (int i = 0; i < 1000; ++i)
            records.Add({.from = "chatterbox", .to = "glade", .body = "more"});
        EXPECT_EQ(records.history["glade"].size(), 500u);
        EXPECT_EQ(records.history["glade"].back().id, 1601);
        EXPECT_EQ(std::ranges::count(records.history["glade"], "chatterbox", &Quib::Message::from), 100)
            << "one player pushes out everybody else";

        // One report by the witness and 1998 by the chatterbox, each on another message so that
        // none counts as a repetition. The limit keeps 1000 of these 1999, and the witness's
        // survives although it is the oldest.
        records.Add({.reporter = "witness", .message = {.id = 1}});
        for (int id = 2; id < 2000; ++id)
            records.Add({.reporter = "chatterbox", .message = {.id = id}});
        EXPECT_EQ(records.reports.All().size(), 1000u);
        EXPECT_EQ(records.reports.All().begin()->second.reporter, "witness");
    });
}
