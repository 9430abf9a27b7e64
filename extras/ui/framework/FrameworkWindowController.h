#pragma once
// The window of the older framework, moved by an animator with the triggers "Intro" and "Outro". New windows derive
// from Krel::UI::WindowController.

#include "animation/Animator.h"
#include "canvas/controls/Button.h"
#include "graphics/cameras/Camera.h"

namespace Tzor::Trevane::UI {

class WindowsManager;

class WindowController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    bool topMostWindow = false;
    float dimmerOpacity = 0.5f;
    bool fullScreen = false; // the battle's camera is off while the window lives

    void Init(WindowsManager& owner);
    void AnimateIn();
    virtual void Refresh() {}

    // Button i closes the window and then calls action i, if there is one.
    void SetUpActions(std::vector<Callback> actions);

    // Plays the outro, calls back and destroys the window. A second call does nothing.
    void Close(Callback onComplete = {});
    bool IsClosing() const { return closing; }

    template <class F> static void Fields(F& f)
    {
        f("animator", &WindowController::windowAnimator);
        f("actionButtons", &WindowController::actionButtons);
        f("dimmerOpacity", &WindowController::dimmerOpacity);
        f("fullScreen", &WindowController::fullScreen);
    }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void OnFinishedAnimateOut();

    Engine::Handle<Engine::Animator> windowAnimator;
    std::vector<Engine::Handle<Engine::Button>> actionButtons;
    Engine::Handle<Engine::Camera> superCamera; // the camera that this window switched off
    Engine::Handle<WindowsManager> manager;
    Callback onFinishedAnimateOut;
    bool closing = false;
};

} // namespace Tzor::Trevane::UI
