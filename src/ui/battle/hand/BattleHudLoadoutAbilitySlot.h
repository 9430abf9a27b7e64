#pragma once
// The button of a side's ability, which can be used once in a match. It shows the ability's cooldown, then waits for
// the mana. A click casts the ability at the position that its card gives, and the button slides away. Templates bind
// its click to "OnClick".

#include "battle/game/KrelPlayer.h"
#include "ui/battle/hand/ManaShadedCard.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Krel::UI {

class BattleHudLoadoutAbilitySlot : public Tzor::Trevane::UI::ButtonBaseController
{
public:
    enum class AbilityState
    {
        NONE,
        COOLDOWN,
        READY,
        USED,
        MANA_COOLDOWN,
    };

    // Without a card the slot is face down, and only shows the cooldown. The card must outlive the slot; the callback
    // may be empty.
    void Init(const CardData* card, int cooldownMs, std::function<void()> onCooldownComplete, PlayerTags side);
    void ShowCard(const CardData* card);
    void DisableInputFunctionality();

    void StateUpdate(float mana);
    void DecreaseTimer(int ticks); // shows by how much the cooldown was shortened, such as "-3s"
    void PlayAbilityUsed();
    void OnClick();

    AbilityState CurrentState() const { return currentState; }
    bool Ready() const { return currentState == AbilityState::READY; }

    template <class F> static void Fields(F& f)
    {
        ButtonBaseController::Fields(f);
        f("picture", &BattleHudLoadoutAbilitySlot::picture);
        f("body", &BattleHudLoadoutAbilitySlot::slotAnimation);
        f("cooldownText", &BattleHudLoadoutAbilitySlot::cooldownText);
        f("bonus", &BattleHudLoadoutAbilitySlot::calloutAnimation);
        f("bonusText", &BattleHudLoadoutAbilitySlot::calloutText);
        f.Method("OnClick", &BattleHudLoadoutAbilitySlot::OnClick);
    }

private:
    Engine::Routine Cooldown(int cooldownTicks, std::function<void()> onComplete);
    void Activate();
    void Deactivate();
    void Cast();

    Engine::Handle<ManaShadedCard> picture;
    Engine::Handle<Engine::ClipPlayer> slotAnimation;
    Engine::Handle<Engine::Label> cooldownText;
    Engine::Handle<Engine::ClipPlayer> calloutAnimation;
    Engine::Handle<Engine::Label> calloutText;

    const CardData* cardData = nullptr;
    PlayerTags owner = PlayerTags::PLAYER;
    AbilityState currentState = AbilityState::NONE;
    Engine::RoutineHandle charging;
    bool isCasting = false; // the mana is reserved, and the ability waits for the tick in which it is cast
};

} // namespace Krel::UI
