#pragma once
// Windows that only a guild's members may use, or only those of some rank, close with the right to them:
//
//     if (auto* popup = OpenWithRank<GuildSettingsController>(GuildUserStatus::CO_LEADER))
//         popup->Init(guild);

#include "model/player/UserStat.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

using Tzor::Client::Model::GuildUserStatus;

// Closes the window, which may be null, as soon as the player's guild changes or they sink below the rank. Somebody
// without a guild has no rank that is too low: their window closes when a guild takes them.
void CloseWithRank(WindowController* window, GuildUserStatus lowest);

template <class T> T* OpenWithRank(GuildUserStatus lowest, std::string_view path = T::PATH)
{
    T* popup = OpenPopup<T>(path);
    CloseWithRank(popup, lowest);
    return popup;
}

} // namespace Krel::UI
