/*
 * Runs start-up as a chain of routines, each begun by the end of the one before or by a call from
 * outside. The mount leads through PlaySplash and LetsGo to BeginSetup, which shows the title and
 * ends in the consent check and the login. OnClientDataDownloaded then starts CheckSubsystems,
 * which loads the remaining bundles and opens KrelScreen. The first half runs once, guarded by
 * hasBegun; the second runs after each login and can be stopped through `checking`. Progress is
 * shared with the title screen through its static counters, so their order of updates matters.
 */
#include "app/startup/BootSequence.h"

#include "app/modes/KrelMenuMode.h"
#include "app/startup/BootScript.h"
#include "app/startup/ConsentController.h"
#include "app/startup/KrelScreen.h"
#include "app/startup/LoginManager.h"
#include "app/startup/StartupManagers.h"
#include "assets/AssetLibrary.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "data/player/SettingsManager.h"
#include "engine/Port.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/ports/Analytics.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "foundation/Setup.h"
#include "foundation/text/Text.h"
#include "graphics/cameras/Camera.h"
#include "graphics/materials/ShaderValues.h"
#include "modes/GameModeManager.h"
#include "modes/ITutorial.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientManager.h"
#include "net/ports/Attribution.h"
#include "phone/AuthenticationManager.h"
#include "phone/MoviePlayer.h"
#include "phone/PlatformHelper.h"
#include "phone/downloads/DownloadObbOriginal.h"
#include "render/profiles/RenderProfileManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/loading/TitleScreenController.h"
#include "ui/framework/text/Localization.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::Trevane {

using Client::Attribution;
using Client::BuildInfo;
using Client::ClientManager;
using Client::Neighbour;
using Engine::Preferences;
using Engine::Seconds;
using Title = ::UI::TitleScreenController;

namespace {

const Engine::ComponentClasses<BootSequence> bootSequenceClass;

constexpr double SPLASH_SECONDS = 1.5;
constexpr double CACHE_CAMERA_SECONDS = 0.5;
constexpr double TITLE_SECONDS = 1;
constexpr double LOW_PERFORMANCE_SECONDS = 4;
constexpr int LOAD_STEPS = 10;    // start-up counts five steps, the hub or the battle the other five
constexpr float BAR_SPEED = 1.5f; // how fast the bar follows a download, in bars per second

// Tells the code and the shaders whether the game is running.
void SetRunning(bool isRunning)
{
    Setup::fromMenu = isRunning;
    Engine::ShaderGlobals::Instance().keywords.Set("RUNTIME", isRunning);
    Engine::ShaderGlobals::Instance().keywords.Set("EDITOR", !isRunning);
}

// Asks the server for the graphics profile again, after the login. If the server couldn't be reached at the start, the
// device would otherwise keep its guess for the whole run.
void FetchGraphicsProfile()
{
    RenderProfileManager& profiles = RenderProfileManager::Instance();
    // The callback looks the manager up again instead of capturing it, because the answer may come
    // after the manager has gone.
    profiles.StartRoutine(profiles.FetchActiveProfile([] {
        if (RenderProfileManager* living = RenderProfileManager::Existing())
            living->ApplyActiveProfile();
    }));
}

} // namespace

void BootSequence::OnCreate()
{
    Services::ServiceLocator::Register<IGameMode>(*this);
    Setup::fromMenu = false;
    // A device that has stored no build reads -1. If the stored build is the current one,
    // cacheCamera stays null and BeginSetup skips its extra wait.
    if (Preferences::Instance().GetInt(INSTALLED_KEY, -1) == BuildInfo::CL)
        return;
    if (const Engine::SceneObject* object = Engine::World::Instance().Find("CacheUICamera"))
        cacheCamera = object->Get<Engine::Camera>();
}

void BootSequence::OnStart()
{
    // A selector that started the game has made its own choice about FTEEnabled, which must not be
    // overwritten here.
    if (!Setup::fromSelector)
        Setup::FTEEnabled = true;
    SetRunning(true);
    Engine::Screen::keepAwake = true;
    Engine::Screen::targetFrameRate = 60;
    Object().Add<MoviePlayer>();
    PlatformHelper::Initialize();
    Krel::Localization::RefreshAll();
    Object().GetOrAdd<DownloadObbOriginal>();
}

void BootSequence::OnDestroy()
{
    // These globals outlive the object, so they are put back for whatever runs after it.
    SetRunning(false);
    Setup::FTEEnabled = Setup::menuFlow = false;
    Services::ServiceLocator::Unregister<IGameMode>(*this);
}

// Called when the expansion file has been mounted, and perhaps again after the player has answered the request for the
// storage permission.
void BootSequence::PlaySplashCoroutine()
{
    // A second call during the splash starts its time afresh, so two splashes never run side by
    // side. After LetsGo the call has no effect beyond this stop.
    splash.Stop();
    if (!hasBegun)
        splash = StartRoutine(PlaySplash());
}

Engine::Routine BootSequence::PlaySplash()
{
    if (BootScript* screen = BootScript::Existing())
        screen->ShowLogo(true);
    co_await Seconds(SPLASH_SECONDS);
    // The boot screen is looked up again, since LetsGo may have been called by a message during
    // the wait and destroyed it.
    if (BootScript* screen = BootScript::Existing())
        screen->ShowLogo(false);

    // Without the storage permission, the boot screen asks for it and mounts the expansion file again, which restarts
    // this routine.
    if (BootScript::MayUseStorage())
        LetsGo();
}

void BootSequence::LetsGo()
{
    // Both the end of the splash and a message can lead here. Only the first call passes; another
    // would add the managers and show the title a second time.
    if (std::exchange(hasBegun, true))
        return;
    if (Engine::SceneObject* screen = Engine::World::Instance().Find("BootUI"))
        screen->Destroy();
    StartRoutine(BeginSetup());
}

Engine::Routine BootSequence::BeginSetup()
{
    Engine::Screen::keepAwake = true;
    AddDeviceManagers(Object());
    // Offline there is no LoginManager, which is why StartGame looks for an existing one instead
    // of relying on it.
    if (!Setup::OfflineMode)
        Object().GetOrAdd<LoginManager>();
    if (cacheCamera) {
        // The pause comes before the camera is switched on, and the bundle starts loading only
        // after that.
        co_await Seconds(CACHE_CAMERA_SECONDS);
        cacheCamera.Get()->SetEnabled(true);
    }

    // Shaders are a part of the program, so the title needs no other bundle.
    co_await AssetManager::Instance().LoadBundleAsync("ui_bundle");
    // Written only after the bundle has loaded, so a run that ends earlier still counts as the
    // build's first.
    Preferences::Instance().SetInt(INSTALLED_KEY, BuildInfo::CL);

    AddModeManagers(Object());
    // Keeps the title screen from logging in by itself, as the free space and the consent are
    // checked first. StartGame calls the login instead.
    Title::autoLogin = false;
    GameModeManager::Instance().SetMode(GameModeType::TitleScreenMode);
    // The mode's object may appear some time after SetMode. The second on the title is counted
    // from its arrival, not from the request.
    co_await Engine::Wait::IfNot([] { return GameModeManager::Instance().GameModeObject() != nullptr; });
    co_await Seconds(TITLE_SECONDS);
    // Start-up ends here if space is short: the title stays, and neither the game managers nor the
    // login follow.
    if (!HasRoomToRun())
        co_return;

    Engine::Port<Attribution>::Get().Start();
    Engine::Port<Attribution>::Get().Track(Attribution::Milestone::LAUNCH);
    AddGameManagers(Object());
    CheckOfflineConsent();
}

bool BootSequence::HasRoomToRun() const
{
    // Starting from the required amount lets the game go on if the query throws, since an unknown
    // amount must not lock the player out.
    uint64_t freeMib = REQUIRED_MIB;
    try {
        // The shift turns bytes into whole MiB, rounding down: 10485760 bytes give 10 and pass,
        // one byte less gives 9 and shows the popup.
        freeMib = PlatformHelper::Instance().GetFreeDiskspace() >> 20;
    } catch (const std::exception& error) {
        Engine::LogWarning("the free space is unknown: {}", error.what());
    }
    if (freeMib >= REQUIRED_MIB)
        return true;

    PlatformHelper::Instance().ShowMessagePopup(
        Localize("ID_OUTOFDISKSPACE_TITLE"),
        Localize("ID_OUTOFDISKSPACE_BODY", {std::to_string(REQUIRED_MIB), std::to_string(freeMib)}));
    return false;
}

void BootSequence::CheckOfflineConsent()
{
    // Consent from an earlier run skips the question. hasGivenConsent then stays false, so
    // HasConsent speaks for this run alone.
    if (Preferences::Instance().GetInt(CONSENT_KEY) != 0)
        return StartGame();

    // The popup may outlive this object, so the callback holds a handle. The answer is stored in
    // either case, but the start goes on only if the object still exists.
    UI::ConsentController::Ask([self = Engine::Handle(this)] {
        Preferences::Instance().SetInt(CONSENT_KEY, 1);
        if (BootSequence* boot = self.Get()) {
            boot->hasGivenConsent = true;
            boot->StartGame();
        }
    });
}

void BootSequence::StartGame()
{
    if (Setup::LoadPrototypeOnStart)
        Title::autoLogin = true;
    AuthenticateAndroid::checkSignInDeclined = true;
    if (LoginManager* login = LoginManager::Existing())
        login->Login();
}

void BootSequence::OnClientDataDownloaded()
{
    const Client::Model::User* user = ClientManager::Instance().User();
    if (!user)
        return;
    const std::string id = user->id.value_or("");
    Engine::Port<Engine::Analytics>::Get().SetUserId(id);
    Engine::Port<Attribution>::Get().Track(Attribution::Milestone::LOGIN, {{"tzor_user_id", id}});
    Krel::Localization::RefreshAll();
    FetchGraphicsProfile();
    // A new login may arrive while the last one's loading still runs. Two routines at once would
    // both raise the counters and both open KrelScreen.
    checking.Stop();
    checking = StartRoutine(CheckSubsystems());
}

Engine::Routine BootSequence::CheckSubsystems()
{
    // The downloads come first, so that the loads below find their bundles. Download mode is then
    // switched off, and the bar counts load steps instead of files.
    co_await DownloadBundles();
    Title::totalLoadCount = LOAD_STEPS;
    Title::EnableDownloadMode(false);

    AssetManager& assets = AssetManager::Instance();
    co_await assets.LoadBundleAsync("audio_bundle");
    co_await assets.LoadBundleAsync("audiostream_bundle");
    ++Title::currentLoadCount;

    co_await assets.LoadBundleAsync("fx_bundle");
    Krel::KrelMenuMode::Preload();
    co_await assets.LoadBundleAsync("characters_bundle");
    ++Title::currentLoadCount;

    co_await assets.LoadBundleAsync("characterskeyframe_bundle");
    ++Title::currentLoadCount;

    AddBattleManagers(Object());
    AudioManager::Instance().LoadAudioBank("UI");
    ++Title::currentLoadCount;

    // Offline this passes at once. Otherwise it lasts until the subsystems are ready, or until
    // ReturnToTitle stops the routine.
    co_await Engine::Wait::IfNot(
        [] { return Setup::OfflineMode || ClientManager::Instance().AreAllSubsystemsReady(); });
    AudioManager::Instance().SetVolumes(Krel::SettingsManager::Instance().settings.options);
    // The fifth and last step counted here, 5 of LOAD_STEPS = 10, which leaves the bar's other
    // half to the hub or battle.
    ++Title::currentLoadCount;

    if (RenderProfileManager::Instance().IsLowPerformance()) {
        if (Title* title = Title::Existing())
            title->ShowLowPerformance();
        co_await Seconds(LOW_PERFORMANCE_SECONDS);
    }
    // If the connection has ended meanwhile, an alert says so and leads to the next login.
    if (Setup::OfflineMode || ClientManager::Instance().User())
        Krel::KrelScreen::Open();
}

Engine::Routine BootSequence::DownloadBundles()
{
    AssetManager& assets = AssetManager::Instance();
    // Without a download manager the title stays out of download mode, but the preload call below
    // is still awaited.
    if (DownloadResource* downloads = assets.DownloadResourceManager.Get()) {
        Title::EnableDownloadMode(true);
        Title::totalDownloadCount = static_cast<int>(assets.PreloadList.size());
        Title::currentdownloadCount = 0;
        downloadInProgress = true;
        downloads->OnDownloadStart.Add({this, &BootSequence::DownloadStart});
        downloads->OnDownloadUpdate.Add({this, &BootSequence::DownloadProgress});
        downloads->OnDownloadEnd.Add({this, &BootSequence::DownloadEnd});
    }
    co_await assets.DownloadPreloadAssetBundles();
    downloadInProgress = false;
}

void BootSequence::DownloadStart(const std::string&)
{
    Title::currentfiledownload_progress = 0;
}

void BootSequence::DownloadProgress(const std::string&, float progress)
{
    // Sets only the target. OnUpdate moves the bar towards it, so rare or uneven reports still
    // give a steady motion.
    visualProgress = std::clamp(progress, 0.0f, 1.0f);
}

void BootSequence::DownloadEnd(const std::string&)
{
    ++Title::currentdownloadCount;
}

void BootSequence::OnUpdate()
{
    float& shown = Title::currentfiledownload_progress;
    // With a frame of 0.02 seconds the bar moves by at most 0.03: from 0.50 towards 0.90 it
    // reaches 0.53. The minimum keeps it from passing the target, and a target below the bar is
    // taken at once.
    if (downloadInProgress)
        shown = std::min(shown + BAR_SPEED * static_cast<float>(Engine::Clock::Instance().FrameTime()), visualProgress);
}

// Calls `logIn` only if there are no game modes yet. Otherwise the title screen logs in by itself once it has faded in.
void BootSequence::ReturnToTitle(std::function<void()> logIn)
{
    // Stopped first, or the routine could still open KrelScreen over the title.
    checking.Stop();
    Krel::KrelScreen::Abandon();
    Setup::menuFlow = false;
    // Set before the mode changes, so that the title screen finds it when it appears. BeginSetup
    // had switched it off for the first visit.
    Title::autoLogin = true;

    GameModeManager* modes = GameModeManager::Existing();
    if (!modes)
        return logIn();
    if (modes->CurrentModeType != GameModeType::TitleScreenMode) {
        Krel::UI::WindowsManager::CloseAllOnLayer(Krel::UI::UILayer::LOADING);
        modes->SetMode(GameModeType::TitleScreenMode, {}, {}, true);
        return;
    }
    modes->SetMode(GameModeType::TitleScreenMode); // the mode is on already, so this only cancels a waiting switch
    // The object is null while the mode is still being set up, and then there is nothing to
    // refresh.
    if (Engine::SceneObject* mode = modes->GameModeObject())
        mode->SendMessage("Refresh");
}

void BootSequence::EndTutorial()
{
    Neighbour<Krel::ITutorial>().EndTutorial();
}

void BootSequence::StartBattle(const Client::Model::KrelData& record)
{
    // The record is copied because it is read-only here and the hub's screen is added to it.
    // Without a menu configuration, hubScreen keeps the value it came with.
    const auto data = std::make_shared<Client::Model::KrelData>(record);
    if (const auto menu = Krel::MenuMode::CurrentConfig())
        data->hubScreen = menu->HubScreen;
    LoadingScreenManager::Instance().LoadBattle(data, LoadingScreenManager::SCIENTIST_TV);
}

} // namespace Tzor::Trevane
