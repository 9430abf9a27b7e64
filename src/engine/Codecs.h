#pragma once
// How the engine's own types stand in JSON: vectors as [x, y, z], rotations as
// [x, y, z, w], and references as the path from the top of the template down to
// the object: "Panel/Close", or "" for the top itself.

#include "engine/SceneObject.h"
#include "json/Json.h"

#include <type_traits>

namespace Engine {

// The object at the path below the top. Throws Json::Error if there is none.
SceneObject& ResolveReference(const Json::Value& path, SceneObject& top);
Json::Value WriteReference(const SceneObject& object);

} // namespace Engine

template <class T> struct Json::Codec<Engine::Handle<T>>
{
    static void Read(const Value& json, Engine::Handle<T>& into, const ReadOptions& options)
    {
        auto& object = Engine::ResolveReference(json, *static_cast<Engine::SceneObject*>(options.context));
        if constexpr (std::is_same_v<T, Engine::SceneObject>)
            into = &object;
        else if (T* component = object.Get<T>())
            into = component;
        else
            throw Error("the object has no such component");
    }

    static Value Write(const Engine::Handle<T>& reference, const WriteOptions&)
    {
        const T* target = reference.Get();
        if (!target)
            return nullptr;
        if constexpr (std::is_same_v<T, Engine::SceneObject>)
            return Engine::WriteReference(*target);
        else
            return Engine::WriteReference(target->Object());
    }

    // A reference into the tree that is being copied leads into the copy.
    static void Copy(const Engine::Handle<T>& from, Engine::Handle<T>& to, void* context)
    {
        to = from;
        const T* target = from.Get();
        if (!context || !target)
            return;
        const auto& copies = *static_cast<const Engine::Copies*>(context);
        if (const auto found = copies.find(target); found != copies.end())
            to = dynamic_cast<T*>(found->second);
    }
};

template <> struct Json::Codec<glm::vec3>
{
    static void Read(const Value& json, glm::vec3& into, const ReadOptions& options);
    static Value Write(const glm::vec3& vector, const WriteOptions& options);
};

template <> struct Json::Codec<glm::quat>
{
    static void Read(const Value& json, glm::quat& into, const ReadOptions& options);
    static Value Write(const glm::quat& rotation, const WriteOptions& options);
};
