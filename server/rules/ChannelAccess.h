#pragma once
// The chat's channels: the rooms of the game data, and one for each guild.

#include "model/gamedata/GamedataWrapper.h"
#include "model/guild/ChannelMessage.h"

#include <string>

namespace Tzor::Server {

struct Account;
struct World;

// The row with the channel's rules; null if the player may not be in it.
const Client::Gamedata::ChatRoomsData* RoomFor(World& world, const Account& player, const std::string& channelId);

// Sends the message to all subscribers of its channel, and keeps it in the channel's history if it is to persist.
void Publish(World& world, Quib::Message message, bool persist = true);

} // namespace Tzor::Server
