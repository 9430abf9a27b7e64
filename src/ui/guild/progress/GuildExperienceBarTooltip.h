#pragma once
// A bar on the guild's page that slides in when the guild gains experience, runs through one gain after the other, and
// slides out. It follows CurrentGuild by itself. A new level is not its affair.

#include "animation/ClipPlayer.h"
#include "ui/framework/widgets/ProgressBarController.h"

#include <any>
#include <deque>

namespace Krel::UI {

class GuildExperienceBarTooltip : public Engine::Component
{
public:
    // The payload of ON_GUILD_XP_UPDATED_WHILE_AWAY.
    struct Config
    {
        int previousXp = 0;
        int currentLevel = 0;
        int currentXp = 0;
        int currentRequired = 0; // below 1 at the highest level
    };

    template <class F> static void Fields(F& f)
    {
        f("animation", &GuildExperienceBarTooltip::animation);
        f("progressBar", &GuildExperienceBarTooltip::progressBar);
    }

private:
    void OnEnable() override;
    void FollowGuild();
    void OnGuildXpUpdate();
    void OnXpUpdatedWhileAway(const std::any& config);

    void ShowGain(const Config& gain);
    void SetBar(int xp);
    Engine::Routine RunThroughGains();

    // The template has both.
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<ProgressBarController> progressBar;

    int level = 0;
    int required = 1;
    int shownXp = 0;  // where the bar stands, or where its present run began
    int latestXp = 0; // where it will end
    std::deque<int> targets;
    Engine::RoutineHandle running;
};

} // namespace Krel::UI
