/*
 * Runs the ability button as a small state machine that follows the match. Init starts it in
 * COOLDOWN or READY. The Cooldown routine polls the simulation and then hands the slot over to
 * StateUpdate, which switches between READY and MANA_COOLDOWN as the mana changes. A click in
 * READY sends the cast and holds these switches back until the answer arrives. PlayAbilityUsed
 * leads to USED, which lasts until another Init.
 */
#include "ui/battle/hand/BattleHudLoadoutAbilitySlot.h"

#include "animation/AnimatorExtension.h"
#include "battle/game/KrelGame.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "model/gamedata/Cards.h"
#include "simulation/match/AIWorld.h"
#include "ui/battle/hud/BattleCallouts.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Simulation::AISystem;
using Tzor::Simulation::AIWorld;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<BattleHudLoadoutAbilitySlot> abilitySlotClass;

namespace {

constexpr char ANIM_SLIDE_OUT[] = "HUDAbilityOut";
constexpr char ANIM_WIGGLE[] = "BtnSpecialActive";
constexpr char ANIM_IDLE[] = "BtnLoadoutSlotIdle";
constexpr float CALLOUT_HEIGHT = 56; // canvas units above the button's middle, so that its countdown stays visible

// Adds 1 after the division, so that the last second reads 1 and not 0. With 59.5 seconds of ticks
// left, 59 + 1 = 60 already switches to the clock format.
std::string AbilityCountdown(int ticks)
{
    const int seconds = ticks / AISystem::FRAMES_PER_SECOND + 1;
    return seconds >= 60 ? BattleCallouts::ClockText(seconds)
                         : Tzor::Trevane::TimeSpanExtension::GetFormattedTime(seconds, 1);
}

} // namespace

void BattleHudLoadoutAbilitySlot::Init(const CardData* card, int cooldownMs, std::function<void()> onCooldownComplete,
                                       PlayerTags side)
{
    owner = side;
    ShowCard(card);
    RichTextExtension::Text(cooldownText, "");
    if (cooldownMs > 0) {
        // Set before the routine starts, since its first step may already end the cooldown, and a
        // later assignment would undo that.
        currentState = AbilityState::COOLDOWN;
        charging = StartRoutine(Cooldown(cooldownMs / AISystem::MILISECONDS_PER_TICK, std::move(onCooldownComplete)));
        return;
    }
    Activate();
    if (onCooldownComplete)
        onCooldownComplete();
}

void BattleHudLoadoutAbilitySlot::ShowCard(const CardData* card)
{
    cardData = card;
    picture.Get()->Show(card);
}

void BattleHudLoadoutAbilitySlot::DisableInputFunctionality()
{
    interactable = false;
    Engine::CanvasGroup::Of(Object()).blocksHits = false;
}

// Reads the progress from the match instead of measuring time, so it stays right when the battle
// catches up or goes back. `specialCooldown` counts up: with 300 ticks in all and 75 passed, 225
// are left and the shade is 0.75.
Engine::Routine BattleHudLoadoutAbilitySlot::Cooldown(int cooldownTicks, std::function<void()> onComplete)
{
    const AISystem& match = KrelGame::Instance().Simulation();
    const int slot = KrelGame::Instance().GetPlayerByTag(owner).slot;
    for (int lastTextTick = match.TotalTicks();;) {
        const int tick = match.TotalTicks();
        const int left = cooldownTicks - match.CurrentState().players[slot].specialCooldown;
        if (left <= 0)
            break;
        // Writes the text once per second of match time. The difference is absolute because the
        // tick falls when the battle goes back, and the text would otherwise stand still until the
        // old tick is passed.
        if (std::abs(tick - lastTextTick) >= AISystem::FRAMES_PER_SECOND) {
            lastTextTick = tick;
            RichTextExtension::Text(cooldownText, AbilityCountdown(left));
        }
        picture.Get()->SetShade(static_cast<float>(left) / cooldownTicks);
        co_await Engine::NextFrame();
    }
    currentState = AbilityState::MANA_COOLDOWN;
    picture.Get()->SetShade(0);
    RichTextExtension::Text(cooldownText, "");
    if (onComplete)
        onComplete();
}

void BattleHudLoadoutAbilitySlot::StateUpdate(float mana)
{
    // A pending cast has already reserved its mana, so an update could find too little left and
    // put the button back to waiting.
    if (!cardData || isCasting || currentState == AbilityState::COOLDOWN || currentState == AbilityState::USED)
        return;
    // Mana is below 0 while a card waits for it, but a free ability can be used even then.
    const int cost = cardData->model->cost;
    if (picture.Get()->FollowMana(std::max(mana, 0.f), cost) >= cost)
        Activate();
    else
        Deactivate();
}

void BattleHudLoadoutAbilitySlot::Activate()
{
    if (std::exchange(currentState, AbilityState::READY) == AbilityState::READY)
        return;
    picture.Get()->SetLit(true);
    slotAnimation.Get()->Play(ANIM_WIGGLE);
    RichTextExtension::Text(cooldownText, "");
}

void BattleHudLoadoutAbilitySlot::Deactivate()
{
    if (std::exchange(currentState, AbilityState::MANA_COOLDOWN) == AbilityState::MANA_COOLDOWN)
        return;
    slotAnimation.Get()->Play(ANIM_IDLE);
    RichTextExtension::Text(cooldownText, Constants::INLINE_ICON_ENERGY + std::to_string(cardData->model->cost));
}

void BattleHudLoadoutAbilitySlot::OnClick()
{
    if (currentState == AbilityState::COOLDOWN)
        BattleCallouts::ShowAt(GlobalCalloutsController::HUD_TEXT,
                               Tzor::Trevane::Localize("ID_CALLOUT_ABILITY_ON_COOLDOWN"),
                               BattleCallouts::PlaceOf(Object()) + glm::vec2(0, CALLOUT_HEIGHT));
    else if (Ready() && cardData && !isCasting && !KrelGame::Instance().MatchEnded())
        Cast();
}

void BattleHudLoadoutAbilitySlot::Cast()
{
    isCasting = true;
    slotAnimation.Get()->Play(ANIM_IDLE);
    const auto position = AIWorld::OverrideSnap({0, 0}, cardData->model->spawnAt) * AIWorld::GRID_RESOLUTION;
    // The HUD may be gone when the answer comes, hence the handle. After a refusal the state is
    // still READY, so Activate would return early, and the wiggle is restarted here instead.
    KrelGame::Instance().SendSpawnCardAction(*cardData, position, [living = Engine::Handle(this)](bool tookPlace) {
        BattleHudLoadoutAbilitySlot* self = living.Get();
        if (!self)
            return;
        self->isCasting = false;
        if (tookPlace)
            self->PlayAbilityUsed();
        else
            self->slotAnimation.Get()->Play(ANIM_WIGGLE);
    });
}

void BattleHudLoadoutAbilitySlot::PlayAbilityUsed()
{
    // One cast can be reported twice, by the answer in Cast and by the hand's ACTIVATE_SPECIAL
    // event. The second call must not replay the slide.
    const AbilityState before = std::exchange(currentState, AbilityState::USED);
    if (before == AbilityState::USED)
        return;
    // If it ran on, the routine would set MANA_COOLDOWN at its end and bring the used slot back.
    charging.Stop();
    DisableInputFunctionality();
    picture.Get()->SetShade(0);
    RichTextExtension::Text(cooldownText, "");
    Engine::ClipPlayer* clips = slotAnimation.Get();
    clips->Play(ANIM_SLIDE_OUT);
    // A use during COOLDOWN comes from before the player rejoined the battle, so the slide jumps
    // straight to its end.
    if (Engine::ClipState* slide = clips->State(ANIM_SLIDE_OUT); slide && before == AbilityState::COOLDOWN)
        slide->time = slide->Length();
}

// Changes only the callout. The countdown itself follows the match in Cooldown.
void BattleHudLoadoutAbilitySlot::DecreaseTimer(int ticks)
{
    if (currentState != AbilityState::COOLDOWN || !cardData || !calloutAnimation)
        return;
    RichTextExtension::Text(calloutText, fmt::format("-{}{}", ticks / AISystem::FRAMES_PER_SECOND,
                                                     Tzor::Trevane::Localize("ID_STAT_CARD_SECONDS")));
    calloutAnimation.Get()->Replay();
}

} // namespace Krel::UI
