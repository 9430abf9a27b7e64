// This server's replacement for the hosted chat service: the rooms of the game data, and a channel for each guild. The
// sender of a message is the player who is logged in, whatever the client says.

#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/TableLookup.h"
#include "data/guild/GuildTexts.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/ChannelAccess.h"
#include "server/rules/Guilds.h"
#include "server/rules/WordFilter.h"
#include "json/Find.h"

namespace Tzor::Server {

using Client::Gamedata::ChatRoomsData;
using Client::Gamedata::GUILD_ROOM;
using Client::Gamedata::PLAYER_ROOM;

namespace {

constexpr int MAX_PAGE = 200;
constexpr size_t MAX_POST_BODY = 1000; // UTF-16 units, including the prefix that clients add in some rooms
constexpr size_t MAX_POST_VALUE = 100;
constexpr size_t MAX_OFFENSE = 300;

Client::ResponseError Forbidden()
{
    return Refuse(403, "ID_CHAT_FORBIDDEN_MESSAGE");
}

// Copies only the keys that the sender may set. In a guild's channel the server itself adds the sender's rank.
// Automatic replies are accepted only in a player's own room.
Quib::MessageData CheckedData(const Quib::MessageData& sent, const ChatRoomsData& room, const Account& player)
{
    using namespace Quib::DataKey;
    Quib::MessageData data;
    // The keys are a list of what is allowed, so anything else the client sends is dropped without
    // an error. The test for PROFESSOR looks at the value of whichever key is being copied.
    for (const char* key : {CLIENT_ID, TYPE, STICKER_ID, PHRASE_ID})
        if (const std::string* value = sent.Find(key);
            value && (*value != Quib::DataType::PROFESSOR || room.isPrivate == PLAYER_ROOM))
            data.emplace_back(key, Shorten(*value, MAX_POST_VALUE));
    // The client's value is ignored: sending the key only asks for the rank, which is read from
    // the player's own record.
    if (sent.Find(GUILD_USER_STATUS) && room.isPrivate == GUILD_ROOM)
        data.emplace_back(GUILD_USER_STATUS, GetGuildUserStatusName(player.stat->guildUserStatus));
    return data;
}

bool IsLockedSticker(const World& world, const Account& player, std::string_view id)
{
    // An id that the game data doesn't have counts as not locked. A sticker is locked only if it
    // is for sale, its first cost is above zero and the player hasn't unlocked it.
    const auto* sticker = Client::Gamedata::FindByPK(world.content.Gamedata().chatStickers, id);
    return sticker && sticker->purchaseable == 1 && !sticker->cost.empty() && GetValue(sticker->cost.front()) > 0 &&
           std::ranges::count(player.stat->unlockedStickers, id) == 0;
}

std::span<const Quib::Message> HistoryOf(World& world, const std::string& channelId)
{
    // The span only views the stored messages, so it must not be used after the channel's history
    // changes. A channel without history gives an empty span.
    const auto* history = world.channels.history.Find(channelId);
    return history ? std::span(*history) : std::span<const Quib::Message>();
}

} // namespace

Reply SubscribeToChannel(Call& call)
{
    const std::string channelId = call.Text("channelId");
    // Access is checked before the subscribers are touched, because operator[] would add an entry
    // for any id that a client makes up.
    if (!RoomFor(call.world, call.Player(), channelId))
        return Forbidden();
    call.world.subscribers[channelId].insert(call.Player().id);
    return {};
}

Reply UnsubscribeFromChannel(Call& call)
{
    // No access is needed here, so a player who has lost access to a room can still unsubscribe.
    // With find, an unknown channel adds no entry and the call still succeeds.
    if (const auto found = call.world.subscribers.find(call.Text("channelId")); found != call.world.subscribers.end())
        found->second.erase(call.Player().id);
    return {};
}

Reply GetLatestOfChannel(Call& call)
{
    const std::string channelId = call.Text("channelId");
    if (!RoomFor(call.world, call.Player(), channelId))
        return Forbidden();
    const auto history = HistoryOf(call.world, channelId);
    // The binary search needs the history in ascending order of id. It stops at the first id that
    // isn't below `before`, so that message is left out. With ids 1 to 10, `before` 8 and `count`
    // 3, the reply has 5, 6 and 7; asking again with `before` 5 gives 2, 3 and 4.
    const auto end = call.Member("before")
                         ? std::ranges::lower_bound(history, call.Number("before"), {}, &Quib::Message::id)
                         : history.end();
    // The upper limit includes the number of messages before `end`, so `end - count` can't fall
    // before the start of the history. A negative count becomes 0 and gives an empty page.
    const auto count = std::clamp<int64_t>(call.Number("count"), 0, std::min<int64_t>(MAX_PAGE, end - history.begin()));
    // The parentheses matter: with braces this would be a vector of two iterators instead of a
    // copy of the messages.
    return std::vector(end - count, end);
}

Reply PublishToChannel(Call& call)
{
    World& world = call.world;
    const Account& player = call.Player();
    const auto post = call.Body<Quib::Post>();
    const ChatRoomsData* room = RoomFor(world, player, post.channelId);
    if (!room || (room->isReadOnly == 1 && !Client::Gamedata::IsModerator(*room, player.id)))
        return Forbidden();

    // The client can ask for the filter, but can't switch it off where the room or a guild's
    // channel requires it.
    const bool isFiltered = post.filter || room->profanityFilterEnable == 1 || room->isPrivate == GUILD_ROOM;
    Quib::Message message{.from = player.id,
                          .nick = player.user->nickname.value_or(""),
                          .to = post.channelId,
                          .data = CheckedData(post.data, *room, player),
                          .created = UtcMilliseconds()};
    // An empty body is fine if a type says what the message is. The type is read from the checked
    // data, so an automatic reply without text is refused outside a player's own room, where
    // CheckedData has dropped its type.
    if ((post.body.empty() && message.Value(Quib::DataKey::TYPE).empty()) ||
        Trevane::Utf16Length(post.body) > MAX_POST_BODY ||
        IsLockedSticker(world, player, message.Value(Quib::DataKey::STICKER_ID)))
        return Refuse();
    message.body = isFiltered ? FilterWords(post.body) : post.body;
    // Players can report only messages that are kept. So a room with reports keeps all messages.
    Publish(world, std::move(message), post.persist || room->reportEnable == 1);
    return {};
}

Reply ReportChannelMessage(Call& call)
{
    const auto report = call.Body<Quib::Report>();
    const ChatRoomsData* room = RoomFor(call.world, call.Player(), report.channelId);
    if (!room || room->reportEnable != 1)
        return Forbidden();
    const auto history = HistoryOf(call.world, report.channelId);
    // The reported message is taken from the stored history, so the client names it only by its id
    // and can't supply its text.
    const auto message = std::ranges::find(history, call.Number("messageId"), &Quib::Message::id);
    if (message == history.end() || report.offense.empty())
        return Refuse();

    call.world.channels.Add({call.Player().id, *message, Shorten(report.offense, MAX_OFFENSE)});
    return {};
}

} // namespace Tzor::Server
