/*
 * Queues banners and plays them one at a time. AddNotification appends to the waiting list and
 * starts a routine unless one is running. The routine takes out the banners for the current mode
 * in order of arrival and ends when none is left. OnModeReady stores the new mode and starts the
 * routine again, so banners for another mode stay in the list until that mode is ready.
 */
#include "ui/common/callouts/Banners.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel {

namespace AnimatorExtension = Tzor::Trevane::AnimatorExtension;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::GameModeType;

static const Engine::ComponentClasses<GlobalNotifierController, GlobalNotifierManager> notifierClasses;

static constexpr char BANNER_CLIP[] = "Global_NotifierTop";

void GlobalNotifierController::OnCreate()
{
    // Puts a new banner into the first pose of its clip before anything is played.
    AnimatorExtension::SampleAtTime(Object().Get<Engine::ClipPlayer>(), BANNER_CLIP, 0);
}

void GlobalNotifierController::PlayNotification(const NotificationInfo& info, std::function<void()> onComplete)
{
    if (Engine::Image* image = icon.Get()) {
        const auto sprite = KrelSpriteManager::Find(info.icon);
        // Without a sprite the image is hidden, and the banner shows its text alone.
        image->Object().SetActive(static_cast<bool>(sprite));
        image->SetSprite(sprite);
    }
    ::UI::RichTextExtension::Text(label, info.text);
    StartRoutine(
        AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(), BANNER_CLIP, std::move(onComplete)));
}

void GlobalNotifierManager::AddNotification(NotificationInfo info)
{
    if (GlobalNotifierManager* manager = Existing()) {
        manager->waiting.push_back(std::move(info));
        manager->TryToPlay();
    }
}

void GlobalNotifierManager::CleanUp()
{
    if (Existing() && Existing()->banner)
        Existing()->banner.Get()->Object().Destroy();
}

void GlobalNotifierManager::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_GAME_MODE_READY, this,
                                                      &GlobalNotifierManager::OnModeReady);
}

void GlobalNotifierManager::OnModeReady(const std::any& mode)
{
    if (const auto* type = std::any_cast<GameModeType>(&mode))
        currentModeType = *type;
    TryToPlay();
}

void GlobalNotifierManager::TryToPlay()
{
    // A second routine would play over the first. The running one searches the list again after
    // each banner, so it also finds those added meanwhile.
    if (!playing.IsRunning())
        playing = StartRoutine(PlayAllThatAreDue());
}

Engine::Routine GlobalNotifierManager::PlayAllThatAreDue()
{
    // Once the next mode has begun to load, its loading screen would hide the remaining banners of this mode.
    const auto* modes = Tzor::Trevane::GameModeManager::Existing();
    while (!modes || modes->CurrentModeType == currentModeType) {
        const auto due = std::ranges::find(waiting, currentModeType, &NotificationInfo::modeToShow);
        if (due == waiting.end())
            co_return;
        const NotificationInfo info = std::move(*due);
        // The entry is moved out and erased before the wait below, because AddNotification can
        // grow the vector meanwhile and make `due` invalid.
        waiting.erase(due);

        if (!banner) {
            banner = UIPrefabsManager::Load<GlobalNotifierController>("Krel/0.0_Global/Global_NotifierTop");
            // If the template can't be loaded, this notification is dropped. The list is one
            // shorter by now, so the loop still comes to an end.
            if (!banner)
                continue;
            Krel::UI::WindowsManager::AddToCanvas(banner.Get()->Object(), Krel::UI::UILayer::DIALOGUE);
        }

        // A change of the game mode destroys the banner, which then never reports its end.
        const Engine::Awaited<> shown;
        banner.Get()->PlayNotification(info, shown);
        // CleanUp ends the wait in the same way, and the next banner that is due then loads the
        // template again.
        co_await Engine::Until([this, &shown] { return shown.IsThere() || !banner; });
    }
}

} // namespace Krel
