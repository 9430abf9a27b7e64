#pragma once
// The port of the hosted chat service (engine/Port.h). Only ChatService uses it. The desktop's provider talks to the
// game server, and never translates messages.
//
// Every completion is called exactly once, and like every event only from within Pump. Close answers nothing itself:
// requests that are under way fail at a later Pump.

#include "model/guild/ChannelMessage.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace Quib {

struct ChatError
{
    std::string reason; // FORBIDDEN, or any other text for the log
};
inline constexpr char FORBIDDEN[] = "forbidden"; // the player may not be in this channel

using Error = std::optional<ChatError>;
using Done = std::function<void(const Error& error)>;

// The user of the chat, and the settings of the session.
struct Session
{
    enum Service
    {
        CHAT = 1,
        ANALYTICS = 2,
        MODERATION = 4,
    };

    std::string userId;
    std::string userName; // the player's nickname
    std::string locale;
    int services = 0;
    bool translate = false;
};

class ChatProvider
{
public:
    using Page = std::function<void(const Error& error, const std::vector<Message>& messages)>;
    using Parameters = MessageData;

    class Events
    {
    public:
        virtual ~Events() = default;
        virtual void OnConnected() = 0; // called after each connect; the service has then forgotten all subscriptions
        virtual void OnDisconnected() = 0;
        virtual void OnPublished(const Message& message) = 0; // called for the player's own messages too
        virtual void OnUpdated(const Message& message) = 0;
        virtual void OnDeleted(const Message& message) = 0;
    };

    virtual ~ChatProvider() = default;

    // An open provider connects by itself, and again whenever it has lost the connection.
    virtual void Open(const Session& session, std::function<void(bool opened)> done) = 0;
    virtual void Close() = 0;
    virtual void Pump(Events& events) = 0;

    virtual void Subscribe(const std::string& channelId, Done done) = 0;
    virtual void Unsubscribe(const std::string& channelId, Done done) = 0;
    // Asks for the newest messages of the channel or, with an id, for the newest ones before that message.
    virtual void QueryLatest(const std::string& channelId, int count, std::optional<int64_t> beforeId, Page done) = 0;
    virtual void Publish(const Post& post, Done done) = 0;
    virtual void ReportMessage(const Report& report, Done done) = 0;

    virtual void SetBuildVersion(const std::string& version) = 0; // sent with all later analytics
    virtual void Track(const std::string& event, const Parameters& parameters) = 0;

    static std::unique_ptr<ChatProvider> Desktop();
};

} // namespace Quib
