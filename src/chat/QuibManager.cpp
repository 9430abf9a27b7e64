/*
 * Keeps the game's list of chat rooms in step with the channels of the chat service. Open starts a
 * session, and its answer fills the list from the game data, adds the guild's channel and picks
 * the preview's channel. After that, guild changes and new player stats replace the guild's
 * channel, while each frame's update pumps the service, whose published messages lead to badges or
 * automatic replies. The questions about a channel are answered from the same list, by way of
 * Room. Close empties it, so those answers depend on an open session.
 */
#include "chat/QuibManager.h"

#include "chat/kit/MessageTimes.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/guild/GuildTexts.h"
#include "data/notifications/NotificationsManager.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Neighbour.h"
#include "foundation/RandomUtility.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/BuildInfo.h"
#include "net/neighbours/ILanguage.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/Banners.h"
#include "json/Find.h"

#include <fmt/ranges.h>

namespace Krel {

using Tzor::Client::Gamedata::ConstantWrapper;
using Tzor::Client::Gamedata::CurrentGamedata;
using Tzor::Client::Gamedata::GUILD_ROOM;
using Tzor::Client::Gamedata::PLAYER_ROOM;
using Tzor::Client::Model::GuildUserStatus;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

namespace {

constexpr char MODERATOR_COLOR[] = "FFFFFF";
constexpr const char* NICK_COLORS[] = {"FF9300", "FFF800", "A8FF00", "00FF8B", "00F9FF", "90BEFF", "47BEFF", "FF60DA"};

// An empty id stays an empty text and isn't looked up, so game data can leave a text out.
std::string LocalizeIfAny(const std::string& id)
{
    return id.empty() ? id : Localize(id);
}

// Stores the badge for unread chat, but only for players without a guild. Others have the badge of the guild's own
// chat.
void StoreBadgeWithoutGuild()
{
    if (LocalPlayer::Stat().guildId.empty())
        Tzor::Events::NotificationsManager::Instance().StoreNewNotification(Tzor::Events::NotificationType::QUIB_CHAT,
                                                                            QuibManager::ID_QUIB_NOTIFICATION);
}

} // namespace

bool QuibManager::IsChatEnabled()
{
    return ConstantWrapper().GetChatEnabled() == 1;
}

bool QuibManager::IsChatTranslationEnabled()
{
    return ConstantWrapper().GetTranslationEnabled() == 1;
}

std::string QuibManager::ChatReportingChannel()
{
    return ConstantWrapper().GetChatReportingChannel();
}

void QuibManager::OnCreate()
{
    Tzor::Trevane::Services::ServiceLocator::Register<IHostedChat>(*this);
}

// Unregisters first, so that nobody can find this chat through the locator while it closes.
void QuibManager::OnDestroy()
{
    Tzor::Trevane::Services::ServiceLocator::Unregister<IHostedChat>(*this);
    Close();
}

void QuibManager::OnEnable()
{
    auto& events = GameEventsManager::Instance();
    events.RegisterListener(GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE, {this, &QuibManager::OnGuildChange});
    events.RegisterListener(GameEventsConstants::USER_STATS_UPDATED, {this, &QuibManager::OnStatsUpdated});
    Service().onMessagePublished.Add({this, &QuibManager::OnMessagePublished});
}

// Mirrors OnEnable. Each listener added there must be removed here, or the events would still call
// this object after it was disabled.
void QuibManager::OnDisable()
{
    auto& events = GameEventsManager::Instance();
    events.UnregisterListener(GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE, {this, &QuibManager::OnGuildChange});
    events.UnregisterListener(GameEventsConstants::USER_STATS_UPDATED, {this, &QuibManager::OnStatsUpdated});
    Service().onMessagePublished.RemoveAllOf(this);
}

void QuibManager::OnUpdate()
{
    Service().Pump();
}

// Starts a session for the user, after closing the one before. With chat turned off the session
// still opens, but asks for analytics only. A player without a nickname gets an empty name, which
// the service refuses by answering false at once.
void QuibManager::Open(const std::string& userId)
{
    using Quib::Session;
    Close();
    // The answer can come in a later frame, when this object may be gone. So the callback holds a
    // handle and checks it before use.
    Service().Open({.userId = userId,
                    .userName = LocalPlayer::User().nickname.value_or(""),
                    .locale = Tzor::Client::Neighbour<Tzor::Client::ILanguage>().Locale(),
                    .services = Session::ANALYTICS | (IsChatEnabled() ? Session::CHAT | Session::MODERATION : 0),
                    .translate = IsChatTranslationEnabled()},
                   [self = Engine::Handle<QuibManager>(this)](bool opened) {
                       using Tzor::Client::BuildInfo;
                       // False also comes for an opening that a later Open or Close has overtaken.
                       // The rooms must not be filled then, as they would belong to another
                       // session.
                       if (!opened || !self)
                           return;
                       Service().SetBuildVersion(fmt::format("{}_{}", BuildInfo::APP_VERSION, BuildInfo::CL));
                       self.Get()->PopulateChannels();
                   });
}

// Forgets what belongs to the session, including the colours of nicknames, so players may get
// other colours next time. The unlocked stickers stay, since they come from the player's stats and
// not from the chat.
void QuibManager::Close()
{
    Service().Close();
    userColor.clear();
    rooms.clear();
    previewChannelId.clear();
}

// Fills the list once the session is open. It needs the session's user id and name, so it can't
// run before the service has answered.
void QuibManager::PopulateChannels()
{
    const Quib::Session& session = Service().CurrentSession();
    if (const auto gamedata = CurrentGamedata()) {
        // Each row is copied, because its id is replaced by that of the actual channel while the
        // game data must stay as it is.
        for (ChatRoomsData room : gamedata->chatRooms.items) {
            // The guild's row is only a pattern without a guild's id. CheckForGuildChannel
            // completes it and adds the room.
            if (room.isEnable != 1 || room.isPrivate == GUILD_ROOM)
                continue;
            room.id = Tzor::Client::Gamedata::GetRoomId(room, session.userId);
            const bool isNamedAfterPlayer = room.isPrivate == PLAYER_ROOM && room.titleLocId.empty();
            AddRoom(room, isNamedAfterPlayer ? session.userName : LocalizeIfAny(room.titleLocId));
        }
    }
    // Called directly, since no event announces the guild the player is already in. It also picks
    // the preview's channel, so it must follow the loop that adds the rooms.
    OnGuildChange();
    StoreBadgeWithoutGuild();
}

// Subscribes a room and adds it to the list. The name must be ready for display, as it isn't
// localized here. A room whose id is already subscribed is ignored, so no id is listed twice.
void QuibManager::AddRoom(ChatRoomsData room, std::string name)
{
    if (Service().GetChannel(room.id))
        return;
    // The guild's channel asks for filtering whatever its row says. The row is moved into the list
    // only after this call, which still reads its fields.
    Service().SubscribeChannel({.id = room.id,
                                .name = std::move(name),
                                .group = LocalizeIfAny(room.groupLocId),
                                .filterContent = room.profanityFilterEnable == 1 || room.isPrivate == GUILD_ROOM,
                                .readonly = room.isReadOnly == 1,
                                .initialQueryMessageCount = room.fetchHistoryCount});
    rooms.push_back(std::move(room));
}

// Makes the guild's channel match the player's stats. With a channel for guild A and stats that
// say B, it drops A, adds B and returns true. If the stats name no guild, it only drops A, and
// also returns true. If both say A, it returns false and touches nothing.
bool QuibManager::CheckForGuildChannel()
{
    const auto& stat = LocalPlayer::Stat();
    const ChatRoomsData* present = GuildChannel();
    // Nothing changes while the session is closed. Without a guild's channel, an empty guild id
    // means that all is in order.
    if (!Service().IsOpen() || (present ? present->id == stat.guildId : stat.guildId.empty()))
        return false;
    if (present) {
        // The id is a reference into the list, so the service must be done with it before the row
        // is erased.
        Service().UnsubscribeChannel(present->id);
        // The distance from the start of the list is the row's index, such as 2 for the third
        // room. From here on the pointer may only be tested for null, since its row is gone.
        rooms.erase(rooms.begin() + (present - rooms.data()));
    }
    const auto gamedata = CurrentGamedata();
    const auto* pattern = gamedata ? Tzor::Client::Gamedata::FindRoomByType(*gamedata, GUILD_ROOM) : nullptr;
    if (pattern && !stat.guildId.empty()) {
        ChatRoomsData room = *pattern;
        room.id = stat.guildId;
        room.titleLocId = stat.guildName;
        AddRoom(std::move(room), stat.guildName); // not localized, since a guild's name could be a text's key
    }
    // True if an old channel was dropped or a new one could be added. A player in a guild gets
    // false if there was no channel before and the game data has no pattern for one.
    return present || pattern;
}

// Takes the first room in the list's present order that allows previews. Listeners are called even
// if the id is the same as before.
void QuibManager::CheckForPreviewChannel()
{
    const auto room = std::ranges::find(rooms, 1, &ChatRoomsData::includeInPreview);
    previewChannelId = room == rooms.end() ? "" : room->id;
    PreviewChannelUpdated.Call(previewChannelId);
}

// The guild's channel comes first, since it may be the one to preview, or the previewed one that
// has just been dropped.
void QuibManager::OnGuildChange()
{
    CheckForGuildChannel();
    CheckForPreviewChannel();
}

void QuibManager::OnStatsUpdated()
{
    const auto& owned = LocalPlayer::Stat().unlockedStickers;
    // Only adds to the set. A sticker once seen as unlocked remains so, even if later stats leave
    // it out.
    unlockedStickers.insert(owned.begin(), owned.end());
    // If a guild accepts or removes the player while no guild screen is open, nothing sends
    // ON_GUILD_PLAYER_GUILD_CHANGE, and only the new stats tell of the change.
    if (CheckForGuildChannel())
        CheckForPreviewChannel();
}

void QuibManager::SortRooms()
{
    // A stable sort, so rooms with equal sortOrder keep their order. Sorting moves the rows, so a
    // pointer or reference to a room taken earlier may then show another one.
    std::ranges::stable_sort(rooms, {}, &ChatRoomsData::sortOrder);
}

const QuibManager::ChatRoomsData* QuibManager::GuildChannel() const
{
    return Json::FindRow(rooms, GUILD_ROOM, &ChatRoomsData::isPrivate);
}

// Most of the questions below go through here and need no check for null. The result refers to a
// row of the list, so use it before rooms are added, dropped or sorted.
const QuibManager::ChatRoomsData& QuibManager::Room(std::string_view channelId) const
{
    // Even the row for unknown channels names a text for the input field, so GetInputFieldText has
    // something to look up.
    static const ChatRoomsData unknown{.inputFieldLocId = "ID_CHAT_INPUT_FIELD_1"};
    const auto* room = Json::FindRow(rooms, channelId, &ChatRoomsData::id);
    return room ? *room : unknown;
}

bool QuibManager::IsPrivateChannel(std::string_view channelId) const
{
    return Room(channelId).isPrivate == PLAYER_ROOM;
}

bool QuibManager::IsAutoReplayEnabled(std::string_view channelId) const
{
    return Room(channelId).replyEnable == 1;
}

bool QuibManager::IsReportingEnable(std::string_view channelId) const
{
    return Room(channelId).reportEnable == 1;
}

bool QuibManager::IsReadOnlyChannel(std::string_view channelId) const
{
    return Room(channelId).isReadOnly == 1;
}

bool QuibManager::IsProfanityFilterEnable(std::string_view channelId) const
{
    return Room(channelId).profanityFilterEnable == 1;
}

bool QuibManager::IsUserModerator(std::string_view userId, std::string_view channelId) const
{
    return Tzor::Client::Gamedata::IsModerator(Room(channelId), userId);
}

// Joins the prefixes with spaces: "a" and "b" give "a b", and no prefixes give an empty text.
std::string QuibManager::GetChannelMessagePrefixs(std::string_view channelId) const
{
    return fmt::to_string(fmt::join(Room(channelId).prefix, " "));
}

std::string QuibManager::GetInputFieldText(std::string_view channelId) const
{
    return LocalizeIfAny(Room(channelId).inputFieldLocId);
}

int QuibManager::IsWelcomeNoteEnabled(std::string_view channelId) const
{
    return Room(channelId).welcomeNoteEnable;
}

std::string QuibManager::GetWelcomeNote(std::string_view channelId) const
{
    return LocalizeIfAny(Room(channelId).welcomeNoteLocId);
}

std::vector<std::string> QuibManager::GetStickerPacks(std::string_view channelId) const
{
    return Room(channelId).stickerPacks;
}

bool QuibManager::IsProfessorMessage(const Quib::Message& message) const
{
    return message.Value(Quib::DataKey::TYPE) == Quib::DataType::PROFESSOR && IsPrivateChannel(message.to);
}

std::optional<GuildUserStatus> QuibManager::GetGuildUserStatus(const Quib::Message& message) const
{
    // The test for an empty channel is needed because a player without a guild has an empty guild
    // id, which would otherwise equal it.
    if (message.to.empty() || message.to != LocalPlayer::Stat().guildId)
        return std::nullopt;
    using enum GuildUserStatus;
    // The data holds the rank as a name, so it is compared with the name of each known rank.
    // Anything else gives no rank.
    for (const GuildUserStatus rank : {LEADER, CO_LEADER, ELDER, MEMBER})
        if (message.Value(Quib::DataKey::GUILD_USER_STATUS) == GetGuildUserStatusName(rank))
            return rank;
    return std::nullopt;
}

// Moderators are looked up first and their colour isn't stored, since the role depends on the
// channel. The same user can thus have the moderators' colour in one channel and a random one in
// another.
std::string QuibManager::GetUserNickColor(const std::string& userId, std::string_view channelId)
{
    if (IsUserModerator(userId, channelId))
        return MODERATOR_COLOR;
    // Adds an empty entry for a new user, which the next test takes as the sign to pick a colour.
    // Later calls return the same one until Close.
    std::string& color = userColor[userId];
    if (color.empty())
        color = NICK_COLORS[Tzor::Trevane::RandomUtility::RandRange(0, std::size(NICK_COLORS) - 1)];
    return color;
}

// Messages from others may set the badge. The player's own get an automatic reply, if the channel
// is private and has replies enabled.
void QuibManager::OnMessagePublished(const std::string& channelId, const Quib::Message& message)
{
    if (message.from != Service().CurrentSession().userId)
        StoreBadgeWithoutGuild();
    else if (IsPrivateChannel(channelId) && IsAutoReplayEnabled(channelId))
        DoAutoReply(message);
}

// Answers the player's message with the channel's default reply. The player's own client sends it, but the type
// PROFESSOR makes the chat show the system as the sender.
void QuibManager::DoAutoReply(const Quib::Message& message)
{
    // The reply is sent under the player's own id, so it comes back through OnMessagePublished
    // like a typed message. Without this test each reply would cause another, without end.
    if (IsProfessorMessage(message))
        return;
    const int64_t nowMs = Quib::UI::Utils::Now();
    Service().Publish(
        {.channelId = message.to,
         .body = LocalizeIfAny(Room(message.to).defaultReplyLocId),
         .data = {{Quib::DataKey::CLIENT_ID, std::to_string(nowMs)}, {Quib::DataKey::TYPE, Quib::DataType::PROFESSOR}}},
        [](const Quib::Error& error) {
            if (error)
                Engine::LogWarning("the chat's automatic reply failed: {}", error->reason);
        });
}

void QuibManager::DoReportMessage(const Quib::Message& message, const std::string& reason)
{
    if (reason.empty())
        return;
    // The chosen reason serves as both offense and description. The body is the text as this
    // client keeps it, which may be cut.
    Service().ReportMessage({.channelId = message.to,
                             .body = message.body,
                             .messageId = std::to_string(message.id),
                             .language = Service().CurrentSession().locale,
                             .userId = message.from,
                             .offense = reason,
                             .description = reason},
                            [](const Quib::Error& error) {
                                // The player is told of the outcome either way, with one text for
                                // failure and another for success.
                                SendGlobalNotification("icon_info", Localize(error ? "ID_CHAT_REPORT_NOTIFICATION_2"
                                                                                   : "ID_CHAT_REPORT_NOTIFICATION_1"));
                            });
}

void QuibManager::SendGlobalNotification(const std::string& icon, const std::string& message)
{
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_SEND_GLOBAL_NOTIFICATION,
                                                   NotificationInfo{icon, message});
}

// The service drops this while no session is open, so such a purchase isn't tracked later either.
void QuibManager::ReportPurchase(const Tzor::Client::Model::ProductInfo& product, const std::string& receipt)
{
    Service().Track("purchase", {{"product", product.id},
                                 {"price", fmt::to_string(product.priceVal)},
                                 {"currency", product.currency},
                                 {"receipt", receipt}});
}

// Sends the rank by name, or as its number if it has no name, so a nameless status 7 would be sent
// as "7".
void QuibManager::ReportGuildMessage(const Tzor::Client::Model::ChatMessage& sent)
{
    const std::string rank = GetGuildUserStatusName(sent.guildStatus);
    Service().TrackTextMessage(
        sent.room, sent.message, sent.from,
        {{"dimension1", sent.room},
         {"dimension2", rank.empty() ? std::to_string(static_cast<int>(sent.guildStatus)) : rank}});
}

} // namespace Krel
