/*
 * Takes clients through whole matches against a running server: they ask for a rival, get ready,
 * play cards, report the result and look at rewards, history and replays. Requests and pushed
 * messages both pass through the plain clients, and a push is awaited by its name. Time moves only
 * when a test advances the clock, which decides when bots step in, abilities charge and absent
 * players lose. Tests about storage, restarts or inhabitants start a server of their own, while
 * the others share the fixture's.
 */
#include "MatchesTest.h"
#include "model/player/Quest.h"
#include "support/FullDisk.h"
#include "support/TemporaryFolder.h"

#include "model/player/Profile.h"

#include <gmock/gmock.h>

TEST_F(MatchesTest, BringsTwoPlayersTogetherAlikeForBoth)
{
    PlainClient first(server), second(server);
    // Only the second player is raised to level 4, so the levels of the towers show whose they
    // are.
    server.Edit(second.id, [](Server::Account& account) { account.stat.Change().level = 4; });
    const auto request = first.Emit("/match/request", DeckOf(first));
    second.Emit("/match/request", DeckOf(second));
    const auto mine = AwaitMatch(first), theirs = AwaitMatch(second);

    // The id in the reply to the request comes back in the match, which lets a client tell which
    // request was answered.
    EXPECT_EQ(mine.pc.requestId, Text(request.result.at("m_req_id")));
    EXPECT_EQ(mine.matchId, theirs.matchId);
    EXPECT_EQ(mine.seed, theirs.seed);
    EXPECT_EQ(mine.gameMode, "REGULAR");
    EXPECT_FALSE(mine.isAsync);
    // Each client sees itself as pc and the other as opponent, so the same player is compared here
    // from both sides.
    EXPECT_EQ(mine.pc.slot, theirs.opponent.slot);
    EXPECT_EQ(theirs.pc.slot, mine.opponent.slot);
    EXPECT_TRUE(Json::Equal(mine.pc.cards, theirs.opponent.cards));
    // The server sets the levels of cards. Towers have the player's level.
    EXPECT_EQ(mine.pc.cards.at(0)->level, 1);
    // The elements are read by index below, so a list that is too short must end the test here.
    ASSERT_GE(mine.opponent.towers.size(), 2u);
    EXPECT_EQ(mine.opponent.towers[0]->level, 4);
    EXPECT_EQ(theirs.pc.towers[0]->level, 4);
}

TEST_F(MatchesTest, IsPlayedOnlyWithDecksThatCouldBeStored)
{
    PlainClient client(server);
    const Json::Value deck = DeckOf(client);
    // Changes one entry in a fresh copy of the valid deck. Each forged deck thus has a single
    // fault, and a refusal can't come from another one.
    const auto changed = [&](const char* list, size_t slot, const Json::Value& card) {
        Json::Value other = deck;
        other.at(list).as_array().at(slot) = card;
        return other;
    };
    Json::Value small = deck;
    small.at("cards").as_array().pop_back();
    // The first entry of "tower" is the king and the second an ordinary tower. The decks below put
    // them in each other's places.
    const Json::Value tower = deck.at("tower").at(1), king = deck.at("tower").at(0), card = deck.at("cards").at(0);
    const std::map<std::string, Json::Value> decks{
        {"seven cards", small},
        {"a tower as a card", changed("cards", 3, tower)},
        {"an ability as a card", changed("cards", 3, deck.at("specials").at(0))},
        {"a card that comes twice", changed("cards", 3, card)},
        {"a card of others", changed("cards", 3, {{"id", "card_mirror_pool"}, {"level", 1}, {"acc", 0}})},
        {"a card as a tower", changed("tower", 1, card)},
        {"a second king", changed("tower", 1, king)},
        {"no king", changed("tower", 0, tower)},
        {"a card as an ability", changed("specials", 0, card)},
    };
    // Each way into a match has to check the deck itself, or a forged one could slip in through
    // training or the first lesson.
    for (const char* path : {"/match/request", "/match/request/fte", "/match/request/train", "/match/request/async"}) {
        for (const auto& [fault, forged] : decks)
            EXPECT_TRUE(client.Emit(path, forged).error) << path << " with " << fault;
        // The untouched deck passes on the same path, so the refusals above were due to the
        // faults. It also shows that they don't keep the client from asking again.
        EXPECT_FALSE(client.Emit(path, deck).error) << path;
    }
}

TEST_F(MatchesTest, PassesPlaysOnInTimeForBoth)
{
    PlainClient first(server), second(server);
    const std::string match = StartMatch(first, second);
    // The hand is taken once, before any play. Its entries are therefore used up one after the
    // other below.
    const auto hand = HandOf(first);

    clock.Advance(10); // tick 300
    // Tick 100 has passed by now, at tick 300, so the server moves the play to a later one. The
    // next play asks for tick 400, which lies ahead, and keeps it.
    const auto late = Json::Read<KrelMatchAction>(first.Emit("/match/act", Play(match, hand[0], 100)).result);
    const auto early = Json::Read<KrelMatchAction>(first.Emit("/match/act", Play(match, hand[1], 400)).result);
    EXPECT_GT(late.command->tick, 320) << "the opponent sees it coming";
    EXPECT_EQ(early.command->spawnTick, 400);
    EXPECT_EQ(early.command->level, 1);
    EXPECT_EQ(late.command->slot, 0);
    // Each play names the one before it by the same player, which lets a client notice a gap.
    EXPECT_EQ(early.lastActionId, late.actionId);
    const auto answer =
        Json::Read<KrelMatchAction>(second.Emit("/match/act", Play(match, HandOf(second)[0], 500)).result);
    EXPECT_EQ(answer.lastActionId.value_or(""), ""); // it is the player's first play
    EXPECT_EQ(answer.command->slot, 1);

    // The opponent gets the very commands that the sender got as replies, in the same order. Both
    // simulations depend on equal ticks and levels.
    for (const KrelMatchAction& played : {late, early})
        EXPECT_TRUE(Json::Equal(Json::Read<KrelMatchAction>(second.Await("pvpAction").payload), played));
    const auto all =
        Json::Read<GetMatchCommandsResponse>(second.Post("/match/get-match-commands", {{"match_id", match}}).result);
    EXPECT_EQ(all.useCardCommands.size(), 3u);

    // The refusals below have different reasons: a card that isn't the player's, one that was just
    // played, a tick much too far ahead, and a sender who isn't in the match.
    EXPECT_EQ(first.Emit("/match/act", Play(match, "card_of_others", 400)).error->statusCode, 400);
    EXPECT_EQ(first.Emit("/match/act", Play(match, hand[0], 400)).error->statusCode, 400) << "it is in hand no more";
    EXPECT_EQ(first.Emit("/match/act", Play(match, hand[2], 1'000'000)).error->statusCode, 400);
    EXPECT_TRUE(PlainClient(server).Emit("/match/act", Play(match, hand[2], 400)).error);

    const std::string ability = Text(DeckOf(first).at("specials").at(0).at("id"));
    // This makes 30 seconds, or tick 900. The ability is refused for tick 1810 and accepted for
    // 1820, so what counts is the tick asked for, not the present one.
    clock.Advance(20);
    EXPECT_TRUE(first.Emit("/match/act", Play(match, ability, 1810)).error) << "it hasn't charged";
    EXPECT_FALSE(first.Emit("/match/act", Play(match, ability, 1820)).error);
    // The opponent may use the same ability, since its single use is counted for each player
    // separately.
    EXPECT_FALSE(second.Emit("/match/act", Play(match, ability, 1820)).error);
    EXPECT_TRUE(first.Emit("/match/act", Play(match, ability, 1900)).error) << "it serves once in a match";
    second.Emit("/match/leave-room", {{"match_id", match}});
    // This card was refused twice above, for its tick and for its sender, and is still in hand. A
    // refused play uses nothing up.
    EXPECT_FALSE(first.Emit("/match/act", Play(match, hand[2], 1900)).error) << "nobody ends it by going";
}

TEST_F(MatchesTest, GoesOnWhileTheClockIsSet)
{
    PlainClient first(server), second(server);
    const std::string match = StartMatch(first, second);
    // Not const, because each round plays the last card and takes it off. A played card would be
    // refused the second time.
    auto hand = HandOf(first);
    clock.Advance(10); // tick 300
    // The clock goes back an hour and then forward two, so it ends an hour ahead of where it
    // began.
    for (const double change : {-3600.0, 7200.0}) {
        clock.SetUtcTime(clock.UtcTime() + change);
        // At 30 ticks a second, an hour is 108,000 ticks. If the match followed the set clock,
        // tick 310 would be far in the future or long past, and would not be kept as it is.
        const auto played = Json::Read<KrelMatchAction>(first.Emit("/match/act", Play(match, hand.back(), 310)).result);
        hand.pop_back();
        ASSERT_TRUE(played.command) << change;
        EXPECT_EQ(played.command->spawnTick, 310) << change;
        const auto running = Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result);
        // The start is told in the time of the clock as it is set now: 10 seconds ago, in
        // milliseconds. It moves along with each change.
        EXPECT_NEAR(running.startTimestamp, (clock.UtcTime() - 10) * 1000, 1) << change;
    }
}

TEST_F(MatchesTest, LeadsAPlayerBackIntoTheirMatch)
{
    PlainClient first(server), second(server);
    for (PlainClient* client : {&first, &second})
        client->Emit("/match/request", DeckOf(*client));
    const std::string match = AwaitMatch(first).matchId;
    // The message is kept for its id. After the reconnection the same id must come again, which
    // shows that it is the old message and not a new one.
    const auto missed = second.Await("matchFound"); // never acknowledged
    first.Emit("/match/ready", {{"match_id", match}});

    // An empty match_id asks for whatever match the player is in.
    const auto found = Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result);
    EXPECT_EQ(found.matchId, match) << "it is theirs before it has begun";
    // A start of 0 says that the match hasn't begun.
    EXPECT_EQ(found.startTimestamp, 0);

    // A player who is ready doesn't wait for one who never is.
    second.CloseSocket();
    EXPECT_EQ(Text(first.Await("oppDisconnected").payload.at("match_id")), match);
    // The lost connection starts the match for the player who is ready. The clock hasn't been
    // advanced, so this isn't the end of a wait.
    ASSERT_TRUE(first.HasReceived("startGame"));
    second.OpenSocket();
    EXPECT_EQ(second.Await("matchFound").id, missed.id);
    EXPECT_EQ(Text(first.Await("oppReconnected").payload.at("match_id")), match);

    // Getting ready this late doesn't set a new start: the time pushed to the first player is
    // still the one a reconnection returns.
    second.Emit("/match/ready", {{"match_id", match}});
    const auto start = Json::Read<StartGameMessage>(first.Await("startGame").payload);
    const auto running = Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result);
    EXPECT_EQ(running.matchId, match);
    EXPECT_EQ(running.startTimestamp, start.startTimestampMs);
    // A player without a match gets null as the result and not the match of somebody else.
    EXPECT_TRUE(PlainClient(server).Get("/match/reconnect?match_id=").result.is_null());

    // Whoever logs in again asks for their match by themselves. The news of an old one would only lead them astray.
    second.Await("startGame"); // never acknowledged
    second.LogIn();
    second.OpenSocket();
    EXPECT_TRUE(second.HasReceived("startGame"));
    EXPECT_FALSE(second.HasReceived("matchFound"));
}

TEST_F(MatchesTest, StartsWithoutAPlayerWhoIsntReady)
{
    PlainClient first(server), second(server);
    for (PlainClient* client : {&first, &second})
        client->Emit("/match/request", DeckOf(*client));
    const std::string match = AwaitMatch(first).matchId;
    // The reply already names the start, although the other player hasn't answered. The push that
    // follows within 9.9 seconds must carry the same time, or the clients would begin apart.
    const auto ready = Json::Read<StartGameMessage>(first.Emit("/match/ready", {{"match_id", match}}).result);
    EXPECT_FALSE(first.HasReceived("startGame"));
    clock.Advance(9.9);
    EXPECT_EQ(Json::Read<StartGameMessage>(first.Await("startGame").payload).startTimestampMs, ready.startTimestampMs);
}

TEST_F(MatchesTest, GivesTheLonelyABot)
{
    // A named local that lasts until the end of the test. As a temporary it would be gone before
    // the match is found.
    const IdleBot bot;
    PlainClient client(server);
    client.Emit("/match/request", DeckOf(client));
    // Nothing has come after 4 seconds, but a bot has after 6, so the wait for a human ends in
    // between.
    clock.Advance(4);
    EXPECT_FALSE(client.HasReceived("matchFound"));
    clock.Advance(2);
    const auto match = AwaitMatch(client);
    EXPECT_TRUE(match.isAsync);
    EXPECT_EQ(match.opponent.cards.size(), 8u);

    Json::Value report = Report(match.matchId, 1, 3, 0, 0);
    // The same report is refused now and accepted after the attack on the bot, so the difference
    // lies in what has happened in the match.
    EXPECT_TRUE(client.Emit("/match/complete", report).error) << "it has just been found";
    AttackBot(client, match);
    const auto reply = client.Emit("/match/complete", report);
    EXPECT_GT(Json::Read<PVPMatchCompleteResponse>(reply.result).trophyDelta, 0);

    const auto wanted = client.Emit("/match/request", DeckOf(client));
    // The reply to a request is also the body that cancels it. The 60 seconds that follow are ten
    // times the wait that brought a bot above.
    EXPECT_FALSE(client.Emit("/match/cancel", wanted.result).error);
    clock.Advance(60);
    EXPECT_FALSE(client.HasReceived("matchFound"));
    // Training needs no advance of the clock, as its bot comes at once.
    client.Post("/match/request/train", DeckOf(client));
    EXPECT_TRUE(AwaitMatch(client).isAsync);
    // With old game data, this player would see a different battle than their opponent.
    EXPECT_EQ(client.Emit("/match/request", DeckOf(client), {{"tzor-data-version", "old"}}).error->statusCode, 480);
}

TEST_F(MatchesTest, ABotPlaysAsAnInhabitantOfThePlayersRank)
{
    GameServer inhabited({.contentFolder = SourcePath("content"), .inhabited = true});
    ASSERT_EQ(inhabited.Start(), "");
    PlainClient client(inhabited);
    // With 1000 trophies, the player is far enough from the beginning for the rival's rank and
    // cards to show that they were chosen to fit.
    inhabited.Edit(client.id, [](Server::Account& account) { account.stat.Change().trophies = 1000; });
    client.Post("/match/request/train", DeckOf(client));
    const KrelPlayerInfo rival = AwaitMatch(client).opponent;
    EXPECT_NEAR(rival.trophies, 1000, 100);
    // Compares by level and returns the highest card. It is enough that one card has reached level
    // 3 and none has passed it.
    EXPECT_EQ(std::ranges::max(rival.cards, {}, [](const auto& card) { return card->level; })->level, 3)
        << "their cards have grown, too";
    // The rival can be looked up by nickname like any other player.
    EXPECT_FALSE(client.Post("/user/loadout", {{"nickname", rival.nickname}}).error) << rival.nickname;
}

TEST_F(MatchesTest, TheNextRivalIsAnotherOneWithOtherCardsAndTheLastOneHasLostTrophies)
{
    GameServer inhabited({.contentFolder = SourcePath("content"), .inhabited = true});
    ASSERT_EQ(inhabited.Start(), "");
    PlainClient client(inhabited);
    inhabited.Edit(client.id, [](Server::Account& account) {
        account.stat.Change().league = 1;
        account.stat.Change().totalWins = 3; // the tutorial's battles are over
    });
    const IdleBot bot;
    std::set<std::string> met;
    std::set<std::set<std::string>> decks;
    std::set<std::string> lastDeck;
    // Three empty names stand in for earlier rivals. The first battle adds a fourth, so the look
    // at the last four entries stays within the list from the start.
    std::vector<std::string> guilds(3);
    for (int battle = 0; battle < 10; ++battle) {
        client.Emit("/match/request", DeckOf(client));
        clock.Advance(6);
        const auto match = AwaitMatch(client);
        // insert() reports false for a nickname that is already in the set, so a rival who comes
        // again fails here.
        EXPECT_TRUE(met.insert(match.opponent.nickname).second) << match.opponent.nickname << " in battle " << battle;
        const std::string& guild = guilds.emplace_back(match.opponent.guildName);
        // Among the last four rivals, a guild may appear only once, which is the present one. It
        // may come back after three others, and rivals without a guild are left out.
        EXPECT_TRUE(guild.empty() || std::count(guilds.end() - 4, guilds.end(), guild) == 1)
            << guild << " in battle " << battle;
        std::set<std::string> deck;
        for (const auto& card : match.opponent.cards)
            deck.insert(card->id);
        // exchange() stores a copy of the new deck and returns the one before it, so each battle
        // is compared with the last. In the first battle that is the empty set.
        EXPECT_NE(std::exchange(lastDeck, deck), deck) << "in battle " << battle;
        decks.insert(deck);
        AttackBot(client, match);
        const auto reply = client.Emit("/match/complete", Report(match.matchId, 1, 3, 0, 0));
        const auto paid = Json::Read<PVPMatchCompleteResponse>(reply.result);
        ASSERT_GT(paid.trophyDelta, 0);
        // Battles 0 to 3 each end with this drop and fill the four slots. From battle 4 on, it
        // must be missing.
        EXPECT_EQ(paid.drops->back().key.ends_with("_quick_1"), battle < 4) << "then all slots are full";
        // Asked for after the report, so it shows the rival's stored trophies. They must be fewer
        // than those shown when the match was found.
        const auto profile = client.Post("/user/loadout", {{"nickname", match.opponent.nickname}}).result;
        EXPECT_LT(Json::Read<UserProfileResponse>(profile).stat.trophies, match.opponent.trophies);
    }
    // Neighbours that differ aren't enough, as two decks taking turns would pass that. Ten battles
    // need at least five different ones.
    EXPECT_GE(decks.size(), 5u);
    EXPECT_GT(SpellsCast(inhabited, client), 0);
}

TEST_F(MatchesTest, PaysForTheMatchAsItWas)
{
    PlainClient winner(server), loser(server);
    const std::string match = StartMatch(winner, loser);
    // Both players send the very same report. Whatever differs in the replies comes from what the
    // server knows of the match.
    const auto claim = [&](PlainClient& client) { return client.Emit("/match/complete", Report(match, 1, 3, 0, 0)); };
    // Reads the winner's nickname from the account and asks for the profile as the other player,
    // so it checks what others get to see.
    const auto favourite = [&] {
        std::string name;
        server.Edit(winner.id, [&](const Server::Account& account) { name = account.user->nickname.value_or(""); });
        return Json::Read<UserProfileResponse>(loser.Get("/user/loadout?nickname=" + name).result).favoriteCard;
    };
    EXPECT_EQ(favourite(), "");
    // The error is marked as retriable: the report came too early, and the client may send it
    // again.
    EXPECT_TRUE(claim(loser).error->retriable) << "the match has only begun";
    winner.Post("/match/emote", {{"match_id", match}, {"emote_id", "id_laugh"}});
    // The winner stands just below 400 and the loser exactly on it. The victory lifts the one into
    // league 2, while the defeat leaves the other in it.
    server.Edit(winner.id, [](auto& account) { account.stat.Change().trophies = 395; });
    server.Edit(loser.id, [](auto& account) {
        account.stat.Change().trophies = 400;
        account.stat.Change().league = 2;
    });
    WinMatch(winner, match);
    Json::Value forged = Report(match, 1, 3, 1, 4000);
    // Changes one field of a report. The server answers with 400, and the proper claim below is
    // still accepted after that.
    forged.as_object()["stars"] = 2;
    EXPECT_EQ(winner.Emit("/match/complete", forged).error->statusCode, 400);

    // The loser reports first and with the winner's numbers, but gets neither drops nor stars.
    const auto lost = Json::Read<PVPMatchCompleteResponse>(claim(loser).result);
    EXPECT_FALSE(lost.dropsRewarded);
    EXPECT_EQ(lost.starsReceived, 0);
    EXPECT_EQ(loser.Get("/stats").result.at("league"), 2) << "a league is kept a little below its beginning";
    const auto won = claim(winner);
    const auto paid = Json::Read<PVPMatchCompleteResponse>(won.result);
    EXPECT_TRUE(paid.dropsRewarded);
    EXPECT_GT(paid.trophyDelta, 0);
    // The envelope brings the changed parts of the account along with the reply, so the client
    // needs no further request for them.
    EXPECT_EQ(won.envelope.at("stat").at("total_wins"), 1);
    EXPECT_TRUE(won.envelope.as_object().contains("inventory"));
    EXPECT_EQ(won.envelope.at("stat").at("league"), 2);
    EXPECT_GT(SpellsCast(server, winner), 0);
    EXPECT_NE(favourite(), "");
    EXPECT_THAT(Json::ToText(won.envelope.at("cards")), testing::HasSubstr("card_tower_briar"));
    // The match leaves a single verdict, however many reports were sent for it.
    ASSERT_EQ(server.Verdicts().size(), 1u);
    EXPECT_FALSE(server.Verdicts()[0].agreed);

    // A second report pays nothing more.
    EXPECT_FALSE(claim(winner).envelope.as_object().contains("stat"));

    const auto history = Json::Read<GetUserReplaysResponse>(loser.Get("/match/history").result);
    ASSERT_EQ(history.matches.size(), 1u);
    // The history is the loser's, so the winner's stars stand there as the opponent's score.
    EXPECT_EQ(history.matches[0].opponentScore, paid.starsReceived);
    const auto replay = Json::Read<GetMatchReplayResponse>(
        loser.Post("/match/replay", {{"match_id", match}, {"opponent_team", false}, {"debug", false}}).result);
    EXPECT_EQ(Json::Parse<KrelData>(replay.gameData).matchId, match);
    // The emote was sent before the match was won, and it is the last command of the replay.
    // IsPlayer is false here, where the loser asks and the winner sent it.
    const auto emote = Json::Read<Simulation::PlayEmoteAISystemCommand>(replay.commands.back());
    EXPECT_EQ(emote.emoteObj, R"({"EmoteId":"id_laugh","IsPlayer":false})");
}

TEST_F(MatchesTest, ItsPlayersHearOfTheirQuestsThoughAMessageWasLost)
{
    PlainClient winner(server), loser(server);
    // Returns the progress together with the id of the push, since the test needs the id later to
    // acknowledge it.
    const auto awaitWins = [&] {
        const auto push = winner.Await("achievementUpdate");
        const auto log = Json::Read<AchievementsQuestsResponse>(push.payload).quests.at(0);
        const auto* quest = Json::FindRow(log.achievements, "daily_three_wins", &Achievement::id);
        return std::pair(quest->progress, push.id);
    };
    const std::string match = StartMatch(winner, loser);
    WinMatch(winner, match);
    // With the socket closed, the push about the quest can't be delivered. The report therefore
    // goes out by Post.
    winner.CloseSocket();
    ASSERT_FALSE(winner.Post("/match/complete", Report(match, 1, 3, 0, 0)).error);
    winner.OpenSocket();
    // The lost message is made up for after the socket opens again.
    EXPECT_EQ(awaitWins().first, 1);
    EXPECT_FALSE(winner.HasReceived("achievementUpdate")) << "an earlier push would bring old numbers";

    // Raises the progress from 1 to 2 directly in the account. The next push has to bring the new
    // number, not repeat the old one.
    server.Edit(winner.id, [](Server::Account& account) { account.questProgress["daily_three_wins"].Add(); });
    ASSERT_FALSE(winner.Emit("/match/request", DeckOf(winner)).error);
    clock.Advance(3);
    const auto [wins, id] = awaitWins();
    EXPECT_EQ(wins, 2);
    // Once it is acknowledged, the message must not come again, neither after the same 3 seconds
    // nor when the server catches up.
    winner.Emit("/user/ack", {{"_msg_id_", id}});
    clock.Advance(3);
    server.CatchUp();
    EXPECT_FALSE(winner.HasReceived("achievementUpdate"));
}

TEST_F(MatchesTest, CountsForWhoeverLeavesBeforeItsEnd)
{
    PlainClient winner(server), loser(server);
    const auto trophies = [](PlainClient& client) { return client.Get("/stats").result.at("trophies").as_int64(); };
    server.Edit(loser.id, [](Server::Account& account) {
        // League 2 with 310 trophies: a defeat costs 20 here, and at 290 the player falls back to
        // league 1.
        account.stat.Change().trophies = 310;
        account.stat.Change().league = 2;
    });
    // A match offers revenge as long as it isn't marked as a one-time match. The loser's
    // reconnection tells which it is.
    const auto offersRevenge = [&] {
        return !Json::Read<KrelMatchFoundResponse>(loser.Get("/match/reconnect?match_id=").result).oneTimeMatch;
    };
    const std::string match = StartMatch(winner, loser);
    WinMatch(winner, match);
    EXPECT_TRUE(offersRevenge()) << "both may still see the end";
    ASSERT_FALSE(winner.Emit("/match/complete", Report(match, 1, 3, 0, 0)).error);
    EXPECT_EQ(trophies(loser), 310) << "they may still come back";
    EXPECT_FALSE(offersRevenge());
    // After 900 seconds without a report, the absent player's defeat is counted: 310 becomes 290.
    clock.Advance(900);
    EXPECT_EQ(trophies(loser), 290);
    EXPECT_FALSE(offersRevenge());
    EXPECT_EQ(loser.Get("/stats").result.at("league"), 1);
    // The late report is accepted without an error but takes nothing more, as the defeat has been
    // counted already.
    EXPECT_FALSE(loser.Emit("/match/complete", Report(match, 0, 0, 3, 0)).error);
    EXPECT_EQ(trophies(loser), 290) << "once is enough";

    const std::string second = StartMatch(winner, loser);
    WinMatch(winner, second);
    ASSERT_FALSE(winner.Emit("/match/complete", Report(second, 1, 3, 0, 0)).error);
    // The clock stands still here. It is the next match that settles the old one and brings 290
    // down to 270.
    loser.Post("/match/request/train", DeckOf(loser));
    AwaitMatch(loser);
    EXPECT_EQ(trophies(loser), 270) << "whoever plays the next match doesn't come back";

    const std::string third = StartMatch(winner, loser);
    const int64_t before = trophies(winner);
    // Nobody reports this match. When the time is up, the server settles it for both from what it
    // has seen, and the loser goes from 270 to 250.
    WinMatch(winner, third);
    clock.Advance(900);
    server.CatchUp();
    EXPECT_EQ(trophies(winner), before + 30) << "both may be away at its end";
    EXPECT_EQ(trophies(loser), 250);
}

TEST_F(MatchesTest, GoesOnWhenItsResultCouldNotBeStored)
{
    // Declared before the server, so the folder outlives it and the server can still close its
    // file there.
    const Trevane::TemporaryFolder folder;
    const auto disk = folder.path / "disk", unmounted = folder.path / "unmounted";
    std::filesystem::create_directory(disk);
    // A save interval of 1e9 seconds is more than 31 years, so no regular save comes due in
    // between. No wait for an opponent is needed either.
    GameServer stored({.storeFile = disk / "players.db",
                       .saveSeconds = 1e9,
                       .contentFolder = SourcePath("content"),
                       .secondsUntilOpponent = 0});
    ASSERT_EQ(stored.Start(), "");
    PlainClient first(stored), second(stored);
    const std::string match = StartMatch(first, second);
    EndWithoutAFight();
    const auto report = [&] { return first.Emit("/match/complete", Report(match, 2, 0, 0, 0)).error; };
    // Asks the second player's side for the start, which tells whether the match is still running
    // after a failed report.
    const auto start = [&] {
        return Json::Read<KrelMatchFoundResponse>(second.Get("/match/reconnect?match_id=").result).startTimestamp;
    };
    const double before = start();

    {
        // The disk is full only until the end of this block.
        const FullDisk full(1000);
        EXPECT_EQ(report().value().statusCode, 503);
    }
    // The failed report hasn't ended the match: it can still be reconnected to, with the same
    // start.
    EXPECT_NEAR(start(), before, 1);

    // Moving the folder away makes the path of the store invalid, which is a different failure
    // from a full disk. The move back restores the same file.
    std::filesystem::rename(disk, unmounted);
    EXPECT_EQ(report().value().statusCode, 503);
    std::filesystem::rename(unmounted, disk);
    // The same report is accepted at the third try, so neither failure has used it up.
    EXPECT_FALSE(report()) << "the disk is back";
}

TEST_F(MatchesTest, NobodyCanUseUpTheOpponentsPlays)
{
    PlainClient cheat(server), honest(server);
    const std::string match = StartMatch(cheat, honest);
    // Seen from the cheat's side: pc holds their own cards and opponent those of the honest
    // player, which are used below.
    auto found = Json::Read<KrelMatchFoundResponse>(cheat.Get("/match/reconnect?match_id=").result);
    int accepted = 0;
    // The limit of 5000 ends the loop even if the server never refuses. A refusal has to come
    // before 1000.
    while (accepted < 5000 && PlayAny(cheat, found.pc.cards, Play(match, "", 0)))
        ++accepted;
    EXPECT_LT(accepted, 1000);
    // The honest player plays only after the cheat has run into the limit, so the limit can't be
    // shared by the match.
    EXPECT_TRUE(PlayAny(honest, found.opponent.cards, Play(match, "", 0)));
}

TEST_F(MatchesTest, AReplayHoldsWhatTheServerKnows)
{
    PlainClient winner(server), loser(server);
    const std::string match = StartMatch(winner, loser);
    EndWithoutAFight();
    Json::Value report = Report(match, 1, 3, 1, 4000);
    // The report brings game data of its own, with a nickname of 600 KiB and no cards. The replay
    // is small and has all eight cards, so it can't have been taken from there.
    report.as_object()["game_data"] =
        Json::WriteText(KrelData{.matchId = match, .player = {.nickname = std::string(600 * 1024, 'x')}});
    ASSERT_FALSE(winner.Emit("/match/complete", report).error);
    const auto replay = Json::Read<GetMatchReplayResponse>(winner.Post("/match/replay", {{"match_id", match}}).result);
    EXPECT_LT(replay.gameData.size(), 10'000u);
    EXPECT_EQ(Json::Parse<KrelData>(replay.gameData).player.cards.size(), 8u);
}

TEST_F(MatchesTest, AReplayOutlivesTheServerButNotTheRules)
{
    const Trevane::TemporaryFolder folder;
    // Both servers use these settings, so the later one opens the file that the earlier one left.
    const GameServer::Settings stored{
        .storeFile = folder.path / "players.db", .contentFolder = SourcePath("content"), .secondsUntilOpponent = 0};
    // Kept outside the block, because the earlier server and its clients are gone at its end.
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
    // The old token is enough to be the same player on the new server, without another login.
    client.token = token;
    const auto gameData = [&] {
        return Json::Read<GetMatchReplayResponse>(client.Post("/match/replay", {{"match_id", match}}).result).gameData;
    };
    const auto share = [&] {
        return client.Post("/guild/share-replay", {{"message", "Look"}, {"match_data", {{"id", match}}}});
    };
    later.Edit(player, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    client.Post("/guild", {{"name", "Fern"}});
    // The match was played before the restart, so its data must have come from the store.
    EXPECT_EQ(Json::Parse<KrelData>(gameData()).matchId, match);
    EXPECT_FALSE(share().error);

    // Makes the stored match look as if it had been played with other game data. Its replay would
    // run differently now, so it is neither returned nor shared.
    later.Edit(player, [](Server::Account& account) { account.matches.front().gameplayDataVersion = "older"; });
    EXPECT_EQ(gameData(), "");
    EXPECT_TRUE(share().error);
}

// The clients reconnect by themselves, and know nothing of the restart.
TEST_F(MatchesTest, GoesOnAfterTheServerHasStartedAgain)
{
    const Trevane::TemporaryFolder folder;
    GameServer restarting(ServerSettings(folder.path / "players.db"));
    ASSERT_EQ(restarting.Start(), "");
    PlainClient first(restarting), second(restarting), lonely(restarting);
    const std::string match = StartMatch(first, second);
    EXPECT_EQ(first.Emit("/match/act", Play(match, HandOf(first)[0], 100)).result.at("action_id"), "1");
    // The first lesson gives the lonely player a match without anybody else, so that the restart
    // is tried on such a match, too.
    lonely.Emit("/match/request/fte", DeckOf(lonely));
    const std::string lesson = AwaitMatch(lonely).matchId;
    lonely.Emit("/match/ready", {{"match_id", lesson}});
    PlainClient ready(restarting), unready(restarting);
    for (PlainClient* client : {&ready, &unready})
        client->Emit("/match/request", DeckOf(*client));
    // Only this one of the pair gets ready. The restart then falls into the wait for the other.
    ready.Emit("/match/ready", {{"match_id", AwaitMatch(ready).matchId}});
    clock.Advance(7);
    PlainClient seeking(restarting);
    seeking.Emit("/match/request", DeckOf(seeking));
    restarting.CatchUp(); // others could meet the player from here on

    // Start() on the same server stands for the restart. The sockets have to be opened again after
    // it.
    ASSERT_EQ(restarting.Start(), "");
    for (PlainClient* client : {&first, &second, &lonely, &ready, &seeking})
        client->OpenSocket();
    EXPECT_FALSE(ready.HasReceived("startGame"));
    // No start has come after 7 seconds, but it has after 9. The wait has gone on across the
    // restart, as a new one would not be over in 2 seconds.
    clock.Advance(2);
    EXPECT_TRUE(ready.HasReceived("startGame")) << "nobody waits longer for the other";
    const auto play = second.Emit("/match/act", Play(match, HandOf(second)[0], 0));
    // The first play had the id "1" before the restart. Counting goes on from there, so no id
    // comes twice in a match.
    EXPECT_EQ(play.result.at("action_id"), "2");
    EXPECT_GE(play.result.at("command").at("spawn_tick").as_int64(), 38) << "the match's time has gone on";
    EXPECT_EQ(Text(first.Await("pvpAction").payload.at("action_id")), "2");
    const auto known =
        Json::Read<GetMatchCommandsResponse>(first.Post("/match/get-match-commands", {{"match_id", match}}).result);
    EXPECT_EQ(known.useCardCommands.size(), 2u);

    EndWithoutAFight();
    EXPECT_TRUE(AwaitMatch(seeking).isAsync) << "they haven't met themselves";
    // Only a report that is paid brings the inventory along, so its presence tells whether the
    // match was counted.
    const auto counts = [](PlainClient& client, const std::string& match) {
        return client.Emit("/match/complete", Report(match, 2, 0, 0, 7200)).envelope.as_object().contains("inventory");
    };
    EXPECT_TRUE(counts(first, match));
    // The server restarts once more between the two reports. The second player's must still count,
    // although the first has already ended the match for themselves.
    ASSERT_EQ(restarting.Start(), "");
    second.OpenSocket();
    EXPECT_TRUE(counts(second, match));
    lonely.OpenSocket();
    EXPECT_TRUE(counts(lonely, lesson));
}

TEST_F(MatchesTest, LetsOthersWatchAndCheer)
{
    PlainClient first(server), second(server), spectator(server);
    const std::string match = StartMatch(first, second);
    first.Emit("/match/act", Play(match, HandOf(first)[0], 100));

    // The spectator names a player, not a match, and is given that player's slot along with the
    // cards played so far.
    const auto watched =
        Json::Read<SpectateMatchResponse>(spectator.Emit("/match/spectate", {{"nickname", second.id}}).result);
    EXPECT_EQ(watched.match->matchId, match);
    EXPECT_EQ(watched.slot, 1);
    EXPECT_EQ(watched.useCardCommands->size(), 1u);
    EXPECT_EQ(first.Await("/match/message").payload.at("spectators"), 1);
    // The number of spectators hasn't changed. It is sent again only because the client rejoins.
    first.Emit("/match/rejoin-match", {{"match_id", match}, {"spectate", false}});
    EXPECT_EQ(first.Await("/match/message").payload.at("spectators"), 1) << "a client that starts again knows none";

    second.Emit("/match/act", Play(match, HandOf(second)[0], 100));
    EXPECT_EQ(Text(spectator.Await("/spectate/match-action").payload.at("action_id")), "2");
    spectator.Post("/match/cheer", {{"match_id", match}, {"slot", 1}});
    EXPECT_EQ(first.Await("/match/message").payload.at("type"), 3);
    // The sender claims slot 1, which belongs to the other player. The emote arrives with slot 0,
    // so the server fills in the slot itself.
    first.Post("/match/emote", {{"match_id", match}, {"emote_id", "id_laugh"}, {"slot", 1}});
    // Spectator counts and cheers come under the same name. The loop skips them until it finds a
    // message of type 1, the emote.
    const auto emote = [&] {
        while (true)
            if (auto push = second.Await("/match/message"); push.payload.at("type") == 1)
                return push.payload;
    }();
    EXPECT_EQ(emote.at("slot"), 0);

    // The same players meet again without an audience. Messages left from the first match are
    // taken out, so that any found later must be new.
    StartMatch(first, second);
    while (first.HasReceived("/match/message"))
        first.Await("/match/message");
    // The spectator leaves the old match, and the players in the new one must hear nothing of it.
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
    // Each call takes the next push to the guild member: 1 when a guild mate is in a match, 0 when
    // they no longer are.
    const auto status = [&] { return member.Await("/guild/member-match-status").payload.at("status"); };

    const std::string match = StartMatch(first, second);
    EXPECT_EQ(status(), 1);
    EndWithoutAFight();
    first.Emit("/match/complete", Report(match, 1, 3, 0, 4000)); // the second player never reports it
    EXPECT_EQ(status(), 0);
    clock.Advance(360);
    // The first player is in a new match while the old one still lacks the second player's report.
    StartMatch(first, third);
    EXPECT_EQ(status(), 1);
    clock.Advance(400); // the server gives the old match up
    // Giving up the old match must not tell the guild that the player is free, as the new one is
    // still running.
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
    // The stranger knows the right match id and is refused all the same, because only its two
    // players may use it.
    EXPECT_TRUE(stranger.Post("/match/checkConnection", {{"match_id", match}}).error);
}

TEST_F(MatchesTest, ArrangesRevengeByCode)
{
    PlainClient first(server), second(server);
    const std::string match = StartMatch(first, second);
    // The message goes to both players, the sender included.
    first.Emit("/match/revenge", {{"match_id", match}, {"message", "REQUEST_REVENGE"}});
    EXPECT_EQ(Text(first.Await("revengeMessage").payload.at("message")), "REQUEST_REVENGE");
    EXPECT_EQ(Text(second.Await("revengeMessage").payload.at("message")), "REQUEST_REVENGE");
    const std::string code = Text(first.Post("/match/direct/request", {{"selected_deck", 1}}).result.at("match_code"));
    // A wrong code is refused and leaves the real one valid.
    EXPECT_TRUE(second.Post("/match/direct/accept", {{"match_code", "guessed"}, {"selected_deck", 0}}).error);
    EXPECT_FALSE(second.Post("/match/direct/accept", {{"match_code", code}, {"selected_deck", 0}}).error);
    EXPECT_EQ(AwaitMatch(first).matchId, AwaitMatch(second).matchId);
    // The code has served its purpose with the first acceptance, so it can't start a second match.
    EXPECT_TRUE(second.Post("/match/direct/accept", {{"match_code", code}, {"selected_deck", 0}}).error);
}
