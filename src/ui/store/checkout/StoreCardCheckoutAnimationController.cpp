/*
 * Plays the pile of cards in step with a count of copies. Setup sets the count and shows the
 * matching cards; PlayBuy1Sequence takes one copy off, PlayBuyAllSequence the whole pile. After a
 * single purchase the pile is refilled if the stock still covers it, or else shifted and redrawn
 * smaller. currentCount, lastCardIndex and groupX carry the state between calls.
 */
#include "ui/store/checkout/StoreCardCheckoutAnimationController.h"

#include "animation/AnimatorExtension.h"
#include "canvas/RectTransform.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/effects/UIFXController.h"

namespace Krel::UI {

namespace {

const Engine::ComponentClasses<StoreCardCheckoutAnimationController> cardPileClasses;

constexpr char ANIM_GROUP_MOVE_RIGHT[] = "CardGroupBuy1";
constexpr char ANIM_GROUP_RESET[] = "CardGroupBuyReset";
constexpr char ANIM_FIRST_CARD_BUY_1[] = "CardCheckoutBuy1";
constexpr char ANIM_CARD_RESET[] = "CardCheckoutReset";
constexpr char ANIM_LAST_CARD_INTRO[] = "CardCheckoutSlideIntro";
constexpr double SECONDS_BETWEEN_COPIES = 0.2;

void ReplayPileClip(Engine::ClipPlayer* player, std::string_view clip)
{
    if (player)
        player->Replay(clip);
}

} // namespace

void StoreCardCheckoutAnimationController::Setup(int count)
{
    // A refill still waiting for its clip would otherwise redraw the pile and slide in a card
    // after the new count is shown.
    StopRoutines();
    currentCount = count;
    Init(count);
}

// With six cards and a count of 3, cards 1 to 3 are shown and lastCardIndex is 3; from 6 up all
// are shown and it is 0. At zero or below it keeps its former value, and the card it names stays
// in grey.
void StoreCardCheckoutAnimationController::Init(int count)
{
    const bool isFull = count >= MaxCards();
    if (count > 0)
        lastCardIndex = isFull ? 0 : count;
    for (int i = 0; i < MaxCards(); ++i)
        ShowCard(i, count <= 0 ? i == lastCardIndex : isFull || (i > 0 && i <= count), count <= 0);
}

void StoreCardCheckoutAnimationController::ShowCard(int index, bool shown, bool grey)
{
    if (Engine::CanvasGroup* card = index < MaxCards() ? cards[index].Get() : nullptr) {
        card->SetAlpha(shown ? 1 : 0);
        card->SetGrey(grey ? 1 : 0);
    }
}

Engine::ClipPlayer* StoreCardCheckoutAnimationController::PlayerOf(int index) const
{
    return index < MaxCards() && cards[index] ? cards[index].Get()->Object().GetBelow<Engine::ClipPlayer>() : nullptr;
}

void StoreCardCheckoutAnimationController::PlayFX()
{
    if (effect)
        effect.Get()->PlayEC();
}

// With six cards, 4 copies and an offset of 4, the pile jumps by 8. The shift is added to groupX,
// so each call moves it further.
void StoreCardCheckoutAnimationController::SetGroupPosition(int copies)
{
    groupX += leftOffset * static_cast<float>(std::clamp(MaxCards() - copies, 0, MaxCards()));
    UpdateGroupPosition(groupX);
}

void StoreCardCheckoutAnimationController::MoveGroupLeft()
{
    // In BuyAll the next shift comes after 0.2 seconds, while one takes 0.3 by default. The
    // running tween is cancelled and the new one starts from its target, so no step is lost.
    shift.Cancel();
    shift = Engine::Tween::Value(Object(), groupX, groupX + leftOffset, offsetAnimationTime,
                                 [this](float x) { UpdateGroupPosition(x); });
    groupX += leftOffset;
}

void StoreCardCheckoutAnimationController::UpdateGroupPosition(float x)
{
    if (!groupAnimation)
        return;
    Engine::RectTransform& rect = Engine::RectTransform::Of(groupAnimation.Get()->Object());
    rect.SetAnchoredPosition({x, rect.AnchoredPosition().y});
}

void StoreCardCheckoutAnimationController::PlayBuy1Sequence()
{
    if (currentCount <= 0)
        return;
    --currentCount;
    ReplayPileClip(fakeCard.Get(), ANIM_FIRST_CARD_BUY_1);
    PlayFX();
    // With six cards, going from 8 to 7 refills the pile; going from 6 to 5 shifts it by one
    // offset and hides card 0.
    if (currentCount >= MaxCards()) {
        StartRoutine(Refill());
    } else {
        MoveGroupLeft();
        Init(currentCount);
    }
}

// The pile keeps its size: it moves to the right, and a further card slides in at its back.
Engine::Routine StoreCardCheckoutAnimationController::Refill()
{
    using Tzor::Trevane::AnimatorExtension::PlayWithCallback;
    // Card 0 is hidden during the move. Init shows it again and makes it the last card, which the
    // second clip then brings in.
    ShowCard(0, false);
    co_await PlayWithCallback(groupAnimation, std::string(ANIM_GROUP_MOVE_RIGHT));
    Init(currentCount);
    co_await PlayWithCallback(PlayerOf(lastCardIndex), std::string(ANIM_LAST_CARD_INTRO));
}

void StoreCardCheckoutAnimationController::PlayBuyAllSequence(Callback onComplete)
{
    // A refill must not go on, since its Init would redraw the cards amid this sequence.
    StopRoutines();
    PlayFX();
    StartRoutine(BuyAll(std::move(onComplete)));
}

Engine::Routine StoreCardCheckoutAnimationController::BuyAll(Callback onComplete)
{
    ReplayPileClip(groupAnimation.Get(), ANIM_GROUP_RESET);
    if (Engine::ClipPlayer* remnant = fakeCard.Get()) {
        remnant->Object().SetSiblingIndex(0);
        remnant->Replay(ANIM_CARD_RESET);
        Engine::CanvasGroup::Of(remnant->Object()).SetGrey(1);
    }
    for (int i = MaxCards() - 1; i >= 0; --i) {
        ReplayPileClip(PlayerOf(i), ANIM_FIRST_CARD_BUY_1);
        // A hidden card replays its clip too but costs no shift and no wait: three visible ones
        // take 0.6 seconds.
        if (cards[i] && cards[i].Get()->Alpha() > 0) {
            MoveGroupLeft();
            co_await Engine::Seconds(SECONDS_BETWEEN_COPIES);
        }
    }
    // Cleared before the callback, which then finds CurrentCount at 0.
    currentCount = 0;
    if (onComplete)
        onComplete();
}

} // namespace Krel::UI
