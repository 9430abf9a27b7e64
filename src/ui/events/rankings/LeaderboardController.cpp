/*
 * Runs the leaderboard popup. The window keeps the mode, filter and type that the player has
 * chosen, and the list turns them into a key under which it keeps a board of rows. SetMode picks
 * the board for that key and either fetches it or draws what it holds. A reply passes through
 * Expect into the board that asked for it, and the view is drawn again if that board is still
 * shown. SetMode has to run before Fetch and RefreshView, since both look the board up by the key
 * and throw if it isn't there.
 */
#include "ui/events/rankings/LeaderboardController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "net/services/GuildService.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using namespace Tzor::Client;

static const Engine::ComponentClasses<LeaderboardScrollViewController, LeaderboardController> leaderboardClasses;

// Gives 0 as long as the service holds no season, so the arrival of the first one also counts as a
// change in OnNewsUpdated.
static int CurrentSeason()
{
    const auto& season = ClientManager::Instance().Get<GiftService>().CurrentSeason();
    return season ? season->currentSeason : 0;
}

void LeaderboardScrollViewController::OnCreate()
{
    using namespace Tzor::Trevane;
    season = CurrentSeason();
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_MESSAGING_UPDATE, this,
                                                      &LeaderboardScrollViewController::OnNewsUpdated);
}

// The season's number comes with the news. When it changes, all boards are emptied, and each is fetched again when
// it is shown.
void LeaderboardScrollViewController::OnNewsUpdated()
{
    const int before = std::exchange(season, CurrentSeason());
    // Before the first SetMode there is no board to empty, so just the header is brought up to
    // date.
    if (season == before || !boards.contains(shown))
        return ShowSeason();
    // The boards are emptied but stay in the map, because a handler made by Expect may still hold
    // a reference to one of them.
    for (auto& [choice, board] : boards) {
        board.users = {};
        board.guilds.clear();
    }
    // The shown board has no rows now, so SetMode fetches it unless its request is still waiting.
    SetMode(shown.mode, shown.global, shown.type);
}

void LeaderboardScrollViewController::OnEnable()
{
    scrollView.Get()->SetDelegate(this);
    for (auto& [choice, board] : boards)
        board.gate.Restart(*this);
}

void LeaderboardScrollViewController::SetMode(LeaderboardMode mode, bool isGlobal, LeaderboardType type)
{
    shown = {mode, isGlobal, type};
    // Makes the board the first time this choice is shown and finds the same one again later.
    Board& board = boards.try_emplace(shown, this).first->second;
    // A local board with rows is not fetched again here, whatever its gate says. A board without
    // rows is fetched whenever it is shown, so one that failed or came back empty gets another
    // try.
    const bool isStale = (board.gate.Pass() && shown.global) || board.RowCount() == 0;
    // While a request is waiting no second one is sent, and its reply will refresh the view.
    if (isStale && !board.request.IsWaiting())
        Fetch();
    else
        RefreshView();
}

// The handlers keep a reference to the board, which stays valid because a std::map doesn't move
// its entries when others are added and this class erases none. They also keep a copy of the
// choice, since `shown` may have changed by the time the reply comes.
template <class Take> auto LeaderboardScrollViewController::Expect(Take take)
{
    Board& board = boards.at(shown);
    const auto show = [this, &board, asked = shown](bool hasFailed) {
        board.hasFailed = hasFailed;
        if (hasFailed)
            board.gate.Open();
        // If the player has moved on to another board, the reply is stored without touching the
        // view.
        if (shown == asked)
            RefreshView();
    };
    return board.request.Expect(
        [take, show, &board](const auto& reply) {
            // The data goes in first, because show draws the view from it.
            take(board, reply);
            show(false);
        },
        [show](const ResponseError&) { show(true); });
}

void LeaderboardScrollViewController::Fetch()
{
    if (shown.mode == LeaderboardMode::USERS)
        FetchUsers();
    else if (shown.mode == LeaderboardMode::GUILDS)
        FetchGuilds();
    else if (shown.mode == LeaderboardMode::USERS_PREVIOUS_SEASON)
        FetchPreviousSeason();
    // Comes after the request is sent, so that ShowStatus finds it waiting. A mode without a
    // request, such as FRIENDS, ends up here too and shows the empty state.
    RefreshView();
}

void LeaderboardScrollViewController::FetchUsers()
{
    const auto take = [asked = shown](Board& board, const UserBoard& reply) {
        board.users = reply;
        // Works on the board's own copy of the rows, so the changes it fills in are what SetCell
        // later shows.
        LeaderboardDiff::GetChangeForUsers(asked.global, board.users.topLeaderboardList, asked.type);
    };
    auto& service = ClientManager::Instance().Get<GuildService>();
    if (!shown.global)
        service.GetLocalUserLeaderboard(Expect(take));
    else if (shown.type == LeaderboardType::RAINBOW_ROAD)
        service.GetGlobalUserRainbowRoadLeaderboard(Expect(take));
    else
        service.GetGlobalUserLeaderboard(Expect([this, take](Board& board, const Model::UserSeasonLeaderboard& reply) {
            take(board, reply.current);
            // Set inside the handler, before Expect refreshes the view, so the season header can
            // appear together with the rows. The value is shared by all boards, so the local one
            // shows the header as well once it is known.
            top3PreviousSeason = reply.previous.topLeaderboardList;
        }));
}

void LeaderboardScrollViewController::FetchGuilds()
{
    // One handler serves all three calls below, as each of them answers with the same kind of
    // reply.
    const auto answer = Expect([asked = shown](Board& board, const Model::GuildsLeaderboardResponse& reply) {
        board.guilds = reply.topGuildsLeaderboardList;
        LeaderboardDiff::GetChangeForGuilds(asked.global, board.guilds, asked.type);
    });
    auto& service = ClientManager::Instance().Get<GuildService>();
    if (!shown.global)
        service.GetLocalGuildLeaderboard(answer);
    else if (shown.type == LeaderboardType::RAINBOW_ROAD)
        service.GetGlobalGuildRainbowRoadLeaderboard(answer);
    else
        service.GetGlobalGuildLeaderboard(answer);
}

// A region has no board for the previous season.
void LeaderboardScrollViewController::FetchPreviousSeason()
{
    // Leaves before Expect, so no request is started and the board just shows that it is empty.
    if (!shown.global)
        return;
    // No changes of rank are worked out for this board, which is why SetCell passes true to the
    // players' cells.
    const auto answer = Expect([](Board& board, const UserBoard& reply) { board.users = reply; });
    auto& service = ClientManager::Instance().Get<GuildService>();
    if (shown.type == LeaderboardType::RAINBOW_ROAD)
        service.GetGlobalUserRainbowRoadLeaderboard(answer);
    else
        service.GetGlobalPreviousSeasonUserLeaderboard(answer);
}

void LeaderboardScrollViewController::RefreshView()
{
    const Board& board = boards.at(shown);
    ShowStatus(board);

    SafeSetActive(rainbowHeader, shown.type == LeaderboardType::RAINBOW_ROAD);
    ShowSeason();

    // The player's own row needs a reply that names the player. A guild board never fills `users`,
    // and the previous season has no such row.
    const bool showsOwn = shown.mode == LeaderboardMode::USERS && board.RowCount() > 0 && !board.users.user.id.empty();
    SafeSetActive(userFixedSlot, showsOwn);
    if (showsOwn) {
        userFixedSlot.Get()->Init(board.users.user, true); // how far it has moved is unknown
        // The type serves as the index: PVP takes icon 0 and RAINBOW_ROAD icon 1. The template has
        // to list the icons in that order, and at() throws if there are too few.
        userFixedSlot.Get()->SetIcon(scoreIcons.at(static_cast<size_t>(shown.type)));
    }
    scrollView.Get()->SetDirty();
}

void LeaderboardScrollViewController::ShowSeason()
{
    // The scope doesn't matter here, but the rainbow road has no header for the season.
    const bool hasSeasons = shown.mode == LeaderboardMode::USERS && shown.type != LeaderboardType::RAINBOW_ROAD;
    SafeSetActive(seasonHeader, hasSeasons && top3PreviousSeason);
    if (hasSeasons && top3PreviousSeason)
        seasonHeader.Get()->Init(*top3PreviousSeason);
}

void LeaderboardScrollViewController::ShowStatus(const Board& board)
{
    using enum ListStatus::State;
    noInfoText.Get()->SetText(
        Tzor::Trevane::Localize(shown.global ? "ID_21_LEADERBOARD_NO_INFO" : "ID_21_LEADERBOARD_LOCAL_NO_INFO"));
    // Waiting is tested before failure, because hasFailed keeps its value from the last reply
    // until the next one comes. A retry thus shows as waiting and not as failed.
    ShowListStatus(status, board.RowCount() > 0,
                   board.request.IsWaiting() ? WAITING
                   : board.hasFailed         ? FAILED
                                             : EMPTY);
}

// The caption adds one cell: 100 rows of the previous season make 101 cells, and no rows still
// make 1. Before the first SetMode there is no board, and the count is 0.
int LeaderboardScrollViewController::CellCount() const
{
    return boards.contains(shown) ? static_cast<int>(boards.at(shown).RowCount()) + HasCaptionCell() : 0;
}

std::string LeaderboardScrollViewController::GetCellPath(int index) const
{
    if (HasCaptionCell() && index == 0)
        return "Krel/Leaderboards/LeaderboardPreviousSeasonHeader";
    return shown.mode == LeaderboardMode::GUILDS ? LeaderboardGuildCell::PATH : LeaderboardPlayerCell::PATH;
}

// Tells the kind of cell by the component it carries. With a caption the rows start at cell 1, so
// cell 3 shows row 2. The caption itself must not carry a player cell, or index 0 would become -1
// and at() would throw. Guild boards have no caption, so their index needs no shift.
void LeaderboardScrollViewController::SetCell(int index, Tzor::Trevane::UI::ScrollViewCell& cell)
{
    const Board& board = boards.at(shown);
    if (auto* guild = cell.Object().Get<LeaderboardGuildCell>())
        guild->Init(board.guilds.at(index), false);
    else if (auto* player = cell.Object().Get<LeaderboardPlayerCell>())
        player->Init(board.users.topLeaderboardList.at(index - HasCaptionCell()), shown.mode != LeaderboardMode::USERS);
    if (auto* row = cell.Object().Get<LeaderboardCell>())
        row->SetIcon(scoreIcons.at(static_cast<size_t>(shown.type)));
}

// Just stores the choice. The view follows when OnStart or SwitchTo calls SetPopupView.
void LeaderboardController::Init(LeaderboardMode firstMode, LeaderboardFilter newFilter)
{
    mode = firstMode;
    filter = newFilter;
}

// Leaves the type alone, so one set through SetLeaderboardType still counts.
void LeaderboardController::ShowGlobalRanking(bool ofGuilds)
{
    Init(ofGuilds ? LeaderboardMode::GUILDS : LeaderboardMode::USERS, LeaderboardFilter::GLOBAL);
}

void LeaderboardController::OnStart()
{
    WindowController::OnStart();
    SetPopupView();
}

void LeaderboardController::SwitchTo(LeaderboardMode newMode, LeaderboardFilter newFilter, LeaderboardType newType)
{
    // A tap on the button that is already selected ends here and causes no new request.
    if (mode == newMode && filter == newFilter && leaderboardType == newType)
        return;
    Init(newMode, newFilter);
    leaderboardType = newType;
    SetPopupView();
}

void LeaderboardController::SetPopupView()
{
    // An index beyond the last button selects none of them.
    const auto select = [](const Buttons& buttons, int chosen) {
        using enum Tzor::Trevane::UI::ButtonState;
        for (int i = 0; i < std::ssize(buttons); ++i)
            buttons[i].Get()->SetState(i == chosen ? SELECTED : ACTIVE);
    };
    const bool isPrevious = mode == LeaderboardMode::USERS_PREVIOUS_SEASON;
    const bool isGlobal = filter == LeaderboardFilter::GLOBAL;
    SafeSetActive(tabButtonGroup, !isPrevious);
    SafeSetActive(prevSeasonBackButton, isPrevious);
    SafeSetActive(scopeButtonGroup, !isPrevious);
    // Relies on the order of LeaderboardMode: USERS is button 0 and GUILDS button 1.
    // USERS_PREVIOUS_SEASON is 3 and matches neither, but the tabs are hidden then.
    select(tabButtons, static_cast<int>(mode));
    // The local scope wins over the type: LOCAL gives button 1 in any case, GLOBAL gives 0 with
    // PVP and 2 with RAINBOW_ROAD.
    select(scopeButtons, !isGlobal ? 1 : leaderboardType == LeaderboardType::PVP ? 0 : 2);
    board.Get()->SetMode(mode, isGlobal, leaderboardType);
}

} // namespace Krel::UI
