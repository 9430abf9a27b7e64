/*
 * Checks that a client and the server get along when messages are lost, cut, garbled, repeated or
 * delayed, and that bad input is refused without harm to other players. The tests switch faults on
 * with SetHostility or FailNext, send requests over HTTP or the socket, and compare the answers.
 * Repeated requests are recognized by an id in a header, together with the player and the path.
 * Time is a manual clock, so delays need no real waiting.
 */
#include "peers/PlainClient.h"
#include "support/Folders.h"

#include "engine/time/Clock.h"

#include <boost/system/system_error.hpp>
#include <gtest/gtest.h>

using namespace Tzor;
using Server::GameServer;
using Server::Hostility;

namespace {

struct SimulatedFaultsTest : testing::Test
{
    SimulatedFaultsTest() { EXPECT_EQ(server.Start(), ""); }

    Engine::ManualClock clock;
    GameServer server{{.contentFolder = SourcePath("content")}};
};

} // namespace

TEST_F(SimulatedFaultsTest, NeverCarriesARequestOutTwice)
{
    PlainClient client(server);
    const Json::Value gift{{"gift_uid", client.Get("/gifts").result.at("gifts").at(0).at("_uid")}};
    const PlainClient::Headers id{{"tzor-req-id", client.id + "-1"}};
    // From now on answers get lost, but the server lets a later attempt with the same id through.
    server.SetHostility({.lost = 1});
    EXPECT_THROW(client.Post("/gifts/claim", gift, id), boost::system::system_error);
    EXPECT_THROW(client.Post("/gifts/claim", gift, id), boost::system::system_error);
    const auto third = client.Post("/gifts/claim", gift, id); // the last attempt gets through
    EXPECT_FALSE(third.error);
    // The sum contains the gift's gold once, although the request was sent three times.
    EXPECT_EQ(third.envelope.at("stat").at("soft"), 250 + 100);
    EXPECT_FALSE(client.Post("/gifts/claim", gift, id).error) << "another's cut may have taken that answer";
    server.SetHostility({});
    // Sent over the socket this time. The same answer must come back, so the server's memory
    // doesn't depend on the way a request takes.
    const auto again = client.Emit("/gifts/claim", gift, id);
    EXPECT_EQ(again.envelope.at("res_id"), third.envelope.at("res_id"));
    // With a new id it is a new request, and the gift is gone by now.
    EXPECT_TRUE(client.Post("/gifts/claim", gift, {{"tzor-req-id", client.id + "-2"}}).error);

    // Another path with the same id is another request, and so is another player's.
    EXPECT_FALSE(client.Post("/match/heartbeat", {}, id).envelope.at("res_id") == third.envelope.at("res_id"));
    // The id is known, but from another player. This one must not get the stored answer, and the
    // gift isn't theirs.
    EXPECT_TRUE(PlainClient(server).Post("/gifts/claim", gift, id).error);
}

TEST_F(SimulatedFaultsTest, ManyRequestsOfOneMakeNobodyElsePayTwice)
{
    PlainClient player(server), busy(server);
    const Json::Value gift{{"gift_uid", player.Get("/gifts").result.at("gifts").at(0).at("_uid")}};
    const auto claim = [&] { return player.Post("/gifts/claim", gift, {{"tzor-req-id", "1"}}); };
    const auto first = claim();
    // The size of one answer serves to work out how many are needed to fill the server's memory of
    // answers.
    const size_t size = busy.Fetch("GET", "/store").body().size();
    // Runs until 20 MiB have been answered. With answers of 100,000 bytes that takes 210 requests,
    // and the running sum gives each its own id.
    for (size_t sent = 0; sent < 20 << 20; sent += size) // more than the server remembers
        busy.Fetch("GET", "/store", "", {{"tzor-req-id", std::to_string(sent)}});
    EXPECT_EQ(claim().envelope.at("res_id"), first.envelope.at("res_id"));
}

TEST_F(SimulatedFaultsTest, WhatHasChangedOutlivesAnswersThatNobodyAsksForAgain)
{
    PlainClient client(server);
    // The change waits to be told to the client with one of the next answers.
    server.Edit(client.id, [](Server::Account& account) { account.stat.Change().softCurrency = 7; });
    server.SetHostility({.lost = 1});
    // Both answers that could have told it are lost, and neither request is repeated. The later
    // heartbeat has to bring the new amount nevertheless.
    for (const char* path : {"/match/heartbeat", "/channel/analytics"})
        EXPECT_THROW(client.Post(path), boost::system::system_error);
    server.SetHostility({});
    EXPECT_EQ(client.Get("/user/heartbeat").envelope.at("stat").at("soft"), 7);
}

TEST_F(SimulatedFaultsTest, TriesAgainAfterARetriableError)
{
    PlainClient client(server);
    const PlainClient::Headers id{{"tzor-req-id", client.id + "-1"}};
    server.FailNext("/user/consent", {.message = "ID_BUSY", .statusCode = 429, .retriable = true});
    // The second attempt has the same id and succeeds, so a retriable error must not be remembered
    // as the answer.
    EXPECT_EQ(client.Post("/user/consent", nullptr, id).error->message, "ID_BUSY");
    EXPECT_FALSE(client.Post("/user/consent", nullptr, id).error);

    // Fails twice, once for each way: the plain HTTP request and the socket both have to report
    // 503 before the third one succeeds.
    server.FailNext("/user/consent", Client::ResponseError::ServerUnavailable(503), 2);
    EXPECT_EQ(client.Fetch("POST", "/user/consent", "null").result_int(), 503u);
    EXPECT_EQ(client.Emit("/user/consent").error->statusCode, 503);
    EXPECT_FALSE(client.Emit("/user/consent").error);
}

TEST_F(SimulatedFaultsTest, SpoilsMessagesInEveryWay)
{
    PlainClient client(server);
    server.SetHostility({.garbage = 1});
    EXPECT_THROW(client.Post("/user/consent"), Json::Error);
    server.SetHostility({.refused = 1, .error = {.message = "ID_NO", .statusCode = 430}});
    EXPECT_EQ(client.Post("/user/set-nickname", {{"nickname", "Eve"}}).error->statusCode, 430);
    server.SetHostility({.cut = 1});
    EXPECT_THROW(client.Emit("/user/heartbeat"), boost::system::system_error);
    server.SetHostility({});
    client.OpenSocket();
    server.CutSockets();
    EXPECT_THROW(client.Emit("/user/heartbeat"), boost::system::system_error);

    // A cut ends the connection, so each further case needs a new socket.
    client.OpenSocket();
    // Limited to one path: other requests and pushes pass on the same socket until that path is
    // used.
    server.SetHostility({.path = "/user/consent", .cut = 1});
    EXPECT_FALSE(client.Emit("/user/heartbeat").error);
    server.Push("inventoryUpdate", boost::json::object());
    client.Await("inventoryUpdate");
    EXPECT_THROW(client.Emit("/user/consent"), boost::system::system_error);

    client.OpenSocket();
    server.SetHostility({.repeated = 1});
    server.Push("achievementUpdate", {{"quests", boost::json::array()}});
    // A repeated push keeps its id, by which a client can tell that it has seen it.
    EXPECT_EQ(client.Await("achievementUpdate").id, client.Await("achievementUpdate").id);
}

TEST_F(SimulatedFaultsTest, DelaysMessagesOnTheProgramsClockInTheirOrder)
{
    PlainClient client(server);
    server.SetHostility({.delayMs = 150, .jitterMs = 100});
    for (int i = 0; i < 20; ++i)
        server.Push("achievementUpdate", {{"quests", {i}}});
    // One millisecond before the earliest message is due.
    clock.Advance(0.149);
    // Switching the faults off must not change the delay of messages that are already under way.
    server.SetHostility({});
    // Makes 250 ms in all, the longest possible delay of 150 + 100. The jitter must not have
    // changed the order.
    clock.Advance(0.101);
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(client.Await("achievementUpdate").payload.at("quests").at(0), i);
}

TEST_F(SimulatedFaultsTest, RefusesWhatNoClientSends)
{
    PlainClient client(server);
    EXPECT_EQ(client.Fetch("POST", "/user/set-nickname", "{\"nickname\"").result_int(), 400u);
    EXPECT_EQ(client.Post("/user/update-decks", {{"decks", 7}}).error->statusCode, 400);
    // Too long, with markup, with a line break, blank, without a letter, and with spaces at the
    // ends.
    for (const std::string& nickname : {std::string(10'000, 'x'), std::string("a<b>c"), std::string("Eve\n"),
                                        std::string("    "), std::string("____"), std::string(" Al ")})
        EXPECT_EQ(client.Post("/user/set-nickname", {{"nickname", nickname}}).error->statusCode, 400) << nickname;
    // Frames that are cut short or malformed. For the empty one nothing is sent and the socket is
    // only opened.
    for (const char* frame : {"", "9", "4", "42", "42[]", "42[7]", "420[\"/user/consent\",\"{\"]", "41", "\xff\xfe"}) {
        client.OpenSocket();
        if (*frame)
            client.SendFrame(frame);
        EXPECT_FALSE(PlainClient(server).Emit("/user/heartbeat").error) << frame; // other players aren't affected
    }
}
