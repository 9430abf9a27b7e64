/*
 * Keeps the guild's chat in memory and in step with the server. Connect fetches the latest
 * messages, TakeMessages replaces the list with them, and StartListening then feeds each pushed
 * message through UpdateMessage, as SendChatMessage does with the player's own. The list stays
 * sorted by timestamp, which Merge relies on, and edition rises when entries are removed, replaced
 * as a whole or inserted before others. The attempt number makes answers to outdated connects
 * harmless. Messages nobody can act on any more are dropped, and the rest of the UI learns of
 * changes through events, banners and badges.
 */
#include "ui/guild/chat/ChatManager.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/guild/CardRequests.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/AnalyticsManager.h"
#include "data/player/CardManager.h"
#include "engine/device/Preferences.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "foundation/storage/StoredRecord.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/ChatService.h"
#include "net/transport/Client.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/Banners.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/guild/GuildHelpers.h"
#include "ui/guild/chat/DonationNotices.h"
#include "ui/guild/page/GuildTabController.h"
#include "ui/guild/page/SeenGuildProgress.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::ConstantWrapper;
using namespace Guilds;
using Engine::Preferences;
using Model::GuildMessageTypes;
using Tzor::Client::ChatService;
using Tzor::Client::ClientManager;
using Tzor::Client::Error;
using Tzor::Events::NotificationsManager;
using Tzor::Events::NotificationType;
using Tzor::Trevane::GameModeType;
using Tzor::Trevane::Localize;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

constexpr char NEW_MESSAGE_EVENT[] = "/chat/message-received";
constexpr char GUILD_UPDATE_EVENT[] = "/guild/update";
constexpr char GUILD_MEMBER_MATCH_STATUS[] = "/guild/member-match-status";
constexpr char PREFS_KEY_SUFFIX[] = "_CHAT_LAST_CONNECT_TIMESTAMP";
constexpr char DONATIONS_PREFS_KEY_SUFFIX[] = "_LAST_DONATIONS_CHECK";

// The player's id is part of the key, so that accounts sharing a device keep separate times and
// donor lists.
std::string ChatPreferenceKey(const char* suffix)
{
    return LocalPlayer::User().id.value_or("") + suffix;
}

bool IsInGameMode(GameModeType type)
{
    const auto* modes = Tzor::Trevane::GameModeManager::Existing();
    return modes && modes->CurrentModeType == type;
}

bool IsCardRequest(const Model::ChatMessage& message)
{
    return message.messageType == GuildMessageTypes::ASK_DONATION;
}

// Whether the donation cooldown since joining is still running. With a cooldown of 2 hours, a
// player who joined at second 1000 has just joined until second 8200. A join time of 0 means that
// none is known, and gives false.
bool HasJustJoined()
{
    const int joined = LocalPlayer::Stat().guildJoinAtSeconds;
    const double hours = ConstantWrapper().GetDonationCooldownHours();
    return joined != 0 && joined + hours * 3600 > LocalPlayer::ServerTime();
}

void SendBanner(std::string icon, std::string text)
{
    Events().BroadcastMessage(Event::ON_SEND_GLOBAL_NOTIFICATION, NotificationInfo{std::move(icon), std::move(text)});
}

} // namespace

void ChatManager::OnCreate()
{
    ServiceLocator::Register<IChat>(*this);
}

void ChatManager::OnDestroy()
{
    ServiceLocator::Unregister<IChat>(*this);
    if (isConnected)
        Disconnect();
}

void ChatManager::OnPause(bool paused)
{
    if (paused)
        return;
    // If this stayed set, Connect would see the same guild and return without fetching what was
    // missed during the pause.
    isConnected = false;
    CatchUpSoon();
}

void ChatManager::OnReconnect()
{
    // An empty guildId gets past the shortcut in Connect even while an earlier attempt is still
    // waiting for its answer.
    guildId.clear();
    CatchUpSoon();
}

// Connects the chat again, which fetches the messages that were missed. It waits a moment, since the connection is
// still being restored. After a long pause a new login begins, which connects the chat itself.
void ChatManager::CatchUpSoon()
{
    constexpr double SECONDS = 0.5;
    CallAfter(SECONDS, [this] {
        // Checked when the delay has passed, because the client may have become ready, or lost its
        // user, in the meantime.
        if (const ClientManager& client = ClientManager::Instance(); client.IsClientReady() && client.User())
            Connect();
    });
}

void ChatManager::Connect(Callback onConnect)
{
    if (IsInGameMode(GameModeType::GuildMode))
        NotificationsManager::Instance().RemoveAllNotifications(NotificationType::GUILDS);
    // The chat of this guild is already connected or on its way, so onConnect runs at once. If it
    // is still on its way, the messages aren't there yet, and hasLateCaller makes the answer
    // broadcast ON_CHAT_CONNECTED for this caller.
    if ((isConnecting || isConnected) && !guildId.empty() && guildId == LocalPlayer::Stat().guildId) {
        hasLateCaller |= isConnecting;
        return onConnect ? onConnect() : void();
    }
    guildId = LocalPlayer::Stat().guildId;
    // A player without a guild has no chat to connect, and onConnect isn't called.
    if (guildId.empty())
        return;

    // Both durations, in seconds, have to be set before the answer arrives, because TakeMessages
    // uses them to decide which challenges are over. A regular time of 180 and an overtime of 60
    // give a friendlyLength of 240. Without gamedata the previous length stays.
    friendlyTimeout = ConstantWrapper().GetPVPFriendlyBattleTimeout();
    if (const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata()) {
        using namespace Tzor::Client::Gamedata;
        if (const auto* mode = FindByPK(gamedata->battleModes, DataBattleMode::FRIENDLY))
            friendlyLength = mode->regularTimer + mode->overtimeLength;
    }
    isConnecting = true;
    isConnected = false;
    ClientManager::Instance().Get<ChatService>().Connect([this, alive = Engine::Handle<ChatManager>(this),
                                                          ticket = ++attempt,
                                                          onConnect](const Error& error, const auto& reply) {
        // Drops an answer that a newer Connect or a reset has overtaken. If the guild changes
        // while attempt 1 is waiting, attempt 2 begins, and the late answer with ticket 1 no
        // longer matches. Its onConnect isn't called either.
        if (!alive || ticket != attempt)
            return;
        isConnecting = false;
        // After an error both flags are false, so the next Connect tries again.
        isConnected = !error;
        if (isConnected) {
            // The list is replaced before listening begins. The other way round, a message pushed
            // in between could be overwritten by the older list.
            TakeMessages(reply.lastMessages);
            StartListening();
        }
        // Also runs after a failed attempt, so a caller that needs the messages has to look at the
        // connection itself.
        if (onConnect)
            onConnect();
        // The event goes out for late callers, even after an error, and for a successful connect
        // that had no callback. A lone caller with a callback has been told already.
        if (std::exchange(hasLateCaller, false) || (isConnected && !onConnect))
            Events().BroadcastMessage(Event::ON_CHAT_CONNECTED);
    });
}

void ChatManager::TakeMessages(std::vector<MessagePtr> received)
{
    messages = std::move(received);
    // Null entries go first, since the sort and all later steps read through the pointers.
    std::erase(messages, nullptr);
    std::ranges::stable_sort(messages, {}, &ChatMessage::timestamp);
    ++edition;
    CheckDuplicateDonationRequests();
    // The player's own request is copied before finished ones are removed. A request that was
    // completed while the player was away would otherwise be lost to CheckForDonationsWhileAway.
    activeUserDonationRequest.reset();
    for (const MessagePtr& message : messages)
        if (IsCardRequest(*message) && IsPlayer(message->from))
            activeUserDonationRequest = *message;
    Remove([this](const ChatMessage& message) { return IsOver(message); });
    StoreUnreadBadges();
}

// Gives a badge to each message since the last connect that the player has neither read nor written. The time of that
// connect is stored in whole seconds; some devices still have it as a float.
void ChatManager::StoreUnreadBadges() const
{
    Preferences& preferences = Preferences::Instance();
    const std::string key = ChatPreferenceKey(PREFS_KEY_SUFFIX);
    std::vector<std::string> unread;
    // Without a stored time, as at the first connect of this account on the device, old messages
    // get no badges, and only the time is stored.
    if (preferences.HasKey(key)) {
        const int lastConnect = preferences.GetInt(key, static_cast<int>(preferences.GetFloat(key)));
        const int64_t lastSeen = SeenGuildProgress::GetLastSeenMessage().value_or(0);
        // Message times are in milliseconds and the last connect is in seconds. With a last
        // connect at 1000, a message at 1000900 is cut to 1000 and gets no badge, while one at
        // 1001000 gets one.
        for (const MessagePtr& message : messages)
            if (message->timestamp / 1000 > lastConnect && message->timestamp > lastSeen && !IsPlayer(message->from))
                unread.push_back(std::to_string(message->timestamp));
    }
    preferences.SetInt(key, static_cast<int>(LocalPlayer::ServerTime()));
    NotificationsManager::Instance().StoreNewNotifications(NotificationType::CHAT, unread);
}

void ChatManager::StartListening()
{
    // Takes off the handlers of an earlier connect, so that they don't remain next to the new
    // ones.
    StopListening();
    const auto client = ClientManager::Instance().CurrentClient();
    if (!client)
        return;
    isListening = true;
    // The handlers hold a Handle rather than a bare pointer, since the client can outlive this
    // component.
    const Engine::Handle<ChatManager> self(this);
    client->On<ChatMessage>(NEW_MESSAGE_EVENT, [self](const Error&, const auto& message) {
        if (self && message)
            self.Get()->UpdateMessage(*message, true);
    });
    client->On<Model::Guild>(GUILD_UPDATE_EVENT, [self](const Error&, const auto& guild) {
        if (self && guild)
            self.Get()->OnGuildUpdate(*guild);
    });
    client->On<Model::GuildMemberMatchStatus>(
        GUILD_MEMBER_MATCH_STATUS, [self](const Error& error, const auto& member) {
            if (!self || error || !member)
                return;
            self.Get()->membersMatchStatus[member->memberNickname] = member->matchStatus > 0;
            Events().BroadcastMessage(Event::ON_GUILD_MEMBER_MATCH_STATUS);
        });
}

void ChatManager::StopListening()
{
    // Asks Existing because this also runs from OnDestroy, where a new ClientManager must not be
    // made. The flag is cleared even if the client is already gone.
    const auto client = ClientManager::Existing() ? ClientManager::Existing()->CurrentClient() : nullptr;
    if (std::exchange(isListening, false) && client)
        for (const char* event : {NEW_MESSAGE_EVENT, GUILD_UPDATE_EVENT, GUILD_MEMBER_MATCH_STATUS})
            client->Off(event);
}

void ChatManager::Disconnect()
{
    // The local state is reset first, so the chat counts as disconnected without waiting for the
    // server, whose answer is ignored.
    ResetChatConnection();
    if (ClientManager* client = ClientManager::Existing(); client && client->CurrentClient())
        client->Get<ChatService>().Disconnect([](const Error&) {});
}

void ChatManager::ResetChatConnection()
{
    guildId.clear();
    isConnected = isConnecting = false;
    // Makes the answer of a connect that is still waiting fail its ticket check.
    ++attempt;
    StopListening();
}

void ChatManager::OnGuildUpdate(const Model::Guild& pushed)
{
    // Only experience and level are taken from the pushed guild. The other fields of the cached
    // guild stay as they are, and without a cached guild the push is ignored.
    const GuildPtr guild = CurrentGuild::Get();
    if (!guild)
        return;
    guild->xp = pushed.xp;
    const int previousLevel = std::exchange(guild->level, pushed.level);
    Events().BroadcastMessage(Event::ON_GUILD_XP_UPDATE);
    if (pushed.level != previousLevel)
        Events().BroadcastMessage(Event::ON_GUILD_LEVEL_UP, previousLevel);
}

// Takes in one new or changed message. increaseCounter is true for messages pushed by the server
// and false for the stored copy of one the player has just sent. It decides whether a donation
// adds to the player's cards.
void ChatManager::UpdateMessage(const ChatMessage& message, bool increaseCounter)
{
    if (IsCardRequest(message) && !IsPlayer(message.from) && HasJustJoined())
        return;
    const bool isOver = IsOver(message);
    // A message that is over is merged as well, so that the steps below treat it like the others.
    // It is removed only after them.
    const bool isNew = Merge(message);
    // Own messages count as seen, and so do those that arrive while the chat is open on the
    // visible guild page. Neither gets a badge.
    const bool isSeen = IsPlayer(message.from) || (screen && screen.Get()->IsActive() && IsPageShown());
    if (isNew && !isOver && !isSeen)
        NotificationsManager::Instance().StoreNewNotification(NotificationType::CHAT,
                                                              std::to_string(message.timestamp));

    if (IsCardRequest(message)) {
        OnCardRequest(message, increaseCounter);
        CheckDuplicateDonationRequests();
    }
    if (isOver)
        RemoveMessageAtTimestamp(message.timestamp);
    if (message.messageType == GuildMessageTypes::FRIENDLY_BATTLE) {
        // Only an open challenge from someone else calls for a banner. Later changes of the same
        // challenge just raise the event.
        if (message.statusCounter == Model::CHALLENGE_OPEN && !isOver && !IsPlayer(message.from))
            SendBanner("icon_friendlybattle",
                       Localize("ID_NOTIFICATION_USER_LOOKING_FOR_BATTLE_FORMAT", {NameInRichText(message.from)}));
        Events().BroadcastMessage(Event::ON_GUILD_FRIENDLY_BATTLE_MESSAGE);
    }
    OnMembersChanged(message, isNew);
    // RemoveRequestsOfLeaver stands first because it has to run each time; behind a true isNew it
    // would be skipped. A plain change to a known message doesn't raise this event.
    if (RemoveRequestsOfLeaver(message) || isNew || isOver)
        Events().BroadcastMessage(Event::GUILD_MESSAGE_RECEIVED);
}

// Sorts the message in, or replaces the one with the same timestamp. Returns whether it was new. A new message can be
// older than others: a card request that UpdateMessage ignored, since the player had just joined, is sent again with
// each donation.
bool ChatManager::Merge(const ChatMessage& message)
{
    const auto place = std::ranges::lower_bound(messages, message.timestamp, {}, &ChatMessage::timestamp);
    // The existing object is overwritten, not exchanged, so whoever shares the pointer sees the
    // new content.
    if (place != messages.end() && (*place)->timestamp == message.timestamp) {
        **place = message;
        return false;
    }
    // Counts only an insertion that moves later messages. With messages at 10, 20 and 30, one at
    // 25 raises edition and one at 40 doesn't. It has to be worked out before the insertion, which
    // invalidates the iterator.
    edition += place != messages.end();
    messages.insert(place, std::make_shared<ChatMessage>(message));
    return true;
}

bool ChatManager::Remove(const std::function<bool(const ChatMessage&)>& condition)
{
    const bool isAny = std::erase_if(messages, [&](const MessagePtr& message) { return condition(*message); }) > 0;
    // Rises by one per call, however many messages were removed, and not at all if there were
    // none.
    edition += isAny;
    return isAny;
}

// Whether the message can be removed: nobody can act on it any more, and it says nothing worth keeping.
bool ChatManager::IsOver(const ChatMessage& message) const
{
    return IsDonationComplete(message) ||
           (message.messageType == GuildMessageTypes::ASK_TO_JOIN &&
            message.statusCounter == Model::APPLICATION_ANSWERED) ||
           (message.messageType == GuildMessageTypes::FRIENDLY_BATTLE && !IsFriendlyBattleMessageValid(message));
}

void ChatManager::OnCardRequest(const ChatMessage& request, bool increaseCounter)
{
    const bool isOwn = IsPlayer(request.from);
    // Kept as a copy, so it survives the removal of the message once the request is complete.
    if (isOwn)
        activeUserDonationRequest = request;
    if (isOwn && request.statusCounter == 0) // the stored donors gave to the previous request, and may give again
        Preferences::Instance().DeleteKey(ChatPreferenceKey(DONATIONS_PREFS_KEY_SUFFIX));
    // A counter below 1 means that nobody has donated yet, so there is no card to add and nothing
    // to announce.
    if (request.statusCounter < 1 || !request.payload)
        return;

    const auto card = Model::GetDonationItemCard(*request.payload);
    // Adds the one card of this donation to the local amount and tells the player who gave it.
    // Without a named donor, the banner shows the localized guild title instead.
    if (card && isOwn && increaseCounter) {
        CardManager::Instance().UpdateCardAmounts({{card->id, 1}});
        const std::string& donor = request.payload->currentDonator;
        const CardModelPtr model = CardRules::Find(card->id);
        SendBanner("icon_requestcards",
                   Localize("ID_NOTIFICATION_CARD_DONATED_FORMAT",
                            {NameInRichText(donor.empty() ? Tzor::Trevane::Localize("ID_GLOBAL_GUILDTITLE") : donor),
                             "1", model ? UICardUtility::GetLocalizedName(*model) : ""}));
    }
    Events().BroadcastMessage(Event::ON_CARD_DONATED, card ? card->id : std::string());
}

void ChatManager::OnMembersChanged(const ChatMessage& message, bool isNew)
{
    using enum GuildMessageTypes;
    const GuildMessageTypes type = message.messageType;
    const bool isOwnWill = type == JOINED_GUILD || type == LEFT_GUILD;
    const bool isByOfficer = type == USER_KICKED || type == PROMOTED || type == DEMOTED;
    const bool isInMenu = IsInGameMode(GameModeType::KrelMenuMode);
    // Joining and leaving matter unless it was the player's own doing. Kicks, promotions and
    // demotions matter only in the menu. Messages of other types end here.
    if (isOwnWill ? IsPlayer(message.from) : !isByOfficer || !isInMenu)
        return;
    // The player's own rank or membership has changed, so everything is loaded again rather than
    // patched, and the member count below isn't touched.
    if (isByOfficer && message.payload && IsPlayer(message.payload->targetId))
        return GuildTabController::GetStatsAndReloadGuilds();
    // Only a new message changes the count, so that one sent again doesn't count twice. From 30
    // members, a join gives 31 and a kick 29, while a promotion leaves 30.
    if (const GuildPtr guild = CurrentGuild::Get(); guild && isNew)
        guild->totalUsers += type == JOINED_GUILD ? 1 : type == LEFT_GUILD || type == USER_KICKED ? -1 : 0;
    Events().BroadcastMessage(Event::ON_GUILD_SHOULD_CALL_SERVER);
}

bool ChatManager::RemoveRequestsOfLeaver(const ChatMessage& message)
{
    const bool isKick = message.messageType == GuildMessageTypes::USER_KICKED && message.payload;
    if (!isKick && message.messageType != GuildMessageTypes::LEFT_GUILD)
        return false;
    // A kick names the member in its payload, since its sender is someone else; a member who
    // leaves is the sender.
    const std::string& leaver = isKick ? message.payload->targetId : message.from;
    return Remove([&](const ChatMessage& other) { return IsCardRequest(other) && other.from == leaver; });
}

// Only the newest request of each member stays.
void ChatManager::CheckDuplicateDonationRequests()
{
    // The list is sorted by time, so a later request overwrites an earlier one of the same member.
    // If a member has requests at 10 and 40, the one at 40 stays. The removal compares addresses,
    // which works because the map points at the very objects in the list.
    std::map<std::string, const ChatMessage*> newest;
    for (const MessagePtr& message : messages)
        if (IsCardRequest(*message))
            newest[message->from] = message.get();
    Remove([&](const ChatMessage& other) { return IsCardRequest(other) && newest[other.from] != &other; });
}

void ChatManager::RemoveMessageAtTimestamp(int64_t timestamp)
{
    Remove([timestamp](const ChatMessage& message) { return message.timestamp == timestamp; });
}

void ChatManager::ClearMessages()
{
    messages.clear();
    ++edition;
}

bool ChatManager::IsDonationComplete(const ChatMessage& message)
{
    // The counter holds the donations received so far: with a donationMax of 10, the tenth
    // completes the request. A request without a payload doesn't count as complete.
    return IsCardRequest(message) && message.payload && message.statusCounter >= message.payload->donationMax;
}

bool ChatManager::IsFriendlyBattleMessageValid(const ChatMessage& message) const
{
    const auto now = static_cast<int64_t>(LocalPlayer::ServerTime());
    if (message.messageType != GuildMessageTypes::FRIENDLY_BATTLE ||
        message.statusCounter == Model::CHALLENGE_WITHDRAWN)
        return false;
    // An open challenge lasts friendlyTimeout seconds from its sending. With a timeout of 300, one
    // sent at 1000000 milliseconds is valid up to and including second 1300.
    if (message.statusCounter == Model::CHALLENGE_OPEN)
        return now - message.timestamp / 1000 <= friendlyTimeout;
    // An accepted challenge stays while its battle can still be running, counted from the
    // acceptance, and is invalid without a payload. The remaining states stay valid without a time
    // limit.
    return message.statusCounter != Model::CHALLENGE_ACCEPTED ||
           (message.payload && now - message.payload->friendlyAcceptTimestamp / 1000 <= friendlyLength);
}

void ChatManager::SendChatMessage(const std::string& text, Tzor::Client::Done callback)
{
    ClientManager::Instance().Get<ChatService>().SendMessage(
        text, [self = Engine::Handle<ChatManager>(this), text, callback](const Error& error, const MessagePtr& stored) {
            if (const auto* analytics = AnalyticsManager::Existing(); analytics && self && !error)
                analytics->ReportChatEvent("guild", self.Get()->guildId,
                                           static_cast<int>(Tzor::Trevane::Utf16Length(text)));
            if (self && stored) {
                // Shows the message without waiting for a push. If it is pushed too, Merge finds
                // the same timestamp and replaces it instead of adding a second one.
                self.Get()->UpdateMessage(*stored, false);
                Tzor::Client::Neighbour<Tzor::Client::IHostedChat>().ReportGuildMessage(*stored);
            }
            // Runs even if this component is gone by then, and after errors too.
            if (callback)
                callback(error);
        });
}

void ChatManager::CheckForDonationsWhileAway(Callback onComplete)
{
    const auto& request = activeUserDonationRequest;
    // With no own request, no donors or no item there is nothing to report, and the caller goes on
    // at once.
    if (!request || !IsPlayer(request->from) || request->donatedBy.empty() || !request->payload ||
        !request->payload->itemId)
        return onComplete ? onComplete() : void();

    const std::string key = ChatPreferenceKey(DONATIONS_PREFS_KEY_SUFFIX);
    // The stored donors are read before the current ones replace them; in the reverse order nobody
    // would be new. Storing them before the popup opens means that the same donations aren't
    // reported again at the next check.
    const Donors donors = CountNewDonors(*request, Tzor::Trevane::ReadStored<std::vector<std::string>>(key));
    Tzor::Trevane::WriteStored(key, request->donatedBy);
    // Exactly one side gets onComplete: the popup if it opens, otherwise it is called here.
    if (auto* popup = donors.empty() ? nullptr : OpenPopup<DonationsReceivedNotificationController>())
        popup->Init(*request->payload->itemId, donors, std::move(onComplete));
    else if (onComplete)
        onComplete();
}

} // namespace Krel::UI
