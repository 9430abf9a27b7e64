/*
 * Sets up the HUD when a battle opens, plays its show and hide animations and asks the player
 * before quitting. Init takes the clock, the scores and the visible parts from KrelGame and
 * MatchService, and Refresh later applies the last mana update again. While the quit question is
 * open, the HUD's factor is taken out of the game's time scale, and it is put back when the
 * question closes.
 */
#include "ui/battle/hud/BattleHudController.h"

#include "animation/ClipPlayer.h"
#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "data/gamedata/BattleModes.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/text/Text.h"
#include "render/RenderGlobals.h"
#include "simulation/data/IGameDataProvider.h"
#include "tutorial/FtueManager.h"
#include "ui/battle/hud/BattleHudManager.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/popups/AlertController.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<BattleHudController> battleHudClass;

void BattleHudController::Init(const Setup& setup)
{
    KrelGame& game = KrelGame::Instance();
    setupConfig = setup;
    SafeSetActive(quitButton, game.IsWatched() || MatchService().IsTraining());
    SetScore(PlayerTags::PLAYER, 0, false);
    SetScore(PlayerTags::OPPONENT, 0, false);
    // Shows the full regular time until the first SetTimer.
    SetTimerText(game.Simulation().GameDataProvider().GetRegularTimer(), false);
    if (Tzor::FTE::FtueManager::InFteBattles())
        ToggleObjects(disableForFte, false);
    UpdateSpectators(MatchService().Spectators());

    ToggleTrophies(!Tzor::Client::Gamedata::IsTournamentMode(game.GameData().battleMode));
}

void BattleHudController::OnDestroy()
{
    // The time scale belongs to the engine's clock, so a factor left here would go on pausing or
    // speeding up the game without the HUD.
    Engine::Clock::Instance().timeScale.Remove(TIME_SCALE);
    if (quitQuestion)
        quitQuestion.Get()->Close();
}

void BattleHudController::Refresh()
{
    // Passes a copy, because UpdateMana writes to lastManaUpdate and would otherwise read from the
    // value it is overwriting.
    if (lastManaUpdate)
        UpdateMana(ManaUpdateConfig(*lastManaUpdate));
    UpdateLoadout();
}

// Also closes the clock's callouts: in the slow motion at a battle's end they would stay on the screen, over the
// result.
void BattleHudController::Close()
{
    // The member is emptied before the loop. If ForceComplete leads to another Announce, that
    // changes the new list and not the one being walked.
    for (const auto& callout : std::exchange(announced, {}))
        if (callout)
            callout.Get()->ForceComplete();
    WindowController::Close();
}

void BattleHudController::PlayHudAnimation(HUDAnimation animation)
{
    using WindowAnims = WindowAnimationController::WindowAnims;
    const auto hide = [this] { Object().Get<Engine::ClipPlayer>()->Play(HiddenClip()); };
    // HudIsUp turns false as soon as hiding starts, but true only in the intro's callback. IDLE
    // leaves it alone, so a caller that shows the HUD this way must set it, as
    // BattleHudManager::ToggleHUD does.
    switch (animation) {
    case HUDAnimation::IDLE:
        return WindowAnimator()->Play(WindowAnims::IDLE);
    case HUDAnimation::HIDDEN:
        RenderGlobals::HudIsUp(false);
        return hide();
    case HUDAnimation::INTRO_SEQUENCE:
        return WindowAnimator()->StartIntroSequence([this] {
            RenderGlobals::HudIsUp(true);
            OnIntroSequenceComplete();
        });
    case HUDAnimation::OUTRO_SEQUENCE:
        RenderGlobals::HudIsUp(false);
        return WindowAnimator()->Play(WindowAnims::OUTRO, hide);
    }
}

void BattleHudController::ToggleWaitingForOpponent(bool show)
{
    SafeSetActive(waitForOpponentWarning, show);
}

void BattleHudController::UpdateSpectators(int count)
{
    SafeSetActive(spectateGroup, count > 0);
    ::UI::RichTextExtension::Text(spectateCount, std::to_string(count));
}

void BattleHudController::OnClickQuit()
{
    const bool isWatched = KrelGame::Instance().IsWatched();
    if (quitQuestion || (!isWatched && !MatchService().IsTraining()))
        return;
    // Read first, since the OnCloseMenu hook and the Remove below may change the factor that goOn
    // has to restore.
    const double scaleBefore = Engine::Clock::Instance().timeScale.Of(TIME_SCALE);
    OnCloseMenu();
    BattleHudManager::Instance().ShowEmoteLayer(false);
    Engine::Clock::Instance().timeScale.Remove(TIME_SCALE); // a pause would freeze the popup's animation

    const auto quit = [] {
        if (BattleHudManager* manager = BattleHudManager::Existing())
            manager->OnClickContinue();
    };
    const auto goOn = [living = Engine::Handle(this), scaleBefore] {
        if (BattleHudManager* manager = BattleHudManager::Existing())
            manager->ShowEmoteLayer(true);
        // Without this check, a question that closes after the HUD is gone would bring back the
        // factor that OnDestroy has removed.
        if (!living)
            return;
        Engine::Clock::Instance().timeScale.Set(TIME_SCALE, scaleBefore);
        // A factor of 0 means that the battle was paused before the click, and it stays paused.
        // With 1 the battle runs on and the subclass gets its hook.
        if (scaleBefore > 0)
            living.Get()->OnCloseQuit();
    };
    quitQuestion = Alert::Show({.title = Localize("ID_QUITBATTLE_TITLE"),
                                .message = Localize("ID_QUITGAME_ARE_YOU_SURE"),
                                .windowActions = {quit},
                                .buttonInfo = {Localize("ID_QUITGAME_QUIT")},
                                .uiLayer = UILayer::POPUP,
                                .onClose = goOn});
    // If no question opened, its onClose can't run, so the emotes and the time scale are restored
    // here.
    if (!quitQuestion)
        goOn();
}

} // namespace Krel::UI
