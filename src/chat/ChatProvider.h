#pragma once
// The port of the hosted chat service (engine/Port.h). Only ChatService uses it. The desktop's provider talks to the
// game server, and translates nothing.
//
// Every completion is called exactly once, and like every event only from within Pump. Close answers nothing itself:
// what is under way fails at a later Pump.

#include "model/guild/HostedMessage.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace Quib {

struct ChatError
{
    std::string reason; // FORBIDDEN, or anything else for the log
};
inline constexpr char FORBIDDEN[] = "forbidden"; // the player may not be in this channel

using Error = std::optional<ChatError>;
using Done = std::function<void(const Error& error)>;

// Who is in the chat, and for what.
struct Session
{
    enum Service
    {
        CHAT = 1,
        ANALYTICS = 2,
        MODERATION = 4,
    };

    std::string userId;
    std::string userName; // the nickname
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
        virtual void OnConnected() = 0; // each time; the service then knows of no subscription
        virtual void OnDisconnected() = 0;
        virtual void OnPublished(const Message& message) = 0; // also the player's own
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
    // The newest messages of the channel, or the newest of those before the id.
    virtual void QueryLatest(const std::string& channelId, int count, std::optional<int64_t> beforeId, Page done) = 0;
    virtual void Publish(const Post& post, Done done) = 0;
    virtual void ReportMessage(const Report& report, Done done) = 0;

    virtual void SetBuildVersion(const std::string& version) = 0; // tags the analytics that follow
    virtual void Track(const std::string& event, const Parameters& parameters) = 0;

    static std::unique_ptr<ChatProvider> Desktop();
};

} // namespace Quib
