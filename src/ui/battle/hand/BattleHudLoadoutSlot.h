#pragma once
// One of the four cards of a hand. It shows whether the card is affordable, follows the finger, and tells its hand of
// taps and drags. Invisible until its intro. Its card belongs to the battle, which outlives the HUD.

#include "animation/ClipPlayer.h"
#include "canvas/pointer/PointerEvent.h"
#include "ui/battle/hand/ManaShadedCard.h"

namespace Krel::UI {

class BattleHudLoadoutSlot : public Engine::Component,
                             public Engine::IPointerDownHandler,
                             public Engine::IPointerUpHandler,
                             public Engine::IPointerEnterHandler,
                             public Engine::IPointerExitHandler,
                             public Engine::IDragHandler
{
public:
    // Is notified of the player's taps and drags on a slot. Positions are in pixels.
    class IBattleHudLoadoutSlotListener
    {
    public:
        virtual ~IBattleHudLoadoutSlotListener() = default;
        virtual void OnSlotClicked(BattleHudLoadoutSlot& slot) = 0;
        virtual void OnSlotBeginDrag(BattleHudLoadoutSlot& slot, glm::vec2 position) = 0;
        virtual void OnSlotDrag(BattleHudLoadoutSlot& slot, glm::vec2 position) = 0;
        virtual void OnSlotEndDrag(BattleHudLoadoutSlot& slot, glm::vec2 position) = 0;
        virtual bool IsSlotSelected(const BattleHudLoadoutSlot& slot) const = 0;
    };

    bool tapToUse = false; // the card can't be dragged: a tap selects it, and a touch of the arena places it

    // The listener and the layer are above the slot in the tree, and so outlive it.
    void Init(const CardData* shown, IBattleHudLoadoutSlotListener& listener, Engine::SceneObject& layer, int index);
    void DisableInputFunctionality();
    void PlayIntro();
    void ChangeCard(const CardData* shown); // null empties the slot
    void StateUpdate(float mana);

    void ShowSelected();
    void DeselectSlot();

    // True from the moment the card is dropped until the play has run or failed. Meanwhile the card is invisible and
    // takes no input.
    bool WaitingForResponse() const { return waitingForResponse; }
    void SetWaitingForResponse(bool waiting);

    const CardData* Card() const { return cardData; } // null while the slot is empty
    Engine::ClipPlayer& CardAnimation() const { return *stateAnimation.Get(); }
    int SlotIndex() const { return slotIndex; }
    bool Selected() const { return slotListener && slotListener->IsSlotSelected(*this); }
    bool IsAffordable() const { return isAffordable; }

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerEnter(Engine::PointerEvent&) override { pointerIn = true; }
    void OnPointerExit(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        f("picture", &BattleHudLoadoutSlot::picture);
        f("card", &BattleHudLoadoutSlot::stateAnimation);
        f("holder", &BattleHudLoadoutSlot::slotAnimation);
        f("holdTooltipThreshold", &BattleHudLoadoutSlot::holdTooltipThreshold);
        f("tooltipYOffset", &BattleHudLoadoutSlot::tooltipYOffset);
        f("tapToUse", &BattleHudLoadoutSlot::tapToUse);
    }

private:
    void OnDisable() override { CloseTooltip(); }
    bool TakesInput() const { return isDealt && cardData && !waitingForResponse; }
    Engine::Routine SwapIn(bool afterSwapOut);
    Engine::Routine Hold();
    void CloseTooltip();
    void ResetDragState();
    void SetOpacity(float alpha);

    Engine::Handle<ManaShadedCard> picture;
    Engine::Handle<Engine::ClipPlayer> stateAnimation; // plays the clips of the object that is dragged
    Engine::Handle<Engine::ClipPlayer> slotAnimation;  // plays the clips of the slot that holds that object
    float holdTooltipThreshold = 1;                    // seconds for which a card must be held to show its stats
    float tooltipYOffset = 0.5f;

    const CardData* cardData = nullptr;
    IBattleHudLoadoutSlotListener* slotListener = nullptr;
    Engine::SceneObject* dragLayer = nullptr;
    int slotIndex = -1;
    Engine::RoutineHandle swap;
    Engine::RoutineHandle hold;
    bool isDealt = false; // whether the slot already shows its current card, not the previous one
    bool isAffordable = false;
    bool isWiggling = false;
    bool dragging = false;
    bool pointerIn = false;
    bool waitingForResponse = false;
    bool showsTooltip = false;
};

} // namespace Krel::UI
