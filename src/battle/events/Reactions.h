#pragma once
// A class reacts to the simulation's events by a table, which names the method for each event:
//
//     static constexpr Reaction<Tower> REACTIONS[] = {
//         {AIEventTypes::DEATH, &Tower::OnDeath},
//         {AIEventTypes::HEAL, &Tower::ShowHeal, ReactsWhen::SEEN},
//     };
//     React(*this, REACTIONS, event);
//
// To react to another event, add a method and a row.

#include "battle/clock/ActorManager.h"

namespace Krel {

enum class ReactsWhen
{
    ALWAYS,
    SEEN, // not while the battle catches up, when nothing is shown
};

template <class T> struct Reaction
{
    Tzor::Simulation::AIEventTypes type;
    void (T::*run)(const Tzor::Simulation::AIEvent&);
    ReactsWhen when = ReactsWhen::ALWAYS;
};

template <class T, size_t N>
void React(T& self, const Reaction<T> (&reactions)[N], const Tzor::Simulation::AIEvent& event)
{
    for (const Reaction<T>& reaction : reactions)
        if (reaction.type == event.eventType && (reaction.when == ReactsWhen::ALWAYS || !ActorManager::IsCatchingUp()))
            (self.*reaction.run)(event);
}

} // namespace Krel
