#include "engine/scene/SceneObject.h"

#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

#include <glm/gtc/quaternion.hpp>

#include <atomic>

namespace Engine {

namespace {

std::atomic<int> lastId = 0;

// Divides by the scale. An axis that is scaled to nothing gives 0.
glm::vec3 Unscale(const glm::vec3& value, const glm::vec3& scale)
{
    const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
    return {divide(value.x, scale.x), divide(value.y, scale.y), divide(value.z, scale.z)};
}

// Whether the path ends with this object's name, before that its parent's name, and so on.
bool HasPath(const SceneObject* object, std::string_view path)
{
    if (!object)
        return path.empty(); // true: the path began with a slash, and all its names match
    if (!path.ends_with(object->name))
        return false;
    path.remove_suffix(object->name.size());
    return path.empty() || (path.back() == '/' && HasPath(object->Parent(), path.substr(0, path.size() - 1)));
}

} // namespace

SceneObject::SceneObject(std::string name) : name(std::move(name)), id(++lastId) {}

SceneObject::~SceneObject()
{
    // First ends the life of this object and of all its components, so that no component can find another that is half
    // destroyed.
    EndLife();
    for (const auto& component : components)
        component->EndLife();
}

// The loop uses an index, since a hook may add or destroy components.
template <class Hook> void SceneObject::TellComponents(const Hook& hook)
{
    for (size_t i = 0; i < components.size(); i++)
        if (Component* component = components[i].get(); component->Listens())
            component->Guard([&] { hook(*component); });
}

void SceneObject::TellChildrenChanged()
{
    TellComponents([](Component& component) { component.OnChildrenChanged(); });
}

void SceneObject::SetActive(bool value)
{
    if (std::exchange(active, value) == value || HasEnded() || !parent)
        return;
    if (parent->IsActive()) {
        RefreshFlags();
        RefreshComponents();
    }
    parent->TellChildrenChanged();
}

bool SceneObject::IsInScene() const
{
    return activeInScene || (parent && parent->IsInScene());
}

std::string SceneObject::Path() const
{
    return Parent() ? parent->Path() + "/" + name : name;
}

void SceneObject::SetLayerBelow(int value)
{
    layer = value;
    for (const auto& child : children)
        child->SetLayerBelow(value);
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
    children.back()->RefreshFlags();
    children.back()->MarkWorldStale();
}

std::unique_ptr<SceneObject> SceneObject::Detach()
{
    const auto place = parent->children.begin() + SiblingIndex();
    auto self = std::move(*place);
    parent->children.erase(place);
    parent = nullptr;
    return self;
}

void SceneObject::SetParent(SceneObject* newParent, Placement keep)
{
    SceneObject& target = newParent ? *newParent : World::Instance().top;
    if (&target == parent || HasEnded())
        return;
    if (target.HasEnded())
        return Destroy();
    if (!parent || target.IsBelow(*this) || target.IsInScene() != IsInScene()) {
        LogError("{} can't be moved below {}", name, target.name);
        return;
    }
    SceneObject& oldParent = *parent;
    const bool wasActive = IsActive();
    const bool wasEnding = !Listens();
    const glm::vec3 worldPosition = WorldPosition();
    const glm::quat worldRotation = WorldRotation();
    const glm::vec3 worldScale = WorldScale();

    target.Attach(Detach());
    for (Component* component : GetAllBelow<Component>(Search::ALL))
        if (component->Listens())
            component->Guard([component] { component->OnParentChanged(); });
    if (keep == Placement::WORLD) {
        SetWorldRotation(worldRotation);
        SetScale(Unscale(worldScale, target.WorldScale()));
        SetWorldPosition(worldPosition);
    }
    oldParent.TellChildrenChanged();
    target.TellChildrenChanged();
    if (IsActive() != wasActive || (wasEnding && Listens()))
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
    if (!parent || HasEnded())
        return;
    auto& siblings = parent->children;
    const auto from = siblings.begin() + SiblingIndex();
    const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    if (from != to)
        parent->TellChildrenChanged();
}

void SceneObject::DestroyChildren()
{
    for (SceneObject* child : Children())
        child->Destroy();
}

void SceneObject::SetPosition(const glm::vec3& value)
{
    if (std::exchange(position, value) != value)
        Moved(TransformPart::POSITION);
}

void SceneObject::SetRotation(const glm::quat& value)
{
    if (std::exchange(rotation, value) != value)
        Moved(TransformPart::ROTATION);
}

void SceneObject::SetScale(const glm::vec3& value)
{
    if (std::exchange(scale, value) != value)
        Moved(TransformPart::SCALE);
}

void SceneObject::Moved(TransformPart part)
{
    MarkWorldStale();
    TellComponents([part](Component& component) { component.OnTransformChanged(part); });
}

void SceneObject::MarkWorldStale()
{
    if (!std::exchange(worldIsStale, true))
        for (const auto& child : children)
            child->MarkWorldStale();
}

void SceneObject::ComputeWorldMatrix() const
{
    worldMatrix = Compose(position, rotation, scale);
    if (Parent())
        worldMatrix = Product(parent->WorldMatrix(), worldMatrix);
    worldIsStale = false;
    worldVersion = std::max(worldVersion + 1, 1u);
}

glm::mat4 SceneObject::WorldToLocalMatrix() const
{
    const glm::mat4 undoScale = Compose({0, 0, 0}, NO_ROTATION, Unscale({1, 1, 1}, scale));
    const glm::quat back = glm::inverse(rotation);
    const glm::mat4 local = undoScale * Compose(back * -position, back, {1, 1, 1});
    return Parent() ? local * parent->WorldToLocalMatrix() : local;
}

glm::quat SceneObject::WorldRotation() const
{
    return parent ? parent->WorldRotation() * rotation : rotation;
}

glm::vec3 SceneObject::WorldScale() const
{
    return parent ? parent->WorldScale() * scale : scale;
}

glm::vec3 SceneObject::ToLocal(const glm::vec3& worldPoint) const
{
    const glm::vec3 outside = parent ? parent->ToLocal(worldPoint) : worldPoint;
    return Unscale(glm::inverse(rotation) * (outside - position), scale);
}

void SceneObject::SetWorldPosition(const glm::vec3& value)
{
    SetPosition(parent ? parent->ToLocal(value) : value);
}

void SceneObject::SetWorldRotation(const glm::quat& value)
{
    SetRotation(parent ? glm::inverse(parent->WorldRotation()) * value : value);
}

void SceneObject::LookAt(const glm::vec3& worldPoint, const glm::vec3& up)
{
    if (const glm::vec3 direction = Normalized(worldPoint - WorldPosition()); direction != glm::vec3(0))
        SetWorldRotation(LookRotation(direction, up));
}

void SceneObject::Adopt(std::unique_ptr<Component> component)
{
    component->object = this;
    component->SetListening(Listens());
    components.push_back(std::move(component));
}

std::unique_ptr<Component> SceneObject::Release(const Component& component)
{
    const auto place = std::ranges::find(components, &component, &std::unique_ptr<Component>::get);
    auto released = std::move(*place);
    components.erase(place);
    return released;
}

void SceneObject::Add(std::unique_ptr<Component> component)
{
    Component& added = *component;
    Adopt(std::move(component));
    if (HasEnded())
        return World::Instance().Bury(Release(added));
    if (Listens() && IsInScene())
        added.Guard([&] { added.OnAttach(); });
    added.Refresh();
}

int SceneObject::Deliver(const Message& message, bool alsoBelow)
{
    int calls = 0;
    for (Component* component : alsoBelow ? GetAllBelow<Component>() : GetAll<Component>())
        calls += component->Object().IsActive() && message.SendTo(*component);
    return calls;
}

void SceneObject::Destroy()
{
    if (destroyed)
        return;
    if (IsInScene())
        World::Instance().Destroy({this});
    else
        LogError("{} belongs to a template and can't be destroyed", name);
}

// Calls the first hooks of the components in a new tree.
void SceneObject::Arrive()
{
    for (Component* component : GetAllBelow<Component>(Search::ALL))
        if (component->Listens())
            component->Guard([component] { component->OnAttach(); });
    parent->TellChildrenChanged();
    RefreshComponents();
}

// Recomputes what depends on the objects above, for this object and all below it.
void SceneObject::RefreshFlags()
{
    activeInScene = isScene || (active && parent && parent->activeInScene);
    SetListening(!destroyed && (!parent || parent->Listens()));
    for (const auto& component : components)
        component->SetListening(Listens() && !component->destroyed);
    for (const auto& child : children)
        child->RefreshFlags();
}

void SceneObject::RefreshComponents()
{
    // The hooks may change the tree, but nothing is freed before the end of the frame.
    for (Component* component : GetAllBelow<Component>(Search::ALL))
        component->Refresh();
}

std::unique_ptr<SceneObject> SceneObject::Clone(Copies& copies) const
{
    auto copy = CopyTree(copies);
    CopyFields(copies);
    return copy;
}

// Copies the objects and components without their fields. CopyFields needs all copies, since fields refer to them.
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
        copy->Adopt(type->create());
        copies[component.get()] = copy->components.back().get();
    }
    for (const auto& child : children)
        copy->children.emplace_back(child->CopyTree(copies))->parent = copy.get();
    return copy;
}

void SceneObject::CopyFields(Copies& copies) const
{
    Json::Copy(*this, static_cast<SceneObject&>(*copies.at(this)), &copies);
    for (const auto& component : components) {
        const auto found = copies.find(component.get());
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
