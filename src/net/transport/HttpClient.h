#pragma once
// HTTP exchanges on the network thread. One HttpClient serves the whole run, so that requests share their connections.
//
// Only https is allowed, and http to this machine; certificates are verified. Every callback is called exactly once, on
// the main thread, also for an exchange that was cancelled or whose client is gone by then.

#include "model/Response.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Tzor::Client {

class NetworkThread;

struct HttpRequest
{
    std::string method = "GET"; // GET, POST, PUT or DELETE
    std::string url;
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;             // not sent with a GET
    int connectTimeoutMs = 40000; // RequestBuilder sets another for the game server
    int timeoutMs = 40000;        // for the whole exchange
    size_t maxBytes = 64 << 20;

    // The headers are sent to the new address too, so a request that carries a token must not follow redirections. A
    // redirection to anything but https fails.
    bool followsRedirects = false;

    // Bytes received and bytes expected, 0 while unknown. Called on the main thread, and never after the callback.
    std::function<void(int64_t received, int64_t total)> progress;
};

enum class HttpState
{
    FINISHED, // with any status code
    ERROR,    // no connection, refused certificate, reply too large ...
    ABORTED,
    TIMED_OUT,
};

struct HttpResult
{
    HttpState state = HttpState::ERROR;
    HttpResponse response; // only when FINISHED
    std::string failure;   // for the log
};

class HttpClient
{
public:
    using Callback = std::function<void(HttpResult result)>;

    explicit HttpClient(NetworkThread& network);
    ~HttpClient(); // aborts what is running

    // Returns the number by which the exchange can be cancelled.
    uint64_t Send(HttpRequest request, Callback callback);

    // Ends the exchange with ABORTED, unless it has already ended.
    void Cancel(uint64_t id);

    // Aborts what is running and closes all connections, idle ones too.
    void CloseAll();

    // How many exchanges still have their callback to come.
    int Running() const { return static_cast<int>(running.use_count()) - 1; }

private:
    class Transfers;

    NetworkThread& network;
    const std::shared_ptr<Transfers> transfers;
    uint64_t lastId = 0;
    const std::shared_ptr<char> running = std::make_shared<char>(); // held by each exchange that runs
};

} // namespace Tzor::Client
