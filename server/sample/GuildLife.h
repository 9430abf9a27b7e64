#pragma once
// The life of guilds with sample members: these give the cards that a player asks for, and talk now and then.

#include "model/guild/ChatMessage.h"

namespace Tzor::Server {

struct Account;
struct GuildRecord;
struct World;

void LiveInGuilds(World& world); // from now on, in each guild that has a player online

// Gives the cards for which the time has come since the last call. Once a day, one of the sample members also asks for
// cards.
void ShareSampleCards(World& world, GuildRecord& record);

// Posts a sample member's request for a common card of their deck. Null if the deck has none.
Client::Model::ChatMessage* AskForSampleCards(World& world, GuildRecord& record, const Account& asking);

} // namespace Tzor::Server
