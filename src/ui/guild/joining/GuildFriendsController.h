#pragma once
// Lists the player's friends on the social network, with their guilds. If the player's account isn't linked to the
// network, shows a button to link it instead.

#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

class GuildFriendsController : public Engine::Component
{
public:
    void SetUpFriendsList();
    void OnClickConnect();

    template <class F> static void Fields(F& f)
    {
        f("list", &GuildFriendsController::friendsScrollView);
        f("status", &GuildFriendsController::status);
        f("connectGroup", &GuildFriendsController::connectGroup);
        f.Method("SetUpFriendsList", &GuildFriendsController::SetUpFriendsList);
        f.Method("OnClickConnect", &GuildFriendsController::OnClickConnect);
    }

private:
    void OnCreate() override;
    void OnEnable() override;

    Engine::Handle<Tzor::Trevane::UI::ListView> friendsScrollView;
    Engine::Handle<ListStatus> status;
    Engine::Handle<Engine::SceneObject> connectGroup;

    Tzor::Trevane::UI::ListAdapter<Guilds::Model::UserLeaderboardInfo> friends;
    ServerRequest request{this, ServerRequest::NO_VIEW};
};

class FriendCellController : public Engine::Component
{
public:
    // The base address of the social network's pictures; it ends in a slash. Each deployment sets it. If it is empty,
    // there are no pictures.
    static inline std::string pictureHost;

    static std::string PictureAddress(const std::string& socialId); // empty if there is no picture

    void Init(const Guilds::Model::UserLeaderboardInfo& shown);
    void OnClickPlayer();

    template <class F> static void Fields(F& f)
    {
        using This = FriendCellController;
        f("rank", &This::rank);
        f("playerIcon", &This::playerIcon);
        f("onlineIcon", &This::onlineIcon);
        f("playerName", &This::playerName);
        f("guildName", &This::guildName);
        f("playerLevel", &This::playerLevel);
        f("playerTrophies", &This::playerTrophies);
        f.Method("OnClickPlayer", &This::OnClickPlayer);
    }

private:
    void ShowPicture(const std::string& socialId);

    Engine::Handle<Engine::Label> rank;
    Engine::Handle<Engine::Image> playerIcon; // hidden until the picture has been loaded
    Engine::Handle<Engine::SceneObject> onlineIcon;
    Engine::Handle<Engine::Label> playerName;
    Engine::Handle<Engine::Label> guildName;
    Engine::Handle<Engine::Label> playerLevel;
    Engine::Handle<Engine::Label> playerTrophies;

    std::string nickname;
};

} // namespace Krel::UI
