#pragma once
// The store's page of the hub: a display for each section that has offers, one below the other. While the page is
// locked it stays empty.

#include "animation/Tween.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/store/page/StoreController.h"
#include "ui/store/sections/StoreDisplayController.h"

namespace Engine {
class ScrollRect;
}

namespace Krel::UI {

class LoginPromptController;

class StoreTabController : public Tzor::Trevane::UI::TabViewCell, public IStorePage, public IStoreView
{
public:
    static constexpr char NOTIF_NEW_SPECIAL_ID[] = "NewSpecial";

    void RefreshStore() override;
    void OnFetchFailed() override;
    void GoToSection(Section section) override; // does nothing if the section has no offers
    void ShowFXForDrops(DropFx::Configs configs, glm::vec3 origin) override;
    void OnRetry();

    void OnTabWillBecomeActive() override;
    void OnTabDidBecomeActive() override;
    void OnTabDidBecomeInactive() override;

    template <class F> static void Fields(F& f)
    {
        f("scrollRect", &StoreTabController::scrollRect);
        f("container", &StoreTabController::container);
        f("scrollAnimTime", &StoreTabController::scrollAnimTime);
        f("cardFxTarget", &StoreTabController::cardFxTarget);
        f("loginPromptOverlay", &StoreTabController::loginPromptOverlay);
        f("waiting", &StoreTabController::waitingView);
        f("empty", &StoreTabController::emptyView);
        f.Method("OnRetry", &StoreTabController::OnRetry);
    }

private:
    void OnStart() override;
    void OnDestroy() override { storeController.reset(); }
    void OnDisable() override { EndScrolling(); }

    void Init();
    void CheckStoreUpdate() { storeController->CheckStoreUpdate(); }
    void OnGuildChange() { hasGuildChanged = true; }
    void OnGuildLevelUp(const std::any& /*previousLevel*/) { OnGuildChange(); }
    void ShowFace(bool isWaiting);
    StoreDisplayController::ViewConfig BuildViewConfigForSection(Section section);
    Engine::Routine ScrollTo(Engine::Handle<StoreDisplayController> display);
    void EndScrolling();
    void ShowCardDrop(const DropFx::DropFXConfig& card, glm::vec3 origin, DropFx::Callback done) const;

    Engine::Handle<Engine::ScrollRect> scrollRect;
    Engine::Handle<Engine::RectTransform> container; // the column that holds the sections
    float scrollAnimTime = 0.8f;                     // seconds
    Engine::Handle<Engine::SceneObject> cardFxTarget;
    Engine::Handle<LoginPromptController> loginPromptOverlay;
    Engine::Handle<Engine::SceneObject> waitingView;
    Engine::Handle<Engine::SceneObject> emptyView; // shown without any offers; has a button to fetch them again

    std::unique_ptr<StoreController> storeController; // null while the page is locked
    std::map<Section, Engine::Handle<StoreDisplayController>> storeSections;
    Engine::RoutineHandle scrolling;
    Engine::Tween scrollTween;
    bool introPlayed = false;
    bool hasGuildChanged = false; // whether the player has changed guilds since they last looked at the page
};

} // namespace Krel::UI
