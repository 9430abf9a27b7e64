/*
 * Shows the coming card and counts down in match ticks until it is dealt. Each Init replaces the
 * countdown before it. At the end the slot turns ready and runs the callback, which may call Init
 * again for the next queued card.
 */
#include "ui/battle/hand/BattleHudLoadoutNextSlot.h"

#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "simulation/data/IGameDataProvider.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Simulation::AISystem;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<BattleHudLoadoutNextSlot> nextSlotClass;

void BattleHudLoadoutNextSlot::Init(const CardData* shown, float cooldown, std::function<void()> onCooldownComplete)
{
    ready = false;
    cardData = shown;
    picture.Get()->Show(cardData);
    countdown.Stop();
    const auto started = StartRoutine(CountDown(cooldown > 0, std::move(onCooldownComplete)));
    if (started.IsRunning()) // a countdown that ends at once may have led to another Init
        countdown = started;
}

Engine::Routine BattleHudLoadoutNextSlot::CountDown(bool waits, std::function<void()> onComplete)
{
    const AISystem& match = KrelGame::Instance().Simulation();
    const int end = match.TotalTicks() + match.GameDataProvider().GetUseCardCooldown() / AISystem::MILISECONDS_PER_TICK;
    const std::string unit = Tzor::Trevane::Localize("ID_STAT_CARD_SECONDS");
    RichTextExtension::Text(cooldownText, "");
    // Several frames can fall in one tick, so the text is rewritten only when the tick changes.
    // Inside the loop at least one tick is left, so the number ends at 1, not 0.
    for (int seen = match.TotalTicks(); waits && match.TotalTicks() < end; co_await Engine::NextFrame())
        if (std::exchange(seen, match.TotalTicks()) != match.TotalTicks())
            RichTextExtension::Text(cooldownText,
                                    fmt::format("{} {}", (end - seen) / AISystem::FRAMES_PER_SECOND + 1, unit));

    RichTextExtension::Text(cooldownText, "");
    // Set before the callback, because the hand's UpdateNextCard takes a card from its queue only
    // if this slot is ready.
    ready = true;
    picture.Get()->SetLit(true);
    if (auto* clips = Object().Get<Engine::ClipPlayer>())
        clips->Replay("BtnLoadoutSlotActive");
    if (onComplete)
        onComplete();
}

} // namespace Krel::UI
