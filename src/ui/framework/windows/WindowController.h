#pragma once
// The base of every screen and popup: the component on the root of its template. It lives from WindowsManager::Open
// until its outro has played:
//
//     OnCreate, the opener's own set-up call, OnStart (sound and intro), OnWindowIntroComplete ... Close
//
// A subclass that overrides OnStart or Close calls the base. Templates can bind a button to "Close".

#include "ui/framework/UIComponentBase.h"
#include "ui/framework/windows/UILayer.h"
#include "ui/framework/windows/WindowAnimationController.h"

#include <vector>

namespace Krel::UI {

class WindowController : public Tzor::Trevane::UI::UIComponentBase
{
public:
    using Callback = std::function<void()>;

    std::string openSound = "ui_popup"; // an id in a sound bank; played on the layers POPUP and CRITICAL
    bool forceOpenSound = false;        // plays it on every layer

    // Called by the WindowsManager. `onClose` is called when the window has closed.
    void Init(std::function<void(WindowController&)> onClose, UILayer layer);

    // Takes no more input, plays the outro, calls back and disappears. A second call adds only its callback.
    virtual void Close();
    virtual void Close(Callback onScreenClosed);
    bool IsClosing() const { return closing; }

    virtual void Refresh() {}

    bool TopMostWindow() const { return topMostWindow; }
    WindowAnimationController* WindowAnimator() const; // null if the window has no animations

    template <class F> static void Fields(F& f)
    {
        f("openSound", &WindowController::openSound);
        f("forceOpenSound", &WindowController::forceOpenSound);
        f.Method("Close", static_cast<void (WindowController::*)()>(&WindowController::Close));
    }

protected:
    void OnStart() override;
    virtual void OnWindowIntroComplete() {} // not called if the window is closed before that

    void InternalClose(Callback onScreenClosed);

    bool useOpenSound = true;

private:
    friend class UILayersController;

    void FinishClosing();

    std::function<void(WindowController&)> onClose;
    std::vector<Callback> whenClosed;
    bool topMostWindow = false;
    bool closing = false;
};

// Lets a button of a template open a window without any code: bind it to "OpenWindow".
class OpenWindowComponent : public Engine::Component
{
public:
    std::string path;
    UILayer uiLayer = UILayer::POPUP;

    void OpenWindow();

    template <class F> static void Fields(F& f)
    {
        f("path", &OpenWindowComponent::path);
        f("uiLayer", &OpenWindowComponent::uiLayer);
        f.Method("OpenWindow", &OpenWindowComponent::OpenWindow);
    }
};

} // namespace Krel::UI
