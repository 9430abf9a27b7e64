#pragma once
// Lets a screen fetch what it shows at most once a minute. The screen has one as a member:
//
//     void OnEnable() override
//     {
//         gate.Restart(*this);
//         if (gate.Pass())
//             Fetch();
//     }
//
// The gate is open at first. It opens again after each full minute for which its owner has been active without a break.

#include "engine/scene/Component.h"

namespace Krel::UI {

class RefreshGate
{
public:
    static constexpr double SECONDS = 60;

    void Restart(Engine::Component& owner);              // counts from 0, until the owner's object is deactivated
    bool Pass() { return std::exchange(isOpen, false); } // returns whether it was open, and closes it
    void Open() { isOpen = true; }                       // for when something has changed, or the fetch has failed

    // For what can change often while the screen is open. Opens the gate, and calls the owner's method after some
    // seconds, once for all changes until then.
    template <class T> void OpenAndRefreshSoon(Engine::Component& owner, void (T::*refresh)())
    {
        constexpr double PATIENCE = 2; // seconds
        Open();
        if (!owner.IsRepeating(refresh))
            owner.CallAfter(PATIENCE, refresh);
    }

private:
    Engine::Routine Count();

    Engine::RoutineHandle counting;
    bool isOpen = true;
};

} // namespace Krel::UI
