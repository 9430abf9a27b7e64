#pragma once
// A hosted chat service in memory, for one player. While it lives it is the port's provider:
//
//     FakeChat chat;
//     chat->history["glade"] = {...};
//     chat.Open("u42", {"glade"});
//     chat->Hear({.id = 7, .from = "u1", .nick = "Fern", .to = "glade", .body = "hello"});
//     chat.Settle();

#include "chat/kit/ChatService.h"
#include "engine/Port.h"

#include <chrono>
#include <map>

namespace Quib::Testing {

class FakeChatProvider : public ChatProvider
{
public:
    std::map<std::string, std::vector<Message>> history; // by channel, ascending
    std::map<std::string, std::string> refusals;         // the reasons, by operation and channel: "publish glade"
    std::vector<std::string> calls;                      // "publish glade"; "query glade <7" asks for older pages
    std::vector<Post> posts;
    std::vector<Report> reports;
    std::vector<std::pair<std::string, Parameters>> tracked;
    Session session;
    std::string buildVersion;
    bool opens = true;
    int64_t nextId = 1000;

    // These events arrive at the next pump.
    void Hear(const Message& message)
    {
        history[message.to].push_back(message);
        Later([message](Events& events) { events.OnPublished(message); });
    }
    void Later(std::function<void(Events&)> event) { due.push_back(std::move(event)); }
    void SetConnected(bool connected)
    {
        Later([connected](Events& events) { connected ? events.OnConnected() : events.OnDisconnected(); });
    }
    bool IsIdle() const { return due.empty(); }

    void Open(const Session& opened, std::function<void(bool)> done) override
    {
        session = opened;
        Later([done, opens = opens](Events&) { done(opens); });
        if (opens)
            SetConnected(true);
    }
    void Close() override {}
    void Pump(Events& events) override
    {
        for (const auto& event : std::exchange(due, {}))
            event(events);
    }

    void Subscribe(const std::string& channelId, Done done) override { Answer("subscribe " + channelId, done); }
    void Unsubscribe(const std::string& channelId, Done done) override { Answer("unsubscribe " + channelId, done); }

    void QueryLatest(const std::string& channelId, int count, std::optional<int64_t> beforeId, Page done) override
    {
        std::vector<Message> page;
        for (const Message& message : history[channelId])
            if (!beforeId || message.id < *beforeId)
                page.push_back(message);
        page.erase(page.begin(), page.end() - std::min<ptrdiff_t>(count, std::ssize(page)));
        Answer("query " + channelId,
               [done, page](const Error& error) { done(error, error ? decltype(page)() : page); });
        if (beforeId)
            calls.back() += " <" + std::to_string(*beforeId);
    }

    void Publish(const Post& post, Done done) override
    {
        posts.push_back(post);
        if (Answer("publish " + post.channelId, done))
            Hear({.id = nextId++,
                  .from = session.userId,
                  .nick = session.userName,
                  .to = post.channelId,
                  .body = post.body,
                  .data = post.data,
                  .created = std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1)});
    }

    void ReportMessage(const Report& report, Done done) override
    {
        reports.push_back(report);
        Answer("report " + report.channelId, done);
    }

    void SetBuildVersion(const std::string& version) override { buildVersion = version; }
    void Track(const std::string& event, const Parameters& parameters) override
    {
        tracked.emplace_back(event, parameters);
    }

private:
    bool Answer(const std::string& call, Done done)
    {
        calls.push_back(call);
        const Error error = refusals.contains(call) ? Error(ChatError{refusals[call]}) : std::nullopt;
        Later([done, error](Events&) { done(error); });
        return !error;
    }

    std::vector<std::function<void(Events&)>> due;
};

class FakeChat
{
public:
    FakeChat()
    {
        auto made = std::make_unique<FakeChatProvider>();
        provider = made.get();
        Engine::Port<ChatProvider>::Provide(std::move(made));
    }
    ~FakeChat()
    {
        ChatService::Instance().Close();
        Engine::Port<ChatProvider>::Provide(nullptr);
    }

    FakeChatProvider* operator->() const { return provider; }

    // For tests of the kit alone; those of the game's screens call QuibManager::Open and Settle.
    void Open(const std::string& userId, const std::vector<std::string>& channelIds)
    {
        ChatService::Instance().Open({.userId = userId, .userName = "Me", .locale = "en"}, [](bool) {});
        Settle();
        for (const std::string& id : channelIds)
            ChatService::Instance().SubscribeChannel({.id = id, .name = id});
        Settle();
    }

    // Pumps until everything has been answered.
    void Settle()
    {
        while (!provider->IsIdle())
            ChatService::Instance().Pump();
    }

private:
    FakeChatProvider* provider;
};

} // namespace Quib::Testing
