/*
 * Searches and changes trees of scene objects, and converts or copies a few plain values and
 * streams. Searches start at a given object and go down through its children, or up through its
 * parents for a tag. Finds within a container can go through one shared table of handles, which
 * lasts until it is purged. The stream functions work in bounded pieces and stop at the first
 * short read.
 */
#include "foundation/Utils.h"

#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "engine/scene/World.h"

#include <fmt/format.h>

#include <algorithm>
#include <istream>
#include <ostream>
#include <unordered_map>

namespace Tzor::Trevane {

namespace {

// Holds handles, not pointers: once an object is gone its handle yields null, and the search runs
// again.
std::unordered_map<std::string, Engine::Handle<Engine::SceneObject>> cacheLookedup;

// Depth first, parent before child. Unless findInactive is set, an inactive object hides its whole
// subtree, so testing each object's own flag is enough on the way down.
Engine::SceneObject* FindBelow(std::string_view name, Engine::SceneObject& object, bool findInactive)
{
    if (!findInactive && !object.IsActiveSelf())
        return nullptr;
    if (object.name == name)
        return &object;
    for (Engine::SceneObject* child : object.Children())
        if (Engine::SceneObject* found = FindBelow(name, *child, findInactive))
            return found;
    return nullptr;
}

} // namespace

Engine::SceneObject* Utils::FindGameObject(std::string_view name, Engine::SceneObject* container, bool findInactive,
                                           bool useCache)
{
    if (!container)
        return Engine::World::Instance().Find(name);

    // The container's id keeps equal names apart: id 12 and "Door" give "12:Door".
    const std::string key = useCache ? fmt::format("{}:{}", container->Id(), name) : std::string();
    if (useCache)
        if (const auto cached = cacheLookedup.find(key); cached != cacheLookedup.end())
            if (Engine::SceneObject* living = cached->second.Get())
                return living;

    Engine::SceneObject* found =
        findInactive || container->IsActive() ? FindBelow(name, *container, findInactive) : nullptr;
    // Misses are not remembered, so an object added later can still be found.
    if (found && useCache)
        cacheLookedup[key] = found;
    return found;
}

void Utils::PurgeFindCache()
{
    cacheLookedup.clear();
}

Engine::SceneObject* Utils::FindParentWithTag(const Engine::SceneObject& child, std::string_view tag)
{
    Engine::SceneObject* parent = child.Parent();
    while (parent && parent->tag != tag)
        parent = parent->Parent();
    return parent;
}

void Utils::ToggleActiveRecursively(Engine::SceneObject& object, bool state)
{
    object.SetActive(state);
    for (Engine::SceneObject* child : object.Children())
        ToggleActiveRecursively(*child, state);
}

void Utils::SetLayer(Engine::SceneObject& object, int layer, bool includeChildren)
{
    object.layer = layer;
    if (includeChildren)
        for (Engine::SceneObject* child : object.Children())
            SetLayer(*child, layer, true);
}

int64_t Utils::ConvertToUnixTimestamp(std::chrono::system_clock::time_point time)
{
    // A cast would round towards zero: 1.5 seconds before 1970 must give -2, not -1.
    return std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count();
}

std::string Utils::GetOperatingSystem()
{
    const std::string text = Engine::Port<Engine::Device>::Get().OperatingSystem();
    // Without the separator, find gives npos and substr keeps the whole text.
    return text.substr(0, text.find(" / "));
}

std::optional<std::string> Utils::ReadCustomString(std::istream& reader)
{
    unsigned char size[4];
    if (!reader.read(reinterpret_cast<char*>(size), sizeof size))
        return std::nullopt;

    // The length is only a claim, so memory is taken as the text comes.
    size_t missing = size[0] | size[1] << 8 | size[2] << 16 | size_t(size[3]) << 24;
    std::string text;
    char buffer[4096];
    // A length of 10000 is read as 4096, 4096 and 1808 bytes. A short read ends the loop with
    // missing above 0, which drops the partial text. A length of 0 gives an empty text, not
    // nullopt.
    while (missing > 0 && reader.read(buffer, static_cast<std::streamsize>(std::min(missing, sizeof buffer)))) {
        text.append(buffer, static_cast<size_t>(reader.gcount()));
        missing -= static_cast<size_t>(reader.gcount());
    }
    return missing == 0 ? std::optional(text) : std::nullopt;
}

void Utils::CopyToStream(std::istream& source, std::ostream& destination, std::span<char> buffer, size_t numBytes)
{
    // With an empty buffer numBytes would never fall, so the loop must not start.
    while (numBytes > 0 && !buffer.empty() && source && destination) {
        source.read(buffer.data(), static_cast<std::streamsize>(std::min(numBytes, buffer.size())));
        // The last read may be short, so only the bytes that really came are written.
        destination.write(buffer.data(), source.gcount());
        numBytes -= static_cast<size_t>(source.gcount());
    }
}

} // namespace Tzor::Trevane
