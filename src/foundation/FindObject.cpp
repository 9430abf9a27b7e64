/*
 * Searches the scene tree depth first, with an optional cache of earlier finds, and sets layers
 * down the same tree. The cache holds handles rather than pointers, so an object that has gone
 * leads to a new search.
 */
#include "foundation/FindObject.h"

#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "engine/scene/World.h"

#include <fmt/format.h>

#include <unordered_map>

namespace Tzor::Trevane::Utils {

namespace {

std::unordered_map<std::string, Engine::Handle<Engine::SceneObject>> cacheLookedup;

Engine::SceneObject* FindBelow(std::string_view name, Engine::SceneObject& object, bool findInactive)
{
    // An inactive object ends the search of its whole branch, so an active child below it isn't
    // found either.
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

Engine::SceneObject* FindGameObject(std::string_view name, Engine::SceneObject* container, bool findInactive,
                                    bool useCache)
{
    if (!container)
        return Engine::World::Instance().Find(name);

    // The container's id keeps equal names in different containers apart: "Icon" below object 12
    // has the key "12:Icon".
    const std::string key = useCache ? fmt::format("{}:{}", container->Id(), name) : std::string();
    if (useCache)
        if (const auto cached = cacheLookedup.find(key); cached != cacheLookedup.end())
            if (Engine::SceneObject* living = cached->second.Get())
                return living;

    Engine::SceneObject* found =
        findInactive || container->IsActive() ? FindBelow(name, *container, findInactive) : nullptr;
    // A failed search isn't remembered, so an object that is added later can still be found.
    if (found && useCache)
        cacheLookedup[key] = found;
    return found;
}

void PurgeFindCache()
{
    cacheLookedup.clear();
}

void SetLayer(Engine::SceneObject& object, int layer, bool includeChildren)
{
    object.layer = layer;
    if (includeChildren)
        for (Engine::SceneObject* child : object.Children())
            SetLayer(*child, layer, true);
}

std::string GetOperatingSystem()
{
    const std::string text = Engine::Port<Engine::Device>::Get().OperatingSystem();
    // "Name 13 / details" becomes "Name 13"; without the separator, find returns npos and substr
    // keeps the whole text.
    return text.substr(0, text.find(" / "));
}

} // namespace Tzor::Trevane::Utils
