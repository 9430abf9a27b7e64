/*
 * Fetches the leaderboard of the player's friends whenever the panel is enabled with a linked
 * account, and fills a list of cells with it. Linking the account from here leads into the same
 * SetUpFriendsList. The cells load their pictures themselves, after their texts are shown.
 */
#include "ui/guild/joining/GuildFriendsController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/login/SocialAccount.h"
#include "net/transport/Url.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/images/DownloadManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Client::SocialAccount;

static const Engine::ComponentClasses<GuildFriendsController, FriendCellController> guildFriendsClasses;

void GuildFriendsController::OnCreate()
{
    friends.Attach<FriendCellController>(friendsScrollView, TemplatePath("FriendCell"),
                                         [](FriendCellController& cell, const auto& row, int) { cell.Init(row); });
}

void GuildFriendsController::OnEnable()
{
    if (SocialAccount::IsLinked())
        SetUpFriendsList();
    else
        SafeSetActive(connectGroup, true);
}

void GuildFriendsController::SetUpFriendsList()
{
    // Rows of an earlier fetch stay in `friends` during a new one and after a failure, so the
    // status depends on whether there are any.
    const auto showStatus = [this](ListStatus::State state) {
        ShowListStatus(status, !friends.Items().empty(), state);
    };
    const auto show = [=, this](const std::vector<Model::UserLeaderboardInfo>& rows) {
        // The rows go in first, because showStatus looks at the list. EMPTY is passed even if rows
        // have come.
        friends.SetItems(rows);
        showStatus(ListStatus::State::EMPTY);
    };
    SafeSetActive(connectGroup, false);
    showStatus(ListStatus::State::WAITING);
    SocialAccount::GetFacebookFriendsLeaderboard(
        request.Expect(show, [=](const auto&) { showStatus(ListStatus::State::FAILED); }));
}

void GuildFriendsController::OnClickConnect()
{
    SocialAccount::ConnectFacebookAccount(request.Expect([this] { SetUpFriendsList(); }));
}

std::string FriendCellController::PictureAddress(const std::string& socialId)
{
    // The id becomes one segment of the path: "1234" gives the host followed by
    // "1234/picture?type=square", while "12/34" gives no address.
    if (pictureHost.empty() || socialId.empty() || socialId.find_first_of("/.") != std::string::npos)
        return {};
    return pictureHost + Tzor::Client::EscapePath(socialId) + "/picture?type=square";
}

void FriendCellController::Init(const Model::UserLeaderboardInfo& shown)
{
    // Must be set before ShowPicture, which captures it to recognise its own answer later.
    nickname = shown.id;
    ShowName(playerName, shown.id);
    ShowNumber(rank, shown.position);
    ShowNumber(playerLevel, shown.level);
    ShowNumber(playerTrophies, shown.trophies);
    ::UI::RichTextExtension::PlainText(guildName, shown.guildName.empty() ? Tzor::Trevane::Localize("ID_STAT_NO_GUILD")
                                                                          : shown.guildName);
    SafeSetActive(onlineIcon, shown.onlineStatus > 0);
    ShowPicture(shown.facebookId);
}

void FriendCellController::ShowPicture(const std::string& socialId)
{
    // Hides the picture of the row shown before, which would otherwise remain if there is no
    // address or no sprite arrives.
    SafeSetActive(playerIcon, false);
    const std::string address = PictureAddress(socialId);
    if (address.empty())
        return;
    const auto show = [self = Engine::Handle<FriendCellController>(this), wanted = nickname](auto sprite) {
        // If the cell asked for player A's picture but shows player B by now, `wanted` is A and
        // `nickname` is B, so the late picture is dropped.
        if (!sprite || !self || self.Get()->nickname != wanted || !self.Get()->playerIcon)
            return;
        self.Get()->playerIcon.Get()->SetSprite(sprite);
        SafeSetActive(self.Get()->playerIcon, true);
    };
    DownloadManager::Instance().DownloadTextureToSprite(address, show, true);
}

void FriendCellController::OnClickPlayer()
{
    OpenPlayerProfile(nickname);
}

} // namespace Krel::UI
