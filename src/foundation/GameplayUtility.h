#pragma once
// Callbacks after some game time, on a component that can take them with it: they
// never run once that is destroyed or its object deactivated. Without a component
// a hidden object that outlives all scenes carries them. Main thread only.

#include "engine/Handle.h"
#include "engine/Routine.h"

#include <functional>

namespace Engine {
class Component;
class SceneObject;
} // namespace Engine

namespace Quax {

class GameplayUtility
{
public:
    // Makes the hidden object; further calls do nothing.
    static void Initialize();

    static Engine::RoutineHandle Delay(Engine::Component* host, double delaySeconds, std::function<void()> callback);
    static Engine::RoutineHandle Delay(Engine::Component* host, Engine::Wait wait, std::function<void()> callback);

    // Calls back once the objects are at most this far apart, or one of them is gone.
    static Engine::RoutineHandle WaitUntilNear(Engine::Component* host, Engine::SceneObject* source,
                                               Engine::SceneObject* target, float threshold,
                                               std::function<void()> callback);

private:
    static Engine::Component& HostOr(Engine::Component* host);

    static inline Engine::Handle<Engine::Component> proxy;
};

} // namespace Quax
