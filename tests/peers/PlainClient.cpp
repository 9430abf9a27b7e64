/*
 * Talks to a game server over HTTP and a Socket.IO websocket with plain blocking calls. Logging in
 * stores a token that later requests and events carry. Nothing is read from the socket in the
 * background: `Emit`, `Await` and `HasReceived` call `Receive` until they have what they need, and
 * whatever else arrives meanwhile is kept in `acknowledgements` or `pushes`.
 */
#include "PlainClient.h"

#include "net/transport/HttpClient.h"
#include "net/transport/SocketIoPacket.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <algorithm>

namespace SocketIo = Tzor::Client::SocketIo;

struct PlainClient::Connection
{
    using tcp = boost::asio::ip::tcp;

    // Takes only the port from the address and connects to this machine in any case: "host:8080"
    // gives 8080. Without a colon `rfind` returns `npos`, and adding 1 wraps to 0, so the whole
    // text is read as the port.
    explicit Connection(const std::string& address)
        : server(boost::asio::ip::address_v4::loopback(),
                 static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))))
    {
    }

    tcp::endpoint server;
    // Declared before `socket`, which uses it and therefore has to be destroyed first.
    boost::asio::io_context context;
    std::optional<boost::beast::websocket::stream<boost::beast::tcp_stream>> socket;
};

namespace {

// Brings answers from HTTP and from the socket into the same form. A null `error` means success,
// and `result` stays at its default if the envelope has none or isn't an object.
PlainClient::Reply MakeReply(const Json::Value& error, const Json::Value& envelope)
{
    PlainClient::Reply reply{envelope, {}, {}};
    if (!error.is_null())
        reply.error = Json::Read<Tzor::Client::ResponseError>(error);
    if (const auto* members = envelope.if_object(); members && members->contains("result"))
        reply.result = members->at("result");
    return reply;
}

// Judges by the body alone: the HTTP status isn't looked at, and a missing `error` counts as null.
PlainClient::Reply Read(const PlainClient::HttpResponse& response)
{
    const Json::Value envelope = Json::ParseText(response.body());
    const Json::Value* error = envelope.as_object().if_contains("error");
    return MakeReply(error ? *error : Json::Value(), envelope);
}

} // namespace

PlainClient::PlainClient(const std::string& address) : connection(std::make_unique<Connection>(address)) {}

// Unlike the constructor with an address, which sends nothing yet, this one returns with a new
// guest logged in and the socket open.
PlainClient::PlainClient(const Tzor::Server::GameServer& server) : PlainClient(server.Address())
{
    SignUp();
}

// The order is fixed: logging in needs the guest token, and the socket announces itself with the
// token from the login.
void PlainClient::SignUp()
{
    guestToken = Text(Post("/user/guest", {{"platform", "android"}}).result.at("token"));
    LogIn();
    OpenSocket();
}

// Defined here because destroying the `unique_ptr` needs the complete `Connection`.
PlainClient::~PlainClient() = default;

// The new token is in the `headers` member of the JSON body, not among the HTTP headers. After an
// error the former token and id stay in use.
PlainClient::Reply PlainClient::LogIn()
{
    Reply reply = Post("/user/login/guest", boost::json::object(), {{"tzor-guest-token", guestToken}});
    if (!reply.error) {
        token = Text(reply.envelope.at("headers").at("token"));
        id = Text(reply.envelope.at("user").at("_id"));
    }
    return reply;
}

PlainClient::HttpResponse PlainClient::Fetch(const std::string& method, const std::string& target,
                                             const std::string& body, const Headers& headers)
{
    boost::beast::http::request<boost::beast::http::string_body> request(boost::beast::http::string_to_verb(method),
                                                                         target, 11);
    request.set("Host", "localhost");
    if (!token.empty())
        request.set("tzor-token", token);
    // Comes after the token, so a header passed by the caller can replace it; `set` overwrites a
    // header of the same name.
    for (const auto& [name, value] : headers)
        request.set(name, value);
    request.body() = body;
    request.prepare_payload();

    boost::beast::tcp_stream stream(connection->context);
    // Makes the request come from the address in `sender`. The socket has to be opened and bound
    // before it connects, and port 0 lets the system choose a free one.
    if (!sender.empty()) {
        stream.socket().open(connection->server.protocol());
        stream.socket().bind({boost::asio::ip::make_address(sender), 0});
    }
    stream.connect(connection->server);
    boost::beast::http::write(stream, request);
    boost::beast::flat_buffer buffer;
    boost::beast::http::response_parser<HttpResponse::body_type> response;
    response.body_limit(Tzor::Client::HttpRequest().maxBytes); // as much as players' clients take
    boost::beast::http::read(stream, buffer, response);
    return response.release();
}

PlainClient::Reply PlainClient::Post(const std::string& path, const Json::Value& body, const Headers& headers)
{
    return Read(Fetch("POST", path, Json::ToText(body), headers));
}

PlainClient::Reply PlainClient::Get(const std::string& target)
{
    return Read(Fetch("GET", target));
}

void PlainClient::OpenSocket()
{
    // Replaces a socket that is still open. Pushes already received are kept.
    auto& socket = connection->socket.emplace(connection->context);
    boost::beast::get_lowest_layer(socket).connect(connection->server);
    socket.handshake("localhost", "/socket.io/?EIO=3&transport=websocket");
    NextFrame(); // skips two frames: the handshake and the connection's packet
    NextFrame();
    if (!token.empty())
        Emit("/user/heartbeat"); // tells the server whose socket this is
}

// Drops the connection without the closing handshake of the websocket protocol. `OpenSocket` has
// to be called before the socket is used again.
void PlainClient::CloseSocket()
{
    connection->socket.reset();
}

// Sends the headers and body as one JSON text and blocks until the answer with the same number
// arrives. There is no time limit. Pushes that come first are stored for `Await`.
PlainClient::Reply PlainClient::Emit(const std::string& path, const Json::Value& body, const Headers& headers)
{
    boost::json::object payloadHeaders{{"tzor-token", token}};
    for (const auto& [name, value] : headers)
        payloadHeaders[name] = value;
    const std::string payload = Json::ToText({{"headers", payloadHeaders}, {"body", body}});
    SendFrame(SocketIo::WriteEvent(path, {payload}, ++lastEvent));
    while (!acknowledgements.contains(lastEvent))
        Receive();
    // Takes the answer out of the map, so it doesn't pile up. Its first argument is the error or
    // null, the second the envelope.
    const boost::json::array arguments = std::move(acknowledgements.extract(lastEvent).mapped());
    return MakeReply(arguments.at(0), arguments.at(1));
}

// Returns the oldest stored push of this name and removes it, or blocks until one arrives. Others
// stay stored in their order.
PlainClient::Push PlainClient::Await(const std::string& event)
{
    while (true) {
        const auto push = std::ranges::find(pushes, event, &Push::event);
        if (push == pushes.end()) {
            Receive();
            continue;
        }
        Push found = std::move(*push);
        pushes.erase(push);
        return found;
    }
}

// Leaves the push in the list, so `Await` can still fetch it afterwards.
bool PlainClient::HasReceived(const std::string& event)
{
    Emit("/user/heartbeat"); // all pushes that were sent before its answer have arrived by now
    return std::ranges::find(pushes, event, &Push::event) != pushes.end();
}

void PlainClient::SendFrame(const std::string& frame)
{
    connection->socket->write(boost::asio::buffer(frame));
}

std::string PlainClient::NextFrame()
{
    boost::beast::flat_buffer buffer;
    connection->socket->read(buffer);
    return boost::beast::buffers_to_string(buffer.data());
}

// Reads one frame and files it as an answer or a push. It expects a Socket.IO packet with a list
// of data, which is why `OpenSocket` skips the opening frames itself.
void PlainClient::Receive()
{
    const std::string frame = NextFrame();
    const auto packet = SocketIo::ParsePacket(SocketIo::ParseEnginePacket(frame)->data);
    const auto& data = packet->data.as_array();
    if (packet->type == SocketIo::PacketType::ACK) {
        acknowledgements[*packet->id] = data;
        return;
    }
    // An event's data holds its name first and its envelope third.
    const auto& envelope = data.at(2).as_object();
    pushes.push_back(
        {Text(data.at(0)), envelope.at("payload"), Text(envelope.at("_msg_id_")), envelope.contains("_must_ack_")});
}
