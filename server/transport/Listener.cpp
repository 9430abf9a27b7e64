#include "server/transport/Listener.h"

#include "net/transport/Url.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <deque>

namespace Tzor::Server {

namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using tcp = boost::asio::ip::tcp;
using beast::error_code;

namespace {

constexpr size_t MAX_MESSAGE = 1 << 20; // a match report holds the whole match
constexpr size_t SMALL_MESSAGE = 64 << 10;
constexpr std::chrono::seconds IDLE{45}; // how long a peer may be silent; clients send something every 25 seconds

constexpr std::chrono::milliseconds PAUSE_AFTER_FAILURE{100}; // when no file descriptor is left for another connection

// Counts the bytes that the server holds for all connections. While there are more than `most`, a connection that needs
// further ones is cut, unless its own share is at most `small`.
struct Total
{
    size_t most = 0;
    size_t small = 0;
    size_t bytes = 0;
};

} // namespace

struct Listener::State
{
    State(boost::asio::io_context& context, Handler handler)
        : acceptor(context), pause(context), handler(std::move(handler))
    {
    }

    tcp::acceptor acceptor;
    boost::asio::steady_timer pause;
    const Handler handler;
    std::string publicHost;
    std::optional<boost::asio::ssl::context> tls;
    Total unfinished{.most = 64 << 20, .small = SMALL_MESSAGE}; // what has arrived of messages that aren't whole yet
    Total unsent{.most = 64 << 20, .small = MAX_MESSAGE};       // answers and pushes that peers haven't read
};

namespace {

using StatePtr = std::shared_ptr<Listener::State>;

// One connection's share of a Total.
class Part
{
public:
    Part(StatePtr listener, Total& total) : listener(std::move(listener)), total(total) {}
    ~Part() { Set(0); }
    Part(const Part&) = delete;

    size_t Bytes() const { return bytes; }
    bool Set(size_t newBytes) // false if the connection has to be cut
    {
        total.bytes += newBytes - std::exchange(bytes, newBytes);
        return bytes <= total.small || total.bytes <= total.most;
    }

private:
    const StatePtr listener; // owns `total`
    Total& total;
    size_t bytes = 0;
};

// Whether the request names a host that isn't this server. A web page can make its own host name lead to this machine,
// so that the browser lets it read the answers, but its requests still name that host. With a certificate, the browser
// itself notices the trick.
bool IsForeignHost(std::string_view host, const Listener::State& listener)
{
    if (host.empty() || listener.tls)
        return false;
    const auto url = Client::ParseUrl("http://" + std::string(host));
    return !url || !(url->IsLoopback() || url->host == listener.publicHost);
}

// Any web page could send requests through the player's browser. Browsers mark those by headers that the game never
// sends.
bool IsFromWebPage(const http::request<http::string_body>& request, const Listener::State& listener)
{
    return request.count(http::field::origin) > 0 || request["Sec-Fetch-Site"] == "cross-site" ||
           IsForeignHost(request[http::field::host], listener);
}

template <class Stream> class SocketSession : public Socket, public std::enable_shared_from_this<SocketSession<Stream>>
{
public:
    SocketSession(Stream stream, const StatePtr& listener, std::string address)
        : socket(std::move(stream)), handler(listener, &listener->handler), unfinished(listener, listener->unfinished),
          unsent(listener, listener->unsent)
    {
        peer = std::move(address);
    }

    void Accept(const http::request<http::string_body>& request)
    {
        beast::get_lowest_layer(socket).expires_never();
        socket.set_option(websocket::stream_base::timeout{std::chrono::seconds(30), IDLE, false});
        socket.read_message_max(MAX_MESSAGE);
        socket.async_accept(request, [self = this->shared_from_this()](error_code error) {
            if (error)
                return;
            self->isOpen = true;
            self->handler->onOpen(self);
            self->Read();
        });
    }

    void Send(std::string message) override
    {
        if (!isOpen)
            return;
        const bool mayStay = unsent.Set(unsent.Bytes() + message.size());
        queue.push_back(std::move(message));
        if (!mayStay)
            Close();
        else if (queue.size() == 1)
            Write();
    }

    void Close() override
    {
        error_code ignored;
        beast::get_lowest_layer(socket).socket().shutdown(tcp::socket::shutdown_both, ignored);
    }

private:
    void Read()
    {
        socket.async_read_some(buffer, 0, [self = this->shared_from_this()](error_code error, size_t) {
            if (error || !self->unfinished.Set(self->buffer.size()))
                return self->End();
            if (self->socket.is_message_done())
                self->Take();
            self->Read();
        });
    }

    void Take()
    {
        std::string message = beast::buffers_to_string(buffer.data());
        buffer.clear();
        if (message.size() > SMALL_MESSAGE)
            buffer.shrink_to_fit();
        unfinished.Set(0);
        handler->onMessage(this->shared_from_this(), std::move(message));
    }

    void Write()
    {
        socket.async_write(boost::asio::buffer(queue.front()),
                           [self = this->shared_from_this()](error_code error, size_t size) {
                               self->unsent.Set(self->unsent.Bytes() - size);
                               self->queue.pop_front();
                               if (error)
                                   self->Close();
                               else if (!self->queue.empty())
                                   self->Write();
                           });
    }

    void End()
    {
        Close();
        isOpen = false;
        handler->onClose(this->shared_from_this());
    }

    websocket::stream<Stream, false> socket; // false: without compression, since most messages are small
    const std::shared_ptr<const Listener::Handler> handler;
    Part unfinished;
    Part unsent;
    beast::flat_buffer buffer;
    std::deque<std::string> queue; // the first is being sent
    bool isOpen = false;
};

template <class Stream> class HttpSession : public std::enable_shared_from_this<HttpSession<Stream>>
{
public:
    HttpSession(Stream stream, const StatePtr& listener)
        : stream(std::move(stream)), listener(listener), unfinished(listener, listener->unfinished),
          unsent(listener, listener->unsent)
    {
    }

    void Start()
    {
        if constexpr (std::is_same_v<Stream, beast::tcp_stream>) {
            Read();
        } else {
            beast::get_lowest_layer(stream).expires_after(IDLE);
            stream.async_handshake(Stream::server, [self = this->shared_from_this()](error_code error) {
                if (!error)
                    self->Read();
            });
        }
    }

private:
    void Read()
    {
        parser.emplace();
        parser->eager(true); // header and body at once, if both are there
        parser->body_limit(MAX_MESSAGE);
        beast::get_lowest_layer(stream).expires_after(IDLE);
        ReadOn();
    }

    void ReadOn()
    {
        http::async_read_some(stream, buffer, *parser, [self = this->shared_from_this()](error_code error, size_t) {
            if (error || !self->unfinished.Set(self->parser->get().body().size()))
                return;
            if (!self->parser->is_done())
                return self->ReadOn();
            self->unfinished.Set(0);
            self->Answer(self->parser->release());
        });
    }

    void Answer(http::request<http::string_body> request)
    {
        if (IsFromWebPage(request, *listener))
            return Write(HttpResponse{403, "text/plain", std::make_shared<const std::string>("not for web pages")},
                         false);
        error_code ignored; // the address of a connection that has just ended is of no interest
        std::string address = beast::get_lowest_layer(stream).socket().remote_endpoint(ignored).address().to_string();
        if (websocket::is_upgrade(request))
            return std::make_shared<SocketSession<Stream>>(std::move(stream), listener, std::move(address))
                ->Accept(request);

        HttpRequest plain{request.method_string(), request.target(), {}, std::move(request.body()), std::move(address)};
        for (const auto& field : request) {
            std::string name = field.name_string();
            std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
            plain.headers[name] = field.value();
        }
        beast::get_lowest_layer(stream).expires_never(); // tests may delay the answer for long
        listener->handler.onRequest(
            std::move(plain),
            [self = this->shared_from_this(), keepAlive = request.keep_alive()](std::optional<HttpResponse> response) {
                self->Write(std::move(response), keepAlive);
            });
    }

    void Write(std::optional<HttpResponse> content, bool keepAlive)
    {
        if (!content)
            return beast::get_lowest_layer(stream).close();
        body = std::move(content->body);
        const bool isFile = body.use_count() > 1; // ContentNetwork keeps files anyway, so they don't count as unsent
        if (!unsent.Set(isFile ? 0 : body->size()))
            return beast::get_lowest_layer(stream).close();
        response.emplace().result(static_cast<unsigned>(content->status)); // http::status lacks the game's own codes
        response->set(http::field::content_type, content->contentType);
        response->keep_alive(keepAlive);
        response->body() = {body->data(), body->size()};
        response->prepare_payload();
        beast::get_lowest_layer(stream).expires_after(IDLE);
        http::async_write(stream, *response, [self = this->shared_from_this(), keepAlive](error_code error, size_t) {
            self->unsent.Set(0);
            if (!error && keepAlive)
                self->Read();
        });
    }

    Stream stream;
    const StatePtr listener;
    Part unfinished;
    Part unsent;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    std::shared_ptr<const std::string> body; // the bytes that `response` refers to
    std::optional<http::response<http::span_body<const char>>> response;
};

void Accept(const StatePtr& state)
{
    state->acceptor.async_accept([state](error_code error, tcp::socket socket) {
        if (error == boost::asio::error::operation_aborted || !state->acceptor.is_open())
            return;
        if (error) {
            state->pause.expires_after(PAUSE_AFTER_FAILURE);
            return state->pause.async_wait([state](error_code) { Accept(state); });
        }
        error_code ignored;
        socket.set_option(tcp::no_delay(true), ignored);
        beast::tcp_stream stream(std::move(socket));
        if (state->tls)
            std::make_shared<HttpSession<beast::ssl_stream<beast::tcp_stream>>>(
                beast::ssl_stream<beast::tcp_stream>(std::move(stream), *state->tls), state)
                ->Start();
        else
            std::make_shared<HttpSession<beast::tcp_stream>>(std::move(stream), state)->Start();
        Accept(state);
    });
}

} // namespace

Listener::Listener(boost::asio::io_context& context, const Settings& settings, Handler handler)
    : state(std::make_shared<State>(context, std::move(handler)))
{
    const tcp::endpoint endpoint(boost::asio::ip::make_address(settings.address), settings.port);
    if (const auto url = Client::ParseUrl(settings.publicAddress))
        state->publicHost = url->host;
    if (!settings.certificateFile.empty()) {
        state->tls.emplace(boost::asio::ssl::context::tls_server);
        SSL_CTX_set_min_proto_version(state->tls->native_handle(), TLS1_2_VERSION);
        state->tls->use_certificate_chain_file(settings.certificateFile);
        state->tls->use_private_key_file(settings.keyFile, boost::asio::ssl::context::pem);
    } else if (!endpoint.address().is_loopback()) {
        throw std::runtime_error("an address that other machines reach needs --certificate and --key");
    }
    state->acceptor.open(endpoint.protocol());
    state->acceptor.set_option(tcp::acceptor::reuse_address(true));
    state->acceptor.bind(endpoint);
    state->acceptor.listen();
    port = state->acceptor.local_endpoint().port();
    Accept(state);
}

Listener::~Listener()
{
    error_code ignored;
    state->acceptor.close(ignored);
}

} // namespace Tzor::Server
