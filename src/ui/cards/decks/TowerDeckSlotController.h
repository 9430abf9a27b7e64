#pragma once
// The slot of a deck's tower or ability, with the button to choose another card. Without a card the slot is locked, and
// answers taps with a callout.

#include "ui/cards/views/UICharacterCardView.h"
#include "ui/common/badges/NotificationsListenerController.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Krel::UI {

class TowerDeckSlotController : public Engine::Component
{
public:
    using OnEquipped = std::function<void(int slotIndex, const UserCardPtr& card)>;

    // The type is TOWER or SPECIAL. The callback may be empty, and isn't called once the slot is gone.
    void Init(int index, UserCardPtr equipped, OnEquipped onEquipped, CardTypes type);
    glm::vec3 SwapTarget() const; // the middle of the slot's card, in world coordinates

    void OnChangeCard(const UserCardPtr& chosen);
    void OnClickChange();
    void OnClickCard();

    template <class F> static void Fields(F& f)
    {
        f("cardContainer", &TowerDeckSlotController::cardContainer);
        f("nameText", &TowerDeckSlotController::nameText);
        f("leagueName", &TowerDeckSlotController::leagueName);
        f("leagueNumber", &TowerDeckSlotController::leagueNumber);
        f("slotTypeText", &TowerDeckSlotController::slotTypeText);
        f("notifier", &TowerDeckSlotController::notifierWidget);
        f("change", &TowerDeckSlotController::changeButton);
        f.Method("OnClickChange", &TowerDeckSlotController::OnClickChange);
        f.Method("OnClickCard", &TowerDeckSlotController::OnClickCard);
    }

private:
    void SetUpCard(const CardModel* model);
    void SetUpTexts(const CardModel* model);
    std::string TextForType(std::string_view keyPrefix) const;
    Tzor::Events::NotificationType NewsType() const;

    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<Engine::Label> nameText;
    Engine::Handle<Engine::Label> leagueName;
    Engine::Handle<Engine::Label> leagueNumber;
    Engine::Handle<Engine::Label> slotTypeText;
    Engine::Handle<Tzor::Events::NotificationsListenerController> notifierWidget;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> changeButton;

    int slotIndex = 0;
    UserCardPtr card;
    OnEquipped onCardEquipped;
    CardTypes slotType = CardTypes::TOWER;
    Engine::Handle<UICharacterCardView> cardView;
};

} // namespace Krel::UI
