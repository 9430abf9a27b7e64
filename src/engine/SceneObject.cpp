/*
 * Builds the tree of objects in a scene: each object owns its children and components, and
 * `parent` points back up. Whether an object is active or listens, and where it is in the world,
 * follows from the chain above it, so SetParent moves an object with Detach and Attach and then
 * refreshes the components below if their state changed. Destroy marks an object, silences its
 * subtree and queues it in the World instead of deleting it. Copying takes two passes that share a
 * map from originals to copies: CopyTree makes the objects and components, then CopyFields fills
 * them.
 */
#include "engine/SceneObject.h"

#include "engine/ComponentClass.h"
#include "engine/Log.h"
#include "engine/World.h"

#include <glm/gtc/quaternion.hpp>

namespace Engine {

namespace {

int lastId = 0;

// What has been scaled to nothing can't be scaled back.
glm::vec3 Unscale(const glm::vec3& value, const glm::vec3& scale)
{
    const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
    return {divide(value.x, scale.x), divide(value.y, scale.y), divide(value.z, scale.z)};
}

// Whether the object has this name, and those above it the names before it.
bool HasPath(const SceneObject* object, std::string_view path)
{
    if (!object)
        return path.empty(); // it began with a slash
    // Compares from the end: for "A/B" this object must be B and its parent A. "XB" doesn't match
    // B, as a slash has to come before the name.
    if (!path.ends_with(object->name))
        return false;
    path.remove_suffix(object->name.size());
    return path.empty() || (path.back() == '/' && HasPath(object->Parent(), path.substr(0, path.size() - 1)));
}

} // namespace

SceneObject::SceneObject(std::string name) : name(std::move(name)), id(++lastId) {}

SceneObject::~SceneObject()
{
    // None of them is to find another one that is half destroyed.
    EndLife();
    for (const auto& component : components)
        component->EndLife();
}

void SceneObject::SetActive(bool value)
{
    // The value is stored in any case, but below an inactive parent nothing changes in effect and
    // no refresh is due.
    if (std::exchange(active, value) != value && (!parent || parent->IsActive()))
        RefreshComponents();
}

bool SceneObject::IsActive() const
{
    const SceneObject* object = this;
    // Stops at the first inactive object or at the root. The root must be a scene, so a tree
    // outside of one is inactive whatever its flags.
    while (object->active && object->parent)
        object = object->parent;
    return object->active && object->isScene;
}

SceneObject* SceneObject::Parent() const
{
    return parent && !parent->isScene ? parent : nullptr;
}

std::vector<SceneObject*> SceneObject::Children() const
{
    std::vector<SceneObject*> list;
    list.reserve(children.size());
    for (const auto& child : children)
        list.push_back(child.get());
    return list;
}

bool SceneObject::IsBelow(const SceneObject& other) const
{
    // Starts with the object itself, which thus counts as below itself. SetParent relies on that
    // to refuse such a move.
    const SceneObject* object = this;
    while (object && object != &other)
        object = object->parent;
    return object;
}

SceneObject* SceneObject::Find(std::string_view path) const
{
    for (const auto& child : children) {
        if (path == child->name)
            return child.get();
        // The path is longer than the name here, since equality was ruled out, so the index is in
        // range. If the search below this child fails, a sibling of the same name gets its turn.
        if (path.starts_with(child->name) && path[child->name.size()] == '/')
            if (SceneObject* found = child->Find(path.substr(child->name.size() + 1)))
                return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindActive(std::string_view path) const
{
    for (const auto& child : children) {
        if (!child->active)
            continue;
        if (HasPath(child.get(), path))
            return child.get();
        if (SceneObject* found = child->FindActive(path))
            return found;
    }
    return nullptr;
}

void SceneObject::Attach(std::unique_ptr<SceneObject> child)
{
    child->parent = this;
    children.push_back(std::move(child));
    children.back()->RefreshListening();
}

std::unique_ptr<SceneObject> SceneObject::Detach()
{
    // Needs a parent. The index is looked up before the move empties the slot, as SiblingIndex
    // searches for this pointer.
    const auto place = parent->children.begin() + SiblingIndex();
    auto self = std::move(*place);
    parent->children.erase(place);
    parent = nullptr;
    return self;
}

void SceneObject::SetParent(SceneObject* newParent, Placement keep)
{
    SceneObject& target = newParent ? *newParent : World::Instance().top;
    if (&target == parent)
        return;
    // Below itself, the object would close a circle that nobody outside owns. Without a parent,
    // there is no owner to take it from.
    if (!parent || target.IsBelow(*this)) {
        LogError("{} can't be moved below {}", name, target.name);
        return;
    }
    // Read before the move, since all of these depend on the parent.
    const bool wasActive = IsActive();
    const bool wasDestroyed = !Listens();
    const glm::vec3 worldPosition = WorldPosition();
    const glm::quat worldRotation = WorldRotation();
    const glm::vec3 worldScale = WorldScale();

    target.Attach(Detach());
    if (keep == Placement::WORLD) {
        SetWorldPosition(worldPosition);
        SetWorldRotation(worldRotation);
        scale = Unscale(worldScale, target.WorldScale());
    }
    // The second case is an object taken out from below a destroyed one: it listens again, though
    // its activity may be the same.
    if (IsActive() != wasActive || (wasDestroyed && Listens()))
        RefreshComponents();
}

int SceneObject::SiblingIndex() const
{
    if (!parent)
        return 0;
    const auto& siblings = parent->children;
    const auto place =
        std::find_if(siblings.begin(), siblings.end(), [this](const auto& child) { return child.get() == this; });
    return static_cast<int>(place - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index)
{
    if (!parent)
        return;
    auto& siblings = parent->children;
    const auto from = siblings.begin() + SiblingIndex();
    const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    // In A B C D, B moves to 2 by rotating B C into C B, and D moves to 1 by rotating B C D into D
    // B C. The others keep their order.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

void SceneObject::DetachChildren()
{
    // Children returns a copy of the list, as SetParent changes the original during the loop.
    for (SceneObject* child : Children())
        child->SetParent(nullptr);
}

glm::vec3 SceneObject::WorldPosition() const
{
    glm::vec3 point = position;
    // Scales, turns and moves at each level: 1 along x, below an unturned parent at 10 with scale
    // 2, gives 10 + 2 * 1 = 12.
    for (const SceneObject* above = parent; above; above = above->parent)
        point = above->position + above->rotation * (above->scale * point);
    return point;
}

glm::quat SceneObject::WorldRotation() const
{
    return parent ? parent->WorldRotation() * rotation : rotation;
}

glm::vec3 SceneObject::WorldScale() const
{
    return parent ? parent->WorldScale() * scale : scale;
}

// The point as this object's children count it.
glm::vec3 SceneObject::FromWorld(const glm::vec3& point) const
{
    // Climbs to the root first, then undoes the steps of WorldPosition in reverse on the way back:
    // 12 becomes (12 - 10) / 2 = 1.
    const glm::vec3 outside = parent ? parent->FromWorld(point) : point;
    return Unscale(glm::inverse(rotation) * (outside - position), scale);
}

void SceneObject::SetWorldPosition(const glm::vec3& value)
{
    position = parent ? parent->FromWorld(value) : value;
}

void SceneObject::SetWorldRotation(const glm::quat& value)
{
    rotation = parent ? glm::inverse(parent->WorldRotation()) * value : value;
}

void SceneObject::Add(std::unique_ptr<Component> component)
{
    component->object = this;
    components.push_back(std::move(component));
    Component& added = *components.back();
    added.SetListening(Listens());
    added.Refresh();
}

int SceneObject::SendMessage(std::string_view method, const std::vector<std::type_index>& parameters,
                             void* const* arguments)
{
    int calls = 0;
    if (!IsActive())
        return calls;
    for (Component* component : GetAll<Component>()) {
        const ComponentClass* type = ComponentClass::Of(*component);
        const Json::Method* found = type ? type->type->Members().FindMethod(method) : nullptr;
        // Parameter types must match exactly. Listening is asked just before each call, so a
        // component that an earlier call has silenced is passed over.
        if (!found || found->parameters != parameters || !component->Listens())
            continue;
        component->Guard([&] { found->call(type->address(*component), arguments); });
        calls++;
    }
    return calls;
}

void SceneObject::Destroy()
{
    // A second call must not queue the object twice.
    if (std::exchange(destroyed, true))
        return;
    RefreshListening();
    World::Instance().doomedObjects.push_back(this);
}

// Whoever is taken out from below a destroyed object in the same frame lives on.
void SceneObject::RefreshListening()
{
    SetListening(!destroyed && (!parent || parent->Listens()));
    for (const auto& component : components)
        component->SetListening(Listens() && !component->destroyed);
    for (const auto& child : children)
        child->RefreshListening();
}

void SceneObject::RefreshComponents()
{
    // The hooks may change the tree, but nothing is deleted before the end of the frame.
    for (Component* component : GetAllBelow<Component>(Search::ALL))
        component->Refresh();
    // Asked after the hooks, which may have changed it. The test looks at the owner alone, so it
    // isn't limited to this subtree.
    if (!IsActive())
        World::Instance().StopRoutines([](const Component& owner) { return !owner.Object().IsActive(); });
}

// Only the objects and components; what they hold is copied once all are there.
std::unique_ptr<SceneObject> SceneObject::CopyTree(Copies& copies) const
{
    auto copy = std::make_unique<SceneObject>();
    copies[this] = copy.get();
    for (const auto& component : components) {
        const ComponentClass* type = ComponentClass::Of(*component);
        if (!type) {
            LogError("{} is copied without its {}, which isn't registered", name, component->ClassName());
            continue;
        }
        copy->Add(type->create());
        copies[component.get()] = copy->components.back().get();
    }
    for (const auto& child : children)
        copy->Attach(child->CopyTree(copies));
    return copy;
}

void SceneObject::CopyFields(Copies& copies) const
{
    // CopyTree must have entered this object in the map, or `at` throws.
    Json::Copy(*this, static_cast<SceneObject&>(*copies.at(this)), &copies);
    for (const auto& component : components) {
        const auto found = copies.find(component.get());
        // CopyTree left this component out because its class isn't registered.
        if (found == copies.end())
            continue;
        auto& copy = static_cast<Component&>(*found->second);
        const ComponentClass& type = *ComponentClass::Of(copy);
        copy.enabled = component->enabled;
        Json::CopyObject(type.address(*component), type.address(copy), *type.type, &copies);
    }
    for (const auto& child : children)
        child->CopyFields(copies);
}

} // namespace Engine
