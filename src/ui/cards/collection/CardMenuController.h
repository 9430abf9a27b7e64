#pragma once
// The small menu over a tapped card: a copy of the card, and buttons for what the player can do with the card. The menu
// only tells its listener what the player chooses. Screens show it through a CardMenuHost.

#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/layout/ObjectGroup.h"

namespace Krel::UI {

class CardMenuController : public Engine::Component, public Engine::IDragHandler
{
public:
    // The listener must be a component, as the menu holds it weakly.
    class ICardMenuListener
    {
    public:
        virtual ~ICardMenuListener() = default;
        virtual void OnEquipCard(UserCardPtr) {}
        // Opens the card's popup. The upgrade button calls this too, since the popup asks before it upgrades the card.
        virtual void OnClickInfo(UserCardPtr card) = 0;
        virtual void OnClickRequest(UserCardPtr) {}
        virtual void OnClick() = 0; // the player has tapped the menu itself
    };

    void Init(UserCardPtr shown, ICardMenuListener* newListener);
    void InitRequestable(UserCardPtr shown, ICardMenuListener* newListener); // for a card to request from the guild
    void SetTransformToFollow(Engine::SceneObject* anchor);

    void OnClick();
    void OnClickInfo() { Tell(&ICardMenuListener::OnClickInfo); }
    void OnClickUse() { Tell(&ICardMenuListener::OnEquipCard); }
    void OnClickUpgrade();
    void OnClickRequest() { Tell(&ICardMenuListener::OnClickRequest); }

    void OnDrag(Engine::PointerEvent&) override {} // so that dragging the menu doesn't scroll the list below it

    template <class F> static void Fields(F& f)
    {
        f("cardContainer", &CardMenuController::cardContainer);
        f("cardName", &CardMenuController::cardName);
        f("animation", &CardMenuController::animation);
        f("upgradeButton", &CardMenuController::upgradeButton);
        f("showWhenUpgradable", &CardMenuController::showWhenUpgradable);
        f("hideWhenUpgradable", &CardMenuController::hideWhenUpgradable);
        f("showWhenEquipable", &CardMenuController::showWhenEquipable);
        f("hideWhenEquipable", &CardMenuController::hideWhenEquipable);
        f("showWhenRequestable", &CardMenuController::showWhenRequestable);
        f("hideWhenRequestable", &CardMenuController::hideWhenRequestable);
        f.Method("OnClick", &CardMenuController::OnClick);
        f.Method("OnClickInfo", &CardMenuController::OnClickInfo);
        f.Method("OnClickUse", &CardMenuController::OnClickUse);
        f.Method("OnClickUpgrade", &CardMenuController::OnClickUpgrade);
        f.Method("OnClickRequest", &CardMenuController::OnClickRequest);
    }

private:
    void OnLateUpdate() override;
    void Open(UserCardPtr shown, ICardMenuListener* newListener);
    void Tell(void (ICardMenuListener::*action)(UserCardPtr)) const;

    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<Engine::Label> cardName; // below the picture
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> upgradeButton;
    ObjectGroup showWhenUpgradable;
    ObjectGroup hideWhenUpgradable;
    ObjectGroup showWhenEquipable;
    ObjectGroup hideWhenEquipable;
    ObjectGroup showWhenRequestable;
    ObjectGroup hideWhenRequestable;

    UserCardPtr card;
    Engine::Handle<ICardMenuListener> listener;
    Engine::Handle<UICharacterCardView> characterCard;
    Engine::Handle<Engine::SceneObject> transformToFollow;
};

} // namespace Krel::UI
