#pragma once
// The texts that are sent over a Socket.IO connection, generation 2: Socket.IO packets inside Engine.IO packets, one in
// each WebSocket text frame. Pure functions for both ends of the connection; callable on any thread.
//
// Parsing accepts any text that a peer sent, and returns nothing if it is no packet.

#include "json/Fields.h"

#include <boost/json/array.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Client::SocketIo {

// The protocol number of Engine.IO, which the client names in its address.
constexpr int PROTOCOL = 3;

constexpr std::string_view PATH = "/socket.io/";

enum class EngineType
{
    OPEN, // the server's first packet: a Handshake
    CLOSE,
    PING, // from the client; the server sends its data back as PONG
    PONG,
    MESSAGE, // a Socket.IO packet
    UPGRADE,
    NOOP,
};

struct EnginePacket
{
    EngineType type;
    std::string_view data; // part of the frame that was parsed
};

std::optional<EnginePacket> ParseEnginePacket(std::string_view frame);
std::string WriteEnginePacket(EngineType type, std::string_view data = {});

struct Handshake
{
    std::string sid;
    std::vector<std::string> upgrades;
    int pingInterval = 25000; // milliseconds between the client's pings
    int pingTimeout = 20000;  // milliseconds that an answer may take

    template <class F> static void Fields(F& f)
    {
        f("sid", &Handshake::sid);
        f("upgrades", &Handshake::upgrades);
        f("pingInterval", &Handshake::pingInterval);
        f("pingTimeout", &Handshake::pingTimeout);
    }
};

enum class PacketType
{
    CONNECT, // from the server, once the connection may be used
    DISCONNECT,
    EVENT, // data: an array of the event's name and arguments
    ACK,   // data: an array of arguments
    ERROR, // data: any value
    BINARY_EVENT,
    BINARY_ACK,
};

struct Packet
{
    PacketType type = PacketType::EVENT;
    std::string room = "/";    // the namespace
    std::optional<int64_t> id; // an EVENT with an id asks for an ACK with the same id
    Json::Value data;
};

// Parses the data of a MESSAGE. The data of a returned EVENT or ACK is always an array; that of an EVENT begins with
// the event's name. Binary packets count as invalid, since nobody sends any.
std::optional<Packet> ParsePacket(std::string_view text);

// Returns a whole frame: a MESSAGE that holds the packet.
std::string WritePacket(const Packet& packet);
std::string WriteEvent(std::string_view name, const boost::json::array& arguments, std::optional<int64_t> id = {});
std::string WriteAck(int64_t id, const boost::json::array& arguments);

} // namespace Tzor::Client::SocketIo
