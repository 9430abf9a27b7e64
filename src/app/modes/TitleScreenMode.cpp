// The mode in which the client starts and logs in, and to which it returns when the connection has ended.

#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "modes/GameModeManager.h"
#include "render/profiles/ResolutionManager.h"
#include "ui/framework/loading/TitleScreenController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

// OnLoad opens the title screen while the view is still covered, and FadeIn then reveals it. The
// handle kept from OnLoad lets Refresh reuse that screen.
class TitleScreenMode : public GameMode
{
public:
    template <class F> static void Fields(F& f) { f.Method("Refresh", &TitleScreenMode::Refresh); }

private:
    // Logs in again.
    void Refresh()
    {
        // A title screen that is still open can log in again by itself. If it is gone or already
        // closing, the mode is entered anew, which opens another one through OnLoad.
        if (titleScreen && !titleScreen.Get()->IsClosing())
            titleScreen.Get()->Refresh();
        else
            GameModeManager::Instance().SetMode(GameModeType::TitleScreenMode, {}, {}, true);
    }

    Engine::Routine FadeOut() override
    {
        // Lifts the block on changing the resolution before the new mode loads.
        if (ResolutionManager* resolution = ResolutionManager::Existing())
            resolution->safeToChangeResolution = true;
        co_await Engine::NextFrame();
    }

    Engine::Routine OnLoad() override
    {
        titleScreen = Krel::UI::WindowsManager::Open<::UI::TitleScreenController>("Krel/0.0_Global/TitleScreen",
                                                                                  Krel::UI::UILayer::LOADING);
        co_await Engine::NextFrame();
    }

    Engine::Routine FadeIn() override
    {
        Engine::Awaited<> uncovered;
        Krel::UI::WindowsManager::FadeIn(uncovered);
        // Holds back the end of FadeIn until the screen is fully uncovered.
        co_await uncovered;
    }

    void OnReady() override { Engine::Screen::keepAwake = true; }
    Engine::Routine OnUnload() override { co_await Engine::NextFrame(); }

    Engine::Handle<::UI::TitleScreenController> titleScreen;
};

static const Engine::ComponentClasses<TitleScreenMode> titleModeClass;

} // namespace Tzor::Trevane
