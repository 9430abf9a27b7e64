#pragma once
// Announces a guild's new level and the perks that it adds. Its intro calls "ChangeText" and "StartStatsAnimation", and
// the player can close it only after the last perk has come in.

#include "ui/cards/stats/StatsAnimationController.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

class GuildLevelUpScreenController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.8_GuildLevelUp";

    void Init(const Guilds::Model::Guild& guild, int previousLevel);

    template <class F> static void Fields(F& f)
    {
        using This = GuildLevelUpScreenController;
        WindowController::Fields(f);
        f("guildName", &This::guildNameText);
        f("badgeIcon", &This::badgeIcon);
        f("levelText", &This::levelText);
        f("closeButton", &This::closeButton);
        f("perks", &This::statsDisplay);
        f.Method("ChangeText", &This::ChangeText);
        f.Method("StartStatsAnimation", &This::StartStatsAnimation);
    }

private:
    void ChangeText();
    void StartStatsAnimation();

    Engine::Handle<Engine::Label> guildNameText;
    Engine::Handle<Engine::Image> badgeIcon;
    Engine::Handle<Engine::Label> levelText;
    Engine::Handle<Engine::SceneObject> closeButton; // the back key presses it too; nothing else closes the screen
    Engine::Handle<StatsAnimationController> statsDisplay;

    StatsAnimationController::Widgets perks;
    int newLevel = 0;
};

} // namespace Krel::UI
