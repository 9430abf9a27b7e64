#pragma once
// The scene with all its objects, which Step advances frame by frame. The program has one world, from start-up to its
// end. It runs without a window, and tests step it by hand:
//
//     ManualClock clock;
//     World world;
//     world.Create("Chest").Add<Chest>();
//     clock.Advance(0.1);
//     world.Step();
//
// What isn't a component takes part in the frame by listening to a phase:
//
//     world.At(FramePhase::QUEUED_WORK).Add({&queue, &MainThreadManager::Update});
//
// Main thread only.

#include "engine/events/Listeners.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace Engine {

// In the order of the frame; see World::Step for what comes in between.
enum class FramePhase
{
    PLATFORM_EVENTS,
    POINTER_EVENTS,
    QUEUED_WORK, // work that other threads have handed over
    LAYOUT,      // comes twice: before the updates and before drawing
    ANIMATION,   // moves clips, animators and tweens, between the updates and the late updates
    PARTICLES,
    RENDER_GLOBALS, // all has moved; the shaders get their values
    CAMERAS,
    GUI, // for immediate-mode widgets
    COUNT,
};

class World
{
public:
    static constexpr double FIXED_STEP_SECONDS = 0.02; // seconds of game time

    World();
    ~World(); // destroys all objects
    World(const World&) = delete;
    World& operator=(const World&) = delete;
    static World& Instance();
    static World* Existing(); // null if there is none

    Scenes scenes;

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    // Copies an object and all below it, of the scene or of a template. What its components list as Fields is copied;
    // references from one to another lead to the copies. The copies' creation hooks have run when this returns.
    SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);

    // Finds the first active object by its name or the end of its path: "Clock", "Hud/Clock".
    SceneObject* Find(std::string_view path) const;
    std::vector<SceneObject*> Roots() const { return top.Children(); }

    // Destroys all trees whose root isn't kept across scenes. All their objects stay valid until every destruction
    // hook has run.
    void LeaveScene();

    Listeners<>& At(FramePhase phase) { return phases[static_cast<size_t>(phase)]; }

    // The world's one object of a class that isn't a component, such as the list of running tweens. Made at the first
    // call; ends after all scene objects.
    template <class T> T& System()
    {
        std::shared_ptr<void>& system = systems[typeid(T)];
        if (!system)
            system = std::make_shared<T>();
        return *static_cast<T*>(system.get());
    }

    // Runs one frame. Must not be called by anything that runs within one.
    void Step();

    void SetPaused(bool paused); // called when the application goes to the background or comes back
    void Quit();                 // calls OnQuit of all active components, once; the caller of Step must then stop
    bool IsQuitting() const { return quitting; }

private:
    friend class Component;
    friend class SceneObject;
    friend class Scenes;

    struct TimedCall
    {
        Listener<> method;
        double due;
        double interval; // 0: only once
        uint64_t since;  // number of the frame in which it was scheduled
    };

    struct Place
    {
        Component* component = nullptr; // null once it is destroyed
        bool isActive = false;
        bool hasFixedUpdate = true; // true until the first call shows that the class doesn't have that hook
        bool hasUpdate = true;
        bool hasLateUpdate = true;
    };

    SceneObject& Enter(std::unique_ptr<SceneObject> tree, SceneObject* parent);
    void Activate(Component& component);
    void Deactivate(Component& component);
    template <class Work> void ForEachActive(const Work& work, bool Place::*condition = &Place::isActive);
    void Update(void (Component::*hook)(), bool Place::*hasHook);
    void CallStartHooks();
    void CallTimed();
    void ResumeRoutines(RoutineStep step);
    void Destroy(const std::vector<SceneObject*>& trees);
    void Bury(std::unique_ptr<SceneObject> tree);
    void Bury(std::unique_ptr<Component> component);
    void FreeBuried();

    std::unordered_map<std::type_index, std::shared_ptr<void>> systems;
    SceneObject top;
    std::array<Listeners<>, static_cast<size_t>(FramePhase::COUNT)> phases;
    std::vector<Place> order; // by the components' first activation; updates are called in this order
    std::vector<Handle<Component>> starting;
    std::vector<std::shared_ptr<RoutineRun>> routines;
    std::vector<TimedCall> timed;
    std::vector<std::unique_ptr<SceneObject>> buriedObjects; // those that were destroyed in this frame
    std::vector<std::unique_ptr<Component>> buriedComponents;
    double fixedTime = 0;
    bool quitting = false;
    World* previous;
};

} // namespace Engine
