#pragma once
// A bar on the guild's page that slides in when the guild gains experience, runs through one gain after the other, and
// slides out. The page tells it of each gain. A new level is not its affair.

#include "animation/ClipPlayer.h"
#include "ui/framework/widgets/ProgressBarController.h"

#include <deque>

namespace Krel::UI {

class GuildExperienceBarTooltip : public Engine::Component
{
public:
    void ShowGain(int previousXp, int xp, int requiredXp); // for the next level; below 1 at the highest

    template <class F> static void Fields(F& f)
    {
        f("animation", &GuildExperienceBarTooltip::animation);
        f("progressBar", &GuildExperienceBarTooltip::progressBar);
    }

private:
    void OnEnable() override;

    void SetBar(int xp);
    Engine::Routine RunThroughGains();

    // The template sets both, so neither is null.
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<ProgressBarController> progressBar;

    int required = 1;
    int shownXp = 0;         // where the bar stands, or where its present run began
    std::deque<int> targets; // the first is that of the present run
    Engine::RoutineHandle running;
};

} // namespace Krel::UI
