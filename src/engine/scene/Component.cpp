/*
 * Moves a component through its life and keeps its routines and timed calls. Refresh is the
 * centre: it compares the state that the component should have with the one it has, and calls the
 * hooks for the difference. Destroy goes through it too, before the object hands the component
 * over to the World. Routines and timed calls are stored in the World, and the component keeps
 * handles to its routines so that it can stop them.
 */
#include "engine/scene/Component.h"

#include "engine/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/time/RoutineRun.h"

#include <boost/core/demangle.hpp>

namespace Engine {

std::string Component::ClassName() const
{
    return boost::core::demangle(Class().name());
}

void Component::LogFailure(const std::exception& error) const
{
    LogError("{} of {} failed: {}", ClassName(), object->name, error.what());
}

// Creates, enables or disables the component, as its own and its object's state now demand.
void Component::Refresh()
{
    // `enabled` isn't asked here, so a disabled component on an active object is created too.
    // `created` is set before the hook, or a SetEnabled within OnCreate would come back here and
    // create it twice.
    if (!created && object->IsActive() && Listens()) {
        created = true;
        RegisterInstance();
        Guard([this] { OnCreate(); });
    }
    if (!object->IsActive())
        StopRoutines();
    // The state is read only now, since OnCreate may have changed it.
    const bool wanted = created && enabled && object->IsActive() && Listens();
    if (wanted == active)
        return;
    if (wanted) {
        World::Instance().Activate(*this);
        Guard([this] { OnEnable(); });
    } else {
        World::Instance().Deactivate(*this);
        Guard([this] { OnDisable(); });
    }
}

void Component::SetEnabled(bool value)
{
    enabled = value;
    // Before the component has an object, the value is just stored for a later Refresh.
    if (object)
        Refresh();
}

void Component::OnFixedUpdate()
{
    World::Instance().order[place].hasFixedUpdate = false;
}

void Component::OnUpdate()
{
    World::Instance().order[place].hasUpdate = false;
}

void Component::OnLateUpdate()
{
    World::Instance().order[place].hasLateUpdate = false;
}

void Component::CallDestroyHook()
{
    StopRoutines();
    // Clearing the flag before the hook keeps OnDestroy from running twice if the hook leads back
    // here.
    if (std::exchange(created, false))
        Guard([this] { OnDestroy(); });
}

void Component::Destroy()
{
    if (destroyed || HasEnded())
        return;
    if (!object->IsInScene()) {
        LogError("{} of {} belongs to a template and can't be destroyed", ClassName(), object->name);
        return;
    }
    // Set before any hook runs, so that a Destroy called from OnDisable or OnDestroy returns at
    // once. Listening ends before Refresh, which then finds the component unwanted and calls
    // OnDisable if it was active.
    destroyed = true;
    SetListening(false);
    Refresh();
    CallDestroyHook();
    if (!HasEnded()) // a hook may have destroyed the whole object
        World::Instance().Bury(object->Release(*this));
}

RoutineHandle Component::StartRoutine(Routine routine)
{
    if (!object->IsActive() || !Listens()) {
        LogWarning("{} is inactive and can't start a routine", object->name);
        return {};
    }
    const auto run = std::make_shared<RoutineRun>(*this, std::move(routine));
    World::Instance().routines.push_back(run);
    std::erase_if(routines, [](const RoutineHandle& other) { return !other.IsRunning(); });
    // The handle is stored before the first step, so that StopRoutines also reaches a routine that
    // is still in that step. Handles of finished routines are dropped first, which keeps the list
    // from growing.
    routines.emplace_back(run);
    run->Resume();
    return RoutineHandle(run);
}

void Component::StopRoutines()
{
    // The list is emptied before the loop, so a call that starts or stops routines meanwhile can't
    // disturb the iteration.
    for (const RoutineHandle& routine : std::exchange(routines, {}))
        routine.Stop();
}

void Component::Repeat(Listener<> method, double delay, double interval)
{
    const Clock& clock = Clock::Instance();
    constexpr double SHORTEST = 0.001; // seconds; a much shorter interval might keep a frame from ending
    World::Instance().timed.push_back(
        {std::move(method), clock.GameTime() + delay, std::max(interval, SHORTEST), clock.FrameCount()});
}

void Component::CallAfter(double delay, Listener<> method)
{
    const Clock& clock = Clock::Instance();
    // An interval of 0 marks a single call; Repeat can't produce it, as it raises intervals to at
    // least 0.001.
    World::Instance().timed.push_back({std::move(method), clock.GameTime() + delay, 0, clock.FrameCount()});
}

void Component::StopTimedCalls()
{
    std::erase_if(World::Instance().timed, [this](const auto& call) { return call.method.Object() == this; });
}

void Component::StopRepeating(const Listener<>& method)
{
    std::erase_if(World::Instance().timed, [&](const auto& call) { return call.method == method; });
}

bool Component::IsRepeating(const Listener<>& method) const
{
    const auto& calls = World::Instance().timed;
    return std::any_of(calls.begin(), calls.end(), [&](const auto& call) { return call.method == method; });
}

} // namespace Engine
