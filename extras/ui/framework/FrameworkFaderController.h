#pragma once
// Covers and uncovers the screen for FrameworkWindowsManager.h. Fades may overlap: FadeIn hides the fader only if no
// other fade is running. Callbacks may be empty.

#include "animation/Animator.h"
#include "canvas/Image.h"

namespace Tzor::Trevane::UI {

class FaderController : public Engine::Component
{
public:
    enum class State
    {
        FADE_IN_IDLE, // uncovered
        FADING_OUT,
        FADE_OUT_IDLE, // covered
        FADING_IN,
    };

    void Init(bool skipAnimation); // hides the fader

    // Moves the fader in front of all siblings, except the last one (the throbber) if `hasThrobber` is set.
    void FadeOut(bool hasThrobber, std::function<void()> callback);
    void FadeIn(std::function<void(bool isLast)> callback);

    State FaderState() const { return state; }
    bool Fading() const { return fading; }

    template <class F> static void Fields(F& f)
    {
        f("image", &FaderController::image);
        f("animator", &FaderController::animator);
    }

private:
    void TriggerAnimator(const std::string& trigger, std::function<void()> callback);
    void ToggleTransparency(bool transparent);

    Engine::Handle<Engine::Image> image;
    Engine::Handle<Engine::Animator> animator; // needs the states and triggers "FadeOut" and "FadeIn"
    State state = State::FADE_IN_IDLE;
    bool fading = false;
    bool skip = false;
    int pending = 0;
};

} // namespace Tzor::Trevane::UI
