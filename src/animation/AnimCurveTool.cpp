/*
 * Runs one movement routine at a time, which sets the object's position once per frame. The end of
 * the last pass and StopAnimation both lead to Complete.
 */
#include "animation/AnimCurveTool.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

namespace Tzor::Trevane {

static const Engine::ComponentClasses<AnimCurveTool> curveToolClass;

void AnimCurveTool::Animate(const glm::vec3& start, const glm::vec3& target, std::function<void()> done, int passes)
{
    StopRoutines();
    // Only the first of several overlapping calls stores the position, as later ones find the
    // object on its way.
    if (!std::exchange(isAnimating, true))
        originalPosition = Object().Position();
    onComplete = std::move(done);
    StartRoutine(Move(start, target, std::max(passes, 1)));
}

Engine::Routine AnimCurveTool::Move(glm::vec3 start, glm::vec3 target, int passes)
{
    for (int pass = 0; pass < passes; pass++) {
        for (float elapsed = 0, t = 0; t < 1;) {
            elapsed += static_cast<float>(Engine::Clock::Instance().FrameTime());
            t = duration > 0 ? elapsed / duration : 1;
            Object().SetWorldPosition(Engine::LerpUnclamped(start, target, curve.Evaluate(t)));
            co_await Engine::NextFrame();
        }
    }
    Complete();
}

void AnimCurveTool::StopAnimation()
{
    StopRoutines();
    Complete();
}

void AnimCurveTool::Complete()
{
    if (std::exchange(isAnimating, false))
        Object().SetPosition(originalPosition);
    // Emptied before the call, so that the callback can start another Animate without losing the
    // new callback.
    if (const auto done = std::exchange(onComplete, {}))
        done();
}

} // namespace Tzor::Trevane
