#pragma once
// The client's copy of the guild's chat, which the game server carries. It merges every message that arrives, does what
// the message means for the player's cards, the guild and the badges, and tells the screens by game events. Start-up
// adds it before the login, for the whole run.

#include "engine/scene/Singleton.h"
#include "net/neighbours/IChat.h"
#include "net/requests/Answer.h"

#include <map>

namespace Krel::UI {

class ChatManager : public Engine::Singleton<ChatManager>, public Tzor::Client::IChat
{
public:
    using ChatMessage = Tzor::Client::Model::ChatMessage;
    using MessagePtr = std::shared_ptr<ChatMessage>;
    using Callback = std::function<void()>;

    std::map<std::string, bool> membersMatchStatus; // by nickname: who is in a match, as far as is known
    Engine::Handle<Engine::Component> screen;       // what arrives while the player looks at it gets no badge

    // The oldest first, and none is null. A message that changes stays the same object until the next connect.
    const std::vector<MessagePtr>& Messages() const { return messages; }
    int Edition() const { return edition; } // while it stays the same, messages have only been appended

    // Calls back when it is connected, has failed, or is on its way already; without a guild, never. Whoever has no
    // callback waiting for the messages hears ON_CHAT_CONNECTED.
    void Connect(Callback onConnect);
    void Connect() override { Connect(nullptr); }

    bool IsConnected() const { return isConnected; }
    bool IsConnecting() const { return isConnecting; }

    // These keep the messages.
    void Disconnect() override;
    void ResetChatConnection() override;
    void OnReconnect() override;

    // Only a pushed message increases the counter: it may bring the player a card.
    void UpdateMessage(const ChatMessage& message, bool increaseCounter) override;
    void RemoveMessageAtTimestamp(int64_t timestamp) override;
    void ClearMessages() override;

    void SendChatMessage(const std::string& text, Tzor::Client::Done callback); // which may be empty
    void CheckForDonationsWhileAway(Callback onComplete);                       // which must not be empty

    // Tells the player if they were sent away from their guild, promoted or demoted when they weren't in the menu.
    void PresentMissedChange();

    bool IsFriendlyBattleMessageValid(const ChatMessage& message) const;
    static bool IsDonationComplete(const ChatMessage& message);

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnPause(bool paused) override;

    void CatchUpSoon();
    void TakeMessages(std::vector<MessagePtr> received);
    void StoreUnreadBadges() const;
    void StartListening();
    void StopListening();
    void OnGuildUpdate(const Tzor::Client::Model::Guild& pushed);

    bool Merge(const ChatMessage& message);                                // whether it is a new one
    bool Remove(const std::function<bool(const ChatMessage&)>& condition); // whether there was any
    bool IsOver(const ChatMessage& message) const;
    void OnCardRequest(const ChatMessage& request, bool increaseCounter);
    void OnMembersChanged(const ChatMessage& message, bool isNew);
    bool RemoveRequestsOfLeaver(const ChatMessage& message);
    void CheckDuplicateDonationRequests();

    std::vector<MessagePtr> messages;
    int edition = 0;
    std::optional<ChatMessage> activeUserDonationRequest; // the player's latest, also once it is filled
    std::string guildId;                                  // for which the connection was made
    bool isConnected = false;
    bool isConnecting = false;
    bool isListening = false;
    bool hasMissedChange = false;
    bool hasLateCaller = false; // was called back while the messages were still on their way
    int attempt = 0;            // the reply to an earlier one is dropped
    int friendlyTimeout = 60;   // seconds for which an invitation is open
    int friendlyLength = 240;   // and for which an accepted one counts as being fought
};

} // namespace Krel::UI
