/*
 * Fills the prizes popup with one row for each number of wins that has a chest, and holds back
 * scrolling until the window's intro is complete.
 */
#include "ui/events/tournaments/TournamentPrizesController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<TournamentPrizeCellController, TournamentPrizesController> tournamentPrizeClasses;

void TournamentPrizeCellController::Init(const Config& config)
{
    winText.Get()->SetText(config.wins);
    contents.Get()->Show(config.contents);
}

void TournamentPrizesController::Init(const TournamentData& tournament)
{
    using Cell = TournamentPrizeCellController;
    scrollView.Get()->ToggleScrolling(false);
    // The adapter needs to know how to fill a cell before SetItems hands it the rows.
    prizeCellConfigs.Attach<Cell>(scrollView, Cell::PATH,
                                  [](Cell& cell, const Cell::Config& config, int) { cell.Init(config); });

    std::vector<Cell::Config> rows;
    // Starts at 0 because a run without a win can have a chest too. With maxWins = 12 there are at
    // most 13 rows.
    for (int wins = 0; wins <= tournament.maxWins; ++wins)
        if (const auto chest = TournamentManager::GetPrizeChestData(tournament, wins))
            rows.push_back({Localize("ID_TOURNAMENT_PRIZES_WINS", {std::to_string(wins)}), *chest});
    prizeCellConfigs.SetItems(std::move(rows));
}

void TournamentPrizesController::OnWindowIntroComplete()
{
    scrollView.Get()->ToggleScrolling(true);
}

} // namespace Krel::UI
