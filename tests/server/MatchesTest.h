#pragma once
// A server, and the steps by which plain clients play matches on it.

#include "peers/PlainClient.h"
#include "support/Folders.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/simulation/MatchSetUp.h"
#include "engine/time/Clock.h"
#include "foundation/storage/Digest.h"
#include "model/match/KrelData.h"
#include "model/match/MatchAction.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchHistory.h"
#include "simulation/SandboxAISystemHelper.h"

#include <gtest/gtest.h>

using namespace Tzor;
using namespace Client::Model;
using Server::GameServer;

// While an IdleBot exists, the bot plays nothing, so that whoever attacks wins.
struct IdleBot
{
    IdleBot() { Simulation::SandboxAISystemHelper::BotInactive = true; }
    ~IdleBot() { Simulation::SandboxAISystemHelper::BotInactive = false; }
};

struct MatchesTest : testing::Test
{
    MatchesTest() { EXPECT_EQ(server.Start(), ""); }

    // With a file, the players and their matches outlive a restart.
    static GameServer::Settings ServerSettings(const std::filesystem::path& storeFile = {})
    {
        return {.storeFile = storeFile,
                .contentFolder = SourcePath("content"),
                .secondsUntilOpponent = 0,
                // In league 0, matches against the bot would be the tutorial's battles.
                .onNewAccount = [](Server::Account& account) { account.stat.Change().league = 1; }};
    }

    // The player's first deck, as clients send it when they ask for a match, but with levels that are too high.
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

    // Brings two players into a match, and returns its id once it has started.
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
                  {"slot", 1}, // the server must replace this by the player's slot
                  {"card_id", card},
                  {"card_level", 1000}, // the server must limit this to the level of the player's card
                  {"spawn_tick", spawnTick},
                  {"spawn_delay", 0}, // the server must replace this by the 30 ticks that the game waits
                  {"pos_x", 3500},    // on the left lane
                  {"pos_y", 12500}}}};
    }

    // The player's cards at the beginning of their current match, as their client deals them.
    static Simulation::AICardLoadout Deal(PlainClient& client)
    {
        static const auto gamedata =
            Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
        const auto match = Json::Read<KrelMatchFoundResponse>(client.Get("/match/reconnect?match_id=").result);
        const KrelData start{.battleMode = Client::Gamedata::DataBattleMode::REGULAR,
                             .matchId = match.matchId,
                             .player = match.pc,
                             .opponent = match.opponent};
        return Client::Gamedata::CreateMatch(*gamedata, "", start, match.pc.slot)->Loadout(match.pc.slot);
    }

    static std::vector<std::string> HandOf(PlainClient& client)
    {
        std::vector<std::string> hand;
        for (const auto& card : Deal(client).tray)
            hand.push_back(card.value_or(""));
        return hand;
    }

    // Plays the first of these cards that the server accepts, and puts it behind the others; false if there is none.
    static bool PlayAny(PlainClient& client, UserCards& cards, Json::Value play)
    {
        const auto played = std::ranges::find_if(cards, [&](const auto& card) {
            play.at("command").as_object()["card_id"] = card->id;
            return !client.Emit("/match/act", play).error;
        });
        if (played == cards.end())
            return false;
        std::rotate(played, played + 1, cards.end());
        return true;
    }

    // One player attacks whenever they can pay, the other does nothing. Neither reports the match.
    void WinMatch(PlainClient& winner, const std::string& match)
    {
        auto found = Json::Read<KrelMatchFoundResponse>(winner.Get("/match/reconnect?match_id=").result);
        for (int i = 0; i < 60; ++i) {
            EXPECT_TRUE(PlayAny(winner, found.pc.cards, Play(match, "", 0))) << i;
            clock.Advance(4);
        }
    }

    // The player's progress in the day's quest to cast spells.
    static int SpellsCast(GameServer& server, const PlainClient& client)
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

    // Plays a whole match against the bot: one card whenever there is mana for any.
    void AttackBot(PlainClient& client, const KrelMatchFoundResponse& match)
    {
        Simulation::AICardLoadout hand = Deal(client);
        for (int i = 0; i < 19; ++i) {
            const std::string card = hand.tray[i % 4].value_or("");
            Json::Value play = Play(match.matchId, card, i * 13 * 30);
            play.at("command").as_object()["action_id"] = std::to_string(i + 1);
            EXPECT_FALSE(client.Emit("/match/act", play).error) << i;
            hand.UseCard(card);
            hand.LoadCard();
            clock.Advance(13);
        }
    }

    Engine::ManualClock clock;
    GameServer server{ServerSettings()};
};
