#pragma once
// The connection to one game server: a socket, HTTP on the same address, the requests that run over them, and the
// subscriptions to what the server pushes. Every login makes a new one, by std::make_shared. Destroying it answers all
// its requests with Aborted. Main thread only.
//
// Subscriptions belong to the client, not to the socket: they may be made before the first Connect and hold for every
// later socket.

#include "net/transport/ClientMiddleware.h"
#include "net/transport/RequestBuilder.h"
#include "net/transport/SocketIoClient.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace Tzor::Client {

class HttpClient;
class NetworkThread;

class Client : public std::enable_shared_from_this<Client>
{
public:
    static constexpr int DEFAULT_TIMEOUT_MS = 40000;
    static constexpr int MAX_ATTEMPTS = 3;
    static constexpr int MAX_RECONNECT_ATTEMPTS = 3;
    static constexpr double TIMEOUT_ATTEMPT_FACTOR = 0.6;
    static constexpr int SLOW_CONNECTION_THRESHOLD = 8; // seconds

    // Called when the state of the socket changes. Set them before Connect; they may be empty.
    std::function<void()> onConnect; // also after a reconnection
    std::function<void()> onDisconnect;
    std::function<void(const SocketIoError& error)> onError;
    std::function<void()> onReconnectFailed; // the socket has given up; Connect makes a new one

    // If `uri` is empty, the path of each request is a complete address, and redirections are followed. Give such a
    // client no token, which would be sent to the new address too.
    Client(NetworkThread& network, HttpClient& http, std::string uri = {});
    ~Client();

    // Opens a socket. An earlier one is closed without calling onDisconnect.
    void Connect(const SocketIoOptions& options = {.reconnectionAttempts = MAX_RECONNECT_ATTEMPTS + 1,
                                                   .timeoutMs = DEFAULT_TIMEOUT_MS});

    void Disconnect(); // cancels all requests and closes the socket
    void Close();      // closes the socket only; if it was open, onDisconnect is called before this returns

    SocketIoClient* Socket() { return socket.get(); } // null until Connect
    bool IsSocketOpen() const { return socket && socket->IsOpen(); }

    const std::string& URI() const { return uri; }
    ClientMiddleware& Middleware() { return middleware; }

    std::shared_ptr<RequestBuilder> At(std::string path);
    void CancelPendingRequests();
    bool HasRequests() const { return !activeRequests.empty(); }
    // Without background requests, and without those to one path.
    int GetActiveRequestCount(std::string_view exceptPath = {}) const;

    // Calls back for every push of this name, with an error or with the payload, which may be null. A message that the
    // server repeats is delivered only once. It is acknowledged if the server asks for that. Of several subscriptions
    // to one event, only the first gets the messages that have an id.
    template <class T>
    void On(const std::string& event,
            std::function<void(const std::optional<ResponseError>& error, std::shared_ptr<T> payload)> callback)
    {
        Subscribe(event, [this, callback = std::move(callback)](const SocketIoClient::Arguments& arguments) {
            auto content = ResponseDeserializer::DeserializeSocketResponse(arguments);
            const auto message = ResponseDeserializer::Read<MessageReceived<T>>(content);
            if (message && !Accept(message->messageId, message->mustAck, *content.document))
                return;
            callback(content.error, message ? message->payload : nullptr);
        });
    }

    // Calls back for each push of this name with its arguments as they came. Messages that the server repeats are
    // delivered again.
    using Subscription = std::function<void(const SocketIoClient::Arguments& arguments)>;
    void Subscribe(const std::string& event, Subscription subscription);

    void Off(const std::string& event); // ends all subscriptions to it

    // Response times in ms, less the server's working time. The average is that of the last three, or 0 if there is
    // none.
    void AddResponseTime(double totalMs, double serverProcessingMs);
    int GetAverageLatency() const;
    int GetLastLatency() const; // the newest; 0 if there is none

private:
    friend class RequestBuilder;

    void Receive(const std::string& event, const SocketIoClient::Arguments& arguments);

    // False for a repeated message. Acknowledges a new one if the server asks for that.
    bool Accept(const std::optional<std::string>& messageId, bool mustAck, const Json::Value& message);

    void RequestDone(const RequestBuilder& request);

    NetworkThread& network;
    HttpClient& http;
    const std::string uri;
    ClientMiddleware middleware;
    std::unique_ptr<SocketIoClient> socket;
    std::map<std::string, std::shared_ptr<RequestBuilder>> activeRequests; // by id
    std::map<std::string, std::vector<Subscription>> subscriptions;        // by event
    std::unordered_set<std::string> idsReceived;                           // of the pushes over this connection
    std::unordered_set<size_t> contentsReceived;                           // hashes of the pushes with a new id
    std::deque<double> responseTimes;                                      // newest first
};

} // namespace Tzor::Client
