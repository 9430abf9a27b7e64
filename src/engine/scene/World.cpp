#include "engine/scene/World.h"

#include "engine/Log.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "engine/time/RoutineRun.h"

#include <algorithm>
#include <cassert>

namespace Engine {

namespace {

World* instance = nullptr;

} // namespace

World::World() : previous(std::exchange(instance, this))
{
    top.isScene = true;
    top.RefreshFlags();
}

World::~World()
{
    // OnDisable and OnDestroy may create further objects. The limit keeps them from doing so for ever.
    for (int round = 0; round < 8 && !top.children.empty(); round++)
        Destroy(Roots());
    for (const auto& run : std::exchange(routines, {}))
        run->Stop();
    FreeBuried();
    top.children.clear();
    systems.clear();
    instance = previous;
}

World& World::Instance()
{
    assert(instance);
    return *instance;
}

World* World::Existing()
{
    return instance;
}

SceneObject& World::Create(std::string name, SceneObject* parent)
{
    return Enter(std::make_unique<SceneObject>(std::move(name)), parent);
}

SceneObject& World::Copy(const SceneObject& original, SceneObject* parent)
{
    Copies copies;
    return Enter(original.Clone(copies), parent);
}

SceneObject& World::Enter(std::unique_ptr<SceneObject> tree, SceneObject* parent)
{
    SceneObject& above = parent ? *parent : top;
    SceneObject& object = *tree;
    if (above.HasEnded()) {
        Bury(std::move(tree));
        return object;
    }
    above.Attach(std::move(tree));
    if (object.IsInScene())
        object.Arrive();
    return object;
}

SceneObject* World::Find(std::string_view path) const
{
    return top.FindActive(path);
}

void World::LeaveScene()
{
    std::vector<SceneObject*> leaving = Roots();
    std::erase_if(leaving, [](const SceneObject* root) { return root->keptAcrossScenes; });
    Destroy(leaving);
}

void World::Step()
{
    Clock& clock = Clock::Instance();
    clock.BeginFrame();
    At(FramePhase::PLATFORM_EVENTS).Call();
    Input::BeginFrame();
    At(FramePhase::POINTER_EVENTS).Call();
    At(FramePhase::QUEUED_WORK).Call();
    scenes.LoadRequested();

    CallStartHooks();
    At(FramePhase::LAYOUT).Call();

    constexpr double ROUNDING_ERROR = 1e-6;
    for (fixedTime += clock.FrameTime(); fixedTime > FIXED_STEP_SECONDS - ROUNDING_ERROR;
         fixedTime -= FIXED_STEP_SECONDS) {
        Update(&Component::OnFixedUpdate, &Place::hasFixedUpdate);
        ResumeRoutines(RoutineStep::FIXED_STEP);
    }

    Update(&Component::OnUpdate, &Place::hasUpdate);
    CallTimed();
    ResumeRoutines(RoutineStep::UPDATE);
    CallStartHooks();

    At(FramePhase::ANIMATION).Call();
    Update(&Component::OnLateUpdate, &Place::hasLateUpdate);
    CallStartHooks();
    At(FramePhase::PARTICLES).Call();
    At(FramePhase::LAYOUT).Call();
    CallStartHooks();
    At(FramePhase::RENDER_GLOBALS).Call();
    At(FramePhase::CAMERAS).Call();
    At(FramePhase::GUI).Call();

    ResumeRoutines(RoutineStep::END_OF_FRAME);
    FreeBuried();
}

template <class Work> void World::ForEachActive(const Work& work, bool Place::*condition)
{
    // Components that are created during the loop wait for the next one. Otherwise a component that creates another
    // could keep the loop going for ever.
    for (size_t i = 0, count = order.size(); i < count; i++)
        if (const Place place = order[i]; place.isActive && place.*condition)
            place.component->Guard([&] { work(*place.component); });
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
    if (!std::exchange(component.hasPlace, true)) {
        component.place = order.size();
        order.push_back({&component});
    }
    component.active = order[component.place].isActive = true;
    if (!component.started)
        starting.push_back(&component);
}

void World::Deactivate(Component& component)
{
    component.active = order[component.place].isActive = false;
}

void World::Update(void (Component::*hook)(), bool Place::*hasHook)
{
    const auto call = [hook](Component& component) {
        if (component.started)
            (component.*hook)();
    };
    ForEachActive(call, hasHook);
}

void World::CallStartHooks()
{
    for (size_t i = 0; i < starting.size(); i++) {
        Component* component = starting[i].Get();
        if (component && component->active && component->Listens() && !std::exchange(component->started, true))
            component->Guard([component] { component->OnStart(); });
    }
    starting.clear();
}

void World::CallTimed()
{
    const Clock& clock = Clock::Instance();
    const auto isDue = [&clock](const TimedCall& call) {
        return clock.HasReached(call.due) && call.since != clock.FrameCount();
    };
    std::erase_if(timed, [](const TimedCall& call) { return !call.method.Object(); });

    // The earliest call always comes first, so that calls of different intervals keep their order in time.
    while (true) {
        TimedCall* next = nullptr;
        for (TimedCall& call : timed)
            if (isDue(call) && (!next || call.due < next->due))
                next = &call;
        if (!next)
            return;
        const Listener<> method = next->method; // the list may change meanwhile
        next->due += next->interval;
        if (next->interval == 0)
            timed.erase(timed.begin() + (next - timed.data()));
        method.Call();
    }
}

void World::ResumeRoutines(RoutineStep step)
{
    // Routines that are started during the loop aren't resumed in it: they have just run to their first wait.
    for (size_t i = 0, count = routines.size(); i < count; i++)
        std::shared_ptr(routines[i])->ResumeIfDue(step);
    std::erase_if(routines, [](const auto& run) { return run->HasEnded(); });
}

void World::Destroy(const std::vector<SceneObject*>& trees)
{
    for (SceneObject* tree : trees) {
        tree->destroyed = true;
        tree->RefreshFlags();
    }
    // OnDisable and OnDestroy may move further objects into these trees, as a pool does when it takes back its objects.
    while (true) {
        std::vector<Component*> ending;
        for (const SceneObject* tree : trees)
            for (Component* component : tree->GetAllBelow<Component>(Search::ALL))
                if (component->created)
                    ending.push_back(component);
        if (ending.empty())
            break;
        for (Component* component : ending)
            component->Refresh();
        for (Component* component : ending)
            if (!component->Listens()) // skips components that a hook has moved out of the trees
                component->CallDestroyHook();
    }
    for (SceneObject* tree : trees) {
        if (tree->HasEnded()) // a hook has destroyed an object above it
            continue;
        SceneObject* parent = tree->parent;
        Bury(tree->Detach());
        tree->parent = parent; // so that its position in the world can still be read
        parent->TellChildrenChanged();
    }
}

void World::Bury(std::unique_ptr<SceneObject> tree)
{
    tree->EndLife();
    tree->destroyed = true;
    tree->activeInScene = false;
    for (auto& component : std::exchange(tree->components, {}))
        Bury(std::move(component));
    for (auto& child : std::exchange(tree->children, {}))
        Bury(std::move(child));
    buriedObjects.push_back(std::move(tree));
}

void World::Bury(std::unique_ptr<Component> component)
{
    component->EndLife();
    if (std::exchange(component->hasPlace, false))
        order[component->place] = {}; // leaves an empty entry, since a loop may be running
    buriedComponents.push_back(std::move(component));
}

void World::FreeBuried()
{
    if (buriedComponents.empty() && buriedObjects.empty())
        return;
    // Components go first, so that their destructors can read their objects. A destructor may bury more.
    while (!buriedComponents.empty())
        std::exchange(buriedComponents, {});
    buriedObjects.clear();
    std::erase_if(order, [](const Place& place) { return !place.component; });
    for (size_t i = 0; i < order.size(); i++)
        order[i].component->place = i;
}

} // namespace Engine
