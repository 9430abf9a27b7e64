#pragma once
// What replies have said about the logged-in player. ClientManager has one for the whole run; main thread only.

#include "model/Response.h"

#include <optional>
#include <string>

namespace Tzor::Client {

struct PlayerSession
{
    std::optional<Model::User> user; // none: nobody is logged in
    std::string playerId;            // of the player who logged in last
    std::optional<Model::UserStat> stat;
    std::optional<Model::UserStat> previousStat; // copied by StoreCurrentUserStat, to show what changed
    std::string token;                           // of this login
    std::optional<ResponseGameData> gamedata;    // the version to use, from the latest reply that names one
    bool hasBillingKey = false;                  // the server has sent it, so the store's billing is starting
    std::string fyberAppId; // this and the next: the ad vendor's settings, as the server last sent them
    std::string fyberClientKey;

    // The id under which the server knows a request of this login; empty if nobody is logged in.
    std::string ServerIdOf(const std::string& requestId) const
    {
        return user && !token.empty() ? user->id.value_or("") + "-" + requestId : "";
    }
};

} // namespace Tzor::Client
