/*
 * Runs a WebSocket client connection, plain or over TLS, on the network's Asio context. One
 * coroutine resolves, connects, shakes hands and then reads until the connection ends, while
 * writes run beside it through a queue. Errors, the peer's close and the client's own close all
 * lead to End, which reports to the listener once. Pending operations hold a shared pointer to the
 * connection, so it outlives its last handler. Its flags and queue have no lock, so Send and Close
 * must run where the handlers run.
 */
#include "net/transport/WebSocket.h"

#include "net/transport/NetworkThread.h"
#include "net/transport/Url.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <deque>

namespace Tzor::Client {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace ssl = asio::ssl;
using asio::use_awaitable;
using asio::ip::tcp;

constexpr auto ADDRESS_TIMEOUT = std::chrono::seconds(5);
constexpr auto CLOSE_TIMEOUT = std::chrono::seconds(3);
// 16 MiB; a longer message makes the read fail, which ends the connection.
constexpr size_t MAX_MESSAGE_BYTES = 16 << 20;

using PlainStream = tcp::socket;
using SecureStream = ssl::stream<tcp::socket>;

ssl::context MakeTlsContext(const std::string& certificates)
{
    ssl::context context(ssl::context::tls_client);
    context.set_options(ssl::context::default_workarounds | ssl::context::no_tlsv1 | ssl::context::no_tlsv1_1);
    // This checks the certificate's chain; that it belongs to the host is checked by the callback
    // set in Connect.
    context.set_verify_mode(ssl::verify_peer);
    // If this fails, no server is trusted.
    boost::system::error_code ignored;
    if (certificates.empty())
        context.set_default_verify_paths(ignored);
    else
        context.load_verify_file(certificates, ignored);
    return context;
}

template <class Stream>
class Connection final : public WebSocket, public std::enable_shared_from_this<Connection<Stream>>
{
public:
    // The stream's constructor takes an executor and, for TLS, a context.
    template <class... Context>
    Connection(NetworkThread& network, const Url& url, Listener listener, Context&... context)
        : url(url), listener(std::move(listener)), resolver(network.Context()), patience(network.Context()),
          socket(network.Context(), context...)
    {
    }

    // Separate from the constructor, because shared_from_this needs a shared pointer that already
    // owns the object. The completion handler also ends the connection when an exception other
    // than system_error leaves Run.
    void Start()
    {
        asio::co_spawn(
            socket.get_executor(), [self = this->shared_from_this()] { return self->Run(); },
            [self = this->shared_from_this()](std::exception_ptr) { self->End("closed"); });
    }

    void Send(std::string message) override
    {
        if (!open || closing)
            return;
        // A stream takes one write at a time, so a message starts one only if the queue was empty;
        // otherwise the handler in Write gets to it.
        outgoing.push_back(std::move(message));
        if (outgoing.size() == 1)
            Write();
    }

    void Close() override
    {
        // Before the handshake is done there is nobody to say goodbye to, so End runs at once and
        // onClose is called before this returns. After the end, this does nothing.
        if (!open)
            return End("closed by the client");
        if (std::exchange(closing, true))
            return;
        // Messages already queued still go out: with a write under way, its handler calls
        // SayGoodbye once the queue is empty.
        if (outgoing.empty())
            SayGoodbye();
    }

private:
    asio::awaitable<void> Run()
    {
        try {
            co_await Connect();
            co_await Read();
        } catch (const boost::system::system_error& error) {
            End(error.code().message());
        }
    }

    asio::awaitable<void> Connect()
    {
        const auto addresses = co_await resolver.async_resolve(url.host, std::to_string(url.port), use_awaitable);
        if (ended)
            co_return; // connecting would open the socket again
        co_await ConnectToOneOf(addresses);
        beast::get_lowest_layer(socket).set_option(tcp::no_delay(true));
        if constexpr (std::is_same_v<Stream, SecureStream>) {
            auto& secure = socket.next_layer();
            // Names the host in the TLS greeting, so that a server with several certificates can
            // choose the right one. This and the verify callback must be set before the handshake.
            SSL_set_tlsext_host_name(secure.native_handle(), url.host.c_str());
            secure.set_verify_callback(ssl::host_name_verification(url.host));
            co_await secure.async_handshake(ssl::stream_base::client, use_awaitable);
        }

        // An IPv6 host gets back the brackets that ParseUrl removed: "::1" and port 3000 give
        // "[::1]:3000".
        const std::string host = url.host.find(':') == url.host.npos ? url.host : "[" + url.host + "]";
        co_await socket.async_handshake(host + ":" + std::to_string(url.port), url.target, use_awaitable);
        // Close may have run while the handshake's result was on its way; onOpen must not follow
        // onClose.
        if (ended)
            co_return;

        // The first value also limits the closing handshake, so a silent peer can't hold up
        // SayGoodbye for longer than that. Idle time has no limit, and no pings are sent at this
        // level.
        socket.set_option(
            beast::websocket::stream_base::timeout{CLOSE_TIMEOUT, beast::websocket::stream_base::none(), false});
        socket.auto_fragment(false);
        socket.read_message_max(MAX_MESSAGE_BYTES);
        open = true;
        listener.onOpen();
    }

    // An address that doesn't answer, as over broken IPv6, must leave the others their time.
    asio::awaitable<void> ConnectToOneOf(const tcp::resolver::results_type& addresses)
    {
        auto& lowest = beast::get_lowest_layer(socket);
        size_t left = addresses.size();
        // Called before each attempt. With three addresses, left falls to 2, 1 and 0, so the first
        // two attempts get five seconds each and the last gets no timer. The cancel comes first,
        // lest the timer of the previous address cut off the last one.
        const auto limitTime = [&](const boost::system::error_code&, const tcp::endpoint&) {
            patience.cancel();
            if (--left == 0)
                return true;
            patience.expires_after(ADDRESS_TIMEOUT);
            patience.async_wait([self = this->shared_from_this()](const boost::system::error_code& error) {
                boost::system::error_code ignored;
                // Cancelling fails just the current attempt, and async_connect moves on to the
                // next address. A cancelled timer arrives with an error and leaves the socket
                // alone.
                if (!error)
                    beast::get_lowest_layer(self->socket).cancel(ignored);
            });
            return true;
        };
        co_await asio::async_connect(lowest, addresses, limitTime, use_awaitable);
        patience.cancel();
    }

    asio::awaitable<void> Read()
    {
        beast::flat_buffer buffer;
        while (!ended) {
            co_await socket.async_read(buffer, use_awaitable);
            // A binary message reaches the listener as an empty text.
            if (!ended)
                listener.onMessage(socket.got_text() ? beast::buffers_to_string(buffer.data()) : "");
            // The next read appends to the buffer, so without this the messages would run
            // together.
            buffer.consume(buffer.size());
        }
    }

    void Write()
    {
        // The buffer refers to the string in the queue, which must stay until the handler pops it.
        // Adding to the back of a deque doesn't move its other elements, so Send is free to do so
        // meanwhile.
        socket.async_write(asio::buffer(outgoing.front()),
                           [self = this->shared_from_this()](const boost::system::error_code& error, size_t) {
                               if (error)
                                   return self->End(error.message());
                               self->outgoing.pop_front();
                               if (!self->outgoing.empty())
                                   self->Write();
                               else if (self->closing)
                                   self->SayGoodbye();
                           });
    }

    void SayGoodbye()
    {
        socket.async_close(
            beast::websocket::close_code::normal,
            [self = this->shared_from_this()](const boost::system::error_code&) { self->End("closed by the client"); });
    }

    // Closes the socket: its pending operations fail, and see that the connection has ended.
    void End(const std::string& reason)
    {
        // Closing the socket makes the pending operations fail, and they call End again; the first
        // call alone sets the reason and reaches the listener.
        if (std::exchange(ended, true))
            return;
        // Cleared before onClose, so a Send from within that callback is dropped.
        open = false;
        boost::system::error_code ignored;
        resolver.cancel();
        patience.cancel();
        beast::get_lowest_layer(socket).close(ignored);
        listener.onClose(reason);
    }

    const Url url;
    const Listener listener;
    tcp::resolver resolver;
    asio::steady_timer patience;                    // with an address, while there are others
    beast::websocket::stream<Stream, false> socket; // messages are small and never compressed
    std::deque<std::string> outgoing;               // the first is being written
    bool open = false;
    bool closing = false;
    bool ended = false;
};

} // namespace

std::shared_ptr<WebSocket> WebSocket::Open(NetworkThread& network, const Url& url, Listener listener)
{
    const auto start = [&](auto connection) -> std::shared_ptr<WebSocket> {
        connection->Start();
        return connection;
    };
    if (!url.IsSecure())
        return start(std::make_shared<Connection<PlainStream>>(network, url, std::move(listener)));
    // The context may go when this returns: the stream's OpenSSL object holds its own reference to
    // the underlying one.
    ssl::context context = MakeTlsContext(network.Certificates());
    return start(std::make_shared<Connection<SecureStream>>(network, url, std::move(listener), context));
}

} // namespace Tzor::Client
