/*
 * Searches and switches objects along the scene tree, and moves bytes out of streams whose stated
 * sizes may not match their data. Both stream functions work in pieces no larger than a buffer, so
 * a huge size alone takes no memory.
 */
#include "extras/foundation/Utils.h"

#include <algorithm>
#include <istream>
#include <ostream>

namespace Tzor::Trevane::Utils {

Engine::SceneObject* FindParentWithTag(const Engine::SceneObject& child, std::string_view tag)
{
    Engine::SceneObject* parent = child.Parent();
    while (parent && parent->tag != tag)
        parent = parent->Parent();
    return parent;
}

void ToggleActiveRecursively(Engine::SceneObject& object, bool state)
{
    object.SetActive(state);
    for (Engine::SceneObject* child : object.Children())
        ToggleActiveRecursively(*child, state);
}

int64_t ConvertToUnixTimestamp(std::chrono::system_clock::time_point time)
{
    // floor goes to the earlier second also before 1970: half a second before it gives -1, where a
    // plain cast would give 0.
    return std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count();
}

std::optional<std::string> ReadCustomString(std::istream& reader)
{
    // Unsigned, so that bytes from 128 up don't turn negative in the sum below. The bytes 5, 1, 0,
    // 0 mean 5 + 256 = 261.
    unsigned char size[4];
    if (!reader.read(reinterpret_cast<char*>(size), sizeof size))
        return std::nullopt;

    // The length may be wrong, so memory is taken only as the text is read.
    size_t missing = size[0] | size[1] << 8 | size[2] << 16 | size_t(size[3]) << 24;
    std::string text;
    char buffer[4096];
    // A length of 5000 takes pieces of 4096 and 904. A piece cut short makes read fail, which
    // leaves `missing` above 0.
    while (missing > 0 && reader.read(buffer, static_cast<std::streamsize>(std::min(missing, sizeof buffer)))) {
        text.append(buffer, static_cast<size_t>(reader.gcount()));
        missing -= static_cast<size_t>(reader.gcount());
    }
    // A length of 0 gives an empty text, not nullopt.
    return missing == 0 ? std::optional(text) : std::nullopt;
}

void CopyToStream(std::istream& source, std::ostream& destination, std::span<char> buffer, size_t numBytes)
{
    // An empty buffer would never lower numBytes, so the loop would not end without this check.
    while (numBytes > 0 && !buffer.empty() && source && destination) {
        source.read(buffer.data(), static_cast<std::streamsize>(std::min(numBytes, buffer.size())));
        // The last piece may be shorter than asked for; gcount makes sure that only bytes just
        // read are written.
        destination.write(buffer.data(), source.gcount());
        numBytes -= static_cast<size_t>(source.gcount());
    }
}

} // namespace Tzor::Trevane::Utils
