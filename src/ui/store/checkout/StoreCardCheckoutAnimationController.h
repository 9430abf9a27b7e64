#pragma once
// The pile of copies in the card checkout, from which each bought copy flies away. A large stock is shown as a pile of
// fixed height, a smaller one as one card for each copy. The pile shifts as it shrinks, so that its top stays in place.

#include "animation/ClipPlayer.h"
#include "animation/Tween.h"
#include "canvas/CanvasGroup.h"

namespace Krel::UI {

class UIFXController;

class StoreCardCheckoutAnimationController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    int CurrentCount() const { return currentCount; }
    int MaxCards() const { return static_cast<int>(cards.size()); }

    void Setup(int count); // if there are no copies, one grey card stays
    void SetGroupPosition(int copies);
    void PlayBuy1Sequence();
    void PlayBuyAllSequence(Callback onComplete);

    template <class F> static void Fields(F& f)
    {
        f("group", &StoreCardCheckoutAnimationController::groupAnimation);
        f("cards", &StoreCardCheckoutAnimationController::cards);
        f("fakeCard", &StoreCardCheckoutAnimationController::fakeCard);
        f("leftOffset", &StoreCardCheckoutAnimationController::leftOffset);
        f("offsetAnimationTime", &StoreCardCheckoutAnimationController::offsetAnimationTime);
        f("effect", &StoreCardCheckoutAnimationController::effect);
    }

private:
    void Init(int count);
    void ShowCard(int index, bool shown, bool grey = false);
    Engine::ClipPlayer* PlayerOf(int index) const;
    void PlayFX();
    void MoveGroupLeft();
    void UpdateGroupPosition(float x);
    Engine::Routine Refill();
    Engine::Routine BuyAll(Callback onComplete);

    Engine::Handle<Engine::ClipPlayer> groupAnimation;
    std::vector<Engine::Handle<Engine::CanvasGroup>> cards; // the cards of the pile; each has a clip player below it
    Engine::Handle<Engine::ClipPlayer> fakeCard;            // the card that flies away; it has a canvas group
    float leftOffset = 4;                                   // canvas units by which the pile moves for each bought copy
    float offsetAnimationTime = 0.3f;                       // seconds
    Engine::Handle<UIFXController> effect;

    int currentCount = 10;
    int lastCardIndex = 5;
    float groupX = 0; // the position to which the pile moves
    Engine::Tween shift;
};

} // namespace Krel::UI
