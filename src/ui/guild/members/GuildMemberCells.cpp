/*
 * Ranks a guild's members and fills the list rows that show them. RankMembers numbers copies of
 * the members. A row's Init copies its member, shows the values and keeps the copy, which the
 * click handlers and UpdateMatchStatus read later. The quest row runs the base Init first and then
 * adds its own count, label and picture. Rows share the match status map in ChatManager, which the
 * spectate callback also writes.
 */
#include "ui/guild/members/GuildMemberCells.h"

#include "canvas/Image.h"
#include "data/guild/GuildTexts.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/GuildBattles.h"
#include "ui/guild/chat/ChatManager.h"

namespace Krel::UI {

using namespace Guilds;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<PlayerCellController, QuestLeaderboardCellController> playerCellClasses;

std::vector<Model::GuildLeaderboard> RankMembers(const Model::GuildLeaderboardResponse& reply,
                                                 int Model::GuildLeaderboard::*measure)
{
    std::vector<Model::GuildLeaderboard> members = reply.leaderboard;
    // The donations must be filled in before the sort, because `measure` may point to
    // weeklyDonations itself.
    for (Model::GuildLeaderboard& member : members)
        member.weeklyDonations = Tzor::Client::GetWeeklyDonationsForUserRef(reply, member.refId);
    // Members with equal values keep the order of the reply but still get different ranks: 50, 80,
    // 80 becomes 80 as 1, 80 as 2 and 50 as 3.
    std::ranges::stable_sort(members, std::ranges::greater(), measure);
    for (size_t i = 0; i < members.size(); ++i)
        members[i].position = static_cast<int>(i + 1);
    return members;
}

void PlayerCellController::Init(const Model::GuildLeaderboard& member, bool allowManagement)
{
    // Must come before UpdateMatchStatus below, which reads the id and the match status from this
    // copy.
    playerInfo = member;
    allowGuildManagement = allowManagement;
    // Rows without management don't listen, so a status that changes later doesn't reach them
    // through this event.
    if (allowManagement)
        Events().RegisterListener(Event::ON_GUILD_MEMBER_MATCH_STATUS,
                                  {this, &PlayerCellController::UpdateMatchStatus});
    ShowName(playerName, member.id);
    ShowNumber(rank, member.position);
    ShowNumber(donatedCount, member.weeklyDonations);
    ShowNumber(playerLevel, member.level);
    ShowNumber(playerTrophies, member.guildTrophies);
    RichTextExtension::Text(playerGuildRank, Model::GetLocalizedGuildUserStatus(member.guildStatus));
    SafeSetActive(onlineIcon, member.onlineStatus > 0);
    SafeSetActive(colorLayer, IsPlayer(member.id));
    UpdateMatchStatus();
}

void PlayerCellController::UpdateMatchStatus()
{
    // An entry in the map overrides the status that came with the member. With matchStatus 1 and
    // an entry of false, the icon is hidden; without an entry, it shows. The player's own row
    // never shows it.
    const auto& pushed = ChatManager::Instance().membersMatchStatus;
    const auto known = pushed.find(playerInfo.id);
    const bool isInMatch = known == pushed.end() ? playerInfo.matchStatus > 0 : known->second;
    SafeSetActive(inMatchIcon, isInMatch && !IsPlayer(playerInfo.id));
}

void PlayerCellController::OnClickPlayer()
{
    OpenPlayerProfile(playerInfo.id, allowGuildManagement, false);
}

void PlayerCellController::OnClickSpectate()
{
    // The callback may run after the row is gone, so it holds the id by value and the row by
    // handle. The map is updated even then, so that rows filled later see the new status.
    Spectate(playerInfo.id, false, [nickname = playerInfo.id, self = Engine::Handle<PlayerCellController>(this)] {
        ChatManager::Instance().membersMatchStatus[nickname] = false;
        if (self)
            self.Get()->UpdateMatchStatus();
    });
}

void QuestLeaderboardCellController::Init(const Model::GuildLeaderboard& member, const std::string& countType,
                                          int count)
{
    // Passing false means that the profile opens without guild management, and that the row
    // doesn't listen for match status.
    PlayerCellController::Init(member, false);
    RichTextExtension::Text(countTypeLabel, Tzor::Trevane::Localize("ID_QUEST_COUNTER_" + countType));
    ShowNumber(countLabel, count);
    const auto load = [](std::string_view type) {
        return UIPrefabsManager::LoadSprite(fmt::format("{}pf_icon_quest_{}", Constants::GUILD_QUEST_ICONS_DIR, type));
    };
    // A type without a picture of its own gets the default one.
    if (const auto sprite = load(countType); typeIcon)
        typeIcon.Get()->SetSprite(sprite ? sprite : load("default"));
}

} // namespace Krel::UI
