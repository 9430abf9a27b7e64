#pragma once
// A part of the battle that lies above this folder: its stage, its actors, its HUD. The managers are the components of
// this kind on the battle's own object, in their order in the template "KrelGame". A battle runs without any.

#include "engine/Component.h"

namespace Krel {

class KrelManager : public Engine::Component
{
public:
    // One after the other, behind the loading screen. The simulation and both sides are there, and the towers stand.
    virtual Engine::Routine Init() { co_return; }

    // The battle leaves its intro once all managers say so.
    virtual bool IntroFinished() const { return true; }

    // At the end the result is reported after the first of these, and BATTLE_END is posted after the second.
    virtual Engine::Routine ShowMatchOver() { co_return; }
    virtual Engine::Routine FinishOutro() { co_return; }

    // Last manager first, while the simulation is still there.
    virtual void OnCleanUp(bool /*redirectAfterCleanUp*/) {}
};

} // namespace Krel
