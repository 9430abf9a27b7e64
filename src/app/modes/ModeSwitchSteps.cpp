/*
 * Puts the window fader, the caches and the render profile behind one interface for mode changes.
 * Registration follows the object's lifetime: the constructor enters it in the service locator and
 * the destructor takes it out.
 */
#include "app/modes/ModeSwitchSteps.h"

#include "engine/time/Awaited.h"
#include "foundation/ServiceLocator.h"
#include "fx/FXManager.h"
#include "graphics/images/AtlasPage.h"
#include "render/profiles/RenderProfileManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

ModeSwitchSteps::ModeSwitchSteps()
{
    Services::ServiceLocator::Register<IModeSwitchSteps>(*this);
}

ModeSwitchSteps::~ModeSwitchSteps()
{
    Services::ServiceLocator::Unregister<IModeSwitchSteps>(*this);
}

void ModeSwitchSteps::CoverScreen(std::function<void()> covered)
{
    Krel::UI::WindowsManager::FadeOut(std::move(covered));
}

void ModeSwitchSteps::UncoverScreen()
{
    Krel::UI::WindowsManager::FadeIn();
}

void ModeSwitchSteps::DropCaches()
{
    Engine::AtlasPage::EvictAll();
    if (FXManager* effects = FXManager::Existing())
        effects->ClearCachedEvents();
}

void ModeSwitchSteps::SetUpScene()
{
    // With no active profile, the cameras and the scene stay as they were loaded.
    if (const RenderProfile* profile = RenderProfileManager::GetActiveProfile()) {
        profile->SetupEveryCamera();
        profile->SetupScene();
    }
}

Engine::Routine ScreenCovered()
{
    // Serves as the fader's callback and as the thing to wait for. It lives in the coroutine's
    // frame, so it is still there when the fader calls it.
    Engine::Awaited<> covered;
    Krel::UI::WindowsManager::FadeOut(covered);
    co_await covered;
}

} // namespace Tzor::Trevane
