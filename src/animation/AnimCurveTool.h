#pragma once
// Moves its object from one point of the world to another along a curve, once or several times, and then puts it back
// where it was. Used for the tutorial's hand.

#include "animation/Curve.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

namespace Tzor::Trevane {

class AnimCurveTool : public Engine::Component
{
public:
    float duration = 1;                                         // seconds of one pass
    Engine::Curve curve = Engine::Curve::EaseInOut(0, 0, 1, 1); // x: share of the pass's time; y: share of the way

    // Makes at least one pass. A movement in progress is cancelled, and its callback isn't called.
    void Animate(const glm::vec3& start, const glm::vec3& target, std::function<void()> done = {}, int passes = 1);

    // Puts the object back and calls the callback now.
    void StopAnimation();
    bool IsAnimating() const { return isAnimating; }

    template <class F> static void Fields(F& f)
    {
        f("duration", &AnimCurveTool::duration);
        f("curve", &AnimCurveTool::curve);
    }

private:
    Engine::Routine Move(glm::vec3 start, glm::vec3 target, int passes);
    void Complete();

    bool isAnimating = false;
    std::function<void()> onComplete;
    glm::vec3 originalPosition{0};
};

} // namespace Tzor::Trevane
