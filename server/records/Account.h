#pragma once
// The server's record of a player. All of it is stored.

#include "model/events/Season.h"
#include "model/events/Tournament.h"
#include "model/match/MatchHistory.h"
#include "model/player/Card.h"
#include "model/player/Deck.h"
#include "model/player/Inventory.h"
#include "model/player/User.h"
#include "model/player/UserSettings.h"
#include "model/player/UserStat.h"
#include "model/store/Mailbox.h"
#include "server/records/Counts.h"
#include "server/records/Tracked.h"
#include "server/store/StoreRecord.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Server {

namespace Model = Client::Model;

// Whoever presents the token is the player; only its digest is kept.
struct AccessToken
{
    std::string digest;
    int64_t expiresAt = 0; // UTC seconds; 0: never
    std::string sender;    // the IP address from which the player logged in

    template <class F> static void Fields(F& f)
    {
        f("digest", &AccessToken::digest);
        f("expires_at", &AccessToken::expiresAt);
        f("sender", &AccessToken::sender);
    }
};

// What a player has scored in one run of a live event.
struct EventScore
{
    std::string run;
    std::string guildId; // the guild for which the player scored; empty in an event for players
    int points = 0;
    bool isSettled = false;

    template <class F> static void Fields(F& f)
    {
        f("run", &EventScore::run);
        f("guild_id", &EventScore::guildId);
        f("points", &EventScore::points);
        f("settled", &EventScore::isSettled);
    }
};

struct Account
{
    std::string id;
    std::vector<AccessToken> tokens;               // the newest last
    std::map<std::string, std::string> identities; // digests of credentials, by login service, such as "guest"
    std::string passwordSalt;                      // of older accounts; newer ones use their id as the salt

    Tracked<Model::User> user;
    Tracked<Model::UserStat> stat;
    Tracked<Model::Inventory> inventory;
    Tracked<Model::Deck> deck;
    Tracked<Model::Card> cards;

    Model::UserSettings settings;
    bool hasChosenCard = false; // the one that the tutorial gives away; to be read by HasChosenCard
    Model::UserPVP pvp;
    Model::Tournament tournament;
    std::vector<EventScore> eventScores;
    bool isInDuel = false;
    int sampleWinsPerWeek = 0; // the invented wins of a sample player; 0 for real players
    StoreRecord store;
    std::vector<Model::Gift> gifts;
    std::vector<std::string> claimedAchievements;
    std::vector<Model::MatchInfo> matches; // the newest first
    std::vector<std::string> guildInvites; // guild ids
    std::map<std::string, int> cardPlays;  // in finished battles, by card
    DailyCount goldFromBattles;
    DailyCount donations; // cards given to members of the guild
    WeeklyCount guildQuestClaims;
    std::map<std::string, DailyCount> questProgress; // by the id of a daily quest
    std::map<std::string, DailyCount> questClaims;

    // With the next reply, sends all records of which the client keeps a copy.
    void TellAll()
    {
        user.Change();
        stat.Change();
        inventory.Change();
        deck.Change();
        cards.Change();
    }

    // Tracked::WhenDue and Tracked::Changes for all of the account's tracked records together.
    Due WhenDue() const
    {
        return std::max({user.WhenDue(), stat.WhenDue(), inventory.WhenDue(), deck.WhenDue(), cards.WhenDue()});
    }
    int Changes() const
    {
        return user.Changes() + stat.Changes() + inventory.Changes() + deck.Changes() + cards.Changes();
    }

    // The id of a match's replay in World::replays.
    std::string ReplayId(const std::string& matchId) const { return id + " " + matchId; }

    template <class F> static void Fields(F& f)
    {
        f("id", &Account::id);
        f("tokens", &Account::tokens);
        f("identities", &Account::identities);
        f("password_salt", &Account::passwordSalt);
        f("user", &Account::user);
        f("stat", &Account::stat);
        f("inventory", &Account::inventory);
        f("deck", &Account::deck);
        f("cards", &Account::cards);
        f("settings", &Account::settings);
        f("chosen_card", &Account::hasChosenCard);
        f("pvp", &Account::pvp);
        f("tournament", &Account::tournament);
        f("event_scores", &Account::eventScores);
        f("in_duel", &Account::isInDuel);
        f("sample_wins_per_week", &Account::sampleWinsPerWeek);
        f("store", &Account::store);
        f("gifts", &Account::gifts);
        f("claimed_achievements", &Account::claimedAchievements);
        f("matches", &Account::matches);
        f("guild_invites", &Account::guildInvites);
        f("card_plays", &Account::cardPlays);
        f("gold_from_battles", &Account::goldFromBattles);
        f("given_cards", &Account::donations);
        f("quest_progress", &Account::questProgress);
        f("quest_claims", &Account::questClaims);
        f("guild_quest_claims", &Account::guildQuestClaims);
    }
};

} // namespace Tzor::Server
