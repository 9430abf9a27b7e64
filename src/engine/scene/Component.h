#pragma once
// Components give scene objects their behaviour: classes that are added to an object, and are called when they are
// created, switched on or off and destroyed, and in every frame.
//
//     class Chest : public Engine::Component
//     {
//     public:
//         int coins = 0;
//         Engine::Handle<Lid> lid;
//         void OnTap();
//
//         template <class F> static void Fields(F& f)
//         {
//             f("coins", &Chest::coins);
//             f("lid", &Chest::lid);
//             f.Method("OnTap", &Chest::OnTap);
//         }
//
//     private:
//         void OnStart() override;
//     };
//
// and once, in Chest.cpp, so that templates can name it, copies of its object contain it, and messages reach its
// methods (engine/scene/ComponentClass.h):
//
//     static const Engine::ComponentClasses<Chest> classes;
//
// Fields lists members as in a record (json/Fields.h). Listed members are read from templates and copied, all others
// have their initial values in each copy.
//
// A component belongs to its object. Whoever keeps a reference to one across frames keeps a Handle. Main thread only.

#include "engine/events/Listeners.h"
#include "engine/scene/Handle.h"
#include "engine/time/Routine.h"

#include <string>
#include <typeinfo>
#include <vector>

namespace Engine {

class SceneObject;

enum class TransformPart
{
    POSITION,
    ROTATION,
    SCALE,
};

class Component : public Tracked
{
public:
    Component() = default;
    ~Component() override = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    SceneObject& Object() const { return *object; }
    const std::type_info& Class() const { return typeid(*this); }
    std::string ClassName() const; // as in the code: "Krel::UI::Chest"

    // A disabled component gets no updates; its routines, repeating calls and listeners go on.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);

    // Whether it is enabled and its object is active.
    bool IsActive() const { return active; }

    // Calls OnDisable and OnDestroy and takes this component off its object, all before it returns: no handle or
    // look-up finds it afterwards. Its memory stays until the end of the frame, so a method may destroy its own
    // component.
    void Destroy();

    // Runs the routine up to its first wait. On an inactive object it doesn't start.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    // Calls a method of this component repeatedly: first after the delay, then after each interval of game time. If
    // several intervals pass in one frame, it is called several times. Goes on while the object is inactive, until it
    // is stopped.
    template <class T> void Repeat(void (T::*method)(), double delay, double interval)
    {
        Repeat(Listener<>(static_cast<T*>(this), method), delay, interval);
    }
    // Calls the method once, after the delay. StopRepeating and IsRepeating work for these calls too.
    template <class T> void CallAfter(double delay, void (T::*method)())
    {
        CallAfter(delay, Listener<>(static_cast<T*>(this), method));
    }
    void CallAfter(double delay, std::function<void()> function) { CallAfter(delay, {this, std::move(function)}); }
    void StopTimedCalls(); // ends all calls of Repeat and CallAfter
    template <class T> void StopRepeating(void (T::*method)())
    {
        StopRepeating(Listener<>(static_cast<T*>(this), method));
    }
    template <class T> bool IsRepeating(void (T::*method)())
    {
        return IsRepeating(Listener<>(static_cast<T*>(this), method));
    }

    template <class F> static void Fields(F&) {}

protected:
    // Called in this order. OnCreate and OnEnable are called before the call that adds the component returns or, on an
    // inactive object, when the object is first activated. OnStart is called just before the first update. Exceptions
    // are logged.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    // OnFixedUpdate is called every World::FIXED_STEP_SECONDS of game time. An override of these three must not call
    // Component's own version: that tells the world not to call the hook any more.
    virtual void OnFixedUpdate();
    virtual void OnUpdate();
    virtual void OnLateUpdate();
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // called only if OnCreate was

    // These four are called in every state: also while the component is disabled, and on an inactive object before
    // OnCreate.
    //
    // Called once, when the component has its fields and its tree is in the scene.
    virtual void OnAttach() {}
    // This object's own position, rotation or scale was set. When an object above it moves, this isn't called: only
    // SceneObject::WorldVersion changes.
    virtual void OnTransformChanged(TransformPart) {}
    // This object or one above it was given another parent.
    virtual void OnParentChanged() {}
    // A direct child was added or removed, changed its position among its siblings, or was switched on or off.
    virtual void OnChildrenChanged() {}

    virtual void OnPause(bool /*paused*/) {} // the application went to the background or came back
    virtual void OnQuit() {}

private:
    friend class SceneObject;
    friend class World;
    friend struct Message;
    template <class, class> friend class Singleton;

    virtual void RegisterInstance() {} // called just before OnCreate

    // Exceptions from the work are logged, so that other components get their turn.
    template <class Work> void Guard(const Work& work)
    {
        try {
            work();
        } catch (const std::exception& error) {
            LogFailure(error);
        }
    }
    void LogFailure(const std::exception& error) const;
    void Refresh();
    void CallDestroyHook();

    void Repeat(Listener<> method, double delay, double interval);
    void CallAfter(double delay, Listener<> method);
    void StopRepeating(const Listener<>& method);
    bool IsRepeating(const Listener<>& method) const;

    SceneObject* object = nullptr;
    std::vector<RoutineHandle> routines;
    size_t place = 0; // index in World::order, from the first activation on
    bool hasPlace = false;
    bool enabled = true;
    bool active = false;
    bool created = false;
    bool started = false;
    bool destroyed = false;
};

} // namespace Engine
