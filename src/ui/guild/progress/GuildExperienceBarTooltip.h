#pragma once
// A bar on the guild's page that slides in when the guild gains experience, runs through one gain after the other, and
// slides out. The page calls ShowGain for each gain; gains that came while the player was elsewhere arrive by a game
// event. New levels are shown by GuildLevelUpScreenController.

#include "animation/ClipPlayer.h"
#include "ui/framework/widgets/ProgressBarController.h"

#include <any>
#include <deque>

namespace Krel::UI {

class GuildExperienceBarTooltip : public Engine::Component
{
public:
    // What the guild has gained. It is also the payload of the event ON_GUILD_XP_UPDATED_WHILE_AWAY.
    struct Config
    {
        int previousXp = 0;
        int currentLevel = 0;
        int currentXp = 0;
        int currentRequired = 0; // experience for the next level; below 1 at the highest level
    };

    void ShowGain(const Config& gain);

    // Hides the bar, and sets it to the experience of a guild that needs `targetXp` for its next level.
    void Set(int currentXp, int targetXp, int currentLevel);

    // The bar slides in, runs to this value and slides out. Further values wait for those before them.
    void UpdateXpBar(int newXp);

    void ToggleVisibility(bool on, std::function<void()> completion = {});

    template <class F> static void Fields(F& f)
    {
        f("animation", &GuildExperienceBarTooltip::animation);
        f("progressBar", &GuildExperienceBarTooltip::progressBar);
    }

private:
    void OnCreate() override;
    void OnEnable() override;

    void OnXpUpdatedWhileAway(const std::any& gain);
    void SetBar(int xp);
    Engine::Routine RunThroughGains();

    // The template sets both, so neither is null.
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<ProgressBarController> progressBar;

    int level = 0;
    int required = 1;
    int shownXp = 0;         // the value that the bar shows, or showed when its current run began
    bool isOn = false;       // from when the bar begins to slide in until it begins to slide out
    std::deque<int> targets; // the values that it has yet to run to
    Engine::RoutineHandle running;
};

} // namespace Krel::UI
