#pragma once
// Finds members and methods by names that are known only while the program runs. Only what a type lists in its Fields
// (json/Fields.h) can be found, so no static members. For other games; this game asks Json::TypeInfo itself.
//
//     ReflectionWrapper(player).GetValue<int>("deck.cost");
//     ReflectionWrapper(button).Call("SetText", std::string("Buy"));

#include "engine/scene/Component.h"
#include "json/Json.h"

#include <memory>
#include <stdexcept>

namespace Tzor::Trevane {

// Points to an object of any type with Fields, and is valid as long as the object.
class ReflectionWrapper
{
public:
    template <class T> explicit ReflectionWrapper(T& instance) : ReflectionWrapper(&instance, Json::TypeOf<T>()) {}
    explicit ReflectionWrapper(Engine::Component& component); // finds the members of the component's actual class

    // Makes a component by the name that its class has in templates; null if there is no such class.
    static std::unique_ptr<Engine::Component> ConstructInstance(std::string_view className);

    // The path "deck.cost" leads to the member `cost` of the member `deck`. If no member has exactly this name, one
    // that differs only in letter case is taken. GetValue and SetField throw if there is none or it has another type.
    template <class T> T& GetValue(std::string_view path) const { return Find(path).As<T>(); }
    template <class T> void SetField(std::string_view name, T value) const { GetValue<T>(name) = std::move(value); }

    // Calls the first method of this name that takes exactly these arguments, and drops its result. Throws if there is
    // none.
    template <class... Arguments> void Call(std::string_view name, Arguments... arguments) const
    {
        for (const Json::Method& method : Members().methods)
            if (method.name == name && method.Call(object, arguments...))
                return;
        throw std::invalid_argument("Method not found: " + std::string(name));
    }

    // Null if no member has this type.
    template <class T> T* GetFirstValueOfType() const
    {
        for (const Json::Field& field : Members().fields)
            if (field.type == &Json::TypeOf<T>())
                return static_cast<T*>(field.In(object));
        return nullptr;
    }

private:
    ReflectionWrapper(void* object, const Json::TypeInfo& type) : object(object), type(&type) {}

    ReflectionWrapper Find(std::string_view path) const;
    const Json::MemberList& Members() const; // empty if the value isn't a record

    template <class T> T& As() const
    {
        if (type != &Json::TypeOf<T>())
            throw std::invalid_argument("The value is of another type");
        return *static_cast<T*>(object);
    }

    void* object;
    const Json::TypeInfo* type;
};

namespace ReflectionUtility {

// Null if no member has this type.
template <class T, class Source> T* GetFirstValueOfType(Source& source)
{
    return ReflectionWrapper(source).template GetFirstValueOfType<T>();
}

// These throw as ReflectionWrapper::GetValue does. The second one returns an element of a list, and also throws if the
// list is too short.
template <class T, class Source> T& GetValue(Source& source, std::string_view name)
{
    return ReflectionWrapper(source).template GetValue<T>(name);
}

template <class T, class Source> T& GetValue(Source& source, std::string_view name, size_t index)
{
    return GetValue<std::vector<T>>(source, name).at(index);
}

// The value as a T, by the rules for reading a member of that type: "7" becomes 7. Throws Json::Error.
template <class T> T ConvertToType(const Json::Value& input)
{
    return Json::Read<T>(input);
}

} // namespace ReflectionUtility

} // namespace Tzor::Trevane
