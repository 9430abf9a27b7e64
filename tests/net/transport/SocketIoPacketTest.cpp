/*
 * Checks the text form of packets in both directions, without a network. Parsed packets are turned
 * back into a short description so that a table of texts can cover valid and refused input, and
 * written packets are compared with their exact text. Random texts then check what holds for
 * whatever the parser accepts.
 */
#include "net/transport/SocketIoPacket.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <random>

using namespace Tzor::Client::SocketIo;

namespace {

// Gives type, room, id and data, with -1 for a missing id: 2/room,12["x"] becomes 2 /room 12
// ["x"].
std::string Describe(std::string_view text)
{
    const auto packet = ParsePacket(text);
    if (!packet)
        return "none";
    return fmt::format("{} {} {} {}", static_cast<int>(packet->type), packet->room, packet->id.value_or(-1),
                       Json::ToText(packet->data));
}

} // namespace

TEST(SocketIoPacket, ReadsPacketsAndRefusesWhatIsNone)
{
    // The first digit is the type and the digits before the data are the id, so 3456[null]
    // acknowledges request 456.
    const std::pair<const char*, const char*> cases[] = {
        {"0", "0 / -1 null"},
        {"0/admin", "0 /admin -1 null"},
        {"1/admin,", "1 /admin -1 null"},
        {R"(2["matchFound",null,{"a":1}])", R"(2 / -1 ["matchFound",null,{"a":1}])"},
        {R"(2/room,12["x"])", R"(2 /room 12 ["x"])"},
        {R"(3456[null])", "3 / 456 [null]"},
        {R"(4"not allowed")", R"(4 / -1 "not allowed")"},
        {"", "none"},
        {"7", "none"},
        {"2", "none"}, // an event without a name
        {"2[]", "none"},
        {"2[7]", "none"},
        {R"(2{"a":1})", "none"},
        {"3[1]", "none"}, // an acknowledgement without an id
        {"31", "none"},
        {R"(2["x")", "none"},
        {R"(299999999999999999999["x"])", "none"},
        {R"(51-["x",{"_placeholder":true,"num":0}])", "none"},
        {"2/room", "none"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Describe(text), expected) << text;
}

TEST(SocketIoPacket, WritesWhatItReads)
{
    // In 425, the 4 marks a message, the 2 an event, and the 5 is the id. The argument is a string
    // that contains JSON, so its quotes are escaped.
    EXPECT_EQ(WriteEvent("/user/login", {R"({"headers":{}})"}, 5), R"(425["/user/login","{\"headers\":{}}"])");
    EXPECT_EQ(WriteAck(5, {nullptr, "ok"}), R"(435[null,"ok"])");
    EXPECT_EQ(WritePacket({.type = PacketType::CONNECT, .room = "/admin"}), "40/admin,");

    const auto packet = ParseEnginePacket("3probe");
    ASSERT_TRUE(packet);
    EXPECT_EQ(packet->type, EngineType::PONG);
    EXPECT_EQ(packet->data, "probe");
    EXPECT_FALSE(ParseEnginePacket(""));
    EXPECT_FALSE(ParseEnginePacket("7"));
    EXPECT_FALSE(ParseEnginePacket("b4AAEC"));
}

// Whatever a peer sends, parsing ends with a packet or with none.
TEST(SocketIoPacket, SurvivesRandomTexts)
{
    // The fixed seed gives the same texts in every run, so a failure can be repeated.
    std::minstd_rand random(7);
    const std::string_view letters = "0123456/,-[]{}\":\\u\xC3\x28 ae";
    for (int round = 0; round < 50'000; ++round) {
        std::string text(random() % 24, ' ');
        for (char& c : text)
            c = letters[random() % letters.size()];
        // Whoever receives an event may take the first element as its name without checking, so
        // the parser has to guarantee a string there.
        if (const auto packet = ParsePacket(text); packet && packet->type == PacketType::EVENT) {
            EXPECT_TRUE(packet->data.get_array()[0].is_string()) << text;
        }
    }
}
