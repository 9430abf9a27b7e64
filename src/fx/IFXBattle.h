#pragma once
// The interface through which effects use the battle. The battle registers it with the service registry for as long as
// it lasts. Without a battle, nothing that advances by ticks moves.

#include "engine/events/Listeners.h"
#include "foundation/ServiceLocator.h"

namespace Engine {
class SceneObject;
}

class IFXBattle
{
public:
    using TickUpdate = Engine::Listener<float>; // called with the length of a tick in seconds

    enum class Side
    {
        OWN,
        OTHER,
    };

    static IFXBattle* Existing() { return Tzor::Trevane::Services::ServiceLocator::Get<IFXBattle>(); }
    virtual ~IFXBattle() = default;

    virtual void RegisterTickUpdate(const TickUpdate& handler) = 0;
    virtual void UnregisterTickUpdate(const TickUpdate& handler) = 0;

    virtual bool IsFastUpdating() const = 0; // true while the battle catches up unseen
    virtual int TotalTicks() const = 0;

    // The king tower of this actor's side, or of the other side. Null if the object is no actor, or there is no such
    // tower.
    virtual Engine::SceneObject* KingTower(const Engine::SceneObject& actor, Side side) const = 0;
    virtual float SplashDiameter(const Engine::SceneObject& actor) const = 0; // in tiles; 0 if the object is no actor
};
