#pragma once
// The part of Utils that only our other games call: more ways through the tree of scene objects, for the main thread,
// and readers of streams, for any thread.

#include "engine/scene/SceneObject.h"

#include <chrono>
#include <cstdint>
#include <iosfwd>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Tzor::Trevane::Utils {

// These search above the child, and never find the child itself.
Engine::SceneObject* FindParentWithTag(const Engine::SceneObject& child, std::string_view tag);
template <class T> Engine::SceneObject* FindParentWithComponent(const Engine::SceneObject& child)
{
    const T* found = child.Parent() ? child.Parent()->GetAbove<T>() : nullptr;
    return found ? &found->Object() : nullptr;
}

void ToggleActiveRecursively(Engine::SceneObject& object, bool state);

// Adds the component only if the object has none of its class yet.
template <class T> T& RegisterComponent(Engine::SceneObject& object)
{
    T* existing = object.Get<T>();
    return existing ? *existing : object.Add<T>();
}

int64_t ConvertToUnixTimestamp(std::chrono::system_clock::time_point time); // whole seconds, rounded down

// Reads the length of a text, four bytes with the lowest first, and then the text. nullopt if the stream ends too
// early.
std::optional<std::string> ReadCustomString(std::istream& reader);

// Copies `numBytes` bytes, in pieces of at most the buffer's size. Stops early when the source ends.
void CopyToStream(std::istream& source, std::ostream& destination, std::span<char> buffer, size_t numBytes);

} // namespace Tzor::Trevane::Utils
