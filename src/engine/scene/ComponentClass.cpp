/*
 * Keeps the list of component classes and finds them by full name, by the end of a name or by a
 * component's type. Register fills two maps, one by type that owns the descriptions and one by
 * short name that points into it. Matching narrows the search by short name and then compares the
 * namespaces.
 */
#include "engine/scene/ComponentClass.h"

#include "json/Find.h"

#include <boost/core/demangle.hpp>

#include <map>
#include <typeindex>
#include <unordered_map>

namespace Engine {

namespace {

// The second map holds views and pointers into the first. They survive its growth because an
// unordered_map doesn't move its elements, but an entry must not be erased or renamed.
struct Registry
{
    std::unordered_map<std::type_index, ComponentClass> classes;
    std::multimap<std::string_view, const ComponentClass*> byShortName;
};

// Classes are registered by static objects, before main begins. The first of them creates the registry.
Registry& Registered()
{
    static Registry registry;
    return registry;
}

// The search for a colon ends at the first '<', so that namespaces in template arguments don't
// count: "A::Box<B::C>" gives "Box<B::C>".
std::string_view WithoutNamespaces(std::string_view name)
{
    const size_t colon = name.rfind(':', name.find('<'));
    return colon == std::string_view::npos ? name : name.substr(colon + 1);
}

std::vector<const ComponentClass*> SortedByName(std::vector<const ComponentClass*> classes)
{
    std::ranges::sort(classes, {}, &ComponentClass::name);
    return classes;
}

} // namespace

void ComponentClass::Register(const std::type_info& id, ComponentClass description)
{
    description.name = boost::core::demangle(id.name());
    // A type registered again keeps its first description. The short name is taken from the stored
    // entry, since a view of the parameter would dangle.
    if (const auto [place, isNew] = Registered().classes.emplace(id, std::move(description)); isNew)
        Registered().byShortName.emplace(place->second.ShortName(), &place->second);
}

std::string_view ComponentClass::ShortName() const
{
    return WithoutNamespaces(name);
}

std::vector<const ComponentClass*> ComponentClass::Matching(std::string_view name)
{
    std::vector<const ComponentClass*> found;
    for (auto [entry, end] = Registered().byShortName.equal_range(WithoutNamespaces(name)); entry != end; ++entry) {
        const std::string& full = entry->second->name;
        if (full == name)
            return {entry->second};
        // The name must begin right after a colon: "UI::Chest" matches "Krel::UI::Chest", but
        // "I::Chest" doesn't. Equal names have returned above, so `full` is longer here and the
        // index can't wrap around.
        if (full.ends_with(name) && full[full.size() - name.size() - 1] == ':')
            found.push_back(entry->second);
    }
    return SortedByName(std::move(found));
}

std::vector<const ComponentClass*> ComponentClass::All()
{
    std::vector<const ComponentClass*> all;
    for (const auto& entry : Registered().classes)
        all.push_back(&entry.second);
    return SortedByName(std::move(all));
}

const ComponentClass* ComponentClass::Find(std::string_view name)
{
    const auto found = Matching(name);
    return found.size() == 1 ? found[0] : nullptr;
}

const ComponentClass* ComponentClass::Of(const Component& component)
{
    return Json::FindValue(Registered().classes, component.Class());
}

} // namespace Engine
