#pragma once
// What sample members do in their guilds: they give cards to players who ask for some, and talk now and then.

#include "model/guild/ChatMessage.h"

namespace Tzor::Server {

struct Account;
struct GuildRecord;
struct World;

void LiveInGuilds(World& world); // starts the gifts and the talk, in each guild that has a player online

// Gives the cards that have become due since the last call. Once a day, one of the sample members also asks for cards.
void ShareSampleCards(World& world, GuildRecord& record);

// Posts a sample member's request for a common card of their deck. Null if the deck has none.
Client::Model::ChatMessage* AskForSampleCards(World& world, GuildRecord& record, const Account& asking);

} // namespace Tzor::Server
