/*
 * Brings up the menu and takes it down again. OnLoad loads the scenery, lets the tutorial catch
 * up, opens the HUD and waits for the title screen to go; FadeOut and OnUnload close the windows
 * and stop the sound. One MenuConfig, shared with the HUD, carries the state of a visit and later
 * the record of the next match. The end of a season is looked for in OnLoad and after each update
 * of the statistics, and both ways lead to FetchSeasonGifts.
 */
#include "app/modes/KrelMenuMode.h"

#include "app/modes/ModeSwitchSteps.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "battle/records/BattleRecord.h"
#include "data/player/PlayerRecords.h"
#include "engine/Port.h"
#include "engine/device/Screen.h"
#include "engine/ports/Analytics.h"
#include "engine/ports/SocialNetwork.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "modes/ITutorial.h"
#include "net/client/ClientManager.h"
#include "net/ports/Attribution.h"
#include "net/services/GiftService.h"
#include "net/services/UserService.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/loading/TitleScreenController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel {

using namespace Tzor::Client;
using Tzor::Trevane::GameEventsManager;
using GameEvents = Tzor::Trevane::GameEventsConstants;

namespace {

const Engine::ComponentClasses<KrelMenuMode> menuModeClass;

// Preload builds the names from this count, from pf_guild_icon_01 to pf_guild_icon_25, so it has
// to agree with the prefabs in the bundle.
constexpr int GUILD_ICONS = 25;
constexpr char HUD[] = "Krel/0.0_Global/GlobalHudController";

constexpr const char* PRELOADED[] = {
    "Krel/Cards/CharacterCard",
    "Krel/Cards/AbilityCard",
    "Krel/Cards/TowerCard",
    "Krel/2.0_MainHub/ChestSlot",
    "Krel/Cards/CharacterCardSlot",
    "Krel/3.0_DeckManagement/CharacterCardMenu",
    "Krel/3.0_DeckManagement/Section_Decks_v2",
    "Krel/2.0_MainHub/MainHubTabs/MainHubTab_battle",
    "Krel/4.0_Store/SectionDisplays/pf_store_display_cards",
    "Krel/4.0_Store/SectionDisplays/pf_store_display_chests",
    "Krel/3.0_DeckManagement/Header_Collection",
    "Krel/3.0_DeckManagement/Header",
    "Krel/4.0_Store/StoreLargeCellWidget",
    HUD,
    "Krel/0.0_Global/GlobalTopBar",
    "Krel/0.0_Global/GlobalBottomBar",
    "Krel/CommonIcons/GuildIcons/guild_icon_default",
    "Krel/CommonIcons/Leaderboards/icon_leaderboard_place_1",
    "Krel/CommonIcons/Leaderboards/icon_leaderboard_place_2",
    "Krel/CommonIcons/Leaderboards/icon_leaderboard_place_3",
    "Krel/2.0_MainHub/Guilds/GuildCell",
    "Krel/Leaderboards/LeaderboardPlayerCell",
    "Krel/Leaderboards/LeaderboardGuildCell",
    "Krel/Leaderboards/9.1_Leaderboards",
    "Krel/2.0_MainHub/Guilds/MainHubTab_Guilds",
    "Krel/2.0_MainHub/Guilds/MainHubTab_NoGuilds",
};

// Whether the player's statistics name another season than the news.
bool HasSeasonChanged()
{
    // False as long as the season or the statistics are missing, so nothing is fetched before both
    // are known. Statistics for season 8 with news for season 7 give true.
    const ClientManager& client = ClientManager::Instance();
    const auto& season = client.Get<GiftService>().CurrentSeason();
    return season && client.UserStat() && client.UserStat()->pvpSeason != season->currentSeason;
}

// After the end of a season: fetches the player's gifts for it, and the news, which has the number of the new season.
void FetchSeasonGifts(std::function<void()> onFailure = [] {})
{
    // The lambda copies onFailure, since the reply comes after this function has returned.
    // Listeners hear of the news before the statistics are requested again. An error in that
    // second request is ignored and doesn't reach onFailure.
    ClientManager::Instance().Get<GiftService>().GetGiftsAndNews([=](const Error& error, const auto&) {
        if (error)
            return onFailure();
        GameEventsManager::Instance().BroadcastMessage(GameEvents::ON_MESSAGING_UPDATE);
        ClientManager::Instance().Get<UserService>().GetUserStat([](const Error&) {});
    });
}

// True only on the way back from a won match: a login or a menu opened without a match response
// doesn't count, however long the streak is.
bool IsOnAStreak(const MenuConfig& config)
{
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    return !config.LoggingIn && config.MatchResponse && config.GameResults == Model::GameResults::PLAYER_WIN && stat &&
           Model::GetWinStreak(*stat) >= Gamedata::ConstantWrapper().GetRMAMinWinStreak();
}

void ReportTutorialComplete()
{
    Engine::Port<Attribution>::Get().Track(Attribution::Milestone::TUTORIAL_COMPLETE);
    Engine::Port<Engine::Analytics>::Get().LogEvent(Constants::ANALYTICS_TUTORIAL_COMPLETE, {});
    Engine::Port<Engine::SocialNetwork>::Get().LogTutorialComplete();
}

} // namespace

void KrelMenuMode::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEvents::USER_STATS_UPDATED, this,
                                                      &KrelMenuMode::OnStatsUpdated);
}

// Fetches the news once for each season, even if more replies with the new season's number arrive before the news does.
// After a failure, the next such reply makes it try again.
void KrelMenuMode::OnStatsUpdated()
{
    if (!HasSeasonChanged())
        return;
    // UserStat can't be null here, because HasSeasonChanged has just returned true.
    const int season = ClientManager::Instance().UserStat()->pvpSeason;
    // The number is stored before the request goes out. With fetchedSeason 0 and season 8, the
    // first update stores 8 and fetches; the next one finds 8 and does nothing.
    if (std::exchange(fetchedSeason, season) != season)
        FetchSeasonGifts([mode = Engine::Handle(this)] {
            // The menu may be gone when the failure arrives, hence the handle. Zero differs from
            // the season's number, which opens the way for another attempt.
            if (mode)
                mode.Get()->fetchedSeason = 0;
        });
}

void KrelMenuMode::Preload()
{
    for (int number = 1; number <= GUILD_ICONS; ++number)
        Tzor::AssetManager::Instance().LoadAsset(
            fmt::format("ui_bundle/Krel/CommonIcons/GuildIcons/pf_guild_icon_{:02}.prefab", number),
            Tzor::AssetStorage::PERMANENT);
    for (const char* path : PRELOADED)
        UIPrefabsManager::LoadAsync(
            path, [](const auto&) {}, true);
}

Engine::Routine KrelMenuMode::FadeOut()
{
    if (config)
        config->LoggingIn = false;
    // The windows are closed only behind the cover, or the player would see them vanish one layer
    // after another.
    co_await Tzor::Trevane::ScreenCovered();
    GameEventsManager::Instance().BroadcastMessage(GameEvents::ON_KREL_MENU_FADE_OUT_COMPLETE);
    for (const UI::UILayer layer : {UI::UILayer::POPUP, UI::UILayer::OVERLAY, UI::UILayer::SCREEN})
        UI::WindowsManager::CloseAllOnLayer(layer);
}

Engine::Routine KrelMenuMode::OnLoad()
{
    Engine::Screen::targetFrameRate = 60;
    config = Tzor::Trevane::ModeDataAs<MenuConfig>(Data);
    // Without data of the right type the menu runs on a default config. It also becomes the
    // manager's current data, so that both hold the same object.
    if (!config)
        Tzor::Trevane::GameModeManager::Instance().CurrentModeData = config = std::make_shared<MenuConfig>();
    LoadingScreenManager::Instance().Progress();

    // Goes on even if the scenery can't be loaded, since the hub works without it.
    Engine::Awaited<bool> loaded;
    Tzor::AssetManager::Instance().LoadScene("MainMenu_Bundle/MainMenu", loaded);
    co_await loaded;
    Engine::Awaited<> caughtUp;
    // The sequence is checked only after the catch-up has ended. InTutorial is asked further down,
    // when both steps are done.
    Neighbour<ITutorial>().CatchUp(caughtUp);
    co_await caughtUp;
    Neighbour<ITutorial>().CheckAndStartSequence("fte_hub", true);
    LoadingScreenManager::Instance().Progress();

    // Has to be set before Init hands the config to the HUD.
    config->AskForRating = !Neighbour<ITutorial>().InTutorial() && IsOnAStreak(*config);
    if (auto* hud = UI::WindowsManager::Open<IMenuHud>(HUD, UI::UILayer::OVERLAY))
        hud->Init(config);
    const auto& season = ClientManager::Instance().Get<GiftService>().CurrentSeason();
    // The second condition covers a season whose end time has passed while the news and the
    // statistics still agree on its number. This call leaves fetchedSeason alone and has no
    // failure handler, so a later update of the statistics can still start a fetch.
    if (HasSeasonChanged() || (season && ClientManager::Instance().GetUTCTime() > static_cast<double>(season->endTime)))
        FetchSeasonGifts();

    co_await Engine::NextFrame();
    if (!Neighbour<ITutorial>().InTutorial())
        ReportTutorialComplete();

    // OnLoad doesn't end before the title screen has faded out.
    Engine::Awaited<> titleGone;
    ::UI::TitleScreenController::FadeOut(titleGone);
    co_await titleGone;
}

Engine::Routine KrelMenuMode::FadeIn()
{
    co_await Engine::NextFrame();
    // The steps are chained: the loading screen starts to fade when the window fader is done, and
    // the message goes out after that. The routine itself waits for neither.
    UI::WindowsManager::FadeIn([] {
        LoadingScreenManager::Instance().FadeOut(
            [] { GameEventsManager::Instance().BroadcastMessage(GameEvents::ON_KREL_MENU_FADE_IN_COMPLETE); });
    });
}

Engine::Routine KrelMenuMode::OnUnload()
{
    if (AudioManager* audio = AudioManager::Existing()) {
        audio->StopMusic();
        audio->StopAmbience();
    }
    co_return;
}

void KrelMenuMode::LoadIntoKrelGameMode(const Model::KrelMatchFoundResponse& match, Model::HubScreens hubScreen)
{
    // The record keeps the hub screen so that the menu can open there again after the battle. It
    // is shared between the config and the loading screen, not copied.
    const auto record = std::make_shared<Model::KrelData>(BuildDataFromResponse(match, false));
    record->hubScreen = hubScreen;
    if (config)
        config->KrelData = record;
    LoadingScreenManager::Instance().LoadBattle(record, {}, true);
}

} // namespace Krel
