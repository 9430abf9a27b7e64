// Tests the client against a server that runs the socket.io package itself.

#include "net/transport/SocketIoClient.h"
#include "MainLoop.h"
#include "SocketIoPeer.h"
#include "engine/time/Clock.h"
#include "net/transport/NetworkThread.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace Tzor::Client;
using Arguments = SocketIoClient::Arguments;
using Strings = std::vector<std::string>;

namespace {

// Records the client's callbacks as text, so that a test can compare a whole course of events,
// including its order, with one list.
class SocketIo : public testing::Test
{
protected:
    // The short delay keeps tests that reconnect quick. Calling this again replaces the client but
    // leaves the log as it is.
    void Connect(const std::string& address, SocketIoOptions options = {.reconnectionDelayMs = 20})
    {
        client = std::make_unique<SocketIoClient>(
            network, address,
            SocketIoClient::Listener{
                .onConnect = [this] { log.push_back("connect"); },
                .onReconnect = [this] { log.push_back("reconnect"); },
                .onDisconnect = [this](const std::string& reason) { log.push_back("disconnect: " + reason); },
                .onError = [this](const SocketIoError&) { log.push_back("error"); },
                .onReconnecting = [this](int attempt) { log.push_back(fmt::format("attempt {}", attempt)); },
                .onReconnectFailed = [this] { log.push_back("failed"); },
                .onEvent =
                    [this](const std::string& event, const Arguments& arguments, const SocketIoClient::Reply& reply) {
                        events.push_back(event + " " + Json::ToText(arguments));
                        // The server asks for an answer only to some events, and for the others
                        // there is no function to call.
                        if (reply)
                            reply({"answer to " + event, 7});
                    }},
            options);
    }

    // Returns what the server has answered, or "none".
    std::string Ask(const char* event, const Arguments& arguments)
    {
        // Empty means that nothing has come yet. Neither JSON text nor "none" is ever empty, so
        // the three cases can't be confused.
        std::string answer;
        client->Emit(event, arguments, 60'000, [&](const Arguments* values) {
            EXPECT_EQ(answer, "") << "answered twice";
            answer = values ? Json::ToText(*values) : "none";
        });
        // Even a request that fails at once must call back later, from the queue, and not from
        // within Emit.
        EXPECT_EQ(answer, "") << "answered before the call returned";
        EXPECT_TRUE(WaitFor([&] { return !answer.empty(); })) << event;
        return answer;
    }

    bool Logged(const std::string& line) { return std::find(log.begin(), log.end(), line) != log.end(); }

    // Declared before the client, so they outlive it: its callbacks write to them.
    Strings log, events;
    NetworkThread network;
    std::unique_ptr<SocketIoClient> client;
};

} // namespace

TEST_F(SocketIo, CarriesEventsAndAcknowledgementsBothWays)
{
    SocketIoPeer peer;
    Connect(peer.Address());
    // A request made before the connection is open isn't kept for later but ends without an
    // answer.
    EXPECT_EQ(Ask("echo", {1}), "none") << "not connected yet";
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));

    const std::string large(3 << 20, 'x');
    // Covers no arguments, each kind of JSON value, characters of two to four bytes, characters
    // that need escaping, and a text of 3 MiB.
    for (const Arguments& arguments :
         {Arguments{}, Arguments{nullptr, true, -7, 2.5, Json::Value{{"a", {1, 2}}}},
          Arguments{"Grüße, \xE2\x98\x83 \xF0\x9D\x84\x9E \" \\ \n \x01"}, Arguments{large}})
        EXPECT_TRUE(Ask("echo", arguments) == Json::ToText(arguments)) << Json::ToText(arguments).substr(0, 99);

    peer.Run("socket.emit('matchFound', null, { id: 'Zoë' }); socket.emit('large', 'ü'.repeat(1e6))");
    // The client's reply becomes the arguments of this function, which prints them as a line for
    // the Read below.
    peer.Run("socket.emit('question', (...answer) => print(answer))");
    ASSERT_TRUE(WaitFor([&] { return events.size() == 3; }));
    EXPECT_EQ(events[0], R"(matchFound [null,{"id":"Zoë"}])");
    // "ü" takes two bytes in UTF-8, so a million of them add 2,000,000 to the ten characters
    // around them.
    EXPECT_EQ(events[1].size(), std::string("large [\"\"]").size() + 2'000'000);
    EXPECT_EQ(Json::ToText(peer.Read()), R"(["answer to question",7])");
    EXPECT_EQ(log, Strings{"connect"});
}

TEST_F(SocketIo, GoesOnAfterFragmentsAndGarbage)
{
    SocketIoPeer peer;
    Connect(peer.Address());
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    // The three fragments make up one message, 42["fragmented"], an event without arguments.
    peer.Run(R"(frames.send('42["frag', { fin: false }); frames.send('men', { fin: false }); frames.send('ted"]'))");
    // None of these may disturb the client: an acknowledgement that nobody waits for, a repeated
    // or broken handshake, an event for another namespace and the like.
    peer.Run("for (const text of ['4399[]', '40', '0{}', '0[', '6', '2x', '42/other,[\"x\"]']) frames.send(text)");
    // Messages keep their order, so once this answer is back, the client has dealt with everything
    // sent before it.
    EXPECT_EQ(Ask("echo", {1}), "[1]");
    EXPECT_EQ(log, Strings{"connect"});

    // Any of these may have been the answer, so nobody waits for it any longer.
    for (const char* garbage : {"''", "'9'", "'4'", "'42'", "'42['", "'43'", "'42{}'", "'451-[\"x\"]'",
                                "'44\"refused\"'", "'\\0'", "'['.repeat(1e5)", "Buffer.from([4, 0, 255])"}) {
        log.clear();
        // Sends the garbage in place of an acknowledgement. With "once", the handler of one round
        // doesn't answer in the next.
        peer.Run(fmt::format("socket.once('question', () => frames.send({}))", garbage));
        EXPECT_EQ(Ask("question", {}), "none") << garbage;
        // A single "error" and no "disconnect" shows that the connection was kept.
        EXPECT_EQ(log, Strings{"error"}) << garbage;
    }
    peer.Run("socket.emit('last')");
    ASSERT_TRUE(WaitFor([&] { return events.size() == 2; }));
    // Nothing between the two events was taken for an event, not even the one for "/other".
    EXPECT_EQ(events, (Strings{"fragmented []", "last []"}));
    EXPECT_EQ(Ask("echo", {1}), "[1]");
}

TEST_F(SocketIo, KeepsTheConnectionAliveAndNoticesWhenThePeerFallsSilent)
{
    SocketIoPeer peer(R"({"pingInterval": 50, "pingTimeout": 1500})");
    Connect(peer.Address());
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    // Counts the pings that the server receives from the client. Adding a comparison adds 1 when
    // it is true.
    peer.Run("global.pings = 0; frames.on('message', text => { pings += text == '2' })");
    ASSERT_TRUE(WaitFor([&] { return peer.Evaluate("pings").as_int64() >= 5; }));
    EXPECT_EQ(log, Strings{"connect"});

    // The server now neither reads nor writes, yet the socket stays open, so only the missing
    // answer to a ping can reveal the loss. A new connection gets a socket of its own and works.
    peer.Run("frames._socket.pause(); frames._socket.write = () => true");
    ASSERT_TRUE(WaitFor([&] { return Logged("reconnect"); }));
    EXPECT_EQ(log, (Strings{"connect", "disconnect: ping time-out", "attempt 1", "reconnect"}));
}

TEST_F(SocketIo, ComesBackAfterALostConnectionUntilItGivesUp)
{
    auto peer = std::make_unique<SocketIoPeer>();
    // Kept so that another peer can listen at the same port later.
    const int port = peer->Port();
    Connect(peer->Address(), {.reconnectionAttempts = 2, .reconnectionDelayMs = 20});
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));

    // Cuts the connection without a closing handshake while the request is waiting, which must end
    // the request, too.
    peer->Run("socket.on('slow', () => frames.terminate())");
    EXPECT_EQ(Ask("slow", {}), "none");
    EXPECT_FALSE(client->IsOpen());
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    EXPECT_EQ(Ask("echo", {2}), "[2]");
    // These are "connect", the disconnection, "attempt 1" and "reconnect". They are only counted,
    // as the reason may vary.
    EXPECT_EQ(log.size(), 4u);

    log.clear();
    peer.reset();
    ASSERT_TRUE(WaitFor([&] { return Logged("failed"); }));
    log.erase(log.begin()); // the reason for the disconnection varies
    EXPECT_EQ(log, (Strings{"attempt 1", "error", "attempt 2", "error", "failed"}));
    EXPECT_EQ(client->ReconnectAttempts(), 2);

    // The peer's constructor returns once its server has reported a port, so the client could
    // connect now. 100 ms is five times its delay, and still it must not try again.
    peer = std::make_unique<SocketIoPeer>("{}", port);
    RunFor(std::chrono::milliseconds(100));
    EXPECT_FALSE(client->IsOpen());
}

TEST_F(SocketIo, EndsCleanly)
{
    SocketIoPeer peer;
    Connect(peer.Address());
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    peer.Run("socket.on('disconnect', print)");

    int answers = 0;
    // Adds 1 for a request that ended without an answer and 100 for an answered one, so the sum
    // shows both how many callbacks came and of which kind.
    client->Emit("unanswered", {}, 5000, [&](const Arguments* values) { answers += values ? 100 : 1; });
    client->Close();
    EXPECT_FALSE(client->IsOpen());
    EXPECT_EQ(log, (Strings{"connect", "disconnect: closed by the client"}));
    // Close reports the disconnection before it returns, but leaves the requests' callbacks to the
    // queue.
    EXPECT_EQ(answers, 0);
    ASSERT_TRUE(WaitFor([&] { return answers == 1; }));
    // The server was told of the end and didn't just lose the connection.
    EXPECT_EQ(peer.Read(), "client namespace disconnect");

    // A client that is destroyed while it waits logs nothing, but the callbacks of its requests are called.
    Connect(peer.Address());
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    client->Emit("unanswered", {}, 5000, [&](const Arguments* values) { answers += values ? 100 : 1; });
    // Removes the entries of the connections so far, so that whatever is found at the end comes
    // from the destruction.
    log.clear();
    client.reset();
    ASSERT_TRUE(WaitFor([&] { return answers == 2; }));
    EXPECT_EQ(log, Strings{});
}

TEST_F(SocketIo, ComesBackWithoutHasteWhenTheServerSendsItAway)
{
    // Time stands still unless the test advances it, so the delay before reconnecting can be
    // checked without waiting for it.
    Engine::ManualClock clock;
    SocketIoPeer peer;
    // Uses the default options, because the fixture's delay of 20 ms would hide the wait that is
    // tested here.
    Connect(peer.Address(), {});
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    int answers = 0;
    client->Emit("unanswered", {}, 60'000, [&](const Arguments* values) { answers += values ? 100 : 1; });
    peer.Run("socket.disconnect()");
    ASSERT_TRUE(WaitFor([&] { return !client->IsOpen(); }));
    // The clock hasn't moved, so it was the disconnection that ended the request and not its
    // time-out.
    EXPECT_EQ(answers, 1);
    clock.Advance(2.4);
    // Gives an attempt that came too early real time to show up in the log.
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(log, (Strings{"connect", "disconnect: sent away by the server"}));

    // The condition itself moves the clock, by a tenth of a second each time it is checked, until
    // the client has come back.
    ASSERT_TRUE(WaitFor([&] {
        clock.Advance(0.1);
        return client->IsOpen();
    }));
    EXPECT_EQ(Ask("echo", {1}), "[1]");
    EXPECT_EQ(log, (Strings{"connect", "disconnect: sent away by the server", "attempt 1", "reconnect"}));
}

TEST_F(SocketIo, WaitsForAnswersByTheGamesClock)
{
    Engine::ManualClock clock;
    SocketIoPeer peer;
    Connect(peer.Address());
    ASSERT_TRUE(WaitFor([&] { return client->IsOpen(); }));
    // Keeps the acknowledgement function instead of calling it, so that the test can answer after
    // the time-out.
    peer.Run("socket.on('late', (answer) => (global.answer = answer))");

    int answers = 0;
    client->Emit("late", {}, 40'000, [&](const Arguments* values) { answers += values ? 100 : 1; });
    EXPECT_EQ(Ask("echo", {1}), "[1]"); // so "late" has arrived, too
    clock.Advance(39);
    RunFor(std::chrono::milliseconds(30));
    EXPECT_EQ(answers, 0);
    // 39 s were short of the 40 s allowed. With these 1.1 s it is 40.1 s, and the request ends.
    clock.Advance(1.1);
    ASSERT_TRUE(WaitFor([&] { return answers; }));
    peer.Run("answer('too late')");
    // The late answer was sent before this one and has therefore been handled. It must not call
    // the callback again.
    EXPECT_EQ(Ask("echo", {1}), "[1]");
    EXPECT_EQ(answers, 1);
}
