#pragma once
// The small picture of the card that is dealt next. After each play it shows the seconds until that card is dealt.

#include "canvas/text/Label.h"
#include "ui/battle/hand/ManaShadedCard.h"

namespace Krel::UI {

class BattleHudLoadoutNextSlot : public Engine::Component
{
public:
    // A cooldown above 0 starts the countdown, but its length comes from the match's rules. The callback may be empty.
    void Init(const CardData* shown, float cooldown, std::function<void()> onCooldownComplete);

    bool Ready() const { return ready; }
    const CardData* Card() const { return cardData; }

    template <class F> static void Fields(F& f)
    {
        f("picture", &BattleHudLoadoutNextSlot::picture);
        f("cooldownText", &BattleHudLoadoutNextSlot::cooldownText);
    }

private:
    Engine::Routine CountDown(bool waits, std::function<void()> onComplete);

    Engine::Handle<ManaShadedCard> picture;
    Engine::Handle<Engine::Label> cooldownText;

    const CardData* cardData = nullptr;
    Engine::RoutineHandle countdown;
    bool ready = false;
};

} // namespace Krel::UI
