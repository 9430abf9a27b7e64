#pragma once
// The game's binding to the hosted chat service. It opens the session after the login, subscribes the rooms of the game
// data and the guild's channel, and answers the chat screens' questions about a channel; an unknown channel gets the
// answer that allows least. Start-up adds it, for the whole run.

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

    static constexpr char ID_QUIB_NOTIFICATION[] = "quib_notification"; // of the badge for unread chat

    Engine::Listeners<const std::string& /*channelId*/> PreviewChannelUpdated; // after every choice, also of none

    static Quib::ChatService& Service() { return Quib::ChatService::Instance(); }
    static bool IsChatEnabled();
    static bool IsChatTranslationEnabled();
    static std::string ChatReportingChannel();

    void Open(const std::string& userId) override;
    void Close() override;

    // The subscribed rooms: copies of their rows, whose `id` is the channel's. The guild's comes last until they are
    // sorted.
    const std::vector<ChatRoomsData>& ChatRoomsDataList() const { return rooms; }
    void SortRooms();                          // by their sort order; later choices of the preview follow it
    const ChatRoomsData* GuildChannel() const; // null if there is none. Not to be kept
    const std::string& PreviewChannelId() const { return previewChannelId; } // empty if there is none

    bool IsPrivateChannel(std::string_view channelId) const;
    bool IsAutoReplayEnabled(std::string_view channelId) const;
    bool IsReportingEnable(std::string_view channelId) const;
    bool IsReadOnlyChannel(std::string_view channelId) const;
    bool IsProfanityFilterEnable(std::string_view channelId) const;
    bool IsUserModerator(std::string_view userId, std::string_view channelId) const;
    std::string GetChannelMessagePrefixs(std::string_view channelId) const;
    std::string GetInputFieldText(std::string_view channelId) const;
    int IsWelcomeNoteEnabled(std::string_view channelId) const; // 0 never, 1 once for each text, 2 every time
    std::string GetWelcomeNote(std::string_view channelId) const;
    std::vector<std::string> GetStickerPacks(std::string_view channelId) const;

    // What a message's data claims, as far as it may be believed: anybody can send any data.
    bool IsProfessorMessage(const Quib::Message& message) const; // the automatic reply, in the player's own room
    // The sender's rank, for a message in the channel of the player's guild.
    std::optional<Tzor::Client::Model::GuildUserStatus> GetGuildUserStatus(const Quib::Message& message) const;

    bool IsStickedUnlocked(const std::string& stickerId) const { return unlockedStickers.contains(stickerId); }
    std::string GetUserNickColor(const std::string& userId, std::string_view channelId); // six hex digits

    void DoReportMessage(const Quib::Message& message, const std::string& reason); // nothing without a reason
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
    bool CheckForGuildChannel(); // whether anything has changed
    void CheckForPreviewChannel();
    void AddRoom(ChatRoomsData room, std::string name);
    const ChatRoomsData& Room(std::string_view channelId) const; // an empty row for an unknown channel

    void OnGuildChange();
    void OnStatsUpdated();
    void OnMessagePublished(const std::string& channelId, const Quib::Message& message);
    void DoAutoReply(const Quib::Message& message);

    std::vector<ChatRoomsData> rooms;
    std::string previewChannelId;
    std::map<std::string, std::string> userColor; // by user id, since the chat was opened
    std::set<std::string> unlockedStickers;
};

} // namespace Krel
