// Matches against the bot, which runs on the player's device and on the server alike.

#include "MatchesTest.h"
#include "support/TemporaryFolder.h"

#include <future>

namespace {

struct BotMatches : MatchesTest
{
    using PlayCommands = decltype(GetMatchCommandsResponse::useCardCommands);

    KrelMatchFoundResponse Begin(PlainClient& client, const char* path = "/match/request/fte")
    {
        EXPECT_FALSE(client.Emit(path, DeckOf(client)).error);
        const auto match = AwaitMatch(client);
        EXPECT_FALSE(client.Emit("/match/ready", {{"match_id", match.matchId}}).error);
        return match;
    }

    static KrelMatchFoundResponse Rejoin(PlainClient& client, const std::string& ended = {})
    {
        const auto reply = client.Get("/match/reconnect?match_id=&ended=" + ended).result;
        return reply.is_null() ? KrelMatchFoundResponse() : Json::Read<KrelMatchFoundResponse>(reply);
    }

    static PlayCommands Plays(PlainClient& client, const std::string& match)
    {
        const auto known = client.Post("/match/get-match-commands", {{"match_id", match}}).result;
        return Json::Read<GetMatchCommandsResponse>(known).useCardCommands;
    }

    static int64_t Trophies(PlainClient& client) { return client.Get("/stats").result.at("trophies").as_int64(); }
    static size_t HistoryOf(PlainClient& client)
    {
        return Json::Read<GetUserReplaysResponse>(client.Get("/match/history").result).matches.size();
    }
};

} // namespace

TEST_F(BotMatches, GoOnAfterARestartOfBothSides)
{
    const Trevane::TemporaryFolder folder;
    GameServer restarting(ServerSettings(folder.path / "players.db"));
    ASSERT_EQ(restarting.Start(), "");
    PlainClient client(restarting);
    const auto match = Begin(client);
    clock.Advance(20);
    Json::Value play = Play(match.matchId, HandOf(client)[0], 100);
    play.at("command").as_object()["action_id"] = "1";
    for (int attempt : {1, 2})
        EXPECT_EQ(client.Emit("/match/act", play).result.at("command").at("tick"), 130) << attempt;

    ASSERT_EQ(restarting.Start(), "");
    client.LogIn();
    client.OpenSocket();
    const auto found = Rejoin(client);
    EXPECT_EQ(found.matchId, match.matchId);
    EXPECT_TRUE(found.isAsync);
    EXPECT_NEAR(found.startTimestamp, (clock.UtcTime() - 20) * 1000, 1000);
    ASSERT_EQ(Plays(client, match.matchId).size(), 1u) << "it came twice";
    EXPECT_EQ(Plays(client, match.matchId)[0]->tick, 130);

    // The server's clock is set back while it doesn't run.
    clock.SetUtcTime(clock.UtcTime() - 3600);
    ASSERT_EQ(restarting.Start(), "");
    client.LogIn();
    client.OpenSocket();
    EXPECT_LE(Rejoin(client).startTimestamp, (clock.UtcTime() + 10) * 1000);
    EndWithoutAFight();
    EXPECT_FALSE(client.Emit("/match/complete", Report(match.matchId, 1, 3, 0, 0)).error);
}

TEST_F(BotMatches, AreOverInTimeUnlessTheConnectionWasLost)
{
    PlainClient client(server);
    const auto match = Begin(client);
    const auto hand = HandOf(client);
    int number = 0;
    const auto play = [&](int tick) {
        Json::Value action = Play(match.matchId, hand[number % 4], tick);
        action.at("command").as_object()["action_id"] = std::to_string(++number);
        return !client.Emit("/match/act", action).error;
    };
    clock.Advance(100);
    EXPECT_TRUE(play(2900));
    for (int attempt = 0; attempt < 2; ++attempt) {
        clock.Advance(70.5);
        EXPECT_FALSE(play(INT32_MAX)) << "nobody plays that far ahead";
    }
    EXPECT_FALSE(play(3000)) << "a client that is online doesn't keep plays back";
    EXPECT_TRUE(play(7100)) << "a slow answer may do so for a while";
    for (int tick : {5700, 4500, 3000})
        EXPECT_FALSE(play(tick)) << "plays come in order";

    client.CloseSocket();
    server.CatchUp();
    clock.Advance(300);
    client.OpenSocket();
    EXPECT_TRUE(play(7150));
}

TEST_F(BotMatches, EndAsTheirPlaysSay)
{
    PlainClient client(server);
    server.Edit(client.id, [](Server::Account& account) { account.stat.Change().trophies = 310; });
    const auto match = Begin(client);
    EndWithoutAFight();
    KrelData record;
    auto& commands = record.serializedCommands.emplace();
    for (int i = 0; i < 100; ++i) {
        auto tower = std::make_shared<Simulation::CreateTowerAISystemCommand>();
        tower->cardId = "card_tower_king";
        tower->objectiveIndex = 4;
        commands.push_back(tower);
    }
    Json::Value forged = Report(match.matchId, 1, 3, 0, 4000);
    forged.as_object()["game_data"] = Json::WriteText(record);
    const auto result = Json::Read<PVPMatchCompleteResponse>(client.Emit("/match/complete", forged).result);
    EXPECT_LE(result.trophyDelta, 0);
    EXPECT_FALSE(result.dropsRewarded);
}

// The player comes back after the end of the match, and gets the result only then.
TEST_F(BotMatches, CountWithoutThePlayerWhoHearsOfItLater)
{
    const Trevane::TemporaryFolder folder;
    GameServer restarting(ServerSettings(folder.path / "players.db"));
    ASSERT_EQ(restarting.Start(), "");
    PlainClient client(restarting);
    restarting.Edit(client.id, [](Server::Account& account) {
        for (const auto& card : account.cards.Change().userCards)
            card->level = 9; // so that the player wins
    });
    const auto match = Begin(client);
    AttackBot(client, match);
    client.CloseSocket();
    clock.Advance(900);
    restarting.CatchUp();
    EXPECT_GT(Trophies(client), 0);
    EXPECT_EQ(HistoryOf(client), 1u);

    ASSERT_EQ(restarting.Stop(), "");
    Engine::ManualClock clockOfNewProcess; // its RealTime begins at 0
    for (const int setBack : {0, 3600}) {
        clockOfNewProcess.SetUtcTime(clock.UtcTime() - setBack);
        ASSERT_EQ(restarting.Start(), "");
        client.LogIn();
        client.OpenSocket();
        const auto found = Rejoin(client);
        EXPECT_EQ(found.matchId, match.matchId);
        EXPECT_LT(found.startTimestamp, (clockOfNewProcess.UtcTime() - 4 * 60) * 1000) << "or one had to watch it all";
        EXPECT_FALSE(found.isAsync) << "the bot's plays are known by now";
    }
    const PlayCommands plays = Plays(client, match.matchId);
    EXPECT_GT(std::ranges::count(plays, 1, [](const auto& play) { return play->slot; }), 0);
    const int64_t before = Trophies(client);
    const auto told = client.Emit("/match/complete", Report(match.matchId, 1, 3, 0, 4000)).result;
    EXPECT_EQ(Json::Read<PVPMatchCompleteResponse>(told).trophyDelta, before);
    EXPECT_EQ(Trophies(client), before) << "once is enough";
    EXPECT_EQ(Rejoin(client).matchId, "");
}

// The player's device may sleep while it loads the battle.
TEST_F(BotMatches, WaitForTheirPlayerAndEndInTimeOnceTheyHaveBegun)
{
    const Trevane::TemporaryFolder folder;
    GameServer restarting(ServerSettings(folder.path / "players.db"));
    ASSERT_EQ(restarting.Start(), "");
    PlainClient client(restarting);
    const auto pass = [&](double seconds) {
        clock.Advance(seconds);
        restarting.CatchUp();
    };
    for (const bool isReadyHeard : {true, false}) {
        EXPECT_FALSE(client.Emit("/match/request/fte", DeckOf(client)).error);
        const auto match = AwaitMatch(client);
        const std::string card = HandOf(client)[0];
        pass(600);
        EXPECT_EQ(Rejoin(client).matchId, match.matchId);
        ASSERT_EQ(restarting.Start(), "");
        pass(24 * 3600);
        client.LogIn();
        client.OpenSocket();
        EXPECT_EQ(Rejoin(client).matchId, "") << "the game begins with the hub after so long";

        const size_t before = HistoryOf(client);
        if (isReadyHeard) {
            EXPECT_FALSE(client.Emit("/match/ready", {{"match_id", match.matchId}}).error);
        }
        EXPECT_FALSE(client.Emit("/match/act", Play(match.matchId, card, 100)).error);
        pass(890);
        EXPECT_EQ(HistoryOf(client), before);
        pass(10);
        EXPECT_EQ(HistoryOf(client), before + 1);
        EXPECT_FALSE(client.Emit("/match/complete", Report(match.matchId, 1, 3, 0, 0)).error);
    }
}

TEST_F(BotMatches, CountAlsoForWhoeverPlaysTheNextOne)
{
    PlainClient client(server);
    const auto setTrophies = [](Server::Account& account) { account.stat.Change().trophies = 310; };
    server.Edit(client.id, setTrophies);
    Begin(client);
    Begin(client, "/match/request/train");
    server.CatchUp();
    EXPECT_EQ(HistoryOf(client), 1u);
    EXPECT_NE(Trophies(client), 0);
    Begin(client);
    server.CatchUp();
    EXPECT_EQ(HistoryOf(client), 1u) << "nothing was at stake";
}

TEST_F(BotMatches, OfTheTutorialWaitForTheirResultButBeginAnewIfTheyWereLeft)
{
    PlainClient client(server);
    server.Edit(client.id, [](Server::Account& account) { account.stat.Change().league = 0; });
    const std::string left = Begin(client).matchId;
    EXPECT_EQ(Rejoin(client).matchId, "");
    const std::string ended = Begin(client).matchId;
    clock.Advance(24 * 60 * 60);
    server.CatchUp();
    EXPECT_EQ(Rejoin(client, left).matchId, "");
    EXPECT_EQ(Rejoin(client, ended).matchId, ended);
    EXPECT_EQ(HistoryOf(client), 0u);
    EXPECT_FALSE(client.Emit("/match/complete", Report(ended, 2, 0, 0, 7200)).error);
    EXPECT_EQ(HistoryOf(client), 1u);
    EXPECT_EQ(Rejoin(client, ended).matchId, "");
}

TEST_F(BotMatches, ForTrainingAreOverOnceTheirPlayerLeavesOrTheirTimeIsUp)
{
    PlainClient client(server);
    auto match = Begin(client, "/match/request/train");
    client.Emit("/match/leave-room", {{"match_id", match.matchId}});
    EXPECT_EQ(Rejoin(client).matchId, "");

    match = Begin(client, "/match/request/train");
    client.CloseSocket();
    clock.Advance(4 * 60 - 5); // in overtime
    server.CatchUp();
    client.OpenSocket();
    EXPECT_EQ(Rejoin(client).matchId, match.matchId) << "they were cut off";
    EXPECT_TRUE(Rejoin(client).isTraining);
    clock.Advance(6);
    EXPECT_EQ(Rejoin(client).matchId, "");
    clock.Advance(900);
    server.CatchUp();
    EXPECT_EQ(HistoryOf(client), 0u);
}

TEST_F(BotMatches, CanBeComputedAgainWhileOthersAreAnswered)
{
    PlainClient client(server), other(server);
    const auto match = Begin(client);
    AttackBot(client, match);
    const Json::Value whole{{"match_id", match.matchId}, {"start_at_tick", 1000}, {"end_at_tick", 1149}};
    EXPECT_TRUE(client.Post("/match/sim", whole).error) << "nobody looks into the future";
    ASSERT_FALSE(client.Emit("/match/complete", Report(match.matchId, 1, 3, 0, 0)).error);

    auto answer = std::async(std::launch::async, [&] { return client.Post("/match/sim-snapshots", whole).result; });
    int answered = 0;
    while (answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        answered += !other.Get("/user/heartbeat").error;
    EXPECT_GT(answered, 5);
    const auto result = Json::Read<MatchSimResult>(answer.get());
    EXPECT_GT(result.lastTick, 1000);
    EXPECT_GE(std::ssize(result.hashes), result.lastTick);
    EXPECT_EQ(result.snapshots.size(), 150u);
    const Json::Value more{{"match_id", match.matchId}, {"start_at_tick", 0}, {"end_at_tick", 150}};
    EXPECT_TRUE(client.Post("/match/sim-snapshots", more).error);
}
