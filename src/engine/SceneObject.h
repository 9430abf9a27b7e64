#pragma once
// A node of the scene: a name, a place in the tree and in space, and components.
//
//     SceneObject& panel = World::Instance().Create("Panel");
//     auto& button = panel.Add<Button>();   // its OnCreate and OnEnable have run
//     Panel* owner = button.Object().GetAbove<Panel>();
//
// An object lives until it or one above it is destroyed, or until the scene is
// left. Destroying takes effect at the end of the frame: until then the object
// stays where it is and can be read, but gets no update, message or input any
// more. Who keeps a reference across frames keeps a Handle. Main thread only.

#include "engine/Component.h"
#include "engine/Handle.h"

#include <glm/ext/quaternion_float.hpp>
#include <glm/vec3.hpp>

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>
#include <vector>

namespace Engine {

enum class Search
{
    ACTIVE, // skips objects that are inactive, and what is below them
    ALL,
};

enum class Placement
{
    LOCAL, // as numbers, so that the object moves with its new parent
    WORLD, // as seen
};

// The objects and components of a tree, and what stands for each in the copy.
using Copies = std::unordered_map<const Tracked*, Tracked*>;

class SceneObject final : public Tracked
{
public:
    std::string name;
    std::string tag;
    int layer = 0;
    bool keptAcrossScenes = false; // counts on the root of a tree; never copied

    // Relative to the parent.
    glm::vec3 position{0, 0, 0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1, 1, 1};

    explicit SceneObject(std::string name = {}); // outside of the scene; World::Create makes those within
    ~SceneObject() override;
    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    int Id() const { return id; } // positive, never used again in this run

    void SetActive(bool value);
    bool IsActiveSelf() const { return active; }
    bool IsActive() const; // this and all above it

    SceneObject* Parent() const;                // null for a root
    std::vector<SceneObject*> Children() const; // a copy, so that a loop over it may change the tree
    void SetParent(SceneObject* newParent, Placement keep = Placement::WORLD);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);              // beyond the end: last
    void DetachChildren();                        // at once; they go on as roots
    bool IsBelow(const SceneObject& other) const; // or the same

    // By its path below this object: "Panel/Close". Also inactive ones.
    SceneObject* Find(std::string_view path) const;

    glm::vec3 WorldPosition() const;
    glm::quat WorldRotation() const;
    glm::vec3 WorldScale() const; // only approximate if turned within an uneven scale
    void SetWorldPosition(const glm::vec3& value);
    void SetWorldRotation(const glm::quat& value);

    template <class T> T& Add()
    {
        auto component = std::make_unique<T>();
        T& added = *component;
        Add(std::move(component));
        return added;
    }

    // The first component that is a T, derived from T or implements T, or null.
    template <class T> T* Get() const
    {
        for (const auto& component : components)
            if (T* found = dynamic_cast<T*>(component.get()))
                return found;
        return nullptr;
    }

    // The first of exactly this class.
    template <class T> T* GetExact() const
    {
        for (const auto& component : components)
            if (component->Class() == typeid(T))
                return static_cast<T*>(component.get());
        return nullptr;
    }

    template <class T> std::vector<T*> GetAll() const
    {
        std::vector<T*> found;
        Collect(found);
        return found;
    }

    // This object first, then all below it in the order of the tree.
    template <class T> std::vector<T*> GetAllBelow(Search search = Search::ACTIVE) const
    {
        std::vector<T*> found;
        Visit(search, [&](const SceneObject& object) {
            object.Collect(found);
            return true;
        });
        return found;
    }

    template <class T> T* GetBelow(Search search = Search::ACTIVE) const
    {
        T* found = nullptr;
        Visit(search, [&](const SceneObject& object) { return !(found = object.Get<T>()); });
        return found;
    }

    // This object first, then its parent and so on.
    template <class T> T* GetAbove() const
    {
        for (const SceneObject* object = this; object; object = object->parent)
            if (T* found = object->Get<T>())
                return found;
        return nullptr;
    }

    // Calls the method of this name on every component here that lists one with
    // exactly these parameters. Returns how many did.
    template <class... Arguments> int SendMessage(std::string_view method, Arguments... arguments)
    {
        void* addresses[] = {&arguments..., nullptr};
        return SendMessage(method, {typeid(Arguments)...}, addresses);
    }

    void Destroy();

    template <class F> static void Fields(F& f)
    {
        f("name", &SceneObject::name);
        f("tag", &SceneObject::tag);
        f("layer", &SceneObject::layer);
        f("active", &SceneObject::active);
        f("position", &SceneObject::position);
        f("rotation", &SceneObject::rotation);
        f("scale", &SceneObject::scale);
    }

private:
    friend class Component;
    friend class Template;
    friend class World;

    void Add(std::unique_ptr<Component> component);
    void Attach(std::unique_ptr<SceneObject> child);
    std::unique_ptr<SceneObject> Detach();
    int SendMessage(std::string_view method, const std::vector<std::type_index>& parameters, void* const* arguments);
    std::unique_ptr<SceneObject> CopyTree(Copies& copies) const;
    void CopyFields(Copies& copies) const;
    SceneObject* FindActive(std::string_view path) const;
    void RefreshComponents();
    void RefreshListening();
    glm::vec3 FromWorld(const glm::vec3& point) const;

    template <class T> void Collect(std::vector<T*>& found) const
    {
        for (const auto& component : components)
            if (T* match = dynamic_cast<T*>(component.get()))
                found.push_back(match);
    }

    // False once the visitor has answered false.
    template <class Visitor> bool Visit(Search search, const Visitor& visitor) const
    {
        if (search == Search::ACTIVE && !active)
            return true;
        if (!visitor(*this))
            return false;
        return std::all_of(children.begin(), children.end(),
                           [&](const auto& child) { return child->Visit(search, visitor); });
    }

    const int id;
    bool active = true;
    bool destroyed = false;
    bool isScene = false; // the invisible top of all that is in the scene
    SceneObject* parent = nullptr;
    // Last, so that they can still read the rest when they are destroyed.
    std::vector<std::unique_ptr<Component>> components;
    std::vector<std::unique_ptr<SceneObject>> children;
};

} // namespace Engine
