/*
 * Keeps a Socket.IO conversation going over a WebSocket, with its work split between two threads.
 * On the network thread, a Session takes one WebSocket through handshake, pings and end. On the
 * main thread, a Connection numbers the sessions, matches acknowledgements to their callbacks and,
 * when a session ends, starts another after a delay. Frames go out through NetworkThread::Post;
 * what a session hears comes back through the main-thread queue and is dropped once its number is
 * out of date. Close is final: no session follows it.
 */
#include "net/transport/SocketIoClient.h"

#include "engine/Log.h"
#include "foundation/RandomUtility.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/time/DelayedCall.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/SocketIoPacket.h"
#include "net/transport/Url.h"
#include "net/transport/WebSocket.h"
#include "json/Json.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>

#include <map>

namespace Tzor::Client {

using namespace SocketIo;
using Trevane::MainThreadManager;

namespace {

// Null for an address that ParseUrl or IsTrusted rejects. Connection::Open then reports "refused
// address" instead of connecting.
std::optional<Url> SocketUrl(const std::string& address)
{
    auto url = ParseUrl(fmt::format("{}{}?EIO={}&transport=websocket", address, PATH, PROTOCOL));
    return url && url->IsTrusted() ? url : std::nullopt;
}

// One connection from its opening to its end, on the network thread, with its handshake and pings. Once the last
// reference to it is dropped, its listener hears no more.
class Session : public std::enable_shared_from_this<Session>
{
public:
    // Called on the network thread. onEnd is called once, after all others.
    struct Listener
    {
        std::function<void()> onOpen;
        std::function<void(Packet packet)> onPacket;
        std::function<void(const std::string& reason)> onEnd;
    };

    Session(NetworkThread& network, Listener listener)
        : network(network), listener(std::move(listener)), timer(network.Context())
    {
    }

    void Open(const Url& url, int timeoutMs)
    {
        // This limit covers everything up to the server's first CONNECT packet, not just the
        // opening of the socket. SchedulePing then takes the timer over.
        SetTimer(timeoutMs, [this] { GiveUp("time-out"); });
        // The session owns the socket, so the socket's callbacks hold the session only weakly.
        // Otherwise the two could keep each other alive.
        socket = WebSocket::Open(network, url,
                                 {.onOpen = [] {}, // the server speaks first
                                  .onMessage =
                                      [weak = weak_from_this()](const std::string& frame) {
                                          if (const auto self = weak.lock())
                                              self->Receive(frame);
                                      },
                                  .onClose =
                                      [weak = weak_from_this()](const std::string& reason) {
                                          if (const auto self = weak.lock())
                                              self->End(reason);
                                      }});
    }

    void Send(std::string frame) { socket->Send(std::move(frame)); }

    void Close()
    {
        Send(WritePacket({.type = PacketType::DISCONNECT}));
        socket->Close();
    }

private:
    void Receive(const std::string& frame)
    {
        // onEnd has to be the listener's last call, but GiveUp reports the end before it closes
        // the socket. Frames that arrive after that are dropped here.
        if (ended)
            return;
        const auto packet = ParseEnginePacket(frame);
        if (!packet)
            return ReceivePacket(std::nullopt);
        // Only the first message after a ping restarts the timer. While no ping is out, messages
        // don't put off the next one.
        if (std::exchange(awaitsSign, false))
            SchedulePing(); // any message shows that the server lives
        if (packet->type == EngineType::OPEN)
            ReceiveHandshake(packet->data);
        else if (packet->type == EngineType::CLOSE)
            GiveUp("closed by the server");
        else if (packet->type == EngineType::MESSAGE)
            ReceivePacket(ParsePacket(packet->data));
    }

    void ReceiveHandshake(std::string_view text)
    {
        // If this throws, the handshake keeps the values it had, and they are clamped like those
        // of the server.
        try {
            handshake = Json::Parse<Handshake>(text);
        } catch (const Json::Error& error) {
            Engine::LogWarning("the server's handshake is unreadable: {}", error.what());
        }
        // The server's intervals are clamped, so that the client neither floods it nor waits for ever.
        handshake.pingInterval = std::clamp(handshake.pingInterval, 10, 300'000);
        // In milliseconds: 0 becomes 10, and 600,000 becomes 300,000, which is five minutes.
        handshake.pingTimeout = std::clamp(handshake.pingTimeout, 10, 300'000);
    }

    // What can't be read may have been any of the answers that the client waits for. So it counts as an error from the
    // server, after which the client soon asks again instead of waiting for the time-out.
    void ReceivePacket(std::optional<Packet> packet)
    {
        if (!packet) {
            Engine::LogWarning("a message from the server is no packet");
            packet = {.type = PacketType::ERROR, .data = "unreadable"};
        }
        if (packet->room != "/") {
            Engine::LogWarning("skipped a message to the room {}", packet->room);
        } else if (packet->type != PacketType::CONNECT) {
            // An ERROR ends the session only before the first CONNECT, where it means a refusal.
            // Later ones are just passed on. This is worked out before the packet is moved away.
            const char* end = packet->type == PacketType::DISCONNECT       ? "sent away by the server"
                              : packet->type == PacketType::ERROR && !open ? "refused"
                                                                           : nullptr;
            // The packet goes ahead of the end, so that Connection has noted a DISCONNECT in
            // `sentAway` by the time OnEnd chooses the delay.
            listener.onPacket(std::move(*packet));
            if (end)
                GiveUp(end);
        } else if (!std::exchange(open, true)) {
            // Reached by the first CONNECT only; a repeated one changes nothing.
            listener.onOpen();
            SchedulePing();
        }
    }

    void SchedulePing()
    {
        SetTimer(handshake.pingInterval, [this] {
            awaitsSign = true;
            Send(WriteEnginePacket(EngineType::PING));
            // Replaces the interval that has just run out. Any message within this time makes
            // Receive start a new interval instead.
            SetTimer(handshake.pingTimeout, [this] { GiveUp("ping time-out"); });
        });
    }

    // There is one timer: it waits for the connection, and then for pings.
    void SetTimer(int milliseconds, std::function<void()> action)
    {
        // A new expiry cancels the wait that is still pending. Its handler then gets an error and
        // does nothing.
        timer.expires_after(std::chrono::milliseconds(milliseconds));
        // The handler holds the session weakly, so a running timer doesn't prolong its life. The
        // lock keeps it alive during the action, which is why actions may capture a bare `this`.
        timer.async_wait([weak = weak_from_this(), action = std::move(action)](const boost::system::error_code& error) {
            if (const auto self = weak.lock(); self && !error && !self->ended)
                action();
        });
    }

    // Reports the end at once, without waiting for a silent peer to close the connection too.
    void GiveUp(const std::string& reason)
    {
        End(reason);
        socket->Close();
    }

    void End(const std::string& reason)
    {
        // A time-out and the closing of the socket can both report the end. The first reason
        // counts.
        if (std::exchange(ended, true))
            return;
        timer.cancel();
        listener.onEnd(reason);
    }

    NetworkThread& network;
    const Listener listener;
    boost::asio::steady_timer timer;
    // Null until Open has run. Connection posts Open as soon as it has made the session, ahead of
    // any Send or Close.
    std::shared_ptr<WebSocket> socket;
    Handshake handshake;
    bool open = false;
    bool awaitsSign = false; // no sign of life has come since the last ping
    bool ended = false;
};

} // namespace

// The main thread's side of a SocketIoClient. Outlives the client while one of its callbacks runs.
class SocketIoClient::Connection : public std::enable_shared_from_this<Connection>
{
public:
    Connection(NetworkThread& network, std::optional<Url> url, Listener listener, const SocketIoOptions& options)
        : network(network), url(std::move(url)), listener(std::move(listener)), options(options)
    {
    }

    bool IsOpen() const { return isOpen; }
    int Attempts() const { return attempts; }

    void Open()
    {
        // Sessions are numbered, so that late events of an earlier one can be dropped.
        const int number = ++lastSession;
        // Carries an action from the network thread to the main thread. It holds the connection
        // weakly, and the number is compared only when the action runs, so even events that were
        // already queued are dropped after a Close.
        const auto tell = [weak = weak_from_this(), number](auto action) {
            MainThreadManager::Instance().QueueEvent([weak, number, action = std::move(action)]() mutable {
                if (const auto self = weak.lock(); self && self->lastSession == number)
                    action(*self);
            });
        };
        // Takes the same path as a failed connection, so the listener gets onError, and the usual
        // reconnection attempts follow.
        if (!url)
            return tell([](Connection& self) { self.OnEnd("refused address"); });
        session = std::make_shared<Session>(
            network,
            Session::Listener{
                .onOpen = [tell] { tell([](Connection& self) { self.OnOpen(); }); },
                .onPacket =
                    [tell](Packet packet) {
                        tell([packet = std::move(packet)](Connection& self) { self.OnPacket(packet); });
                    },
                .onEnd =
                    [tell](const std::string& reason) { tell([reason](Connection& self) { self.OnEnd(reason); }); }});
        network.Post([session = session, url = *url, timeoutMs = options.timeoutMs] { session->Open(url, timeoutMs); });
    }

    void Send(std::string frame)
    {
        // Frames are dropped while the connection isn't open; none is kept for the next session.
        if (isOpen)
            network.Post([session = session, frame = std::move(frame)]() mutable { session->Send(std::move(frame)); });
    }

    void Emit(std::string_view event, const Arguments& arguments, int timeoutMs, Acknowledgement acknowledgement)
    {
        const int64_t id = ++lastId;
        // Entered before anything is sent. An answer, the time-out and the loss of the connection
        // each take the entry out of the map, so whichever comes first makes the only call.
        auto& waiting = acknowledgements[id];
        waiting.callback = std::move(acknowledgement);
        // Queued, so that the callback doesn't run before Emit has returned.
        if (!isOpen)
            return Queue([id](Connection& self) { self.Acknowledge(id, nullptr); });
        waiting.timeout.Start(timeoutMs / 1000.0, [this, id] { Acknowledge(id, nullptr); });
        Send(WriteEvent(event, arguments, id));
    }

    void Close(const std::string& reason)
    {
        if (std::exchange(closed, true))
            return;
        // From here on, all events of the session are out of date, its onEnd included. That is why
        // onDisconnect is called below.
        ++lastSession;
        reconnecting.Stop();
        // There is no session if the address was refused.
        if (session)
            network.Post([session = std::move(session)] { session->Close(); });
        // Queue holds a strong reference, so waiting callbacks get their null even when the client
        // is destroyed right after this.
        Queue([](Connection& self) { self.FailAcknowledgements(); });
        // The listener may destroy the SocketIoClient during the call, and with it the last other
        // reference to this object.
        const auto living = shared_from_this();
        if (std::exchange(isOpen, false))
            Call(listener.onDisconnect, reason);
    }

    // From now on only the callbacks of acknowledgements are called.
    void Silence() { silent = true; }

private:
    struct Waiting
    {
        Acknowledgement callback;
        DelayedCall timeout;
    };

    // Unlike the events of a session, these actions keep the connection alive and run whatever the
    // session's number is.
    void Queue(std::function<void(Connection&)> action)
    {
        MainThreadManager::Instance().QueueEvent([self = shared_from_this(), action] { action(*self); });
    }

    template <class... Parameters, class... Values>
    void Call(const std::function<void(Parameters...)>& callback, const Values&... values)
    {
        if (callback && !silent)
            callback(values...);
    }

    void OnOpen()
    {
        isOpen = true;
        // The next loss starts again with the shortest delay and the full number of attempts.
        attempts = 0;
        // onConnect comes once, even if the first connection took several attempts; each later
        // opening is an onReconnect.
        Call(std::exchange(wasOpen, true) ? listener.onReconnect : listener.onConnect);
    }

    void OnPacket(const Packet& packet)
    {
        if (packet.type == PacketType::EVENT) {
            OnEvent(packet);
        } else if (packet.type == PacketType::ACK) {
            Acknowledge(*packet.id, &packet.data.get_array());
        } else if (packet.type == PacketType::ERROR) {
            // An ERROR doesn't say which request it belongs to, so all that are waiting get null.
            FailAcknowledgements();
            Call(listener.onError, SocketIoError{SocketIoError::Kind::SERVER, Json::ToText(packet.data)});
        } else if (packet.type == PacketType::DISCONNECT) {
            sentAway = true; // the end of the session follows
        }
    }

    void OnEvent(const Packet& packet)
    {
        const Arguments& data = packet.data.get_array();
        // The first element is the event's name: ["move", 1, 2] becomes the event "move" with the
        // arguments [1, 2].
        const Arguments arguments(data.begin() + 1, data.end());
        Reply reply;
        // Without an id the server expects no answer, and `reply` stays empty. With one, the
        // answer is good for this session only and is dropped after a reconnection.
        if (packet.id)
            reply = [weak = weak_from_this(), id = *packet.id, number = lastSession](const Arguments& answer) {
                if (const auto self = weak.lock(); self && self->lastSession == number)
                    self->Send(WriteAck(id, answer));
            };
        Call(listener.onEvent, std::string(data[0].get_string()), arguments, reply);
    }

    void OnEnd(const std::string& reason)
    {
        const bool hadOpened = std::exchange(isOpen, false);
        FailAcknowledgements();
        if (hadOpened)
            Call(listener.onDisconnect, reason);
        else
            Call(listener.onError, SocketIoError{SocketIoError::Kind::INTERNAL, reason});
        // One of the callbacks above may have closed or destroyed the client.
        if (closed)
            return;
        // With 3 attempts allowed, the ends at 0, 1 and 2 attempts each lead to another, and the
        // end at 3 gives up.
        if (attempts >= options.reconnectionAttempts) {
            // Closed first, so the listener finds a finished connection. `isOpen` is already
            // false, so onDisconnect isn't called a second time.
            Close(reason);
            Call(listener.onReconnectFailed);
            return;
        }
        reconnecting.Start(NextDelaySeconds(), [this] { Reconnect(); });
    }

    void Reconnect()
    {
        // onReconnecting may destroy the client, yet `closed` is still read afterwards.
        const auto living = shared_from_this();
        ++attempts;
        Call(listener.onReconnecting, attempts);
        if (!closed)
            Open();
    }

    // The delay varies, so that not all players come back at once. After the server has sent the client away, the
    // longest delay is used, so that the server isn't flooded.
    double NextDelaySeconds()
    {
        // With a delay of 1000 ms and a longest delay of 5000 ms, the attempts wait 1000, 2000,
        // 4000 and then 5000 ms. Sixteen doublings multiply by 65,536, so the upper limit applies.
        // `sentAway` is reset here and affects one delay only.
        const int doublings = std::exchange(sentAway, false) ? 16 : std::min(attempts, 16);
        const double delayMs =
            std::min(std::ldexp(options.reconnectionDelayMs, doublings), double(options.reconnectionDelayMaxMs));
        // A factor between 0.5 and 1.5: 4000 ms become 2 to 6 seconds, so the wait may exceed the
        // longest delay by half.
        return delayMs / 1000 * Trevane::RandomUtility::RandRange(500, 1500) / 1000;
    }

    void Acknowledge(int64_t id, const Arguments* arguments)
    {
        // Taken out before the call, so the callback may itself emit or close without touching its
        // own entry.
        auto entry = acknowledgements.extract(id);
        if (!entry)
            return; // the acknowledgement came too late, or nobody waits for it
        entry.mapped().callback(arguments);
    }

    void FailAcknowledgements()
    {
        // The map is emptied first: a callback that emits again adds to the new map, not to the
        // one being walked through.
        for (const auto& [id, waiting] : std::exchange(acknowledgements, {}))
            waiting.callback(nullptr);
    }

    NetworkThread& network;
    const std::optional<Url> url;
    const Listener listener;
    const SocketIoOptions options;
    std::shared_ptr<Session> session;
    // Raised by Open and by Close. Events and replies that carry another number are out of date.
    int lastSession = 0;
    bool isOpen = false;
    bool wasOpen = false;
    bool closed = false;
    bool silent = false;
    bool sentAway = false; // by the server, in the last session
    int attempts = 0;      // since the connection was lost
    DelayedCall reconnecting;
    // Goes on counting across sessions, so a late acknowledgement can't match a newer request.
    int64_t lastId = 0;
    std::map<int64_t, Waiting> acknowledgements;
};

SocketIoClient::SocketIoClient(NetworkThread& network, const std::string& address, Listener listener,
                               const SocketIoOptions& options)
    : connection(std::make_shared<Connection>(network, SocketUrl(address), std::move(listener), options))
{
    // Not done in Connection's constructor, because weak_from_this works only once a shared_ptr
    // owns the object.
    connection->Open();
}

SocketIoClient::~SocketIoClient()
{
    // Must come before Close, which would otherwise call onDisconnect on a listener whose client
    // is being destroyed.
    connection->Silence();
    connection->Close("closed by the client");
}

bool SocketIoClient::IsOpen() const
{
    return connection->IsOpen();
}

int SocketIoClient::ReconnectAttempts() const
{
    return connection->Attempts();
}

void SocketIoClient::Emit(std::string_view event, const Arguments& arguments, int timeoutMs,
                          Acknowledgement acknowledgement)
{
    connection->Emit(event, arguments, timeoutMs, std::move(acknowledgement));
}

void SocketIoClient::Close()
{
    // Unlike the destructor, this calls onDisconnect, before it returns, if the connection was
    // open.
    connection->Close("closed by the client");
}

} // namespace Tzor::Client
