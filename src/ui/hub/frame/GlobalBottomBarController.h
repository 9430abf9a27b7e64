#pragma once
// The row of buttons that leads to the hub's pages. It is a part of the HUD, and knows the pages only by their ids.

#include "canvas/Image.h"
#include "ui/common/badges/NotificationsListenerController.h"
#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/framework/controls/ButtonBaseToggleGroup.h"

namespace Krel::UI {

class GlobalBottomBarButtonController : public Tzor::Trevane::UI::ButtonBaseController
{
public:
    void SetImage(std::string_view spriteName);
    void ShowPlayersGuildBadge();

    // The highlight and the tooltip stay until the button is clicked.
    void SetHighlight(bool on);
    void ShowTooltip(std::string text);
    void ToggleTooltip(bool on); // hides it for a while

    template <class F> static void Fields(F& f)
    {
        ButtonBaseController::Fields(f);
        f("icon", &GlobalBottomBarButtonController::icon);
        f("highlight", &GlobalBottomBarButtonController::highlight);
        f("notification", &GlobalBottomBarButtonController::notification);
    }

private:
    void OnStart() override;
    void OnClick();

    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::SceneObject> highlight;
    Engine::Handle<Engine::SceneObject> notification; // where the tooltip points
    Engine::Handle<GlobalTooltipController> tooltip;
};

class GlobalBottomBarController : public Engine::Component, public Tzor::Trevane::UI::IButtonBaseToggleGroupDelegate
{
public:
    struct BtnConfig
    {
        std::string id; // the page's id, in lower case
        std::string spritePath;
        std::function<void()> buttonClickAction;
    };

    void Init(std::vector<BtnConfig> configs); // also clicks the first button
    const std::vector<BtnConfig>& Configs() const { return buttonConfigs; }
    void SetCurrent(int index); // selects the button without running its action
    void ShowStoreBadge();      // only call this if the store is unlocked

    template <class F> static void Fields(F& f)
    {
        f("buttons", &GlobalBottomBarController::buttonsContainer);
        f("toggleGroup", &GlobalBottomBarController::toggleGroup);
    }

private:
    void OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController& button) override;
    GlobalBottomBarButtonController* CreateButton(const BtnConfig& config);

    Engine::Handle<Engine::SceneObject> buttonsContainer;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseToggleGroup> toggleGroup;
    Engine::Handle<Tzor::Events::NotificationsListenerController> storeBadge;
    std::vector<BtnConfig> buttonConfigs;
};

} // namespace Krel::UI
