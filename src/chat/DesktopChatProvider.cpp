// The hosted chat on a desktop: the game server acts as the service, over the game's own connection. The server knows
// the player from the login, so Open sends nothing.

#include "chat/ChatProvider.h"

#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/requests/Endpoints.h"
#include "net/requests/Service.h"

namespace Quib {

namespace {

namespace Endpoints = Tzor::Client::Endpoints;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

constexpr char PUBLISHED_PUSH[] = "/channel/published";

// Sends the requests of one chat session and receives its pushes. Without a client, every request gets an error.
class ServerLink : public Tzor::Client::Service, public Engine::Tracked
{
public:
    using Service::Listen;
    using Service::Send;
    using Service::Service;
};

// Answers and pushes don't reach the user directly: they are queued in `due`, and Pump calls them
// in the order of arrival. The link stands for the session. Open and Close replace it, and events
// from an earlier link are dropped by comparing the two.
class DesktopChatProvider : public ChatProvider
{
public:
    void Open(const Session& session, std::function<void(bool)> done) override
    {
        const auto* manager = Tzor::Client::ClientManager::Existing();
        const auto client = manager && manager->User() ? manager->CurrentClient() : nullptr;
        // The outcome is settled now but reported at the next Pump. It is queued before
        // FollowSocket can queue OnConnected, so the user hears of the opening first.
        Later([done, opened = client != nullptr](Events&) { done(opened); });
        if (!client)
            return;
        link = std::make_shared<ServerLink>(client);
        // Without the chat service, neither connection events nor messages are raised, but
        // requests can still be sent.
        if (session.services & Session::CHAT)
            FollowSocket(client->IsSocketOpen());
    }

    // The new link has no client, so later requests fail instead of meeting a null link. The same
    // kind of link is in place before the first Open.
    void Close() override { link = std::make_shared<ServerLink>(std::weak_ptr<Tzor::Client::Client>()); }

    void Pump(Events& events) override
    {
        if (due->empty())
            return;
        // Takes the whole list before calling anything. A callback may send a request or close the
        // session and so add calls; these go into the emptied list and wait for the next Pump.
        for (const Call& call : std::exchange(*due, {}))
            call(events);
    }

    void Subscribe(const std::string& channelId, Done done) override
    {
        link->Send(Endpoints::CHANNEL_SUBSCRIBE, {{"channelId", channelId}}, Deferred(std::move(done)));
    }

    void Unsubscribe(const std::string& channelId, Done done) override
    {
        link->Send(Endpoints::CHANNEL_UNSUBSCRIBE, {{"channelId", channelId}}, Deferred(std::move(done)));
    }

    void QueryLatest(const std::string& channelId, int count, std::optional<int64_t> beforeId, Page done) override
    {
        Tzor::Client::Members query{{"channelId", channelId}, {"count", count}};
        if (beforeId)
            query["before"] = *beforeId;
        // Captures the queue and not the provider, which may be gone when the answer comes. The
        // page is copied, since it is read only at a later Pump.
        link->Send(Endpoints::CHANNEL_LATEST, query,
                   [due = due, done](const Tzor::Client::Error& error, const std::vector<Message>& page) {
                       due->push_back([done, error = Translate(error), page](Events&) { done(error, page); });
                   });
    }

    void Publish(const Post& post, Done done) override
    {
        link->Send(Endpoints::CHANNEL_PUBLISH, post, Deferred(std::move(done)));
    }

    void ReportMessage(const Report& report, Done done) override
    {
        link->Send(Endpoints::CHANNEL_REPORT, report, Deferred(std::move(done)));
    }

    void SetBuildVersion(const std::string& version) override { buildVersion = version; }

    void Track(const std::string& event, const Parameters& parameters) override
    {
        // Sends the parameters as one JSON text. There is no completion, so a failure goes
        // unreported.
        link->Send(Endpoints::CHANNEL_ANALYTICS,
                   {{"event", event}, {"build", buildVersion}, {"parameters", Json::Write(parameters)}});
    }

private:
    using Call = std::function<void(Events&)>;

    static Error Translate(const Tzor::Client::Error& error)
    {
        if (!error)
            return std::nullopt;
        // Callers can compare the reason with FORBIDDEN; other errors pass on their message.
        return ChatError{error->statusCode == Tzor::Client::ClientErrorCodes::FORBIDDEN ? FORBIDDEN : error->message};
    }

    void Later(Call call) { due->push_back(std::move(call)); }

    // Wraps a completion so that the answer only queues it. Like QueryLatest, it shares the queue
    // and doesn't need the provider to live on.
    Tzor::Client::Done Deferred(Done done) const
    {
        return [due = due, done = std::move(done)](const Tzor::Client::Error& error) {
            due->push_back([done, error = Translate(error)](Events&) { done(error); });
        };
    }

    // A closed session's link lives on until its requests are answered, but its events no longer count.
    void FollowSocket(bool isOpenNow)
    {
        // The link is held weakly, so that neither listeners nor queued events keep an old one
        // alive. `this` is used only once Pump runs the call, when the provider must exist.
        const auto raise = [this, session = std::weak_ptr(link), due = due](Call event) {
            due->push_back([this, session, event](Events& events) {
                // Checked at the time of the Pump: an event that was queued before Close but is
                // reached after it is dropped.
                if (session.lock() == link)
                    event(events);
            });
        };
        auto& game = GameEventsManager::Instance();
        game.RegisterListener(GameEventsConstants::ON_SOCKET_CONNECTED,
                              Engine::Listener<>(link.get(), [raise] { raise(&Events::OnConnected); }));
        game.RegisterListener(GameEventsConstants::ON_SOCKET_DISCONNECTED,
                              Engine::Listener<>(link.get(), [raise] { raise(&Events::OnDisconnected); }));
        link->Listen<Message>(PUBLISHED_PUSH, [raise](const Message& message) {
            raise([message](Events& events) { events.OnPublished(message); });
        });
        // A socket that is open already won't report a connect, so the first OnConnected is raised
        // here.
        if (isOpenNow)
            raise(&Events::OnConnected);
    }

    std::shared_ptr<ServerLink> link = std::make_shared<ServerLink>(std::weak_ptr<Tzor::Client::Client>());
    // What the next Pump will call. Shared with the requests, which may outlive the provider.
    const std::shared_ptr<std::vector<Call>> due = std::make_shared<std::vector<Call>>();
    std::string buildVersion;
};

} // namespace

std::unique_ptr<ChatProvider> ChatProvider::Desktop()
{
    return std::make_unique<DesktopChatProvider>();
}

} // namespace Quib
