/*
 * Builds the bar's buttons from a list of configs and keeps them in step with the hub's open page.
 * Init stores the configs, makes a button for each and hands them to the toggle group with the bar
 * as its delegate. A selected button comes back to OnButtonSelected as an index into
 * buttonConfigs, so buttons and configs must keep the same order. SetCurrent works the other way:
 * the hub reports its page, and the bar follows. Each button looks after its own highlight and
 * tooltip.
 */
#include "ui/hub/frame/GlobalBottomBarController.h"

#include "canvas/layout/Layout.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "tutorial/FtueComponent.h"
#include "tutorial/FtueManager.h"
#include "ui/common/badges/PlayerGuildIconController.h"
#include "ui/common/hub/MainHub.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Events::NotificationType;

static const Engine::ComponentClasses<GlobalBottomBarController, GlobalBottomBarButtonController> bottomBarClasses;

void GlobalBottomBarButtonController::OnStart()
{
    onClick.Add({this, &GlobalBottomBarButtonController::OnClick});
}

void GlobalBottomBarButtonController::OnClick()
{
    GlobalTooltipController::CloseTooltip(tooltip.Get());
    SetHighlight(false);
}

void GlobalBottomBarButtonController::ToggleTooltip(bool on)
{
    SafeSetActive(tooltip, on);
}

void GlobalBottomBarButtonController::SetImage(std::string_view spriteName)
{
    if (icon)
        icon.Get()->SetSprite(KrelSpriteManager::Find(spriteName));
}

// The component goes on the icon's own object, and GetOrAdd keeps a repeated call from adding a
// second one.
void GlobalBottomBarButtonController::ShowPlayersGuildBadge()
{
    if (icon)
        icon.Get()->Object().GetOrAdd<PlayerGuildIconController>();
}

void GlobalBottomBarButtonController::SetHighlight(bool on)
{
    SafeSetActive(highlight, on);
}

void GlobalBottomBarButtonController::ShowTooltip(std::string text)
{
    tooltip = UIPrefabsManager::Load<GlobalTooltipController>("Krel/Tooltips/BottomBarTooltip");
    if (!tooltip)
        return;
    // Offset and text are set first and the layout is flushed after them, so that
    // ShowStaticTooltip places the tooltip with the size its new text needs.
    tooltip.Get()->yOffset = 40;
    tooltip.Get()->SetText(std::move(text));
    Engine::Layout::Flush();
    // If the template names no notification object, the tooltip points at the button itself.
    GlobalTooltipController::ShowStaticTooltip(tooltip.Get(), notification ? *notification.Get() : Object(),
                                               UILayer::OVERLAY);
    // The HUD fills the layer, so the tooltip stays where it is: above the bar, and hidden with it.
    if (GlobalHudController* hud = GlobalHudController::Find())
        tooltip.Get()->Object().SetParent(&hud->Object());
}

void GlobalBottomBarController::Init(std::vector<BtnConfig> configs)
{
    // Stored before the toggle group starts: its Init clicks the first button, and
    // OnButtonSelected then reads buttonConfigs[0].
    buttonConfigs = std::move(configs);
    Tzor::Trevane::UI::ButtonBaseToggleGroup::ButtonList buttons;
    GlobalBottomBarButtonController* store = nullptr;
    for (const BtnConfig& config : buttonConfigs) {
        GlobalBottomBarButtonController* button = CreateButton(config);
        // A button that failed to load is added as null, which keeps the later ones at the index
        // of their config.
        buttons.push_back(button);
        if (config.id == "rewards")
            store = button;
    }
    if (toggleGroup)
        toggleGroup.Get()->Init(std::move(buttons), this);

    auto& badges = Tzor::Events::NotificationsManager::Instance();
    if (store && badges.GetNotificationsCountForID(NotificationType::STORE, "NewSpecial") > 0 &&
        !IsScreenLocked(HubScreens::REWARDS)) {
        store->SetHighlight(true);
        store->ShowTooltip(Tzor::Trevane::Localize("ID_STORE_TOOLTIP_SPECIAL_OFFER"));
    }
}

// The id supplies the other names: "loadout" gives the object "Tab_loadout" and the text key
// "ID_TAB_LOADOUT". The "chat" button shows the guild's badge in place of a sprite, so its
// spritePath is not read here.
GlobalBottomBarButtonController* GlobalBottomBarController::CreateButton(const BtnConfig& config)
{
    auto* button = UIPrefabsManager::Load<GlobalBottomBarButtonController>(
        config.id == "loadout" ? "Krel/0.0_Global/BtnGlobalMenu_loadout" : "Krel/0.0_Global/BtnGlobalMenu",
        buttonsContainer.Get());
    if (!button)
        return nullptr;
    const std::string upperId = Tzor::Trevane::ToUpper(config.id);
    button->Object().name = "Tab_" + config.id;
    button->SetText(Tzor::Trevane::Localize("ID_TAB_" + upperId));
    if (config.id == "chat")
        button->ShowPlayersGuildBadge();
    else
        button->SetImage(config.spritePath);

    // The template's id serves as a prefix; with the tab's name appended, each button becomes a
    // tutorial target of its own.
    if (auto* target = button->Object().Get<Tzor::FTE::FtueComponent>())
        target->SetId(target->Id() + upperId);
    // The rewards badge is only remembered here. It gets its type in ShowStoreBadge, once the
    // store is known to be unlocked.
    auto* badge = button->Object().GetBelow<Tzor::Events::NotificationsListenerController>();
    if (badge && config.id == "chat")
        badge->SetType(NotificationType::CHAT);
    else if (badge && config.id == "battle" && !Tzor::FTE::FtueManager::InFteBattles()) // the tutorial hides quests
        badge->SetType(NotificationType::QUESTS);
    else if (config.id == "rewards")
        storeBadge = badge;
    return button;
}

void GlobalBottomBarController::ShowStoreBadge()
{
    if (storeBadge)
        storeBadge.Get()->SetType(NotificationType::STORE);
}

void GlobalBottomBarController::SetCurrent(int index)
{
    if (toggleGroup)
        toggleGroup.Get()->SelectButton(index);

    // On the guild's page a tooltip would cover the input field.
    const bool isGuildPage = index >= 0 && index < std::ssize(buttonConfigs) && buttonConfigs[index].id == "chat";
    // Only the active state changes, so a tooltip that was not clicked away returns when the
    // player leaves the guild's page. An index outside the configs counts as another page.
    for (auto* button : Object().GetAllBelow<GlobalBottomBarButtonController>())
        button->ToggleTooltip(!isGuildPage);
}

// The index must be a position in the list given to Init. A config without an action is allowed
// and does nothing.
void GlobalBottomBarController::OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController&)
{
    if (const auto& action = buttonConfigs[index].buttonClickAction)
        action();
}

} // namespace Krel::UI
