#pragma once
// Callbacks with an identity: a method of an object. Two listeners made of the
// same object and method are equal, so one can be removed by a new one:
//
//     Listeners<int> onLevelUp;
//     onLevelUp.Add({this, &TopBar::OnLevelUp});
//     onLevelUp.Call(7);
//     onLevelUp.Remove({this, &TopBar::OnLevelUp});
//
// The object derives from Tracked, as all components do; once it is destroyed,
// its listeners are no longer called and drop out. Main thread only.

#include "engine/Handle.h"
#include "engine/Log.h"

#include <algorithm>
#include <concepts>
#include <exception>
#include <memory>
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

    // The object, or null once it is gone.
    Tracked* Object() const { return target ? target->Object() : nullptr; }

    // Whether a call would arrive.
    bool IsAlive() const
    {
        const Tracked* object = Object();
        return object && object->Listens();
    }

    // Does nothing once the object is destroyed. What the method throws is logged,
    // so that it can't keep the listeners after it from being called.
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

    std::shared_ptr<const Target> target;
};

template <class... Args> class Listeners
{
public:
    // False if an equal one is there already; it keeps its place.
    bool Add(const Listener<Args...>& listener)
    {
        DropDead();
        if (std::find(list.begin(), list.end(), listener) != list.end())
            return false;
        list.push_back(listener);
        return true;
    }

    bool Remove(const Listener<Args...>& listener)
    {
        const auto found = std::find(list.begin(), list.end(), listener);
        if (found == list.end())
            return false;
        list.erase(found);
        return true;
    }

    // Calls everybody who is in the list now, in order: those who are added
    // meanwhile wait for the next call, those who are removed still hear this
    // one. The list itself may be destroyed by a listener.
    void Call(Args... args)
    {
        DropDead();
        const auto snapshot = list;
        for (const auto& listener : snapshot)
            listener.Call(args...);
    }

    bool IsEmpty() const
    {
        return std::none_of(list.begin(), list.end(), [](const auto& listener) { return listener.IsAlive(); });
    }

private:
    void DropDead()
    {
        std::erase_if(list, [](const auto& listener) { return !listener.Object(); });
    }

    std::vector<Listener<Args...>> list;
};

} // namespace Engine
