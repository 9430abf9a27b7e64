#pragma once
// The properties that clips and tweens can drive, by name. Each folder registers the properties of its components next
// to their code, by a variable that is never read:
//
//     static const AnimatedProperties<Image> animated = {
//         {"fill", &Image::FillAmount, &Image::SetFillAmount},
//         {"sprite", &Image::GetSprite, &Image::SetSprite},
//     };
//
// A value is a float, bool, vector, Color or AssetRef; getter and setter may also be free functions whose first
// parameter is the component. Several classes may have a property with the same name and type. If an object has more
// than one of these components, the one with the highest priority is driven.
//
// Every object has "active", "position", "scale", "rotation" (Euler angles, or one number about z), "orientation" (a
// quaternion) and "offset", which moves it away from wherever layout or code has put it. The properties of objects on a
// canvas are in canvas/CanvasProperties.cpp.

#include "engine/Asset.h"
#include "engine/scene/SceneObject.h"

#include <functional>

namespace Engine {

struct AnimatedProperty
{
    enum class Sort
    {
        NUMBERS,
        FLAG, // jumps from key to key, as assets do
        COLOR,
        ANGLES,
        QUATERNION,
        ASSET,
    };

    std::string_view name;
    Sort sort = Sort::NUMBERS;
    int size = 1; // how many numbers the value has
    int priority = 0;
    std::string_view assetKind;

    Tracked* (*find)(SceneObject&) = nullptr; // finds the target of the functions below, or null
    std::function<glm::vec4(Tracked&)> get;
    std::function<void(Tracked&, const glm::vec4&)> set;
    std::function<void(Tracked&, const std::shared_ptr<Asset>&)> setAsset;

    static void Register(AnimatedProperty property);
    static const AnimatedProperty* Named(std::string_view name); // any property of that name, or null
    static std::vector<std::string_view> Names();

    // The property of this name that the object has, with its target; both null if it has none.
    static std::pair<const AnimatedProperty*, Tracked*> Of(SceneObject& object, std::string_view name);
};

// A property's value as four numbers.
struct AnimatedValue : glm::vec4
{
    AnimatedValue(float value) : glm::vec4(value) {}
    AnimatedValue(const glm::vec2& value) : glm::vec4(value, 0, 0) {}
    AnimatedValue(const glm::vec3& value) : glm::vec4(value, 0) {}
    AnimatedValue(const glm::vec4& value) : glm::vec4(value) {}
    AnimatedValue(const glm::quat& value) : glm::vec4(value.x, value.y, value.z, value.w) {}
    AnimatedValue(const Color& value) : glm::vec4(value.Rgba()) {}

    template <class T> static T As(const glm::vec4& value)
    {
        if constexpr (std::is_same_v<T, bool>)
            return value.x >= 0.5f;
        else if constexpr (std::is_same_v<T, float>)
            return value.x;
        else if constexpr (std::is_same_v<T, Color>)
            return Color::From(value);
        else if constexpr (std::is_same_v<T, glm::quat>)
            return {value.w, value.x, value.y, value.z};
        else
            return T(value);
    }
};

template <class Owner> class AnimatedProperties
{
public:
    struct Options
    {
        int priority = 0;
        bool addsOwner = false; // an object that lacks the component gets one
        bool isAngles = false;
    };

    struct Entry : AnimatedProperty
    {
        template <class Getter, class Setter>
        Entry(std::string_view propertyName, Getter getter, Setter setter, Options options = {})
        {
            using T = std::decay_t<std::invoke_result_t<Getter, Owner&>>;
            name = propertyName;
            priority = options.priority;
            find = options.addsOwner ? &Find<true> : &Find<false>;
            if constexpr (std::is_base_of_v<AnyAssetRef, T>) {
                using Class = std::remove_pointer_t<decltype(T().Get())>;
                sort = Sort::ASSET;
                assetKind = Class::KIND;
                setAsset = [setter](Tracked& target, const std::shared_ptr<Asset>& asset) {
                    std::invoke(setter, static_cast<Owner&>(target), T(std::dynamic_pointer_cast<Class>(asset)));
                };
            } else {
                sort = options.isAngles ? Sort::ANGLES : SORT_OF<T>;
                size = std::max<int>(1, sizeof(T) / sizeof(float));
                get = [getter](Tracked& target) {
                    return glm::vec4(AnimatedValue(std::invoke(getter, static_cast<Owner&>(target))));
                };
                set = [setter](Tracked& target, const glm::vec4& value) {
                    std::invoke(setter, static_cast<Owner&>(target), AnimatedValue::As<T>(value));
                };
            }
        }
    };

    AnimatedProperties(std::initializer_list<Entry> entries)
    {
        for (const Entry& entry : entries)
            AnimatedProperty::Register(entry);
    }

private:
    using Sort = AnimatedProperty::Sort;

    template <class T>
    static constexpr Sort SORT_OF = std::is_same_v<T, bool>        ? Sort::FLAG
                                    : std::is_same_v<T, Color>     ? Sort::COLOR
                                    : std::is_same_v<T, glm::quat> ? Sort::QUATERNION
                                                                   : Sort::NUMBERS;

    template <bool Adds> static Tracked* Find(SceneObject& object)
    {
        if constexpr (std::is_same_v<Owner, SceneObject>)
            return &object;
        else if constexpr (Adds && std::is_default_constructible_v<Owner>)
            return &object.GetOrAdd<Owner>();
        else
            return object.Get<Owner>();
    }
};

} // namespace Engine
