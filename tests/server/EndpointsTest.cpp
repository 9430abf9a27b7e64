/*
 * Plays the client's side of the server's requests and pushes against a running GameServer. A
 * reply has a result that answers the request and an envelope that carries parts of the account,
 * such as stat, deck or cards; many checks concern which of the two holds something. Where a state
 * would take long to reach through requests, a test edits the account on the server directly.
 * Tests move time by advancing the manual clock. Requests build on the ones before them, so their
 * order within a test matters.
 */
#include "peers/PlainClient.h"
#include "support/Folders.h"

#include "engine/File.h"
#include "engine/time/Clock.h"
#include "model/events/Tournament.h"
#include "model/guild/ChatMessage.h"
#include "model/player/Quest.h"
#include "model/store/Mailbox.h"
#include "server/Chance.h"

#include <gtest/gtest.h>

#include <regex>

using namespace Tzor;
using namespace Client::Model;
using Server::GameServer;

namespace {

struct EndpointsTest : testing::Test
{
    EndpointsTest()
    {
        Server::SeedChance(1); // so that no test depends on what chests happen to hold
        EXPECT_EQ(server.Start(), "");
    }

    // Edits the account on the server, past the endpoints. Callbacks alter parts such as stat and
    // cards through their own Change(), which marks them as changed.
    void Change(const PlainClient& client, const std::function<void(Server::Account&)>& change)
    {
        EXPECT_TRUE(server.Edit(client.id, change));
    }

    static void Rename(PlainClient& client, const std::string& nickname)
    {
        EXPECT_FALSE(client.Post("/user/set-nickname", {{"nickname", nickname}}).error) << nickname;
    }

    Engine::ManualClock clock;
    GameServer server{{.contentFolder = SourcePath("content"), .onNewAccount = [](Server::Account& account) {
                           account.stat.Change().softCurrency = 1000; // enough to found a guild
                       }}};
};

} // namespace

// Goes through the client's own list of paths.
TEST_F(EndpointsTest, AnswersWhateverTheClientAsksFor)
{
    const std::string text = Engine::ReadFile(SourcePath("src/net/requests/Endpoints.h")).value();
    // Matches quoted strings that begin with a slash and consist of letters, slashes and hyphens;
    // group 1 leaves out the quotes. A path with a digit or an underscore would be passed over.
    const std::regex path("\"(/[A-Za-z/-]+)\"");
    PlainClient client(server);
    int count = 0;
    for (std::sregex_iterator found(text.begin(), text.end(), path), end; found != end; ++found, ++count) {
        const auto reply = client.Emit((*found)[1]);
        // The requests go out without a payload, so a refusal alone proves nothing. It takes this
        // combination of a silent 404 and this message to count as an unknown path.
        const bool isUnknown = reply.error && reply.error->statusCode == 404 && reply.error->silent &&
                               reply.error->message == "ID_ERROR_PROCESSING_REQUEST";
        EXPECT_FALSE(isUnknown) << (*found)[1];
    }
    // Keeps the test from passing when the pattern finds nothing.
    EXPECT_GT(count, 5);
}

TEST_F(EndpointsTest, SavesDecksOnlyIfTheyCanBePlayed)
{
    PlainClient client(server);
    auto deck = Json::Read<Deck>(client.Get("/user/decks").result);
    // A new order, another selected deck and a blank name are all acceptable; the name comes back
    // trimmed, here from three spaces to nothing.
    std::swap(deck.userDecks[1]->cards[0], deck.userDecks[1]->cards[7]);
    deck.selectedDeckId = 1;
    deck.userDecks[0]->name = "   ";
    const auto saved = client.Post("/user/update-decks", Json::Write(deck));
    deck.userDecks[0]->name = "";
    EXPECT_TRUE(Json::Equal(Json::Read<Deck>(saved.envelope.at("deck")), deck));

    // Three reasons to refuse a card in slot 0: the player doesn't own it, the deck already has it
    // in slot 1, or it is a tower.
    for (const char* card : {"card_of_others", deck.userDecks[0]->cards[1].c_str(), "card_tower_king"}) {
        // The decks are held by pointer, so a deep copy keeps the change out of deck, which the
        // next round starts from again.
        Deck changed = Json::Copy(deck);
        changed.userDecks[0]->cards[0] = card;
        EXPECT_TRUE(client.Post("/user/update-decks", Json::Write(changed)).error) << card;
    }
    // Decks count from 0 and there are three, so 2 is the last valid choice.
    EXPECT_EQ(client.Post("/user/update-selected-deck", {{"selected_deck", 2}}).envelope.at("deck").at("selected_deck"),
              2);
    EXPECT_TRUE(client.Post("/user/update-selected-deck", {{"selected_deck", 3}}).error);
}

TEST_F(EndpointsTest, KeepsCoarseWordsOutOfWhatOthersRead)
{
    PlainClient client(server);
    const auto name = [&](const char* nickname) {
        const auto reply = client.Post("/user/set-nickname", {{"nickname", nickname}});
        return reply.error ? reply.error->message : "";
    };
    // A coarse word is found behind a lower-case prefix or a digit too, but not as a mere run of
    // letters within a harmless word, as in Mishit.
    for (const char* coarse : {"Shithead", "bigFucker", "7idiots"})
        EXPECT_EQ(name(coarse), "ID_ERROR_COARSE_WORDS") << coarse;
    for (const char* harmless : {"Scunthorpe", "Mishit", "Salopette"})
        EXPECT_EQ(name(harmless), "") << harmless;

    auto deck = Json::Read<Deck>(client.Get("/user/decks").result);
    deck.userDecks[0]->name = "Idiots";
    EXPECT_EQ(client.Post("/user/update-decks", Json::Write(deck)).error->message, "ID_ERROR_COARSE_WORDS");

    EXPECT_EQ(client.Post("/guild", {{"name", "Idiots"}}).error->message, "ID_ERROR_COARSE_WORDS");
    // The name is harmless, so it is the message that gets this refused.
    const Json::Value insult{{"name", "Moss"}, {"message", "No idiots, please"}};
    EXPECT_EQ(client.Post("/guild", insult).error->message, "ID_ERROR_COARSE_WORDS");
    EXPECT_EQ(client.Get("/stats").envelope.at("stat").at("soft"), 1000) << "a refused guild was paid for";
    EXPECT_FALSE(client.Post("/guild", {{"name", "Moss"}}).error);
    EXPECT_EQ(client.Post("/guild/update", insult).error->message, "ID_ERROR_COARSE_WORDS");
    // Chat is masked, not refused: the 5 letters of the word become 5 asterisks, and the message
    // goes out.
    EXPECT_EQ(client.Post("/guild/message/send", {{"msg", "You idiot"}}).result.at("message").at("msg"), "You *****");
}

TEST_F(EndpointsTest, UpgradesCardsForWhatTheyCost)
{
    PlainClient client(server);
    const std::string id = Json::Read<Deck>(client.Get("/user/decks").result).userDecks[0]->cards[0];
    const auto upgrade = client.Post("/user/cards/level-up", {{"id", id}});
    EXPECT_EQ(upgrade.result.at("level"), 2);
    EXPECT_EQ(upgrade.result.at("acc"), 0);
    EXPECT_LT(upgrade.envelope.at("stat").at("soft").as_int64(), 1000);
    EXPECT_TRUE(upgrade.envelope.as_object().contains("cards"));
    EXPECT_TRUE(client.Post("/user/cards/level-up", {{"id", id}}).error); // no more duplicates
}

TEST_F(EndpointsTest, PaysGiftsAndQuestsOnce)
{
    PlainClient client(server);
    // The first gift gets a card in addition to what a new account finds there, and one win makes
    // first_win claimable.
    Change(client, [](auto& account) {
        account.gifts[0].items.push_back({"card_thornguard", 3});
        account.stat.Change().totalWins = 1;
    });
    const auto gifts = Json::Read<GetGiftsResponse>(client.Get("/gifts").result);
    const Json::Value claim{{"gift_uid", gifts.gifts->at(0).uid}};
    Change(client, [](auto& account) {
        account.gifts.at(0).items.push_back({account.cards->userCards.at(0)->id, 1});
        account.cards.Change(); // marks the cards as changed, so that the next reply would contain them
    });
    const auto claimed = client.Post("/gifts/claim", claim);
    EXPECT_EQ(claimed.envelope.at("stat").at("soft"), 1000 + 100);
    EXPECT_FALSE(claimed.envelope.as_object().contains("cards")); // the client adds the cards itself
    // The marked cards were held back from the reply to the claim, not lost: the next reply brings
    // them.
    EXPECT_TRUE(client.Get("/user/heartbeat").envelope.as_object().contains("cards"));
    EXPECT_TRUE(client.Post("/gifts/claim", claim).error);

    // An achievement that can be claimed comes before the day's quests.
    const auto currentQuest = [&] {
        const auto log = Json::Read<Quest>(client.Get("/achievements").result.at("quests").at(0));
        // The first unclaimed achievement is the current one. The result is dereferenced at once,
        // so the log must contain one.
        return std::ranges::find(log.achievements, false, &Achievement::claimed)->id;
    };
    EXPECT_EQ(currentQuest(), "first_win");
    EXPECT_FALSE(client.Post("/achievements/claim", {{"a_id", "first_win"}}).error);
    EXPECT_EQ(currentQuest(), "daily_three_wins");
    EXPECT_TRUE(client.Post("/achievements/claim", {{"a_id", "first_win"}}).error);
    EXPECT_TRUE(client.Post("/achievements/claim", {{"a_id", "ten_wins"}}).error);
    // A second call on the same day isn't an error but yields no drops; 86400 seconds later there
    // is a reward again.
    EXPECT_EQ(client.Get("/user/checkDailyRewards").result.at("drops").as_array().size(), 1u);
    EXPECT_EQ(client.Get("/user/checkDailyRewards").result.at("drops").as_array().size(), 0u);
    clock.Advance(86400);
    EXPECT_EQ(client.Get("/user/checkDailyRewards").result.at("drops").as_array().size(), 1u);
}

TEST_F(EndpointsTest, RunsAGuildFromFoundingToLeaving)
{
    PlainClient leader(server), member(server), applicant(server);
    Rename(leader, "Ada");
    Rename(member, "Bob");
    Rename(applicant, "Cyd");

    // Names are trimmed before they are judged: " Mo " leaves two letters and is refused, while "
    // Moss " below passes and is stored as Moss.
    for (const char* name : {"    ", " Mo ", "...."})
        EXPECT_EQ(leader.Post("/guild", {{"name", name}}).error->message, "ID_ERROR_GUILD_NAME_INVALID") << name;
    const Json::Value description{{"name", " Moss "}, {"g_type", 1}, {"message", "Hi"}};
    const auto founded = leader.Post("/guild", description);
    EXPECT_EQ(founded.envelope.at("stat").at("guild_status"), 1);
    EXPECT_EQ(founded.envelope.at("stat").at("guild_icon"), "guild_icon_none") << "screens differ without a badge";
    EXPECT_EQ(founded.result.at("guild").at("icon"), "guild_icon_none");
    const Json::Value guild{{"guild", founded.result.at("guild").at("_id")}, {"msg", "please"}};
    EXPECT_TRUE(member.Post("/guild", description).error); // the name is taken

    // Only an officer can let an applicant in, and only if the applicant hasn't joined another guild meanwhile.
    member.Post("/guild/join", guild);
    applicant.Post("/guild/join", guild);
    const Json::Value first{{"messageId", leader.Await("/chat/message-received").payload.at("_t")}};
    const Json::Value second{{"messageId", leader.Await("/chat/message-received").payload.at("_t")}};
    EXPECT_TRUE(member.Post("/guild/approve", first).error);
    // In these replies, _c is 1 for an approved request and -1 for one that can no longer be
    // granted.
    EXPECT_EQ(leader.Post("/guild/approve", first).result.at("message").at("_c"), 1);
    EXPECT_EQ(Text(member.Get("/stats").envelope.at("stat").at("guild_name")), "Moss");
    // Puts the applicant into another guild directly on the account. This is undone afterwards, so
    // that the invitation below can be accepted.
    Change(applicant, [](auto& account) { account.stat.Change().guildId = "another"; });
    EXPECT_EQ(leader.Post("/guild/approve", second).result.at("message").at("_c"), -1);
    Change(applicant, [](auto& account) { account.stat.Change().guildId = ""; });

    // Invited players come in through their mailbox.
    EXPECT_FALSE(leader.Post("/guild/invite-user", {{"nickname", "Cyd"}}).error);
    const auto mail = Json::Read<GetGiftsResponse>(applicant.Get("/gifts").result);
    EXPECT_FALSE(
        applicant.Post("/gifts/reply-to-guild-invite", {{"accept", true}, {"gift_uid", mail.gifts->at(0).uid}}).error);
    const auto members =
        Json::Read<GuildLeaderboardResponse>(leader.Get("/guild/leaderboard?guild=" + Text(guild.at("guild"))).result);
    EXPECT_EQ(members.leaderboard.size(), 3u);

    member.Emit("/guild/message/send", {{"msg", "Grüße 🐢"}});
    // Other pushes may still be waiting ahead of the text message, so they are skipped until one
    // of type 1 turns up.
    while (true)
        if (const auto push = leader.Await("/chat/message-received"); push.payload.at("type") == 1) {
            EXPECT_EQ(Text(push.payload.at("msg")), "Grüße 🐢");
            break;
        }

    // userId and targetId are given nicknames here, which is why the players were renamed at the
    // start. Even promoted, Bob can't kick the leader.
    EXPECT_FALSE(leader.Post("/guild/promote", {{"userId", "Bob"}}).error);
    EXPECT_TRUE(member.Post("/guild/kick", {{"targetId", "Ada"}}).error);
    EXPECT_FALSE(leader.Post("/guild/kick", {{"targetId", "Cyd"}}).error);
    EXPECT_EQ(Text(applicant.Get("/stats").envelope.at("stat").at("guild_id")), "");
    EXPECT_FALSE(leader.Post("/guild/leave").error);
    EXPECT_EQ(member.Get("/stats").envelope.at("stat").at("guild_status"), 1); // the next in rank leads
    // With the last member gone the guild vanishes, so the search finds nothing.
    EXPECT_FALSE(member.Post("/guild/leave").error);
    EXPECT_TRUE(
        Json::Read<GuildSearchResponse>(leader.Post("/guild/search", boost::json::object()).result).guilds.empty());
}

TEST_F(EndpointsTest, LetsMembersDonateAndFight)
{
    PlainClient asking(server), giving(server);
    // Founded without g_type, this guild takes the other player in without an approval.
    const auto founded = asking.Post("/guild", {{"name", "Fern"}});
    giving.Post("/guild/join", {{"guild", founded.result.at("guild").at("_id")}});

    const std::string card = Json::Read<Deck>(giving.Get("/user/decks").result).userDecks[0]->cards[0];
    const auto asked = asking.Post("/guild/donation/ask", {{"itemId", card}});
    EXPECT_FALSE(asked.envelope.at("inventory").at("tokens").as_array().empty());
    EXPECT_TRUE(asking.Post("/guild/donation/ask", {{"itemId", card}}).error); // too soon after the first request
    const Json::Value request{{"messageId", asked.result.at("message").at("_t")}};
    // The one who asked can't serve the request. The giver's donation then brings both counts to
    // 1: the giver's own for the day and _c on the request.
    EXPECT_TRUE(asking.Post("/guild/donation/send", request).error);
    const auto given = giving.Post("/guild/donation/send", request);
    EXPECT_EQ(given.result.at("daily_donations"), 1);
    EXPECT_EQ(given.result.at("message").at("_c"), 1);
    EXPECT_TRUE(asking.Get("/user/heartbeat").envelope.as_object().contains("cards"));

    Change(asking, [](auto& account) { account.stat.Change().league = 1; }); // the tutorial is over
    const auto offerOn = [&](const char* level) {
        return asking.Post("/guild/friendly/request", {{"message", "Come"}, {"selected_deck", 0}, {"level_id", level}});
    };
    EXPECT_TRUE(offerOn("MainMenu").error) << "nobody can fight there";
    const auto offer = offerOn("sc_lvl_ford_merged");
    const Json::Value accept{{"message_id", offer.result.at("message").at("_t")}, {"selected_deck", 1}};
    // Level 12 lies above the 9 that friendly battles allow, so the check at the end can tell
    // whether the server lowers the levels.
    Change(giving, [](auto& account) {
        for (const auto& owned : account.cards.Change().userCards)
            owned->level = 12;
    });
    EXPECT_FALSE(giving.Post("/guild/friendly/accept", accept).error);
    const auto match = Json::Read<KrelMatchFoundResponse>(giving.Await("matchFound").payload);
    EXPECT_EQ(Text(asking.Await("matchFound").payload.at("match_id")), match.matchId);
    EXPECT_EQ(match.levelId, "sc_lvl_ford_merged");
    EXPECT_TRUE(giving.Post("/guild/friendly/accept", accept).error);
    for (PlainClient* client : {&asking, &giving})
        client->Emit("/match/ready", {{"match_id", match.matchId}});
    int64_t highest = 0;
    // Tries all dealt cards at the same spot and skips the refused ones. The highest level must
    // end up above 0; otherwise no card was played and the limit of 9 would hold without proving
    // anything.
    for (const auto& dealt : match.pc.cards) {
        const Json::Value play{{"card_id", dealt->id}, {"pos_x", 3500}, {"pos_y", 12500}};
        const auto played = giving.Emit("/match/act", {{"match_id", match.matchId}, {"command", play}});
        if (!played.error) // only four cards are in hand
            highest = std::max(highest, played.result.at("command").at("card_level").as_int64());
    }
    EXPECT_GT(highest, 0);
    EXPECT_LE(highest, 9) << "as friendly battles allow";

    // An offer that nobody accepts ends by itself.
    giving.Post("/guild/friendly/request", {{"message", "Again"}, {"selected_deck", 0}});
    const auto messages = [&] { return Json::Read<ConnectResponse>(asking.Emit("/chat/connect").result).lastMessages; };
    for (const auto& message : messages()) // a new offer withdraws only an earlier offer, no other message
        EXPECT_GE(message->statusCounter, 0) << message->message;
    // After an hour the newest message, which is the offer just made, has the counter -1.
    clock.Advance(3600);
    EXPECT_EQ(messages().back()->statusCounter, -1);
}

TEST_F(EndpointsTest, HasATournamentRunningComingAndOverOnEveryDay)
{
    // Seven days in a row, each with a new client, because a player can be in one tournament at a
    // time.
    for (int day = 0; day < 7; ++day, clock.Advance(86400)) {
        PlainClient client(server);
        // The tests rely on a fixed order: two that are running, one to come and one that is over.
        // The dereferenced value is copied, so it outlives the reply it was parsed from.
        const auto listed = *Json::Read<Tournament>(client.Get("/tournament/get").result).availableTournaments;
        const auto join = [&](int index) { return client.Get("/tournament/join?tournament_id=" + listed[index].id); };
        ASSERT_EQ(listed.size(), 4u);
        EXPECT_GT(listed[2].startTime, clock.UtcTime());
        EXPECT_LE(listed[3].endTime, clock.UtcTime());
        EXPECT_TRUE(join(2).error);
        EXPECT_TRUE(join(3).error);

        std::vector<std::string> deck, loadout;
        Change(client, [&](auto& account) {
            account.stat.Change().softCurrency = 300;
            account.deck.Change().selectedDeckId = 1;
            UserDeck& selected = *account.deck.Change().userDecks.at(1);
            // Reversing gives the deck an order of its own, so the loadout can match only if it is
            // taken from the selected deck as stored. Expected are its cards, then its first
            // ability, then its second tower.
            std::ranges::reverse(selected.cards);
            deck = selected.cards;
            deck.insert(deck.end(), {selected.abilities.at(0), selected.towers.at(1)});
        });
        const auto run = Json::Read<Tournament>(join(1).result);
        for (const auto& card : *run.loadout)
            loadout.push_back(card->id);
        // The classic one is played with the player's own deck at once; the others start with an
        // empty loadout and offer cards to draft.
        const bool bringsOwnDeck = listed[1].gamedataId == "tournament_classic";
        EXPECT_EQ(loadout, bringsOwnDeck ? deck : std::vector<std::string>()) << day;
        EXPECT_EQ(run.draftCardOptions.empty(), bringsOwnDeck) << day;
        EXPECT_TRUE(join(0).error) << "they are in one already";
    }
}

TEST_F(EndpointsTest, PaysATournamentsTopRewardOnlyOnce)
{
    PlainClient client(server);
    const auto lantern = Json::Read<Tournament>(client.Get("/tournament/get").result).availableTournaments->at(1);
    ASSERT_EQ(lantern.gamedataId, "tournament_lantern");
    for (const bool isFirstRun : {true, false}) {
        Change(client, [](auto& account) { account.stat.Change().softCurrency = 300; });
        client.Get("/tournament/join?tournament_id=" + lantern.id);
        // Ends the run with 5 wins without playing it, so that the claim pays.
        Change(client, [](auto& account) {
            account.tournament.wins = 5;
            account.tournament.completed = true;
        });
        const auto paid = Json::Read<TournamentClaimRewardResponse>(client.Get("/tournament/claim").result);
        const ProductDrop& last = paid.drops->drops->back();
        // Two truth values are compared: the first run must end with exactly four of this card,
        // the second with anything else. The list of drops must not be empty, as back() would be
        // undefined.
        EXPECT_EQ(last.key == "card_twinbeak_heron" && last.quantity == 4, isFirstRun);
    }
}

TEST_F(EndpointsTest, LeadsThroughATournament)
{
    PlainClient client(server);
    const auto available = Json::Read<Tournament>(client.Get("/tournament/get").result).availableTournaments;
    const std::string id = available->at(0).id;
    EXPECT_TRUE(client.Get("/tournament/join?tournament_id=" + id + "&free_token=True").error); // there is no ticket
    auto state =
        Json::Read<Tournament>(client.Get("/tournament/join?tournament_id=" + id + "&free_token=False").result);
    EXPECT_TRUE(client.Emit("/match/request/tournament", {{"tournament", id}}).error); // no deck yet
    // The draft takes ten picks. A card that wasn't offered is refused and costs no pick; then the
    // first option is taken, and the reply brings the options for the next round, none after the
    // tenth.
    for (int pick = 0; pick < 10; ++pick) {
        ASSERT_FALSE(state.draftCardOptions.empty()) << pick;
        EXPECT_TRUE(client.Get("/tournament/draft-card?card_id=card_of_others").error);
        state =
            Json::Read<Tournament>(client.Get("/tournament/draft-card?card_id=" + state.draftCardOptions[0]).result);
    }
    EXPECT_TRUE(state.draftCardOptions.empty());

    client.Emit("/match/request/tournament", {{"tournament", id}});
    // No other client is searching. Six seconds on the clock are enough for the server to come up
    // with an opponent.
    clock.Advance(6);
    const auto match = Json::Read<KrelMatchFoundResponse>(client.Await("matchFound").payload);
    EXPECT_TRUE(match.oneTimeMatch);
    EXPECT_EQ(match.pc.cards.size(), 8u);
    EXPECT_EQ(match.pc.specials.size(), 1u);
    EXPECT_EQ(match.pc.towers.size(), 3u);
    for (const auto& card : {match.pc.cards.at(0), match.opponent.cards.at(0)})
        EXPECT_GE(card->level, 3) << "the lowest of the tournament's levels";

    // Three wins are enough for the one-time reward. Claimed again, it yields an empty list and no
    // error, unlike the final claim, which fails while the run goes on and once it has been paid.
    Change(client, [](auto& account) { account.tournament.wins = 3; });
    EXPECT_FALSE(client.Get("/tournament/claim-one-time-reward").result.at("drops").at("drops").as_array().empty());
    EXPECT_TRUE(client.Get("/tournament/claim-one-time-reward").result.at("drops").at("drops").as_array().empty());
    EXPECT_TRUE(client.Get("/tournament/claim").error);
    // Quitting ends the run and so opens the final claim.
    client.Get("/tournament/quit");
    EXPECT_FALSE(client.Get("/tournament/claim").result.at("drops").at("drops").as_array().empty());
    EXPECT_TRUE(client.Get("/tournament/claim").error);
}
