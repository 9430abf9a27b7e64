/*
 * Runs a window from its start through sound and intro to one shared closing path. Both Close
 * overloads enter InternalClose, which queues the callback, marks the window as closing and ends
 * in FinishClosing, at once or after the outro. FinishClosing runs the queued callbacks and then
 * hands the window to its onClose.
 */
#include "ui/framework/windows/WindowController.h"

#include "audio/AudioManager.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<WindowController, OpenWindowComponent> windowClasses;

void WindowController::Init(std::function<void(WindowController&)> closed, UILayer layer)
{
    onClose = std::move(closed);
    useOpenSound = forceOpenSound || layer == UILayer::POPUP || layer == UILayer::CRITICAL;
}

WindowAnimationController* WindowController::WindowAnimator() const
{
    return Object().Get<WindowAnimationController>();
}

void WindowController::OnStart()
{
    // A window that was closed before it started shows no intro and makes no sound.
    if (closing)
        return;
    if (useOpenSound && !openSound.empty())
        AudioManager::PlayIdFromAudioBank(openSound);
    if (WindowAnimationController* animator = WindowAnimator(); animator && animator->autoPlay)
        animator->StartIntroSequence([this] { OnWindowIntroComplete(); });
    else
        OnWindowIntroComplete();
}

void WindowController::Close()
{
    InternalClose({});
}

void WindowController::Close(Callback onScreenClosed)
{
    InternalClose(std::move(onScreenClosed));
}

void WindowController::InternalClose(Callback onScreenClosed)
{
    // Queued before the check of closing, so that a call during the outro still gets its callback
    // run.
    if (onScreenClosed)
        whenClosed.push_back(std::move(onScreenClosed));
    if (std::exchange(closing, true))
        return;

    WindowAnimationController* animator = WindowAnimator();
    // Without an autoplaying animator, or while inactive, the window finishes closing inside this
    // call, before Close returns.
    if (!animator || !animator->autoPlay || !Object().IsActive())
        return FinishClosing();
    Engine::CanvasGroup::Of(Object()).interactable = false;
    animator->Play(WindowAnimationController::WindowAnims::OUTRO, [this] { FinishClosing(); });
}

void WindowController::FinishClosing()
{
    // A callback may call Close again, with a further callback.
    while (!whenClosed.empty())
        for (const Callback& callback : std::exchange(whenClosed, {}))
            callback();

    // If the WindowsManager didn't open this window, nothing destroys it now, and it may be shown again.
    closing = false;
    if (auto* group = Object().Get<Engine::CanvasGroup>())
        group->interactable = true;
    // This comes last because the WindowsManager's callback removes the object.
    if (onClose)
        onClose(*this);
}

void OpenWindowComponent::OpenWindow()
{
    WindowsManager::Open(path, uiLayer);
}

} // namespace Krel::UI
