/*
 * HTTP calls each use a fresh connection, while Emit sends numbered events over one lasting
 * WebSocket; both kinds of answer become a Reply. Receive sorts socket frames into two stores,
 * acknowledgements by event number and pushes in order of arrival. Emit and Await keep reading
 * until their store holds what they want, so whatever else arrives meanwhile is kept for later
 * calls. Nothing reads in the background: a push is noticed only while some call is reading. LogIn
 * sets the token that both channels send, and OpenSocket must come before anything that uses the
 * socket.
 */
#pragma once
// A player who speaks to the server in plain HTTP and plain Socket.IO packets, so
// that the server's tests owe nothing to the client's own code. Every call waits
// for its answer; one that the server doesn't give throws.

#include "json/Json.h"
#include "model/Response.h"
#include "net/transport/SocketIoPacket.h"
#include "server/GameServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>
#include <map>
#include <optional>
#include <string>

inline std::string Text(const Json::Value& value)
{
    return std::string(value.as_string());
}

class PlainClient
{
    using tcp = boost::asio::ip::tcp;
    using WebSocket = boost::beast::websocket::stream<boost::beast::tcp_stream>;

public:
    using Headers = std::map<std::string, std::string>;
    using HttpResponse = boost::beast::http::response<boost::beast::http::string_body>;

    struct Reply
    {
        // The whole answer. The result below is a copy of its "result" member, and stays null if
        // there is none.
        Json::Value envelope;
        Json::Value result;
        std::optional<Tzor::Client::ResponseError> error;
    };

    struct Push
    {
        std::string event;
        Json::Value payload;
        std::string id;
        // Set by the mere presence of "_must_ack_" in the envelope, whatever its value.
        bool mustAck = false;
    };

    // Neither connects nor logs in, so a test can try what a stranger may do.
    explicit PlainClient(const std::string& address)
    {
        // Only the port is kept, as Endpoint always uses the loopback address: "localhost:8080"
        // gives "8080". Without a colon, npos + 1 wraps to 0 and the whole text is taken as the
        // port.
        const size_t colon = address.rfind(':');
        port = address.substr(colon + 1);
    }

    // A new guest who has logged in and has a socket.
    explicit PlainClient(const Tzor::Server::GameServer& server) : PlainClient(server.Address())
    {
        // The order matters: the login needs the guest token, and OpenSocket announces the player
        // only if the login has set a token.
        guestToken = Text(Post("/user/guest", {{"platform", "android"}}).result.at("token"));
        LogIn();
        OpenSocket();
    }

    // Can be repeated with the same guest token. After a refused login, the earlier token and id
    // stay in place.
    Reply LogIn()
    {
        Reply reply = Post("/user/login/guest", boost::json::object(), {{"tzor-guest-token", guestToken}});
        if (!reply.error) {
            token = Text(reply.envelope.at("headers").at("token"));
            id = Text(reply.envelope.at("user").at("_id"));
        }
        return reply;
    }

    HttpResponse Fetch(const std::string& method, const std::string& target, const std::string& body = {},
                       const Headers& headers = {})
    {
        // 11 is Beast's way to write HTTP/1.1.
        boost::beast::http::request<boost::beast::http::string_body> request(
            boost::beast::http::string_to_verb(method), target, 11);
        request.set("Host", "localhost");
        if (!token.empty())
            request.set("tzor-token", token);
        // Comes last because set replaces a field of the same name, so a caller can override even
        // the token.
        for (const auto& [name, value] : headers)
            request.set(name, value);
        request.body() = body;
        // Derives the Content-Length from the body, so the body must be set before.
        request.prepare_payload();

        boost::beast::tcp_stream stream(context);
        stream.connect(Endpoint());
        boost::beast::http::write(stream, request);
        boost::beast::flat_buffer buffer;
        HttpResponse response;
        boost::beast::http::read(stream, buffer, response);
        return response;
    }

    Reply Post(const std::string& path, const Json::Value& body = nullptr, const Headers& headers = {})
    {
        return Read(Fetch("POST", path, Json::ToText(body), headers));
    }

    Reply Get(const std::string& target) { return Read(Fetch("GET", target)); }

    void OpenSocket()
    {
        // Replaces a socket that is still open. Stored pushes and the event counter survive this.
        socket.emplace(context);
        boost::beast::get_lowest_layer(*socket).connect(Endpoint());
        socket->handshake("localhost", "/socket.io/?EIO=3&transport=websocket");
        NextFrame(); // the handshake and the connection's packet
        NextFrame();
        if (!token.empty())
            Emit("/user/heartbeat"); // tells who this is
    }

    // Drops the connection without a WebSocket closing handshake. Pushes that were already read
    // can still be awaited.
    void CloseSocket() { socket.reset(); }

    Reply Emit(const std::string& path, const Json::Value& body = nullptr, const Headers& headers = {})
    {
        // An event has no HTTP headers, so they travel inside its payload. The given headers can
        // replace the token here, too.
        boost::json::object payloadHeaders{{"tzor-token", token}};
        for (const auto& [name, value] : headers)
            payloadHeaders[name] = value;
        const std::string payload = Json::ToText({{"headers", payloadHeaders}, {"body", body}});
        SendFrame(Tzor::Client::SocketIo::WriteEvent(path, {payload}, ++lastEvent));
        // Pushes may arrive before the answer; Receive stores them for Await.
        while (!acknowledgements.contains(lastEvent))
            Receive();
        // Extracting also removes the entry. The server acknowledges with two arguments, the error
        // or null and then the envelope.
        const boost::json::array arguments = std::move(acknowledgements.extract(lastEvent).mapped());
        return MakeReply(arguments.at(0), arguments.at(1));
    }

    // The next push of this name; others keep waiting.
    Push Await(const std::string& event)
    {
        // The store is searched before reading, since the push may have come during an earlier
        // Emit.
        while (true) {
            for (auto push = pushes.begin(); push != pushes.end(); ++push)
                if (push->event == event) {
                    Push found = std::move(*push);
                    pushes.erase(push);
                    return found;
                }
            Receive();
        }
    }

    // Whether such a push has come by now.
    bool HasReceived(const std::string& event)
    {
        Emit("/user/heartbeat"); // whatever was sent before its answer is here then
        // The push stays in the store, so a later Await still returns it.
        return std::ranges::find(pushes, event, &Push::event) != pushes.end();
    }

    void SendFrame(const std::string& frame) { socket->write(boost::asio::buffer(frame)); }

    // A frame taken here bypasses Receive, so neither Emit nor Await will see it.
    std::string NextFrame()
    {
        boost::beast::flat_buffer buffer;
        socket->read(buffer);
        return boost::beast::buffers_to_string(buffer.data());
    }

    std::string token;
    std::string guestToken;
    std::string id;

private:
    tcp::endpoint Endpoint() const
    {
        return {boost::asio::ip::address_v4::loopback(), static_cast<uint16_t>(std::stoi(port))};
    }

    // The HTTP status isn't looked at: an answer is an error if its envelope has an "error" that
    // isn't null.
    static Reply Read(const HttpResponse& response)
    {
        const Json::Value envelope = Json::ParseText(response.body());
        const Json::Value* error = envelope.as_object().if_contains("error");
        return MakeReply(error ? *error : Json::Value(), envelope);
    }

    static Reply MakeReply(const Json::Value& error, const Json::Value& envelope)
    {
        Reply reply{envelope};
        if (!error.is_null())
            reply.error = Json::Read<Tzor::Client::ResponseError>(error);
        if (const auto* members = envelope.if_object(); members && members->contains("result"))
            reply.result = members->at("result");
        return reply;
    }

    // Reads one frame and stores it, as an answer or as a push.
    void Receive()
    {
        namespace SocketIo = Tzor::Client::SocketIo;
        const std::string frame = NextFrame();
        const auto packet = SocketIo::ParsePacket(SocketIo::ParseEnginePacket(frame)->data);
        const auto& data = packet->data.as_array();
        if (packet->type == SocketIo::PacketType::ACK) {
            acknowledgements[*packet->id] = data;
            return;
        }
        // A push's arguments are its name, one that is ignored here, and the envelope.
        const auto& envelope = data.at(2).as_object();
        pushes.push_back({Text(data.at(0)), envelope.at("payload"),
                          Text(envelope.at("_msg_id_")), envelope.contains("_must_ack_")});
    }

    // Declared before the socket, so that it is destroyed after it. It never has to run, because
    // all calls are synchronous.
    boost::asio::io_context context;
    std::string port;
    std::optional<WebSocket> socket;
    int64_t lastEvent = 0;
    std::map<int64_t, boost::json::array> acknowledgements;
    std::deque<Push> pushes;
};
