/*
 * Stands between the game and the hosted chat provider. Requests go to the provider, and its
 * events come back through Pump, are cleaned of broken or overlong text, update the channel they
 * belong to and only then reach the listeners. The session, the channel list and two flags form
 * the shared state: isOpen follows the answer to Open, isConnected the state of the connection.
 * Channels can be added only after the session has opened, and start their subscription once
 * connected.
 */
#include "chat/kit/ChatService.h"

#include "engine/Port.h"
#include "foundation/text/Text.h"
#include "json/Find.h"

namespace Quib {

namespace {

// Other players' texts are cut to these lengths, in UTF-16 units. The game doesn't let anyone type that much.
constexpr size_t MAX_BODY_KEPT = 1000;
constexpr size_t MAX_NICK_KEPT = 40;
constexpr size_t MAX_VALUE_KEPT = 100;

ChatProvider& HostedProvider()
{
    return Engine::Port<ChatProvider>::Get();
}

// Cuts the text short, and replaces each byte that belongs to no character.
void TameText(std::string& text, size_t maxUnits)
{
    using Tzor::Trevane::IsValidUtf8;
    // Valid texts, the usual case, need only this cut and skip the slow repair below.
    text.resize(Tzor::Trevane::TruncateToUtf16(text, maxUnits).size());
    if (IsValidUtf8(text))
        return;
    std::string repaired;
    // Takes the shortest valid piece of one to four bytes, the longest a UTF-8 character can be.
    // If there is none, size ends at 5, and one byte is replaced before the search goes on. The
    // bytes 61 FF 62 thus become "a", the replacement character and "b".
    for (std::string_view rest = text; !rest.empty();) {
        size_t size = 1;
        while (size <= 4 && !IsValidUtf8(rest.substr(0, size)))
            ++size;
        repaired += size <= 4 ? rest.substr(0, size) : "\uFFFD";
        rest.remove_prefix(size <= 4 ? size : 1);
    }
    text = std::move(repaired);
}

Message Tamed(Message message)
{
    TameText(message.body, MAX_BODY_KEPT);
    TameText(message.nick, MAX_NICK_KEPT);
    for (auto& [key, value] : message.data)
        TameText(value, MAX_VALUE_KEPT);
    for (auto& [locale, text] : message.translations)
        TameText(text, MAX_BODY_KEPT);
    return message;
}

// The provider may call the completion without a test, as calling an empty std::function would
// throw.
Done OrNothing(Done done)
{
    return done ? std::move(done) : [](const Error&) {};
}

} // namespace

ChatService& ChatService::Instance()
{
    static ChatService instance;
    return instance;
}

// The session is stored before the provider answers, so a Close in between knows that there is
// something to close. If the id or name is empty, the session stays empty.
void ChatService::Open(Session opened, std::function<void(bool)> done)
{
    Close();
    if (opened.userId.empty() || opened.userName.empty())
        return done(false);
    session = std::move(opened);
    HostedProvider().Open(session, [this, ticket = opening, done = std::move(done)](bool succeeded) {
        // Each Close raises the number, and Open begins with one. If a first Open holds 1 and a
        // second raises it to 2, the late answer to the first reports false and leaves isOpen
        // alone.
        if (ticket != opening)
            return done(false);
        isOpen = succeeded;
        done(succeeded);
    });
}

void ChatService::Close()
{
    if (!session.userId.empty())
        HostedProvider().Close();
    ++opening;
    session = {};
    channels.clear();
    isOpen = false;
    isConnected = false;
}

void ChatService::Pump()
{
    HostedProvider().Pump(*this);
}

void ChatService::SubscribeChannel(QuibChannelMeta meta)
{
    if (!isOpen || GetChannel(meta.id))
        return;
    // A channel added before the connection is up waits in the list, and OnConnected subscribes
    // it.
    channels.push_back(std::make_shared<QuibChannel>(*this, std::move(meta)));
    if (isConnected)
        channels.back()->SubscribeAndQuery();
}

void ChatService::UnsubscribeChannel(const std::string& channelId)
{
    if (const ChannelPtr channel = GetChannel(channelId)) {
        // Leaves the list first, so GetChannel no longer finds it while it unsubscribes. The local
        // pointer keeps it alive until then.
        std::erase(channels, channel);
        channel->Unsubscribe();
    }
}

ChatService::ChannelPtr ChatService::GetChannel(std::string_view channelId) const
{
    const auto* found = Json::FindRow(channels, channelId, &QuibChannel::Id);
    return found ? *found : nullptr;
}

// Gives pages of history the same cleaning as live messages, before the channel gets them.
void ChatService::QueryLatest(const std::string& channelId, int count, std::optional<int64_t> beforeId,
                              ChatProvider::Page done)
{
    HostedProvider().QueryLatest(channelId, count, beforeId,
                                 [done = std::move(done)](const Error& error, std::vector<Message> page) {
                                     for (Message& message : page)
                                         message = Tamed(std::move(message));
                                     done(error, page);
                                 });
}

void ChatService::Publish(const Post& post, Done done)
{
    HostedProvider().Publish(post, OrNothing(std::move(done)));
}

void ChatService::ReportMessage(const Report& report, Done done)
{
    HostedProvider().ReportMessage(report, OrNothing(std::move(done)));
}

void ChatService::SetBuildVersion(const std::string& version)
{
    if (isOpen)
        HostedProvider().SetBuildVersion(version);
}

void ChatService::TrackTextMessage(const std::string& channelId, const std::string& text, const std::string& userName,
                                   ChatProvider::Parameters more)
{
    // The standard parameters go in front of the caller's own.
    more.insert(more.begin(), {{"channel", channelId}, {"text", text}, {"user", userName}});
    Track("text_message", more);
}

void ChatService::Track(const std::string& event, const ChatProvider::Parameters& parameters)
{
    if (isOpen)
        HostedProvider().Track(event, parameters);
}

// Subscribes the whole list, on each new connection as well as the first. Listeners are called
// last, when every channel has begun.
void ChatService::OnConnected()
{
    if (!isOpen)
        return;
    isConnected = true;
    for (const ChannelPtr& channel : channels)
        channel->SubscribeAndQuery();
    onConnected.Call();
}

void ChatService::OnDisconnected()
{
    // Clears the flag and tests its old value at once, so listeners hear of each lost connection
    // only once.
    if (std::exchange(isConnected, false))
        onDisconnected.Call();
}

void ChatService::OnPublished(const Message& received)
{
    const Message message = Tamed(received);
    // Messages for unsubscribed channels are dropped, and so are those that AddMessage turns down.
    // The channel already holds the message when listeners are called.
    if (const ChannelPtr channel = GetChannel(message.to); channel && channel->AddMessage(message))
        onMessagePublished.Call(message.to, message);
}

void ChatService::OnUpdated(const Message& received)
{
    const Message message = Tamed(received);
    if (const ChannelPtr channel = GetChannel(message.to)) {
        channel->UpdateMessage(message);
        onMessageUpdated.Call(message.to, message);
    }
}

void ChatService::OnDeleted(const Message& received)
{
    const Message message = Tamed(received);
    if (const ChannelPtr channel = GetChannel(message.to)) {
        channel->RemoveMessage(message);
        onMessageDeleted.Call(message.to, message);
    }
}

} // namespace Quib
