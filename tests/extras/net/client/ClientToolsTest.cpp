/*
 * Checks the helpers for raw socket messages and for questions about the session. One test talks
 * to a scripted socket server that records and acknowledges what it gets; the other logs in with a
 * prepared reply and compares what the helpers say of the user, the time and errors.
 */
#include "extras/net/client/ClientTools.h"

#include "../../../net/ClientFixture.h"
#include "net/transport/HttpClient.h"
#include "net/transport/NetworkThread.h"

#include <gmock/gmock.h>

using namespace Tzor::Client;
using testing::ElementsAre;

namespace {

// Records every message, and acknowledges each with the text ["left","right"].
struct RawMessages : ClientFixture
{
    // Answers a ping "2" with "3" and an event with its acknowledgement. The digits between "42"
    // and the bracket are the message's id and are copied into the reply: 427["ask"] is answered
    // with 437 and the arguments. Other frames get an empty answer.
    std::string Reply(const std::string& frame)
    {
        const std::lock_guard lock(mutex);
        const size_t arguments = frame.find('[');
        if (!frame.starts_with("42") || arguments == std::string::npos)
            return frame == "2" ? "3" : "";
        received.push_back(frame.substr(arguments));
        return "43" + frame.substr(2, arguments - 2) + R"(["[\"left\",\"right\"]"])";
    }

    // This and the list are declared before the server, so they exist before it can call Reply and
    // outlive it at the end.
    std::mutex mutex;
    std::vector<std::string> received;
    // The greeting opens the session, confirms the connection and then pushes one event, so the
    // client hears news without having asked.
    TestServer socketServer{{.answer = [](const TestServer::Request&) { return TestServer::Text(""); },
                             .greeting = {R"(0{"sid":"s","upgrades":[],"pingInterval":25000,"pingTimeout":60000})",
                                          "40", R"(42["news",1,"two"])"},
                             .reply = [this](const std::string& frame) { return Reply(frame); }}};
};

} // namespace

TEST_F(RawMessages, GoAsTheyAreAndComeToOneListener)
{
    const auto socket = std::make_shared<Client>(client.Network(), client.Http(), socketServer.Address());
    std::vector<std::string> heard;
    ClientEventListeners listeners(*socket);
    listeners.RegisterClientEventListener("news", [&](const Arguments& news) { heard.push_back(Json::ToText(news)); });
    // A second listener for the same name is not taken: the first stays, and "again" never
    // appears.
    listeners.RegisterClientEventListener("news", [&](const Arguments&) { heard.emplace_back("again"); });

    bool isLost = false;
    // Without a socket the callback runs at once with a null answer, so the sender is not left
    // waiting.
    SendMessageCB(*socket, "early", [&](const Arguments* answer) { isLost = !answer; }, {});
    EXPECT_TRUE(isLost) << "there is no socket yet";

    socket->Connect();
    ASSERT_TRUE(Await([&] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre(R"([1,"two"])"));

    std::string first, second;
    SendMessage(*socket, "wave", {1, "x"});
    SendMessageTo(*socket, "r7", "wave", {2});
    // The object travels as JSON text within a string. The answer comes the same way and is
    // unpacked into the two parameters of the callback.
    Send(*socket, "ask", {{"id", 3}}, [&](std::string left, std::string right) {
        first = std::move(left);
        second = std::move(right);
    });
    // The right part is assigned last, so once it is there both are. This message was also sent
    // last, so the two before it are already recorded.
    ASSERT_TRUE(Await([&] { return !second.empty(); }));
    EXPECT_EQ(first + " " + second, "left right");
    const std::lock_guard lock(mutex);
    EXPECT_THAT(received, ElementsAre(R"(["wave",1,"x"])", R"(["wave","r7",2])", R"(["ask","{\"id\":3}"])"));
}

TEST_F(RawMessages, TheSessionAnswersSmallQuestions)
{
    SetUserId("u9");
    EXPECT_EQ(GetUserId(), "u9");
    EXPECT_FALSE(IsUserSignedWithGooglePlay(client)) << "nobody is logged in";
    // Google has an id, Facebook is an empty object and Game Center is absent; only the first
    // counts as signed in.
    Answer("/user/login/guest",
           R"({"result":{},"user":{"_id":"u1","tz":2,"google":{"id":"g"},"facebook":{}},"ts":1500000000000,)"
           R"("headers":{"token":"t"},"gamedata":{"version":"1","hash":"h","url":"https://x/gd/data.json.gzip"}})");
    LogIn();
    EXPECT_TRUE(IsUserSignedWithGooglePlay(client));
    EXPECT_FALSE(IsUserSignedWithFacebook(client) || IsUserSignedWithGameCenter(client));
    // The time zone of 2 hours makes 7200 seconds. The tolerance allows for the time that passes
    // between the two calls.
    EXPECT_NEAR(GetLocalTime(client) - client.GetUTCTime(), 7200, 1);
    EXPECT_NEAR(std::chrono::duration<double>(GetUTCDateTime(client).time_since_epoch()).count(), client.GetUTCTime(),
                1);

    // Status 499 stays silent and 500 is shown, which pins the border between the two.
    HandleError({.message = "bad request", .statusCode = 499});
    EXPECT_EQ(display.Messages(), "");
    HandleError({.message = "broken", .statusCode = 500});
    EXPECT_EQ(display.Messages(), "broken");

    Logout(client);
    EXPECT_FALSE(client.User());
    EXPECT_EQ(client.State(), ConnectionState::CONNECTING);
}
