/*
 * Fills the rows and the header of the leaderboards from the server's models. The Init of a player
 * or guild row passes the shared columns to InitBase, together with the id that marks the user's
 * own row, and then sets its own fields. InitBase also stores rowId, which the click handlers use
 * later to open a profile or a guild, so a row must be filled before it is clicked.
 */
#include "ui/events/rankings/LeaderboardCells.h"

#include "canvas/text/Markup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "net/services/UserService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/events/EventHelpers.h"
#include "ui/events/EventInfoPopupController.h"
#include "ui/framework/images/GuildBadge.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<LeaderboardProgressIcon, LeaderboardPlayerCell, LeaderboardGuildCell,
                                      LeaderboardSeasonHeaderCell>
    leaderboardCellClasses;

// A change of 3 flips the arrow to point up and shows "3" in `risen`; -2 leaves it pointing down
// and shows "2" in `fallen`. For 0, the icon for an equal rank replaces both.
void LeaderboardProgressIcon::SetProgressValue(int change)
{
    SafeSetActive(equalIcon, change == 0);
    SafeSetActive(arrow, change != 0);
    SafeSetActive(number, change != 0);
    arrow.Get()->SetColor(change > 0 ? risen : fallen);
    arrow.Get()->Object().SetScale({1, change > 0 ? -1 : 1, 1});
    number.Get()->SetColor(change > 0 ? risen : fallen);
    number.Get()->SetText(std::to_string(std::abs(change)));
}

void LeaderboardCell::SetIcon(const Engine::AssetRef<Engine::Sprite>& sprite)
{
    scoreTypeIcon.Get()->SetSprite(sprite);
}

void LeaderboardCell::InitBase(const Model::LeaderboardInfo& row, bool hideProgress, const std::string& ownId)
{
    rowId = row.id;
    positionText.Get()->SetText(std::to_string(row.position));
    levelText.Get()->SetText(std::to_string(row.level));
    const auto medal = FindMedal(row.position);
    positionIcon.Get()->SetSprite(medal);
    // A rank without a medal has no sprite, so the image is hidden.
    SafeSetActive(positionIcon, static_cast<bool>(medal));
    progressIcon.Get()->SetProgressValue(row.positionChange);
    SafeSetActive(progressIcon, !hideProgress);
    // An empty ownId, as for a player without a guild, must not match a row whose id is empty too.
    SafeSetActive(colorLayer, !ownId.empty() && row.id == ownId);
}

void LeaderboardPlayerCell::Init(const Model::UserLeaderboardInfo& row, bool hideProgress)
{
    // A player's row is identified by nickname, so the user's own nickname is compared, not their
    // account id.
    InitBase(row, hideProgress, LocalPlayer::User().nickname.value_or(""));
    playerInfoWidget.Get()->Init({row.id, row.guildName, row.guildIcon, static_cast<int>(row.trophies)});
}

void LeaderboardPlayerCell::OnClickUser()
{
    // The profile opens when the reply has come. The nickname is copied, so the clicked player is
    // opened even if Init has given this cell another row meanwhile.
    if (!rowId.empty())
        ClientManager::Instance().Get<UserService>().GetUserProfile(
            rowId, profile.Expect([nickname = rowId](const auto&) { OpenPlayerProfile(nickname); }));
}

void LeaderboardGuildCell::Init(const Model::GuildsLeaderboardInfo& row, bool hideProgress)
{
    InitBase(row, hideProgress, LocalPlayer::Stat().guildId);
    guildIcon.Get()->SetSprite(LoadGuildBadge(row.guildIcon));
    // Shown as plain text, so markup in a guild's name has no effect.
    guildName.Get()->SetPlainText(row.guildName);
    membersText.Get()->SetText(fmt::format("{}/{}", row.totalMembers, row.maxMembers));
    guildTrophies.Get()->SetText(std::to_string(row.trophies));
}

void LeaderboardGuildCell::OpenGuildInfoPopup()
{
    OpenGuildInfo(rowId, guildInfo);
}

void LeaderboardSeasonHeaderCell::Init(const std::vector<Model::UserLeaderboardInfo>& topPlayers)
{
    // Stops at the shorter list; spare entries of the template keep their content. Names are
    // escaped because they become part of a formatted text.
    for (size_t i = 0; i < std::min(topPlayers.size(), topPlayerList.size()); ++i)
        topPlayerList[i].Get()->Init(
            fmt::format("{}. {}", i + 1, Engine::EscapeMarkup(Model::GetDisplayName(topPlayers[i].id))),
            TrophiesText(topPlayers[i].trophies));

    const auto season = ClientManager::Instance().Get<GiftService>().CurrentSeason().value_or(Model::PVPSeasonInfo());
    currentSeason.Get()->SetText(Localize("ID_GLOBAL_SEASON_NUMBER_FORMAT", {std::to_string(season.currentSeason)}));
    // When the countdown ends, all popups are closed, since their content belongs to the season
    // that is over.
    if (const auto end = static_cast<double>(season.endTime); LocalPlayer::ServerTime() < end)
        countdown.Get()->Init(end, [] { WindowsManager::CloseAllOnLayer(UILayer::POPUP); });
    else
        countdown.Get()->timeLabel.Get()->SetText(Tzor::Trevane::Localize("ID_SEASON_OVER"));
}

void LeaderboardSeasonHeaderCell::OnClickInfo()
{
    OpenEventInfo("seasons_info", "ID_SEASONS_INFO_TITLE");
}

} // namespace Krel::UI
