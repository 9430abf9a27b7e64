/*
 * Checks that a WebSocket moves on to a host's second address when the first one doesn't respond.
 * A replaced getaddrinfo gives "two.test" two loopback addresses, SilentAddress blocks the first
 * at the server's port, and the real server is reached through the second. Other names are
 * resolved as usual.
 */
#include "net/transport/WebSocket.h"
#include "MainLoop.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/Url.h"
#include "peers/TestServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <gtest/gtest.h>

#include <dlfcn.h>
#include <netdb.h>

#include <atomic>
#include <list>

using namespace Tzor::Client;
using boost::asio::ip::tcp;

// Takes the place of the system's function in this program: "two.test" has two addresses, in this order.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found)
{
    // Finds the next definition after this one, the system's. A plain call by name would end up
    // here again.
    static const auto resolve = reinterpret_cast<decltype(&::getaddrinfo)>(::dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!host || std::string_view(host) != "two.test")
        return resolve(host, service, hints, found);
    if (const int error = resolve("127.0.0.2", service, hints, found))
        return error;
    // Hangs the second result on the end of the first, so the caller gets one list and frees it as
    // one.
    addrinfo* last = *found;
    while (last->ai_next)
        last = last->ai_next;
    return resolve("127.0.0.1", service, hints, &last->ai_next);
}

namespace {

// Listens, but has no room for those who knock.
class SilentAddress
{
public:
    explicit SilentAddress(const tcp::endpoint& address) : listener(context, address.protocol())
    {
        listener.bind(address);
        // The smallest queue, filled by the callers below, which are never accepted. Later
        // attempts to connect then get neither an answer nor a refusal.
        listener.listen(0);
        for (int i = 0; i < 4; ++i)
            callers.emplace_back(context).async_connect(address, [](const boost::system::error_code&) {});
    }

private:
    // Never run, as starting the connections is enough. It is declared first because the sockets
    // need it until they are destroyed.
    boost::asio::io_context context;
    tcp::acceptor listener;
    std::list<tcp::socket> callers;
};

} // namespace

// Broken IPv6 looks like this to a client whose server has addresses of both kinds.
TEST(WebSocket, AnAddressThatDoesntAnswerLeavesTimeForTheNext)
{
    const TestServer server({.greeting = {"hello"}});
    auto url = *ParseUrl(server.Address());
    // Must use the server's port, since the client tries both addresses with the same one.
    const SilentAddress first({boost::asio::ip::make_address("127.0.0.2"), url.port});
    url.host = "two.test";

    NetworkThread network;
    std::atomic<bool> greeted = false, closed = false;
    std::shared_ptr<WebSocket> socket;
    network.Post([&] {
        socket = WebSocket::Open(network, url,
                                 {.onOpen = [] {},
                                  .onMessage =
                                      [&](const std::string&) {
                                          greeted = true;
                                          socket->Close();
                                      },
                                  .onClose = [&](const std::string&) { closed = true; }});
    });
    ASSERT_TRUE(WaitFor([&] { return closed.load(); }));
    // A failed connection would be closed as well, so only the greeting proves that the second
    // address was reached.
    EXPECT_TRUE(greeted);
}
