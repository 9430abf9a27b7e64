#pragma once
// The game's binding to the hosted chat service. It opens the session after the login, subscribes the rooms of the game
// data and the guild's channel, and answers the chat screens' questions about a channel; an unknown channel counts
// as a room with all options off. Start-up adds it, for the whole run.

#include "chat/kit/ChatService.h"
#include "engine/scene/Singleton.h"
#include "model/gamedata/Chat.h"
#include "model/player/UserStat.h"
#include "net/neighbours/IChat.h"

#include <map>
#include <set>

namespace Krel {

class QuibManager : public Engine::LazySingleton<QuibManager>, public Tzor::Client::IHostedChat
{
public:
    using ChatRoomsData = Tzor::Client::Gamedata::ChatRoomsData;

    static constexpr char ID_QUIB_NOTIFICATION[] = "quib_notification"; // the id of the badge for unread chat

    Engine::Listeners<const std::string& /*channelId*/> PreviewChannelUpdated; // the id is empty if there is none

    static Quib::ChatService& Service() { return Quib::ChatService::Instance(); }
    static bool IsChatEnabled();
    static bool IsChatTranslationEnabled();
    static std::string ChatReportingChannel();

    void Open(const std::string& userId) override;
    void Close() override;

    // The game data of all subscribed rooms, with the channel's id as `id`. The guild's room is last until the list is
    // sorted.
    const std::vector<ChatRoomsData>& ChatRoomsDataList() const { return rooms; }
    // Sorts the rooms by sortOrder. The preview shows the first room that allows previews, but looks for it again only
    // when the player's guild changes.
    void SortRooms();
    const ChatRoomsData* GuildChannel() const; // null if there is none; don't keep the pointer
    const std::string& PreviewChannelId() const { return previewChannelId; } // empty if there is none

    bool IsPrivateChannel(std::string_view channelId) const;
    bool IsAutoReplayEnabled(std::string_view channelId) const;
    bool IsReportingEnable(std::string_view channelId) const;
    bool IsReadOnlyChannel(std::string_view channelId) const;
    bool IsProfanityFilterEnable(std::string_view channelId) const;
    bool IsUserModerator(std::string_view userId, std::string_view channelId) const;
    std::string GetChannelMessagePrefixs(std::string_view channelId) const;
    std::string GetInputFieldText(std::string_view channelId) const;
    int IsWelcomeNoteEnabled(std::string_view channelId) const; // 0: never; 1: once for each text; 2: every time
    std::string GetWelcomeNote(std::string_view channelId) const;
    std::vector<std::string> GetStickerPacks(std::string_view channelId) const;

    // These read a message's data, and check what it claims, since anybody can send any data.
    bool IsProfessorMessage(const Quib::Message& message) const; // the automatic reply in the player's own room
    // The sender's rank. Only for messages in the channel of the player's guild.
    std::optional<Tzor::Client::Model::GuildUserStatus> GetGuildUserStatus(const Quib::Message& message) const;

    bool IsStickedUnlocked(const std::string& stickerId) const { return unlockedStickers.contains(stickerId); }
    std::string GetUserNickColor(const std::string& userId, std::string_view channelId); // as six hexadecimal digits

    void DoReportMessage(const Quib::Message& message, const std::string& reason); // does nothing without a reason
    static void SendGlobalNotification(const std::string& icon, const std::string& message);

    void ReportPurchase(const Tzor::Client::Model::ProductInfo& product, const std::string& receipt) override;
    void ReportGuildMessage(const Tzor::Client::Model::ChatMessage& sent) override;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void PopulateChannels();
    bool CheckForGuildChannel(); // true if anything has changed
    void CheckForPreviewChannel();
    void AddRoom(ChatRoomsData room, std::string name);
    const ChatRoomsData& Room(std::string_view channelId) const; // an empty row if the channel is unknown

    void OnGuildChange();
    void OnStatsUpdated();
    void OnMessagePublished(const std::string& channelId, const Quib::Message& message);
    void DoAutoReply(const Quib::Message& message);

    std::vector<ChatRoomsData> rooms;
    std::string previewChannelId;
    std::map<std::string, std::string> userColor; // the colours of nicknames, by user id, while the chat is open
    std::set<std::string> unlockedStickers;
};

} // namespace Krel
