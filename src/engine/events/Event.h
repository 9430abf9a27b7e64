#pragma once
// A field of a component that calls what a template has bound to it, and then the listeners that code has added:
//
//     Event<> onClick;                                    // f("onClick", &Button::onClick);
//     button.onClick.Add({this, &Shop::OnBuy});
//
// In a template it holds one binding or a list of them:
//
//     "Close"                      the nearest component, from this object upward, that lists this method
//     "pages.ShowNext"             a method of the object or component "pages" (engine/scene/Template.h)
//     {"target": "pages", "method": "Show", "argument": 2}          the target may be left out
//
// An argument may be a number, flag, text or enumeration. Without one, the method gets the event's own values if it
// takes them. Copies of the component have the bindings, but not the added listeners. Main thread only.

#include "engine/events/Listeners.h"
#include "engine/events/Message.h"
#include "engine/scene/Component.h"
#include "json/Fields.h"

#include <vector>

namespace Engine {

struct Binding
{
    Handle<Component> target;
    std::string method;
    Json::Value argument; // null: none

    // Returns whether a method was called. The values are those of the event.
    bool Call(Message values = {}) const;

    // Whether the component lists a method that this binding could call.
    bool Fits(const Component& component, std::span<const std::type_index> valueTypes = {}) const;

    bool operator==(const Binding&) const = default;
};

template <class... Args> class Event
{
public:
    std::vector<Binding> authored;

    bool Add(const Listener<Args...>& listener) { return added.Add(listener); }
    bool Remove(const Listener<Args...>& listener) { return added.Remove(listener); }
    void RemoveAllOf(const Tracked* owner) { added.RemoveAllOf(owner); }
    void RemoveAdded() { added.Clear(); }
    bool IsEmpty() const { return authored.empty() && added.IsEmpty(); }

    // Calls the listeners that are there now. Any of them may change or destroy the event.
    void Call(Args... args)
    {
        if (authored.empty())
            return added.Call(args...);
        Listeners<Args...> listeners = added;
        MessageWith<std::decay_t<Args>...> values({}, args...);
        for (const Binding& binding : std::vector(authored))
            binding.Call(values.Get());
        listeners.Call(args...);
    }

    bool operator==(const Event& other) const { return authored == other.authored; }

private:
    Listeners<Args...> added;
};

} // namespace Engine
