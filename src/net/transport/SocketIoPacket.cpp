/*
 * Turns received text into Engine.IO and Socket.IO packets and back, keeping no state between
 * calls. A received frame goes through ParseEnginePacket first; the data of a MESSAGE then goes to
 * ParsePacket, which checks the data's shape as well as the syntax. In the other direction,
 * WriteEvent and WriteAck fill a Packet, and WritePacket puts it into a MESSAGE frame.
 */
#include "net/transport/SocketIoPacket.h"

#include "json/Json.h"

#include <charconv>

namespace Tzor::Client::SocketIo {

namespace {

// Reads the digits at the front of the text and takes them off.
std::optional<int64_t> TakeNumber(std::string_view& text)
{
    int64_t number = 0;
    // Stops at the first character that isn't a digit, and fails on a number beyond int64_t, so an
    // oversized id makes ParsePacket reject the whole packet.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || number < 0)
        return {};
    text.remove_prefix(end - text.data());
    return number;
}

bool HasValidData(const Packet& packet)
{
    // Data stays null if the packet had no JSON, so a bare "2" fails here while a bare "0" passes.
    const auto* arguments = packet.data.if_array();
    switch (packet.type) {
    case PacketType::EVENT:
        return arguments && !arguments->empty() && arguments->front().is_string();
    case PacketType::ACK:
        return arguments && packet.id;
    default:
        return true;
    }
}

} // namespace

std::optional<EnginePacket> ParseEnginePacket(std::string_view frame)
{
    if (frame.empty() || frame[0] < '0' || frame[0] > '6')
        return {};
    return EnginePacket{static_cast<EngineType>(frame[0] - '0'), frame.substr(1)};
}

std::string WriteEnginePacket(EngineType type, std::string_view data)
{
    std::string frame(1, static_cast<char>('0' + static_cast<int>(type)));
    return frame.append(data);
}

// The text is the packet's type, its room unless that is the default one, its id if any, and JSON: 2/room,17["event"]
std::optional<Packet> ParsePacket(std::string_view text)
{
    if (text.empty() || text[0] < '0' || text[0] > '4')
        return {};
    Packet packet{.type = static_cast<PacketType>(text[0] - '0')};
    text.remove_prefix(1);

    if (text.starts_with('/')) {
        // Without a comma the room takes all the rest, and both calls of min keep to the text's
        // size. In "/room,17[...]" end is 5, so six characters are removed.
        const auto end = std::min(text.find(','), text.size());
        packet.room = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    if (!text.empty() && text[0] >= '0' && text[0] <= '9') {
        packet.id = TakeNumber(text);
        if (!packet.id)
            return {};
    }
    try {
        if (!text.empty())
            packet.data = Json::ParseText(text);
    } catch (const Json::Error&) {
        return {};
    }
    if (!HasValidData(packet))
        return {};
    return packet;
}

std::string WritePacket(const Packet& packet)
{
    std::string text = WriteEnginePacket(EngineType::MESSAGE);
    text += static_cast<char>('0' + static_cast<int>(packet.type));
    if (packet.room != "/")
        text += packet.room + ",";
    if (packet.id)
        text += std::to_string(*packet.id);
    if (!packet.data.is_null())
        text += Json::ToText(packet.data);
    return text;
}

std::string WriteEvent(std::string_view name, const boost::json::array& arguments, std::optional<int64_t> id)
{
    // The name "move", arguments 1 and 2 and id 7 give 427["move",1,2]: 4 for MESSAGE, 2 for
    // EVENT, then the id.
    boost::json::array data{name};
    data.insert(data.end(), arguments.begin(), arguments.end());
    return WritePacket({.type = PacketType::EVENT, .id = id, .data = std::move(data)});
}

std::string WriteAck(int64_t id, const boost::json::array& arguments)
{
    // An empty array isn't null, so an ACK without arguments still carries the array that
    // HasValidData demands: id 7 gives 437[].
    return WritePacket({.type = PacketType::ACK, .id = id, .data = arguments});
}

} // namespace Tzor::Client::SocketIo
