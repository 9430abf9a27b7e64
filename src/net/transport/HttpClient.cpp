/*
 * Turns requests into libcurl transfers on the network thread and brings their answers back
 * through the main thread's queue. Send and Cancel only post jobs to Transfers, which owns an
 * Exchange for each running transfer. libcurl says through WatchSocket and SetTimer what it waits
 * for; these start asio waits, and when one ends, GoOn lets libcurl work and collects what has
 * finished. Whether a transfer completes, fails or is cancelled, End takes it out of the map
 * before Answer queues its callback, so it is answered once.
 */
#include "net/transport/HttpClient.h"

#include "foundation/events/MainThreadManager.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/Url.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <boost/asio/steady_timer.hpp>
#include <curl/curl.h>

#include <unistd.h>

#include <atomic>
#include <mutex>
#include <unordered_map>

namespace Tzor::Client {

namespace {

using Trevane::MainThreadManager;

struct CurlFree
{
    void operator()(CURL* handle) const { curl_easy_cleanup(handle); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};

// Reports the progress of a transfer. At most one report waits for the main thread, however slow that thread is.
struct ProgressReport : std::enable_shared_from_this<ProgressReport>
{
    std::function<void(int64_t, int64_t)> callback;
    std::atomic<int64_t> received = 0;
    std::atomic<int64_t> total = 0;
    std::atomic<bool> queued = false;

    void Set(int64_t newReceived, int64_t newTotal)
    {
        if (received == newReceived && total == newTotal)
            return;
        received = newReceived;
        total = newTotal;
        // A report that is still queued will read the values just stored. If 10, 20 and 30 of 100
        // bytes are set before the main thread gets to it, the callback runs once, with 30 and
        // 100.
        if (queued.exchange(true))
            return;
        MainThreadManager::Instance().QueueEvent([self = shared_from_this()] {
            // Cleared before the values are read, so that a change in between queues another
            // report. Cleared afterwards, the last change could get lost.
            self->queued = false;
            self->callback(self->received, self->total);
        });
    }
};

// All that one transfer needs. It stays at one address on the heap, because libcurl holds plain
// pointers to it and to the body and header list inside it.
struct Exchange
{
    uint64_t id;
    HttpRequest request;
    HttpClient::Callback callback;
    HttpResponse response;
    std::shared_ptr<ProgressReport> progress;
    std::unique_ptr<curl_slist, CurlFree> headers;
    // Declared after `headers` and so destroyed before it: libcurl doesn't copy the list, which
    // must outlive the handle's use of it.
    std::unique_ptr<CURL, CurlFree> handle;
    bool tooLarge = false;

    // Moves the callback and the response out, so it may be called only once. What had arrived of
    // a failed or cancelled transfer is dropped.
    void Answer(HttpState state, std::string failure)
    {
        HttpResult result{.state = state, .failure = std::move(failure)};
        if (state == HttpState::FINISHED)
            result.response = std::move(response);
        // What the callbacks have captured belongs to the main thread, so they are destroyed there.
        MainThreadManager::Instance().QueueEvent(
            [callback = std::move(callback), progress = std::move(progress), result = std::move(result)]() mutable {
                callback(std::move(result));
            });
    }
};

size_t ReceiveBody(char* data, size_t, size_t size, void* user)
{
    auto& exchange = *static_cast<Exchange*>(user);
    // Checked before appending, so the body never grows beyond the limit. With maxBytes 100 and 80
    // bytes held, a piece of 20 still fits and one of 21 ends the transfer; Finish then reports
    // the flag instead of libcurl's own message.
    exchange.tooLarge = exchange.response.body.size() + size > exchange.request.maxBytes;
    if (exchange.tooLarge)
        return 0; // ends the transfer
    exchange.response.body.append(data, size);
    return size;
}

size_t ReceiveHeader(char* data, size_t, size_t size, void* user)
{
    auto& headers = static_cast<Exchange*>(user)->response.headers;
    std::string_view line(data, size);
    if (line.starts_with("HTTP/"))
        headers.clear(); // earlier headers belong to a redirection
    const auto colon = line.find(':');
    // A status line and the blank line after the headers usually come this way. Any result other
    // than `size` would make libcurl break off the transfer.
    if (colon == line.npos)
        return size;

    const std::string name = boost::to_lower_copy(std::string(line.substr(0, colon)));
    // In "ETag: abc\r\n" the colon is at 4 and the value starts at 6, which leaves "abc" once the
    // end is trimmed. If nothing follows the colon, the search gives npos, and the minimum keeps
    // the cut within the line.
    line.remove_prefix(std::min(line.find_first_not_of(" \t", colon + 1), line.size()));
    headers[name] = line.substr(0, line.find_last_not_of("\r\n \t") + 1);
    return size;
}

// `total` is 0 while libcurl doesn't know the length. Returning 0 lets the transfer go on.
int ReceiveProgress(void* user, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
{
    static_cast<Exchange*>(user)->progress->Set(received, total);
    return 0;
}

// Leaves out control characters: a value may come from the server, and a line break in it would begin another header.
std::string HeaderLine(const std::string& name, const std::string& value)
{
    // libcurl takes a name with a colon and no value as an order to leave that header out. The
    // form with a semicolon sends it with an empty value.
    std::string line = value.empty() ? name + ";" : name + ": " + value;
    std::erase_if(line, [](unsigned char c) { return c < ' ' && c != '\t'; });
    return line;
}

void Prepare(Exchange& exchange, const Url& url, const std::string& certificates)
{
    const HttpRequest& request = exchange.request;
    exchange.handle.reset(curl_easy_init());
    CURL* handle = exchange.handle.get();

    curl_slist* headers = curl_slist_append(nullptr, "Expect:"); // no "100-continue": saves a round trip
    for (const auto& [name, value] : request.headers)
        headers = curl_slist_append(headers, HeaderLine(name, value).c_str());
    exchange.headers.reset(headers);

    // Finish is given only the handle and gets back to the exchange through this pointer.
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &exchange);
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
    if (request.method != "GET") {
        // libcurl keeps a pointer to the body without copying it, so request.body must not change
        // until the transfer ends. This option makes the request a POST, and CURLOPT_CUSTOMREQUEST
        // below then replaces only the name of the method. The explicit size allows zero bytes in
        // the body.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }

    // Keeps libcurl from using signals for its timeouts, which doesn't go together with several
    // threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.connectTimeoutMs));
    // Limits the whole transfer, including the time to connect.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeoutMs));
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, request.followsRedirects ? 1L : 0L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    if (!certificates.empty())
        curl_easy_setopt(handle, CURLOPT_CAINFO, certificates.c_str());
    if (url.IsLoopback())
        curl_easy_setopt(handle, CURLOPT_PROXY, "");

    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, ReceiveBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &exchange);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, ReceiveHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, &exchange);
    if (exchange.progress) {
        curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, ReceiveProgress);
        curl_easy_setopt(handle, CURLOPT_XFERINFODATA, &exchange);
    }
}

} // namespace

// Runs libcurl's transfers on the network thread. libcurl names the sockets and the time that it waits for, and is told
// when a socket is ready or the time has come. All methods are called on that thread only.
class HttpClient::Transfers : public std::enable_shared_from_this<Transfers>
{
public:
    explicit Transfers(NetworkThread& network) : network(network), timer(network.Context()) {}

    void Start(uint64_t id, HttpRequest request, Callback callback)
    {
        auto exchange = std::make_unique<Exchange>();
        exchange->id = id;
        exchange->request = std::move(request);
        exchange->callback = std::move(callback);

        // Done before the address is checked, so that Answer can take this callback back to the
        // main thread after a refusal too.
        if (exchange->request.progress) {
            exchange->progress = std::make_shared<ProgressReport>();
            exchange->progress->callback = std::move(exchange->request.progress);
        }
        const auto url = ParseUrl(exchange->request.url);
        if (!url || !url->IsTrusted())
            return exchange->Answer(HttpState::ERROR, "refused address: " + exchange->request.url);
        Prepare(*exchange, *url, network.Certificates());
        // True for the first accepted request, and for the first one after CloseAll.
        if (!multi)
            Open();
        // This doesn't run the transfer yet. libcurl asks for a timer through SetTimer, and GoOn
        // starts the work on a later turn of the thread, when the exchange is already in the map.
        curl_multi_add_handle(multi, exchange->handle.get());
        exchanges.emplace(id, std::move(exchange));
    }

    // The callback still runs, with ABORTED. An id that isn't in the map, such as that of a
    // finished transfer, is ignored.
    void Cancel(uint64_t id)
    {
        if (const auto found = exchanges.find(id); found != exchanges.end())
            End(found, HttpState::ABORTED, "cancelled");
    }

    void CloseAll()
    {
        // Every handle has to leave `multi` before that is cleaned up. End erases the entry, so
        // each round takes a new begin().
        while (!exchanges.empty())
            End(exchanges.begin(), HttpState::ABORTED, "cancelled");
        if (multi)
            curl_multi_cleanup(multi);
        // A timer or socket handler that is already queued may still run after this; GoOn sees the
        // null and returns. It also makes a second CloseAll do nothing more.
        multi = nullptr;
        timer.cancel();
        sockets.clear();
    }

private:
    using Exchanges = std::unordered_map<uint64_t, std::unique_ptr<Exchange>>;

    // Watches a duplicate of libcurl's handle. libcurl may close its own before it says that it no longer waits for it,
    // and another thread may have a new file with that number by then.
    struct Socket
    {
        Socket(boost::asio::io_context& context, int handle) : descriptor(context)
        {
            boost::system::error_code error; // without a free handle, waiting fails and the transfer times out
            descriptor.assign(::dup(handle), error);
        }

        boost::asio::posix::stream_descriptor descriptor;
        int wanted = 0;  // CURL_POLL_IN, CURL_POLL_OUT or both
        int waiting = 0; // the wanted flags for which the socket is already being watched
    };

    void Open()
    {
        // libcurl's global state belongs to the whole process, while each Transfers opens a handle
        // of its own.
        static std::once_flag initialised;
        std::call_once(initialised, [] { curl_global_init(CURL_GLOBAL_DEFAULT); });

        multi = curl_multi_init();
        // The number of idle connections to keep. With fewer, most connections of a burst of requests would
        // be closed after it.
        curl_multi_setopt(multi, CURLMOPT_MAXCONNECTS, 32L);
        curl_multi_setopt(multi, CURLMOPT_SOCKETDATA, this);
        // The plus turns the lambda into a plain function pointer. curl_multi_setopt takes
        // variable arguments and wouldn't convert it.
        curl_multi_setopt(
            multi, CURLMOPT_SOCKETFUNCTION, +[](CURL*, curl_socket_t handle, int what, void* self, void*) {
                static_cast<Transfers*>(self)->WatchSocket(handle, what);
                return 0;
            });
        curl_multi_setopt(multi, CURLMOPT_TIMERDATA, this);
        curl_multi_setopt(
            multi, CURLMOPT_TIMERFUNCTION, +[](CURLM*, long milliseconds, void* self) {
                static_cast<Transfers*>(self)->SetTimer(milliseconds);
                return 0;
            });
    }

    // libcurl has one timer per multi handle: a new time replaces the old one, and a negative one
    // means that none is needed. Even 0 goes through the event loop, since libcurl must not be
    // called again from inside this callback.
    void SetTimer(long milliseconds)
    {
        timer.cancel();
        if (milliseconds < 0)
            return;
        timer.expires_after(std::chrono::milliseconds(milliseconds));
        timer.async_wait([self = shared_from_this()](const boost::system::error_code& error) {
            if (!error)
                self->GoOn(CURL_SOCKET_TIMEOUT, 0);
        });
    }

    void WatchSocket(int handle, int what)
    {
        if (what == CURL_POLL_REMOVE) {
            // Destroying the Socket closes the duplicate and ends its waits with an error.
            sockets.erase(handle);
            return;
        }
        auto& socket = sockets[handle];
        if (!socket)
            socket = std::make_shared<Socket>(network.Context(), handle);
        socket->wanted = what;
        Wait(handle, socket);
    }

    void Wait(int handle, const std::shared_ptr<Socket>& socket)
    {
        using boost::asio::posix::descriptor_base;
        // An asio wait reports once, so each direction has its own and `waiting` prevents a
        // second. If libcurl wants both and reading is already watched, only the wait for writing
        // starts. The handler holds a weak pointer, or a pending wait would keep a dropped socket
        // open.
        for (const auto& [flag, type] :
             {std::pair(CURL_POLL_IN, descriptor_base::wait_read), {CURL_POLL_OUT, descriptor_base::wait_write}}) {
            if (!(socket->wanted & flag) || socket->waiting & flag)
                continue;
            socket->waiting |= flag;
            socket->descriptor.async_wait(
                type, [self = shared_from_this(), handle, flag = flag,
                       weak = std::weak_ptr(socket)](const auto& error) { self->OnReady(handle, flag, weak, error); });
        }
    }

    void OnReady(int handle, int flag, const std::weak_ptr<Socket>& weak, const boost::system::error_code& error)
    {
        // The socket is gone if libcurl has dropped it. Its number may belong to another socket by now.
        auto socket = weak.lock();
        if (!socket || error)
            return;
        socket->waiting &= ~flag;
        // libcurl may have changed its wishes since the wait began, and a wait for a direction no
        // longer wanted isn't cancelled but ignored here.
        const bool isWanted = socket->wanted & flag;

        // GoOn may make libcurl close this socket and open another with the same number. So this function must not keep
        // the old socket alive.
        socket = nullptr;
        if (isWanted)
            GoOn(handle, flag == CURL_POLL_IN ? CURL_CSELECT_IN : CURL_CSELECT_OUT);
        // libcurl doesn't repeat a wish that stays the same, so the wait is renewed here. The weak
        // pointer finds only the old socket; a new one with the same number has got its wait from
        // WatchSocket.
        if (const auto kept = weak.lock())
            Wait(handle, kept);
    }

    void GoOn(curl_socket_t handle, int events)
    {
        int running = 0;
        if (!multi)
            return;
        curl_multi_socket_action(multi, handle, events, &running);
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            // One call can finish several transfers, hence the loop. The handle and the result are
            // passed by value, because Finish removes the handle and the message is invalid after
            // that.
            if (message->msg == CURLMSG_DONE)
                Finish(message->easy_handle, message->data.result);
        }
    }

    void Finish(CURL* handle, CURLcode code)
    {
        Exchange* exchange = nullptr;
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &exchange);
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        exchange->response.statusCode = static_cast<int>(status);
        // CURLE_OK means that a complete reply came, whatever its status: a 404 is FINISHED too.
        const HttpState state = code == CURLE_OK                   ? HttpState::FINISHED
                                : code == CURLE_OPERATION_TIMEDOUT ? HttpState::TIMED_OUT
                                                                   : HttpState::ERROR;
        End(exchanges.find(exchange->id), state, exchange->tooLarge ? "reply too large" : curl_easy_strerror(code));
    }

    void End(Exchanges::iterator place, HttpState state, std::string reason)
    {
        // Holds the exchange until the end of this function, so that its handle is freed only
        // after it has left `multi`.
        const auto exchange = std::move(place->second);
        exchanges.erase(place);
        curl_multi_remove_handle(multi, exchange->handle.get());
        exchange->Answer(state, std::move(reason));
    }

    NetworkThread& network;
    boost::asio::steady_timer timer;
    CURLM* multi = nullptr;
    // By libcurl's own number, not that of the duplicate.
    std::unordered_map<int, std::shared_ptr<Socket>> sockets;
    Exchanges exchanges;
};

HttpClient::HttpClient(NetworkThread& network) : network(network), transfers(std::make_shared<Transfers>(network)) {}

// Only posts the closing. The job shares ownership of `transfers`, which therefore outlives this
// object, and running requests are still answered, with ABORTED.
HttpClient::~HttpClient()
{
    CloseAll();
}

uint64_t HttpClient::Send(HttpRequest request, Callback callback)
{
    callback = [running = running, callback = std::move(callback)](HttpResult result) { callback(std::move(result)); };
    // Assigned here rather than on the network thread, so the caller can cancel a request that
    // hasn't started yet.
    const uint64_t id = ++lastId;
    network.Post([transfers = transfers, id, request = std::move(request), callback = std::move(callback)]() mutable {
        transfers->Start(id, std::move(request), std::move(callback));
    });
    return id;
}

// If the answer is already on its way to the main thread, it arrives unchanged.
void HttpClient::Cancel(uint64_t id)
{
    network.Post([transfers = transfers, id] { transfers->Cancel(id); });
}

void HttpClient::CloseAll()
{
    network.Post([transfers = transfers] { transfers->CloseAll(); });
}

} // namespace Tzor::Client
