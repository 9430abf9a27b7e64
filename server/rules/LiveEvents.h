#pragma once
// Live events. Each runs for a week and then rests for one, and they take turns: at any time one for players and one
// for guilds are running, a third is announced and the fourth has just ended. At the end of a run, its rewards are
// mailed.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

enum class EventDeed
{
    TOWER, // destroyed in a ranked battle
    WIN,
    DONATION,
    DUEL, // a duel won; duels are an older kind of event, which has no row in the game data and runs every week
};

// One run of an event.
struct EventRun
{
    std::string event; // the id of its row in the game data, or "duels"
    EventDeed deed{};
    bool isForGuilds = false;
    int64_t start = 0; // UTC seconds
    int64_t end = 0;

    std::string Id() const;
    EventRun Previous() const;
};

// All runs that are going on, then the next one to come, then the one that has ended last.
std::vector<EventRun> ListEventRuns(const World& world);
EventRun CurrentDuels();
std::optional<EventRun> FindEventRun(std::string_view id);

struct EventStanding
{
    std::string id; // of an account, or of a guild
    int points = 0;
};

std::vector<EventStanding> RankEventRun(const World& world, const EventRun& run); // all who have scored, the best first
// The rank of the player, or of their guild; 0 if they haven't scored.
int RankIn(const std::vector<EventStanding>& ranking, const EventRun& run, const Account& player);

// Makes up the points that a sample player has so far in the week that began at `start`. 0 for real players.
int SamplePoints(const Account& account, EventDeed deed, int64_t start);

// Gives the player points in every running event that counts this deed. Points for a guild stay with it when the player
// leaves.
void CountForLiveEvents(Account& player, EventDeed deed, int amount = 1);

// Mails the rewards of all runs that have ended since the last call. A guild's reward goes to the members who scored
// for it.
void CatchUpWithLiveEvents(World& world);

} // namespace Tzor::Server
