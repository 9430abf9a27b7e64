#include "peers/PlainClient.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include "engine/time/Clock.h"
#include "foundation/storage/Digest.h"
#include "model/match/KrelData.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchInfo.h"
#include "model/player/Profile.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>

using namespace Tzor;
using namespace Client::Model;
using Server::GameServer;

namespace {

struct MatchesTest : testing::Test
{
    MatchesTest() { EXPECT_EQ(server.Start(), ""); }

    // What the client sends: the cards of its selected deck, in the levels that it shows.
    Json::Value DeckOf(PlainClient& client)
    {
        const auto deck = *Json::Read<Deck>(client.Get("/user/decks").result).userDecks.at(0);
        const auto list = [](const std::vector<std::string>& ids) {
            boost::json::array cards;
            for (const std::string& id : ids)
                cards.push_back({{"id", id}, {"level", 99}, {"acc", 0}});
            return cards;
        };
        return {{"cards", list(deck.cards)}, {"tower", list(deck.towers)}, {"specials", list(deck.abilities)}};
    }

    KrelMatchFoundResponse AwaitMatch(PlainClient& client)
    {
        const auto push = client.Await("matchFound");
        EXPECT_TRUE(push.mustAck);
        client.Emit("/user/ack", {{"_msg_id_", push.id}});
        return Json::Read<KrelMatchFoundResponse>(push.payload);
    }

    // Two players in a match that has started.
    std::string StartMatch(PlainClient& first, PlainClient& second)
    {
        for (PlainClient* client : {&first, &second})
            EXPECT_FALSE(client->Emit("/match/request", DeckOf(*client)).error);
        const std::string id = AwaitMatch(first).matchId;
        EXPECT_EQ(AwaitMatch(second).matchId, id);
        for (PlainClient* client : {&first, &second})
            client->Emit("/match/ready", {{"match_id", id}});
        for (PlainClient* client : {&first, &second})
            client->Emit("/user/ack", {{"_msg_id_", client->Await("startGame").id}});
        return id;
    }

    static Json::Value Play(const std::string& match, const std::string& card, int spawnTick)
    {
        return {{"match_id", match},
                {"command",
                 {{"type_name", "Tzor.Simulation.UseCardAISystemCommand"},
                  {"slot", 1}, // not for the client to say
                  {"card_id", card},
                  {"card_level", 1000}, // nor this
                  {"spawn_tick", spawnTick},
                  {"spawn_delay", 30},
                  {"pos_x", 3500}, // to the left tower
                  {"pos_y", 12500}}}};
    }

    // One player attacks whenever they can pay, the other does nothing. Neither has reported yet.
    void WinMatch(PlainClient& winner, const std::string& match)
    {
        const Json::Value deck = DeckOf(winner);
        for (int i = 0; i < 60; ++i) {
            winner.Emit("/match/act", Play(match, Text(deck.at("cards").at(i % 8).at("id")), 0));
            clock.Advance(4);
        }
    }

    // What they have done of the day's quest to cast spells.
    int SpellsCast(const PlainClient& client)
    {
        int count = 0;
        server.Edit(client.id,
                    [&](Server::Account& account) { count = account.questProgress["daily_play_spells"].Today(); });
        return count;
    }

    void EndWithoutAFight() { clock.Advance(4 * 60 + 1); } // a draw

    static Json::Value Report(const std::string& match, int result, int stars, int opponentStars, int lastTick)
    {
        const std::string hashed =
            match + std::to_string(result) + std::to_string(stars) + R"({"card_z":2,"card_a":1})";
        return {{"match_id", match},
                {"result", result},
                {"stars", stars},
                {"opp_stars", opponentStars},
                {"cards", {{"card_z", 2}, {"card_a", 1}}},
                {"req_hash", Trevane::Sha256(hashed)},
                {"last_tick", lastTick},
                {"game_data", Json::WriteText(KrelData{.matchId = match})}};
    }

    // Of a match against the bot, whom the player has attacked whenever they could.
    static std::string RecordOfAttacks(const KrelMatchFoundResponse& match)
    {
        KrelData record;
        auto& commands = record.serializedCommands.emplace();
        for (int i = 0; i < 30; ++i) {
            const auto play = std::make_shared<Simulation::UseCardAISystemCommand>();
            play->tick = play->spawnTick = i * 8 * 30;
            play->level = 1;
            play->cardId = match.pc.cards.at(i % 8)->id;
            play->positionX = 3500;
            play->positionY = 12500;
            commands.push_back(play);
        }
        return Json::WriteText(record);
    }

    Engine::ManualClock clock;
    GameServer server{{.contentFolder = SourcePath("content"),
                       // Beginners play in the mode of their next lesson.
                       .onNewAccount = [](Server::Account& account) { account.stat.Change().league = 1; }}};
};

} // namespace

TEST_F(MatchesTest, BringsTwoPlayersTogetherAlikeForBoth)
{
    PlainClient first(server), second(server);
    server.Edit(second.id, [](Server::Account& account) { account.stat.Change().level = 4; });
    const auto request = first.Emit("/match/request", DeckOf(first));
    second.Emit("/match/request", DeckOf(second));
    const auto mine = AwaitMatch(first), theirs = AwaitMatch(second);

    EXPECT_EQ(mine.pc.requestId, Text(request.result.at("m_req_id")));
    EXPECT_EQ(mine.matchId, theirs.matchId);
    EXPECT_EQ(mine.seed, theirs.seed);
    EXPECT_EQ(mine.gameMode, "REGULAR");
    EXPECT_FALSE(mine.isAsync);
    EXPECT_EQ(mine.pc.slot, theirs.opponent.slot);
    EXPECT_EQ(theirs.pc.slot, mine.opponent.slot);
    EXPECT_TRUE(Json::Equal(mine.pc.cards, theirs.opponent.cards));
    // Levels are the server's, and towers have the player's own.
    EXPECT_EQ(mine.pc.cards.at(0)->level, 1);
    ASSERT_GE(mine.opponent.towers.size(), 2u);
    EXPECT_EQ(mine.opponent.towers[0]->level, 4);
    EXPECT_EQ(theirs.pc.towers[0]->level, 4);
}

TEST_F(MatchesTest, IsPlayedOnlyWithDecksThatCouldBeStored)
{
    PlainClient client(server);
    const Json::Value deck = DeckOf(client);
    const auto changed = [&](const char* list, size_t slot, const Json::Value& card) {
        Json::Value other = deck;
        other.at(list).as_array().at(slot) = card;
        return other;
    };
    const Json::Value tower = deck.at("tower").at(1), king = deck.at("tower").at(0), card = deck.at("cards").at(0);
    const std::map<std::string, Json::Value> decks{
        {"a tower as a card", changed("cards", 3, tower)},
        {"an ability as a card", changed("cards", 3, deck.at("specials").at(0))},
        {"a card that comes twice", changed("cards", 3, card)},
        {"a card of others", changed("cards", 3, {{"id", "card_mirror_pool"}, {"level", 1}, {"acc", 0}})},
        {"a card as a tower", changed("tower", 1, card)},
        {"a second king", changed("tower", 1, king)},
        {"no king", changed("tower", 0, tower)},
        {"a card as an ability", changed("specials", 0, card)},
    };
    for (const char* path : {"/match/request", "/match/request/fte", "/match/request/train", "/match/request/async"}) {
        for (const auto& [fault, forged] : decks)
            EXPECT_TRUE(client.Emit(path, forged).error) << path << " with " << fault;
        EXPECT_FALSE(client.Emit(path, deck).error) << path;
    }
}

TEST_F(MatchesTest, PassesPlaysOnInTimeForBoth)
{
    PlainClient first(server), second(server);
    const std::string match = StartMatch(first, second);
    const std::string card = Text(DeckOf(first).at("cards").at(0).at("id"));

    clock.Advance(10); // tick 300
    const auto late = Json::Read<KrelMatchAction>(first.Emit("/match/act", Play(match, card, 100)).result);
    const auto early = Json::Read<KrelMatchAction>(first.Emit("/match/act", Play(match, card, 400)).result);
    EXPECT_GT(late.command->spawnTick + late.command->spawnDelay, 300);
    EXPECT_EQ(early.command->spawnTick, 400);
    EXPECT_EQ(early.command->level, 1);
    EXPECT_EQ(late.command->slot, 0);
    EXPECT_EQ(early.lastActionId, late.actionId);
    const auto answer = Json::Read<KrelMatchAction>(second.Emit("/match/act", Play(match, card, 500)).result);
    EXPECT_EQ(answer.lastActionId.value_or(""), ""); // the player's own first
    EXPECT_EQ(answer.command->slot, 1);

    for (const KrelMatchAction& played : {late, early})
        EXPECT_TRUE(Json::Equal(Json::Read<KrelMatchAction>(second.Await("pvpAction").payload), played));
    const auto all =
        Json::Read<GetMatchCommandsResponse>(second.Post("/match/get-match-commands", {{"match_id", match}}).result);
    EXPECT_EQ(all.useCardCommands.size(), 3u);

    EXPECT_EQ(first.Emit("/match/act", Play(match, "card_of_others", 400)).error->statusCode, 400);
    EXPECT_EQ(first.Emit("/match/act", Play(match, card, 1'000'000)).error->statusCode, 400);
    EXPECT_TRUE(PlainClient(server).Emit("/match/act", Play(match, card, 400)).error);

    const std::string ability = Text(DeckOf(first).at("specials").at(0).at("id"));
    EXPECT_FALSE(first.Emit("/match/act", Play(match, ability, 500)).error);
    EXPECT_FALSE(second.Emit("/match/act", Play(match, ability, 500)).error);
    EXPECT_TRUE(first.Emit("/match/act", Play(match, ability, 900)).error) << "it serves once in a match";
}

TEST_F(MatchesTest, GoesOnWhileTheClockIsSet)
{
    PlainClient first(server), second(server);
    const std::string match = StartMatch(first, second);
    const std::string card = Text(DeckOf(first).at("cards").at(0).at("id"));
    clock.Advance(10); // tick 300
    for (const double change : {-3600.0, 7200.0}) {
        clock.SetUtcTime(clock.UtcTime() + change);
        const auto played = Json::Read<KrelMatchAction>(first.Emit("/match/act", Play(match, card, 310)).result);
        ASSERT_TRUE(played.command) << change;
        EXPECT_EQ(played.command->spawnTick, 310) << change;
        const auto running = Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result);
        EXPECT_NEAR(running.startTimestamp, (clock.UtcTime() - 10) * 1000, 1) << change;
    }
}

TEST_F(MatchesTest, LeadsAPlayerBackIntoTheirMatch)
{
    PlainClient first(server), second(server);
    for (PlainClient* client : {&first, &second})
        client->Emit("/match/request", DeckOf(*client));
    const std::string match = AwaitMatch(first).matchId;
    const auto missed = second.Await("matchFound"); // never acknowledged
    first.Emit("/match/ready", {{"match_id", match}});

    const auto found = Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result);
    EXPECT_EQ(found.matchId, match) << "it is theirs before it has begun";
    EXPECT_EQ(found.startTimestamp, 0);

    // Whoever is ready doesn't wait for them.
    second.CloseSocket();
    EXPECT_EQ(Text(first.Await("oppDisconnected").payload.at("match_id")), match);
    ASSERT_TRUE(first.HasReceived("startGame"));
    second.OpenSocket();
    EXPECT_EQ(second.Await("matchFound").id, missed.id);
    EXPECT_EQ(Text(first.Await("oppReconnected").payload.at("match_id")), match);

    second.Emit("/match/ready", {{"match_id", match}});
    const auto start = Json::Read<StartGameMessage>(first.Await("startGame").payload);
    const auto running = Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result);
    EXPECT_EQ(running.matchId, match);
    EXPECT_EQ(running.startTimestamp, start.startTimestampMs);
    EXPECT_TRUE(PlainClient(server).Get("/match/reconnect?match_id=").result.is_null());
}

TEST_F(MatchesTest, StartsWithoutAPlayerWhoIsntReady)
{
    PlainClient first(server), second(server);
    for (PlainClient* client : {&first, &second})
        client->Emit("/match/request", DeckOf(*client));
    const std::string match = AwaitMatch(first).matchId;
    const auto ready = Json::Read<StartGameMessage>(first.Emit("/match/ready", {{"match_id", match}}).result);
    EXPECT_FALSE(first.HasReceived("startGame"));
    clock.Advance(9.9);
    EXPECT_EQ(Json::Read<StartGameMessage>(first.Await("startGame").payload).startTimestampMs, ready.startTimestampMs);
}

TEST_F(MatchesTest, GivesTheLonelyABot)
{
    PlainClient client(server);
    client.Emit("/match/request", DeckOf(client));
    clock.Advance(4);
    EXPECT_FALSE(client.HasReceived("matchFound"));
    clock.Advance(2);
    const auto match = AwaitMatch(client);
    EXPECT_TRUE(match.isAsync);
    EXPECT_EQ(match.opponent.cards.size(), 8u);

    Json::Value report = Report(match.matchId, 1, 3, 0, 0);
    EXPECT_TRUE(client.Emit("/match/complete", report).error) << "it has just been found";
    EndWithoutAFight();
    report.as_object()["game_data"] = RecordOfAttacks(match);
    const auto reply = client.Emit("/match/complete", report);
    EXPECT_GT(Json::Read<PVPMatchCompleteResponse>(reply.result).trophyDelta, 0);
    EXPECT_GT(SpellsCast(client), 0) << "also against the bot, whose plays the server doesn't see";

    const auto wanted = client.Emit("/match/request", DeckOf(client));
    EXPECT_TRUE(client.Emit("/match/cancel", {{"m_req_id", "an earlier one"}}).error);
    EXPECT_FALSE(client.Emit("/match/cancel", wanted.result).error);
    clock.Advance(60);
    EXPECT_FALSE(client.HasReceived("matchFound"));
    client.Post("/match/request/train", DeckOf(client));
    EXPECT_TRUE(AwaitMatch(client).isAsync);
    // With old game data they would see another battle than their opponent.
    EXPECT_EQ(client.Emit("/match/request", DeckOf(client), {{"tzor-data-version", "old"}}).error->statusCode, 480);
}

TEST_F(MatchesTest, ABotPlaysAsAnInhabitantOfThePlayersRank)
{
    GameServer inhabited({.contentFolder = SourcePath("content"), .inhabited = true});
    ASSERT_EQ(inhabited.Start(), "");
    PlainClient client(inhabited);
    inhabited.Edit(client.id, [](Server::Account& account) { account.stat.Change().trophies = 1000; });
    client.Post("/match/request/train", DeckOf(client));
    const KrelPlayerInfo rival = AwaitMatch(client).opponent;
    EXPECT_NEAR(rival.trophies, 1000, 100);
    EXPECT_EQ(std::ranges::max(rival.cards, {}, [](const auto& card) { return card->level; })->level, 3)
        << "their cards have grown, too";
    EXPECT_FALSE(client.Post("/user/loadout", {{"nickname", rival.nickname}}).error) << rival.nickname;
}

TEST_F(MatchesTest, TheNextRivalIsAnotherOneWithOtherCardsAndTheLastOneHasLostTrophies)
{
    GameServer inhabited({.contentFolder = SourcePath("content"), .inhabited = true});
    ASSERT_EQ(inhabited.Start(), "");
    PlainClient client(inhabited);
    inhabited.Edit(client.id, [](Server::Account& account) {
        account.stat.Change().league = 1;
        account.stat.Change().totalWins = 3; // all lessons
    });
    std::set<std::string> met;
    std::set<std::set<std::string>> decks;
    std::set<std::string> lastDeck;
    for (int battle = 0; battle < 10; ++battle) {
        client.Emit("/match/request", DeckOf(client));
        clock.Advance(6);
        const auto match = AwaitMatch(client);
        EXPECT_TRUE(met.insert(match.opponent.nickname).second) << match.opponent.nickname << " in battle " << battle;
        std::set<std::string> deck;
        for (const auto& card : match.opponent.cards)
            deck.insert(card->id);
        EXPECT_NE(std::exchange(lastDeck, deck), deck) << "in battle " << battle;
        decks.insert(deck);
        EndWithoutAFight();
        Json::Value report = Report(match.matchId, 1, 3, 0, 0);
        report.as_object()["game_data"] = RecordOfAttacks(match);
        const auto reply = client.Emit("/match/complete", report);
        ASSERT_GT(Json::Read<PVPMatchCompleteResponse>(reply.result).trophyDelta, 0);
        const auto profile = client.Post("/user/loadout", {{"nickname", match.opponent.nickname}}).result;
        EXPECT_LT(Json::Read<UserProfileResponse>(profile).stat.trophies, match.opponent.trophies);
    }
    EXPECT_GE(decks.size(), 4u);
}

TEST_F(MatchesTest, PaysForTheMatchAsItWas)
{
    PlainClient winner(server), loser(server);
    const std::string match = StartMatch(winner, loser);
    const auto claim = [&](PlainClient& client) { return client.Emit("/match/complete", Report(match, 1, 3, 0, 0)); };
    const auto favourite = [&] {
        std::string name;
        server.Edit(winner.id, [&](const Server::Account& account) { name = account.user->nickname.value_or(""); });
        return Json::Read<UserProfileResponse>(loser.Get("/user/loadout?nickname=" + name).result).favoriteCard;
    };
    EXPECT_EQ(favourite(), "");
    EXPECT_TRUE(claim(loser).error->retriable) << "the match has only begun";
    winner.Post("/match/emote", {{"match_id", match}, {"emote_id", "id_laugh"}});
    server.Edit(winner.id, [](auto& account) { account.stat.Change().trophies = 395; });
    server.Edit(loser.id, [](auto& account) {
        account.stat.Change().trophies = 400;
        account.stat.Change().league = 2;
    });
    WinMatch(winner, match);
    Json::Value forged = Report(match, 1, 3, 1, 4000);
    forged.as_object()["stars"] = 2;
    EXPECT_EQ(winner.Emit("/match/complete", forged).error->statusCode, 400);

    const auto lost = Json::Read<PVPMatchCompleteResponse>(claim(loser).result);
    EXPECT_FALSE(lost.dropsRewarded);
    EXPECT_EQ(lost.starsReceived, 0);
    EXPECT_EQ(loser.Get("/stats").result.at("league"), 2) << "a league is kept a little below its beginning";
    const auto won = claim(winner);
    const auto paid = Json::Read<PVPMatchCompleteResponse>(won.result);
    EXPECT_TRUE(paid.dropsRewarded);
    EXPECT_GT(paid.trophyDelta, 0);
    EXPECT_EQ(won.envelope.at("stat").at("total_wins"), 1);
    EXPECT_TRUE(won.envelope.as_object().contains("inventory"));
    EXPECT_EQ(won.envelope.at("stat").at("league"), 2);
    EXPECT_GT(SpellsCast(winner), 0);
    EXPECT_NE(favourite(), "");
    EXPECT_THAT(Json::ToText(won.envelope.at("cards")), testing::HasSubstr("card_tower_briar"));
    ASSERT_EQ(server.Verdicts().size(), 1u);
    EXPECT_FALSE(server.Verdicts()[0].agreed);

    // A second report pays nothing more.
    EXPECT_FALSE(claim(winner).envelope.as_object().contains("stat"));

    const auto history = Json::Read<GetUserReplaysResponse>(loser.Get("/match/history").result);
    ASSERT_EQ(history.matches.size(), 1u);
    EXPECT_EQ(history.matches[0].opponentScore, paid.starsReceived);
    const auto replay = Json::Read<GetMatchReplayResponse>(
        loser.Post("/match/replay", {{"match_id", match}, {"opponent_team", false}, {"debug", false}}).result);
    EXPECT_EQ(Json::Parse<KrelData>(replay.gameData).matchId, match);
    const auto emote = Json::Read<Simulation::PlayEmoteAISystemCommand>(replay.commands.back());
    EXPECT_EQ(emote.emoteObj, R"({"EmoteId":"id_laugh","IsPlayer":false})");
}

TEST_F(MatchesTest, CountsForWhoeverLeavesBeforeItsEnd)
{
    PlainClient winner(server), loser(server);
    const auto trophies = [](PlainClient& client) { return client.Get("/stats").result.at("trophies").as_int64(); };
    server.Edit(loser.id, [](Server::Account& account) {
        account.stat.Change().trophies = 310;
        account.stat.Change().league = 2;
    });
    const std::string match = StartMatch(winner, loser);
    WinMatch(winner, match);
    ASSERT_FALSE(winner.Emit("/match/complete", Report(match, 1, 3, 0, 0)).error);
    EXPECT_EQ(trophies(loser), 310) << "they may still come back";
    clock.Advance(900);
    EXPECT_EQ(trophies(loser), 290);
    EXPECT_EQ(loser.Get("/stats").result.at("league"), 1);
    EXPECT_FALSE(loser.Emit("/match/complete", Report(match, 0, 0, 3, 0)).error);
    EXPECT_EQ(trophies(loser), 290) << "once is enough";

    const std::string second = StartMatch(winner, loser);
    WinMatch(winner, second);
    ASSERT_FALSE(winner.Emit("/match/complete", Report(second, 1, 3, 0, 0)).error);
    loser.Post("/match/request/train", DeckOf(loser));
    AwaitMatch(loser);
    EXPECT_EQ(trophies(loser), 270) << "whoever plays the next match doesn't come back";
}

TEST_F(MatchesTest, GoesOnWhenItsResultCouldNotBeStored)
{
    const Trevane::TemporaryFolder folder;
    const auto disk = folder.path / "disk", unmounted = folder.path / "unmounted";
    std::filesystem::create_directory(disk);
    GameServer stored({.storeFile = disk / "players.db", .saveSeconds = 1e9, .contentFolder = SourcePath("content")});
    ASSERT_EQ(stored.Start(), "");
    PlainClient first(stored), second(stored);
    const std::string match = StartMatch(first, second);
    EndWithoutAFight();
    const auto report = [&] { return first.Emit("/match/complete", Report(match, 2, 0, 0, 0)).error; };
    const auto start = [&] {
        return Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result).startTimestamp;
    };
    const double before = start();

    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{.rlim_cur = 1000, .rlim_max = limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_EQ(report().value().statusCode, 503);
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_NEAR(start(), before, 1);

    std::filesystem::rename(disk, unmounted);
    EXPECT_EQ(report().value().statusCode, 503);
    std::filesystem::rename(unmounted, disk);
    EXPECT_FALSE(report()) << "the disk is back";
}

TEST_F(MatchesTest, NobodyCanUseUpTheOpponentsPlays)
{
    PlainClient cheat(server), honest(server);
    const std::string match = StartMatch(cheat, honest);
    const std::string card = Text(DeckOf(cheat).at("cards").at(0).at("id"));
    int accepted = 0;
    while (accepted < 5000 && !cheat.Emit("/match/act", Play(match, card, 0)).error)
        ++accepted;
    EXPECT_LT(accepted, 1000);
    EXPECT_FALSE(honest.Emit("/match/act", Play(match, card, 0)).error);
}

TEST_F(MatchesTest, AnOversizedRecordIsNotKeptAsAReplay)
{
    PlainClient winner(server), loser(server);
    const std::string match = StartMatch(winner, loser);
    EndWithoutAFight();
    Json::Value report = Report(match, 1, 3, 1, 4000);
    report.as_object()["game_data"] = std::string(600 * 1024, ' ');
    ASSERT_FALSE(winner.Emit("/match/complete", report).error);
    EXPECT_TRUE(Json::Read<GetMatchReplayResponse>(winner.Post("/match/replay", {{"match_id", match}}).result)
                    .gameData.empty());
}

TEST_F(MatchesTest, AReplayOutlivesTheServerButNotTheRules)
{
    const Trevane::TemporaryFolder folder;
    const GameServer::Settings stored{.storeFile = folder.path / "players.db", .contentFolder = SourcePath("content")};
    std::string match, player, token;
    {
        GameServer earlier(stored);
        ASSERT_EQ(earlier.Start(), "");
        PlainClient winner(earlier), loser(earlier);
        match = StartMatch(winner, loser);
        EndWithoutAFight();
        winner.Emit("/match/complete", Report(match, 1, 3, 1, 4000));
        player = winner.id;
        token = winner.token;
    }
    GameServer later(stored);
    ASSERT_EQ(later.Start(), "");
    PlainClient client(later.Address());
    client.token = token;
    const auto gameData = [&] {
        return Json::Read<GetMatchReplayResponse>(client.Post("/match/replay", {{"match_id", match}}).result).gameData;
    };
    const auto share = [&] {
        return client.Post("/guild/share-replay", {{"message", "Look"}, {"match_data", {{"id", match}}}});
    };
    client.Post("/guild", {{"name", "Fern"}});
    EXPECT_EQ(Json::Parse<KrelData>(gameData()).matchId, match);
    EXPECT_FALSE(share().error);

    later.Edit(player, [](Server::Account& account) { account.matches.front().gameplayDataVersion = "older"; });
    EXPECT_EQ(gameData(), "");
    EXPECT_TRUE(share().error);
}

// Its clients reconnect by themselves, and know nothing of the restart.
TEST_F(MatchesTest, GoesOnAfterTheServerHasStartedAgain)
{
    const Trevane::TemporaryFolder folder;
    GameServer restarting({.storeFile = folder.path / "players.db",
                           .contentFolder = SourcePath("content"),
                           .onNewAccount = [](Server::Account& account) { account.stat.Change().league = 1; }});
    ASSERT_EQ(restarting.Start(), "");
    PlainClient first(restarting), second(restarting), lonely(restarting);
    const std::string match = StartMatch(first, second);
    const std::string card = Text(DeckOf(first).at("cards").at(0).at("id"));
    EXPECT_EQ(first.Emit("/match/act", Play(match, card, 100)).result.at("action_id"), "1");
    lonely.Emit("/match/request/fte", DeckOf(lonely));
    const std::string lesson = AwaitMatch(lonely).matchId;
    lonely.Emit("/match/ready", {{"match_id", lesson}});
    PlainClient ready(restarting), unready(restarting);
    for (PlainClient* client : {&ready, &unready})
        client->Emit("/match/request", DeckOf(*client));
    ready.Emit("/match/ready", {{"match_id", AwaitMatch(ready).matchId}});
    clock.Advance(7);

    ASSERT_EQ(restarting.Start(), "");
    for (PlainClient* client : {&first, &second, &lonely, &ready})
        client->OpenSocket();
    EXPECT_FALSE(ready.HasReceived("startGame"));
    clock.Advance(2);
    EXPECT_TRUE(ready.HasReceived("startGame")) << "nobody waits longer for the other";
    const auto play = second.Emit("/match/act", Play(match, card, 0));
    EXPECT_EQ(play.result.at("action_id"), "2");
    EXPECT_GE(play.result.at("command").at("spawn_tick").as_int64(), 38) << "the match's time has gone on";
    EXPECT_EQ(Text(first.Await("pvpAction").payload.at("action_id")), "2");
    const auto known =
        Json::Read<GetMatchCommandsResponse>(first.Post("/match/get-match-commands", {{"match_id", match}}).result);
    EXPECT_EQ(known.useCardCommands.size(), 2u);

    EndWithoutAFight();
    const auto counts = [](PlainClient& client, const std::string& match) {
        return client.Emit("/match/complete", Report(match, 2, 0, 0, 7200)).envelope.as_object().contains("inventory");
    };
    EXPECT_TRUE(counts(first, match));
    ASSERT_EQ(restarting.Start(), "");
    second.OpenSocket();
    EXPECT_TRUE(counts(second, match));
    lonely.OpenSocket();
    EXPECT_TRUE(counts(lonely, lesson));
}

TEST_F(MatchesTest, ComputesAMatchAgain)
{
    PlainClient client(server);
    client.Post("/match/request/train", DeckOf(client));
    const auto found = AwaitMatch(client);

    KrelData record{.matchId = found.matchId, .player = found.pc, .opponent = found.opponent};
    auto& commands = record.serializedCommands.emplace();
    for (int slot : {0, 1})
        for (int objective : {4, 2, 1}) {
            auto tower = std::make_shared<Simulation::CreateTowerAISystemCommand>();
            tower->slot = slot;
            tower->level = 1;
            tower->objectiveIndex = objective;
            tower->cardId = objective == 4 ? "card_tower_king" : "card_tower_arena";
            commands.push_back(tower);
        }
    Json::Value report = Report(found.matchId, 2, 0, 0, 7200);
    report.as_object()["game_data"] = Json::WriteText(record);
    EXPECT_FALSE(client.Emit("/match/complete", report).error);

    const auto result = Json::Read<MatchSimResult>(client.Post("/match/sim", {{"match_id", found.matchId}}).result);
    EXPECT_EQ(result.lastTick, (180 + 60) * 30); // nobody has attacked
    EXPECT_GE(result.hashes.size(), 7200u);
    EXPECT_NE(result.hashes.at(10), "");
    const Json::Value range{{"match_id", found.matchId}, {"start_at_tick", 5}, {"end_at_tick", 9}};
    EXPECT_EQ(Json::Read<MatchSimResult>(client.Post("/match/sim-snapshots", range).result).snapshots.size(), 5u);
    const Json::Value all{{"match_id", found.matchId}, {"start_at_tick", 0}, {"end_at_tick", 9000}};
    EXPECT_TRUE(client.Post("/match/sim-snapshots", all).error);
}

TEST_F(MatchesTest, LetsOthersWatchAndCheer)
{
    PlainClient first(server), second(server), spectator(server);
    const std::string match = StartMatch(first, second);
    const std::string card = Text(DeckOf(first).at("cards").at(0).at("id"));
    first.Emit("/match/act", Play(match, card, 100));

    const auto watched =
        Json::Read<SpectateMatchResponse>(spectator.Emit("/match/spectate", {{"nickname", second.id}}).result);
    EXPECT_EQ(watched.match->matchId, match);
    EXPECT_EQ(watched.slot, 1);
    EXPECT_EQ(watched.useCardCommands->size(), 1u);
    EXPECT_EQ(first.Await("/match/message").payload.at("spectators"), 1);
    first.Emit("/match/rejoin-match", {{"match_id", match}, {"spectate", false}});
    EXPECT_EQ(first.Await("/match/message").payload.at("spectators"), 1) << "a client that starts again knows none";

    second.Emit("/match/act", Play(match, card, 100));
    EXPECT_EQ(Text(spectator.Await("/spectate/match-action").payload.at("action_id")), "2");
    spectator.Post("/match/cheer", {{"match_id", match}, {"slot", 1}});
    EXPECT_EQ(first.Await("/match/message").payload.at("type"), 3);
    first.Post("/match/emote", {{"match_id", match}, {"emote_id", "id_laugh"}, {"slot", 1}});
    const auto emote = [&] {
        while (true)
            if (auto push = second.Await("/match/message"); push.payload.at("type") == 1)
                return push.payload;
    }();
    EXPECT_EQ(emote.at("slot"), 0);

    StartMatch(first, second);
    while (first.HasReceived("/match/message"))
        first.Await("/match/message");
    spectator.Emit("/match/leave-spectate", {{"match_id", match}});
    EXPECT_FALSE(first.HasReceived("/match/message")) << "nobody has watched this match";
    EXPECT_EQ(spectator.Emit("/match/spectate", {{"nickname", spectator.id}}).error->statusCode, 404);
}

TEST_F(MatchesTest, TellsTheGuildWhoIsInAMatch)
{
    PlainClient first(server), second(server), third(server), member(server);
    server.Edit(member.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    const auto founded = member.Post("/guild", {{"name", "Fern"}});
    first.Post("/guild/join", {{"guild", founded.result.at("guild").at("_id")}});
    const auto status = [&] { return member.Await("/guild/member-match-status").payload.at("status"); };

    const std::string match = StartMatch(first, second);
    EXPECT_EQ(status(), 1);
    EndWithoutAFight();
    first.Emit("/match/complete", Report(match, 1, 3, 0, 4000)); // the second never does
    EXPECT_EQ(status(), 0);
    clock.Advance(360);
    StartMatch(first, third);
    EXPECT_EQ(status(), 1);
    clock.Advance(400); // the server gives the old match up
    EXPECT_EQ(status(), 1);
}

TEST_F(MatchesTest, PassesAConnectionCheckOnBetweenThePlayersOnly)
{
    PlainClient first(server), second(server), stranger(server);
    const std::string match = StartMatch(first, second);
    first.Post("/match/checkConnection", {{"match_id", match}});
    EXPECT_EQ(Text(second.Await("checkConnection").payload.at("match_id")), match);
    second.Post("/match/connectionVerified", {{"match_id", match}});
    EXPECT_EQ(Text(first.Await("connectionVerified").payload.at("match_id")), match);
    EXPECT_TRUE(stranger.Post("/match/checkConnection", {{"match_id", match}}).error);
}

TEST_F(MatchesTest, ArrangesRevengeByCode)
{
    PlainClient first(server), second(server);
    const std::string match = StartMatch(first, second);
    first.Emit("/match/revenge", {{"match_id", match}, {"message", "REQUEST_REVENGE"}});
    EXPECT_EQ(Text(first.Await("revengeMessage").payload.at("message")), "REQUEST_REVENGE");
    EXPECT_EQ(Text(second.Await("revengeMessage").payload.at("message")), "REQUEST_REVENGE");
    const std::string code = Text(first.Post("/match/direct/request", {{"selected_deck", 1}}).result.at("match_code"));
    EXPECT_TRUE(second.Post("/match/direct/accept", {{"match_code", "guessed"}, {"selected_deck", 0}}).error);
    EXPECT_FALSE(second.Post("/match/direct/accept", {{"match_code", code}, {"selected_deck", 0}}).error);
    EXPECT_EQ(AwaitMatch(first).matchId, AwaitMatch(second).matchId);
    EXPECT_TRUE(second.Post("/match/direct/accept", {{"match_code", code}, {"selected_deck", 0}}).error);
}
