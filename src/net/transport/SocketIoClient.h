#pragma once
// A Socket.IO connection, generation 2, over WebSocket. It opens at once, and reconnects by itself whenever it is lost,
// even if the server has closed it. Belongs to the main thread, where all callbacks run; destroying it closes the
// connection and silences its listener.
//
// The connection keeps itself alive in real time; waits between attempts and for acknowledgements follow Engine::Clock.

#include <boost/json/array.hpp>

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Tzor::Client {

class NetworkThread;

struct SocketIoOptions
{
    int reconnectionAttempts = 4;
    int reconnectionDelayMs = 1000; // doubles with each attempt, and varies at random by up to half
    int reconnectionDelayMaxMs = 5000;
    int timeoutMs = 40000; // for one attempt to connect
};

struct SocketIoError
{
    enum class Kind
    {
        SERVER,   // sent by the server
        INTERNAL, // the connection couldn't be made
    };
    Kind kind = Kind::INTERNAL;
    std::string message;
};

class SocketIoClient
{
public:
    using Arguments = boost::json::array;

    // Answers the server's event; empty if the event asks for no answer.
    using Reply = std::function<void(Arguments arguments)>;

    // Gets null if no acknowledgement came: time-out, an error from the server or a lost connection.
    using Acknowledgement = std::function<void(const Arguments* arguments)>;

    struct Listener
    {
        std::function<void()> onConnect;   // the first time
        std::function<void()> onReconnect; // each further time
        std::function<void(const std::string& reason)> onDisconnect;
        std::function<void(const SocketIoError& error)> onError;
        std::function<void(int attempt)> onReconnecting;
        std::function<void()> onReconnectFailed; // no more attempts follow
        std::function<void(const std::string& event, const Arguments& arguments, const Reply& reply)> onEvent;
    };

    // The address is that of the server: "https://host" or, on this machine, "http://localhost:3000".
    SocketIoClient(NetworkThread& network, const std::string& address, Listener listener,
                   const SocketIoOptions& options = {});
    ~SocketIoClient();

    SocketIoClient(const SocketIoClient&) = delete;
    SocketIoClient& operator=(const SocketIoClient&) = delete;

    bool IsOpen() const;

    // Attempts made since the connection was lost.
    int ReconnectAttempts() const;

    // The acknowledgement is called exactly once, never before this returns.
    void Emit(std::string_view event, const Arguments& arguments, int timeoutMs, Acknowledgement acknowledgement);

    // Closes the connection for good. Calls onDisconnect, before it returns, if the connection was open.
    void Close();

private:
    class Connection;
    const std::shared_ptr<Connection> connection;
};

} // namespace Tzor::Client
