#pragma once
// What the sample members of guilds do for the players among them: they give the cards that a player asks for, and talk
// now and then.

#include "model/guild/ChatMessage.h"

namespace Tzor::Server {

struct Account;
struct GuildRecord;
struct World;

void LiveInGuilds(World& world); // from now on, wherever a player is online

// Catches up with what was given since somebody last looked. Once a day one of the sample members asks, too.
void ShareSampleCards(World& world, GuildRecord& record);

// Posts a sample member's request for a common card of their deck. Null if it has none.
Client::Model::ChatMessage* AskForSampleCards(World& world, GuildRecord& record, const Account& asking);

} // namespace Tzor::Server
