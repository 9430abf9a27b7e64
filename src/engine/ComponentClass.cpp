/*
 * Keeps a description of each registered component class and finds it by name or by a component's
 * type. Both look-ups return a pointer into the registry, or null for an unknown class.
 */
#include "engine/ComponentClass.h"

#include <boost/core/demangle.hpp>

#include <typeindex>
#include <unordered_map>

namespace Engine {

namespace {

struct Registry
{
    std::unordered_map<std::type_index, ComponentClass> classes;
    // Keys and pointers lead into the entries of the other map, which an unordered_map doesn't
    // move when it grows.
    std::unordered_map<std::string_view, const ComponentClass*> names;
};

// Filled before main, by whichever file comes first.
Registry& Registered()
{
    static Registry registry;
    return registry;
}

} // namespace

void ComponentClass::Register(const std::type_info& id, ComponentClass description)
{
    description.name = boost::core::demangle(id.name());
    // A type that is registered again keeps its first description. The name must be taken from the
    // stored entry, since the local one has been moved from.
    const ComponentClass& added = Registered().classes.emplace(id, std::move(description)).first->second;
    Registered().names.emplace(added.name, &added);
}

const ComponentClass* ComponentClass::Find(std::string_view name)
{
    const auto found = Registered().names.find(name);
    return found == Registered().names.end() ? nullptr : found->second;
}

const ComponentClass* ComponentClass::Of(const Component& component)
{
    const auto found = Registered().classes.find(component.Class());
    return found == Registered().classes.end() ? nullptr : &found->second;
}

} // namespace Engine
