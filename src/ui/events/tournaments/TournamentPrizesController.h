#pragma once
// The popup that lists a tournament's chest for each number of wins.

#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

class TournamentPrizeCellController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/PrizeCell";

    struct Config
    {
        std::string wins; // the number of wins, as the row's title
        ChestData contents;
    };

    void Init(const Config& config);

    template <class F> static void Fields(F& f)
    {
        f("winText", &TournamentPrizeCellController::winText);
        f("contents", &TournamentPrizeCellController::contents);
    }

private:
    Engine::Handle<Engine::Label> winText;
    Engine::Handle<ChestContentsView> contents;
};

class TournamentPrizesController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/10.2.2_Prizes";

    void Init(const TournamentData& tournament); // leaves out the wins whose chest the store doesn't know

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("scrollView", &TournamentPrizesController::scrollView);
    }

private:
    void OnWindowIntroComplete() override;

    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Tzor::Trevane::UI::ListAdapter<TournamentPrizeCellController::Config> prizeCellConfigs;
};

} // namespace Krel::UI
