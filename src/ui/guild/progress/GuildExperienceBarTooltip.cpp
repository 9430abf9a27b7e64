#include "ui/guild/progress/GuildExperienceBarTooltip.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIColors.h"
#include "ui/guild/GuildScreens.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::AnimatorExtension::PlayWithCallback;

static const Engine::ComponentClasses<GuildExperienceBarTooltip> guildExperienceClasses;

void GuildExperienceBarTooltip::OnEnable()
{
    using This = GuildExperienceBarTooltip;
    Events().RegisterListener(Event::ON_CURRENT_GUILD_UPDATED, {this, &This::FollowGuild});
    Events().RegisterListener(Event::ON_GUILD_XP_UPDATE, {this, &This::OnGuildXpUpdate});
    Events().RegisterListener(Event::ON_GUILD_XP_UPDATED_WHILE_AWAY, {this, &This::OnXpUpdatedWhileAway});
    Tzor::Trevane::AnimatorExtension::SampleAtTime(animation.Get(), "GlobalPopupIn", 0);
    targets.clear();
    FollowGuild();
}

// Without any show. Gains that are still running lead there anyway.
void GuildExperienceBarTooltip::FollowGuild()
{
    const GuildPtr guild = CurrentGuild::Get();
    if (!guild || (guild->level == level && !targets.empty()))
        return;
    level = guild->level;
    latestXp = guild->xp;
    targets.clear();
}

void GuildExperienceBarTooltip::OnGuildXpUpdate()
{
    const GuildPtr guild = CurrentGuild::Get();
    if (guild && guild->level == level)
        ShowGain({latestXp, level, guild->xp, ExperienceToNextLevel(level)});
    else
        FollowGuild();
}

void GuildExperienceBarTooltip::OnXpUpdatedWhileAway(const std::any& config)
{
    if (const auto* gain = std::any_cast<Config>(&config))
        ShowGain(*gain);
}

void GuildExperienceBarTooltip::ShowGain(const Config& gain)
{
    if (gain.currentXp <= gain.previousXp || gain.currentRequired < 1 || gain.currentLevel != level || !IsActive() ||
        !IsPageShown())
        return;
    const Engine::Color color =
        ::UI::UIColorsHelper::GetCurrencyColor(Tzor::Client::Consumables::Types::TEAM_XP, Engine::Color::White());
    GlobalCalloutsController::ShowCallout(fmt::format("+{}", gain.currentXp - gain.previousXp), color,
                                          Object().WorldPosition(), GlobalCalloutsController::CURRENCY);
    latestXp = gain.currentXp;
    targets.push_back(latestXp);
    if (targets.size() > 1)
        return;
    required = gain.currentRequired;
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
