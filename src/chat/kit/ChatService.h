#pragma once
// The hosted chat service as the kit sees it: the session, the subscribed channels with their messages, and the events
// that views listen to. It is always there, closed at first; QuibManager opens it and pumps it once a frame. Events and
// completions come from that pump only. Main thread only.
//
// Texts of received messages are made valid UTF-8 and cut to a limit before anybody gets them.

#include "chat/kit/QuibChannel.h"
#include "engine/events/Listeners.h"

namespace Quib {

class ChatService : private ChatProvider::Events
{
public:
    using ChannelPtr = std::shared_ptr<QuibChannel>;
    using ChannelEvent = Engine::Listeners<const std::string& /*channelId*/>;
    using MessageEvent = Engine::Listeners<const std::string& /*channelId*/, const Message&>;

    Engine::Listeners<> onConnected;
    Engine::Listeners<> onDisconnected;
    ChannelEvent onChannelSubscribed;
    ChannelEvent onChannelUnsubscribed;
    ChannelEvent onChannelFailed;     // the subscription or its first query has failed; see QuibChannel::IsBanned
    ChannelEvent onMessagesAvailable; // the channel's messages were replaced, or an older page was added
    MessageEvent onMessagePublished;  // called once for each message, even the player's own
    MessageEvent onMessageUpdated;
    MessageEvent onMessageDeleted;

    static ChatService& Instance();

    // Closes the present session first. Answers false at once if the new one has no user id or name.
    void Open(Session opened, std::function<void(bool opened)> done);
    void Close(); // forgets the channels at once, without events
    void Pump();

    bool IsOpen() const { return isOpen; }
    bool IsConnected() const { return isConnected; }
    const Session& CurrentSession() const { return session; } // empty while the chat is closed

    void SubscribeChannel(QuibChannelMeta meta); // ignored if the channel is already known, or while the chat is closed
    void UnsubscribeChannel(const std::string& channelId);
    ChannelPtr GetChannel(std::string_view channelId) const; // null if the player isn't subscribed to it
    const std::vector<ChannelPtr>& Channels() const { return channels; }

    // The message comes back through onMessagePublished, before or after the completion. Completions may be empty.
    void Publish(const Post& post, Done done);
    void ReportMessage(const Report& report, Done done);

    // These only send analytics. While the chat is closed they do nothing.
    void SetBuildVersion(const std::string& version);
    void TrackTextMessage(const std::string& channelId, const std::string& text, const std::string& userName,
                          ChatProvider::Parameters more = {});
    void Track(const std::string& event, const ChatProvider::Parameters& parameters);

private:
    friend class QuibChannel;

    void QueryLatest(const std::string& channelId, int count, std::optional<int64_t> beforeId, ChatProvider::Page done);

    void OnConnected() override;
    void OnDisconnected() override;
    void OnPublished(const Message& message) override;
    void OnUpdated(const Message& message) override;
    void OnDeleted(const Message& message) override;

    Session session;
    std::vector<ChannelPtr> channels; // in the order of their subscription
    int opening = 0;                  // numbers the calls of Open; the answer to an earlier one is ignored
    bool isOpen = false;
    bool isConnected = false;
};

} // namespace Quib
