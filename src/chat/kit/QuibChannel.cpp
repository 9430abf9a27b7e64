/*
 * Keeps the messages of one channel sorted by id and carries its requests to the chat provider and
 * the service. SubscribeAndQuery subscribes first and asks for the latest messages only after that
 * has succeeded; FetchHistory then adds older pages in front. Answers arrive later, when the
 * service may have dropped or replaced this channel, so the callbacks hold a shared_ptr to it and
 * check IsHeld before they report news to the service's listeners.
 */
#include "chat/kit/QuibChannel.h"

#include "chat/kit/ChatService.h"
#include "engine/Port.h"

namespace Quib {

namespace {

// The position of the message with this id, or where such a message would have to be inserted.
std::vector<Message>::iterator PlaceOfId(std::vector<Message>& messages, int64_t id)
{
    // A binary search, which relies on the messages being sorted. Among the ids 10, 20 and 30, id
    // 20 gives its own position, and 25 gives that of 30. The result may be end(), so callers must
    // check it and compare the id before they use it.
    return std::ranges::lower_bound(messages, id, {}, &Message::id);
}

} // namespace

bool QuibChannel::AddMessage(const Message& message)
{
    const auto place = PlaceOfId(messages, message.id);
    if (place != messages.end() && place->id == message.id)
        return false;
    // Inserting at the place found keeps the order, even if messages arrive out of turn.
    messages.insert(place, message);
    return true;
}

void QuibChannel::AddMessages(const std::vector<Message>& added)
{
    for (const Message& message : added)
        AddMessage(message);
}

void QuibChannel::RemoveMessage(const Message& message)
{
    if (const auto place = PlaceOfId(messages, message.id); place != messages.end() && place->id == message.id)
        messages.erase(place);
}

void QuibChannel::UpdateMessage(const Message& message)
{
    if (const auto place = PlaceOfId(messages, message.id); place != messages.end() && place->id == message.id)
        *place = message;
}

void QuibChannel::Subscribe(Done callback)
{
    // The captured shared_ptr keeps this channel alive until the answer comes, even if the service
    // lets go of it. It also means that the channel must already be owned by a shared_ptr, or
    // shared_from_this throws.
    Engine::Port<ChatProvider>::Get().Subscribe(meta.id,
                                                [this, living = shared_from_this(), callback](const Error& error) {
                                                    if (error)
                                                        NoteFailure(*error);
                                                    else if (IsHeld())
                                                        service.onChannelSubscribed.Call(meta.id);
                                                    if (callback)
                                                        callback(error);
                                                });
}

void QuibChannel::Unsubscribe(Done callback)
{
    Engine::Port<ChatProvider>::Get().Unsubscribe(
        meta.id, [this, living = shared_from_this(), callback](const Error& error) {
            // If the id has been subscribed again by now, listeners would take this for the end of the new channel.
            if (const auto held = service.GetChannel(meta.id); !error && (!held || held == living))
                service.onChannelUnsubscribed.Call(meta.id);
            if (callback)
                callback(error);
        });
}

void QuibChannel::SubscribeAndQuery()
{
    // Set before the request, so that an earlier LOADED or FAILED doesn't linger while the new
    // attempt is under way.
    state = State::LOADING;
    Subscribe([this](const Error& error) {
        // On an error Subscribe has already noted the failure, so there is nothing to do here.
        if (!error && IsHeld())
            QueryLatest();
    });
}

// Replaces the messages by the latest ones from the server, but keeps those that have arrived since the request, since
// they may be missing from the answer.
void QuibChannel::QueryLatest()
{
    // With no messages yet, the lowest possible number serves as the limit, so that whatever
    // arrives during the request is kept.
    const int64_t newestKnown = messages.empty() ? std::numeric_limits<int64_t>::min() : messages.back().id;
    service.QueryLatest(meta.id, meta.initialQueryMessageCount, std::nullopt,
                        [this, living = shared_from_this(), newestKnown](const Error& error, const auto& latest) {
                            if (error)
                                return NoteFailure(*error);
                            // If 5 to 7 were known and 8 arrived meanwhile, this drops 5 to 7 and
                            // keeps 8. Should the answer contain 8 as well, AddMessage skips the
                            // duplicate.
                            std::erase_if(messages, [&](const Message& message) { return message.id <= newestKnown; });
                            AddMessages(latest);
                            state = State::LOADED;
                            if (IsHeld())
                                service.onMessagesAvailable.Call(meta.id);
                        });
}

bool QuibChannel::FetchHistory(std::function<void()> complete)
{
    // Without a usable oldest id there is nothing to page back from. The request isn't made, and
    // `complete` isn't called.
    if (messages.empty() || messages.front().id == -1)
        return false;
    const int64_t oldest = messages.front().id;
    service.QueryLatest(meta.id, meta.initialQueryMessageCount, oldest,
                        [this, living = shared_from_this(), oldest, complete](const Error& error, const auto& page) {
                            // If a reconnect has replaced the messages meanwhile, this page no longer joins on to them.
                            if (!error && IsHeld() && !messages.empty() && messages.front().id == oldest) {
                                AddMessages(page);
                                service.onMessagesAvailable.Call(meta.id);
                            }
                            // Outside the check above, so that the caller learns of the end of the
                            // request even if it failed or its page was discarded.
                            if (complete)
                                complete();
                        });
    return true;
}

void QuibChannel::NoteFailure(const ChatError& error)
{
    // Only ever sets the flag: a later failure for another reason doesn't clear it.
    isBanned |= error.reason == FORBIDDEN;
    state = State::FAILED;
    // The state is recorded in any case, but listeners know channels by id and would blame a newer
    // channel with the same id.
    if (!IsHeld())
        return;
    Engine::LogWarning("chat channel {}: {}", meta.id, error.reason);
    service.onChannelFailed.Call(meta.id);
}

bool QuibChannel::IsHeld() const
{
    // Compares the objects and not just the ids, since after a new subscription the service may
    // hold another channel under this id.
    return service.GetChannel(meta.id).get() == this;
}

} // namespace Quib
