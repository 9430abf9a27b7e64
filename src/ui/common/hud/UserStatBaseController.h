#pragma once
// A number of the top bar, which counts up when it grows.

#include "animation/Tween.h"
#include "ui/framework/text/PulseTextController.h"

namespace Krel::UI {

class UserStatBaseController : public Engine::Component
{
public:
    Engine::Handle<Engine::SceneObject> fxTarget; // where gains fly to; its UIFXController, if any, then plays

    int Value() const { return value; } // while the number counts, this is already the final value
    bool Animating() const { return animating; }

    // Both end a running count first, and call its completion.
    virtual void Set(int newValue, bool pulse = false, bool fromAnimation = false);
    virtual void SetAnimated(int newValue, float seconds, float delay, std::function<void()> onComplete);

    template <class F> static void Fields(F& f)
    {
        f("label", &UserStatBaseController::label);
        f("fxTarget", &UserStatBaseController::fxTarget);
    }

private:
    void Show(int number, bool pulse = false);
    void FinishCount();

    Engine::Handle<PulseTextController> label;
    Engine::Tween count;
    std::function<void()> completion;
    int value = 0;
    bool animating = false;
};

} // namespace Krel::UI
