#pragma once
// A part of the battle that is built on top of this folder: its stage, its actors or its HUD. The managers are the
// components of this kind on the battle's own object, in their order in the template "KrelGame". A battle also runs
// without managers.

#include "engine/scene/Component.h"

namespace Krel {

class KrelManager : public Engine::Component
{
public:
    // Managers are initialised one after the other, behind the loading screen. The simulation and both sides are there,
    // and the towers stand.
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
