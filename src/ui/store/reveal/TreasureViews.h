#pragma once
// One treasure that has come out of a chest, with the player's amount of it counting up. TreasureRevealController makes
// a layout for one treasure after the other, and calls its AnimateIn, AnimateReveal and AnimateOut. The templates set
// all fields.

#include "ui/cards/views/LoadoutSlotProgressBarController.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/text/PulseTextController.h"
#include "ui/store/reveal/RevealPlan.h"

namespace Krel::UI {

// Shows the treasure in the container, as a card with its amount. False if the game data doesn't have the card.
bool ShowTreasureCard(Engine::SceneObject* container, const TreasureConfig& treasure, bool inSummary);

bool IsLegendary(const TreasureConfig& treasure);

// The id of the variant's effect, or of the effect for variant 0 if the variant has none.
std::string GetTreasureEffect(std::string_view prefix, int variant);

class TreasureRevealLayoutBase : public Engine::Component
{
public:
    static constexpr char CARD_LAYOUT[] = "Krel/2.0_MainHub/ChestOpeningLayouts/ChestOpeningCardLayout";
    static constexpr char ITEM_LAYOUT[] = "Krel/2.0_MainHub/ChestOpeningLayouts/ChestOpeningItemLayout";

    virtual void Init(const RevealStep& newStep); // the layout stays hidden until AnimateIn
    int GetFxId() const; // which variant of the effects to play: a card's rarity, 4 for soft or 5 for hard currency

    void AnimateIn();
    bool IsComingIn() const;
    void SkipIntro();

    Engine::RoutineHandle AnimateReveal() { return StartRoutine(PlayAnimation()); }
    virtual void SkipReveal() = 0; // shows the final amounts at once
    Engine::Routine CountAmount(int from, int to);

    void AnimateOut(); // plays the outro, then destroys the layout

    template <class F> static void Fields(F& f)
    {
        f("animation", &TreasureRevealLayoutBase::animation);
        f("nameText", &TreasureRevealLayoutBase::nameText);
        f("typeText", &TreasureRevealLayoutBase::typeText);
        f("amountText", &TreasureRevealLayoutBase::amountText);
        f("cardContainer", &TreasureRevealLayoutBase::cardContainer);
        f("idleFX", &TreasureRevealLayoutBase::idleFX);
        f("flyEndFX", &TreasureRevealLayoutBase::flyEndFX);
        f("countSeconds", &TreasureRevealLayoutBase::countSeconds);
    }

protected:
    virtual Engine::Routine PlayAnimation() = 0;
    void ShowAmount(int amount);

    RevealStep step;
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<Engine::Label> typeText;
    float countSeconds = 1;

private:
    void Land(); // plays light and sound when the treasure comes into view

    Engine::Handle<Engine::Label> nameText;
    Engine::Handle<Engine::Label> amountText;
    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<UIFXController> idleFX;
    Engine::Handle<UIFXController> flyEndFX;
    bool hasLanded = false;
};

// Shows a card and its bar of duplicates. Duplicates beyond the limit are then counted up as gold.
class TreasureRevealLayoutCard : public TreasureRevealLayoutBase
{
public:
    void Init(const RevealStep& newStep) override;
    void SkipReveal() override;
    Engine::Routine CountDuplicates(int from, int to, int required); // fills the bar

    template <class F> static void Fields(F& f)
    {
        TreasureRevealLayoutBase::Fields(f);
        f("levelText", &TreasureRevealLayoutCard::levelText);
        f("progressBar", &TreasureRevealLayoutCard::progressBar);
        f("maxStack", &TreasureRevealLayoutCard::maxStack);
        f("currencyContainer", &TreasureRevealLayoutCard::currencyContainer);
        f("convertedText", &TreasureRevealLayoutCard::convertedText);
    }

private:
    Engine::Routine PlayAnimation() override;
    void ShowDuplicates(int amount);
    void ShowConversion();

    Engine::Handle<Engine::Label> levelText;
    Engine::Handle<LoadoutSlotProgressBarController> progressBar;
    Engine::Handle<Engine::SceneObject> maxStack;
    Engine::Handle<Engine::SceneObject> currencyContainer;
    Engine::Handle<Engine::Label> convertedText;

    CardProgress progress;
};

// Shows a currency, or anything else that isn't a card.
class TreasureRevealLayoutItem : public TreasureRevealLayoutBase
{
public:
    void Init(const RevealStep& newStep) override;
    void SkipReveal() override;

    template <class F> static void Fields(F& f)
    {
        TreasureRevealLayoutBase::Fields(f);
        f("itemIcon", &TreasureRevealLayoutItem::itemIcon);
    }

private:
    Engine::Routine PlayAnimation() override { return CountAmount(step.startCount, step.EndCount()); }

    Engine::Handle<Engine::Image> itemIcon;
};

} // namespace Krel::UI
