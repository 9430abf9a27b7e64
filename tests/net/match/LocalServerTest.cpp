// The client's matches at the local server, against a player who speaks to it in plain packets.

#include "MatchTest.h"
#include "net/services/GuildService.h"
#include "net/services/PlayerServices.h"
#include "peers/PlainClient.h"
#include "support/Folders.h"

using namespace Tzor::Client;
using Tzor::Server::GameServer;
using Tzor::Simulation::CreateTowerAISystemCommand;
using Tzor::Simulation::UseCardAISystemCommand;

namespace {

// Runs the real client against a GameServer in the same process, with a second player, the
// opponent, who sends raw requests. Tests normally begin with StartMatch, which fills in the match
// id that OpponentPlays later sends. Facts that only the server knows are read or changed straight
// in its accounts through server.Edit.
class MatchAtServer : public ClientFixture
{
protected:
    // The order matters: the address is read only from a started server, the client can log in
    // only once the address is being answered, and the opponent is made from the running server.
    void SetUp() override
    {
        frameSeconds = 0.02;
        ASSERT_EQ(server.Start(), "");
        localServer = &server;
        Answer("/servers/android/v3.0.1.json", R"({"server":")" + server.Address() + "\"}");
        LogIn();
        opponent.emplace(server);
    }

    // GoogleTest calls this before it destroys the members, so the server and the opponent still
    // exist while the client lets go of its search and its connection.
    void TearDown() override
    {
        Search().StopWaitingForMatch();
        client.Disconnect();
        Frame(0);
        Frame(0);
    }

    void LogIn()
    {
        client.Connect();
        ASSERT_TRUE(Await([&] {
            // The exchange takes the callback out before calling it, so one request for consent is
            // agreed to once, although this condition runs again on each poll.
            if (const auto agree = std::exchange(display.consent, {}))
                agree();
            return client.IsClientReady() && client.CurrentClient()->IsSocketOpen();
        })) << display.Messages();
    }

    KrelPVPService& Matches() { return client.Get<KrelPVPService>(); }
    MatchSearch& Search() { return client.Get<MatchSearch>(); }

    // The deck that both players use.
    Model::MatchRequest Deck()
    {
        // Reads the first deck of the client's account in the server, so it needs a logged-in
        // user. The result is a new request each time, with all cards at level 1, the level that
        // Play sends too.
        Model::MatchRequest request;
        EXPECT_TRUE(server.Edit(client.User()->id.value(), [&](Tzor::Server::Account& account) {
            for (const std::string& id : account.deck->userDecks.at(0)->cards)
                request.cards.push_back(std::make_shared<Model::UserCard>(Model::UserCard{.id = id, .level = 1}));
        }));
        return request;
    }

    void StartMatch()
    {
        // An empty string means no answer yet. An answer without a match becomes "none", so the
        // wait ends and the comparison of the ids fails with a readable value instead of a
        // time-out.
        std::string found;
        Search().SendMatchRequest(Deck(),
                                  [&](const Error&, const auto& match) { found = match ? match->matchId : "none"; });
        opponent->Emit("/match/request", Json::Write(Deck()));
        ASSERT_TRUE(Await([&] { return !found.empty(); }));
        // The id is taken from the opponent's packet and compared with what the client reports,
        // which proves that the two were paired with each other. It stays in the fixture for the
        // plays that follow.
        match = Text(opponent->Await("matchFound").payload.at("match_id"));
        ASSERT_EQ(found, match);
        battle.localSlot = Matches().ClientSlot();

        // Both players have to report ready before the match starts. The start time then has to be
        // the same number on both sides.
        Matches().SendReady({std::make_shared<CreateTowerAISystemCommand>()});
        opponent->Emit("/match/ready", {{"match_id", match}});
        ASSERT_TRUE(Await([&] { return Matches().Ready(); }));
        const auto start = opponent->Await("startGame").payload.at("start_timestamp_ms").to_number<double>();
        EXPECT_EQ(Matches().StartTimestamp(), start);
    }

    static UseCardAISystemCommand Play(const Model::UserCard& card, int spawnTick)
    {
        UseCardAISystemCommand play;
        play.cardId = card.id;
        play.level = 1;
        play.spawnTick = spawnTick;
        play.spawnDelay = 30;
        return play;
    }

    // Tries all cards of the deck, since only the server knows which ones are in hand.
    std::string PlayCard(int spawnTick)
    {
        // Gives the outcome of the last card tried: "played" as soon as one is accepted, "refused"
        // if the server turned down the whole deck, and empty if no answer came.
        std::string outcome;
        for (const auto& card : Deck().cards) {
            // Without this, the "refused" of the card before would end the wait before this card
            // has its own answer.
            outcome.clear();
            Matches().SendAction(Play(*card, spawnTick),
                                 [&](bool tookPlace) { outcome = tookPlace ? "played" : "refused"; });
            EXPECT_TRUE(Await([&] { return !outcome.empty(); }));
            if (outcome == "played")
                break;
        }
        return outcome;
    }

    // A match in which the client doesn't play.
    void StartMatchAgainst(PlainClient& other)
    {
        // The opponent sits in an optional, hence the &* to get a plain pointer to it. Both
        // requests go out before either player is asked for the match, since it takes two to be
        // paired.
        for (PlainClient* player : {&*opponent, &other})
            player->Emit("/match/request", Json::Write(Deck()));
        match = Text(opponent->Await("matchFound").payload.at("match_id"));
        for (PlainClient* player : {&*opponent, &other})
            player->Emit("/match/ready", {{"match_id", match}});
        opponent->Await("startGame");
    }

    // any_of stops at the first card that the server accepts, so a call adds one play at most. The
    // expectation fails if all cards of the deck are refused.
    void OpponentPlays(int spawnTick)
    {
        EXPECT_TRUE(std::ranges::any_of(Deck().cards, [&](const auto& card) {
            const Model::KrelMatchAction action{
                .matchId = match, .command = std::make_shared<UseCardAISystemCommand>(Play(*card, spawnTick))};
            return !opponent->Emit("/match/act", Json::Write(action)).error;
        }));
    }

    // Declared before the opponent, so it is destroyed after it. The opponent is optional because
    // it can be made only once SetUp has started the server.
    GameServer server{{.contentFolder = SourcePath("content"), .secondsUntilOpponent = 0}};
    std::optional<PlainClient> opponent;
    Registered<IBattle, TestBattle> battle;
    WithTutorial tutorial;
    std::string match;
};

} // namespace

TEST_F(MatchAtServer, IsPlayedFromTheSearchToTheHistory)
{
    StartMatch();
    EXPECT_EQ(PlayCard(100), "played");
    clock.Advance(20);
    EXPECT_EQ(PlayCard(150), "played"); // tick 150 has passed, so the server chooses a later one
    EXPECT_GT(battle.lastPlay->spawnTick, 550);
    OpponentPlays(700);
    // The numbers count the plays of the match over both players: 1 and 2 are the client's, 3 is
    // the opponent's. The battle has to see its own player's plays and the other's in one
    // sequence.
    EXPECT_TRUE(Await([&] { return battle.plays == "1 2 3 "; })) << battle.plays;
    // No card can be played at so distant a tick, so PlayCard goes through the whole deck and
    // returns the last refusal.
    EXPECT_EQ(PlayCard(1'000'000), "refused");

    Matches().SendEmote("id_laugh");
    EXPECT_TRUE(Await([&] { return opponent->HasReceived("/match/message"); }));
    EXPECT_EQ(Text(opponent->Await("/match/message").payload.at("emote_id")), "id_laugh");

    clock.Advance(240); // until the time is up
    std::string completed;
    // An error message lands in the same string as the match id, so a failure shows up in the
    // comparison with the id below.
    Matches().SendMatchComplete({.result = 1, .stars = 3}, [&](const Error& error, const auto& result) {
        completed = error ? error->message : result.matchId;
    });
    ASSERT_TRUE(Await([&] { return !completed.empty(); }));
    EXPECT_EQ(completed, match);
    std::optional<Model::GetUserReplaysResponse> history;
    Matches().GetUserReplays([&](const Error&, const auto& replays) { history = replays; });
    ASSERT_TRUE(Await([&] { return history.has_value(); }));
    ASSERT_EQ(history->matches.size(), 1u);
    EXPECT_EQ(history->matches[0].matchId, match);
}

// The match has to survive two interruptions. After a cut socket the client catches up by asking
// for the commands so far; after a new login it has forgotten the match and has to ask the server
// which one is running.
TEST_F(MatchAtServer, GoesOnAfterALostSocketAndARestart)
{
    StartMatch();
    server.CutSockets();
    ASSERT_TRUE(Await([&] { return !client.CurrentClient()->IsSocketOpen(); }));
    // The cut hits the opponent's socket as well. It is opened again by hand here, whereas the
    // client has to come back by itself.
    opponent->OpenSocket();
    OpponentPlays(100); // while the client is away
    ASSERT_TRUE(Await([&] { return client.CurrentClient()->IsSocketOpen(); }));

    std::string known;
    Matches().GetMatchCommands(match, [&](const Error&, const Model::GetMatchCommandsResponse& commands) {
        known =
            fmt::format("{} towers, {} plays", commands.createTowerCommands.size(), commands.useCardCommands.size());
    });
    EXPECT_TRUE(Await([&] { return !known.empty(); }));
    // The client named one tower when it reported ready and the opponent none, so the server's
    // list holds more than what the players sent. The one play is the opponent's at tick 100.
    EXPECT_EQ(known, "6 towers, 1 plays");
    OpponentPlays(200);
    // Only the end is compared, because it's left open whether the play made during the
    // interruption also reached the battle.
    EXPECT_TRUE(Await([&] { return battle.plays.ends_with("2 "); })) << battle.plays;

    // A second login stands for the restart: the client no longer has a current match, although
    // the server still runs it. Once the reconnect has found it, new plays arrive again, which the
    // third play shows.
    LogIn();
    EXPECT_EQ(Matches().CurrentMatch(), nullptr);
    std::string running;
    Search().SendMatchReconnect([&](const Error&, const auto& found) { running = found ? found->matchId : "none"; });
    ASSERT_TRUE(Await([&] { return !running.empty(); }));
    EXPECT_EQ(running, match);
    OpponentPlays(300);
    EXPECT_TRUE(Await([&] { return battle.plays.ends_with("3 "); })) << battle.plays;
}

TEST_F(MatchAtServer, IsSearchedForAcrossALostSocketAndUntilItIsCancelled)
{
    std::string found;
    // Begins a search and returns once the server has accepted it. The outcome comes later in
    // found, as "bot", "player" or an error message, so one search has to be over before the next
    // one clears the string.
    const auto search = [&] {
        found.clear();
        bool isAccepted = false;
        Search().SendMatchRequest(
            Deck(),
            [&](const Error& error, const auto& match) {
                found = error ? error->message : match->isAsync ? "bot" : "player";
            },
            [&](const auto&) { isAccepted = true; });
        EXPECT_TRUE(Await([&] { return isAccepted; }));
    };

    // The first search is given up before the server knows of it; another begins.
    int answers = 0;
    // Three answers are expected by the end: the error of the first search, the success of its
    // withdrawal, and the success of the last withdrawal.
    const auto expectCancelled = [&](const Error& error) {
        EXPECT_FALSE(error);
        ++answers;
    };
    Search().SendMatchRequest(Deck(), [&](const Error& error, const auto&) {
        EXPECT_TRUE(error);
        ++answers;
    });
    Search().SendMatchRequestCancel(expectCancelled);
    search();
    opponent->Emit("/match/request", Json::Write(Deck()));
    EXPECT_TRUE(Await([&] { return !found.empty(); }));
    EXPECT_EQ(found, "player");
    // The last check expects no matchFound at the opponent, so the one from this pairing is taken
    // and acknowledged here.
    opponent->Emit("/user/ack", {{"_msg_id_", opponent->Await("matchFound").id}});

    search();
    server.CutSockets();
    ASSERT_TRUE(Await([&] { return !client.CurrentClient()->IsSocketOpen(); }));
    // The opponent isn't searching now, so the search ends with a bot. The client's socket was cut
    // in the meantime, and the result has to reach it all the same.
    clock.Advance(6);
    EXPECT_TRUE(Await([&] { return !found.empty(); }));
    EXPECT_EQ(found, "bot");

    opponent->OpenSocket();
    search();
    Search().SendMatchRequestCancel(expectCancelled);
    EXPECT_TRUE(Await([&] { return !found.empty() && answers == 3; }));
    EXPECT_EQ(found, "ID_ERROR_ABORTED");
    // If the server still had the cancelled search, it would pair this request with it and the
    // opponent would be told of a match.
    opponent->Emit("/match/request", Json::Write(Deck()));
    EXPECT_FALSE(opponent->HasReceived("matchFound"));
}

// Covers both directions of a direct battle. First the client creates the code and the opponent
// accepts it, then the opponent creates one and the client accepts. Both sides have to end up with
// the same match id each time.
TEST_F(MatchAtServer, IsFollowedByARevenge)
{
    StartMatch();
    std::string heard;
    Matches().SubscribeToRevengeMessages([&](const Model::RevengeMessage& message) { heard = message.message; });
    opponent->Emit("/match/revenge", {{"match_id", match}, {"message", Model::RevengeMessage::REQUEST_REVENGE}});
    EXPECT_TRUE(Await([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, Model::RevengeMessage::REQUEST_REVENGE);

    std::string code, found;
    const auto note = [&](const Error& error, const auto& next) { found = error ? "error" : next->matchId; };
    Search().DirectBattleRequest(
        0, [&](const std::string& created) { code = created; }, note);
    ASSERT_TRUE(Await([&] { return !code.empty(); }));
    EXPECT_FALSE(opponent->Post("/match/direct/accept", {{"match_code", code}, {"selected_deck", 0}}).error);
    ASSERT_TRUE(Await([&] { return !found.empty(); }));
    EXPECT_EQ(found, Text(opponent->Await("matchFound").payload.at("match_id")));

    // Cleared so that the wait below is for the second match and isn't ended by the id of the
    // first.
    found.clear();
    code = Text(opponent->Post("/match/direct/request", {{"selected_deck", 0}}).result.at("match_code"));
    Search().AcceptDirectBattleRequest(0, code, note);
    ASSERT_TRUE(Await([&] { return !found.empty(); }));
    EXPECT_EQ(found, Text(opponent->Await("matchFound").payload.at("match_id")));
}

TEST_F(MatchAtServer, OfOthersIsWatched)
{
    PlainClient other(server), spectator(server);
    StartMatchAgainst(other);
    OpponentPlays(100);

    // While the battle isn't running, plays that arrive are kept in MissedActions instead of
    // reaching it. That happens to the play at tick 200; the one at 100 came before the watching
    // began and is part of the answer.
    battle.isRunning = false;
    auto& spectating = client.Get<SpectateService>();
    std::optional<Model::SpectateMatchResponse> watched;
    spectating.SpectateMatch(opponent->id, [&](const Error&, const auto& response) { watched = response; });
    ASSERT_TRUE(Await([&] { return watched.has_value(); }));
    ASSERT_TRUE(watched->match);
    EXPECT_EQ(watched->match->matchId, match);
    EXPECT_EQ(watched->useCardCommands->size(), 1u);

    OpponentPlays(200);
    EXPECT_TRUE(Await([&] { return spectating.MissedActions().size() == 1; }));
    battle.isRunning = true;
    OpponentPlays(300);
    // Only the third play is in the battle: starting to run doesn't by itself hand over the one
    // that was missed.
    EXPECT_TRUE(Await([&] { return battle.plays == "3 "; })) << battle.plays;

    spectator.Emit("/match/spectate", {{"nickname", opponent->id}});
    // The two are the client itself and the plain spectator who has just joined.
    EXPECT_TRUE(Await([&] { return Matches().Spectators() == 2; }));
    spectating.SendCheer(0);
    // HasReceived comes first so that the message is read only once it has arrived; the && skips
    // the read until then.
    EXPECT_TRUE(Await(
        [&] { return other.HasReceived("/match/message") && other.Await("/match/message").payload.at("type") == 3; }));
}

// Whoever gives a search up, returns to a match, or the like, is held up for seconds by a lost answer, not for 40.
TEST_F(MatchAtServer, IsHeldUpForSecondsOnlyByALostAnswer)
{
    // The two plain players fight each other, so there is a match to watch while the client is
    // free to have a search of its own, accepted before any answers get lost.
    PlainClient other(server);
    StartMatchAgainst(other);
    bool isAccepted = false;
    Search().SendMatchRequest(
        Deck(), [](auto&&...) {}, [&](const auto&) { isAccepted = true; });
    ASSERT_TRUE(Await([&] { return isAccepted; }));

    // The friendly battle at the end goes through the guild service, so the client is put into a
    // guild first, while the line is still good.
    server.Edit(opponent->id, [](Tzor::Server::Account& account) { account.stat.Change().softCurrency = 1000; });
    ASSERT_FALSE(opponent->Post("/guild", {{"name", "Moss"}}).error);
    ASSERT_TRUE(server.AddToGuild(client.User()->id.value(), "Moss"));

    frameSeconds = 0.01;
    // With lost at 1, it's the limit perRequest that lets an answer through in the end.
    server.SetHostility({.lost = 1, .perRequest = 1});
    // Starts a request, hands it a callback that marks it as answered, and measures the time
    // between on the test's clock. The text names the step in a failure message.
    const auto expectSoon = [&](const char* what, const std::function<void(std::function<void()>)>& ask) {
        bool isAnswered = false;
        const double start = clock.RealTime();
        ask([&] { isAnswered = true; });
        EXPECT_TRUE(Await([&] { return isAnswered; }));
        EXPECT_LT(clock.RealTime() - start, 10) << what;
    };
    expectSoon("cancelling", [&](auto done) { Search().SendMatchRequestCancel([=](auto&&...) { done(); }); });
    expectSoon("returning", [&](auto done) { Search().SendMatchReconnect([=](auto&&...) { done(); }); });
    expectSoon("watching", [&](auto done) {
        client.Get<SpectateService>().SpectateMatch(opponent->id, [=](auto&&...) { done(); });
    });
    // The first callback brings the code, and that is the answer being timed. Nobody accepts the
    // battle, so the second one plays no part.
    expectSoon("offering a revenge", [&](auto done) {
        Search().DirectBattleRequest(
            0, [=](auto&&...) { done(); }, [](auto&&...) {});
    });
    expectSoon("withdrawing a friendly battle", [&](auto done) {
        auto& guilds = client.Get<GuildService>();
        guilds.FriendlyRequest("", 0, "", {}, [](auto&&...) {});
        guilds.FriendlyCancel([=](const Error& error) {
            EXPECT_FALSE(error);
            done();
        });
    });
}

// Each sale pays once, whatever happens to its answers.
TEST_F(MatchAtServer, LosesNoRequestOnABadLineAndCarriesOutNoneTwice)
{
    // Twice as many potions as sales are in stock, so a sale carried out twice couldn't fail for
    // lack of potions. It would show in the sums: 2000 less 1000 leaves 1000, and the money has to
    // grow by 1000 times 5, which is 5000.
    constexpr int SALES = 1000, PRICE = 5;
    int money = 0;
    ASSERT_TRUE(server.Edit(client.User()->id.value(), [&](Tzor::Server::Account& account) {
        account.inventory.Change().potions = {{"xp_potion", 2 * SALES}};
        money = account.stat->softCurrency;
    }));
    server.SetHostility({.lost = 0.1, .repeated = 0.1, .delayMs = 100, .jitterMs = 400});

    // The callbacks keep references to these elements, so the vector has its full size from the
    // start and must not grow.
    std::vector<int> answers(SALES);
    int failures = 0;
    // count refers to an element of the vector, so each callback goes on counting in its own
    // element after the loop has moved on.
    for (int& count : answers)
        client.Get<UserInventoryService>().SellItem("xp_potion", 1, [&](const Error& error, const auto&) {
            ++count;
            failures += error.has_value();
        });
    frameSeconds = 0.1;
    EXPECT_TRUE(Await([&] { return std::ranges::all_of(answers, [](int count) { return count > 0; }); }));
    Pass(10); // a repeated answer may still come

    // Exactly one call for each sale: a repeated answer must not reach the callback a second time.
    EXPECT_EQ(std::ranges::count(answers, 1), SALES);
    ASSERT_EQ(failures, 0);
    server.Edit(client.User()->id.value(), [&](Tzor::Server::Account& account) {
        EXPECT_EQ(account.inventory->potions.at(0).quantity, SALES);
        EXPECT_EQ(account.stat->softCurrency, money + SALES * PRICE);
    });
}

// The server computes the result from the plays, so it must have them all before that. A slow server gets them in time.
TEST_F(MatchAtServer, AgainstTheBotMissesNoPlayOnABadLine)
{
    constexpr int PLAYS = 6;
    frameSeconds = 0.02;
    const auto cards = Deck().cards;
    // Each kind of bad line gets a match of its own. The pair type is spelled out in the first
    // entry only, and the others are converted to it.
    for (const auto& [name, hostility] :
         {std::pair<const char*, Tzor::Server::Hostility>{"losing", {.lost = 0.3, .perRequest = 1}},
          {"slow", {.delayMs = 5000}},
          {"breaking", {.cut = 0.3, .perRequest = 1}}}) {
        SCOPED_TRACE(name);
        match.clear();
        Search().SendMatchRequest(Deck(), [&](const Error&, const auto& found) { match = found->matchId; });
        ASSERT_TRUE(Await([&] { return !match.empty(); }));
        Matches().SendReady({});
        ASSERT_TRUE(Await([&] { return Matches().Ready(); }));

        // The line turns bad only after the match is ready, so what is tried here is the reporting
        // of plays and not the start.
        server.SetHostility(hostility);
        for (int number = 1; number <= PLAYS; ++number) {
            // The numbers 1 to 6 pick the cards 1, 2, 3, 0, 1, 2 at the ticks 30 to 180, so the
            // deck needs at least four cards. The action ids tell apart two plays of the same
            // card.
            UseCardAISystemCommand play = Play(*cards[number % 4], number * 30);
            play.actionID = std::to_string(number);
            client.Get<PlaysAgainstBot>().ReportPlay(play);
            Pass(1);
        }
        const double start = clock.RealTime();
        bool areReported = false;
        client.Get<PlaysAgainstBot>().AfterReportedPlays([&] { areReported = true; });
        ASSERT_TRUE(Await([&] { return areReported; }));
        // Reports have to overlap to stay within this. One after another, at 5 seconds each on the
        // slow line, six would take 30 seconds, of which the loop has used up only about 6.
        EXPECT_LT(clock.RealTime() - start, 15);

        server.SetHostility({});
        // The breaking line may have cut the socket, so it has to be open again before the server
        // is asked what it knows.
        ASSERT_TRUE(Await([&] { return client.CurrentClient()->IsSocketOpen(); }));
        std::optional<size_t> known;
        Matches().GetMatchCommands(
            match, [&](const Error&, const auto& commands) { known = commands.useCardCommands.size(); });
        ASSERT_TRUE(Await([&] { return known.has_value(); }));
        EXPECT_EQ(known, PLAYS);
    }
}
