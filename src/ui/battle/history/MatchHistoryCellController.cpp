/*
 * Fills a cell with one finished match and passes its clicks on. The cell's Init stores the match
 * in matchConfig and draws everything from there; the click handlers read the same copy later. The
 * popup first works out whether the local user was the player, the opponent or neither, and turns
 * the match round if needed, so the cell itself can treat "player" as the viewer's side.
 */
#include "ui/battle/history/MatchHistoryCellController.h"

#include "battle/records/BattleRecord.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "data/gamedata/BattleModes.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/battle/BattleTypeIcon.h"
#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/InfoWidgets.h"

namespace Krel::UI {

using ::UI::RichTextExtension;
using namespace Tzor::Client;

static const Engine::ComponentClasses<MatchHistoryCellController, BattleResultsPopupController> historyCellClasses;

// Fills one player's half of the cell; Init calls it once for each side. A template may leave out
// the info or the deck.
static void ShowHistorySide(const MatchHistoryCellController::Side& side, int score,
                            const UserInfoController::Config& user, const Model::UserCards& cards,
                            const Model::UserCards& towers, const Model::UserCards& abilities)
{
    RichTextExtension::Text(side.score, std::to_string(score));
    if (side.info)
        side.info.Get()->Init(user);
    if (side.deck)
        side.deck.Get()->Init(cards, towers, abilities, "");
}

// Works on its own copy, so the caller's match is unchanged. A score of 3:1 becomes 1:3, which
// also turns Outcome() from a win into a defeat. A new pair of player and opponent fields that the
// cell shows must be swapped here too.
static Model::MatchInfo AsTheOpponentSawIt(Model::MatchInfo match)
{
    std::swap(match.playerScore, match.opponentScore);
    std::swap(match.playerName, match.opponentName);
    std::swap(match.playerCards, match.opponentCards);
    std::swap(match.playerTowers, match.opponentTowers);
    std::swap(match.playerAbilities, match.opponentAbilities);
    std::swap(match.playerGuildName, match.opponentGuildName);
    std::swap(match.playerGuildIcon, match.opponentGuildIcon);
    std::swap(match.playerTrophies, match.opponentTrophies);
    match.trophyDelta = 0; // the match only has the delta of the player who shared it
    return match;
}

Model::GameResults MatchHistoryCellController::MatchCellInfo::Outcome() const
{
    if (matchInfo.playerScore == matchInfo.opponentScore)
        return Model::GameResults::DRAW;
    return matchInfo.playerScore > matchInfo.opponentScore ? Model::GameResults::PLAYER_WIN
                                                           : Model::GameResults::OPPONENT_WIN;
}

std::string MatchHistoryCellController::ShortMatchId(std::string_view id)
{
    // An id of fewer than 5 characters gives an empty text, and one of 5 to 7 is returned whole,
    // without a prefix. From 8 on, only the last 5 are kept: "ABCDEFGH" becomes "ID: DEFGH".
    constexpr size_t SHOWN = 5, LONGEST_WHOLE = 7;
    if (id.size() < SHOWN)
        return {};
    return id.size() <= LONGEST_WHOLE ? std::string(id) : fmt::format("ID: {}", id.substr(id.size() - SHOWN));
}

void MatchHistoryCellController::Init(MatchCellInfo info)
{
    // Everything below must read matchConfig, as info has been moved from.
    matchConfig = std::move(info);
    const Model::MatchInfo& match = matchConfig.matchInfo;
    ShowOutcome();

    // A tournament's match hides the trophy icon and the delta. The delta's text is still set, but
    // stays hidden with its object.
    const bool isTournament = ShowBattleType(matchConfig.matchInfo, matchIcon, matchIconBg);
    SafeSetActive(trophyIcon, !isTournament);
    SafeSetActive(trophyDeltaText, !isTournament);
    RichTextExtension::Text(trophyDeltaText, std::to_string(match.trophyDelta));
    RichTextExtension::Text(
        timestampText, Tzor::Trevane::GetTimeStampInDeltaTextFormat(match.timestamp * 1000, LocalPlayer::ServerTime()));
    RichTextExtension::PlainText(matchId, ShortMatchId(match.matchId));

    ShowHistorySide(player, match.playerScore,
                    {match.playerName, match.playerGuildName, match.playerGuildIcon, match.playerTrophies},
                    match.playerCards, match.playerTowers, match.playerAbilities);
    ShowHistorySide(opponent, match.opponentScore,
                    {match.opponentName, match.opponentGuildName, match.opponentGuildIcon, match.opponentTrophies},
                    match.opponentCards, match.opponentTowers, match.opponentAbilities);

    // Exactly one of the two groups is switched on, so the template can offer a replay or explain
    // its absence.
    ToggleObjects(showWhenReplayAvailable, matchConfig.replayAvailable);
    ToggleObjects(showWhenReplayDisabled, !matchConfig.replayAvailable);
}

void MatchHistoryCellController::ShowOutcome()
{
    // Indexed by the value of GameResults, in the same order as outcomeColors: lost, won, draw. A
    // new result needs an entry here, as this lookup has no range check, unlike the one for the
    // colours.
    constexpr const char* KEYS[] = {"ID_GLOBAL_BATTLERESULTS_DEFEAT", "ID_GLOBAL_BATTLERESULTS_VICTORY",
                                    "ID_GLOBAL_BATTLERESULTS_DRAW"};
    const Model::MatchInfo& match = matchConfig.matchInfo;
    auto outcome = static_cast<size_t>(matchConfig.Outcome());
    std::string text = Tzor::Trevane::Localize(KEYS[outcome]);
    // Victory or defeat means nothing to a viewer who didn't play, so the winner is named instead.
    // A draw keeps its usual text.
    if (matchConfig.isOfOthers && match.playerScore != match.opponentScore) {
        const std::string& winner = match.playerScore > match.opponentScore ? match.playerName : match.opponentName;
        text = Tzor::Trevane::Localize("ID_HISTORY_WON_BY", {std::string(Model::GetDisplayName(winner))});
        // Only the colour depends on this from here on: the text is already made, and a match of
        // others gets the neutral colour of a draw.
        outcome = static_cast<size_t>(Model::GameResults::DRAW);
    }
    RichTextExtension::PlainText(outcomeText, text);
    if (outcomeText && outcome < outcomeColors.size())
        outcomeText.Get()->SetColor(outcomeColors[outcome]);
}

bool MatchHistoryCellController::ShowBattleType(const Model::MatchInfo& match,
                                                const Engine::Handle<Engine::Image>& matchIcon,
                                                const Engine::Handle<Engine::Image>& matchIconBg)
{
    using Mode = Gamedata::DataBattleMode;
    // Regular is the mode that stands if ReadBattleMode doesn't set another.
    Mode mode = Mode::REGULAR;
    ReadBattleMode(match.gameMode, mode);

    const auto gamedata = Gamedata::CurrentGamedata();
    // The table is searched only for tournament modes and only if gamedata is there. Otherwise the
    // pointer stays null, the method returns false, and Init shows the trophies.
    const auto* tournament = gamedata && Gamedata::IsTournamentMode(mode)
                                 ? Gamedata::FindByPK(gamedata->tournamentData, match.tournamentId)
                                 : nullptr;
    ShowBattleTypeIcon(tournament, mode == Mode::FRIENDLY, matchIcon, matchIconBg);
    return tournament != nullptr;
}

void MatchHistoryCellController::OnClickWatch()
{
    // Calling an empty std::function would throw, and the popup sets neither callback. The index
    // tells the receiver which row was clicked.
    if (matchConfig.onClickWatch)
        matchConfig.onClickWatch(matchConfig.index);
}

void MatchHistoryCellController::OnClickShare()
{
    if (matchConfig.onClickShare)
        matchConfig.onClickShare(matchConfig.index);
}

void MatchHistoryCellController::ShowProfileTooltip(const Side& side, const std::string& nickname)
{
    // The info widget is the anchor of the tooltip, so without one nothing is shown.
    if (side.info)
        ProfileTooltipController::Show(nickname, side.info.Get()->Object());
}

void BattleResultsPopupController::Init(const Model::MatchInfo& matchInfo)
{
    const bool isPlayer = matchInfo.playerId == LocalPlayer::User().id;
    // The player is recognised by id, the opponent by nickname. The id is tested first, so a match
    // is never turned round for the player whose id it carries.
    const bool isOpponent = !isPlayer && matchInfo.opponentName == LocalPlayer::User().nickname;
    // The fields left out keep their defaults: replayAvailable is false, so the popup's cell shows
    // the objects for a disabled replay.
    if (historyCell)
        historyCell.Get()->Init({.matchInfo = isOpponent ? AsTheOpponentSawIt(matchInfo) : matchInfo,
                                 .isOfOthers = !isPlayer && !isOpponent});
}

} // namespace Krel::UI
