/*
 * Builds the frame of the menu: Init loads the two bars below this window and then opens the hub
 * on the SCREEN layer. Requests for a store section pass from the top bar through here to the hub.
 * Level-ups wait in a queue that a single routine empties, and global notifications are handed on
 * to the notifier. The counter flySequences is changed by GlobalTopBarController, whose
 * ForceVisible uses it to keep the bar from being hidden.
 */
#include "ui/common/hud/GlobalHudController.h"

#include "animation/Tween.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/common/callouts/Banners.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<GlobalHudController> globalHudClass;

GlobalHudController* GlobalHudController::Find()
{
    return WindowsManager::Existing() ? WindowsManager::GetLayerComponent<GlobalHudController>(UILayer::OVERLAY)
                                      : nullptr;
}

GlobalTopBarController* GlobalHudController::TopBar()
{
    const GlobalHudController* hud = Find();
    return hud ? hud->topBar.Get() : nullptr;
}

void GlobalHudController::LockTopBar(bool locked)
{
    GlobalTopBarController* bar = TopBar();
    // Unlocking goes through UpdateValues, which clears the lock and also shows what changed while
    // it was set.
    if (bar && locked)
        bar->LockUpdates(true);
    else if (bar)
        bar->UpdateValues();
}

void GlobalHudController::Init(std::shared_ptr<MenuConfig> config)
{
    bottomBar = UIPrefabsManager::Load("Krel/0.0_Global/GlobalBottomBar", &Object());
    topBar = UIPrefabsManager::Load<GlobalTopBarController>("Krel/0.0_Global/GlobalTopBar", &Object());
    if (topBar)
        topBar.Get()->Init([this](Tzor::Client::Model::Section section) { GoToStoreSection(section); });
    if (auto* hub = WindowsManager::Open<IMainHub>("Krel/2.0_MainHub/MainHub", UILayer::SCREEN))
        hub->Init(std::move(config));
}

void GlobalHudController::ToggleTopBar(bool on)
{
    GlobalTopBarController* bar = topBar.Get();
    const IMainHub* hub = IMainHub::Find();
    // Only hiding can be refused; showing needs nothing but a bar.
    if (!bar || (!on && (bar->ForceVisible() || (hub && hub->ShouldShowBarForCurrentScreen()))))
        return;
    // Input switches at once, while the picture takes 0.3 seconds to fade. A bar that is fading
    // out therefore takes no more clicks.
    bar->CanvasGroup().blocksHits = bar->CanvasGroup().interactable = on;
    // An earlier fade that is still running would otherwise work against the new one.
    Engine::Tween::CancelAll(bar->Object());
    Engine::Tween::To(bar->Object(), "alpha", on ? 1.f : 0.f, 0.3f);
}

void GlobalHudController::Toggle(bool on)
{
    // The position is stored once, on the first call and before the window moves, so repeated
    // calls with false can't replace it with the place out of sight.
    if (!originPosition)
        originPosition = Object().WorldPosition();
    Object().SetWorldPosition(on ? *originPosition : glm::vec3(0, 1000, 0));
}

void GlobalHudController::GoToStoreSection(Tzor::Client::Model::Section section)
{
    if (IMainHub* hub = IMainHub::Find())
        hub->GoToStoreSection(section);
}

void GlobalHudController::AddLevelUpConfig(LevelUpConfig config)
{
    // Only the new level is compared, and only with those still waiting.
    if (std::ranges::count(levelUps, config.newLevel, &LevelUpConfig::newLevel) > 0)
        return;
    levelUps.push_back(config);
    // One routine serves the whole queue. It ends when the queue is empty, so the next level-up
    // has to start it again.
    if (!showingLevelUps.IsRunning())
        showingLevelUps = StartRoutine(ShowLevelUps());
}

Engine::Routine GlobalHudController::ShowLevelUps()
{
    while (!levelUps.empty()) {
        // Looked at once per frame. The popup opened below counts as well, so the next level waits
        // until it is closed.
        if (WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 0) {
            const LevelUpConfig config = levelUps.front();
            levelUps.pop_front();
            if (auto* popup = OpenPopup<IPlayerLevelUpPopup>())
                popup->Init(config);
        }
        co_await Engine::NextFrame();
    }
}

void GlobalHudController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_SEND_GLOBAL_NOTIFICATION, this,
                                                      &GlobalHudController::ShowGlobalNotification);
}

void GlobalHudController::ShowGlobalNotification(const std::any& notification)
{
    if (const auto* info = std::any_cast<NotificationInfo>(&notification))
        GlobalNotifierManager::AddNotification(*info);
}

} // namespace Krel::UI
