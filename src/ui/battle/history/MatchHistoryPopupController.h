#pragma once
// The player's last matches, the newest first, to watch again or to share with their guild. The popup loads them by
// itself.

#include "ui/battle/history/MatchHistoryCellController.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

class MatchHistoryPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/0.0_Global/9.0_History";

    // Whether the match can be watched. A replay needs the version of the rules by which the match was played.
    static bool IsReplayAvailable(const Tzor::Client::Model::MatchInfo& match);

    static int GetReplayCooldown(); // seconds until the player may share again; 0 or less: now

    void Load();

    template <class F> static void Fields(F& f)
    {
        using This = MatchHistoryPopupController;
        WindowController::Fields(f);
        f("list", &This::list);
        f("status", &This::status);
        f.Method("Load", &This::Load);
    }

private:
    using MatchCellInfo = MatchHistoryCellController::MatchCellInfo;

    void OnStart() override;
    void Show(std::vector<Tzor::Client::Model::MatchInfo> matches);
    void OnClickWatchMatch(int index);
    void OnClickShareMatch(int index);
    void Share(const Tzor::Client::Model::MatchInfo& match, const std::string& message);

    Engine::Handle<Tzor::Trevane::UI::ListView> list;
    Engine::Handle<ListStatus> status;

    Tzor::Trevane::UI::ListAdapter<MatchCellInfo> rows;
    ServerRequest loading{this, ServerRequest::NO_VIEW};
    ServerRequest sharing{this};
};

} // namespace Krel::UI
