#pragma once
// The window "Krel/0.0_Global/LoadingScreen": a picture and a bar, and a flash that can cover the screen first. Only
// the LoadingScreenManager calls it.

#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "ui/framework/windows/WindowController.h"

namespace UI {

class LoadingScreenController : public Krel::UI::WindowController
{
public:
    // Calls back once the window, or its overlay, covers the screen. If the image is missing, the template's picture
    // stays.
    void Init(const std::string& imageAssetId, Callback callback, bool useOverlay);

    void RefreshProgress(float progress); // from 0 to 1
    void KillOverlay(Callback callback);  // removes the flash, then calls back; at once if there is none
    void Kill(Callback callback);         // fades out, calls back and closes

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("loadingText", &LoadingScreenController::loadingText);
        f("overallProgress", &LoadingScreenController::overallProgress);
        f("content", &LoadingScreenController::content);
        f("overlay", &LoadingScreenController::overlay);
        f("brandImage", &LoadingScreenController::brandImage);
    }

private:
    Engine::Routine Appear(Callback callback);
    Engine::Routine FadeOverlayOut(Callback callback);
    Engine::Routine Disappear(Callback callback);

    Engine::Handle<Engine::Label> loadingText;
    Engine::Handle<Engine::Image> overallProgress;
    Engine::Handle<Engine::CanvasGroup> content;
    Engine::Handle<Engine::CanvasGroup> overlay;
    Engine::Handle<Engine::Image> brandImage;
    bool requireOverlay = false;
};

} // namespace UI
