/*
 * Queues the guild's experience gains and plays them on a bar, one run at a time. ShowGain shows a
 * callout with the difference, then passes the new value to UpdateXpBar. That slides the bar in if
 * it is off, and RunThroughGains then empties the queue and slides it out. `isOn` decides whether
 * a gain joins the current run or starts a new one.
 */
#include "ui/guild/progress/GuildExperienceBarTooltip.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIColors.h"

namespace Krel::UI {

using Tzor::Trevane::AnimatorExtension::PlayWithCallback;

static const Engine::ComponentClasses<GuildExperienceBarTooltip> guildExperienceClasses;

void GuildExperienceBarTooltip::OnCreate()
{
    using namespace Tzor::Trevane;
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_GUILD_XP_UPDATED_WHILE_AWAY, this,
                                                      &GuildExperienceBarTooltip::OnXpUpdatedWhileAway);
}

void GuildExperienceBarTooltip::OnEnable()
{
    // Puts the bar back to its hidden state with its last values, and drops any run or queued
    // value left from before it was disabled.
    Set(shownXp, required, level);
}

void GuildExperienceBarTooltip::OnXpUpdatedWhileAway(const std::any& gain)
{
    // The pointer form of any_cast gives null for a payload of another type, which is then ignored
    // instead of throwing.
    if (const auto* config = std::any_cast<Config>(&gain))
        ShowGain(*config);
}

void GuildExperienceBarTooltip::ShowGain(const Config& gain)
{
    if (gain.currentRequired < 1 || !IsActive())
        return;
    const Engine::Color color =
        ::UI::UIColorsHelper::GetCurrencyColor(Tzor::Client::Consumables::Types::TEAM_XP, Engine::Color::White());
    GlobalCalloutsController::ShowCallout(
        "+" + std::to_string(gain.currentXp - gain.previousXp),
        {.color = color, .worldPosition = Object().WorldPosition(), .path = GlobalCalloutsController::CURRENCY});
    // While the bar is on at the same level, the gain only joins the queue. If it is running from
    // 100 to 150 and a gain from 150 to 180 comes, the callout says +30 and the bar goes on to 180
    // after 150. Otherwise it starts afresh from previousXp.
    if (!isOn || level != gain.currentLevel)
        Set(gain.previousXp, gain.currentRequired, gain.currentLevel);
    UpdateXpBar(gain.currentXp);
}

void GuildExperienceBarTooltip::Set(int currentXp, int targetXp, int currentLevel)
{
    running.Stop();
    targets.clear();
    isOn = false;
    // Time 0 of the slide-in clip is the state from which the bar comes in.
    Tzor::Trevane::AnimatorExtension::SampleAtTime(animation.Get(), "GlobalPopupIn", 0);
    level = currentLevel;
    // Must be set before SetBar, which divides by it.
    required = targetXp;
    SetBar(currentXp);
}

void GuildExperienceBarTooltip::UpdateXpBar(int newXp)
{
    // Queued before the check, so the value is there when the slide-in ends and RunThroughGains
    // starts. If the bar is already on, the loop there picks it up.
    targets.push_back(newXp);
    if (!isOn)
        ToggleVisibility(true, [this] { running = StartRoutine(RunThroughGains()); });
}

void GuildExperienceBarTooltip::ToggleVisibility(bool on, std::function<void()> completion)
{
    isOn = on;
    running = StartRoutine(PlayWithCallback(animation, on ? "GlobalPopupIn" : "GlobalPopupOut", std::move(completion)));
}

void GuildExperienceBarTooltip::SetBar(int xp)
{
    shownXp = xp;
    // 120 of 480 fills a quarter and reads "120/480". A requirement below 1 gives an empty bar
    // instead of a division by zero.
    progressBar.Get()->Set(required < 1 ? 0 : static_cast<float>(xp) / static_cast<float>(required),
                           fmt::format("{}/{}", xp, required));
}

Engine::Routine GuildExperienceBarTooltip::RunThroughGains()
{
    // Checked again after each animation, so values that arrive during one are run through before
    // the bar slides out.
    while (!targets.empty()) {
        const int target = targets.front();
        targets.pop_front();
        co_await progressBar.Get()->AnimateWithTextRoutine(shownXp, target, required);
        SetBar(target);
    }
    ToggleVisibility(false);
}

} // namespace Krel::UI
