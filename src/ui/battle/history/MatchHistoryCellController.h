#pragma once
// One finished match: its outcome, and both players with their decks. It is a row of the history, and the whole content
// of BattleResultsPopupController.

#include "model/match/GameResults.h"
#include "model/match/MatchHistory.h"
#include "ui/framework/lists/ScrollViewCell.h"
#include "ui/framework/windows/WindowController.h"

namespace Engine {
class Image;
class Label;
} // namespace Engine

namespace Krel::UI {

class PlayerDeckDisplayController;
class UserInfoController;

class MatchHistoryCellController : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    static constexpr char PATH[] = "Krel/0.0_Global/HistoryCell";

    struct MatchCellInfo
    {
        int index = 0;
        Tzor::Client::Model::MatchInfo matchInfo{};
        bool isOfOthers = false; // whether the match was between two other players
        bool replayAvailable = false;
        std::function<void(int index)> onClickWatch{};
        std::function<void(int index)> onClickShare{};

        Tzor::Client::Model::GameResults Outcome() const;
    };

    // The parts of the template that show one player.
    struct Side
    {
        Engine::Handle<Engine::Label> score;
        Engine::Handle<UserInfoController> info;
        Engine::Handle<PlayerDeckDisplayController> deck;

        template <class F> static void Fields(F& f)
        {
            f("score", &Side::score);
            f("info", &Side::info);
            f("deck", &Side::deck);
        }
    };

    void Init(MatchCellInfo info);

    // The short form of a match's id that the row shows. Players quote it to customer support.
    static std::string ShortMatchId(std::string_view id);

    // Shows the picture of the match's kind; only a tournament's has a background. Returns whether it was a
    // tournament's match.
    static bool ShowBattleType(const Tzor::Client::Model::MatchInfo& match,
                               const Engine::Handle<Engine::Image>& matchIcon,
                               const Engine::Handle<Engine::Image>& matchIconBg);

    void OnClickWatch();
    void OnClickShare();
    void OnClickPlayer1() { ShowProfileTooltip(player, matchConfig.matchInfo.playerName); }
    void OnClickPlayer2() { ShowProfileTooltip(opponent, matchConfig.matchInfo.opponentName); }

    template <class F> static void Fields(F& f)
    {
        using This = MatchHistoryCellController;
        f("outcomeText", &This::outcomeText);
        f("outcomeColors", &This::outcomeColors);
        f("matchIcon", &This::matchIcon);
        f("matchIconBg", &This::matchIconBg);
        f("trophyDeltaIcon", &This::trophyIcon);
        f("trophyDeltaText", &This::trophyDeltaText);
        f("timestampText", &This::timestampText);
        f("player", &This::player);
        f("opponent", &This::opponent);
        f("showWhenReplayAvailable", &This::showWhenReplayAvailable);
        f("showWhenReplayDisabled", &This::showWhenReplayDisabled);
        f("matchId", &This::matchId);
        f.Method("OnClickWatch", &This::OnClickWatch);
        f.Method("OnClickShare", &This::OnClickShare);
        f.Method("OnClickPlayer1", &This::OnClickPlayer1);
        f.Method("OnClickPlayer2", &This::OnClickPlayer2);
    }

private:
    void ShowOutcome();
    void ShowProfileTooltip(const Side& side, const std::string& nickname);

    Engine::Handle<Engine::Label> outcomeText;
    std::vector<Engine::Color> outcomeColors; // by the outcome: lost, won, draw
    Engine::Handle<Engine::Image> matchIcon;
    Engine::Handle<Engine::Image> matchIconBg;
    Engine::Handle<Engine::SceneObject> trophyIcon;
    Engine::Handle<Engine::Label> trophyDeltaText;
    Engine::Handle<Engine::Label> timestampText;
    Side player;
    Side opponent;
    std::vector<Engine::Handle<Engine::SceneObject>> showWhenReplayAvailable;
    std::vector<Engine::Handle<Engine::SceneObject>> showWhenReplayDisabled;
    Engine::Handle<Engine::Label> matchId;

    MatchCellInfo matchConfig;
};

// The result of a match that was posted in the guild's chat. Its two players see it from their own side; all others see
// who has won.
class BattleResultsPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.1.2.2_BattleResult";

    void Init(const Tzor::Client::Model::MatchInfo& matchInfo);

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("historyCell", &BattleResultsPopupController::historyCell);
    }

private:
    Engine::Handle<MatchHistoryCellController> historyCell;
};

} // namespace Krel::UI
