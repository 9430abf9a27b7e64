/*
 * Builds a tree of objects from JSON in two passes and hands out copies of it. The first pass goes
 * down the tree, reads each object's own members, and creates and attaches its components with
 * only their enabled flag set. The second pass fills in the fields of those components, with the
 * root as context for their references.
 */
#include "engine/Template.h"

#include "engine/ComponentClass.h"
#include "engine/World.h"

namespace Engine {

namespace {

// What an object's description says of its components and children.
struct Node
{
    std::vector<Json::Value> components;
    std::vector<Json::Value> children;

    template <class F> static void Fields(F& f)
    {
        f("components", &Node::components);
        f("children", &Node::children);
    }
};

struct ComponentHead
{
    std::string typeName;
    bool enabled = true;

    template <class F> static void Fields(F& f)
    {
        f("type_name", &ComponentHead::typeName);
        f("enabled", &ComponentHead::enabled);
    }
};

} // namespace

// References may lead anywhere in the tree, so components are read once it is complete.
struct Template::Reader
{
    struct Pending
    {
        Component* component;
        const ComponentClass* type;
        Json::Value description;
    };
    // In the order of the tree, an object's components before those of its children. The pointers
    // stay valid while the tree lives, since moving a unique_ptr doesn't move the component it
    // owns.
    std::vector<Pending> pending;

    std::unique_ptr<SceneObject> ReadObject(const Json::Value& description)
    {
        auto object = std::make_unique<SceneObject>();
        Json::Read(description, *object);
        const auto node = Json::Read<Node>(description);
        for (const Json::Value& component : node.components)
            AddComponent(*object, component);
        for (const Json::Value& child : node.children)
            object->Attach(ReadObject(child));
        return object;
    }

    void AddComponent(SceneObject& object, const Json::Value& description)
    {
        const auto head = Json::Read<ComponentHead>(description);
        const ComponentClass* type = ComponentClass::Find(head.typeName);
        if (!type)
            throw Json::Error(fmt::format("{} has an unknown component \"{}\"", object.name, head.typeName));
        auto component = type->create();
        component->SetEnabled(head.enabled);
        // Has to come before the move below, which leaves the local pointer null.
        pending.push_back({component.get(), type, description});
        object.Add(std::move(component));
    }
};

Template::Template(const Json::Value& description)
{
    Reader reader;
    root = reader.ReadObject(description);
    // If a field can't be read, the exception leaves the constructor and the finished root is
    // freed with it.
    for (const auto& [component, type, fields] : reader.pending)
        Json::ReadInto(fields, type->address(*component), *type->type, {.context = root.get()});
}

SceneObject& Template::Instantiate(SceneObject* parent) const
{
    return World::Instance().Copy(*root, parent);
}

} // namespace Engine
