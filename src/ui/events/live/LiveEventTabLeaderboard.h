#pragma once
// The players or guilds of a live event by their scores, and on request those of the event's previous run. Only the
// reply to the last request is shown. The template sets all fields.

#include "ui/events/live/LiveEventLeaderboardHeaders.h"
#include "ui/events/rankings/LeaderboardCells.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/tabs/TabView.h"

#include <variant>

namespace Krel::UI {

class LiveEventTabLeaderboard : public Tzor::Trevane::UI::TabViewCell
{
public:
    void Init(const LiveOpsEvent& event, std::function<void()> onBack);
    void OnClickPrevious();
    void OnBackButtonClickEvent(); // goes from the previous run to the current one, or else out of the event
    void Fetch();                  // fetches the board that is to be shown

    template <class F> static void Fields(F& f)
    {
        using This = LiveEventTabLeaderboard;
        f("list", &This::scrollView);
        f("status", &This::status);
        f("largeHeader", &This::leaderboardHeader);
        f("smallHeader", &This::smallLeaderboardHeader);
        f("ownRow", &This::userFixedSlot);
        f.Method("Fetch", &This::Fetch);
    }

private:
    using UserRow = Tzor::Client::Model::UserLeaderboardInfo;
    using GuildRow = Tzor::Client::Model::GuildsLeaderboardInfo;
    using Row = std::variant<LiveOpsEventData, UserRow, GuildRow>; // event data: the header of a previous run

    void AttachRows();
    void Request();
    template <class Board> void ShowBoard(const Board& board, const std::vector<UserRow>& top3);
    void ShowFixedSlot(const UserRow* row);
    void ShowHeader(bool show, const std::vector<UserRow>& top3 = {});

    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<ListStatus> status;
    Engine::Handle<LiveEventLeaderboardHeader> leaderboardHeader;
    Engine::Handle<LiveEventLeaderboardHeader> smallLeaderboardHeader;
    Engine::Handle<LeaderboardPlayerCell> userFixedSlot;

    LiveOpsEvent liveEvent;
    LiveOpsEventData liveEventData;
    bool isPrevious = false;
    std::function<void()> onBackButton;
    Tzor::Trevane::UI::ListAdapter<Row> rows;
    ServerRequest request{this, ServerRequest::NO_VIEW};
};

} // namespace Krel::UI
