#pragma once
// Describes the classes of components while the program runs. The .cpp file of a class registers it by a variable that
// nobody uses:
//
//     static const Engine::ComponentClasses<Chest, ChestLid> classes;
//
// Templates name a class by the end of its full name, long enough to differ from all other classes: "Chest",
// "UI::Chest" or "Krel::UI::Chest".

#include "engine/events/Event.h"
#include "engine/scene/Codecs.h"
#include "json/TypeInfo.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

namespace Engine {

struct ComponentClass
{
    std::string name;
    const Json::TypeInfo* type;
    std::unique_ptr<Component> (*create)();
    void* (*address)(Component&); // the address from which the offsets in Fields count

    std::string_view ShortName() const; // without namespaces

    static void Register(const std::type_info& id, ComponentClass description);

    // All classes whose full name ends with `name`, sorted. If `name` is the full name of a class, only that class.
    static std::vector<const ComponentClass*> Matching(std::string_view name);
    static std::vector<const ComponentClass*> All();

    // Null if no class has this name, or several have.
    static const ComponentClass* Find(std::string_view name);
    static const ComponentClass* Of(const Component& component);
};

template <class... Classes> struct ComponentClasses
{
    ComponentClasses() { (Register<Classes>(), ...); }

private:
    template <class T> static void Register()
    {
        ComponentClass::Register(
            typeid(T), {.name = {},
                        .type = &Json::TypeOf<T>(),
                        .create = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
                        .address = [](Component& component) -> void* { return static_cast<T*>(&component); }});
    }
};

} // namespace Engine
