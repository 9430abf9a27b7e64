#pragma once
// One of the player's cards as a button, with its level and duplicates, or a card that is still to be found. A tap on
// an owned card goes to the listener, and holding it shows its stats. A tap on any other card tells the player about
// it. One slot may show many cards in turn.

#include "canvas/CanvasGroup.h"
#include "ui/cards/views/LoadoutSlotProgressBarController.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/layout/SwapUtility.h"

#include <any>

namespace Krel::UI {

class StatsTooltipController;

class LoadoutSlotController : public Tzor::Trevane::UI::ButtonBaseController, public SwapUtility::ISwapable
{
public:
    static constexpr char CHARACTER_SLOT[] = "Krel/Cards/CharacterCardSlot";
    static constexpr char TOWER_SLOT[] = "Krel/Cards/TowerCardSlot";

    // Is notified of taps on the slot. It must be a component, as the slot holds it weakly.
    class ISlotEventListener
    {
    public:
        virtual ~ISlotEventListener() = default;
        virtual void OnClickSlot(LoadoutSlotController* slot) = 0; // null: no slot is selected any more; close the menu
    };

    enum class SlotState
    {
        NONE = -1,
        OWNED,
        COMING_SOON,
        NOT_FOUND,
    };

    int scrollIndex = 0;                               // the index of the list's cell that holds the slot
    Engine::Handle<Engine::SceneObject> menuContainer; // the card's menu follows this object

    // The slot fills the container. Null if the template is missing.
    static LoadoutSlotController* Create(Engine::SceneObject* container, std::string_view path = CHARACTER_SLOT);

    // With forceActive the card is shown as owned. A card that the game data doesn't know gets a blank face.
    void Init(UserCardPtr newCard, ISlotEventListener* listener, bool forceActive = false, bool tournamentView = false);
    const UserCardPtr& Card() const { return card; } // null before Init
    bool Updated(const UserCard& other) const;       // whether the card differs from the one that the slot holds
    UICharacterCardView* View() const { return characterCard.Get(); }
    LoadoutSlotProgressBarController* ProgressBar() const { return slotProgressBar.Get(); }

    void UpdateBar();
    void SetBarState(int currentLevel, int maxLevel, int accumulated, int required, int cost);
    void ToggleProgressBar(bool shown);

    SlotState CurrentState() const { return currentState; }
    void SetSlotState(SlotState state);
    void ToggleWiggle(bool on);
    void ToggleNewsNotifications(bool on); // switching it off also marks the card as seen

    void OnClickCard();
    void OnClickTowerCard();
    void CloseTooltip();

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerExit(Engine::PointerEvent& event) override;
    Engine::SceneObject& SwapTransform() const override { return Object(); }
    Engine::SceneObject* SwapContainer() const override { return Object().Parent(); }

    template <class F> static void Fields(F& f)
    {
        ButtonBaseController::Fields(f);
        f("cardContainer", &LoadoutSlotController::cardContainer);
        f("menuContainer", &LoadoutSlotController::menuContainer);
        f("newLabel", &LoadoutSlotController::newLabel);
        f("slotAnimation", &LoadoutSlotController::slotAnimation);
        f("slotProgressBar", &LoadoutSlotController::slotProgressBar);
        f("holdTooltipThreshold", &LoadoutSlotController::holdTooltipThreshold);
        f("tooltipYOffset", &LoadoutSlotController::tooltipYOffset);
        f.Method("OnClickCard", &LoadoutSlotController::OnClickCard);
        f.Method("OnClickTowerCard", &LoadoutSlotController::OnClickTowerCard);
    }

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnCardDonated(const std::any& payload);

    SlotState StateOf(const CardModel& model) const;
    UICharacterCardView::CharConfig CreateConfig(const CardModel& model, bool tournamentView) const;
    void MarkForTutorial();
    void AnswerTap(std::string_view event);
    void TellListener(LoadoutSlotController* selected) const;
    Engine::Routine ShowStatsWhileHeld(CardModelPtr model);

    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<Engine::CanvasGroup> newLabel;
    Engine::Handle<Engine::ClipPlayer> slotAnimation;
    Engine::Handle<LoadoutSlotProgressBarController> slotProgressBar;
    float holdTooltipThreshold = 1; // seconds
    float tooltipYOffset = 0.5f;

    UserCardPtr card;
    bool isForcedActive = false;
    SlotState currentState = SlotState::NONE;
    Engine::Handle<ISlotEventListener> slotEventListener;
    Engine::Handle<UICharacterCardView> characterCard;
    std::optional<std::string> tutorialPrefix; // the id that the template gave to the slot's tutorial target
    Engine::RoutineHandle holding;
    Engine::Handle<StatsTooltipController> statsTooltip;
};

} // namespace Krel::UI
