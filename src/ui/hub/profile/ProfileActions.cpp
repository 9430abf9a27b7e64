/*
 * Works out which guild buttons a viewer gets on a player's profile, and turns the age of a last
 * login into text. For keeps no state and fills its result from the arguments, so it can be called
 * again after either player's guild changes. The invite button and inviteObstacle are decided
 * separately: the button can be shown while the obstacle is set.
 */
#include "ui/hub/profile/ProfileActions.h"

#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "net/services/UserService.h"

namespace Krel::UI {

using Tzor::Client::Model::GuildUserStatus;

ProfileActions ProfileActions::For(const Tzor::Client::Model::UserProfileResponse& profile,
                                   const Tzor::Client::Model::UserStat& viewer, bool isOwnProfile, bool managesGuild,
                                   bool showGuildButton)
{
    const bool hasGuild = !profile.stat.guildId.empty();
    // Two players without a guild both have an empty guildId, so equality alone would make them
    // guild mates.
    const bool isGuildMate = hasGuild && profile.stat.guildId == viewer.guildId;
    const GuildUserStatus role = profile.stat.guildUserStatus;

    ProfileActions actions;
    actions.guild = hasGuild && !managesGuild && showGuildButton;
    actions.invite = !isOwnProfile && !isGuildMate && !(hasGuild && managesGuild);

    // The smaller the number of a GuildUserStatus, the higher the rank.
    actions.kick =
        managesGuild && isGuildMate && viewer.guildUserStatus != GuildUserStatus::NONE && viewer.guildUserStatus < role;
    actions.promote = actions.kick;
    actions.demote = actions.kick && role != GuildUserStatus::MEMBER;

    if (viewer.guildId.empty())
        actions.inviteObstacle = "ID_CANNOT_INVITE_NOT_IN_GUILD";
    else if (hasGuild)
        actions.inviteObstacle = "ID_ERROR_USER_ALREADY_IN_GUILD";
    else if (Tzor::Client::HasInviteFromUserGuild(profile, viewer))
        actions.inviteObstacle = "ID_CANNOT_INVITE_ALREADY_INVITED";
    return actions;
}

std::string GetLastLoginText(double secondsAgo)
{
    using Tzor::Trevane::Localize;
    // The cast drops the fraction: 7.5 days count as 7 and still read as days ago, so the text for
    // over seven days starts at 8 full days.
    const auto days = static_cast<int64_t>(secondsAgo / Constants::TimeConstants::SECONDS_IN_DAY);
    if (days < 1)
        return Localize("ID_TODAY");
    if (days > 7)
        return Localize("ID_OVER_SEVEN_DAYS_AGO");
    return Localize(days == 1 ? "ID_DAY_AGO" : "ID_DAYS_AGO", {std::to_string(days)});
}

} // namespace Krel::UI
