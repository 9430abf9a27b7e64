#pragma once
// Changes a property of an object over time, from its current value to another:
//
//     Tween::Scale(card, glm::vec3(1), 0.5f).With(Ease::OUT_BACK).After(0.1f).Then([this] { OnLanded(); });
//     Tween::To(panel, "alpha", 0.f, 0.3f);
//     co_await Tween::Move(icon, target, 1);
//
// A tween belongs to its object. It goes on while the object is inactive. When the object is destroyed or the tween is
// cancelled, it ends without calling the function given to Then. So its functions may capture the object's components,
// but anything else only through a Handle.
//
// It runs in the animation step of the frame, by game time, and reads its start value when its delay is over. A Tween
// only refers to the motion, which goes on without it. Main thread only.

#include "animation/AnimatedProperty.h"
#include "animation/Curve.h"
#include "engine/time/Routine.h"

namespace Engine {

struct TweenRun;

class Tween
{
public:
    Tween() = default;

    static Tween Move(SceneObject& object, const glm::vec3& worldPosition, float seconds);
    static Tween Scale(SceneObject& object, const glm::vec3& scale, float seconds);

    // Drives any property that clips can drive, except assets. If the object doesn't have the property, the tween runs
    // without an effect.
    static Tween To(SceneObject& object, std::string_view property, AnimatedValue value, float seconds);

    // Calls the function with every value on the way.
    static Tween Value(SceneObject& owner, float from, float to, float seconds, std::function<void(float)> apply);

    // To be chained right after the function that starts the tween. By default, a tween is linear.
    Tween With(Ease ease) const;
    Tween With(Curve progress) const; // the curve runs over the times 0 to 1; an empty one changes nothing
    Tween After(float delaySeconds) const;
    Tween InRealTime() const;                     // goes on while the game is paused
    Tween Then(std::function<void()> done) const; // called after the last value

    bool IsRunning() const; // true during the delay, too
    void Cancel() const;    // keeps the current value

    static void CancelAll(const SceneObject& object);

private:
    using Step = std::function<void(float progress)>;

    // Calls `begin` once the delay of After is over.
    static Tween Start(SceneObject& object, float seconds, std::function<Step()> begin);

    std::weak_ptr<TweenRun> run;
};

// Waits until the tween has finished or has been cancelled.
Wait operator co_await(Tween tween);

} // namespace Engine
