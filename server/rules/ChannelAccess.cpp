/*
 * Picks the row of the game data that governs a channel for a player, and delivers messages under
 * that choice. RoomFor answers null when the player may not take part. Publish asks it again for
 * the subscribers at every send, so an earlier subscription gives no lasting access.
 */
#include "server/rules/ChannelAccess.h"

#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "server/World.h"
#include "server/rules/Guilds.h"

namespace Tzor::Server {

using namespace Client::Gamedata;

const ChatRoomsData* RoomFor(World& world, const Account& player, const std::string& channelId)
{
    const auto& gamedata = world.content.Gamedata();
    if (ConstantWrapper(gamedata).GetChatEnabled() != 1)
        return nullptr;
    if (const GuildRecord* guild = FindGuild(world, channelId))
        return guild->members.contains(player.id) ? FindRoomByType(gamedata, GUILD_ROOM) : nullptr;
    const ChatRoomsData* room = FindRoom(gamedata, channelId, player.id);
    // A row of the guild type is refused here, because that room is reached through a guild's id,
    // where membership is checked.
    return room && room->isEnable == 1 && room->isPrivate != GUILD_ROOM ? room : nullptr;
}

void Publish(World& world, Quib::Message message, bool persist)
{
    message = world.channels.Add(std::move(message), persist);

    // Players who have left the guild since they subscribed get no more of its messages.
    std::set<std::string>& listeners = world.subscribers[message.to];
    std::erase_if(listeners, [&](const auto& id) { return !RoomFor(world, *world.accounts.Find(id), message.to); });
    for (const std::string& id : listeners)
        world.sockets.Push(id, "/channel/published", message, Receipt::WANTED);
}

} // namespace Tzor::Server
