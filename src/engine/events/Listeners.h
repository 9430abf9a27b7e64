#pragma once
// Callbacks with an identity: a method of an object. Two listeners made of the same object and method are equal, so one
// can be removed by a new one:
//
//     Listeners<int> onLevelUp;
//     onLevelUp.Add({this, &TopBar::OnLevelUp});
//     onLevelUp.Call(7);
//     onLevelUp.Remove({this, &TopBar::OnLevelUp});
//
// A function can stand in for the method; only copies of such a listener are equal:
//
//     onLevelUp.Add({this, [this](int level) { Show(level); }});
//
// The object derives from Tracked, as all components do; once it is destroyed, its listeners are no longer called, and
// are removed. Main thread only.

#include "engine/Log.h"
#include "engine/scene/Handle.h"

#include <algorithm>
#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <unordered_set>
#include <vector>

namespace Engine {

template <class... Args> class Listener
{
public:
    Listener() = default; // calls nobody

    template <class T, class Owner>
    requires std::derived_from<T, Owner> Listener(T* object, void (Owner::*method)(Args...))
        : target(std::make_shared<Method<Owner>>(object, method))
    {
    }

    // The function is called for as long as its owner lives.
    Listener(Tracked* owner, std::function<void(Args...)> function)
        : target(std::make_shared<Function>(owner, std::move(function)))
    {
    }

    // The listener's object, or null once it is gone.
    Tracked* Object() const { return target ? target->Object() : nullptr; }

    // Whether a call would reach the listener.
    bool IsAlive() const
    {
        const Tracked* object = Object();
        return object && object->Listens();
    }

    // Does nothing once the object is destroyed. What the method throws is logged, so that it can't keep the listeners
    // after it from being called.
    void Call(Args... args) const
    {
        if (!IsAlive())
            return;
        try {
            target->Call(args...);
        } catch (const std::exception& error) {
            LogError("a listener failed: {}", error.what());
        }
    }

    friend bool operator==(const Listener& a, const Listener& b)
    {
        return a.target == b.target || (a.target && b.target && a.target->Equals(*b.target));
    }

private:
    struct Target
    {
        virtual ~Target() = default;
        virtual Tracked* Object() const = 0;
        virtual void Call(Args... args) const = 0;
        virtual bool Equals(const Target& other) const = 0;
    };

    template <class T> struct Method final : Target
    {
        Method(T* object, void (T::*method)(Args...)) : object(object), method(method) {}

        Tracked* Object() const override { return object.Get(); }
        void Call(Args... args) const override { (object.Get()->*method)(args...); }

        bool Equals(const Target& other) const override
        {
            const auto* same = dynamic_cast<const Method*>(&other);
            return same && same->object == object && same->method == method;
        }

        Handle<T> object;
        void (T::*method)(Args...);
    };

    struct Function final : Target
    {
        Function(Tracked* owner, std::function<void(Args...)> function) : owner(owner), function(std::move(function)) {}

        Tracked* Object() const override { return owner.Get(); }
        void Call(Args... args) const override { function(args...); }
        bool Equals(const Target&) const override { return false; }

        Handle<Tracked> owner;
        std::function<void(Args...)> function;
    };

    std::shared_ptr<const Target> target;
};

template <class... Args> class Listeners
{
public:
    // False if an equal listener is there already, which then keeps its position.
    bool Add(const Listener<Args...>& listener)
    {
        State& own = Own();
        if (own.list.size() == own.list.capacity())
            own.DropDead();
        const bool isNewOwner = own.owners.insert(listener.Object()).second;
        if (!isNewOwner && std::ranges::find(own.list, listener) != own.list.end())
            return false;
        own.list.push_back(listener);
        return true;
    }

    bool Remove(const Listener<Args...>& listener) { return state && std::erase(Own().list, listener) > 0; }

    void RemoveAllOf(const Tracked* owner)
    {
        if (state)
            std::erase_if(Own().list, [owner](const auto& listener) { return listener.Object() == owner; });
    }

    void Clear() { state.reset(); }

    // Calls all listeners that are in the list now, in order. Listeners that are added meanwhile wait for the
    // next call, removed ones still get this call. A listener may destroy the list itself. Allocates nothing unless
    // a listener's object is gone.
    void Call(Args... args)
    {
        if (!state)
            return;
        if (std::ranges::any_of(state->list, IsDead))
            Own().DropDead();
        const std::shared_ptr<const State> snapshot = state;
        for (const auto& listener : snapshot->list)
            listener.Call(args...);
    }

    bool IsEmpty() const { return !state || std::ranges::none_of(state->list, &Listener<Args...>::IsAlive); }

private:
    static bool IsDead(const Listener<Args...>& listener) { return !listener.Object(); }

    struct State
    {
        std::vector<Listener<Args...>> list;
        std::unordered_set<const Tracked*> owners; // of all listeners, maybe also of removed ones; makes Add quick

        void DropDead()
        {
            std::erase_if(list, IsDead);
            if (owners.size() <= 2 * list.size())
                return;
            owners.clear();
            for (const auto& listener : list)
                owners.insert(listener.Object());
        }
    };

    // Returns the state for the caller to change. If a running Call still uses it, the list gets a copy first.
    State& Own()
    {
        if (state.use_count() != 1)
            state = state ? std::make_shared<State>(*state) : std::make_shared<State>();
        return *state;
    }

    std::shared_ptr<State> state;
};

} // namespace Engine
