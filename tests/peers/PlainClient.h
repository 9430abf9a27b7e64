#pragma once
// A player who speaks to the server in plain HTTP and plain Socket.IO packets, so that the server's tests do without
// the client's own services. Every call waits for its answer, and throws if the connection ends instead.

#include "model/Response.h"
#include "server/GameServer.h"
#include "json/Json.h"

#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include <map>
#include <memory>
#include <optional>
#include <string>

inline std::string Text(const Json::Value& value)
{
    return std::string(value.as_string());
}

class PlainClient
{
public:
    using Headers = std::map<std::string, std::string>;
    using HttpResponse = boost::beast::http::response<boost::beast::http::string_body>;

    struct Reply
    {
        Json::Value envelope;
        Json::Value result;
        std::optional<Tzor::Client::ResponseError> error;
    };

    struct Push
    {
        std::string event;
        Json::Value payload;
        std::string id;
        bool mustAck = false;
    };

    explicit PlainClient(const std::string& address);
    // A new guest who has logged in and has a socket.
    explicit PlainClient(const Tzor::Server::GameServer& server);
    ~PlainClient();

    void SignUp(); // as a new guest, with a socket
    Reply LogIn();

    HttpResponse Fetch(const std::string& method, const std::string& target, const std::string& body = {},
                       const Headers& headers = {});
    Reply Post(const std::string& path, const Json::Value& body = nullptr, const Headers& headers = {});
    Reply Get(const std::string& target);

    void OpenSocket();
    void CloseSocket();
    Reply Emit(const std::string& path, const Json::Value& body = nullptr, const Headers& headers = {});
    // Returns the next push of this name. Other pushes wait for their own call.
    Push Await(const std::string& event);
    // Whether a push of this name has arrived.
    bool HasReceived(const std::string& event);

    void SendFrame(const std::string& frame);
    std::string NextFrame();

    std::string sender; // the local address from which HTTP requests are sent; empty for any
    std::string token;
    std::string guestToken;
    std::string id;

private:
    struct Connection;

    void Receive();

    std::unique_ptr<Connection> connection;
    int64_t lastEvent = 0;
    std::map<int64_t, boost::json::array> acknowledgements;
    std::vector<Push> pushes;
};
