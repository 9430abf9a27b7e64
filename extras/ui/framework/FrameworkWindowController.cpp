/*
 * Takes a window from its intro to its destruction. The manager calls Init when it adopts the
 * window; a button or the manager later calls Close, which waits for the outro if one can play.
 * OnFinishedAnimateOut then calls back, destroys the object and tells the manager, in that order.
 */
#include "extras/ui/framework/FrameworkWindowController.h"

#include "animation/AnimatorExtension.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/ComponentClass.h"
#include "extras/ui/framework/FrameworkWindowsManager.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<WindowController> frameworkWindowClasses;

void WindowController::Init(WindowsManager& owner)
{
    manager = &owner;
}

void WindowController::AnimateIn()
{
    if (Engine::Animator* animator = windowAnimator.Get())
        animator->SetTrigger("Intro");
}

void WindowController::OnCreate()
{
    AnimateIn();
}

void WindowController::OnStart()
{
    if (Engine::Camera* camera = fullScreen ? SuperCamManager::BattleCamera() : nullptr) {
        camera->SetEnabled(false);
        superCamera = camera;
    }
}

void WindowController::OnDestroy()
{
    if (Engine::Camera* camera = superCamera.Get())
        camera->SetEnabled(true);
}

void WindowController::SetUpActions(std::vector<Callback> actions)
{
    // With 3 buttons and 1 action, the last two get empty actions and just close the window.
    // Surplus actions are dropped.
    actions.resize(actionButtons.size());
    for (size_t i = 0; i < actionButtons.size(); ++i)
        if (Engine::Button* button = actionButtons[i].Get()) {
            // Without this, a second call would stack its action on the first.
            button->onClick.RemoveAdded();
            button->onClick.Add({this, [this, action = std::move(actions[i])] { Close(action); }});
        }
}

void WindowController::Close(Callback onComplete)
{
    // `closing` is never reset, so the callback of a later call is dropped.
    if (std::exchange(closing, true))
        return;
    onFinishedAnimateOut = std::move(onComplete);
    if (windowAnimator && Object().IsActive())
        StartRoutine(
            AnimatorExtension::TriggerWithCallback(windowAnimator, "Outro", [this] { OnFinishedAnimateOut(); }));
    else
        OnFinishedAnimateOut();
}

void WindowController::OnFinishedAnimateOut()
{
    if (const Callback callback = std::exchange(onFinishedAnimateOut, nullptr))
        callback();
    // Comes before OnWindowClosed, because the manager forgets only windows whose handle is empty.
    Object().Destroy();
    if (WindowsManager* owner = manager.Get())
        owner->OnWindowClosed();
}

} // namespace Tzor::Trevane::UI
