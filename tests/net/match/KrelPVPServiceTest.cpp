/*
 * Drives the match service through a scripted peer and checks what it sends, what it tells the
 * battle and what the player sees. EnterMatch puts the service into a match, Push delivers a
 * server message, Asked returns the bodies sent to a route, and Elapse and Settle let timers and
 * queued answers run. The peer executes small scripts: "answers" holds replies, and routes listed
 * in "held" stay unanswered. Many cases name a second match, because messages for another match
 * must leave the current one untouched.
 */
#include "MatchTest.h"
#include "foundation/events/GameEventsManager.h"
#include "net/neighbours/IInventory.h"
#include "net/services/UserService.h"

#include <future>

using namespace Tzor::Client;

namespace {

using KrelPVPServiceTest = MatchTest;

} // namespace

TEST_F(KrelPVPServiceTest, StartsEachMatchOnceForItsOwnReasons)
{
    struct Case
    {
        const char* event;
        const char* payload;
        double seconds;
        bool ready;
        double startTimestamp;
    };
    // The reply to the ready request sets the start to 50. A startGame push for match 'a', or one
    // without an id, replaces it by 77 and starts the match, while one for 'b' changes nothing. A
    // lost opponent starts the match at once; one who has come back is given ten seconds.
    const Case cases[] = {
        {"startGame", "{ match_id: 'a', start_timestamp_ms: 77 }", 0, true, 77},
        {"startGame", "{ match_id: 'b', start_timestamp_ms: 77 }", 0, false, 50},
        {"startGame", "{ start_timestamp_ms: 77 }", 0, true, 77},
        {"oppDisconnected", "{ match_id: 'a' }", 0, true, 50},
        {"oppDisconnected", "{ match_id: 'b' }", 0, false, 50},
        {"oppReconnected", "{ match_id: 'a' }", 11, true, 50}, // after 10 s the match starts anyway
        {"oppReconnected", "{ match_id: 'a' }", 9, false, 50},
    };
    peer.Run("answers['/match/ready'] = { start_timestamp_ms: 50 }");
    for (const Case& each : cases) {
        EnterMatch("a"); // the previous match's timer still runs, and mustn't start this one
        Matches().SendReady({});
        EXPECT_EQ(Asked("/match/ready"), R"([{"match_id":"a"}])");
        EXPECT_FALSE(Matches().Ready());
        Push(each.event, each.payload);
        Elapse(each.seconds);
        EXPECT_EQ(Matches().Ready(), each.ready) << each.event << each.payload << each.seconds;
        EXPECT_EQ(Matches().StartTimestamp(), each.startTimestamp) << each.event << each.payload;
    }
}

TEST_F(KrelPVPServiceTest, TellsOnceThatTheOpponentHasLeft)
{
    const std::vector<std::string> once{"ID_BATTLE_HUD_OPPONENT_LEFT_MATCH"};
    // While the match is loading, the callout is held back until the room is joined. Afterwards it
    // appears at once. Either way it is shown once.
    for (const bool isLoading : {true, false}) {
        EnterMatch("a");
        if (!isLoading)
            Matches().JoinMatchRoom();
        Push("oppDisconnected", "{ match_id: 'b' }");
        Push("oppDisconnected", "{ match_id: 'a' }");
        EXPECT_EQ(display.callouts.empty(), isLoading) << "nobody would see it";
        EXPECT_TRUE(Matches().Ready());
        if (isLoading)
            Matches().JoinMatchRoom();
        // Taking the callouts out leaves the list empty for the next round.
        EXPECT_EQ(std::exchange(display.callouts, {}), once);
        Matches().LeaveMatchRoom();
    }
    // The opponent returns before the room is joined, so the callout that was held back has to be
    // dropped.
    EnterMatch("a");
    Push("oppDisconnected", "{ match_id: 'a' }");
    Push("oppReconnected", "{ match_id: 'a' }");
    Matches().JoinMatchRoom();
    EXPECT_TRUE(display.callouts.empty()) << "they are back";
}

TEST_F(KrelPVPServiceTest, HandsPlaysOfBothSidesToTheBattleAndAnswersEach)
{
    const auto play = [&] {
        // The initial value tells a callback that never ran from one that reported a failure.
        std::string taken = "none";
        Matches().SendAction({{.slot = 1}, "card", 3, 100, 30, 9000, 4000},
                             [&](bool tookPlace) { taken = tookPlace ? "yes" : "no"; });
        Settle();
        return taken;
    };
    EXPECT_EQ(play(), "no"); // there is no match

    EnterMatch("a");
    // The command is stored globally because the scripts and pushes further down build on it.
    peer.Run("globalThis.command = { type_name: 'Tzor.Simulation.UseCardAISystemCommand', slot: 1, card_id: 'card' };"
             "answers['/match/act'] = { match_id: 'a', action_id: '4', start_time: 60, command }");
    EXPECT_EQ(play(), "yes");
    const std::string sent = Asked("/match/act");
    EXPECT_NE(sent.find(R"("command":{"type_name":"Tzor.Simulation.UseCardAISystemCommand","slot":1)"),
              std::string::npos)
        << sent;
    EXPECT_EQ(Matches().StartTimestamp(), 60);

    // The answer names another match, so the play counts as failed and the start time stays at 60.
    // The error reply after it has the same result.
    peer.Run("answers['/match/act'] = { match_id: 'b', action_id: '5', start_time: 70, command }");
    EXPECT_EQ(play(), "no");
    peer.Run("answers['/match/act'] = { error: { message: 'too expensive' } }");
    EXPECT_EQ(play(), "no");
    EXPECT_EQ(Matches().StartTimestamp(), 60);

    // Only '6' reaches the battle. '7' belongs to another match and '8' has no command. Together
    // with the player's own play the battle has received "4 6 ".
    Push("pvpAction", "{ match_id: 'a', action_id: '6', command: { ...command, slot: 0 } }");
    Push("pvpAction", "{ match_id: 'b', action_id: '7', command }");
    Push("pvpAction", "{ match_id: 'a', action_id: '8' }");
    EXPECT_EQ(battle.plays, "4 6 ");
}

// If the answer to a play doesn't come within five seconds, the service asks for the list of
// commands and looks for its play there. The callback stays silent until that is settled, so a
// play that did take place isn't reported as failed.
TEST_F(KrelPVPServiceTest, AsksWhatBecameOfAPlayWhoseAnswerIsLost)
{
    EnterMatch("a");
    peer.Run(
        "held['/match/act'] = [];"
        "globalThis.list = (...spawnTicks) => answers['/match/get-match-commands'] = { use_card_commands:"
        "  spawnTicks.map((spawn_tick, i) => ({ slot: 1, card_id: 'card', spawn_tick, action_id: `${i + 1}` })) }");
    // The play is sent with 100 and 30 and is recognised by its spawn tick, 130. The entry at 70
    // has the same card and slot but is an earlier play, so "list(70)" yields "no". In "list(70,
    // 130)" the match is the second entry, whose id is "2", and that is what the battle receives.
    for (const auto& [list, outcome] : {std::pair{"list()", "no"}, {"list(70)", "no"}, {"list(70, 130)", "yes"}}) {
        peer.Run(list);
        std::string taken;
        Matches().SendAction({{.slot = 1}, "card", 3, 100, 30},
                             [&](bool tookPlace) { taken += tookPlace ? "yes" : "no"; });
        Settle();
        EXPECT_EQ(taken, "");
        Elapse(5);
        EXPECT_TRUE(Await([&] { return !taken.empty(); }));
        EXPECT_EQ(taken, outcome) << list;
    }
    EXPECT_EQ(battle.plays, "2 ");
}

TEST_F(KrelPVPServiceTest, CountsHeartbeatsUntilOneIsAnswered)
{
    // The peer keeps the callbacks of these requests in the order of arrival, so that the test can
    // answer one of them later.
    peer.Run("held['/match/heartbeat'] = []");
    EnterMatch("a");
    Matches().MatchHeartBeat();
    Matches().MatchHeartBeat();
    Elapse(1.1); // they are given up
    Settle();
    // Two lost heartbeats are counted, but they don't make the connection slow. That is judged by
    // the response time.
    EXPECT_EQ(Matches().MissedHeartBeats(), 2);
    EXPECT_FALSE(Matches().HasSlowConnection());
    Matches().MatchHeartBeat();
    Settle();
    // Index 2 is the third heartbeat, the one that hasn't been given up. Its answer sets the count
    // back to zero, and its 401 ms are enough to call the connection slow.
    peer.Run("held['/match/heartbeat'][2](null, { p_ms: 401 })");
    Settle();
    EXPECT_EQ(Matches().MissedHeartBeats(), 0);
    EXPECT_EQ(Matches().HeartBeatResponseTime(), 401);
    EXPECT_TRUE(Matches().HasSlowConnection());
}

TEST_F(KrelPVPServiceTest, ReportsTheMatchAndTakesWhatItBrought)
{
    struct TestInventory : IInventory
    {
        void GetInventory(Done callback) override
        {
            // Fetches and new chests are written to the same text, so that their order is checked
            // as well.
            chests += "fetched ";
            callback({});
        }
        void NewChestReceived(const std::string& id) override { chests += id + " "; }
        std::string chests;
    };
    Registered<IInventory, TestInventory> inventory;

    client.Session().stat->league = 1;
    Search().SendMatchRequest({}, Note("search"), {}, "cup");
    Push("matchFound", "{ match_id: 'a', playerData: {} }");
    // The cards are counted in the order of their first use: card_b twice, then card_a once. The
    // favourite is the one with the highest count.
    for (const char* card : {"card_b", "card_a", "card_b"})
        Matches().UpdateUsedCards(card);

    peer.Run("answers['/match/complete/tournament'] = { match_id: 'a', received: true, daily_rewards: 4,"
             "  drops: [{ k: 'pvp_chest_1', v: '1' }, { k: 'gold', v: '50' }] }");
    std::string completed;
    Matches().SendMatchComplete(
        {.result = 1, .stars = 3, .opponentStars = 0, .gameData = "{}", .endType = {}, .state = {}},
        [&](const Error&, const Model::PVPMatchCompleteResponse& result) {
            completed = result.matchId + (result.isTournament ? " tournament" : "");
        });
    Settle();
    EXPECT_EQ(completed, "a tournament");
    // Of the two drops only the chest is handed to the inventory; the gold isn't.
    EXPECT_EQ(inventory.chests, "fetched pvp_chest_1 ") << "the answer didn't bring the inventory";
    EXPECT_EQ(client.Get<UserService>().DailyRewards(), 4);
    EXPECT_EQ(Matches().GetCompletedMatchesList().size(), 1u);

    const auto report = peer.Evaluate("asked.find((each) => each[0] === '/match/complete/tournament')[1]").get_object();
    EXPECT_EQ(Json::ToText(report.at("cards")), R"({"card_b":2,"card_a":1})");
    EXPECT_EQ(Json::ToText(report.at("fav_card")), R"({"id":"card_b","level":0,"acc":2})");
    // The hash is taken over the match id, the digits 13 and the card counts as text, without
    // separators. The counts must be written exactly as in the report: with card_a first, the hash
    // would differ.
    EXPECT_EQ(
        report.at("req_hash"),
        peer.Evaluate(R"(require('crypto').createHash('sha256').update('a13{"card_b":2,"card_a":1}').digest('hex'))"));

    // Once the match is over, its pushes are ignored.
    Push("oppDisconnected", "{ match_id: 'a' }");
    EXPECT_TRUE(display.alerts.empty() && display.callouts.empty());
}

// The end of a match has to reach the disk while the program is still running. The preferences are
// alive during the wait, so a write that came only with their destruction would be too late.
TEST_F(KrelPVPServiceTest, RemembersTheEndOfAMatchAlsoIfTheProgramIsKilled)
{
    struct Disk : Engine::PreferencesStorage
    {
        std::optional<std::string> Read() override { return std::nullopt; }
        bool Write(std::string_view bytes) override
        {
            content.set_value(std::string(bytes));
            return true;
        }
        // The write may come from another thread, so the test waits on a future. A promise takes
        // one value, and a second write would throw.
        std::promise<std::string> content;
    };
    auto disk = std::make_unique<Disk>();
    // The future is fetched now because the disk is moved into the preferences below.
    auto content = disk->content.get_future();
    EnterMatch("a");
    const Engine::Preferences preferences(std::move(disk));
    Matches().RememberEnd();
    ASSERT_EQ(content.wait_for(std::chrono::seconds(10)), std::future_status::ready);
    EXPECT_NE(content.get().find(R"(:"a")"), std::string::npos);
}

TEST_F(KrelPVPServiceTest, ComesBackAfterALostSocketAndAfterARestart)
{
    EnterMatch("a");
    // The old socket is remembered so that the wait can tell the new connection from the lost one.
    peer.Run("globalThis.old = socket; frames.terminate()");
    ASSERT_TRUE(Await([&] {
        // The manual clock moves on with each poll, or the delay before reconnecting would never
        // end.
        clock.Advance(0.01);
        return peer.Evaluate("socket !== old && asked.some((each) => each[0] === '/match/rejoin-match')").as_bool();
    }));
    EXPECT_EQ(Asked("/match/rejoin-match"), R"([{"match_id":"a","spectate":false}])");
    // The push arrives over the new socket and reaches the battle, so the listeners survived the
    // change.
    Push("pvpAction", "{ match_id: 'a', action_id: '1', command: { card_id: 'card' } }");
    EXPECT_EQ(battle.plays, "1 ");

    // Without a scripted answer there is no match to return to. With one, the service takes over
    // match 'b' and its start time, and rejoins it just as after a lost socket.
    Search().SendMatchReconnect(Note("restart"));
    Settle();
    EXPECT_EQ(TakeOutcomes(), "restart nothing\n");
    peer.Run("answers['/match/reconnect'] = { match_id: 'b', start_ts: 99, playerData: { slot: 1 } }");
    Search().SendMatchReconnect(Note("restart"));
    Settle();
    EXPECT_EQ(TakeOutcomes(), "restart found b\n");
    EXPECT_EQ(Matches().StartTimestamp(), 99);
    EXPECT_EQ(Asked("/match/rejoin-match"), R"([{"match_id":"b","spectate":false}])");
}

// The room that was joined and the current match are separate. Leaving after 'b' was found leaves
// the room of 'a' and keeps 'b'. When the current match's own room is left, no match remains.
TEST_F(KrelPVPServiceTest, KeepsARevengeThatWasFoundBeforeItsBattleWasLeft)
{
    EnterMatch("a");
    Matches().JoinMatchRoom();
    EnterMatch("b");
    Matches().LeaveMatchRoom();
    EXPECT_EQ(Asked("/match/leave-room"), R"([{"match_id":"a"}])");
    ASSERT_TRUE(Matches().CurrentMatch());

    Matches().JoinMatchRoom();
    Matches().LeaveMatchRoom();
    EXPECT_EQ(Asked("/match/leave-room"), R"([{"match_id":"b"}])");
    EXPECT_FALSE(Matches().CurrentMatch());
}

TEST_F(KrelPVPServiceTest, PassesOnWhatTheRoomSays)
{
    struct : Engine::Tracked
    {
        void OnEmote(const std::any& payload)
        {
            const auto emote = std::any_cast<Model::EmoteInfo>(payload);
            heard += emote.emoteId + (emote.isPlayer ? " own " : " other ");
        }
        void OnCheer(const std::any& payload) { heard += fmt::format("cheer {} ", std::any_cast<int>(payload)); }
        std::string heard;
    } listener;
    auto& events = Tzor::Trevane::GameEventsManager::Instance();
    // The events carry their payload as std::any, so the handlers must cast to the exact type that
    // was sent; another type would throw.
    events.RegisterListener(KrelPVPService::EMOTE_MESSAGE, {&listener, &decltype(listener)::OnEmote});
    events.RegisterListener("ON_SPECTATOR_CHEER", {&listener, &decltype(listener)::OnCheer});

    EnterMatch("a");
    Matches().SendEmote("angry");
    EXPECT_EQ(Asked("/match/emote"), R"([{"type":0,"match_id":"a","slot":1,"emote_id":"angry","spectators":0}])");
    // The player has slot 1, so the first emote is their own and the second the opponent's. The
    // third message lacks an emote id and is dropped. The fourth sets the number of spectators to
    // 9, and the last is heard as "cheer 1".
    for (const char* message : {"type: 1, slot: 1, emote_id: 'angry'", "type: 1, slot: 0, emote_id: 'cry'",
                                "type: 1, slot: 0", "type: 2, spectators: 9", "type: 3, slot: 0"}) {
        Push("/match/message", fmt::format("{{ match_id: 'a', {} }}", message));
        // The same message for another match must have no effect, or each entry would be heard
        // twice.
        Push("/match/message", fmt::format("{{ match_id: 'an earlier one', {} }}", message));
    }
    EXPECT_EQ(listener.heard, "angry own cry other cheer 1 ");
    EXPECT_EQ(Matches().Spectators(), 9);
    Push("/match/message", "{ type: 2, spectators: 10 }"); // not every server names the match
    EXPECT_EQ(Matches().Spectators(), 10);

    // The opponent may still send emotes from the result screen while this player watches a replay.
    Matches().JoinMatchRoom();
    Matches().LeaveMatchRoom();
    // Once the room is left, emotes are ignored whether they name the match or not.
    for (const char* match : {"match_id: 'a', ", ""})
        Push("/match/message", fmt::format("{{ {}type: 1, slot: 0, emote_id: 'late' }}", match));
    EXPECT_EQ(listener.heard, "angry own cry other cheer 1 ");
}
