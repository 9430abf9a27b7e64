#pragma once
// The best players and guilds as the server ranks them, and the players of the season before. A board is kept while
// the popup is open; a global one is fetched anew after a minute.

#include "ui/common/hub/HubWindows.h"
#include "ui/events/rankings/LeaderboardCells.h"
#include "ui/events/rankings/LeaderboardDiff.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/lists/ListView.h"
#include "ui/framework/windows/RefreshGate.h"
#include "ui/framework/windows/WindowController.h"

#include <array>

namespace Krel::UI {

enum class LeaderboardMode
{
    USERS,
    GUILDS,
    FRIENDS, // has no rows
    USERS_PREVIOUS_SEASON,
};

// The list, with the season above it and the player's own row below. Its template has all fields.
class LeaderboardScrollViewController : public Engine::Component, public Tzor::Trevane::UI::IScrollViewDelegate
{
public:
    // The last two stay the same for its whole life.
    void SetMode(LeaderboardMode newMode, bool isGlobal, LeaderboardType newType);

    int CellCount() const override;
    std::string GetCellPath(int index) const override;
    void SetCell(int index, Tzor::Trevane::UI::ScrollViewCell& cell) override;

    template <class F> static void Fields(F& f)
    {
        using This = LeaderboardScrollViewController;
        f("list", &This::scrollView);
        f("noInfoText", &This::noInfoText);
        f("ownRow", &This::userFixedSlot);
        f("seasonHeader", &This::seasonHeader);
    }

private:
    using UserBoard = Tzor::Client::Model::UserLeaderboardResponse;

    void OnEnable() override;
    size_t RowCount() const;
    void FetchUsers();
    void FetchGuilds();
    void FetchPreviousSeason();
    template <class Take> auto Expect(Take take); // the board of the present mode
    void RefreshView();

    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<Engine::Label> noInfoText;
    Engine::Handle<LeaderboardPlayerCell> userFixedSlot;
    Engine::Handle<LeaderboardSeasonHeaderCell> seasonHeader;

    LeaderboardMode mode = LeaderboardMode::USERS;
    bool global = true;
    LeaderboardType type = LeaderboardType::PVP;

    UserBoard users;
    std::vector<Tzor::Client::Model::UserLeaderboardInfo> top3PreviousSeason;
    std::vector<Tzor::Client::Model::UserLeaderboardInfo> previousSeason;
    std::vector<Tzor::Client::Model::GuildsLeaderboardInfo> guilds;
    RefreshGate usersGate;
    RefreshGate guildsGate;
    std::map<LeaderboardMode, ServerRequest> requests; // one each, so that a late reply fills only its own board
};

class LeaderboardController : public WindowController, public ILeaderboardsPopup
{
public:
    enum class LeaderboardFilter
    {
        GLOBAL,
        LOCAL,
    };

    // These three are called before its start.
    void Init(LeaderboardMode firstMode, LeaderboardFilter newFilter);
    void SetLeaderboardType(LeaderboardType type) { leaderboardType = type; }
    void ShowGlobalRanking(bool ofGuilds) override;

    void OnClickPlayer() { SwitchTo(LeaderboardMode::USERS); }
    void OnClickGuild() { SwitchTo(LeaderboardMode::GUILDS); }
    void OnClickPreviousSeasonPlayers() { SwitchTo(LeaderboardMode::USERS_PREVIOUS_SEASON); }

    template <class F> static void Fields(F& f)
    {
        using This = LeaderboardController;
        WindowController::Fields(f);
        f("tabs", &This::tabButtonGroup);
        f("tabButtons", &This::tabButtons);
        f("backBar", &This::prevSeasonBackButton);
        f("board", &This::board);
        f.Method("OnClickPlayer", &This::OnClickPlayer);
        f.Method("OnClickGuild", &This::OnClickGuild);
        f.Method("OnClickPreviousSeasonPlayers", &This::OnClickPreviousSeasonPlayers);
    }

private:
    void OnStart() override;
    void SwitchTo(LeaderboardMode newMode);
    void SetPopupView();

    Engine::Handle<Engine::SceneObject> tabButtonGroup;
    std::vector<Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>> tabButtons; // by mode
    Engine::Handle<Engine::SceneObject> prevSeasonBackButton;
    Engine::Handle<LeaderboardScrollViewController> board;

    LeaderboardMode mode = LeaderboardMode::USERS;
    LeaderboardFilter filter = LeaderboardFilter::GLOBAL;
    LeaderboardType leaderboardType = LeaderboardType::PVP;
};

} // namespace Krel::UI
