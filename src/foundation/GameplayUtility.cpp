/*
 * Runs callbacks as routines on a component. Each public call picks its host through HostOr, which
 * falls back to the hidden object, and then starts one of the two coroutines above the class's
 * methods.
 */
#include "foundation/GameplayUtility.h"

#include "engine/World.h"

#include <glm/geometric.hpp>

#include <utility>

namespace Quax {

namespace {

// The parameters are taken by value because the coroutine outlives the call that starts it;
// references could dangle after the first wait.
Engine::Routine CallAfter(Engine::Wait wait, std::function<void()> callback)
{
    co_await wait;
    if (callback)
        callback();
}

Engine::Routine CallWhenNear(Engine::Handle<Engine::SceneObject> source, Engine::Handle<Engine::SceneObject> target,
                             float threshold, std::function<void()> callback)
{
    // The handles are tested again in every frame before Get is used, since either object can go
    // between two frames. A null object gives an empty handle, so the callback then comes without
    // waiting for a distance.
    while (source && target && glm::distance(source.Get()->WorldPosition(), target.Get()->WorldPosition()) > threshold)
        co_await Engine::NextFrame();
    if (callback)
        callback();
}

} // namespace

void GameplayUtility::Initialize()
{
    if (proxy)
        return;
    Engine::SceneObject& object = Engine::World::Instance().Create("GameplayUtilProxy");
    object.keptAcrossScenes = true;
    proxy = &object.Add<Engine::Component>();
}

Engine::Component& GameplayUtility::HostOr(Engine::Component* host)
{
    // Without a host the hidden object is made on demand, so callers needn't call Initialize
    // first.
    if (host)
        return *host;
    Initialize();
    return *proxy.Get();
}

Engine::RoutineHandle GameplayUtility::Delay(Engine::Component* host, double delaySeconds,
                                             std::function<void()> callback)
{
    return Delay(host, Engine::Seconds(delaySeconds), std::move(callback));
}

Engine::RoutineHandle GameplayUtility::Delay(Engine::Component* host, Engine::Wait wait, std::function<void()> callback)
{
    return HostOr(host).StartRoutine(CallAfter(std::move(wait), std::move(callback)));
}

Engine::RoutineHandle GameplayUtility::WaitUntilNear(Engine::Component* host, Engine::SceneObject* source,
                                                     Engine::SceneObject* target, float threshold,
                                                     std::function<void()> callback)
{
    return HostOr(host).StartRoutine(CallWhenNear(source, target, threshold, std::move(callback)));
}

} // namespace Quax
