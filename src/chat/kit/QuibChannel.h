#pragma once
// One channel that the player is subscribed to, with the messages received so far. ChatService owns it until the
// subscription or the chat ends. A view that keeps a shared_ptr for longer has a channel that no longer changes.

#include "chat/ChatProvider.h"
#include "chat/kit/QuibChannelMeta.h"

namespace Quib {

class ChatService;

class QuibChannel : public std::enable_shared_from_this<QuibChannel>
{
public:
    enum class State // how far the last SubscribeAndQuery has got
    {
        LOADING, // also before the first SubscribeAndQuery
        LOADED,
        FAILED,
    };

    QuibChannel(ChatService& service, QuibChannelMeta meta) : service(service), meta(std::move(meta)) {}

    const QuibChannelMeta& Meta() const { return meta; }
    const std::string& Id() const { return meta.id; }
    const std::string& Name() const { return meta.name; }
    State GetState() const { return state; }
    bool IsBanned() const { return isBanned; } // whether the service has refused the channel; this never changes back

    // Sorted by id, without duplicates. Keep no reference into it.
    const std::vector<Message>& Messages() const { return messages; }

    bool AddMessage(const Message& message); // returns false if the channel already has a message with this id
    void AddMessages(const std::vector<Message>& added);
    void RemoveMessage(const Message& message);
    void UpdateMessage(const Message& message);
    void Reset() { messages.clear(); }

    void Subscribe(Done callback = {});
    void Unsubscribe(Done callback = {});
    void SubscribeAndQuery(); // replaces the messages by the latest ones of the service

    // Asks for the page before the oldest message. If it returns true, `complete` (which may be empty) is called once,
    // in a later frame, even after a failure. False means that there is no message yet, and `complete` isn't called.
    bool FetchHistory(std::function<void()> complete);

private:
    void QueryLatest();
    void NoteFailure(const ChatError& error);
    bool IsHeld() const;

    ChatService& service;
    const QuibChannelMeta meta;
    std::vector<Message> messages;
    State state = State::LOADING;
    bool isBanned = false;
};

} // namespace Quib
