/*
 * Runs functions of progress over time, once per frame in the animation phase. The list of running
 * tweens owns each TweenRun; a Tween is only a weak handle, so dropping it stops nothing and using
 * it after the end does nothing. Start adds a run without calling it, which leaves time to chain
 * With, After and Then before its first step. Ending a run only sets a flag, and the list is
 * cleaned after all have advanced.
 */
#include "animation/Tween.h"

#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace Engine {

struct TweenRun
{
    Handle<SceneObject> owner;
    float seconds = 0;
    // Called once, when the delay is over, and returns `step`. Start values read in it are
    // therefore those of that moment, not those when the tween was made.
    std::function<std::function<void(float)>()> begin;
    std::function<void(float)> step;
    std::function<void()> done;
    Ease ease = Ease::LINEAR;
    Curve curve;
    float delay = 0;
    double elapsed = 0;
    bool isRealTime = false;
    bool hasEnded = false;

    bool IsRunning() const { return !hasEnded && owner; }

    void Advance(const Clock& clock)
    {
        elapsed += clock.MotionTime(isRealTime);
        // Negative during the delay: with a delay of 0.5, an elapsed time of 0.4 gives -0.1, and
        // 0.6 is 0.1 into the motion.
        const auto time = static_cast<float>(elapsed - delay);
        if (time < 0)
            return;
        if (!step)
            step = begin();
        // With `seconds` at 0 this is 1 at once, so nothing is divided by 0.
        const float t = time >= seconds - 1e-5f ? 1 : time / seconds; // a sum of frames may fall just short
        step(curve.IsEmpty() ? Eased(ease, t) : curve.Evaluate(t));
        // The step may have cancelled the tween or destroyed its owner; `done` is not called then.
        if (t < 1 || !IsRunning())
            return;
        // Set before the call, so that the tween no longer counts as running inside `done`.
        hasEnded = true;
        if (done)
            done();
    }
};

namespace {

struct RunningTweens : Tracked
{
    std::vector<std::shared_ptr<TweenRun>> runs;

    RunningTweens() { World::Instance().At(FramePhase::ANIMATION).Add({this, &RunningTweens::Advance}); }

    static auto& All() { return World::Instance().System<RunningTweens>().runs; }

    void Advance()
    {
        // Tweens that are started meanwhile begin in the next frame.
        for (size_t i = 0, count = runs.size(); i < count; i++) {
            // Refers to the run, not to its pointer in the list: a step that starts another tween
            // may move the list's elements.
            TweenRun& run = *runs[i];
            try {
                if (run.IsRunning())
                    run.Advance(Clock::Instance());
            } catch (const std::exception& error) {
                LogError("a tween failed: {}", error.what());
                // Ends only this tween; the others go on.
                run.hasEnded = true;
            }
        }
        std::erase_if(runs, [](const auto& run) { return !run->IsRunning(); });
    }
};

} // namespace

Tween Tween::Start(SceneObject& object, float seconds, std::function<Step()> begin)
{
    Tween tween;
    tween.run = RunningTweens::All().emplace_back(new TweenRun{&object, seconds, std::move(begin)});
    return tween;
}

Tween Tween::Move(SceneObject& object, const glm::vec3& worldPosition, float seconds)
{
    // Capturing the object by reference works because a run advances only while its owner lives.
    return Start(object, seconds, [&object, to = worldPosition] {
        return
            [&object, from = object.WorldPosition(), to](float t) { object.SetWorldPosition(glm::mix(from, to, t)); };
    });
}

Tween Tween::Scale(SceneObject& object, const glm::vec3& scale, float seconds)
{
    return To(object, "scale", scale, seconds);
}

Tween Tween::To(SceneObject& object, std::string_view property, AnimatedValue value, float seconds)
{
    const auto found = AnimatedProperty::Of(object, property);
    if (!found.first || !found.first->get) {
        LogError("{} has no \"{}\" that a tween could drive", object.Path(), property);
        // A tween without effect but of the same length, so that Then and co_await still go on at
        // the expected time.
        return Value(object, 0, 1, seconds, [](float) {});
    }
    // The target needs its own handle, as it may be a part of the object that is destroyed
    // earlier. If it is already gone at the beginning, `from` is just a filler.
    return Start(object, seconds, [driven = found.first, target = Handle(found.second), to = glm::vec4(value)] {
        return [driven, target, from = target ? driven->get(*target.Get()) : to, to](float t) {
            if (Tracked* living = target.Get())
                driven->set(*living, glm::mix(from, to, t));
        };
    });
}

Tween Tween::Value(SceneObject& owner, float from, float to, float seconds, std::function<void(float)> apply)
{
    // Everything is copied into the run, and `from` is fixed now, unlike in Move and To.
    return Start(owner, seconds, [=] { return [=](float t) { apply(glm::mix(from, to, t)); }; });
}

Tween Tween::With(Ease ease) const
{
    if (const auto living = run.lock())
        living->ease = ease;
    return *this;
}

Tween Tween::With(Curve progress) const
{
    // A curve with keys takes precedence over the ease, in whatever order they are set.
    if (const auto living = run.lock())
        living->curve = std::move(progress);
    return *this;
}

Tween Tween::After(float delaySeconds) const
{
    // Counts from the start of the tween, and replaces an earlier delay instead of adding to it.
    if (const auto living = run.lock())
        living->delay = delaySeconds;
    return *this;
}

Tween Tween::InRealTime() const
{
    if (const auto living = run.lock())
        living->isRealTime = true;
    return *this;
}

Tween Tween::Then(std::function<void()> done) const
{
    if (const auto living = run.lock())
        living->done = std::move(done);
    return *this;
}

bool Tween::IsRunning() const
{
    const auto living = run.lock();
    return living && living->IsRunning();
}

void Tween::Cancel() const
{
    // The object stays as the last step left it, and the function given to Then isn't called.
    if (const auto living = run.lock())
        living->hasEnded = true;
}

void Tween::CancelAll(const SceneObject& object)
{
    for (const auto& other : RunningTweens::All())
        other->hasEnded |= other->owner.Get() == &object;
}

Wait operator co_await(Tween tween)
{
    // Also goes on when the tween is cancelled or its owner is destroyed, since neither counts as
    // running.
    return Wait::IfNot([tween] { return !tween.IsRunning(); });
}

} // namespace Engine
