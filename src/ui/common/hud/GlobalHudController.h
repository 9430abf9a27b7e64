#pragma once
// The window on the OVERLAY layer that holds the top and bottom bars for as long as the menu lasts. It opens the hub,
// and shows level-ups and banners:
//
//     if (auto* hud = GlobalHudController::Find())
//         hud->AddLevelUpConfig({oldLevel, newLevel});

#include "modes/MenuMode.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/common/hud/GlobalTopBarController.h"
#include "ui/framework/windows/WindowController.h"

#include <any>
#include <deque>

namespace Krel::UI {

class GlobalHudController : public WindowController, public IMenuHud
{
public:
    static GlobalHudController* Find();      // null outside of the menu
    static GlobalTopBarController* TopBar(); // null outside of the menu

    // For screens that ask the server for something that changes the numbers of the top bar. While the bar is locked,
    // it doesn't follow the player's statistics; unlocking it shows the current ones. Does nothing outside of the menu.
    static void LockTopBar(bool locked);

    void Init(std::shared_ptr<MenuConfig> config) override;

    Engine::SceneObject* BottomBar() const { return bottomBar.Get(); }

    void ToggleTopBar(bool on); // false does nothing while the page needs the bar, or while a reward flies into it
    void Toggle(bool on);       // moves both bars out of sight, and back
    void GoToStoreSection(Tzor::Client::Model::Section section);

    // The level-up popup opens as soon as no other popup is open. A level that is already waiting is ignored.
    void AddLevelUpConfig(LevelUpConfig config);

private:
    friend class GlobalTopBarController;

    void OnCreate() override;
    void ShowGlobalNotification(const std::any& notification);
    Engine::Routine ShowLevelUps();

    Engine::Handle<GlobalTopBarController> topBar;
    Engine::Handle<Engine::SceneObject> bottomBar;
    std::optional<glm::vec3> originPosition;
    std::deque<LevelUpConfig> levelUps;
    Engine::RoutineHandle showingLevelUps;
    int flySequences = 0; // how many rewards are flying into this top bar or into a popup's own
};

} // namespace Krel::UI
