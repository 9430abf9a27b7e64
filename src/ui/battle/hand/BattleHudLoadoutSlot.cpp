/*
 * Runs one card slot of the hand, from dealing the card to dragging it out. Init leaves the card
 * invisible; PlayIntro or ChangeCard then starts SwapIn, which sets isDealt and so lets TakesInput
 * accept touches. Taps and drags go to the listener, which owns the selection; the slot asks for
 * it back through Selected(). During a drag the card object hangs under dragLayer, and
 * DeselectSlot or ChangeCard returns it through ResetDragState.
 */
#include "ui/battle/hand/BattleHudLoadoutSlot.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "model/gamedata/Cards.h"
#include "render/RenderGlobals.h"
#include "ui/battle/hand/BattleHudManaBarController.h"
#include "ui/cards/stats/StatsTooltipController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleHudLoadoutSlot> loadoutSlotClass;

namespace {

// The card object (stateAnimation) plays the down, select and swap clips, and the holder around it
// (slotAnimation) plays the active and wiggle clips, so both kinds can run at once. The idle clip
// is played on both.
constexpr char CLIP_BTN_IDLE[] = "BtnLoadoutSlotIdle";
constexpr char CLIP_BTN_DOWN[] = "BtnLoadoutSlotDown";
constexpr char CLIP_BTN_SELECT[] = "BtnLoadoutSlotSelected";
constexpr char CLIP_BTN_SELECT_TRANSITION[] = "BtnLoadoutSlotSelectedTransition";
constexpr char CLIP_BTN_SWAP_OUT[] = "BtnLoadoutSlotSwapOut";
constexpr char CLIP_BTN_SWAP_IN[] = "BtnLoadoutSlotSwapIn";
constexpr char CLIP_BTN_ACTIVE[] = "BtnLoadoutSlotActive";
constexpr char CLIP_BTN_WIGGLE[] = "CardStateWiggle";

} // namespace

void BattleHudLoadoutSlot::Init(const CardData* shown, IBattleHudLoadoutSlotListener& listener,
                                Engine::SceneObject& layer, int index)
{
    cardData = shown;
    slotListener = &listener;
    dragLayer = &layer;
    slotIndex = index;
    picture.Get()->Show(cardData);
    SetOpacity(0);
}

void BattleHudLoadoutSlot::DisableInputFunctionality()
{
    Engine::CanvasGroup::Of(Object()).blocksHits = false;
}

void BattleHudLoadoutSlot::PlayIntro()
{
    if (!cardData || isDealt)
        return;
    AudioManager::PlayIdFromAudioBank("battle_cardfly");
    ChangeCard(cardData);
}

void BattleHudLoadoutSlot::ChangeCard(const CardData* shown)
{
    // The swap-out clip is only for a card that is still on show. One that waits for a response is
    // already invisible, so its successor just swaps in. The flag must be read before it is
    // cleared two lines below.
    const bool replacesOne = std::exchange(isDealt, false) && !waitingForResponse;
    cardData = shown;
    waitingForResponse = dragging = false;
    swap.Stop();
    // Stops a running Hold() too, which would otherwise read the new cardData, possibly null, when
    // its wait ends.
    CloseTooltip();
    ResetDragState();
    if (cardData) {
        swap = StartRoutine(SwapIn(replacesOne));
        return;
    }
    slotAnimation.Get()->Play(CLIP_BTN_IDLE);
    isWiggling = isAffordable = false;
    // Needed after ResetDragState, which has just made the card opaque.
    SetOpacity(0);
}

Engine::Routine BattleHudLoadoutSlot::SwapIn(bool afterSwapOut)
{
    if (afterSwapOut)
        co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(stateAnimation, CLIP_BTN_SWAP_OUT);
    // The picture changes only after the swap-out clip, so the old card stays visible until it has
    // left. Input is accepted from the start of the swap-in clip, not from its end.
    picture.Get()->Show(cardData);
    stateAnimation.Get()->Replay(CLIP_BTN_SWAP_IN);
    stateAnimation.Get()->Queue(CLIP_BTN_IDLE);
    isDealt = true;
}

void BattleHudLoadoutSlot::StateUpdate(float mana)
{
    if (!cardData)
        return;
    const float shown = picture.Get()->FollowMana(mana, cardData->model->cost);
    // Compares the eased mana, not the real one, so the clip starts in the same call in which the
    // picture lights up.
    const bool wasAffordable = std::exchange(isAffordable, shown >= cardData->model->cost);
    const bool isFull = isAffordable && shown >= BattleHudManaBarController::MAX_MANA;

    Engine::ClipPlayer& holder = *slotAnimation.Get();
    if (isAffordable && !wasAffordable) {
        holder.Replay(CLIP_BTN_ACTIVE);
        // The active clip has replaced any wiggle. While it plays, the branch below is held back;
        // as isFull still differs from isWiggling, a later call starts the wiggle.
        isWiggling = false;
    } else if (isFull != isWiggling && !holder.IsPlaying(CLIP_BTN_ACTIVE)) {
        holder.Play(isFull ? CLIP_BTN_WIGGLE : CLIP_BTN_IDLE);
        isWiggling = isFull;
    }
}

void BattleHudLoadoutSlot::ShowSelected()
{
    stateAnimation.Get()->Play(CLIP_BTN_SELECT_TRANSITION);
    stateAnimation.Get()->Queue(CLIP_BTN_SELECT);
}

void BattleHudLoadoutSlot::DeselectSlot()
{
    // Without this check, ResetDragState would make a card visible again while it waits for its
    // response.
    if (!TakesInput())
        return;
    dragging = false;
    stateAnimation.Get()->Play(CLIP_BTN_IDLE);
    ResetDragState();
}

void BattleHudLoadoutSlot::SetWaitingForResponse(bool waiting)
{
    // Clearing the flag doesn't bring the card back. A later DeselectSlot or ChangeCard does that,
    // and DeselectSlot works only once the flag is cleared.
    waitingForResponse = waiting;
    if (waiting)
        SetOpacity(0);
}

void BattleHudLoadoutSlot::ResetDragState()
{
    Engine::SceneObject& card = stateAnimation.Get()->Object();
    card.SetParent(&slotAnimation.Get()->Object(), Engine::Placement::LOCAL);
    Engine::RectTransform::Of(card).SetAnchoredPosition({0, 0});
    SetOpacity(1);
}

void BattleHudLoadoutSlot::SetOpacity(float alpha)
{
    Engine::CanvasGroup::Of(stateAnimation.Get()->Object()).SetAlpha(alpha);
}

void BattleHudLoadoutSlot::OnPointerDown(Engine::PointerEvent&)
{
    if (!TakesInput())
        return;
    dragging = false;
    pointerIn = true;
    stateAnimation.Get()->Play(CLIP_BTN_DOWN);
    if (!hold.IsRunning())
        hold = StartRoutine(Hold());
}

Engine::Routine BattleHudLoadoutSlot::Hold()
{
    co_await Engine::Seconds(holdTooltipThreshold);
    showsTooltip = StatsTooltipController::ShowPreview(cardData->model, cardData->level, Object(), tooltipYOffset,
                                                       UILayer::OVERLAY);
}

void BattleHudLoadoutSlot::CloseTooltip()
{
    // Hides the tooltip only if this slot opened it, so one opened from elsewhere is left alone.
    hold.Stop();
    if (std::exchange(showsTooltip, false))
        StatsTooltipController::HideStatsTooltip();
}

void BattleHudLoadoutSlot::OnPointerUp(Engine::PointerEvent&)
{
    // Comes before the check, so the tooltip also closes when the slot no longer takes input.
    CloseTooltip();
    if (!TakesInput() || dragging)
        return;
    if (pointerIn && !Selected())
        slotListener->OnSlotClicked(*this);
    // Asked again because the listener may have changed the selection in OnSlotClicked. Either
    // branch also ends the pressed pose.
    if (Selected())
        ShowSelected();
    else
        DeselectSlot();
}

void BattleHudLoadoutSlot::OnPointerExit(Engine::PointerEvent&)
{
    CloseTooltip();
    pointerIn = false;
}

void BattleHudLoadoutSlot::OnBeginDrag(Engine::PointerEvent& event)
{
    if (!TakesInput() || tapToUse)
        return;
    CloseTooltip();
    slotListener->OnSlotBeginDrag(*this, event.position);
    // Set after the listener's call, so a DeselectSlot on this slot from within it doesn't cancel
    // the new drag.
    dragging = true;
    stateAnimation.Get()->Object().SetParent(dragLayer, Engine::Placement::LOCAL);
    ShowSelected();
}

// As the card is dragged up out of the hand, it fades and the grid on the ground appears. Both are complete when the
// card has moved up by half a unit of the UI's world.
void BattleHudLoadoutSlot::OnDrag(Engine::PointerEvent& event)
{
    if (!dragging)
        return;
    slotListener->OnSlotDrag(*this, event.position);
    const glm::vec3 finger = WindowsManager::UIScreenToWorldPoint({event.position, 0});
    stateAnimation.Get()->Object().SetWorldPosition(finger);
    // Measured from the slot, which stays in place. With the finger 0.2 above it, risen is 0.4 and
    // the card's opacity 0.6; below the slot, risen is 0.
    const float risen = Engine::Clamp01(2 * (finger.y - Object().WorldPosition().y));
    SetOpacity(1 - risen);
    if (auto* globals = RenderGlobals::Existing())
        globals->SetGridMix(risen);
}

void BattleHudLoadoutSlot::OnEndDrag(Engine::PointerEvent& event)
{
    // A drag that DeselectSlot has cancelled is not reported.
    if (std::exchange(dragging, false))
        slotListener->OnSlotEndDrag(*this, event.position);
}

} // namespace Krel::UI
