#include "animation/AnimatedProperty.h"

#include "engine/scene/ComponentClass.h"
#include "json/Find.h"

#include <list>
#include <set>

namespace Engine {

namespace {

// Sorted by priority, the highest first.
std::list<AnimatedProperty>& RegisteredProperties()
{
    static std::list<AnimatedProperty> properties;
    return properties;
}

// Remembers where layout or code has put its object, while clips move it away from there.
class AnimatedOffset : public Component
{
public:
    glm::vec3 Offset() const { return offset; }

    void SetOffset(const glm::vec3& value)
    {
        // On a canvas, the window's size changes an object's position, but not the one that is measured from its
        // anchors.
        auto [place, target] = AnimatedProperty::Of(Object(), "anchoredPosition");
        if (!place)
            std::tie(place, target) = AnimatedProperty::Of(Object(), "position");

        // If other code has moved the object along an axis, its home on this axis moves there.
        const glm::vec3 now(place->get(*target));
        home = glm::mix(now, home, glm::equal(now, written));
        offset = value;
        place->set(*target, glm::vec4(home + offset, 0));
        written = glm::vec3(place->get(*target));
    }

    template <class F> static void Fields(F& f)
    {
        f.Unserialised(&AnimatedOffset::home);
        f.Unserialised(&AnimatedOffset::offset);
        f.Unserialised(&AnimatedOffset::written);
    }

private:
    glm::vec3 home{0};
    glm::vec3 offset{0};
    glm::vec3 written{0};
};

const ComponentClasses<AnimatedOffset> offsetClass;

const AnimatedProperties<AnimatedOffset> offsetProperty = {
    {"offset", &AnimatedOffset::Offset, &AnimatedOffset::SetOffset, {.addsOwner = true}},
};

const AnimatedProperties<SceneObject> objectProperties = {
    {"active", &SceneObject::IsActiveSelf, &SceneObject::SetActive},
    {"position", &SceneObject::Position, &SceneObject::SetPosition},
    {"rotation", &SceneObject::EulerAngles, &SceneObject::SetEulerAngles, {.isAngles = true}},
    {"orientation", &SceneObject::Rotation, &SceneObject::SetRotation},
    {"scale", &SceneObject::Scale, &SceneObject::SetScale},
};

} // namespace

void AnimatedProperty::Register(AnimatedProperty property)
{
    auto& all = RegisteredProperties();
    const auto place = std::ranges::find_if(all, [&](const auto& other) { return other.priority < property.priority; });
    all.insert(place, std::move(property));
}

const AnimatedProperty* AnimatedProperty::Named(std::string_view name)
{
    return Json::FindRow(RegisteredProperties(), name, &AnimatedProperty::name);
}

std::vector<std::string_view> AnimatedProperty::Names()
{
    std::set<std::string_view> names;
    for (const AnimatedProperty& property : RegisteredProperties())
        names.insert(property.name);
    return {names.begin(), names.end()};
}

std::pair<const AnimatedProperty*, Tracked*> AnimatedProperty::Of(SceneObject& object, std::string_view name)
{
    for (const AnimatedProperty& property : RegisteredProperties())
        if (Tracked* target = property.name == name ? property.find(object) : nullptr)
            return {&property, target};
    return {};
}

} // namespace Engine
