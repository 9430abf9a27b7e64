#include "../player/Provided.h"
#include "../player/TestPlayer.h"
#include "app/startup/BootScript.h"
#include "app/startup/ConsentController.h"
#include "data/gamedata/Gamedata.h"
#include "engine/device/Preferences.h"
#include "engine/ports/Shell.h"
#include "foundation/Setup.h"
#include "foundation/text/Text.h"
#include "modes/GameModeManager.h"
#include "modes/MenuMode.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientErrorManager.h"
#include "net/login/AccountTokens.h"
#include "net/transport/Client.h"
#include "phone/PermissionGranter.h"
#include "phone/Phone.h"
#include "phone/downloads/DownloadObbExample.h"
#include "render/profiles/RenderProfileManager.h"
#include "server/sample/Veteran.h"
#include "support/Folders.h"
#include "ui/framework/images/DownloadManager.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/loading/TitleScreenController.h"

#include <gmock/gmock.h>

namespace Journeys {

using Tzor::Client::ClientManager;
using Tzor::Client::ResponseError;
using Tzor::Trevane::GameModeManager;
using Tzor::Trevane::GameModeType;
namespace Codes = Tzor::Client::ClientErrorCodes;

namespace {

struct WaryPhone : Phone
{
    bool grants = false;
    bool hasGranted = false;
    int settingsOpened = 0;
    uint64_t freeBytes = 1ull << 32;

    void shouldAskForPermission(int) override
    {
        SendMessage(PermissionGranter::OBJECT_NAME, "shouldCheckForPermissionCallbackInternal", hasGranted ? "0" : "1");
    }
    void grantPermission(int) override
    {
        hasGranted = grants;
        SendMessage(PermissionGranter::OBJECT_NAME, "permissionRequestCallbackInternal",
                    grants ? PermissionGranter::PERMISSION_GRANTED : PermissionGranter::PERMISSION_DENIED);
    }
    void StartActivity(std::string_view, std::string_view) override { ++settingsOpened; }
    uint64_t FreeBytes(const Path&) override { return freeBytes; }
};

// A new player, but one whom the tutorial lets through to the menu.
PlayerOptions Newcomer(std::string language = "en", glm::ivec2 screen = {450, 975})
{
    const auto gamedata =
        Tzor::Client::Gamedata::LoadGamedata(Tzor::Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    return {.veteran = false,
            .language = std::move(language),
            .screen = screen,
            .server = {.onNewAccount = [gamedata](auto& account) { CompleteTutorial(account, *gamedata); }}};
}

void WaitForMenu(TestPlayer& player)
{
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    EXPECT_FALSE(player.Sees("TitleScreen"));
}

std::string UserId()
{
    return ClientManager::Instance().User()->id.value_or("");
}

} // namespace

TEST(Start, AFirstStartAsksForConsentAndASecondOneDoesNot)
{
    const Provided<Engine::Shell, NotingShell> shell;
    TestPlayer player(Newcomer());
    player.Start();
    player.WaitFor("LogoSplash");
    for (const bool isShown : {true, false}) {
        player.Tap("BuildCorner");
        EXPECT_EQ(player.Sees("Build #local"), isShown);
    }
    player.Picture("start-splash");
    player.WaitFor("TitleScreen");
    player.Picture("start-title", 0.7);

    player.Tap("ID_CONSENT_POLICY");
    EXPECT_THAT(shell->shown, testing::ElementsAre(Tzor::Trevane::UI::ConsentController::PRIVACY_POLICY));
    shell->hasBrowser = false;
    player.Tap("ID_CONSENT_POLICY");
    player.WaitFor("ID_HUB_LINK_UNAVAILABLE");
    player.Picture("start-no-browser");
    player.Tap("Action1");
    player.WaitUntilGone("ID_HUB_LINK_UNAVAILABLE");
    player.Tap("ConsentButton");
    player.PressBack();
    player.Picture("start-consent");
    EXPECT_FALSE(ClientManager::Instance().CurrentClient()) << "nothing is sent before they have agreed";

    player.Tap("ConsentToggle");
    player.Picture("start-consent-ticked");
    player.Tap("ConsentButton");
    player.WaitUntil([&] { return player.Sees("LoadingProgress") && UI::TitleScreenController::currentLoadCount >= 2; },
                     "the bundles");
    player.Picture("start-title-loading", 0);
    WaitForMenu(player);
    EXPECT_TRUE(Krel::MenuMode::LoginFlow());
    player.EditAccount([](auto& account) { EXPECT_FALSE(account.user->requireConsent); });

    const std::string id = UserId();
    player.StartInMenu();
    EXPECT_EQ(UserId(), id);
}

TEST(Start, ADeviceThatCantKeepTheAccountSaysSo)
{
    struct FullDisk : Engine::PreferencesStorage
    {
        std::optional<std::string> Read() override { return std::nullopt; }
        bool Write(std::string_view) override { return false; }
    };
    for (const char* language : {"en", "de", "ru"}) {
        TestPlayer player(Newcomer(language, {420, 980}));
        player.Start();
        const Engine::Preferences full(std::make_unique<FullDisk>());
        player.WaitFor("ConsentToggle");
        player.Tap("ConsentToggle");
        player.Tap("ConsentButton");
        player.WaitFor("ID_ERROR_ACCOUNT_NOT_KEPT");
        player.Picture(std::string("start-account-not-kept-") + language);
        player.Tap("Action1");
        WaitForMenu(player);
    }
}

TEST(Start, ANewLoginTakesOverTheQuestionOfTheOneBefore)
{
    TestPlayer player;
    player.StartInMenu();
    std::string agreed;
    for (const char* login : {"first", "second"})
        Tzor::Trevane::UI::ConsentController::Ask([&agreed, login] { agreed += login; });
    player.Tap("ConsentToggle");
    player.Tap("ConsentButton");
    player.Wait(1);
    EXPECT_EQ(agreed, "second");
    EXPECT_FALSE(player.Sees("ConsentButton")) << "another popup lay below";
}

TEST(Start, ItsScreensFitEveryLanguageAndShape)
{
    for (const auto& [language, screen] : {std::pair("de", glm::ivec2(420, 980)),
                                           {"ru", {600, 800}},
                                           {"fr", {420, 980}},
                                           {"es", {420, 980}},
                                           {"it", {600, 800}},
                                           {"pt", {420, 980}}}) {
        TestPlayer player(Newcomer(language, screen));
        player.Start();
        player.WaitFor("TitleScreen");
        UI::TitleScreenController::Instance().ShowLowPerformance();
        player.Picture(fmt::format("start-title-{}", language), 0.7);
        player.Tap("ConsentToggle");
        player.Picture(fmt::format("start-consent-{}", language));
        EXPECT_NE(player.TextOf("ConsentButton"), "Enter the glade");
    }
}

TEST(Start, TheVeteranHasEverything)
{
    TestPlayer player;
    player.StartInMenu();
    EXPECT_EQ(ClientManager::Instance().User()->nickname, Tzor::Server::VETERAN_NAME);
    const Krel::CardManager& cards = Krel::CardManager::Instance();
    EXPECT_EQ(cards.GetUserCardCollectionCount(), cards.GetTotalCardCollectionCount());
    player.Picture("start-menu");
}

TEST(Start, EachRefusalOfTheLoginShowsItsPopupAndLeadsOn)
{
    const std::tuple<int, const char*, const char*> refusals[] = {
        {Codes::STATUS_MAINTENANCE_MODE, "ID_ERROR_MAINTENANCE_MODE", "maintenance"},
        {Codes::DATA_UPDATE, "ID_ERROR_GAMEDATAUPDATE_MESSAGE", "new-data"},
        {Codes::INVALID_SESSION_FORCE_LOGOUT, "ID_ERROR_INVALID_SESSION", "other-device"},
    };
    for (const auto& [code, message, name] : refusals) {
        TestPlayer player;
        player.AllowError("/user/login");
        player.Server().FailNext("/user/login/guest", {.statusCode = code});
        player.Start();
        player.WaitFor(message);
        player.Picture(fmt::format("start-{}", name));
        player.Tap("Action1");
        WaitForMenu(player);
    }
}

TEST(Start, AForcedUpdateLeadsToTheStoreAndStays)
{
    const Provided<Engine::Shell, NotingShell> shell;
    TestPlayer player;
    player.AllowError("/user/login");
    player.Server().FailNext("/user/login/guest", {.statusCode = Codes::STATUS_FORCE_UPDATE});
    player.Start();
    player.Tap("ID_ERROR_FORCE_UPDATE_BUTTON");
    player.Picture("start-update", 1);
    EXPECT_THAT(shell->shown, testing::ElementsAre(testing::StartsWith("https://")));
    EXPECT_TRUE(player.CanTap("ID_ERROR_FORCE_UPDATE_BUTTON"));
}

TEST(Start, WithoutAServerThePlayerSeesItWorkAndCanTryAgain)
{
    TestPlayer player;
    player.AllowError("");
    player.Server().Stop();
    player.Start();
    player.WaitFor("ServerLoadingView");
    player.Picture("start-connecting", 0.8);
    EXPECT_FALSE(player.Sees("DownloadProgress"));
    player.WaitFor("ID_GLOBAL_ERROR", 200);
    player.Picture("start-no-server");
    player.Tap("ID_BUTTON_CONTINUE");
    player.WaitFor("ServerLoadingView");
}

TEST(Start, AGraphicsProfileThatWasMissedAtTheStartComesAfterTheLogin)
{
    TestPlayer player;
    player.AllowError("/user/getDeviceProfile");
    player.Server().FailNext("/user/getDeviceProfile", {.statusCode = 500});
    player.StartInMenu();
    const RenderProfile* profile = RenderProfileManager::GetActiveProfile();
    ASSERT_TRUE(profile);
    EXPECT_THAT(profile->id, testing::Not(testing::HasSubstr("(Local)"))) << "the device's own guess";
}

TEST(Start, ARefusedTokenIsReplacedWithoutLosingTheAccount)
{
    TestPlayer player;
    player.AllowError("/user/login");
    player.StartInMenu();
    const std::string id = UserId();
    Tzor::Client::AccountTokens::SetAccessToken("forgotten by the server");
    player.StartInMenu();
    EXPECT_EQ(UserId(), id);
}

TEST(Start, ALostConnectionLeadsFromTheMenuThroughTheTitleBackIntoIt)
{
    TestPlayer player;
    player.StartInMenu();
    LoadingScreenManager::Instance().FadeIn(5, {});
    Tzor::Client::ClientErrorManager::Instance().HandleFatalError("ID_ERROR_CONNECTION_FAILED");
    player.Tap("ID_BUTTON_CONTINUE");
    player.WaitFor("TitleScreen");
    EXPECT_FALSE(Setup::menuFlow);
    WaitForMenu(player);
    EXPECT_TRUE(ClientManager::Instance().IsClientReady());
}

TEST(Start, TheLoginWorksWithoutASocketAndWithNothingElse)
{
    for (bool* force : {&Setup::ForceHTTP, &Setup::ForceSocketIO}) {
        TestPlayer player;
        *force = true;
        Setup::ReconnectMatch = false; // asking for a running match needs a socket
        player.StartInMenu();
        EXPECT_EQ(ClientManager::Instance().CurrentClient()->IsSocketOpen(), Setup::ForceSocketIO);
        *force = false;
        Setup::ReconnectMatch = true;
    }
}

TEST(Start, TwoRefusalsOfThePermissionLeadToTheSettings)
{
    const Provided<Phone, WaryPhone> phone;
    TestPlayer player;
    player.Start();
    player.WaitFor("PopupPermissions");
    player.Picture("start-permission", 1);
    player.Tap("PopupPermissions/Panel/Button");
    player.Wait(0.5);
    player.Tap("PopupPermissions/Panel/Button");
    player.WaitFor("PopupMediaRequired");
    player.Picture("start-permission-required", 5);
    EXPECT_FALSE(player.Sees("TitleScreen"));
    EXPECT_EQ(Engine::Preferences::Instance().GetInt(Tzor::Trevane::BootScript::DENIED_GOOGLE_TWICE), 1);

    player.Tap("ID_BOOT_OPEN_SETTINGS");
    EXPECT_EQ(phone->settingsOpened, 1);
    phone->grants = true;
    player.Tap("PopupPermissions/Panel/Button");
    WaitForMenu(player);

    phone->hasGranted = false; // the permission is withdrawn between two runs
    player.Start();
    player.Wait(5);
    player.Tap("PopupPermissions/Panel/Button");
    WaitForMenu(player);
}

TEST(Start, ItNeedsTenMebibytes)
{
    const Provided<Engine::Shell, NotingShell> shell;
    const Provided<Phone, WaryPhone> phone;
    phone->hasGranted = true;
    phone->freeBytes = (10 << 20) - 1;
    TestPlayer player;
    player.Start();
    player.Wait(10);
    EXPECT_THAT(shell->shown, testing::ElementsAre(testing::HasSubstr("10 MB and there are 9 MB")));
    EXPECT_FALSE(ClientManager::Instance().CurrentClient());

    ++phone->freeBytes;
    player.StartInMenu();
}

TEST(Start, DownloadableContentIsFetchedBeforeTheTitle)
{
    const Tzor::Trevane::TemporaryFolder downloads;
    Tzor::Trevane::WriteFile(downloads.path / "extra_bundle", "some bytes");
    TestPlayer player({.server = {.downloadsFolder = downloads.path}});
    player.Start();
    ClientManager::Instance().Object().Add<DownloadObbExample>();
    player.WaitFor("OverallBar");
    while (player.Sees("OverallBar") && !player.Sees("PopupNoConnection"))
        player.Step(); // the files are loaded by a thread that needs real time
    WaitForMenu(player);
    EXPECT_TRUE(std::ranges::any_of(std::filesystem::recursive_directory_iterator(Phone::persistentDataPath),
                                    [](const auto& file) { return file.path().filename() == "extra_bundle"; }));
}

TEST(Start, RemotePicturesComeOverHttpAndOutlastTheServer)
{
    const Tzor::Trevane::TemporaryFolder downloads;
    Tzor::Trevane::WriteFile(downloads.path / "banner.png", Engine::Picture(7, 2).EncodePng());
    Tzor::Trevane::WriteFile(downloads.path / "page.png", "<html>");
    TestPlayer player({.server = {.downloadsFolder = downloads.path}});
    const auto widthOf = [&player](const char* name) {
        std::optional<float> width;
        Krel::DownloadManager::Instance().DownloadTextureToSprite(
            fmt::format("{}/assets/android/{}/{}", player.Server().Address(), Tzor::Client::BuildInfo::CL, name),
            [&width](const auto& sprite) { width = sprite ? sprite->area.width : 0; }, true);
        player.WaitUntil([&] { return width.has_value(); }, name);
        return *width;
    };
    player.StartInMenu();
    EXPECT_EQ(widthOf("banner.png"), 7);
    EXPECT_EQ(widthOf("page.png"), 0);
    EXPECT_EQ(widthOf("missing.png"), 0);

    player.Start();
    player.Server().Stop();
    EXPECT_EQ(widthOf("banner.png"), 7);
}

TEST(Start, TheLoadingScreenCountsStepsAndCoversATransition)
{
    TestPlayer player;
    player.StartInMenu();
    LoadingScreenManager& loading = LoadingScreenManager::Instance();
    std::string story;

    loading.FadeIn(
        12, [&] { story += "up "; }, true);
    player.Wait(0.3);
    EXPECT_EQ(story, "") << "the flash comes first";
    player.Picture("loading-flash", 0.4);
    loading.KillOverlay([&] { story += "clear "; });
    for (int step = 0; step < 4; ++step)
        loading.Progress();
    player.Picture("loading-battle", 0.8);
    EXPECT_EQ(player.TextOf("LoadingScreen/Content/Bar"), "33 %");

    for (const char* picture : {LoadingScreenManager::SCIENTIST_TV, LoadingScreenManager::SCIENTIST_TOASTER}) {
        loading.FadeIn(5, {}, false, picture);
        for (int step = 0; step < 7; ++step)
            loading.Progress();
        player.Picture(picture);
    }
    EXPECT_EQ(player.FindAll("LoadingScreen").size(), 1u);
    EXPECT_EQ(player.TextOf("LoadingScreen/Content/Bar"), "100 %");

    // When a load ends, it removes its own screen, but not that of a load that has begun meanwhile.
    loading.FadeIn(5, [&] { story += "overtaken "; });
    loading.FadeIn(5, [&] { story += "next "; });
    loading.FadeOut([&] { story += "ready "; });
    player.Wait(1);
    EXPECT_EQ(std::exchange(story, "up clear "), "up clear ready next ");
    EXPECT_EQ(player.FindAll("LoadingScreen").size(), 1u);

    const auto backToMenu = [&] {
        story += "between ";
        GameModeManager::Instance().SetMode(GameModeType::KrelMenuMode, std::make_shared<Krel::MenuConfig>());
    };
    GameModeManager::Instance().SetMode(GameModeType::TransitionMode, std::make_shared<Tzor::Trevane::TransitionConfig>(
                                                                          Tzor::Trevane::TransitionConfig{backToMenu}));
    player.Wait(0.3);
    EXPECT_TRUE(player.CanTap("LoadingScreen/Content/Backdrop")) << "the closed fader must not hide it";
    WaitForMenu(player);
    EXPECT_EQ(story, "up clear between ");
    EXPECT_FALSE(Krel::MenuMode::LoginFlow());
}

} // namespace Journeys
