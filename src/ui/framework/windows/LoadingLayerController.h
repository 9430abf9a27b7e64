#pragma once
// Shows the loading views, at most one of each type. The newest hides the others, unless they were told to stay. A view
// that lets input through, such as the sign of a slow connection, hides none that blocks input. Belongs on the UI root.
// Screens don't call it, but use WindowsManager or a ServerRequest.

#include "canvas/Graphic.h"
#include "ui/framework/windows/LoadingViewType.h"
#include "ui/framework/windows/WindowController.h"

#include <map>

namespace Krel::UI {

// The root of a loading view's template.
class LoadingViewController : public WindowController
{
public:
    bool AlwaysShow() const { return alwaysShow; }
    void SetAlwaysShow(bool show) { alwaysShow = show; }
    bool BlocksInput() const;
    void ToggleInputBlock(bool on);

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("inputBlocker", &LoadingViewController::inputBlocker);
    }

private:
    Engine::Handle<Engine::Graphic> inputBlocker;
    bool alwaysShow = false;
};

class LoadingLayerController : public Engine::Component
{
public:
    // If the view is already open, all that this can do is make it block input.
    void ShowLoading(LoadingViewType type, bool blockInput, bool alwaysShow);
    void HideLoading(LoadingViewType type);

    // Opens the view and returns a hold on it. The view stays open until all its holds are dropped, and blocks input as
    // long as one of them was taken with `blockInput`.
    std::shared_ptr<void> Hold(LoadingViewType type, bool blockInput = true);
    void HideReleased(); // hides released views at once, not at the end of the frame

    bool Showing() const { return showing; } // set by every ShowLoading, cleared by every HideLoading
    bool HasAnyView() const;
    LoadingViewController* View(LoadingViewType type) const; // null unless it is open

private:
    void OnLateUpdate() override;
    LoadingViewController* OpenLoadingWindow(LoadingViewType type, bool alwaysShow);

    std::map<LoadingViewType, Engine::Handle<LoadingViewController>> views;
    std::map<LoadingViewType, std::vector<std::weak_ptr<const bool>>> holds; // each says whether it blocks input
    bool showing = false;
};

} // namespace Krel::UI
