#include "engine/events/Message.h"

#include "engine/events/Event.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

namespace {

std::span<const Json::Method> MethodsOf(const Component& component)
{
    const ComponentClass* type = ComponentClass::Of(component);
    return type ? type->type->Members().methods : std::span<const Json::Method>();
}

const Json::Method* MethodFor(const Component& component, std::string_view name, std::span<const std::type_index> types)
{
    const Json::Method* plain = nullptr;
    for (const Json::Method& method : MethodsOf(component)) {
        if (method.name != name)
            continue;
        if (std::ranges::equal(method.parameters, types))
            return &method;
        if (method.parameters.empty())
            plain = &method;
    }
    return plain;
}

// An authored argument, read as the parameter of a method.
struct AuthoredArgument
{
    const Json::Method* method = nullptr; // null if no method can take the argument
    std::string text;
    alignas(8) char number[8] = {};

    AuthoredArgument(const Component& component, std::string_view name, const Json::Value& value)
    {
        // A text parameter can also take a number. So a method that takes the value's own type is tried first.
        for (const bool ofItsSort : {true, false})
            for (const Json::Method& candidate : MethodsOf(component))
                if (!method && candidate.name == name && candidate.scalar &&
                    (IsText(candidate) == value.is_string()) == ofItsSort)
                    TryFor(candidate, value);
    }

    static bool IsText(const Json::Method& candidate) { return candidate.parameters[0] == typeid(std::string); }
    void* PlaceFor(const Json::Method& candidate) { return IsText(candidate) ? static_cast<void*>(&text) : number; }

    void TryFor(const Json::Method& candidate, const Json::Value& value)
    {
        try {
            Json::ReadInto(value, PlaceFor(candidate), *candidate.scalar);
            method = &candidate;
        } catch (const Json::Error&) {
            // Perhaps another method of this name can take the argument.
        }
    }
};

} // namespace

bool Message::SendTo(Component& component) const
{
    if (!component.Listens())
        return false;
    const Json::Method* found = MethodFor(component, method, types);
    if (!found) {
        if (std::ranges::count(MethodsOf(component), method, &Json::Method::name) > 0)
            LogError("{} of {} takes other arguments", method, component.ClassName());
        return false;
    }
    component.Guard([&] { found->call(ComponentClass::Of(component)->address(component), arguments); });
    return true;
}

bool Binding::Call(Message values) const
{
    Component* component = target.Get();
    if (!component)
        return false;
    if (argument.is_null())
        return Message{method, values.types, values.arguments}.SendTo(*component);
    AuthoredArgument read(*component, method, argument);
    if (!read.method)
        return Message{method}.SendTo(*component);
    void* const address = read.PlaceFor(*read.method);
    return Message{method, read.method->parameters, &address}.SendTo(*component);
}

bool Binding::Fits(const Component& component, std::span<const std::type_index> valueTypes) const
{
    return argument.is_null() ? MethodFor(component, method, valueTypes)
                              : AuthoredArgument(component, method, argument).method;
}

} // namespace Engine
