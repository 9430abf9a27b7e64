#pragma once
// A node of the scene: a name, a position in the tree and in space, and components.
//
//     SceneObject& panel = World::Instance().Create("Panel");
//     auto& button = panel.Add<Button>();   // its OnCreate and OnEnable have run
//     Panel* owner = button.Object().GetAbove<Panel>();
//
// An object lives until it or one above it is destroyed, or until the scene is left. Whoever keeps a reference across
// frames keeps a Handle. Axes and angles are those of engine/Math.h. Main thread only.

#include "engine/Math.h"
#include "engine/events/Message.h"
#include "engine/scene/Component.h"
#include "engine/scene/Handle.h"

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

// What stays the same when an object gets another parent.
enum class Placement
{
    LOCAL, // its position, rotation and scale relative to the parent
    WORLD, // its place in the world
};

// The objects and components of a copied tree, each with its copy.
using Copies = std::unordered_map<const Tracked*, Tracked*>;

class SceneObject final : public Tracked
{
public:
    std::string name;
    std::string tag;
    int layer = 0;
    bool keptAcrossScenes = false; // only counts on the root of a tree; never copied

    // Makes an object outside of the scene; World::Create makes objects in the scene.
    explicit SceneObject(std::string name = {});
    ~SceneObject() override;
    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    int Id() const { return id; } // positive, never used again in this run

    void SetActive(bool value);
    bool IsActiveSelf() const { return active; }
    bool IsActive() const { return activeInScene; } // whether this object and all above it are active
    bool IsInScene() const;                         // false for the objects of a template

    SceneObject* Parent() const;                // null for a root
    std::vector<SceneObject*> Children() const; // a copy, so that a loop over it may change the tree
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneObject& Child(int index) const { return *children[static_cast<size_t>(index)]; }
    void SetParent(SceneObject* newParent, Placement keep = Placement::WORLD);
    int SiblingIndex() const;
    void SetSiblingIndex(int index); // an index beyond the end means last
    void DestroyChildren();
    void SetLayerBelow(int value);                // sets the layer of this object and all below it
    std::string Path() const;                     // from its root on, for logs: "Hud/Panel/Close"
    bool IsBelow(const SceneObject& other) const; // whether this object is `other` or below it

    // Finds an object by its path below this one: "Panel/Close". It may be inactive.
    SceneObject* Find(std::string_view path) const;

    // Relative to the parent. A setter that changes something calls OnTransformChanged.
    const glm::vec3& Position() const { return position; }
    const glm::quat& Rotation() const { return rotation; }
    const glm::vec3& Scale() const { return scale; }
    glm::vec3 EulerAngles() const { return ToEuler(rotation); }
    void SetPosition(const glm::vec3& value);
    void SetRotation(const glm::quat& value);
    void SetScale(const glm::vec3& value);
    void SetEulerAngles(const glm::vec3& degrees) { SetRotation(FromEuler(degrees)); }

    glm::vec3 WorldPosition() const { return WorldMatrix()[3]; }
    glm::quat WorldRotation() const;
    glm::vec3 WorldScale() const; // only approximate if a turned object is below an unevenly scaled one
    void SetWorldPosition(const glm::vec3& value);
    void SetWorldRotation(const glm::quat& value);
    void SetWorldEulerAngles(const glm::vec3& degrees) { SetWorldRotation(FromEuler(degrees)); }
    void LookAt(const glm::vec3& worldPoint, const glm::vec3& up = {0, 1, 0});

    glm::vec3 Right() const { return WorldRotation() * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return WorldRotation() * glm::vec3(0, 1, 0); }
    glm::vec3 Forward() const { return WorldRotation() * glm::vec3(0, 0, 1); }

    // From this object's space to the world's. Only recomputed after a change here or above.
    const glm::mat4& WorldMatrix() const
    {
        if (worldIsStale)
            ComputeWorldMatrix();
        return worldMatrix;
    }
    glm::mat4 WorldToLocalMatrix() const; // gives 0 on an axis that is scaled to 0
    glm::vec3 ToWorld(const glm::vec3& point) const { return WorldMatrix() * glm::vec4(point, 1); }
    glm::vec3 ToLocal(const glm::vec3& worldPoint) const;

    // The same number for as long as the world matrix stays the same; never 0.
    uint32_t WorldVersion() const
    {
        WorldMatrix();
        return worldVersion;
    }

    template <class T> T& Add()
    {
        auto component = std::make_unique<T>();
        T& added = *component;
        Add(std::move(component));
        return added;
    }

    template <class T> T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }

    void Add(std::unique_ptr<Component> component);
    int ComponentCount() const { return static_cast<int>(components.size()); }
    Component& ComponentAt(int index) const { return *components[static_cast<size_t>(index)]; }

    // The first component that is a T, derived from T or implements T, or null.
    template <class T> T* Get() const
    {
        for (const auto& component : components)
            if (T* found = dynamic_cast<T*>(component.get()))
                return found;
        return nullptr;
    }

    // The first component of exactly this class; derived ones don't count.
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

    // Searches this object first, then all below it in the order of the tree.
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

    // Searches this object first, then its parent and so on.
    template <class T> T* GetAbove() const
    {
        for (const SceneObject* object = this; object; object = object->parent)
            if (T* found = object->Get<T>())
                return found;
        return nullptr;
    }

    // Calls the method of this name on each component that has it, unless the object is inactive. Returns how many
    // methods were called. engine/events/Message.h says which methods can be called.
    template <class... Arguments> int SendMessage(std::string_view method, Arguments... arguments)
    {
        return Deliver(MessageWith(method, arguments...).Get(), false);
    }

    // Like SendMessage, on this object and all active objects below it.
    template <class... Arguments> int BroadcastMessage(std::string_view method, Arguments... arguments)
    {
        return Deliver(MessageWith(method, arguments...).Get(), true);
    }

    // Ends this object and all below it at once. First all components get OnDisable, then all get OnDestroy. In both
    // hooks they can still find one another, and an object that they move out of the tree lives on. Afterwards no
    // handle, look-up or list of children leads to the ended objects. Only their memory stays until the end of the
    // frame.
    //
    // A loop that destroys objects must run over a copy of any list from which their OnDestroy removes them. A
    // template's objects can't be destroyed.
    void Destroy();

    // For reading and copying whole trees. Setting these members doesn't call any hooks.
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
    friend class Scenes;
    friend class Template;
    friend class TemplateReader;
    friend class World;

    void Attach(std::unique_ptr<SceneObject> child);
    std::unique_ptr<SceneObject> Detach();
    void Adopt(std::unique_ptr<Component> component);
    std::unique_ptr<Component> Release(const Component& component);
    int Deliver(const Message& message, bool alsoBelow);
    std::unique_ptr<SceneObject> Clone(Copies& copies) const;
    std::unique_ptr<SceneObject> CopyTree(Copies& copies) const;
    void CopyFields(Copies& copies) const;
    SceneObject* FindActive(std::string_view path) const;
    void Arrive();
    void RefreshFlags();
    void RefreshComponents();
    void Moved(TransformPart part);
    void MarkWorldStale();
    void ComputeWorldMatrix() const;
    void TellChildrenChanged();
    template <class Hook> void TellComponents(const Hook& hook);

    template <class T> void Collect(std::vector<T*>& found) const
    {
        for (const auto& component : components)
            if (T* match = dynamic_cast<T*>(component.get()))
                found.push_back(match);
    }

    // False if the visitor has returned false, which ends the search.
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
    glm::vec3 position{0, 0, 0};
    glm::quat rotation = NO_ROTATION;
    glm::vec3 scale{1, 1, 1};
    mutable glm::mat4 worldMatrix{1};
    mutable uint32_t worldVersion = 0;
    mutable bool worldIsStale = true; // if set, it is set in all objects below, too
    bool active = true;
    bool activeInScene = false;
    bool destroyed = false;
    bool isScene = false; // the invisible root of everything in the scene
    SceneObject* parent = nullptr;
    // These two come last, so that components can still read the other members when they are destroyed.
    std::vector<std::unique_ptr<Component>> components;
    std::vector<std::unique_ptr<SceneObject>> children;
};

} // namespace Engine
