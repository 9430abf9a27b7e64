/*
 * Runs the scene frame by frame and holds its objects under an invisible top object. Step calls
 * the phases in a fixed order, and among them the hooks of the components, the repeating calls and
 * the routines. A component gets an entry in a list when it becomes active, and the entry is only
 * blanked when it stops, so that hooks may change the scene during a loop. Destroying is put off
 * too: what is doomed waits in lists until DestroyDoomed runs, at the end of Step or with the
 * world.
 */
#include "engine/World.h"

#include "engine/Clock.h"
#include "engine/ComponentClass.h"
#include "engine/Log.h"
#include "engine/RoutineRun.h"

#include <algorithm>
#include <cassert>

namespace Engine {

namespace {

World* instance = nullptr;

} // namespace

// Worlds may nest: a new one takes over as the instance and gives the place back when it ends, so
// they have to end in the reverse order of their making.
World::World() : previous(std::exchange(instance, this))
{
    top.isScene = true;
}

// Takes down kept roots as well. The instance is switched back last, so that the last hooks can
// still reach this world through Instance().
World::~World()
{
    for (SceneObject* root : Roots())
        root->Destroy();
    DestroyDoomed();
    StopRoutines([](const Component&) { return true; });
    top.children.clear(); // made by the last hooks
    instance = previous;
}

World& World::Instance()
{
    assert(instance);
    return *instance;
}

SceneObject& World::Create(std::string name, SceneObject* parent)
{
    SceneObject& above = parent ? *parent : top;
    above.Attach(std::make_unique<SceneObject>(std::move(name)));
    return *above.children.back();
}

SceneObject& World::Copy(const SceneObject& original, SceneObject* parent)
{
    // Two passes: CopyTree makes the objects and notes in the map what stands for each original,
    // then CopyFields works with the complete map. Components are refreshed only after that, when
    // their fields are filled and the tree has its place.
    Copies copies;
    auto tree = original.CopyTree(copies);
    original.CopyFields(copies);

    SceneObject& above = parent ? *parent : top;
    SceneObject& copy = *tree;
    above.Attach(std::move(tree));
    copy.RefreshComponents();
    return copy;
}

SceneObject* World::Find(std::string_view path) const
{
    return top.FindActive(path);
}

void World::LeaveScene()
{
    // Only roots are asked, so the flag has no effect on an object further down.
    for (SceneObject* root : Roots())
        if (!root->keptAcrossScenes)
            root->Destroy();
}

void World::Step()
{
    Clock& clock = Clock::Instance();
    clock.BeginFrame();
    At(FramePhase::PLATFORM_EVENTS).Call();
    At(FramePhase::POINTER_EVENTS).Call();
    At(FramePhase::QUEUED_WORK).Call();

    // Called again after the updates, so that components which became active during them have
    // started before OnLateUpdate.
    CallStartHooks();
    At(FramePhase::LAYOUT).Call();

    constexpr double RoundingError = 1e-6;
    // What is left over counts towards the next frame. If FixedStep were 0.02, a frame of 0.05
    // would run two steps and carry 0.01 over. The tolerance lets a step run that falls short by
    // rounding alone; the tiny negative rest evens out later.
    for (fixedTime += clock.FrameTime(); fixedTime > FixedStep - RoundingError; fixedTime -= FixedStep) {
        Update(&Component::OnFixedUpdate);
        ResumeRoutines(RoutineStep::FIXED_STEP);
    }

    Update(&Component::OnUpdate);
    CallRepeating();
    ResumeRoutines(RoutineStep::UPDATE);
    CallStartHooks();

    At(FramePhase::ANIMATION).Call();
    Update(&Component::OnLateUpdate);
    At(FramePhase::PARTICLES).Call();
    At(FramePhase::LAYOUT).Call();
    At(FramePhase::CAMERAS).Call();
    At(FramePhase::GUI).Call();

    ResumeRoutines(RoutineStep::END_OF_FRAME);
    DestroyDoomed();
}

void World::SetPaused(bool paused)
{
    ForEachActive([paused](Component& component) { component.OnPause(paused); });
}

void World::Quit()
{
    if (!std::exchange(quitting, true))
        ForEachActive([](Component& component) { component.OnQuit(); });
}

void World::Activate(Component& component)
{
    component.active = true;
    // The index of its entry, by which Deactivate finds it without a search.
    component.place = active.size();
    active.push_back(&component);
    if (!component.started)
        starting.push_back(&component);
}

// Removing the entry would shift the places of all behind it. DestroyDoomed closes the gaps later.
void World::Deactivate(Component& component)
{
    component.active = false;
    active[component.place] = nullptr; // a loop may be under way
}

void World::ForEachActive(const std::function<void(Component&)>& work)
{
    // Those who become active meanwhile wait for the next time, or one that
    // switches itself off and on would keep the loop going for ever.
    for (std::size_t i = 0, count = active.size(); i < count; i++)
        if (Component* component = active[i]; component && component->Listens())
            component->Guard([&] { work(*component); });
}

// Leaves out components whose OnStart is still to come, such as those that became active during
// this very loop.
void World::Update(void (Component::*hook)())
{
    ForEachActive([hook](Component& component) {
        if (component.started)
            (component.*hook)();
    });
}

void World::CallStartHooks()
{
    // The size is read anew each time, so a component that OnStart brings in is started in the
    // same pass.
    for (std::size_t i = 0; i < starting.size(); i++) {
        Component* component = starting[i].Get();
        // The flag is set last in the condition: a component that is inactive by now stays
        // unstarted, and Activate queues it again. One that is queued twice starts once.
        if (component && component->active && component->Listens() && !std::exchange(component->started, true))
            component->Guard([component] { component->OnStart(); });
    }
    starting.clear();
}

void World::CallRepeating()
{
    const Clock& clock = Clock::Instance();
    const auto isDue = [&clock](const RepeatingCall& call) {
        return clock.HasReached(call.due) && call.since != clock.FrameCount();
    };
    std::erase_if(repeating, [](const RepeatingCall& call) { return !call.method.Object(); });

    // Always the earliest, so that calls of different intervals keep their order in time.
    while (true) {
        RepeatingCall* next = nullptr;
        for (RepeatingCall& call : repeating)
            if (isDue(call) && (!next || call.due < next->due))
                next = &call;
        if (!next)
            return;
        // With A due at 1.0 and every 0.4, and B due at 1.2 and every 0.6, a frame at 1.7 calls A,
        // B, A; both are then due at 1.8. The loop ends only if intervals are positive.
        next->due += next->interval;
        const Listener<> method = next->method; // the list may change meanwhile
        method.Call();
    }
}

// Ended runs are erased after the loop, so that indexes hold during it. The copied shared_ptr
// keeps a run alive even if the list grows meanwhile.
void World::ResumeRoutines(RoutineStep step)
{
    // Those who are started meanwhile have run to their first wait already.
    for (std::size_t i = 0, count = routines.size(); i < count; i++)
        std::shared_ptr(routines[i])->ResumeIfDue(step);
    std::erase_if(routines, [](const auto& run) { return run->HasEnded(); });
}

// A routine whose owner is gone is stopped whatever the condition says. Stopped runs stay listed
// until ResumeRoutines clears them out.
void World::StopRoutines(const std::function<bool(const Component&)>& condition)
{
    for (std::size_t i = 0; i < routines.size(); i++) {
        const auto run = routines[i];
        if (const Component* owner = run->Owner(); !run->HasEnded() && (!owner || condition(*owner)))
            run->Stop();
    }
}

void World::DestroyDoomed()
{
    // The last hooks may destroy further objects.
    while (!doomedComponents.empty() || !doomedObjects.empty()) {
        StopRoutines([](const Component& owner) { return !owner.Listens(); });
        // Taking the list away first lets hooks add to a fresh one, which the next round handles.
        // A handle is null if its component went with an earlier one.
        for (const auto& handle : std::exchange(doomedComponents, {})) {
            if (Component* component = handle.Get()) {
                CallLastHooks({component});
                component->EndLife();
                std::erase_if(component->object->components, [=](const auto& own) { return own.get() == component; });
            }
        }
        for (const auto& handle : std::exchange(doomedObjects, {})) {
            if (SceneObject* object = handle.Get()) {
                // The last hooks may bring further objects in, as a pool does that takes back what it lent.
                const auto isCreated = [](const Component* component) { return component->created; };
                // Collects anew after each round, until no component below is left whose OnDestroy
                // is due.
                for (auto all = object->GetAllBelow<Component>(Search::ALL); std::ranges::any_of(all, isCreated);
                     all = object->GetAllBelow<Component>(Search::ALL))
                    CallLastHooks(all);
                // The returned owner is dropped at once, which deletes the whole tree.
                object->Detach();
            }
        }
    }
    // Must not happen during a loop over the list, since places change: of A, null, C, the last
    // moves from 2 to 1.
    std::erase(active, nullptr);
    for (std::size_t i = 0; i < active.size(); i++)
        active[i]->place = i;
}

void World::CallLastHooks(const std::vector<Component*>& components)
{
    // All are disabled before the first OnDestroy runs. Clearing the created flag keeps that hook
    // from running twice.
    for (Component* component : components)
        component->Refresh(); // disables it, since it is destroyed
    for (Component* component : components)
        if (!component->Listens() && std::exchange(component->created, false)) // unless a hook has saved it
            component->Guard([component] { component->OnDestroy(); });
}

} // namespace Engine
