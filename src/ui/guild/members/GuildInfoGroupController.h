#pragma once
// Shows a guild's name, description and figures: on the guild's page, in its popup, and in its row among the results of
// a search. Templates may leave out any of the parts.

#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

class GuildInfoGroupController : public Engine::Component
{
public:
    void Init(Guilds::GuildPtr shown);
    void UpdateView(); // does nothing before there is a guild to show

    template <class F> static void Fields(F& f)
    {
        using This = GuildInfoGroupController;
        f("showsCurrentGuild", &This::showsCurrentGuild);
        f("guildName", &This::name);
        f("guildIcon", &This::icon);
        f("guildLevel", &This::level);
        f("description", &This::description);
        f("score", &This::score);
        f("donationsPerWeek", &This::donationsPerWeek);
        f("guildType", &This::type);
        f("requiredTrophies", &This::requiredTrophies);
        f("location", &This::location);
        f("memberCount", &This::members);
        f("onlineUsers", &This::onlineUsers);
        f("xpProgressBar", &This::xpProgressBar);
    }

private:
    using Label = Engine::Handle<Engine::Label>;

    void OnEnable() override;
    void ShowExperience() const;

    bool showsCurrentGuild = false; // if set, shows the player's guild and follows its changes, without Init
    Label name;
    Engine::Handle<Engine::Image> icon;
    Label level;
    Label description;
    Label score;
    Label donationsPerWeek;
    Label type;
    Label requiredTrophies;
    Label location;
    Label members;
    Label onlineUsers;
    Engine::Handle<ProgressBarController> xpProgressBar;

    Guilds::GuildPtr guild;
};

} // namespace Krel::UI
