#pragma once
// Sends messages to one scene object and all below it, or to all objects that listen for the message's name. Arguments
// taken by reference let a listener answer:
//
//     Messenger<bool&>::AddListener(settings, "GetIsMusicMuted", {this, &Settings::GetIsMusicMuted});
//     bool muted = false;
//     Messenger<bool&>::Broadcast(&settings, "GetIsMusicMuted", muted);
//
// All listeners of one message have the same parameters. Other parameters throw std::logic_error, since they are a
// mistake in the program; so does removing a listener from an object that has none for the message. What a listener
// throws is logged. Listeners end with their object. Main thread only.

#include "engine/events/Listeners.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

namespace Tzor::Trevane {

class MessengerInternal
{
protected:
    struct Key
    {
        uint32_t event; // first, so that the keys of one event are neighbours in the sorted table
        int object;
        auto operator<=>(const Key&) const = default;
    };

    struct List
    {
        virtual ~List() = default;
        virtual bool HasLiving() const = 0;
    };

    enum class Misuse
    {
        ADD,
        REMOVE,
        BROADCAST,
    };

    static uint32_t Hash(std::string_view eventName);

    // Null if nobody listens.
    static List* Find(Key key);
    static void Insert(Key key, std::unique_ptr<List> list);
    static void Erase(Key key);
    static std::vector<List*> FindAll(uint32_t event);

    [[noreturn]] static void FailUnknown(uint32_t event);
    [[noreturn]] static void FailSignature(Misuse misuse, uint32_t event, const List& present, const List& wanted);

private:
    static std::map<Key, std::unique_ptr<List>>& Registry();
};

template <class... Args> class Messenger : MessengerInternal
{
public:
    using Callback = Engine::Listener<Args...>;

    // A listener that is added twice is called twice.
    static void AddListener(const Engine::SceneObject& object, std::string_view eventName, const Callback& callback)
    {
        const Key key{Hash(eventName), object.Id()};
        if (List* list = Find(key))
            return Cast(*list, Misuse::ADD, key.event).callbacks.push_back(callback);
        auto list = std::make_unique<Typed>();
        list->callbacks.push_back(callback);
        Insert(key, std::move(list));
    }

    static void RemoveListener(const Engine::SceneObject& object, std::string_view eventName, const Callback& callback)
    {
        const Key key{Hash(eventName), object.Id()};
        List* list = Find(key);
        if (!list)
            FailUnknown(key.event);
        auto& callbacks = Cast(*list, Misuse::REMOVE, key.event).callbacks;
        if (const auto last = std::find(callbacks.rbegin(), callbacks.rend(), callback); last != callbacks.rend())
            callbacks.erase(std::next(last).base());
        if (callbacks.empty())
            Erase(key);
    }

    // Returns whether the object itself had listeners. Does nothing for an object that was destroyed.
    static bool Broadcast(Engine::SceneObject* object, std::string_view eventName, Args... args, bool ignoreChildren)
    {
        return Send(object, Hash(eventName), ignoreChildren, args...);
    }
    static bool Broadcast(Engine::SceneObject* object, std::string_view eventName, Args... args)
    {
        return Send(object, Hash(eventName), false, args...);
    }

    // Calls each listener once if it is a method of an enabled component. Returns whether there were any.
    static bool BroadcastToAllListeners(std::string_view eventName, Args... args)
    {
        const uint32_t event = Hash(eventName);
        std::vector<Callback> reached;
        for (List* list : FindAll(event))
            for (const Callback& callback : Cast(*list, Misuse::BROADCAST, event).callbacks) {
                const auto* component = dynamic_cast<const Engine::Component*>(callback.Object());
                if (component && component->IsEnabled() && callback.IsAlive() &&
                    std::find(reached.begin(), reached.end(), callback) == reached.end())
                    reached.push_back(callback);
            }
        for (const Callback& callback : reached)
            callback.Call(args...);
        return !reached.empty();
    }

private:
    struct Typed : List
    {
        std::vector<Callback> callbacks;

        bool HasLiving() const override
        {
            return std::any_of(callbacks.begin(), callbacks.end(),
                               [](const Callback& callback) { return callback.Object() != nullptr; });
        }
    };

    static Typed& Cast(List& list, Misuse misuse, uint32_t event)
    {
        if (auto* typed = dynamic_cast<Typed*>(&list))
            return *typed;
        FailSignature(misuse, event, list, Typed());
    }

    static bool Send(Engine::SceneObject* object, uint32_t event, bool ignoreChildren, Args&... args)
    {
        if (!object || !object->Listens())
            return false;
        List* list = Find({event, object->Id()});
        if (list)
            for (const auto callbacks = Cast(*list, Misuse::BROADCAST, event).callbacks;
                 const Callback& callback : callbacks)
                callback.Call(args...);
        if (!ignoreChildren)
            for (Engine::SceneObject* child : object->Children())
                Send(child, event, false, args...);
        return list != nullptr;
    }
};

} // namespace Tzor::Trevane
