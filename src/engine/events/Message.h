#pragma once
// A call of a method by its name, as SendMessage, authored events and clip events make it. It reaches the methods that
// a registered component lists with f.Method.
//
// Of several methods of one name, the one with exactly the arguments' types is called, else one without parameters. Any
// text counts as a std::string.

#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeindex>

namespace Engine {

class Component;

// A message refers to its arguments, so it must not be kept.
struct Message
{
    std::string_view method;
    std::span<const std::type_index> types;
    void* const* arguments = nullptr;

    // Returns whether a method was called. If a method has the name but other parameters, that is logged.
    bool SendTo(Component& component) const;
};

// Holds the arguments of a message.
template <class... Arguments> class MessageWith
{
public:
    explicit MessageWith(std::string_view method, const Arguments&... arguments) : method(method), values(arguments...)
    {
    }

    static std::span<const std::type_index> Types()
    {
        static const std::type_index types[] = {typeid(Stored<Arguments>)..., typeid(void)};
        return {types, sizeof...(Arguments)};
    }

    Message Get()
    {
        std::apply([&, i = 0](auto&... value) mutable { ((addresses[i++] = &value), ...); }, values);
        return {method, Types(), addresses};
    }

private:
    template <class T> using Stored = std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, T>;

    std::string_view method;
    std::tuple<Stored<Arguments>...> values;
    void* addresses[sizeof...(Arguments) + 1] = {};
};

} // namespace Engine
