/*
 * Chooses the text, colour and stars of the callout from the result of the game. A spectator reads
 * the winner's name, a player reads victory or defeat, and a draw has a text of its own without
 * stars.
 */
#include "ui/battle/hud/MatchOverCallout.h"

#include "canvas/text/Markup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<MatchOverCallout> matchOverClass;

void MatchOverCallout::Init(const KrelGame& game)
{
    using Tzor::Trevane::Localize;
    const KrelGame::GameResults result = game.GameResult();
    const bool isDraw = result == KrelGame::GameResults::DRAW;
    const bool playerWon = result == KrelGame::GameResults::PLAYER_WIN;
    // Also the opponent after a draw, but the function returns before that matters.
    const KrelPlayer& best = playerWon ? game.Player() : game.Opponent();

    SafeSetActive(stars, !isDraw);
    SafeSetActive(winner, game.IsWatched() && !isDraw);
    // Returns early, so a draw leaves the text colour as it was.
    if (isDraw)
        return SetText(Localize("ID_GLOBAL_BATTLERESULTS_DRAW"));
    // Escaped, so that markup characters in a nickname show as typed.
    if (game.IsWatched())
        SetText(Engine::EscapeMarkup(Tzor::Client::Model::GetDisplayName(best.nickname)));
    else
        SetText(Localize(playerWon ? "ID_GLOBAL_BATTLERESULTS_VICTORY" : "ID_GLOBAL_BATTLERESULTS_DEFEAT"));
    SetTextColor(playerWon ? playerColor : opponentColor);
    // Shows three stars at most: a score of 4 gives 3.
    if (stars)
        stars.Get()->SetStarRatingImmediate(std::min(best.Score(), 3));
}

} // namespace Krel::UI
