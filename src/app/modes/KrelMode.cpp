// The mode of a battle: loads its level and the template "KrelGame", and sets up the battle from the mode's data, a
// KrelData.

#include "app/modes/ModeSwitchSteps.h"
#include "arena/BattleStage.h"
#include "arena/actors/UnitTemplates.h"
#include "arena/levels/LevelInfoList.h"
#include "audio/AudioManager.h"
#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "fx/FXManager.h"
#include "modes/GameModeManager.h"
#include "modes/ITutorial.h"
#include "modes/MenuMode.h"
#include "render/profiles/RenderProfileManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/materials/UIPostEffectsController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel {

using Tzor::Client::Neighbour;

namespace {

// Mutes the sound effects as long as it lives, so that a battle can't be heard while it is being set up.
class MutedEffects
{
public:
    MutedEffects() { Set(0); }
    ~MutedEffects() { Set(volume); }

private:
    static void Set(float value)
    {
        if (AudioManager* audio = AudioManager::Existing())
            for (const AudioType type : {AudioType::SFX, AudioType::UI, AudioType::SFX_IMPORTANT})
                audio->SetVolume(type, value);
    }

    const float volume = AudioManager::Existing() ? AudioManager::Existing()->GetVolume(AudioType::SFX) : 0;
};

} // namespace

class KrelMode : public Tzor::Trevane::GameMode
{
    Engine::Routine FadeOut() override
    {
        using enum UI::UILayer;
        co_await Tzor::Trevane::ScreenCovered();
        for (const UI::UILayer layer : {DIALOGUE, POPUP, OVERLAY, SCREEN, BATTLE})
            UI::WindowsManager::CloseAllOnLayer(layer);
    }

    Engine::Routine OnLoad() override
    {
        LoadingScreenManager& loading = LoadingScreenManager::Instance();
        FXManager::Instance().PurgeActiveFX();
        Engine::Awaited<> overlayGone;
        loading.KillOverlay(overlayGone);
        co_await overlayGone;
        loading.Progress();

        const auto given = Tzor::Trevane::ModeDataAs<KrelData>(Data);
        const KrelData record = given ? *given : KrelData();
        if (const RenderProfile* profile = RenderProfileManager::GetActiveProfile();
            profile && profile->systemQuality == "Fastest")
            Engine::Screen::targetFrameRate = 30;
        const MutedEffects muted;
        UnitObjectRefManager::Instance().Initialize(record.player.cards, record.opponent.cards);

        // A match on a level that this client doesn't know is played on the first level.
        Engine::Awaited<bool> loaded;
        Tzor::AssetManager::Instance().LoadScene(LevelInfoList::Instance().GetLevel(record.levelId).assetPath, loaded);
        const auto [hasLevel] = co_await loaded;
        if (!hasLevel)
            co_return;
        loading.Progress();
        if (!Neighbour<ITutorial>().InTutorial())
            Neighbour<ITutorial>().CheckAndStartSequence("fte_battle", true);

        Engine::SceneObject& object = Engine::Resources::Load<Engine::Template>("KrelGame")->Instantiate();
        battle = object.Get<KrelGame>();
        loading.Progress();
        BattleStage& stage = *object.Get<BattleStage>();
        co_await stage.StartRoutine(stage.SetUp(record));
        loading.Progress();
        UIPostEffectsController::matchResult = UIPostEffectsController::MatchResult::DRAW;
    }

    Engine::Routine FadeIn() override
    {
        LoadingScreenManager::Instance().FadeOut();
        UI::WindowsManager::FadeIn();
        co_await Engine::NextFrame();
    }

    void OnReady() override
    {
        MatchService().JoinMatchRoom(); // also if the battle can't take place, so that OnUnload can leave the match
        KrelGame* game = battle.Get();
        if (!game) { // the log says which file couldn't be loaded
            Neighbour<Tzor::Client::IClientDisplay>().ShowAlert({.title = "ID_BOOT_DAMAGED_TITLE",
                                                                 .message = "ID_BOOT_DAMAGED",
                                                                 .button = "ID_BUTTON_OKAY",
                                                                 .isFailure = true});
            return ReturnToMenu();
        }
        if (!game->IsRunning()) // the battle couldn't be set up from the game data
            return game->CleanUp(true);
        Engine::Screen::keepAwake = true;
        game->StartIntro();
    }

    Engine::Routine OnUnload() override
    {
        if (battle)
            battle.Get()->CleanUp(false);
        co_await Engine::NextFrame();
        MatchService().LeaveMatchRoom();
    }

    void ReturnToMenu() const
    {
        const auto config = std::make_shared<MenuConfig>();
        if (const auto record = Tzor::Trevane::ModeDataAs<KrelData>(Data))
            config->HubScreen = record->hubScreen;
        Tzor::Trevane::GameModeManager::Instance().SetMode(Tzor::Trevane::GameModeType::KrelMenuMode, config);
    }

    Engine::Handle<KrelGame> battle;
};

static const Engine::ComponentClasses<KrelMode> battleModeClass;

} // namespace Krel
