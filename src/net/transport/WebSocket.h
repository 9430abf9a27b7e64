#pragma once
// One WebSocket connection of text messages; certificates of wss are verified. Belongs to the network thread:
// everything here is called on it, listeners included.

#include <functional>
#include <memory>
#include <string>

namespace Tzor::Client {

class NetworkThread;
struct Url;

class WebSocket
{
public:
    // onClose is called exactly once, whatever happened, and is the last call. Its reason is for the log. The listener
    // must not own the object that keeps the connection, or neither would ever be freed.
    struct Listener
    {
        std::function<void()> onOpen;
        std::function<void(std::string message)> onMessage; // gets an empty text for a binary message
        std::function<void(const std::string& reason)> onClose;
    };

    // Waits for the peer without limit; close the connection to give up.
    static std::shared_ptr<WebSocket> Open(NetworkThread& network, const Url& url, Listener listener);

    virtual ~WebSocket() = default;

    // Messages are sent in order. Does nothing unless the connection is open.
    virtual void Send(std::string message) = 0;

    // Closes the connection after the messages sent so far, and waits only briefly for the peer to do the same.
    virtual void Close() = 0;
};

} // namespace Tzor::Client
