#pragma once
// The battle's own event bus, on which the battle tells the HUD what happened without knowing the HUD. (The manager of
// timed events, data/events/EventManager.h, has the same short name.) A listener subscribes to exactly one class of
// event (battle/events/BattleEvents.h):
//
//     EventManager::Instance().RegisterListener<KrelGameEvent>({this, &Scoreboard::OnGameEvent});
//
// Made at its first use and gone with the scene; in OnDestroy use Existing(). Listeners of a destroyed object are
// removed automatically, and an exception in one is logged, so that the others are still called. Main thread only.

#include "engine/events/Listeners.h"
#include "engine/scene/Singleton.h"

#include <map>
#include <typeindex>

namespace Krel {

class EventManager : public Engine::LazySingleton<EventManager>
{
public:
    template <class T> using EventDelegate = Engine::Listener<const T&>;

    // A listener that is already registered keeps its position, and stays a lasting or a one-time listener as before.
    template <class T> void RegisterListener(const EventDelegate<T>& listener) { ChainOf<T>().Add(listener, false); }
    template <class T> void RegisterOneTimeListener(const EventDelegate<T>& listener)
    {
        ChainOf<T>().Add(listener, true);
    }

    template <class T> void UnRegisterListener(const EventDelegate<T>& listener)
    {
        std::erase_if(ChainOf<T>().entries, [&](const auto& entry) { return entry.listener == listener; });
    }

    template <class T> bool IsRegistered(const EventDelegate<T>& listener) { return ChainOf<T>().Has(listener); }
    void ClearAll() { chains.clear(); }

    // Calls the listeners that are registered now, in order, before it returns. A listener may post further events.
    template <class T> void Post(const T& event)
    {
        auto& entries = ChainOf<T>().entries;
        const auto called = entries;
        std::erase_if(entries, [](const auto& entry) { return entry.isOneTime || !entry.listener.Object(); });
        for (const auto& entry : called)
            entry.listener.Call(event);
    }

private:
    template <class T> struct Chain
    {
        struct Entry
        {
            EventDelegate<T> listener;
            bool isOneTime;
        };
        std::vector<Entry> entries;

        bool Has(const EventDelegate<T>& listener) const
        {
            return std::ranges::find(entries, listener, &Entry::listener) != entries.end();
        }
        void Add(const EventDelegate<T>& listener, bool isOneTime)
        {
            if (!Has(listener))
                entries.push_back({listener, isOneTime});
        }
    };

    template <class T> Chain<T>& ChainOf()
    {
        std::shared_ptr<void>& chain = chains[typeid(T)];
        if (!chain)
            chain = std::make_shared<Chain<T>>();
        return *static_cast<Chain<T>*>(chain.get());
    }

    std::map<std::type_index, std::shared_ptr<void>> chains;
};

} // namespace Krel
