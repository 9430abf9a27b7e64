/*
 * Drives an HTTP client and a WebSocket against a test server and checks what comes back. Requests
 * leave through a NetworkThread, and the tests keep running the main thread's queue while they
 * wait, so HTTP results can be collected in plain variables. The fixture's server echoes what it
 * received, which lets one string comparison cover method, target, header and body. Special paths
 * make it stay silent, send 4 MiB, redirect or answer with 404. The TLS test builds its own server
 * and clients, since trust is decided when the NetworkThread is created.
 */
#include "net/transport/HttpClient.h"
#include "MainLoop.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/Url.h"
#include "net/transport/WebSocket.h"
#include "peers/TestServer.h"

#include <boost/beast/http/error.hpp>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <atomic>

using namespace Tzor::Client;

namespace {

class Http : public testing::Test
{
protected:
    // Sends the request and waits for its end.
    HttpResult Fetch(HttpRequest request)
    {
        // Stays empty until the callback runs, so it serves both as the condition to wait for and
        // as the check against a second answer.
        std::optional<HttpResult> result;
        client.Send(std::move(request), [&](HttpResult got) {
            EXPECT_FALSE(result) << "answered twice";
            result = std::move(got);
        });
        EXPECT_TRUE(WaitFor([&] { return result.has_value(); }));
        // If the wait fails, a default result is returned, so the caller's comparisons still run
        // and report instead of reading an empty optional.
        return result.value_or(HttpResult());
    }

    // An empty optional leaves the request without an answer, which is what the time-out and
    // cancellation tests need.
    TestServer server{{.answer = [](const TestServer::Request& request) -> std::optional<TestServer::Response> {
        const std::string target(request.target());
        if (target == "/silent")
            return {};
        if (target == "/large")
            return TestServer::Text(std::string(4 << 20, 'x'));
        // The brackets make empty parts visible: a plain GET of /a without name or body gives "GET
        // /a [] []".
        auto response = TestServer::Text(fmt::format("{} {} [{}] [{}]", std::string(request.method_string()), target,
                                                     std::string(request["X-Name"]), request.body()),
                                         target == "/missing" ? 404 : 200);
        response.set("X-Answer", "yes");
        if (target == "/moved") {
            response.result(302);
            response.set("Location", "/elsewhere");
        }
        return response;
    }}};
    // Members are destroyed in reverse order, so the client goes before the thread it refers to,
    // and the server goes last.
    NetworkThread network;
    HttpClient client{network};
};

} // namespace

TEST_F(Http, ExchangesMethodsHeadersAndBodies)
{
    // The line break in the value has to be dropped. What follows it then stays part of X-Name, as
    // in "ZoX-Evil: 1", and doesn't become a header of its own.
    const auto got = Fetch({.url = server.Address() + "/a?b=c", .headers = {{"X-Name", "Zo\r\nX-Evil: 1"}}});
    EXPECT_EQ(got.state, HttpState::FINISHED);
    EXPECT_EQ(got.response.statusCode, 200);
    EXPECT_EQ(got.response.body, "GET /a?b=c [ZoX-Evil: 1] []");
    // The server sets "X-Answer", but the client's map must find it under the lower-case name.
    EXPECT_EQ(got.response.headers.at("x-answer"), "yes");

    // The path answers with 404, whose body must reach the caller like that of a 200.
    for (const char* method : {"POST", "PUT", "DELETE"})
        EXPECT_EQ(Fetch({.method = method, .url = server.Address() + "/missing", .body = "{}"}).response.body,
                  std::string(method) + " /missing [] [{}]");

    // By default, a redirection is an answer like any other. If the client is to follow it, it must lead to https.
    EXPECT_EQ(Fetch({.url = server.Address() + "/moved"}).response.statusCode, 302);
    // The Location is relative, so it leads back to the plain http address of this server, and
    // following it must fail.
    EXPECT_EQ(Fetch({.url = server.Address() + "/moved", .followsRedirects = true}).state, HttpState::ERROR);
}

TEST_F(Http, RefusesAddressesThatAnybodyCouldListenTo)
{
    const std::pair<const char*, bool> cases[] = {
        {"https://example.com", true},
        {"HTTPS://Example.com:8443/x?y", true},
        {"http://localhost:3000", true},
        {"http://127.0.0.1", true},
        {"http://[::1]:3000/", true},
        {"http://example.com", false},
        {"http://localhost.example.com", false},
        {"http://127.0.0.1.example.com", false},
        {"http://localhost@example.com", false},
        {"http://10.0.0.1", false},
        {"ftp://localhost", false},
        {"wss://example.com", false},
        {"file:///etc/passwd", false},
        {"localhost:3000", false},
        {"", false},
        {"https://", false},
        {"javascript:alert(1)", false},
    };
    for (const auto& [address, expected] : cases)
        EXPECT_EQ(IsTrustedAddress(address), expected) << address;
    // The first two addresses are refused by the rule above. The third satisfies it, so its error
    // has to come from the failed connection.
    EXPECT_EQ(Fetch({.url = "http://192.0.2.1/"}).state, HttpState::ERROR);
    EXPECT_EQ(Fetch({.url = "file:///etc/passwd"}).state, HttpState::ERROR);
    EXPECT_EQ(Fetch({.url = "http://localhost:1/"}).state, HttpState::ERROR) << "nobody listens there";
}

TEST_F(Http, ReportsProgressAndBoundsTheReply)
{
    std::vector<int64_t> received;
    // The total may still be unknown while no byte of the body has arrived, so it is checked only
    // from the first byte on.
    const auto whole = Fetch({.url = server.Address() + "/large", .progress = [&](int64_t bytes, int64_t total) {
                                  received.push_back(bytes);
                                  EXPECT_TRUE(total == 4 << 20 || bytes == 0) << total;
                              }});
    EXPECT_EQ(whole.response.body.size(), 4u << 20);
    // Repeated values are fine, but progress must not go backwards.
    EXPECT_TRUE(std::is_sorted(received.begin(), received.end()));
    ASSERT_FALSE(received.empty());
    EXPECT_EQ(received.back(), 4 << 20);

    // The limit is a quarter of the reply. What had arrived before the limit was hit isn't handed
    // over, so the body is empty.
    const auto cut = Fetch({.url = server.Address() + "/large", .maxBytes = 1 << 20});
    EXPECT_EQ(cut.state, HttpState::ERROR);
    EXPECT_EQ(cut.response.body, "");
}

TEST_F(Http, EndsByTimeOutOrWhenCancelled)
{
    EXPECT_EQ(Fetch({.url = server.Address() + "/silent", .timeoutMs = 50}).state, HttpState::TIMED_OUT);

    std::vector<HttpState> states;
    const auto note = [&](HttpResult result) { states.push_back(result.state); };
    auto second = std::make_unique<HttpClient>(network);
    // Only this request's id is kept. The other two end by the destruction of their client and by
    // CloseAll, so each way of aborting is seen by itself.
    const auto id = client.Send({.url = server.Address() + "/silent"}, note);
    client.Send({.url = server.Address() + "/silent"}, note);
    second->Send({.url = server.Address() + "/silent"}, note);
    RunFor(std::chrono::milliseconds(50));
    EXPECT_TRUE(states.empty());
    client.Cancel(id);
    // Cancelling an id that was cancelled before is allowed and must not produce another answer.
    client.Cancel(id);
    ASSERT_TRUE(WaitFor([&] { return states.size() == 1; }));
    // Destroying a client must still call back for its pending request, and leave the other
    // client's request alone.
    second.reset();
    ASSERT_TRUE(WaitFor([&] { return states.size() == 2; }));
    client.CloseAll();
    ASSERT_TRUE(WaitFor([&] { return states.size() == 3; }));
    EXPECT_EQ(states, std::vector(3, HttpState::ABORTED));
    // CloseAll ends the pending requests, not the client, which can be used again.
    EXPECT_EQ(Fetch({.url = server.Address() + "/after"}).state, HttpState::FINISHED);
}

// When a kept connection is cut, libcurl closes its socket and opens another within one call. The new socket gets the
// same number, which mustn't confuse the client.
TEST_F(Http, TriesAgainAtOnceWhenAKeptConnectionIsCut)
{
    std::atomic<int> requests = 0;
    const TestServer cutting({.answer = [&](const TestServer::Request&) {
        // Throwing here ends the connection without an answer on every second request.
        if (++requests % 2 == 0)
            throw boost::system::system_error(boost::beast::http::error::end_of_stream);
        return TestServer::Text("again");
    }});
    for (int round = 0; round < 4; ++round)
        ASSERT_EQ(Fetch({.url = cutting.Address(), .timeoutMs = 10'000}).response.body, "again") << round;
    // Round 0 takes request 1. Each later round sends one on the kept connection, which is cut,
    // and repeats it on a new one: 2 and 3, 4 and 5, 6 and 7.
    EXPECT_EQ(requests, 7);
}

// The test server's certificate is self-signed, so only a client that was given this certificate accepts the server.
TEST(Tls, AcceptsOnlyTrustedServers)
{
    TestServer server({.answer = [](const auto&) { return TestServer::Text("secret"); },
                       .greeting = {"hello"},
                       .reply = [](const std::string& text) { return "you said " + text; }},
                      true);
    auto url = *ParseUrl(server.Address());
    for (const std::string& certificates : {std::string(), TestServer::CertificateFile()}) {
        const bool trusted = !certificates.empty();
        NetworkThread network(certificates);
        HttpClient client(network);
        std::optional<HttpResult> result;
        client.Send({.url = server.Address()}, [&](HttpResult got) { result = std::move(got); });
        ASSERT_TRUE(WaitFor([&] { return result.has_value(); }));
        EXPECT_EQ(result->state, trusted ? HttpState::FINISHED : HttpState::ERROR);
        EXPECT_EQ(result->response.body, trusted ? "secret" : "");

        // A plain string is enough, because it is read only after the atomic "closed" was seen to
        // be true, and nothing is added to it after that.
        std::string heard;
        std::atomic<bool> closed = false;
        std::shared_ptr<WebSocket> socket;
        // Open runs on the network thread. The callbacks use "socket", so it must have been
        // assigned before the first of them is called.
        network.Post([&] {
            socket = WebSocket::Open(network, url,
                                     {.onOpen = [&] { socket->Send("hi"); },
                                      .onMessage =
                                          [&](const std::string& message) {
                                              heard += message + ".";
                                              // The greeting comes first, then the reply to "hi",
                                              // and only the reply ends the connection. That gives
                                              // "hello.you said hi." in full.
                                              if (message != "hello")
                                                  socket->Close();
                                          },
                                      .onClose = [&](const std::string&) { closed = true; }});
        });
        // onClose must also come when the certificate is refused and the connection was never
        // open.
        ASSERT_TRUE(WaitFor([&] { return closed.load(); }));
        EXPECT_EQ(heard, trusted ? "hello.you said hi." : "");
    }
    std::remove(TestServer::CertificateFile().c_str());
}
