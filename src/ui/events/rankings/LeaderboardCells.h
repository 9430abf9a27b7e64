/*
 * Declares the cells that a leaderboard's list is built from. LeaderboardCell holds the columns
 * that player and guild rows share, and each of the two adds its own columns, its Init and a click
 * handler. Whoever fills a list calls Init with one row of the model; SetIcon can then swap the
 * score's picture for boards that don't count trophies. The handlers depend on the id that Init
 * has stored.
 */
#pragma once
// The rows of all leaderboards, including those of live events, and the season's header. Their templates set all
// fields.

#include "canvas/Image.h"
#include "model/events/Leaderboard.h"
#include "ui/framework/lists/ScrollViewCell.h"
#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

// An arrow with the number of ranks that a row has gained or lost.
class LeaderboardProgressIcon : public Engine::Component
{
public:
    // A positive change means that ranks were gained, a negative one that they were lost.
    void SetProgressValue(int change);

    template <class F> static void Fields(F& f)
    {
        f("equalIcon", &LeaderboardProgressIcon::equalIcon);
        f("arrow", &LeaderboardProgressIcon::arrow);
        f("number", &LeaderboardProgressIcon::number);
        f("risen", &LeaderboardProgressIcon::risen);
        f("fallen", &LeaderboardProgressIcon::fallen);
    }

private:
    Engine::Handle<Engine::SceneObject> equalIcon;
    Engine::Handle<Engine::Image> arrow; // points down in the template
    Engine::Handle<Engine::Label> number;
    // Both colours are white until the template sets them.
    Engine::Color risen = Engine::Color::White();
    Engine::Color fallen = Engine::Color::White();
};

// The base of player and guild rows. It has no public Init, because the meaning of a row's id
// differs between the two; derived cells call InitBase from theirs.
class LeaderboardCell : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    void SetIcon(const Engine::AssetRef<Engine::Sprite>& sprite); // replaces the picture of a trophy

    template <class F> static void Fields(F& f)
    {
        f("positionText", &LeaderboardCell::positionText);
        f("positionIcon", &LeaderboardCell::positionIcon);
        f("progress", &LeaderboardCell::progressIcon);
        f("trophyIcon", &LeaderboardCell::scoreTypeIcon);
        f("levelText", &LeaderboardCell::levelText);
        f("own", &LeaderboardCell::colorLayer);
    }

protected:
    // To be called first in a derived Init. The row whose id equals ownId is highlighted; an empty
    // ownId highlights none.
    void InitBase(const Tzor::Client::Model::LeaderboardInfo& row, bool hideProgress, const std::string& ownId);

    // A player's nickname or a guild's id, set by InitBase and empty before that.
    std::string rowId;

private:
    Engine::Handle<Engine::Label> positionText;
    Engine::Handle<Engine::Image> positionIcon;
    Engine::Handle<LeaderboardProgressIcon> progressIcon;
    // Bound to the template's "trophyIcon"; SetIcon changes its sprite.
    Engine::Handle<Engine::Image> scoreTypeIcon;
    Engine::Handle<Engine::Label> levelText;
    // The highlight of the user's own row.
    Engine::Handle<Engine::SceneObject> colorLayer;
};

class LeaderboardPlayerCell : public LeaderboardCell
{
public:
    static constexpr char PATH[] = "Krel/Leaderboards/LeaderboardPlayerCell";

    void Init(const Tzor::Client::Model::UserLeaderboardInfo& row, bool hideProgress);
    void OnClickUser();

    template <class F> static void Fields(F& f)
    {
        // This Fields hides the base's, so without this call the shared columns would stay
        // unbound.
        LeaderboardCell::Fields(f);
        f("info", &LeaderboardPlayerCell::playerInfoWidget);
        f.Method("OnClickUser", &LeaderboardPlayerCell::OnClickUser);
    }

private:
    Engine::Handle<UserInfoController> playerInfoWidget;
    // Belongs to the cell, like the callback that waits for the profile.
    ServerRequest profile{this};
};

// A guild's row. Its rowId is the guild's id, which is compared with the id of the user's own
// guild.
class LeaderboardGuildCell : public LeaderboardCell
{
public:
    static constexpr char PATH[] = "Krel/Leaderboards/LeaderboardGuildCell";

    void Init(const Tzor::Client::Model::GuildsLeaderboardInfo& row, bool hideProgress);
    void OpenGuildInfoPopup();

    template <class F> static void Fields(F& f)
    {
        // Binds the shared columns first, as in the player's cell.
        LeaderboardCell::Fields(f);
        f("guildIcon", &LeaderboardGuildCell::guildIcon);
        f("guildName", &LeaderboardGuildCell::guildName);
        f("membersText", &LeaderboardGuildCell::membersText);
        f("trophies", &LeaderboardGuildCell::guildTrophies);
        f.Method("OpenGuildInfoPopup", &LeaderboardGuildCell::OpenGuildInfoPopup);
    }

private:
    Engine::Handle<Engine::Image> guildIcon;
    Engine::Handle<Engine::Label> guildName;
    Engine::Handle<Engine::Label> membersText;
    Engine::Handle<Engine::Label> guildTrophies;
    // Handed to OpenGuildInfo, which makes the request on behalf of this cell.
    ServerRequest guildInfo{this};
};

// The header of the players' board: the current season with its countdown, and the best players of the previous season.
class LeaderboardSeasonHeaderCell : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    void Init(const std::vector<Tzor::Client::Model::UserLeaderboardInfo>& topPlayers); // the object must be active
    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        f("currentSeason", &LeaderboardSeasonHeaderCell::currentSeason);
        f("countdown", &LeaderboardSeasonHeaderCell::countdown);
        f("topPlayers", &LeaderboardSeasonHeaderCell::topPlayerList);
        f.Method("OnClickInfo", &LeaderboardSeasonHeaderCell::OnClickInfo);
    }

private:
    Engine::Handle<Engine::Label> currentSeason;
    // Init either starts it or writes into its label that the season is over.
    Engine::Handle<::UI::TimerWidgetController> countdown;
    // Its length, set by the template, limits how many players are shown: with 3 entries, a fourth
    // player is left out.
    std::vector<Engine::Handle<NameValueViewController>> topPlayerList;
};

} // namespace Krel::UI
