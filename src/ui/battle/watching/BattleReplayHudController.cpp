/*
 * Controls how fast a replay runs, by keeping the engine's time scale, the game clock and the
 * looping sound in step. Pausing, resuming and changing the speed of a running replay all go
 * through PauseGame, while currentTimeScale keeps the chosen speed through a pause.
 */
#include "ui/battle/watching/BattleReplayHudController.h"

#include "audio/AudioManager.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleReplayHudController, BattleReplayPlayerHudController> replayHudClasses;

void BattleReplayPlayerHudController::AddNextCardToLoadoutQueue(const CardData* card, float cooldownSeconds)
{
    Hand().AddNextCardToQueue(card, cooldownSeconds);
}

BattleHudViewControls::Config BattleReplayHudController::ViewActions()
{
    BattleHudViewControls::Config actions = BattleWatchingHudBase::ViewActions();
    actions.onTogglePlay = [this](bool isPlaying) { PauseGame(isPlaying); };
    actions.onChangeSpeed = [this](float speed) { ChangeSpeed(speed); };
    return actions;
}

void BattleReplayHudController::OnDestroy()
{
    // A speed of 0 starts no new sound, so this just ends the loop and plays its closing sound.
    PlayAudioForSpeed(0);
    BattleWatchingHudBase::OnDestroy();
}

void BattleReplayHudController::PauseGame(bool isPlaying)
{
    Engine::Clock::Instance().timeScale.Set(TIME_SCALE, isPlaying ? currentTimeScale : 0);
    PlayAudioForSpeed(isPlaying ? currentTimeScale : 0);
    KrelGame::Instance().Clock().isTickingDisabled = !isPlaying;
}

void BattleReplayHudController::ChangeSpeed(float speed)
{
    currentTimeScale = speed;
    // A scale of 0 means that the replay is paused. Choosing 2 then only stores it, and the scale
    // stays 0 until PauseGame(true) applies the 2.
    if (Engine::Clock::Instance().timeScale.Of(TIME_SCALE) != 0)
        PauseGame(true);
}

void BattleReplayHudController::PlayAudioForSpeed(float speed)
{
    AudioManager* audio = AudioManager::Existing();
    if (!audio)
        return;
    // Both ids are cleared as they are used, so each loop gets its closing sound once, even if
    // this runs again at normal speed.
    audio->StopFromId(std::exchange(speedLoopId, -1));
    if (!speedStopId.empty())
        audio->PlayFromAudioBank(std::exchange(speedStopId, {}));
    if (speed != 2 && speed != 3)
        return;
    audio->PlayFromAudioBank(fmt::format("ui_{}x_start", speed));
    speedLoopId = audio->PlayFromAudioBank(fmt::format("ui_{}x_loop", speed));
    speedStopId = fmt::format("ui_{}x_stop", speed);
}

} // namespace Krel::UI
