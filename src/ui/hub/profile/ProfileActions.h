#pragma once
// The actions that another player's profile offers to its viewer. The server checks the same rights again.

#include "model/player/Profile.h"

namespace Krel::UI {

struct ProfileActions
{
    // Each of these says whether a button is shown.
    bool guild = false;
    bool invite = false;
    bool kick = false;
    bool promote = false;
    bool demote = false;

    std::string_view inviteObstacle; // the key of the text that says why the player can't be invited; empty if they can

    static ProfileActions For(const Tzor::Client::Model::UserProfileResponse& profile,
                              const Tzor::Client::Model::UserStat& viewer, bool isOwnProfile, bool managesGuild,
                              bool showGuildButton);
};

std::string GetLastLoginText(double secondsAgo);

} // namespace Krel::UI
