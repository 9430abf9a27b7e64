/*
 * Writes a guild's record into the labels, icon and bar of a template. Init stores the shared
 * pointer and draws it, and UpdateView draws the same record again, so code that changes the guild
 * in place must call it or send one of the events. With showsCurrentGuild set, OnEnable subscribes
 * to those events and fetches the guild by itself.
 */
#include "ui/guild/members/GuildInfoGroupController.h"

#include "canvas/Image.h"
#include "data/guild/GuildTexts.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<GuildInfoGroupController> guildInfoGroupClasses;

void GuildInfoGroupController::Init(GuildPtr shown)
{
    guild = std::move(shown);
    UpdateView();
}

void GuildInfoGroupController::OnEnable()
{
    // Other views stay as they are until their owner calls Init.
    if (!showsCurrentGuild)
        return;
    for (const char* event :
         {Event::ON_CURRENT_GUILD_UPDATED, Event::ON_GUILD_XP_UPDATE, Event::ON_GUILD_SHOULD_CALL_SERVER})
        Events().RegisterListener(event, {this, &GuildInfoGroupController::UpdateView});
    Init(CurrentGuild::Get());
}

void GuildInfoGroupController::UpdateView()
{
    // An event can come while the player has no guild; the parts then keep what they last showed.
    if (!guild)
        return;
    RichTextExtension::PlainText(name, guild->name);
    RichTextExtension::PlainText(description, guild->message);
    ShowBadge(icon, guild->icon);
    ShowNumber(level, guild->level);
    ShowNumber(requiredTrophies, guild->minPoints);
    ShowNumber(donationsPerWeek, guild->weeklyDonations);
    RichTextExtension::PlainText(score, guild->trophies.value_or(""));
    RichTextExtension::Text(members, fmt::format("{}/{}", guild->totalUsers, guild->maxUsers));
    RichTextExtension::Text(type, TypeText(guild->guildType));
    RichTextExtension::Text(location, Model::GetLocalizedRegion(*guild));
    RichTextExtension::Text(onlineUsers, Localize("ID_ONLINE_COUNT", {std::to_string(guild->onlineUsers),
                                                                      std::to_string(guild->totalUsers)}));
    ShowExperience();
}

void GuildInfoGroupController::ShowExperience() const
{
    ProgressBarController* bar = xpProgressBar.Get();
    if (!bar)
        return;
    // With 150 of 600 points the bar is a quarter full and reads "150/600". A requirement of zero
    // or less is taken as the highest level: the bar is full, and nothing is divided by zero.
    if (const int required = ExperienceToNextLevel(guild->level); required > 0)
        bar->Set(static_cast<float>(guild->xp) / static_cast<float>(required),
                 fmt::format("{}/{}", guild->xp, required));
    else
        bar->Set(1, Tzor::Trevane::Localize("ID_TOPBAR_MAX_LEVEL"));
}

} // namespace Krel::UI
