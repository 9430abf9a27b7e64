/*
 * Shows one leaderboard at a time, for the current or the previous run of an event. Init stores
 * the event, clears what an earlier event left behind and fetches. Request picks the server call
 * by the kind of event and by `isPrevious`, and its reply goes through ShowBoard to the rows, the
 * header and the status. `isPrevious` is read again when the reply arrives, so a change to it must
 * be followed by a new request.
 */
#include "ui/events/live/LiveEventTabLeaderboard.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using namespace Tzor::Client;

static const Engine::ComponentClasses<LiveEventTabLeaderboard> liveEventLeaderboardClasses;

void LiveEventTabLeaderboard::Init(const LiveOpsEvent& event, std::function<void()> onBack)
{
    liveEvent = event;
    liveEventData = LiveOpsEventsManager::GetEventData(event);
    onBackButton = std::move(onBack);
    isPrevious = false;
    // Needs `liveEventData`, because the icon for the rows is looked up here once and copied into
    // the cell callbacks.
    AttachRows();
    rows.SetItems({});
    ShowHeader(false);
    Fetch();
}

void LiveEventTabLeaderboard::AttachRows()
{
    const auto fill = [icon = FindEventIcon(liveEventData)](auto& cell, const auto& row) {
        cell.Init(row, true);
        cell.SetIcon(icon);
    };
    // The header is the kind without a predicate, so it serves the rows that neither predicate
    // below accepts. A new alternative in Row needs its own AddKind, or std::get here would throw.
    rows.Attach<LiveEventPreviousLeaderboardHeader>(
        scrollView, "Krel/14.0_Events/EventPreviousLeaderboardHeader",
        [](auto& cell, const Row& row, int) { cell.Init(std::get<LiveOpsEventData>(row)); });
    rows.AddKind<LeaderboardPlayerCell>(
        "Krel/14.0_Events/EventLeaderboardPlayerCell",
        [](const Row& row) { return std::holds_alternative<UserRow>(row); },
        [fill](auto& cell, const Row& row, int) { fill(cell, std::get<UserRow>(row)); });
    rows.AddKind<LeaderboardGuildCell>(
        "Krel/14.0_Events/EventLeaderboardGuildCell",
        [](const Row& row) { return std::holds_alternative<GuildRow>(row); },
        [fill](auto& cell, const Row& row, int) { fill(cell, std::get<GuildRow>(row)); });
}

void LiveEventTabLeaderboard::OnClickPrevious()
{
    isPrevious = true;
    Fetch();
}

void LiveEventTabLeaderboard::OnBackButtonClickEvent()
{
    // The exchange clears the flag before Request reads it, so the current run is requested. As
    // Request is called directly and not through Fetch, no waiting status is shown and the old
    // rows stay until the reply.
    if (std::exchange(isPrevious, false))
        Request();
    else
        onBackButton();
}

void LiveEventTabLeaderboard::Fetch()
{
    // The player's own row belongs to the old board, so it goes before the new request. A failed
    // fetch can be repeated with this method, as `isPrevious` is kept.
    ShowFixedSlot(nullptr);
    status.Get()->Show(ListStatus::State::WAITING);
    Request();
}

void LiveEventTabLeaderboard::Request()
{
    using namespace LiveOpsEventsManager;
    const auto fail = [this](const ResponseError&) {
        SafeSetActive(scrollView, false); // its rows belong to the board that was shown before
        status.Get()->Show(ListStatus::State::FAILED);
    };
    if (IsGuildEvent(liveEventData)) {
        const auto show = [this](const Model::GuildsLeaderboardResponse& reply) {
            // Guild replies pass no top three, so they get the small header.
            ShowBoard(reply.topGuildsLeaderboardList, {});
        };
        const auto get = isPrevious ? GetPreviousGuildLeaderboardForLiveOpsEvent : GetGuildLeaderboardForLiveOpsEvent;
        get(liveEvent.instanceId, request.Expect(show, fail));
    } else {
        const auto show = [this](const Model::UserSeasonLeaderboard& reply) {
            const auto& [own, best] = std::tie(reply.current.user, reply.current.topLeaderboardList);
            ShowBoard(best, reply.previous.topLeaderboardList);
            // The player's row is shown only if the board has entries and the player has an id in
            // it. The pointer is into the reply and is not kept.
            ShowFixedSlot(best.empty() || own.id.empty() ? nullptr : &own);
        };
        const auto get = isPrevious ? GetPreviousUserLeaderboardForLiveOpsEvent : GetUserLeaderboardForLiveOpsEvent;
        get(liveEvent.instanceId, request.Expect(show, fail));
    }
}

template <class Board> void LiveEventTabLeaderboard::ShowBoard(const Board& board, const std::vector<UserRow>& top3)
{
    SafeSetActive(scrollView, true);
    std::vector<Row> shown(board.begin(), board.end());
    // The previous run has its header as the first row of the list: a board of 10 players gives 11
    // rows.
    if (isPrevious)
        shown.insert(shown.begin(), liveEventData);
    rows.SetItems(std::move(shown));
    ShowHeader(!isPrevious, top3);
    // Tests the board and not the rows, because the header row alone would make an empty previous
    // run look filled.
    ShowListStatus(status, !board.empty(), ListStatus::State::EMPTY);
}

void LiveEventTabLeaderboard::ShowFixedSlot(const UserRow* row)
{
    SafeSetActive(userFixedSlot, row != nullptr);
    if (!row)
        return;
    userFixedSlot.Get()->Init(*row, true);
    userFixedSlot.Get()->SetIcon(FindEventIcon(liveEventData));
}

// The headers and the list are in one column, so the list begins below the header that is shown.
void LiveEventTabLeaderboard::ShowHeader(bool show, const std::vector<UserRow>& top3)
{
    const bool isLarge = !top3.empty();
    SafeSetActive(leaderboardHeader, show && isLarge);
    SafeSetActive(smallLeaderboardHeader, show && !isLarge);
    if (!show)
        return;
    LiveEventLeaderboardHeader& header = *(isLarge ? leaderboardHeader : smallLeaderboardHeader).Get();
    // The button leads to the previous run. For players it needs a known top three; for guilds it
    // is always offered, as their replies bring no such list here.
    header.ToggleViewButton(isLarge || LiveOpsEventsManager::IsGuildEvent(liveEventData));
    header.Init({liveEvent, top3, [this] { OnClickPrevious(); }});
}

} // namespace Krel::UI
