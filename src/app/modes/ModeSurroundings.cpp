/*
 * Carries out the steps of a mode change by passing them on to the window fader, the caches and
 * the render profile. The object registers itself when it is built and unregisters when it is
 * destroyed, so it must outlive every mode change that looks it up.
 */
#include "app/modes/ModeSurroundings.h"

#include "foundation/ServiceLocator.h"
#include "fx/FXManager.h"
#include "graphics/images/AtlasPage.h"
#include "net/requests/Awaited.h"
#include "render/profiles/RenderProfileManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

ModeSurroundings::ModeSurroundings()
{
    Services::ServiceLocator::Register<IModeSurroundings>(*this);
}

ModeSurroundings::~ModeSurroundings()
{
    Services::ServiceLocator::Unregister<IModeSurroundings>(*this);
}

void ModeSurroundings::CoverScreen(std::function<void()> covered)
{
    Krel::UI::WindowsManager::FadeOut(std::move(covered));
}

void ModeSurroundings::UncoverScreen()
{
    Krel::UI::WindowsManager::FadeIn();
}

void ModeSurroundings::DropCaches()
{
    Engine::AtlasPage::EvictAll();
    // Clears the effects only if their manager exists already.
    if (FXManager* effects = FXManager::Existing())
        effects->ClearCachedEvents();
}

void ModeSurroundings::SetUpScene()
{
    if (const RenderProfile* profile = RenderProfileManager::GetActiveProfile()) {
        profile->SetupEveryCamera();
        profile->SetupScene();
    }
}

Engine::Routine ScreenCovered()
{
    // The fader calls this object when it is done, which resumes the routine.
    Client::Awaited<> covered;
    Krel::UI::WindowsManager::FadeOut(covered);
    co_await covered;
}

} // namespace Tzor::Trevane
