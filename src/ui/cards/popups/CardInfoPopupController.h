#pragma once
// The popup of a unit or spell. It shows either the player's copy with its progress and buttons, or any card at any
// level. It leaves the upgrade itself to its opener, but first offers gold to a player who has too little.

#include "ui/cards/popups/CardInfoPopupBase.h"
#include "ui/cards/views/LoadoutSlotController.h"

namespace Krel::UI {

class CardInfoPopupController : public CardInfoPopupBase
{
public:
    static constexpr char PATH[] = "Krel/3.0_DeckManagement/3.1_CardInfo";

    // A button is shown for each action that isn't empty. A click on it closes the popup.
    void Init(UserCardPtr owned, CardPopups::CardAction upgradeAction, CardPopups::CardAction useAction);
    void Init(const CardModelPtr& shown, int level, bool forceActive);

    void OnClickUpgrade();

    void SetDefaultView() const; // without the parts that only an upgradable card has
    void SetUpgradableView() const;

    template <class F> static void Fields(F& f)
    {
        CardInfoPopupBase::Fields(f);
        f("topBar", &CardInfoPopupController::topBarContainer);
        f("slot", &CardInfoPopupController::slot);
        f("barRoom", &CardInfoPopupController::barRoom);
        f("rarity", &CardInfoPopupController::rarityText);
        f("unitType", &CardInfoPopupController::unitTypeText);
        f("upgradeCost", &CardInfoPopupController::upgradeCostText);
        f("xpGain", &CardInfoPopupController::xpGainText);
        f("maxLevelText", &CardInfoPopupController::maxLevelText);
        f("maxLevelGroup", &CardInfoPopupController::maxLevelGroup);
        f("upgradeButton", &CardInfoPopupController::upgradeButton);
        f("showWhenUpgradable", &CardInfoPopupController::showWhenUpgradable);
        f("hideWhenUpgradable", &CardInfoPopupController::hideWhenUpgradable);
        f("hideInMaxState", &CardInfoPopupController::hideInMaxState);
        f.Method("OnClickUpgrade", &CardInfoPopupController::OnClickUpgrade);
    }

private:
    void ShowOwnParts(int level) override;
    bool PreviewsUpgrade() const override { return ShowsProgress() && CardProgress::Of(*card).IsUpgradable(); }
    bool ShowsProgress() const { return isOwnCopy && !tournamentView; }
    void ShowProgress();
    int GetXpGain() const;

    Engine::Handle<Engine::SceneObject> topBarContainer;
    Engine::Handle<LoadoutSlotController> slot;
    Engine::Handle<Engine::SceneObject> barRoom;
    Engine::Handle<Engine::Label> rarityText;
    Engine::Handle<Engine::Label> unitTypeText;
    Engine::Handle<Engine::Label> upgradeCostText;
    Engine::Handle<Engine::Label> xpGainText;
    Engine::Handle<Engine::Label> maxLevelText;
    Engine::Handle<Engine::SceneObject> maxLevelGroup;
    Button upgradeButton;
    ObjectGroup showWhenUpgradable;
    ObjectGroup hideWhenUpgradable;
    ObjectGroup hideInMaxState;

    CardPopups::CardAction onUpgrade;
    bool isOwnCopy = false;
    bool isForcedActive = false;
};

} // namespace Krel::UI
