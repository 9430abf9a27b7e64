#pragma once
// All that the server's endpoints work with. Everything in it belongs to the server's thread.

#include "server/Announcer.h"
#include "server/ContentNetwork.h"
#include "server/Schedule.h"
#include "server/Worker.h"
#include "server/matches/Matchmaking.h"
#include "server/matches/RunningMatches.h"
#include "server/records/Accounts.h"
#include "server/records/ChannelRecords.h"
#include "server/records/GuildRecord.h"
#include "server/transport/SimulatedFaults.h"
#include "server/transport/Sockets.h"

#include <set>

namespace Tzor::Server {

// A code with which another device can log in to the account.
struct LinkCode
{
    std::string account;
    int64_t expiresAt = 0; // UTC seconds
};

struct PasswordGuesses
{
    int count = 0;
    double since = 0; // when the first guess was made, by Clock::RealTime
};

struct World
{
    Schedule schedule;
    Misfortune misfortune;
    Sockets sockets{schedule, misfortune};
    WorldFile file; // its Save writes the records that the following members hold
    Accounts accounts{file};
    Records<GuildRecord> guilds{file, "guilds"};                     // by id
    Records<Model::GetMatchReplayResponse> replays{file, "replays"}; // by Account::ReplayId
    ChannelRecords channels{file};
    Records<int64_t> lastDay{file, "last_day"}; // the last day on which a server ran (CountLostDays)
    ContentNetwork content;
    std::map<std::string, LinkCode> linkCodes;                // by code
    std::map<std::string, PasswordGuesses> passwordGuesses;   // keys: an account, or an account and an IP address
    std::shared_ptr<int> hashes = std::make_shared<int>();    // its use count tells how many passwords are being hashed
    std::map<std::string, std::set<std::string>> subscribers; // accounts, by chat channel; until they go offline
    Matchmaking matchmaking{*this};
    RunningMatches matches{*this};
    Announcer announcer{*this};
    std::function<void(Account&)> onNewAccount; // may be empty
    Worker worker{schedule}; // the last member, so that its threads end before what they use is destroyed
};

} // namespace Tzor::Server
