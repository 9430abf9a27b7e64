#pragma once
// The base of the components that show a battle, such as its stage, its actors and its HUD. They are on KrelGame's
// object, and are called in the order in which the template "KrelGame" lists them. A battle also runs without them.

#include "engine/scene/Component.h"

namespace Krel {

class KrelManager : public Engine::Component
{
public:
    // Managers are initialised one after the other, behind the loading screen. KrelGame already has its simulation and
    // both players. The towers stand too, except in a match that is watched live.
    virtual Engine::Routine Init() { co_return; }

    // The battle leaves its intro once IntroFinished is true for all managers.
    virtual bool IntroFinished() const { return true; }

    // When the match ends, the result is reported after ShowMatchOver, and BATTLE_END is posted after FinishOutro.
    virtual Engine::Routine ShowMatchOver() { co_return; }
    virtual Engine::Routine FinishOutro() { co_return; }

    // Managers are cleaned up in reverse order, while the simulation is still there.
    virtual void OnCleanUp(bool /*redirectAfterCleanUp*/) {}
};

} // namespace Krel
