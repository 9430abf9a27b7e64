#pragma once
// Finding and changing scene objects, and a few readers. Main thread only, except for what has nothing to do with scene
// objects.

#include "engine/scene/SceneObject.h"

#include <chrono>
#include <cstdint>
#include <iosfwd>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Tzor::Trevane {

struct Utils
{
    // The first object with this name: the container itself, or one below it, in the order of the tree; without a
    // container any active object. With useCache a find within a container is remembered until PurgeFindCache.
    static Engine::SceneObject* FindGameObject(std::string_view name, Engine::SceneObject* container = nullptr,
                                               bool findInactive = false, bool useCache = false);
    static void PurgeFindCache();

    // Above the child, never the child itself.
    static Engine::SceneObject* FindParentWithTag(const Engine::SceneObject& child, std::string_view tag);
    template <class T> static Engine::SceneObject* FindParentWithComponent(const Engine::SceneObject& child)
    {
        const T* found = child.Parent() ? child.Parent()->GetAbove<T>() : nullptr;
        return found ? &found->Object() : nullptr;
    }

    static void ToggleActiveRecursively(Engine::SceneObject& object, bool state);
    static void SetLayer(Engine::SceneObject& object, int layer, bool includeChildren);

    // Adds the component only if the object has none of its class yet.
    template <class T> static T& RegisterComponent(Engine::SceneObject& object)
    {
        T* existing = object.Get<T>();
        return existing ? *existing : object.Add<T>();
    }

    static int64_t ConvertToUnixTimestamp(std::chrono::system_clock::time_point time); // whole seconds, rounded down
    static std::string GetOperatingSystem(); // without what phones add behind " / "

    // A text behind its length, four bytes with the lowest first. Empty if the stream ends before the text does.
    static std::optional<std::string> ReadCustomString(std::istream& reader);

    // In pieces of at most the buffer's size; stops early when the source ends.
    static void CopyToStream(std::istream& source, std::ostream& destination, std::span<char> buffer, size_t numBytes);
};

} // namespace Tzor::Trevane
