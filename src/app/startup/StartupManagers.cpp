/*
 * Adds the game's managers to one scene object in four stages. GetOrAdd returns a component that
 * is already there, so a stage can run again, as the battle stage does after each login, without
 * doubling anything. That last stage also gives the AssetManager its test for additive level
 * scenes, which combines the level list with the active render profile.
 */
#include "app/startup/StartupManagers.h"

#include "arena/actors/UnitTemplates.h"
#include "arena/levels/LevelInfoList.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "audio/KrelAudioManager.h"
#include "camera/SuperCamManager.h"
#include "chat/QuibManager.h"
#include "data/guild/CurrentGuild.h"
#include "fx/FXManager.h"
#include "modes/GameModeManager.h"
#include "phone/ReplayManager.h"
#include "render/profiles/PerformanceStats.h"
#include "render/profiles/RenderProfileManager.h"
#include "render/profiles/ResolutionManager.h"
#include "store/ProductsManager.h"
#include "tutorial/FtueManager.h"
#include "ui/common/callouts/Banners.h"
#include "ui/events/quests/QuestManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/guild/chat/ChatManager.h"
#include "ui/store/desktop/TestStoreScreens.h"
#include "ui/store/products/StoreProductViewRegistry.h"

namespace Tzor::Trevane {

void AddDeviceManagers(Engine::SceneObject& core)
{
    core.GetOrAdd<PerformanceStats>();
    core.GetOrAdd<RenderProfileManager>();
    core.GetOrAdd<ResolutionManager>();
}

void AddModeManagers(Engine::SceneObject& core)
{
    core.GetOrAdd<GameModeManager>();
    core.GetOrAdd<LoadingScreenManager>();
    core.GetOrAdd<KrelAudioManager>();
}

void AddGameManagers(Engine::SceneObject& core)
{
    core.GetOrAdd<KrelSpriteManager>();
    core.GetOrAdd<Krel::ProductsManager>();
    core.GetOrAdd<Krel::UI::StoreProductViewRegistry>();
    core.GetOrAdd<Krel::UI::TestStoreScreens>();
    core.GetOrAdd<Krel::QuestManager>();
    core.GetOrAdd<ReplayManager>();
    core.GetOrAdd<Krel::CurrentGuild>();
    core.GetOrAdd<Krel::UI::ChatManager>();
    core.GetOrAdd<FTE::FtueManager>();
    core.GetOrAdd<Krel::GlobalNotifierManager>();
    core.GetOrAdd<Krel::QuibManager>();
}

void AddBattleManagers(Engine::SceneObject& core)
{
    core.GetOrAdd<AudioManager>();
    FXManager::Instance(); // also creates the pool that limits how many of one sound play at once
    core.GetOrAdd<SuperCamManager>();
    core.GetOrAdd<Krel::UnitObjectRefManager>();
    core.GetOrAdd<Krel::LevelInfoList>();
    // The test runs when it is called, not here, so it follows the profile that is active then.
    // The level must have such a scene, a profile must be active, and its enviroDetail must
    // contain "High". So "High" and "VeryHigh" both pass, while "Low" or no profile gives false.
    // The null check must stand before the read of enviroDetail.
    AssetManager::Instance().wantsAdditiveScene = [](const std::string& levelId) {
        const RenderProfile* profile = RenderProfileManager::GetActiveProfile();
        return Krel::LevelInfoList::Instance().GetLevel(levelId).hasAdditiveScene && profile &&
               profile->enviroDetail.find("High") != std::string::npos;
    };
}

} // namespace Tzor::Trevane
