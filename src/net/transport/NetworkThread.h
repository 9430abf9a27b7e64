#pragma once
// The one thread on which all sockets live. Lives for the whole run, longer than everything made on it: HttpClient,
// WebSocket, SocketIoClient, Client.
//
// Its results reach the game through the main-thread queue, so callbacks run inside MainThreadManager::Update and not
// inside the call that asked for them.

#include <functional>
#include <memory>
#include <string>
#include <thread>

namespace boost::asio {
class io_context;
}

namespace Tzor::Client {

class NetworkThread
{
public:
    // A file of certificates to trust in place of the system's, for devices that have none of their own.
    explicit NetworkThread(std::string certificates = {});

    // Runs what is queued, then ends the thread.
    ~NetworkThread();

    NetworkThread(const NetworkThread&) = delete;
    NetworkThread& operator=(const NetworkThread&) = delete;

    void Post(std::function<void()> action); // from any thread

    boost::asio::io_context& Context() { return *context; }
    const std::string& Certificates() const { return certificates; }

private:
    const std::string certificates;
    const std::unique_ptr<boost::asio::io_context> context;
    std::thread thread;
};

} // namespace Tzor::Client
