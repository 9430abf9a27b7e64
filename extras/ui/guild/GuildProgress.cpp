/*
 * Compares the player's guild with the one last seen, and loads the guild tabs ahead of use.
 */
#include "extras/ui/guild/GuildProgress.h"

#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/guild/GuildHelpers.h"
#include "ui/guild/page/SeenGuildProgress.h"

namespace Krel::UI::SeenGuildProgress {

bool GuildLeveledUp()
{
    const auto& stat = LocalPlayer::Stat();
    // Joining a different guild of a higher level doesn't count as a level-up.
    return !stat.guildId.empty() && stat.guildId == GetUserPreviousGuildId() &&
           GetUserPreviousGuildLevel() < stat.guildLevel;
}

void Preload()
{
    for (const char* view : {"MainHubTab_Guilds", "MainHubTab_NoGuilds"})
        UIPrefabsManager::LoadAsync(
            Guilds::TemplatePath(view), [](const auto&) {}, true);
}

} // namespace Krel::UI::SeenGuildProgress
