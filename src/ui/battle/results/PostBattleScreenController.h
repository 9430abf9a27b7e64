/*
 * Keeps everything that the window needs between Init and the click on "Continue": the results,
 * the callback, the jingle's id and the handles to the parts of the template. Fields ties those
 * handles to the template by name. Init should follow right after opening, because the animations
 * start by themselves after the intro and read the stored results.
 */
#pragma once
// The screen after a battle: both sides with their stars, the winner and the rewards. Its "Continue" only calls the
// callback, which has to leave the battle:
//
//     if (auto* screen = WindowsManager::Open<PostBattleScreenController>(PostBattleScreenController::PATH, POPUP))
//         screen->Init(results, game.GameType(), [] { KrelGame::Instance().CleanUp(true); });

#include "data/gamedata/Consumables.h"
#include "engine/Math.h"
#include "model/match/GameResults.h"
#include "model/match/KrelData.h"
#include "ui/framework/windows/WindowController.h"

namespace Engine {
// The class holds these types only through handles, so declarations are enough here.
class ClipPlayer;
class Label;
} // namespace Engine

namespace Krel::UI {

class RewardGroupController;
class StarRatingController;
class UIFXController;
class UserInfoController;

class PostBattleScreenController : public WindowController
{
public:
    using GameResults = Tzor::Client::Model::GameResults;
    using GameTypes = Tzor::Client::Model::GameTypes;

    static constexpr char PATH[] = "Krel/1.0_Battle/PostBattleScreen";
    static constexpr char ANIM_RESULTS[] = "PostBattle_Results";
    static constexpr char ANIM_REWARDS_INTRO[] = "PostBattle_RewardsIntroNew";

    // The defaults describe a lost battle against the bot, so a caller who fills in nothing gets
    // no offer of a revenge.
    struct BattleResults
    {
        std::string playerName{};
        std::string playerGuildName{};
        std::string playerGuildIcon{};
        // Shown as stars; a score above 3 is shown as 3.
        int playerScore = 0;
        std::string opponentName{};
        std::string opponentGuildName{};
        std::string opponentGuildIcon{};
        int opponentScore = 0;
        // Negative for a loss. At 0 the trophies aren't shown at all.
        int trophyDelta = 0;
        GameResults gameResult = GameResults::OPPONENT_WIN;
        // If empty, the rewards are hidden, except after a replay.
        std::vector<Tzor::Client::Gamedata::Consumable> drops{};
        bool asyncMatch = true; // against the bot, so that no revenge is offered
        // Rules out a revenge, just as asyncMatch does.
        bool oneTimeMatch = false;
    };

    // The parts of the template that show one side.
    struct PlayerScore
    {
        Engine::Handle<UserInfoController> userInfo;
        Engine::Handle<Engine::SceneObject> outcomeText; // shown only for the winner
        // The stars are animated only if both sides have this part.
        Engine::Handle<StarRatingController> scoreController;

        template <class F> static void Fields(F& f)
        {
            f("userInfo", &PlayerScore::userInfo);
            f("outcomeText", &PlayerScore::outcomeText);
            f("scoreController", &PlayerScore::scoreController);
        }
    };

    // The callback is called at most once.
    void Init(BattleResults battleResults, GameTypes type, Callback continued);
    // Static and based on its arguments alone, so it can be asked without an open screen.
    static bool DisplayRevengeUI(const BattleResults& results, GameTypes type);

    void OnClickContinue();

    // The strings are the keys for the template and needn't match the members: "trophyDelta" fills
    // `trophies`. A member can be renamed as long as its string stays.
    template <class F> static void Fields(F& f)
    {
        using This = PostBattleScreenController;
        WindowController::Fields(f);
        f("resultsAnimation", &This::resultsAnimation);
        f("rewardsGroup", &This::rewardsGroup);
        f("verdict", &This::verdict);
        f("trophyDelta", &This::trophies);
        f("trophiesGroup", &This::trophiesGroup);
        f("player", &This::player);
        f("opponent", &This::opponent);
        f("showOnDraw", &This::showOnDrawObjects);
        f("hideOnDraw", &This::hideOnDrawObjects);
        f("victoryLight", &This::victoryLight);
        f("victoryColor", &This::victoryColor);
        f("victoryBottomColor", &This::victoryBottomColor);
        f("fxWin", &This::fxWin);
        f.Method("OnClickContinue", &This::OnClickContinue);
    }

private:
    // Covers a window that goes away without a click on "Continue", so that the jingle doesn't
    // play on.
    void OnDestroy() override { FadeOutJingle(); }
    void OnWindowIntroComplete() override;
    void ShowOutcome();
    void ToggleElements(bool draw);
    void SetRewardsGroup();
    void PlayScoreAnimation();
    void PlayMatchOutcomeAnimation();
    void PlayRewardsAnimation();
    void FadeOutJingle();

    // Plays both clips, ANIM_RESULTS first and ANIM_REWARDS_INTRO after it.
    Engine::Handle<Engine::ClipPlayer> resultsAnimation;
    Engine::Handle<RewardGroupController> rewardsGroup;
    Engine::Handle<Engine::Label> verdict;
    Engine::Handle<Engine::Label> trophies;
    Engine::Handle<Engine::SceneObject> trophiesGroup;
    PlayerScore player;
    PlayerScore opponent;
    std::vector<Engine::Handle<Engine::SceneObject>> showOnDrawObjects;
    std::vector<Engine::Handle<Engine::SceneObject>> hideOnDrawObjects;
    Engine::Handle<Engine::SceneObject> victoryLight;
    Engine::Color victoryColor; // the upper colour of `verdict` after a victory
    Engine::Color victoryBottomColor;
    Engine::Handle<UIFXController> fxWin;

    BattleResults results;
    // ShowOutcome and SetRewardsGroup read this, so Init sets it before it calls them.
    GameTypes gameType = GameTypes::PVE;
    // Emptied by the first click, which is what limits it to one call.
    Callback onContinue;
    // Stays -1 until Init has started a jingle.
    int jingleId = -1;
};

} // namespace Krel::UI
