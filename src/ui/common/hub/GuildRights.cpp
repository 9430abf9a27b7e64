/*
 * Ties a window to the player's guild and rank by checking both at each update of the player's
 * statistics.
 */
#include "ui/common/hub/GuildRights.h"

#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI {

void CloseWithRank(WindowController* window, GuildUserStatus lowest)
{
    if (!window)
        return;
    // The guild is copied now, so a later change differs from it. The lowest rank itself still
    // keeps the window open.
    const auto check = [window, lowest, guild = LocalPlayer::Stat().guildId] {
        // The smaller the number of a GuildUserStatus, the higher the rank.
        if (const auto& stat = LocalPlayer::Stat(); stat.guildId != guild || stat.guildUserStatus > lowest)
            window->Close();
    };
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(
        Tzor::Trevane::GameEventsConstants::USER_STATS_UPDATED, Engine::Listener<>(window, check));
}

} // namespace Krel::UI
