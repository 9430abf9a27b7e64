#pragma once
// A bar that fills from the left, with a label over it. An animation that is running goes on when another starts; all
// end, without calling back, when the object is deactivated. Callbacks may be empty.

#include "canvas/text/Label.h"
#include "ui/framework/controls/SkipAnimation.h"

namespace Krel::UI {

class ProgressBarController : public Engine::Component, public ISkippable
{
public:
    using Callback = std::function<void()>;

    std::string audioBankId = "ui_progress"; // the tick of a counting label; empty for none
    float animationTime = 1;                 // seconds, unless a call gives a time above 0
    Engine::Handle<Engine::SceneObject> bar; // filled by its scale in x, or by the fill amount of a FILLED image
    Engine::Handle<Engine::Label> label;

    float Fill() const;
    void Set(float progress, std::string text = {}); // an empty text leaves the label as it is
    void SetText(std::string text);

    void Animate(float target, Callback onComplete = {}, float seconds = 0);

    // The label counts from "current/max" to "target/max", also beyond the full bar.
    void AnimateWithText(int current, int target, int max, Callback onComplete = {}, float seconds = 0);

    // These do the same, for a routine to await. AnimateWithTextRoutine starts from the bar's current fill.
    Engine::Routine AnimateRoutine(float target, Callback onComplete = {}, float seconds = 0);
    Engine::Routine AnimateWithTextRoutine(int current, int target, int max, Callback onComplete = {},
                                           float seconds = 0);

    bool IsPlaying() const override { return isPlaying; }
    void Skip() override { skip = true; }

    template <class F> static void Fields(F& f)
    {
        f("audioBankId", &ProgressBarController::audioBankId);
        f("animationTime", &ProgressBarController::animationTime);
        f("bar", &ProgressBarController::bar);
        f("label", &ProgressBarController::label);
    }

private:
    void OnDisable() override;
    void Finish(const Callback& onComplete);

    bool isPlaying = false;
    bool skip = false;
};

} // namespace Krel::UI
