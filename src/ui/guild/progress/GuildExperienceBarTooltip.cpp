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
    Tzor::Trevane::AnimatorExtension::SampleAtTime(animation.Get(), "GlobalPopupIn", 0);
    targets.clear();
}

void GuildExperienceBarTooltip::OnXpUpdatedWhileAway(const std::any& gain)
{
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
    if (std::exchange(required, gain.currentRequired) != gain.currentRequired)
        targets.clear(); // the targets belong to an earlier level
    targets.push_back(gain.currentXp);
    if (targets.size() > 1)
        return;
    SetBar(gain.previousXp);
    running.Stop();
    running = StartRoutine(RunThroughGains());
}

void GuildExperienceBarTooltip::SetBar(int xp)
{
    shownXp = xp;
    progressBar.Get()->Set(static_cast<float>(xp) / static_cast<float>(required), fmt::format("{}/{}", xp, required));
}

Engine::Routine GuildExperienceBarTooltip::RunThroughGains()
{
    co_await PlayWithCallback(animation, "GlobalPopupIn");
    while (!targets.empty()) {
        const int target = targets.front();
        co_await progressBar.Get()->AnimateWithTextRoutine(shownXp, target, required);
        SetBar(target);
        if (!targets.empty())
            targets.pop_front();
    }
    animation.Get()->Play("GlobalPopupOut");
}

} // namespace Krel::UI
