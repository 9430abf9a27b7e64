#pragma once
// One port on which HTTP requests and WebSocket connections arrive, secured if there is a certificate. It moves bytes
// and knows nothing of what they mean. Everything here is called on the thread that runs the context.

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace boost::asio {
class io_context;
}

namespace Tzor::Server {

struct HttpRequest
{
    std::string method;
    std::string target;                         // path and query
    std::map<std::string, std::string> headers; // names in lower case
    std::string body;
    std::string sender; // the client's IP address
};

struct HttpResponse
{
    int status = 200;
    std::string contentType = "application/json";
    std::shared_ptr<const std::string> body; // never null
};

// An open WebSocket. Its functions may be called at any time; once the connection has ended, they do nothing.
class Socket
{
public:
    virtual ~Socket() = default;
    virtual void Send(std::string message) = 0; // keeps the order of the calls
    virtual void Close() = 0;                   // cuts the connection without a closing message

    std::string peer; // the IP address at the other end
};

using SocketPtr = std::shared_ptr<Socket>;

class Listener
{
public:
    struct Handler
    {
        // Must be called exactly once. Without a response it cuts the connection.
        using Respond = std::function<void(std::optional<HttpResponse>)>;
        std::function<void(HttpRequest request, Respond respond)> onRequest;

        std::function<void(const SocketPtr& socket)> onOpen;
        std::function<void(const SocketPtr& socket, std::string message)> onMessage;
        std::function<void(const SocketPtr& socket)> onClose; // called once, after all other calls for the socket
    };

    struct Settings
    {
        std::string address;
        uint16_t port = 0;           // 0: any free one
        std::string certificateFile; // PEM, with its chain; needs keyFile
        std::string keyFile;
        std::string publicAddress; // where clients reach it, if that isn't `address`; or empty
    };

    // Throws std::runtime_error if it can't listen at the address and port.
    Listener(boost::asio::io_context& context, const Settings& settings, Handler handler);
    ~Listener(); // connections that are open stay so, but new ones aren't accepted

    uint16_t Port() const { return port; }

    struct State;

private:
    std::shared_ptr<State> state;
    uint16_t port = 0;
};

} // namespace Tzor::Server
