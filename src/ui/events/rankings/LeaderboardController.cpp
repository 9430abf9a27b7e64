#include "ui/events/rankings/LeaderboardController.h"

#include "engine/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/ClientManager.h"
#include "net/services/GuildService.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using namespace Tzor::Client;

static const Engine::ComponentClasses<LeaderboardScrollViewController, LeaderboardController> leaderboardClasses;

void LeaderboardScrollViewController::OnEnable()
{
    scrollView.Get()->SetDelegate(this);
    usersGate.Restart(*this);
    guildsGate.Restart(*this);
}

void LeaderboardScrollViewController::SetMode(LeaderboardMode newMode, bool isGlobal, LeaderboardType newType)
{
    mode = newMode;
    global = isGlobal;
    type = newType;
    const auto isStale = [this](RefreshGate& gate) { return (gate.Pass() && global) || RowCount() == 0; };
    if (mode == LeaderboardMode::USERS && isStale(usersGate))
        FetchUsers();
    else if (mode == LeaderboardMode::GUILDS && isStale(guildsGate))
        FetchGuilds();
    else if (mode == LeaderboardMode::USERS_PREVIOUS_SEASON && global && isStale(usersGate))
        FetchPreviousSeason();
    RefreshView();
}

template <class Take> auto LeaderboardScrollViewController::Expect(Take take)
{
    const auto show = [this, asked = mode] {
        if (mode == asked)
            RefreshView();
    };
    return requests.try_emplace(mode, this, ServerRequest::NO_VIEW)
        .first->second.Expect(
            [take, show](const auto& reply) {
                take(reply);
                show();
            },
            [show](const ResponseError&) { show(); });
}

void LeaderboardScrollViewController::FetchUsers()
{
    const auto take = [this](const UserBoard& reply) {
        users = reply;
        LeaderboardDiff::GetChangeForUsers(global, users.topLeaderboardList, type);
    };
    auto& service = ClientManager::Instance().Get<GuildService>();
    if (!global)
        service.GetLocalUserLeaderboard(Expect(take));
    else if (type == LeaderboardType::RAINBOW_ROAD)
        service.GetGlobalUserRainbowRoadLeaderboard(Expect(take));
    else
        service.GetGlobalUserLeaderboard(Expect([this, take](const Model::UserSeasonLeaderboard& reply) {
            take(reply.current);
            top3PreviousSeason = reply.previous.topLeaderboardList;
        }));
}

void LeaderboardScrollViewController::FetchGuilds()
{
    const auto answer = Expect([this](const Model::GuildsLeaderboardResponse& reply) {
        guilds = reply.topGuildsLeaderboardList;
        LeaderboardDiff::GetChangeForGuilds(global, guilds, type);
    });
    auto& service = ClientManager::Instance().Get<GuildService>();
    if (!global)
        service.GetLocalGuildLeaderboard(answer);
    else if (type == LeaderboardType::RAINBOW_ROAD)
        service.GetGlobalGuildRainbowRoadLeaderboard(answer);
    else
        service.GetGlobalGuildLeaderboard(answer);
}

void LeaderboardScrollViewController::FetchPreviousSeason()
{
    const auto answer = Expect([this](const UserBoard& reply) { previousSeason = reply.topLeaderboardList; });
    auto& service = ClientManager::Instance().Get<GuildService>();
    if (type == LeaderboardType::RAINBOW_ROAD)
        service.GetGlobalUserRainbowRoadLeaderboard(answer);
    else
        service.GetGlobalPreviousSeasonUserLeaderboard(answer);
}

void LeaderboardScrollViewController::RefreshView()
{
    const bool isLoading = requests.contains(mode) && requests.at(mode).IsWaiting();
    SafeSetActive(noInfoText, RowCount() == 0);
    noInfoText.Get()->SetText(Tzor::Trevane::Localize(isLoading ? "ID_GLOBAL_LOADING"
                                                      : global  ? "ID_21_LEADERBOARD_NO_INFO"
                                                                : "ID_21_LEADERBOARD_LOCAL_NO_INFO"));

    const bool showsUsers = mode == LeaderboardMode::USERS && RowCount() > 0;
    SafeSetActive(seasonHeader, showsUsers && global);
    if (showsUsers && global)
        seasonHeader.Get()->Init(top3PreviousSeason);
    SafeSetActive(userFixedSlot, showsUsers && !users.user.id.empty());
    if (showsUsers)
        userFixedSlot.Get()->Init(users.user, false);
    scrollView.Get()->SetDirty();
}

size_t LeaderboardScrollViewController::RowCount() const
{
    const size_t byMode[] = {users.topLeaderboardList.size(), guilds.size(), 0, previousSeason.size()};
    return byMode[static_cast<int>(mode)];
}

int LeaderboardScrollViewController::CellCount() const
{
    return static_cast<int>(RowCount()) + (mode == LeaderboardMode::USERS_PREVIOUS_SEASON && global);
}

std::string LeaderboardScrollViewController::GetCellPath(int index) const
{
    if (mode == LeaderboardMode::USERS_PREVIOUS_SEASON && index == 0)
        return "Krel/Leaderboards/LeaderboardPreviousSeasonHeader";
    return mode == LeaderboardMode::GUILDS ? LeaderboardGuildCell::PATH : LeaderboardPlayerCell::PATH;
}

void LeaderboardScrollViewController::SetCell(int index, Tzor::Trevane::UI::ScrollViewCell& cell)
{
    auto* player = cell.Object().Get<LeaderboardPlayerCell>();
    if (auto* guild = cell.Object().Get<LeaderboardGuildCell>())
        guild->Init(guilds.at(index), false);
    else if (player && mode == LeaderboardMode::USERS)
        player->Init(users.topLeaderboardList.at(index), false);
    else if (player)
        player->Init(previousSeason.at(index - 1), true);
}

void LeaderboardController::Init(LeaderboardMode firstMode, LeaderboardFilter newFilter)
{
    mode = firstMode;
    filter = newFilter;
}

void LeaderboardController::ShowGlobalRanking(bool ofGuilds)
{
    Init(ofGuilds ? LeaderboardMode::GUILDS : LeaderboardMode::USERS, LeaderboardFilter::GLOBAL);
}

void LeaderboardController::OnStart()
{
    WindowController::OnStart();
    SetPopupView();
}

void LeaderboardController::SwitchTo(LeaderboardMode newMode)
{
    if (std::exchange(mode, newMode) != newMode)
        SetPopupView();
}

void LeaderboardController::SetPopupView()
{
    using Tzor::Trevane::UI::ButtonState;
    const bool isPrevious = mode == LeaderboardMode::USERS_PREVIOUS_SEASON;
    SafeSetActive(tabButtonGroup, !isPrevious);
    SafeSetActive(prevSeasonBackButton, isPrevious);
    for (size_t i = 0; i < tabButtons.size() && !isPrevious; ++i)
        tabButtons[i].Get()->SetState(i == static_cast<size_t>(mode) ? ButtonState::SELECTED : ButtonState::ACTIVE);
    board.Get()->SetMode(mode, filter == LeaderboardFilter::GLOBAL, leaderboardType);
}

} // namespace Krel::UI
