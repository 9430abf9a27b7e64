#pragma once
// The client's copy of the guild's chat, which runs on the game server. It merges every message that arrives, updates
// the player's cards, the guild and the badges accordingly, and tells the screens by game events. It exists from before
// the login to the end of the game.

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

    std::map<std::string, bool> membersMatchStatus; // whether a member, by nickname, is in a match
    Engine::Handle<Engine::Component> screen;       // while the player looks at this screen, new messages get no badge

    // All messages, the oldest first; none is null. A message that changes stays the same object until the next
    // connect.
    const std::vector<MessagePtr>& Messages() const { return messages; }
    int Edition() const { return edition; } // while the edition stays the same, messages are only appended

    // Calls back when the connection has succeeded or failed. Calls back at once if the chat is already connected or
    // connecting, and never if the player has no guild. Whoever was called back before the messages arrived, or gave no
    // callback, can listen to ON_CHAT_CONNECTED.
    void Connect(Callback onConnect);
    void Connect() override { Connect(nullptr); }

    bool IsConnected() const { return isConnected; }
    bool IsConnecting() const { return isConnecting; }

    // Disconnect and ResetChatConnection don't delete the messages.
    void Disconnect() override;
    void ResetChatConnection() override;
    void OnReconnect() override;

    // With `increaseCounter`, a donation to the player adds the card to their collection. Only messages that the server
    // has pushed may set it.
    void UpdateMessage(const ChatMessage& message, bool increaseCounter) override;
    void RemoveMessageAtTimestamp(int64_t timestamp) override;
    void ClearMessages() override;

    void SendChatMessage(const std::string& text, Tzor::Client::Done callback); // the callback may be empty
    void CheckForDonationsWhileAway(Callback onComplete);                       // the callback may be empty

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

    bool Merge(const ChatMessage& message);                                // true if the message is new
    bool Remove(const std::function<bool(const ChatMessage&)>& condition); // true if any was removed
    bool IsOver(const ChatMessage& message) const;
    void OnCardRequest(const ChatMessage& request, bool increaseCounter);
    void OnMembersChanged(const ChatMessage& message, bool isNew);
    bool RemoveRequestsOfLeaver(const ChatMessage& message);
    void CheckDuplicateDonationRequests();

    std::vector<MessagePtr> messages;
    int edition = 0;
    std::optional<ChatMessage> activeUserDonationRequest; // the player's latest request, even if it is fulfilled
    std::string guildId;                                  // the guild whose chat is connected
    bool isConnected = false;
    bool isConnecting = false;
    bool isListening = false;
    bool hasLateCaller = false; // somebody was called back before the messages had arrived
    int attempt = 0;            // counts the connections; replies to earlier ones are ignored
    int friendlyTimeout = 60;   // seconds for which others can accept an invitation to a battle
    int friendlyLength = 240;   // seconds for which an accepted invitation counts as being fought
};

} // namespace Krel::UI
