/*
 * Fills the result window from the data of a finished battle, then plays its animations as a chain
 * of callbacks. Init has to come first, because it stores the results and the game type that the
 * later steps read. Once the window's intro is complete, the opponent's stars are shown, then the
 * player's, then the outcome clip and at last the rewards clip. A click on "Continue" stops the
 * effect and the jingle and passes control to the stored callback.
 */
#include "ui/battle/results/PostBattleScreenController.h"

#include "animation/AnimatorExtension.h"
#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "battle/game/MatchService.h"
#include "data/player/ChestSlots.h"
#include "data/player/InventoryManager.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/battle/results/NextBattle.h"
#include "ui/battle/results/RevengeOptionsController.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/framework/widgets/StarRating.h"
#include "ui/store/rewards/RewardGroupController.h"

namespace Krel::UI {

using Tzor::Client::Model::GameTypes;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<PostBattleScreenController> postBattleClasses;

static bool WasOnlyWatched(GameTypes type)
{
    return type == GameTypes::REPLAY || type == GameTypes::SPECTATE;
}

// A draw is left out because the revenge has fixed roles: the loser asks and the winner answers.
bool PostBattleScreenController::DisplayRevengeUI(const BattleResults& results, GameTypes type)
{
    return !results.asyncMatch && !results.oneTimeMatch && results.gameResult != GameResults::DRAW &&
           !WasOnlyWatched(type);
}

void PostBattleScreenController::Init(BattleResults battleResults, GameTypes type, Callback continued)
{
    results = std::move(battleResults);
    gameType = type;
    onContinue = std::move(continued);

    if (auto* revenge = Object().Get<::UI::RevengeOptionsController>()) {
        // Hidden first, so that the controls stay hidden if no revenge is offered, or if the
        // revenge's Init finds no match and returns early.
        revenge->DisableRevengeUI();
        if (DisplayRevengeUI(results, type))
            revenge->Init(results.gameResult == GameResults::PLAYER_WIN);
    }
    ShowOutcome();

    if (auto* audio = AudioManager::Existing())
        audio->StopMusic();
    // Only a win of the opponent selects the losing jingle, so a draw plays the winning one. The
    // id is kept for FadeOutJingle.
    jingleId = AudioManager::PlayIdFromAudioBank(results.gameResult == GameResults::OPPONENT_WIN ? "battle_lose"
                                                                                                 : "battle_win");

    if (auto* info = player.userInfo.Get())
        info->SetInfo({results.playerName, results.playerGuildName, results.playerGuildIcon});
    if (auto* info = opponent.userInfo.Get())
        info->SetInfo({results.opponentName, results.opponentGuildName, results.opponentGuildIcon});
    SafeSetActive(trophiesGroup, results.trophyDelta != 0);
    // The sign is always written: 30 becomes "+30" and -12 stays "-12". A change of 0 is never
    // seen, as its group is hidden.
    RichTextExtension::Text(trophies, fmt::format("{:+}", results.trophyDelta));
    SetRewardsGroup();
}

// Runs on "Continue" and again when the window is destroyed. By then the audio manager may be
// gone, hence the check.
void PostBattleScreenController::FadeOutJingle()
{
    if (auto* audio = AudioManager::Existing())
        audio->StopFromId(jingleId);
}

void PostBattleScreenController::ShowOutcome()
{
    const bool won = results.gameResult == GameResults::PLAYER_WIN;
    ToggleElements(results.gameResult == GameResults::DRAW);
    // On a draw neither of these two texts is shown.
    SafeSetActive(player.outcomeText, won);
    SafeSetActive(opponent.outcomeText, results.gameResult == GameResults::OPPONENT_WIN);
    if (WasOnlyWatched(gameType)) {
        const std::string& winner = won ? results.playerName : results.opponentName;
        const std::string name(Tzor::Client::Model::GetDisplayName(winner));
        // Returning here keeps the victory light and colours for battles that the player fought.
        return RichTextExtension::PlainText(verdict, Tzor::Trevane::Localize("ID_HISTORY_WON_BY", {name}));
    }
    const char* key = won ? "ID_GLOBAL_BATTLERESULTS_VICTORY" : "ID_GLOBAL_BATTLERESULTS_DEFEAT";
    RichTextExtension::Text(verdict, Tzor::Trevane::Localize(key));
    SafeSetActive(victoryLight, won);
    if (won && verdict) {
        verdict.Get()->SetColor(victoryColor);
        verdict.Get()->SetBottomColor(victoryBottomColor);
    }
}

void PostBattleScreenController::ToggleElements(bool draw)
{
    ToggleObjects(showOnDrawObjects, draw);
    ToggleObjects(hideOnDrawObjects, !draw);
}

void PostBattleScreenController::SetRewardsGroup()
{
    if (!rewardsGroup)
        return;
    const bool gotChest =
        std::ranges::any_of(results.drops, [](const auto& drop) { return drop.id.starts_with("pvp_chest_"); });
    const bool isReplay = gameType == GameTypes::REPLAY;
    // A replay shows the group even without drops, because the group also gets the function that
    // starts the replay again.
    rewardsGroup.Get()->Object().SetActive(isReplay || !results.drops.empty());
    const auto chests = InventoryManager::Instance().GetPVPChestsConfig();
    // Without a chest configuration, the slots don't count as full.
    const bool slotsAreFull = chests && std::ssize(chests->activeChests) >= ChestSlots::MAX_CHEST_SLOTS;
    // The second argument is true only if no chest was dropped, all slots are taken and the battle
    // was no training. A drop whose id starts with "pvp_chest_" is enough to make it false.
    rewardsGroup.Get()->Init(results.drops, !gotChest && slotsAreFull && !MatchService().IsTraining(),
                             isReplay ? WatchBattleAgain : std::function<bool()>());
}

void PostBattleScreenController::OnWindowIntroComplete()
{
    WindowController::OnWindowIntroComplete();
    PlayScoreAnimation();
}

// The rows of stars are below this window in the tree, so they never call back after it is gone.
void PostBattleScreenController::PlayScoreAnimation()
{
    constexpr int MOST_STARS = 3; // SetStarRating ignores a higher score and wouldn't call back
    // If either side lacks its row of stars, both rows are skipped, and the chain goes on with the
    // outcome.
    if (!player.scoreController || !opponent.scoreController)
        return PlayMatchOutcomeAnimation();
    opponent.scoreController.Get()->SetStarRating(std::min(results.opponentScore, MOST_STARS), [=, this] {
        // Started from the opponent's callback, so that the rows fill one after the other. The
        // unary plus makes a temporary value, so the constant needn't be captured.
        player.scoreController.Get()->SetStarRating(std::min(results.playerScore, +MOST_STARS),
                                                    [this] { PlayMatchOutcomeAnimation(); });
    });
}

void PostBattleScreenController::PlayMatchOutcomeAnimation()
{
    if (results.gameResult == GameResults::PLAYER_WIN && fxWin)
        fxWin.Get()->PlayEC();
    // The rewards clip hangs on the end of this one and uses the same player, so without a player
    // the chain ends here.
    if (resultsAnimation)
        StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(resultsAnimation, ANIM_RESULTS,
                                                                        [this] { PlayRewardsAnimation(); }));
}

void PostBattleScreenController::PlayRewardsAnimation()
{
    if (resultsAnimation)
        resultsAnimation.Get()->Play(ANIM_REWARDS_INTRO);
}

void PostBattleScreenController::OnClickContinue()
{
    if (auto* revenge = Object().Get<::UI::RevengeOptionsController>())
        revenge->OnContinueClick();
    if (fxWin)
        fxWin.Get()->StopEC();
    FadeOutJingle(); // the screen itself goes only when it is covered, just before the hub's tune begins
    // The callback is moved out before it is called. A second click finds it empty, and the local
    // copy stays valid even if the call destroys this window.
    if (const Callback continued = std::exchange(onContinue, nullptr))
        continued();
}

} // namespace Krel::UI
