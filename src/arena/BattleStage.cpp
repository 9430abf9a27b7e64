/*
 * Carries a battle from the loading screen to the next game mode, around the KrelGame on the same
 * object. SetUp loads templates, effects and sounds in steps with a frame between them, then
 * starts the game and draws its cards once. Init connects the stage to the clock and the camera;
 * from then on ticks drive the countdown effects, while state changes drive the intro and the end
 * of the match. EndMatch starts the outro that FinishOutro waits for, and OnCleanUp clears the
 * arena and can hand the results to the menu.
 */
#include "arena/BattleStage.h"

#include "arena/actors/ActorEffects.h"
#include "arena/actors/ActorRegistry.h"
#include "arena/indicators/PlacementGhosts.h"
#include "arena/levels/LevelInfoList.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "battle/Coordinates.h"
#include "battle/events/EventManager.h"
#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "camera/SuperCamManager.h"
#include "canvas/Canvas.h"
#include "data/gamedata/Gamedata.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/FindObject.h"
#include "foundation/Setup.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "fx/FXManager.h"
#include "fx/projectiles/ProjectileFlight.h"
#include "graphics/materials/ShaderValues.h"
#include "modes/GameModeManager.h"
#include "modes/MenuMode.h"
#include "render/RenderGlobals.h"
#include "render/materials/MaterialOverrideMixer.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/loading/TitleScreenController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel {

using namespace Tzor::Simulation;
using Tzor::Trevane::GameModeManager;
using Tzor::Trevane::GameModeType;

namespace {

const Engine::ComponentClasses<BattleStage> stageClass;

constexpr int COUNTDOWN_SECONDS = 10;
constexpr float RAMP_DOWN_SECONDS = 0.5f;

// All templates whose paths begin with one of these are loaded before a battle.
constexpr const char* BATTLE_TEMPLATES[] = {
    "Krel/1.0_Battle/BattleTextCallout",    "Krel/1.0_Battle/Callouts/",      "Krel/1.0_Battle/Emotes/",
    "Krel/1.0_Battle/HealthBars/",          "Krel/1.0_Battle/Indicators/",    "Krel/1.0_Battle/Score_",
    "Krel/1.0_Battle/UnitPlacementPreview", "Krel/0.0_Global/HudTextCallout", "Krel/FX/UIFXManager",
    "Krel/Loading/GameplayDesyncThrobber",
};

// Effects that every battle needs, beyond those that the units' templates name.
constexpr const char* BATTLE_EFFECTS[] = {
    "ec_hit_small_default",
    "ec_hit_small_team1",
    "ec_pulse_red_default",
    "ec_pulse_white_default",
    "ec_pulse_blue_default",
    "ec_overtime_default",
    "ec_regulation_countdown_default",
    "ec_overtime_countdown_default",
    "ec_outro_lose_default",
    "ec_ui_star_explosion_large_default",
};

void LoadBattleTemplates()
{
    for (const char* beginning : BATTLE_TEMPLATES)
        for (const std::string& id : Engine::AssetLibrary::Instance().List(fmt::format("ui_bundle/{}", beginning)))
            if (id.ends_with(".prefab"))
                Tzor::AssetManager::Instance().LoadAsset(id, Tzor::AssetStorage::TEMPORARY);
}

// The effect of a countdown or of the overtime, if this second of the match has one; otherwise empty.
std::string_view ClockEffectAt(int second, const Tzor::Client::Gamedata::BattleModesData& mode)
{
    // With a regular time of 180 seconds and 60 of overtime, second 169 has no effect, 170 starts
    // the first countdown, 180 the overtime effect and 230 the overtime's countdown. A negative
    // regularTimer means no effects at all.
    if (mode.regularTimer < 0 || second + COUNTDOWN_SECONDS < mode.regularTimer)
        return {};
    // This test comes before the next because the last ten seconds are also overtime. If
    // overtimeLength is 0, it already holds at second 170, and the regulation countdown isn't
    // used.
    if (second + COUNTDOWN_SECONDS >= mode.regularTimer + mode.overtimeLength)
        return "ec_overtime_countdown_default";
    return second >= mode.regularTimer ? "ec_overtime_default" : "ec_regulation_countdown_default";
}

// Effects are heard from where they are in the arena. The listener is so far behind the player's end of the board that
// even sounds from its corners come from both speakers.
void PlaceListener(AudioManager& audio, Engine::SceneObject& stage)
{
    constexpr float DISTANCE = 28;
    Engine::SceneObject& listener = Engine::World::Instance().Create("Listener", &stage);
    // The board is centred on 0, so half its rows lead to the player's end; 32 rows would give z =
    // -44.
    listener.SetWorldPosition({0, 0, -BOARD_ROWS / 2 - DISTANCE});
    audio.battleListener = &listener;
}

void CountLoad()
{
    ++::UI::TitleScreenController::currentLoadCount;
}

// SetUp calls this eight times in all, five of them through EndLoadingStep, whether or not the
// match takes place. A step added or removed there changes how far the loading screen gets.
void ShowProgress()
{
    if (LoadingScreenManager* loading = LoadingScreenManager::Existing())
        loading->Progress();
}

// The frame in between lets the loading screen draw its progress before the next heavy step blocks
// the thread.
Engine::Wait EndLoadingStep()
{
    ShowProgress();
    return Engine::NextFrame();
}

// When the match is over no tick comes any more, so effects that advanced with the ticks now advance with the frames.
void HandEffectsToTheFrame()
{
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots()) {
        for (FXBase* effect : root->GetAllBelow<FXBase>())
            effect->useStandardUpdate = true;
        for (FXProjectileTest* projectile : root->GetAllBelow<FXProjectileTest>())
            projectile->forceStandardUpdate = true;
    }
}

// Ends all effects of the arena. Those on screens go on.
void EndEffectsOfTheArena()
{
    // Handles are collected first and destroyed afterwards, so the tree doesn't change during the
    // walk. An effect below another may go with its parent, and its handle then tests false.
    std::vector<Engine::Handle<FX>> effects;
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots())
        for (FX* effect : root->GetAllBelow<FX>())
            if (!effect->targetEntity || !Engine::Canvas::RootOf(*effect->targetEntity.Get()))
                effects.emplace_back(effect);
    for (const auto& effect : effects)
        if (effect)
            effect.Get()->Object().Destroy();
}

} // namespace

void BattleStage::OnCreate()
{
    BecomeInstance();
    game = Object().Get<KrelGame>();
    EventManager::Instance().RegisterListener<KrelGameEvent>({this, &BattleStage::OnGameEvent});
}

void BattleStage::OnDestroy()
{
    // This layer hangs below the battle layer of the windows, not below the stage, so it wouldn't
    // go with the stage's object.
    if (agroUILayer)
        agroUILayer.Get()->Destroy();
    StopClockEffect();
    if (AudioManager* audio = AudioManager::Existing())
        audio->UnloadAudioBank("Battle");
}

Engine::Routine BattleStage::SetUp(KrelData record)
{
    CountLoad();
    co_await EndLoadingStep();

    if (AudioManager* audio = AudioManager::Existing())
        audio->ResetCache();
    CountLoad();
    co_await EndLoadingStep();

    LoadBattleTemplates();
    ShowProgress();
    co_await EndLoadingStep();

    for (const char* id : BATTLE_EFFECTS)
        FXManager::Instance().PreloadFX(id);
    if (AudioManager* audio = AudioManager::Existing()) {
        audio->LoadAudioBank("Battle");
        PlaceListener(*audio, Object());
    }
    if (const auto cheers = Tzor::AssetManager::Instance().LoadAsset<Engine::Template>("fx_bundle/Misc/Spectate.prefab",
                                                                                       Tzor::AssetStorage::TEMPORARY))
        cheers->Instantiate();
    CountLoad();
    co_await EndLoadingStep();

    // If Init returns false, the managers and the sample drawing are left out, but the remaining
    // steps still run so that loading comes to its end. Init must come before both, as they use
    // the game that it sets up.
    const bool takesPlace = game->Init(std::move(record));
    ShowProgress();
    if (takesPlace)
        co_await game->InitManagers();
    CountLoad();
    co_await EndLoadingStep();

    if (takesPlace)
        co_await DrawEverythingOnce();
    CountLoad();
    ShowProgress();
    ::UI::TitleScreenController::FadeOut();
}

// Draws all cards of the battle behind the loading screen, so that no card's first play waits for a shader, a mesh or a
// texture to reach the driver.
Engine::Routine BattleStage::DrawEverythingOnce()
{
    PlacementGhosts& ghosts = PlacementGhosts::Instance();
    Engine::SceneObject& sample = Engine::World::Instance().Create("sample", &Object());
    // One ghost for each card, made from its first unit; cards without units are skipped.
    for (const KrelPlayer* side : {&game->Player(), &game->Opponent()})
        for (const auto& card : side->Hand().Cards())
            if (Engine::SceneObject* ghost =
                    card.units.empty()
                        ? nullptr
                        : ghosts.CreateProxyActor(*card.units.front().data, WorldToPosition({0, 0, 0}), false, 0))
                ghost->SetParent(&sample);
    for (int index = 0; index < sample.ChildCount(); index += 2) // half transparent, like a building that hides a unit
        MaterialOverrideMixer::SetOpacity(sample.Child(index), 0.5f);
    const Engine::Handle effect = FXManager::Instance().LoadFX("ec_deploy_default", sample);
    if (effect)
        effect.Get()->Play();
    co_await Engine::NextFrame();
    co_await Engine::NextFrame();

    // Once the HUD is up there is no fog, so all lit shaders use other variants. These are drawn here too.
    Engine::Keywords& keywords = Engine::ShaderGlobals::Instance().keywords;
    // The earlier value is put back after the frame, since the keyword is global and other drawing
    // depends on it.
    const bool wasFogOff = keywords.Has("ENV_FOG_OFF");
    keywords.Set("ENV_FOG_OFF", true);
    co_await Engine::NextFrame();
    keywords.Set("ENV_FOG_OFF", wasFogOff);

    if (effect)
        effect.Get()->Object().Destroy();
    ghosts.CancelAllUnitPlacements();
    sample.Destroy();
}

Engine::Routine BattleStage::Init()
{
    game->Clock().onTickClient.Add({this, &BattleStage::FollowClock});
    // A fast update ends the current effect and clears its id, so the next FollowClock that gets
    // through starts whichever is due by then.
    game->Clock().onFastUpdate.Add({this, [this](bool) { StopClockEffect(); }});
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(
        Tzor::Trevane::TutorialTriggers::BATTLE_CARD_PLAYED,
        Engine::Listener<>(this, [] { AudioManager::PlayIdFromAudioBank("battle_plop"); }));
    if (Engine::SceneObject* layer = UI::WindowsManager::GetLayer(UI::UILayer::BATTLE)) {
        agroUILayer = &Engine::World::Instance().Create("Agro", layer);
        Engine::RectTransform::Of(*agroUILayer.Get()).FillParent();
    }
    SuperCamManager::InitializeCamera(
        &Engine::World::Instance().Create("stage"),
        LevelInfoList::Instance().GetLevelIdleSequence(game->GameData().levelId, game->GameType()), true);
    co_return;
}

void BattleStage::OnGameEvent(const KrelGameEvent& event)
{
    if (event.eventType != KrelGameEvent::EventTypes::GAME_STATE_CHANGE)
        return;
    if (game->GameState() == KrelGame::GameStates::INTRO) {
        SuperCamManager::PlaySequence(
            LevelInfoList::Instance().GetLevelIntroSequence(game->GameData().levelId, game->GameType()));
        AudioManager::PlayIdFromAudioBank("battle_flyin");
    } else if (game->GameState() == KrelGame::GameStates::RESULTS) {
        EndMatch();
    }
}

bool BattleStage::IntroFinished() const
{
    // Without a camera manager there is no intro to wait for, so it counts as finished.
    return !SuperCamManager::Existing() || SuperCamManager::Existing()->PlayingIdle();
}

void BattleStage::ChangeReplayCam()
{
    const LevelInfoList& levels = LevelInfoList::Instance();
    const int count = levels.GetReplayIdleSequenceCount(game->GameData().levelId);
    RenderGlobals::HudIsUp(false);
    // Must stand before the remainder below, which can't be taken with a count of 0. With three
    // sequences the index goes 0, 1, 2 and back to 0.
    if (count <= 0)
        return;
    replayCamIndex = (replayCamIndex + 1) % count;
    SuperCamManager::PlaySequence(levels.GetLevelReplayIdleSequence(game->GameData().levelId, replayCamIndex),
                                  [](SuperCamSequence*) { RenderGlobals::HudIsUp(true); });
}

// Plays the effect that is due at this second of the match, even if it should have begun earlier, while the battle was
// catching up.
void BattleStage::FollowClock()
{
    const auto* mode = game->BattleModeData();
    if (!mode || game->Simulation().MatchOver() || ActorManager::IsCatchingUp())
        return;
    // The division drops the rest, so the effect can change only at whole seconds: at 20 ticks per
    // second, ticks 3400 to 3419 are all second 170.
    const std::string_view id = ClockEffectAt(game->Simulation().TotalTicks() / AISystem::FRAMES_PER_SECOND, *mode);
    // This runs at each tick, so an effect that is already playing must not be loaded again.
    if (id == clockEffectId)
        return;
    StopClockEffect();
    // Set before loading, so an effect that can't be loaded isn't tried again at each tick.
    clockEffectId = id;
    clockEffect = id.empty() ? nullptr : FXManager::Instance().LoadFX(id, Object());
    if (FX* effect = clockEffect.Get()) {
        // Advances with the ticks and so keeps in step with the match clock. It loops until
        // StopClockEffect ends it.
        effect->useStandardUpdate = false;
        effect->loop = true;
        effect->Play();
    }
}

void BattleStage::StopClockEffect()
{
    clockEffectId = {};
    // The handle is emptied before the object is destroyed, and an empty one is skipped, so this
    // can be called when nothing plays, or twice.
    if (FX* effect = std::exchange(clockEffect, {}).Get()) {
        effect->Stop();
        effect->Object().Destroy();
    }
}

void BattleStage::EndMatch()
{
    AudioManager::PlayIdFromAudioBank("battle_countdown_end");
    StopClockEffect();
    if (RenderGlobals* globals = RenderGlobals::Existing())
        globals->RampDownAllOverrides(RAMP_DOWN_SECONDS);
    if (AudioManager* audio = AudioManager::Existing())
        audio->StopAllActiveEmitters(true);
    // A replay gets no outro. The handle is empty then, and FinishOutro doesn't wait.
    if (game->GameType() != Tzor::Client::Model::GameTypes::REPLAY)
        outro = FXManager::Instance().LoadFX("ec_outro_lose_default", Object(), Tzor::AssetStorage::TEMPORARY, true);
    if (FX* effect = outro.Get()) {
        effect->loop = false;
        effect->Play();
    }
    // Must follow the loading of the outro, so that the outro is switched over to the frames too.
    HandEffectsToTheFrame();

    constexpr int ALL_TOWERS = 3;
    ActorRegistry& actors = ActorRegistry::Instance();
    actors.FreezePlayfield();
    // The argument is 1 if the opponent took all three towers, 0 if the player did, and -1 if
    // neither, as at a score of 2 to 1. The opponent is tested first.
    actors.RunGameEnd(game->Opponent().Score() == ALL_TOWERS ? 1 : game->Player().Score() == ALL_TOWERS ? 0 : -1);
}

Engine::Routine BattleStage::FinishOutro()
{
    // An outro of 4 seconds that has played for 1.5 is waited for 2.5 more. If it is empty or
    // already destroyed, there is no wait.
    if (const FX* effect = outro.Get())
        co_await Engine::Seconds(effect->length - effect->currentTime);
}

void BattleStage::OnCleanUp(bool redirectAfterCleanUp)
{
    EndEffectsOfTheArena();
    Tzor::Trevane::Utils::PurgeFindCache();
    if (redirectAfterCleanUp)
        ChangeGameMode();
}

void BattleStage::ChangeGameMode()
{
    // A battle started outside the menu flow goes back to the ProtoMode without results, drops or
    // a loading screen.
    if (!Setup::menuFlow)
        return GameModeManager::Instance().SetMode(GameModeType::ProtoMode);
    const auto config = std::make_shared<MenuConfig>();
    config->HubScreen = game->GameData().hubScreen;
    // A copy, because the menu may read it after this stage and its game are gone.
    config->KrelData = std::make_shared<KrelData>(game->GameData());
    config->MatchResponse = game->Response();
    if (game->IsRunning())
        config->GameResults = game->GameResult();
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    for (const auto& match : MatchService().GetCompletedMatchesList())
        if (match.drops && gamedata)
            std::ranges::move(Tzor::Client::Consumables::GetRewardConsumables(*gamedata, *match.drops),
                              std::back_inserter(config->BattleDrops));
    // Cleared once the drops are in the config, so that the return from the next battle doesn't
    // show them again.
    MatchService().ClearCompletedMatchesList();
    LoadingScreenManager::Instance().FadeIn(
        LoadingScreenManager::MENU_STEPS,
        [config] { GameModeManager::Instance().SetMode(GameModeType::KrelMenuMode, config, {}, true); }, false,
        LoadingScreenManager::SCIENTIST_TOASTER);
}

} // namespace Krel
