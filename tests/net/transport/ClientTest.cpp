#include "net/transport/Client.h"
#include "MainLoop.h"
#include "SocketIoPeer.h"
#include "engine/time/Clock.h"
#include "model/match/MatchMessage.h"
#include "net/transport/HttpClient.h"
#include "net/transport/NetworkThread.h"
#include "peers/TestServer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

using namespace Tzor::Client;

namespace {

struct Greeting
{
    int id = 0;
    std::string name;

    template <class F> static void Fields(F& f)
    {
        f("id", &Greeting::id);
        f("name", &Greeting::name);
    }
};

using Reply = QuaxResponseWrapper<Greeting>;

// Requests over HTTP. The test decides the server's answers and moves the clock.
class Requests : public testing::Test
{
protected:
    void Send(RequestBuilder& request)
    {
        request.Post<Reply>([this](const std::optional<ResponseError>& error, const Reply& reply) {
            const int id = reply.result ? reply.result->id : 0;
            outcomes.push_back(
                error ? fmt::format("{} {}{}", error->message, error->statusCode, error->silent ? " silent" : "")
                      : fmt::format("reply {}", id));
        });
    }

    // Lets time pass until that many requests have ended. Returns the last outcome.
    std::string Await(size_t count = 1)
    {
        EXPECT_TRUE(WaitFor([&] {
            clock.Advance(0.05);
            return outcomes.size() >= count;
        }));
        return outcomes.empty() ? "" : outcomes.back();
    }

    std::vector<std::string> Seen()
    {
        std::lock_guard lock(mutex);
        return seen;
    }

    Engine::ManualClock clock;
    std::mutex mutex;
    std::vector<std::string> seen; // guarded by mutex
    std::function<std::optional<TestServer::Response>(int attempt)> answer = [](int) {
        return TestServer::Text(R"({"result":{"id":7},"ts":5})");
    };
    TestServer server{{.answer = [this](const TestServer::Request& request) {
        std::unique_lock lock(mutex);
        seen.push_back(fmt::format("{} {} {}", std::string(request.method_string()), std::string(request.target()),
                                   request.body()));
        return answer(static_cast<int>(seen.size()));
    }}};
    NetworkThread network;
    HttpClient http{network};
    std::shared_ptr<Client> client = std::make_shared<Client>(network, http, server.Address());
    std::vector<std::string> outcomes;
};

} // namespace

TEST_F(Requests, AreTriedAgainOnlyWhenThatMayHelp)
{
    const auto text = [](const char* body, unsigned status = 200) { return TestServer::Text(body, status); };
    struct Case
    {
        std::function<std::optional<TestServer::Response>(int)> answer;
        const char* outcome;
        size_t attempts;
        double seconds; // length of all pauses between the attempts
    };
    const Case cases[] = {
        {[&](int) { return text(R"({"result":{"id":1}})"); }, "reply 1", 1, 0},
        {[&](int n) { return text(R"({"result":{"id":2}})", n < 3 ? 503 : 200); }, "reply 2", 3, 15},
        {[&](int) { return text("", 503); }, "ID_ERROR_SERVER_UNAVAIL 503", 3, 15},
        {[&](int) { return text("<html>", 404); }, "ID_ERROR_PARSING_RESPONSE 0", 3, 15},
        {[&](int) { return text("null"); }, "ID_ERROR_PARSING_RESPONSE 0", 3, 15},
        {[&](int) { return text(R"({"result":{"id":"x"}})"); }, "ID_ERROR_PARSING_RESPONSE 0", 3, 15},
        {[&](int) { return text(R"({"error":{"message":"no","statusCode":404}})", 404); }, "no 404", 1, 0},
        {[&](int) { return text(R"({"error":{"message":"later","retriable":true,"retryDelaySeconds":2}})"); },
         "later 0", 3, 6},
        {[&](int) { return text(R"({"error":{"message":"now","retriable":true,"retryDelaySeconds":-9}})"); }, "now 0",
         3, 0},
    };
    for (const Case& each : cases) {
        outcomes.clear();
        {
            std::lock_guard lock(mutex);
            seen.clear();
            answer = each.answer;
        }
        const double start = clock.RealTime();
        Send(client->At("/user/login")->Body({{"name", "Zoë"}}));
        EXPECT_EQ(client->GetActiveRequestCount(), 1);
        EXPECT_EQ(Await(), each.outcome);
        EXPECT_EQ(Seen(), std::vector<std::string>(each.attempts, R"(POST /user/login {"name":"Zoë"})"));
        EXPECT_GE(clock.RealTime() - start, each.seconds) << each.outcome;
        EXPECT_EQ(client->GetActiveRequestCount(), 0);
    }
}

TEST_F(Requests, PassTheHooksAroundEveryAttempt)
{
    std::vector<std::string> order;
    client->Middleware()
        .BeforeRequest([&](RequestBuilder& request) { order.push_back(fmt::format("before {}", request.Attempt())); })
        .AfterResponse([&](const std::optional<ResponseError>& error, const BaseResponseWrapper& reply) {
            order.push_back(fmt::format("after {} {}", error ? error->message : "",
                                        reply.originalRequest ? reply.originalRequest->Path() : ""));
        });
    answer = [](int attempt) { return TestServer::Text(R"({"ts":1,"p_ms":0})", attempt < 2 ? 500 : 200); };
    Send(client->At("/a")->MaxAttempts(2));
    EXPECT_EQ(Await(), "reply 0");
    EXPECT_EQ(order, (std::vector<std::string>{"before 0", "before 1", "after  /a"}));

    answer = [](int) { return TestServer::Text("", 500); };
    Send(client->At("/b")->MaxAttempts(1).Background());
    EXPECT_EQ(Await(2), "ID_ERROR_SERVER_UNAVAIL 500 silent");
    EXPECT_EQ(order.back(), "after ID_ERROR_SERVER_UNAVAIL ");
    Send(client->At("/c")->MaxAttempts(0));
    EXPECT_EQ(Await(3), "ID_ERROR_CANNOT_CONNECT 0");

    answer = [](int) { return TestServer::Text(R"({"error":{"ignore":true,"retriable":true}})"); };
    Send(client->At("/d")->MaxAttempts(1));
    ASSERT_TRUE(WaitFor([&] { return client->GetActiveRequestCount() == 0; }));
    EXPECT_EQ(outcomes.size(), 3u);
}

TEST_F(Requests, WriteQueriesAndDownloadCompleteAddresses)
{
    bool done = false;
    client->At("/join")->Body({{"id", "t 1&ü"}, {"free", true}, {"count", 2}}).Get<Reply>([&](auto&&...) {
        done = true;
    });
    ASSERT_TRUE(WaitFor([&] { return done; }));
    EXPECT_EQ(Seen().back(), "GET /join?id=t%201%26%C3%BC&free=True&count=2 ");

    const Model::MatchMessage message{.type = Model::MatchMessageType::EMOTE};
    EXPECT_NE(client->At("/x")->Body(message).BodyStr().find("\"EMOTE\""), std::string::npos);
    EXPECT_EQ(client->At("/x")->BodyStr(), "");

    const auto plain = std::make_shared<Client>(network, http);
    std::string body;
    answer = [](int) { return TestServer::Text("no JSON", 404); };
    plain->At(server.Address() + "/file")
        ->RawResponse()
        .Get<BaseResponseWrapper>([&](const std::optional<ResponseError>& error, const BaseResponseWrapper& reply) {
            EXPECT_FALSE(error);
            body = fmt::format("{} {}", reply.httpResponse->statusCode, reply.httpResponse->body);
        });
    ASSERT_TRUE(WaitFor([&] { return !body.empty(); }));
    EXPECT_EQ(body, "404 no JSON");
}

TEST_F(Requests, CancelledOnesAnswerAbortedAtOnceAndAreNotSentAgain)
{
    int hooks = 0;
    client->Middleware().AfterResponse([&](auto&&...) { ++hooks; });

    // One request waits for its retry, one for an answer that never comes, one hasn't been sent.
    answer = [](int) { return TestServer::Text("", 500); };
    Send(*client->At("/retry"));
    ASSERT_TRUE(WaitFor([&] { return Seen().size() == 1; }));
    RunFor(std::chrono::milliseconds(50));
    {
        std::lock_guard lock(mutex);
        answer = [](int) { return std::nullopt; };
    }
    Send(*client->At("/silent"));
    ASSERT_TRUE(WaitFor([&] { return Seen().size() == 2; }));
    const auto unsent = client->At("/unsent");
    unsent->Cancel();
    Send(*unsent);

    client->CancelPendingRequests();
    EXPECT_TRUE(outcomes.empty()) << "not inside the call";
    EXPECT_EQ(client->GetActiveRequestCount(), 0);
    EXPECT_EQ(Await(3), "ID_ERROR_ABORTED 0 silent");

    // Destroying the client cancels its requests, too.
    const auto orphan = client->At("/orphan");
    Send(*client->At("/silent"));
    client.reset();
    Send(*orphan);
    EXPECT_EQ(Await(5), "ID_ERROR_ABORTED 0 silent");

    clock.Advance(1000);
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(outcomes.size(), 5u);
    EXPECT_EQ(hooks, 0);
    EXPECT_LE(Seen().size(), 3u);
}

TEST_F(Requests, NeverShareAnId)
{
    std::set<std::string> ids;
    for (int count = 0; count < 250'000; ++count) {
        if (count == 120'000)
            clock.Advance(1);
        if (count == 130'000)
            clock.SetUtcTime(1'400'000'000);
        ids.insert(client->At("/x")->RequestId());
    }
    EXPECT_EQ(ids.size(), 250'000u);
    for (const std::string& id : {*ids.begin(), *ids.rbegin()}) {
        const int number = std::stoi(id.substr(id.find('-') + 1));
        EXPECT_TRUE(number >= 100 && number <= 99'999) << id;
    }
}

TEST_F(Requests, KeepThreeLatencySamples)
{
    EXPECT_EQ(client->GetAverageLatency(), 0);
    EXPECT_EQ(client->GetLastLatency(), 0);
    for (const double total : {900, 120, 80, 111})
        client->AddResponseTime(total, 10);
    EXPECT_EQ(client->GetAverageLatency(), 93); // 93.67, rounded down
    EXPECT_EQ(client->GetLastLatency(), 101);
}

namespace {

// A client that is connected to a server made with the package socket.io.
class Pushes : public testing::Test
{
protected:
    void SetUp() override
    {
        client->onConnect = [this] { ++connections; };
        client->On<Greeting>("matchFound",
                             [this](const std::optional<ResponseError>& error, std::shared_ptr<Greeting> payload) {
                                 heard.push_back(error ? error->message : payload ? payload->name : "nothing");
                             });
        Connect();
    }

    void Connect()
    {
        const int before = connections;
        client->Connect({.reconnectionDelayMs = 20});
        ASSERT_TRUE(WaitFor([&] { return connections > before; }));
    }

    // What the server has received since the last call.
    std::string Received() { return Json::ToText(peer.Evaluate("received.splice(0)")); }

    SocketIoPeer peer;
    NetworkThread network;
    HttpClient http{network};
    std::shared_ptr<Client> client = std::make_shared<Client>(network, http, peer.Address());
    int connections = 0;
    std::vector<std::string> heard;
};

} // namespace

TEST_F(Pushes, ArriveOnceAndAreAcknowledged)
{
    peer.Run("global.push = (...values) => socket.emit('matchFound', ...values)");
    peer.Run("socket.on('/user/ack', (text, answer) => answer(null, {}))");
    peer.Run("global.first = { payload: { name: 'a' }, _msg_id_: 'm1', _must_ack_: true }");
    peer.Run("push(null, first); push(null, first); push(null, JSON.stringify({ payload: { name: 'b' } }))");
    peer.Run("push({ message: 'broken' }, first); push(null, null); push(null, { payload: 7 }); push(1)");
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 6; }));
    EXPECT_EQ(heard, (std::vector<std::string>{"a", "b", "broken", "nothing", "ID_ERROR_PARSING_RESPONSE",
                                               "ID_ERROR_PARSING_RESPONSE"}));
    ASSERT_TRUE(WaitFor([&] { return !client->HasRequests(); })); // the acknowledgement has been answered
    EXPECT_EQ(Received(), R"([["/user/ack","{\"headers\":{},\"body\":{\"_msg_id_\":\"m1\"}}"]])");
}

TEST_F(Pushes, FindTheirSubscribersOnEveryNewSocket)
{
    peer.Run("global.push = (name) => socket.emit('matchFound', null, { payload: { name }, _msg_id_: '1' })");
    peer.Run("push('first')");
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 1; }));
    peer.Run("push('second')"); // is ignored, since its id is known
    RunFor(std::chrono::milliseconds(50));
    peer.Run("frames.terminate()"); // the socket opens again by itself
    ASSERT_TRUE(WaitFor([&] { return connections == 2; }));
    peer.Run("push('second')"); // is new here: a server that has restarted counts from 1 again
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 2; }));

    Connect(); // a new socket in place of the old
    EXPECT_TRUE(WaitFor([&] { return peer.Evaluate("io.sockets.sockets.size") == 1; }));
    peer.Run("push('second')"); // isn't: its acknowledgement was lost with the old socket
    peer.Run("io.emit('matchFound', null, { payload: { name: 'third' } })");
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 3; }));

    client->Off("matchFound");
    client->On<Greeting>("other", [&](auto&&...) { client.reset(); });
    peer.Run("io.emit('matchFound', null, {}); io.emit('other', null, {}); io.emit('other', null, {})");
    ASSERT_TRUE(WaitFor([&] { return !client; }));
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(heard, (std::vector<std::string>{"first", "second", "third"}));
}

TEST_F(Pushes, ShareTheSocketWithRequests)
{
    std::vector<std::string> outcomes;
    const auto note = [&](const std::optional<ResponseError>& error, const Reply& reply) {
        outcomes.push_back(error ? error->message : reply.result ? reply.result->name : "nothing");
    };
    peer.Run("socket.on('/text', (text, answer) => answer(null, JSON.stringify({ result: { name: text } })))");
    peer.Run("socket.on('/refused', (text, answer) => answer({ message: 'no' }, { result: {} }))");
    peer.Run("socket.on('/done', (text, answer) => answer(null, null))");
    peer.Run("socket.on('/short', (text, answer) => answer(null))");
    peer.Run("socket.on('/lost', () => frames.terminate())");
    client->At("/text")->Header("tzor-token", "t").Body({{"a", nullptr}}).Get<Reply>(note);
    client->At("/refused")->Post<Reply>(note);
    client->At("/done")->Post<Reply>(note);
    client->At("/short")->MaxAttempts(1).Post<Reply>(note);
    ASSERT_TRUE(WaitFor([&] { return outcomes.size() == 4; }));
    client->At("/lost")->ForceNonFatalRequest().Post<Reply>(note);
    ASSERT_TRUE(WaitFor([&] { return outcomes.size() == 5; }));
    client->At("/closed")->ForceSocket().MaxAttempts(1).Post<Reply>(note);
    ASSERT_TRUE(WaitFor([&] { return outcomes.size() == 6; }));
    EXPECT_EQ(outcomes, (std::vector<std::string>{R"({"headers":{"tzor-token":"t"},"body":{"a":null}})", "no",
                                                  "nothing", "ID_ERROR_PARSING_RESPONSE", "ID_ERROR_CANNOT_CONNECT",
                                                  "ID_ERROR_CONNECTION_NOT_AVAIL"}));
}

TEST_F(Pushes, DontDisturbRequestsThatAreRepeatedUntilAnyAnswerComes)
{
    Engine::ManualClock clock;
    std::string outcome;
    int hooks = 0;
    client->Middleware().AfterResponse([&](auto&&...) { ++hooks; });
    peer.Run("global.answers = []; socket.on('/slow', (text, answer) => answers.push(answer))");
    client->At("/slow")->Repeated().Post<Reply>(
        [&](const std::optional<ResponseError>&, const Reply& reply) { outcome = reply.result->name; });
    for (const auto& [seconds, count] : {std::pair(2.9, 1), {0.2, 2}, {3.8, 2}, {0.2, 3}}) {
        clock.Advance(seconds);
        RunFor(std::chrono::milliseconds(50));
        EXPECT_TRUE(WaitFor([&, count = count] { return peer.Evaluate("answers.length") == count; }))
            << clock.RealTime();
    }
    peer.Run("answers[1]({ ignore: true }, null); answers[0](null, { result: { name: 'late' } })");
    peer.Run("answers[2](null, { result: { name: 'again' } })");
    ASSERT_TRUE(WaitFor([&] { return !outcome.empty(); }));
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(outcome, "late");
    EXPECT_EQ(hooks, 1);

    // A refusal is an answer, too.
    peer.Run("socket.on('/refused', (text, answer) => answer({ message: 'no', fatal: true }, null))");
    client->At("/refused")->Repeated().Post<Reply>([&](const std::optional<ResponseError>& error, const Reply&) {
        outcome = error->message;
    });
    ASSERT_TRUE(WaitFor([&] { return outcome != "late"; }));
    EXPECT_EQ(outcome, "no");
}

TEST_F(Pushes, DontDisturbRequestsThatAreNotToBeSentAgain)
{
    Engine::ManualClock clock;
    std::vector<std::string> outcomes;
    int hooks = 0;
    client->Middleware().AfterResponse([&](auto&&...) { ++hooks; });
    peer.Run("global.answers = []; socket.on('/slow', (text, answer) => answers.push(answer))");
    const auto giveUp = [&] {
        outcomes.clear();
        const auto request = client->At("/slow");
        request->Repeated().Post<Reply>([&](const std::optional<ResponseError>& error, const Reply& reply) {
            outcomes.push_back(error ? error->message : reply.result->name);
        });
        EXPECT_TRUE(request->HasLeft());
        request->SendNoMore();
        clock.Advance(20);
        RunFor(std::chrono::milliseconds(50));
        EXPECT_TRUE(outcomes.empty());
        EXPECT_TRUE(WaitFor([&] { return peer.Evaluate("answers.length") == 1; }));
    };
    giveUp();
    peer.Run("answers.pop()(null, { result: { name: 'late' } })");
    ASSERT_TRUE(WaitFor([&] { return !outcomes.empty(); }));
    EXPECT_EQ(outcomes.back(), "late");
    EXPECT_EQ(hooks, 1);

    const std::function<void()> ends[] = {[&] { peer.Run("answers.pop()({ message: 'no', retriable: true }, null)"); },
                                          [&] { clock.Advance(21); }, [&] { peer.Run("socket.disconnect()"); }};
    for (const auto& end : ends) {
        peer.Run("answers = []");
        giveUp();
        end();
        ASSERT_TRUE(WaitFor([&] { return !outcomes.empty(); }));
        EXPECT_EQ(outcomes.back(), "ID_ERROR_ABORTED");
        EXPECT_EQ(hooks, 1);
    }
}

TEST_F(Pushes, LoseNoRepeatedRequestWithTheConnection)
{
    Engine::ManualClock clock;
    std::string outcome;
    client->At("/report")->ForceSocket().MaxAttempts(1).Timeout(600).Repeated().Post<Reply>(
        [&](const std::optional<ResponseError>& error, const Reply& reply) {
            outcome = error ? error->message : reply.result->name;
        });
    peer.Run(
        "io.on('connection', next => next.on('/report', (text, answer) => answer(null, { result: { name: 'ok' }})))");
    peer.Run("socket.disconnect()");
    ASSERT_TRUE(WaitFor([&] {
        clock.Advance(0.01);
        return !outcome.empty();
    }));
    EXPECT_EQ(outcome, "ok");
}

TEST_F(Pushes, DontDisturbRequestsThatWaitLongerEachTime)
{
    Engine::ManualClock clock;
    std::string outcome;
    client->At("/silent")->Post<Reply>(
        [&](const std::optional<ResponseError>& error, const Reply&) { outcome = error->message; });
    ASSERT_TRUE(WaitFor([&] {
        clock.Advance(0.5);
        std::this_thread::sleep_for(std::chrono::milliseconds(2)); // lets the timers fire
        return !outcome.empty();
    }));
    EXPECT_EQ(outcome, "ID_ERROR_CANNOT_CONNECT");
    EXPECT_EQ(peer.Evaluate("received.length"), 3);
    EXPECT_GE(clock.RealTime(), 40 + 5 + 64 + 10 + 140.8);
    EXPECT_LT(clock.RealTime(), 2000); // on a busy machine, timers fire late
}
