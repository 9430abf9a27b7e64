// Attacks and mistakes of anybody who can reach the server's port.

#include "server/transport/Listener.h"
#include "net/transport/Url.h"
#include "peers/PlainClient.h"
#include "server/transport/Sockets.h"
#include "support/Folders.h"
#include "support/ServerProcess.h"
#include "support/TemporaryFolder.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <list>

using namespace Tzor;
using boost::asio::ip::tcp;
using Server::GameServer;

namespace {

// Plain TCP connections to a port on this machine. They stay open until the list is cleared or
// destroyed, so a test can leave a peer silent or its message unfinished.
struct Visitors
{
    explicit Visitors(const std::string& address)
        : server(boost::asio::ip::address_v4::loopback(), Client::ParseUrl(address)->port)
    {
    }

    tcp::socket& Connect()
    {
        tcp::socket& socket = sockets.emplace_back(context);
        socket.connect(server);
        return socket;
    }

    // Declared before the sockets, so that it outlives them: members are destroyed in reverse
    // order.
    boost::asio::io_context context;
    tcp::endpoint server;
    std::list<tcp::socket> sockets;
};

// Tries to bind a free port on the IPv6 loopback. Just two errors count as a lack of IPv6; after
// another one the test still runs and isn't skipped.
bool MachineHasIpv6()
{
    boost::asio::io_context context;
    tcp::acceptor acceptor(context);
    boost::system::error_code error;
    acceptor.open(tcp::v6(), error);
    if (!error)
        acceptor.bind({boost::asio::ip::address_v6::loopback(), 0}, error);
    return error != boost::asio::error::address_family_not_supported &&
           error != boost::system::errc::address_not_available;
}

} // namespace

// An IPv6 address needs brackets in a URL, or its colons would run into the one before the port:
// [::1]:3000, not ::1:3000.
TEST(Listener, TellsAnAddressThatClientsCanRead)
{
    if (!MachineHasIpv6())
        GTEST_SKIP() << "this machine has no IPv6";
    GameServer server({.address = "::1", .contentFolder = SourcePath("content")});
    ASSERT_EQ(server.Start(), "");
    const auto url = Client::ParseUrl(server.Address());
    ASSERT_TRUE(url) << server.Address();
    EXPECT_TRUE(url->IsLoopback());
}

TEST(Listener, IsOpenToOtherMachinesOnlyWithACertificate)
{
    EXPECT_THAT(GameServer({.address = "0.0.0.0", .contentFolder = SourcePath("content")}).Start(),
                testing::HasSubstr("certificate"));
}

// Browsers mark a page's requests with headers that its scripts can't set. The path stays the same
// throughout, and the POSTs with a loopback Host at the end show that it does answer others.
TEST(Listener, AnswersNoWebPage)
{
    GameServer server({.contentFolder = SourcePath("content")});
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server.Address());
    const auto status = [&](const std::string& method, const PlainClient::Headers& headers) {
        return client.Fetch(method, "/user/guest", "", headers).result_int();
    };
    EXPECT_EQ(status("POST", {{"Origin", "https://page.example"}}), 403u);
    EXPECT_EQ(status("POST", {{"Origin", "null"}}), 403u);
    EXPECT_EQ(status("GET", {{"Sec-Fetch-Site", "cross-site"}}), 403u) << "a picture's address, for instance";
    // Browsers let a page open WebSockets to other sites, so the Origin in the handshake is what
    // tells the server of a foreign page.
    EXPECT_EQ(status("GET", {{"Origin", "https://page.example"},
                             {"Connection", "Upgrade"},
                             {"Upgrade", "websocket"},
                             {"Sec-WebSocket-Key", "AAAAAAAAAAAAAAAAAAAAAA=="},
                             {"Sec-WebSocket-Version", "13"}}),
              403u);
    // To the browser, page and server are the same site here, so it is the Host header that gives
    // the page away.
    EXPECT_EQ(status("POST", {{"Host", "page.example:80"}}), 403u) << "a name that leads to this machine";
    for (const char* host : {"localhost:3000", "127.0.0.1", "[::1]:3000"})
        EXPECT_EQ(status("POST", {{"Host", host}}), 200u) << host;
}

TEST(Listener, TakesNoMessageOfMoreThanAMegabyte)
{
    GameServer server({.contentFolder = SourcePath("content")});
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    // The JSON around the nickname adds a few bytes: 1,000,000 stays below the limit of 1,048,576,
    // and 1,100,000 exceeds it.
    const auto ask = [&](size_t size) { return client.Post("/user/search", {{"nickname", std::string(size, 'x')}}); };
    EXPECT_NO_THROW(ask(1'000'000));
    EXPECT_ANY_THROW(ask(1'100'000));
    EXPECT_ANY_THROW(client.Emit("/user/search", {{"nickname", std::string(1'100'000, 'x')}}));
}

// The player "silent" never acknowledges a push.
TEST(Sockets, KeepTheNewestPushesOfEachPlayer)
{
    struct Listening : Server::Socket
    {
        void Send(std::string message) override { frames.push_back(std::move(message)); }
        void Close() override {}
        std::vector<std::string> frames;
    };
    Server::Schedule schedule;
    Server::Misfortune misfortune;
    Server::Sockets sockets(schedule, misfortune);
    sockets.onPresence = [](const std::string&, bool) {};
    // Nobody is connected yet, so the pushes have to be held. Of the numbers 0 to 999 the newest
    // 200 must remain, which begin with 800.
    for (int i = 0; i < 1000; ++i)
        sockets.Push("silent", "news", fmt::format("number {}", i), Server::Receipt::WANTED);
    sockets.Push("other", "news", std::string("theirs"), Server::Receipt::WANTED);
    for (const auto& [account, count, first] : {std::tuple("silent", 200u, "number 800"), {"other", 1u, "theirs"}}) {
        const auto socket = std::make_shared<Listening>();
        sockets.Add(socket);
        sockets.Bind(socket, account);
        ASSERT_EQ(socket->frames.size(), count);
        EXPECT_THAT(socket->frames.front(), testing::HasSubstr(first));
    }
}

TEST(Listener, HoldsOnlySoMuchForPeersThatDontRead)
{
    boost::asio::io_context context;
    // Weak pointers show which bodies are still owned without keeping them alive. The handler
    // gives its own reference away with the response.
    std::vector<std::weak_ptr<const std::string>> answers;
    const auto answer = [&](const Server::HttpRequest&, const Server::Listener::Handler::Respond& respond) {
        auto body = std::make_shared<const std::string>(10 << 20, 'x');
        answers.push_back(body);
        respond(Server::HttpResponse{.body = std::move(body)});
    };
    const Server::Listener listener(context, {.address = "127.0.0.1"}, {.onRequest = answer});
    Visitors visitors(fmt::format("http://127.0.0.1:{}", listener.Port()));
    const std::string request = "GET / HTTP/1.1\r\nHost: localhost\r\n\r\n";
    for (size_t i = 1; i <= 20; ++i) {
        boost::asio::write(visitors.Connect(), boost::asio::buffer(request));
        // The listener works on this thread, so the context is driven until the handler has seen
        // this visitor's request, before the next one connects.
        while (answers.size() < i)
            context.run_one();
    }
    // Finishes the work that is ready without waiting for more. Then 6 bodies of 10 MiB must be
    // left, 60 MiB of the 200 asked for.
    context.poll();
    EXPECT_EQ(std::ranges::count_if(answers, [](const auto& held) { return !held.expired(); }), 6);
}

// The sanitizers keep freed memory and slow the server down, so its use of the machine is measured without them.
#ifndef __SANITIZE_ADDRESS__

TEST(Listener, HoldsOnlySoMuchOfUnfinishedMessages)
{
    const Trevane::TemporaryFolder folder;
    ServerProcess server(folder.path, {"--world", "empty"});
    const long before = server.Status("VmRSS");
    Visitors visitors(server.Address());
    const std::string body((1 << 20) - 1, ' '); // the largest accepted body, without its last byte
    for (int i = 0; i < 200; ++i) {
        // The server may cut visitors off while they write, so an error is taken in here and
        // doesn't end the test.
        boost::system::error_code cut;
        boost::asio::write(visitors.Connect(),
                           boost::asio::buffer(fmt::format(
                               "POST /user/guest HTTP/1.1\r\nHost: x\r\nContent-Length: {}\r\n\r\n", body.size() + 1)),
                           cut);
        boost::asio::write(visitors.sockets.back(), boost::asio::buffer(body), cut);
    }
    EXPECT_FALSE(PlainClient(server.Address()).Post("/user/guest", boost::json::object()).error);
    // Linux gives both figures in kB, so the peak must stay within 110 MiB of the first reading,
    // although the visitors offer about 200 MiB.
    EXPECT_LT(server.Status("VmHWM") - before, 110 * 1024);
}

TEST(Listener, WaitsWhenThereAreNoFilesLeft)
{
    const Trevane::TemporaryFolder folder;
    ServerProcess server(folder.path, {"--world", "empty"});
    server.LimitOpenFiles(20);
    Visitors visitors(server.Address());
    // The system completes connections in the listening queue before the server accepts them, so
    // visitors can connect even beyond its 20 files.
    for (int i = 0; i < 40; ++i)
        visitors.Connect();
    const double before = server.CpuSeconds();
    std::this_thread::sleep_for(std::chrono::seconds(1));
    // A server that tried to accept again without a pause would use close to a whole second of
    // processor time here.
    EXPECT_LT(server.CpuSeconds() - before, 0.3);
    // Closing the connections lets the server get its files back, after which it must serve a
    // newcomer.
    visitors.sockets.clear();
    EXPECT_FALSE(PlainClient(server.Address()).Post("/user/guest", boost::json::object()).error);
}

#endif
