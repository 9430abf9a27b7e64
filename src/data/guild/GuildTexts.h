#pragma once
// The names of guilds' regions and members' ranks, in the player's language.

#include "model/guild/Guild.h"
#include "model/player/UserStat.h"

#include <string>

namespace Tzor::Client::Model {

std::string GetLocalizedRegion(const Guild& guild);
std::string GetLocalizedGuildUserStatus(GuildUserStatus status);

// The rank's name for the server and for reports, which isn't translated: "CO_LEADER". Empty for NONE and unknown
// numbers.
std::string GetGuildUserStatusName(GuildUserStatus status);

} // namespace Tzor::Client::Model
