/*
 * Chooses between two popups by the kind of card: towers and abilities get
 * TowerInfoPopupController, the rest CardInfoPopupController. A missing card or an id without a
 * model opens nothing, and a popup that doesn't open is skipped, so callers get no answer either
 * way.
 */
#include "ui/cards/popups/CardPopups.h"

#include "ui/cards/popups/CardInfoPopupController.h"
#include "ui/cards/popups/TowerInfoPopupController.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI::CardPopups {

void ShowInfo(const CardModelPtr& card, int level, bool forceActive)
{
    if (!card)
        return;
    // The tower popup takes a player's card and not a model, so a display card goes through the
    // other overload. Without actions it gets no buttons, and forceActive isn't passed on.
    if (CardRules::IsTowerOrAbility(*card))
        ShowInfo(CardRules::DisplayCard(card->id, level));
    else if (auto* popup = WindowsManager::Open<CardInfoPopupController>(CardInfoPopupController::PATH, UILayer::POPUP))
        popup->Init(card, level, forceActive);
}

void ShowInfo(const UserCardPtr& card, CardAction onUpgrade, CardAction onUse)
{
    const CardModelPtr model = card ? CardRules::Find(card->id) : nullptr;
    if (!model)
        return;
    if (!CardRules::IsTowerOrAbility(*model)) {
        if (auto* popup = WindowsManager::Open<CardInfoPopupController>(CardInfoPopupController::PATH, UILayer::POPUP))
            popup->Init(card, std::move(onUpgrade), std::move(onUse));
    } else if (auto* popup =
                   WindowsManager::Open<TowerInfoPopupController>(TowerInfoPopupController::PATH, UILayer::POPUP)) {
        popup->Init(card, std::move(onUse));
    }
}

void ShowCallout(const std::string& text, bool atTop)
{
    using Callouts = GlobalCalloutsController;
    const auto place = atTop ? Callouts::PresetPosition::TOP : Callouts::PresetPosition::MIDDLE;
    Callouts::ShowCallout(text, {.uiPosition = Callouts::GetPresetPosition(place)});
}

} // namespace Krel::UI::CardPopups
