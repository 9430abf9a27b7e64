#pragma once
// What screens call guilds' regions and members' ranks, in the player's language.

#include "model/guild/Guild.h"
#include "model/player/UserStat.h"

#include <string>

namespace Tzor::Client::Model {

std::string GetLocalizedRegion(const Guild& guild);
std::string GetLocalizedGuildUserStatus(GuildUserStatus status);

} // namespace Tzor::Client::Model
