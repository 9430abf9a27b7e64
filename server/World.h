#pragma once
// All that the server's endpoints work with. Everything in it belongs to the server's thread.

#include "server/ContentNetwork.h"
#include "server/Schedule.h"
#include "server/matches/Matches.h"
#include "server/records/Accounts.h"
#include "server/transport/Hostility.h"
#include "server/transport/Sockets.h"

#include <set>

namespace Tzor::Server {

// Lets another device into an account.
struct LinkCode
{
    std::string account;
    int64_t expiresAt = 0; // UTC seconds
};

struct World
{
    Schedule schedule;
    Misfortune misfortune;
    Sockets sockets{schedule, misfortune};
    Accounts accounts;
    ContentNetwork content;
    std::map<std::string, LinkCode> linkCodes;                // by code
    std::map<std::string, std::set<std::string>> subscribers; // accounts, by chat channel; until they go offline
    Matches matches{*this};
    std::function<void(Account&)> onNewAccount; // may be empty
};

} // namespace Tzor::Server
