/*
 * Plays through the life of timed competitions on a game server whose clock the tests set by hand.
 * Players are plain clients that ask for the list of events, leaderboards and gifts, while points
 * are written straight into their accounts, so that no battle has to be fought. Most tests read a
 * run from the list first and then move the clock to that run's own end, which keeps them free of
 * fixed dates. The last test covers duels, which have requests and a leaderboard of their own.
 */
#include "server/rules/LiveEvents.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/TableLookup.h"
#include "engine/time/Clock.h"
#include "model/events/Leaderboard.h"
#include "model/events/LiveEvent.h"
#include "peers/PlainClient.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor;
using namespace Client::Model;
using Server::EventDeed;
using Server::MatchResult;
using testing::ElementsAre;

namespace {

struct LiveEventRules : testing::Test
{
    // Start() returns an empty text on success, so a failure shows its message in the test's
    // output.
    LiveEventRules() { EXPECT_EQ(server.Start(), ""); }

    // Each call asks the server anew, so the list fits the clock at that moment. Tests that need
    // an older run must keep a copy of it.
    static std::vector<LiveOpsEvent> EventsOf(PlainClient& client)
    {
        return Json::Read<LiveEventsResponse>(client.Get("/live-events/get-events").result).liveOpsEvents;
    }

    static std::vector<std::string> PrizesOf(PlainClient& client)
    {
        std::vector<std::string> prizes;
        const auto mail = Json::Read<GetGiftsResponse>(client.Get("/gifts").result);
        // The mailbox may hold other gifts, too. Only ids that start with "event_" are kept, so
        // the exact comparisons in the tests see nothing else.
        for (const Gift& gift : mail.gifts.value())
            if (gift.id.starts_with("event_"))
                prizes.push_back(gift.productId + " for " + gift.payload->msgArgs.at(0));
        return prizes;
    }

    // Counts the deed within an edit of the account, at the clock's present time. The points
    // therefore go to whatever is running then.
    void Score(const PlainClient& client, EventDeed deed, int amount)
    {
        server.Edit(client.id, [&](Server::Account& account) { CountForLiveEvents(account, deed, amount); });
    }

    // Declared before the server, so the clock is there first and is destroyed last.
    Engine::ManualClock clock; // at its start, Towerfall and Harvest are running
    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
};

} // namespace

TEST_F(LiveEventRules, TwoAreRunningOneIsComingAndOneIsOverAtAnyTime)
{
    PlainClient client(server);
    // Begins at the exact moment a run ends. The 28 steps of 12 hours then cover 14 days.
    clock.SetUtcTime(EventsOf(client).at(0).endTime);
    for (int step = 0; step < 28; ++step, clock.SetUtcTime(clock.UtcTime() + 12 * 3600)) {
        std::string states;
        // A run includes its start but not its end: at endTime it is already over. The order
        // counts as well, since "RRCO" wants both running events first, then the coming one, then
        // the one that is over.
        for (const LiveOpsEvent& event : EventsOf(client))
            states += clock.UtcTime() < event.startTime ? 'C' : clock.UtcTime() < event.endTime ? 'R' : 'O';
        EXPECT_EQ(states, "RRCO") << step;
    }
}

TEST_F(LiveEventRules, PointsAreGatheredByThoseWhomTheGameDataNames)
{
    using namespace Client::Gamedata;
    const auto gamedata = LoadGamedata(LoadContent(SourcePath("content")).gamedata);
    PlainClient client(server);
    const auto events = EventsOf(client);
    // Without this, an empty list would let the loop pass with nothing checked.
    EXPECT_FALSE(events.empty());
    for (const LiveOpsEvent& event : events) {
        const auto run = Server::FindEventRun(event.instanceId);
        ASSERT_TRUE(run) << event.instanceId;
        EXPECT_EQ(run->isForGuilds, FindByPK(gamedata->liveOpsEvents, run->event)->userType == LiveOpsEventData::GUILD);
    }
}

TEST_F(LiveEventRules, ARunIsPaidOnceAndBecomesThePreviousOne)
{
    PlainClient client(server), idler(server);
    const LiveOpsEvent run = EventsOf(client).at(0);
    Score(client, EventDeed::TOWER, 900);
    // Ranks begin at 1, and 0 stands for a player without points.
    EXPECT_EQ(EventsOf(client).at(0).userRank, 1);
    EXPECT_EQ(EventsOf(idler).at(0).userRank, 0);
    EXPECT_THAT(PrizesOf(client), ElementsAre());

    clock.SetUtcTime(run.endTime);
    // These points come at the very moment of the end. If they still went to the old run, its
    // score further down would be 905 and not 900.
    Score(client, EventDeed::TOWER, 5);
    EXPECT_THAT(PrizesOf(idler), ElementsAre());
    // The second look finds the same single chest, so reading the gifts again doesn't pay again.
    for (int look = 0; look < 2; ++look)
        EXPECT_THAT(PrizesOf(client), ElementsAre("star_chest_5 for 1"));

    clock.SetUtcTime(run.endTime + 8 * 86400);
    const auto board = [&](const std::string& id, bool previous) {
        return client.Post("/live-events/user-leaderboard", {{"event_id", id}, {"previous", previous}});
    };
    const std::string next = EventsOf(client).at(1).instanceId;
    const auto now = Json::Read<UserSeasonLeaderboard>(board(next, false).result);
    EXPECT_EQ(now.current.user.position, 0);
    EXPECT_EQ(now.previous.topLeaderboardList.size(), 3u);
    EXPECT_EQ(Json::Read<UserSeasonLeaderboard>(board(next, true).result).current.user.trophies, 900);

    // Next to malformed and unknown ids, the last one is real: it comes from the list itself, and
    // yet this leaderboard refuses it.
    for (const std::string& id : {std::string(), next + "0", std::string("event_towerfall@-1"),
                                  std::string("nothing@0"), EventsOf(client).at(0).instanceId})
        EXPECT_TRUE(board(id, false).error) << id;
}

TEST_F(LiveEventRules, AGuildKeepsItsPointsAndPaysThoseWhoScoredAndStayed)
{
    PlainClient giver(server), leaver(server), idler(server);
    for (const PlainClient* member : {&giver, &leaver, &idler})
        ASSERT_TRUE(server.AddToGuild(member->id, Server::SAMPLE_GUILD));
    // One donation is enough for a prize, while the far greater 90,000 earn nothing for a member
    // who has left. The idler stays but hasn't scored.
    Score(giver, EventDeed::DONATION, 1);
    Score(leaver, EventDeed::DONATION, 90'000);
    ASSERT_FALSE(leaver.Post("/guild/leave").error);

    const LiveOpsEvent run = EventsOf(giver).at(1);
    const auto board = giver.Post("/live-events/guild-leaderboard", {{"event_id", run.instanceId}});
    EXPECT_EQ(Json::Read<GuildsLeaderboardResponse>(board.result).topGuildsLeaderboardList.at(0).guildName,
              Server::SAMPLE_GUILD);
    clock.SetUtcTime(run.endTime);
    EXPECT_THAT(PrizesOf(giver), ElementsAre("star_chest_3 for 1"));
    EXPECT_THAT(PrizesOf(leaver), ElementsAre());
    EXPECT_THAT(PrizesOf(idler), ElementsAre());
}

TEST_F(LiveEventRules, ADuelCountsOnlyIfItWasRequestedAndWon)
{
    using namespace Client::ServiceRecords;
    PlainClient client(server);
    const auto position = [&] {
        return Json::Read<LeaderboardWrapper>(client.Get("/events/leaderboard/current").result).position;
    };
    const auto complete = [&](int result) {
        return client.Post("/events/match/complete", {{"battle_result", result}});
    };
    EXPECT_EQ(Json::Read<EventWrapper>(client.Get("/events/list").result).events.size(), 3u);

    // Nothing has been requested yet, so even a victory is refused.
    EXPECT_TRUE(complete(MatchResult::WON).error);
    EXPECT_NE(Json::Read<MatchStartResponse>(client.Post("/events/match/request").result).opponent.name, "");
    // A defeat after a request is accepted without an error, but leaves the position at 0. The
    // victory below gets a request of its own.
    EXPECT_FALSE(complete(MatchResult::LOST).error);
    EXPECT_EQ(position(), 0);
    client.Post("/events/match/request");
    EXPECT_FALSE(complete(MatchResult::WON).error);
    EXPECT_GT(position(), 0);
}
