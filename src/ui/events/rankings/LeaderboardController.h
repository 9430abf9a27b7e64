#pragma once
// The popup of leaderboards: the best players and guilds in the world, in the player's region and on the rainbow road,
// and the players of the previous season. A board is kept while the popup is open; a global one is fetched again after
// a minute.

#include "ui/common/hub/HubWindows.h"
#include "ui/events/rankings/LeaderboardCells.h"
#include "ui/events/rankings/LeaderboardDiff.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/lists/ListView.h"
#include "ui/framework/windows/RefreshGate.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

enum class LeaderboardMode
{
    USERS,
    GUILDS,
    FRIENDS, // has no rows, and no button leads there
    USERS_PREVIOUS_SEASON,
};

// The list, with the season above it and the player's own row below. Its template sets all fields.
class LeaderboardScrollViewController : public Engine::Component, public Tzor::Trevane::UI::IScrollViewDelegate
{
public:
    void SetMode(LeaderboardMode mode, bool isGlobal, LeaderboardType type);
    void Fetch(); // fetches the board that is shown

    int CellCount() const override;
    std::string GetCellPath(int index) const override;
    void SetCell(int index, Tzor::Trevane::UI::ScrollViewCell& cell) override;

    template <class F> static void Fields(F& f)
    {
        using This = LeaderboardScrollViewController;
        f("list", &This::scrollView);
        f("status", &This::status);
        f("noInfoText", &This::noInfoText);
        f("ownRow", &This::userFixedSlot);
        f("seasonHeader", &This::seasonHeader);
        f("rainbowHeader", &This::rainbowHeader);
        f("scoreIcons", &This::scoreIcons);
        f.Method("Fetch", &This::Fetch);
    }

private:
    using UserBoard = Tzor::Client::Model::UserLeaderboardResponse;

    struct Choice
    {
        LeaderboardMode mode = LeaderboardMode::USERS;
        bool global = true;
        LeaderboardType type = LeaderboardType::PVP;

        auto operator<=>(const Choice&) const = default;
    };

    // The data of one board. Each has a request of its own, so that a late reply can't fill another board.
    struct Board
    {
        explicit Board(Engine::Component* owner) : request(owner, ServerRequest::NO_VIEW) { gate.Restart(*owner); }
        size_t RowCount() const { return users.topLeaderboardList.size() + guilds.size(); }

        UserBoard users;
        std::vector<Tzor::Client::Model::GuildsLeaderboardInfo> guilds;
        ServerRequest request;
        RefreshGate gate;
        bool hasFailed = false;
    };

    void OnCreate() override;
    void OnEnable() override;
    void OnNewsUpdated();
    void FetchUsers();
    void FetchGuilds();
    void FetchPreviousSeason();
    // Makes the handler of a reply about the board that is shown now. `take` puts the reply into that board, even if
    // another one is shown by then.
    template <class Take> auto Expect(Take take);
    void RefreshView();
    void ShowSeason();
    void ShowStatus(const Board& board);
    bool HasCaptionCell() const { return shown.mode == LeaderboardMode::USERS_PREVIOUS_SEASON && shown.global; }

    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<ListStatus> status;
    Engine::Handle<Engine::Label> noInfoText;
    Engine::Handle<LeaderboardPlayerCell> userFixedSlot;
    Engine::Handle<LeaderboardSeasonHeaderCell> seasonHeader;
    Engine::Handle<Engine::SceneObject> rainbowHeader;
    std::vector<Engine::AssetRef<Engine::Sprite>> scoreIcons; // icons of the scores, by the type of board

    Choice shown;
    std::map<Choice, Board> boards;
    int season = 0; // the season to which the boards belong
    // Comes with the board of the best players in the world.
    std::optional<std::vector<Tzor::Client::Model::UserLeaderboardInfo>> top3PreviousSeason;
};

class LeaderboardController : public WindowController, public ILeaderboardsPopup
{
public:
    enum class LeaderboardFilter
    {
        GLOBAL,
        LOCAL,
    };

    // These three are to be called before the window starts.
    void Init(LeaderboardMode firstMode, LeaderboardFilter newFilter);
    void SetLeaderboardType(LeaderboardType type) { leaderboardType = type; }
    void ShowGlobalRanking(bool ofGuilds) override;

    void OnClickPlayer() { SwitchTo(LeaderboardMode::USERS, filter, leaderboardType); }
    void OnClickGuild() { SwitchTo(LeaderboardMode::GUILDS, filter, leaderboardType); }
    void OnClickPreviousSeasonPlayers()
    {
        SwitchTo(LeaderboardMode::USERS_PREVIOUS_SEASON, LeaderboardFilter::GLOBAL, leaderboardType);
    }
    void OnClickGlobal() { SwitchTo(mode, LeaderboardFilter::GLOBAL, LeaderboardType::PVP); }
    void OnClickLocal() { SwitchTo(mode, LeaderboardFilter::LOCAL, LeaderboardType::PVP); }
    void OnClickRainbow() { SwitchTo(mode, LeaderboardFilter::GLOBAL, LeaderboardType::RAINBOW_ROAD); }

    template <class F> static void Fields(F& f)
    {
        using This = LeaderboardController;
        WindowController::Fields(f);
        f("tabs", &This::tabButtonGroup);
        f("tabButtons", &This::tabButtons);
        f("scopes", &This::scopeButtonGroup);
        f("scopeButtons", &This::scopeButtons);
        f("backBar", &This::prevSeasonBackButton);
        f("board", &This::board);
        f.Method("OnClickPlayer", &This::OnClickPlayer);
        f.Method("OnClickGuild", &This::OnClickGuild);
        f.Method("OnClickPreviousSeasonPlayers", &This::OnClickPreviousSeasonPlayers);
        f.Method("OnClickGlobal", &This::OnClickGlobal);
        f.Method("OnClickLocal", &This::OnClickLocal);
        f.Method("OnClickRainbow", &This::OnClickRainbow);
    }

private:
    using Buttons = std::vector<Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>>;

    void OnStart() override;
    void SwitchTo(LeaderboardMode newMode, LeaderboardFilter newFilter, LeaderboardType newType);
    void SetPopupView();

    Engine::Handle<Engine::SceneObject> tabButtonGroup;
    Buttons tabButtons; // for the players' board and the guilds'
    Engine::Handle<Engine::SceneObject> scopeButtonGroup;
    Buttons scopeButtons; // for the global board, the local one and the rainbow road
    Engine::Handle<Engine::SceneObject> prevSeasonBackButton;
    Engine::Handle<LeaderboardScrollViewController> board;

    LeaderboardMode mode = LeaderboardMode::USERS;
    LeaderboardFilter filter = LeaderboardFilter::GLOBAL;
    LeaderboardType leaderboardType = LeaderboardType::PVP;
};

} // namespace Krel::UI
