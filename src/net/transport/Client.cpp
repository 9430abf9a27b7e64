#include "net/transport/Client.h"

#include <numeric>

namespace Tzor::Client {

Client::Client(NetworkThread& network, HttpClient& http, std::string uri)
    : network(network), http(http), uri(std::move(uri))
{
}

Client::~Client()
{
    CancelPendingRequests();
}

void Client::Connect(const SocketIoOptions& options)
{
    // A callback may destroy this client.
    const auto call = [this](const auto& callback, const auto&... values) {
        const auto living = shared_from_this();
        if (callback)
            callback(values...);
    };
    const auto connected = [=, this] {
        idsReceived.clear();
        call(onConnect);
    };
    socket = std::make_unique<SocketIoClient>(
        network, uri,
        SocketIoClient::Listener{.onConnect = connected,
                                 .onReconnect = connected,
                                 .onDisconnect = [=, this](const std::string&) { call(onDisconnect); },
                                 .onError = [=, this](const SocketIoError& error) { call(onError, error); },
                                 .onReconnectFailed = [=, this] { call(onReconnectFailed); },
                                 .onEvent = [this](const std::string& event, const SocketIoClient::Arguments& arguments,
                                                   const SocketIoClient::Reply&) { Receive(event, arguments); }},
        options);
}

void Client::Disconnect()
{
    CancelPendingRequests();
    Close();
}

void Client::Close()
{
    if (socket)
        socket->Close();
}

std::shared_ptr<RequestBuilder> Client::At(std::string path)
{
    return std::make_shared<RequestBuilder>(weak_from_this(), std::move(path));
}

void Client::CancelPendingRequests()
{
    for (const auto& [id, request] : std::exchange(activeRequests, {}))
        request->Cancel();
}

int Client::GetActiveRequestCount(std::string_view exceptPath) const
{
    return static_cast<int>(std::ranges::count_if(activeRequests, [&](const auto& entry) {
        return !entry.second->IsBackground() && entry.second->Path() != exceptPath;
    }));
}

void Client::RequestDone(const RequestBuilder& request)
{
    activeRequests.erase(request.RequestId());
}

void Client::Off(const std::string& event)
{
    subscriptions.erase(event);
}

void Client::Subscribe(const std::string& event, Subscription subscription)
{
    subscriptions[event].push_back(std::move(subscription));
}

void Client::Receive(const std::string& event, const SocketIoClient::Arguments& arguments)
{
    // A handler may destroy this client or change its subscriptions.
    const auto living = shared_from_this();
    const auto found = subscriptions.find(event);
    if (found == subscriptions.end())
        return;
    for (const auto& subscription : std::vector(found->second))
        subscription(arguments);
}

// Over the next connection, the server may repeat a push because its acknowledgement was lost. But a server that has
// restarted may also count its pushes from 1 again, so there a repetition is known by its contents.
bool Client::Accept(const std::optional<std::string>& messageId, bool mustAck, const Json::Value& message)
{
    if (messageId && !messageId->empty()) {
        // A push that is ignored for its id may be a newer version of the one before. Its contents aren't remembered,
        // so that the next connection can still bring them.
        if (!idsReceived.insert(*messageId).second)
            return false;
        if (!contentsReceived.insert(std::hash<Json::Value>{}(message)).second)
            return false;
    }
    if (mustAck) {
        const Json::Value id = messageId ? Json::Value(*messageId) : Json::Value();
        At("/user/ack")->Body({{"_msg_id_", id}}).Background().Post<BaseResponseWrapper>([](auto&&...) {});
    }
    return true;
}

void Client::AddResponseTime(double totalMs, double serverProcessingMs)
{
    responseTimes.push_front(totalMs - serverProcessingMs);
    if (responseTimes.size() > 3)
        responseTimes.pop_back();
}

int Client::GetAverageLatency() const
{
    const double sum = std::accumulate(responseTimes.begin(), responseTimes.end(), 0.0);
    return sum > 0 ? static_cast<int>(sum / static_cast<double>(responseTimes.size())) : 0;
}

int Client::GetLastLatency() const
{
    return responseTimes.empty() ? 0 : static_cast<int>(responseTimes.front());
}

} // namespace Tzor::Client
