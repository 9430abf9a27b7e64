// Checks what no compiler does: that every interface that the code asks for has an owner in the ServiceLocator, and
// that every template exists and opens.

#include "assets/AssetId.h"
#include "assets/AssetLibrary.h"
#include "audio/IEmitterPool.h"
#include "audio/ILevelMusic.h"
#include "battle/game/IBattleHud.h"
#include "engine/File.h"
#include "foundation/IClientDisplay.h"
#include "foundation/ServiceLocator.h"
#include "fx/IFXBattle.h"
#include "modes/GameModeManager.h"
#include "modes/ITutorial.h"
#include "net/neighbours/IAchievements.h"
#include "net/neighbours/IAnalytics.h"
#include "net/neighbours/IAuthentication.h"
#include "net/neighbours/IBadges.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IChat.h"
#include "net/neighbours/IDeviceIdentity.h"
#include "net/neighbours/IDownloads.h"
#include "net/neighbours/IGameItems.h"
#include "net/neighbours/IGameMode.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/ILanguage.h"
#include "net/neighbours/IProducts.h"
#include "net/neighbours/IQuests.h"
#include "net/neighbours/ISettings.h"
#include "player/Fighter.h"
#include "store/IStoreProvider.h"
#include "store/ITestStoreScreens.h"
#include "support/Folders.h"
#include "ui/common/hub/HubWidgets.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/products/StoreServices.h"

#include <boost/core/demangle.hpp>
#include <gmock/gmock.h>

#include <regex>

namespace Journeys {

namespace {

// Returns what the first group of the pattern matches in the game's code, outside of comments. Only lines that contain
// `hint` are searched.
std::set<std::string> FindInCode(const char* hint, const std::regex& pattern)
{
    std::set<std::string> found;
    // Visits folders too. They get an empty text below, so that only regular files are read.
    for (const auto& file : std::filesystem::recursive_directory_iterator(SourcePath("src"))) {
        std::istringstream lines(file.is_regular_file() ? Engine::ReadFile(file.path()).value() : "");
        for (std::string line; std::getline(lines, line);) {
            // Cuts the line where a comment begins. Without one, find() returns npos and min()
            // keeps the full length. The blank in "// " matters: it keeps addresses with a double
            // slash in a text whole.
            line.resize(std::min(line.size(), line.find("// ")));
            // A plain search is much cheaper than a regular expression, and it rules out most
            // lines.
            if (line.find(hint) != line.npos)
                for (std::sregex_iterator match(line.begin(), line.end(), pattern), end; match != end; ++match)
                    found.insert((*match)[1]);
        }
    }
    return found;
}

// The paths of the templates in "ui_bundle", in lower case and without the file ending.
std::vector<std::string> PathsOfAllTemplates()
{
    const std::string folder = fmt::format("{}ui_bundle/", Engine::BUNDLE_ENTRY_PREFIX);
    constexpr std::string_view ENDING = ".prefab";
    std::vector<std::string> paths;
    const auto bundle = Engine::AssetLibrary::Instance().OpenBundle("ui_bundle");
    // Cuts the folder off the front and the 7 characters of ".prefab" off the end, so that the
    // folder's name followed by "krel/a.prefab" becomes "krel/a". Other entries of the bundle are
    // passed over.
    for (const std::string& entry : bundle->Names())
        if (entry.ends_with(ENDING))
            paths.push_back(entry.substr(folder.size(), entry.size() - folder.size() - ENDING.size()));
    return paths;
}

// Checks each interface of the list and strikes it from `unchecked`. What is left afterwards was
// found in the code but stands in no list. IsRegistered needs the type itself, so the names found
// in the code can't be used directly and the lists are kept by hand.
template <class... Interfaces> void ExpectOwners(std::set<std::string>& unchecked)
{
    const auto expect = [&](const std::string& name, bool isOwned) {
        EXPECT_TRUE(isOwned) << name << " has no owner";
        // Turns "Tzor::Client::ICards" into "ICards", the form in which the search collects names.
        // Without a colon, rfind() returns npos, and npos + 1 is 0, which leaves the name whole.
        // An interface without an owner is struck off too, so it is reported once.
        unchecked.erase(name.substr(name.rfind(':') + 1));
    };
    using Tzor::Trevane::Services::ServiceLocator;
    (expect(boost::core::demangle(typeid(Interfaces).name()), ServiceLocator::IsRegistered<Interfaces>()), ...);
}

// Looks at the template itself and makes no window of it. The default for the path is compiled
// only where it is used, so an interface without a PATH can be checked by passing one.
template <class Interface> void ExpectOnRoot(const char* path = Interface::PATH)
{
    const auto source = UIPrefabsManager::LoadTemplate(path);
    EXPECT_TRUE(source && source->Root().template Get<Interface>()) << path;
}

} // namespace

TEST(Wiring, EveryInterfaceThatIsAskedForHasItsOwner)
{
    using namespace Krel;
    using namespace Krel::UI;
    using namespace Tzor::Client;
    using namespace Tzor::Trevane;
    using namespace Tzor::Trevane::Services;
    // Matches Neighbour<ICards> as well as ServiceLocator::Get<Tzor::Client::ICards>, and keeps
    // the last part of the name. Interfaces that are asked for in another way, such as IMainHub,
    // don't get into this set.
    std::set<std::string> unchecked =
        FindInCode("<", std::regex(R"((?:Neighbour|ServiceLocator::Get)<(?:\w+::)*(I[A-Z]\w+)>)"));
    // Proves that the search works. If it found nothing, the last check for an empty set would
    // pass without having tested anything.
    ASSERT_THAT(unchecked, testing::Contains("ICards"));

    Fighter player;
    player.StartInMenu();
    // These have to be there as soon as the menu is open. The three that belong to a battle are
    // checked once one has begun.
    ExpectOwners<IAchievements, IAnalytics, IAuthentication, IBadges, IBilling, ICards, IChat, IClientDisplay,
                 IDeviceIdentity, IDownloads, IEmitterPool, IGameItems, IGameMode, IGamedataProvider, IHostedChat,
                 IInventory, ILanguage, ILevelMusic, ILocalizationProvider, IModeSwitchSteps, IProducts, IQuests,
                 ISettings, IStoreDropHandler, IStoreProductViewsProvider, IStoreProvider, IStoreRefresher,
                 ITestStoreScreens, ITimeProvider, ITutorial, IUserProvider, IUserStatProvider>(unchecked);
    // The hub is found through its own Find(), so it needs a check of its own.
    EXPECT_TRUE(IMainHub::Find());

    // The battle's interfaces get their owners on the way into a match, so the test has to go
    // there.
    player.Search(true);
    player.WaitForCards();
    ExpectOwners<IBattle, IBattleHud, IFXBattle>(unchecked);
    EXPECT_THAT(unchecked, testing::IsEmpty()) << "a new interface belongs into one of the lists above";
}

TEST(Wiring, TheHubsWindowsAndWidgetsImplementWhatItExpects)
{
    using namespace Krel::UI;
    TestPlayer player;
    player.StartInMenu();
    ExpectOnRoot<IArenaListPopup>();
    ExpectOnRoot<IBattleConfirmPopup>();
    ExpectOnRoot<IGuildInfoPopup>();
    ExpectOnRoot<ILeaderboardsPopup>();
    ExpectOnRoot<IPlayerInfoPopup>();
    ExpectOnRoot<IPlayerLevelUpPopup>();
    ExpectOnRoot<ISearchOpponentPopup>();
    ExpectOnRoot<ISeasonResultsPopup>();
    // From here on the path is passed explicitly, since these are parts of the hub and not popups.
    ExpectOnRoot<IMailbox>(MAILBOX_WIDGET);
    ExpectOnRoot<INewsFeed>(NEWS_FEED_WIDGET);
    ExpectOnRoot<IChestGroup>("Krel/2.0_MainHub/ChestGroup");
    ExpectOnRoot<IQuestGroup>("Krel/2.0_MainHub/QuestGroup");
    ExpectOnRoot<IRankingsPage>("Krel/2.0_MainHub/MainHubTabs/MainHubTab_rankings");
    ExpectOnRoot<IStorePage>("Krel/2.0_MainHub/MainHubTabs/MainHubTab_rewards");
}

// Leaves out texts that are only the beginning of a path: those that end in a slash or an underscore, contain a
// format's braces, or are followed by a plus.
TEST(Wiring, EveryTemplateThatTheCodeNamesExists)
{
    TestPlayer player;
    player.StartInMenu();
    // The group leaves out a leading "ui_bundle/", so both spellings of a path count as one. The
    // last character must be a letter or a digit, and no plus may follow the closing quote.
    const auto paths = FindInCode("Krel/", std::regex(R"re("(?:ui_bundle/)?(Krel/[\w./]*[A-Za-z0-9])"(?! \+))re"));
    // A path that is known to be in the code guards against a pattern that has stopped matching.
    ASSERT_THAT(paths, testing::Contains("Krel/2.0_MainHub/8.0_Settings"));
    for (const std::string& path : paths)
        EXPECT_TRUE(UIPrefabsManager::LoadTemplate(path)) << path;
}

// Each template is made, lives through a few frames without having been given anything to show, and is destroyed.
TEST(Wiring, EveryTemplateOfTheScreensOpensWithoutAnError)
{
    using Krel::UI::WindowsManager;
    TestPlayer player;
    player.StartInMenu();
    const std::vector<std::string> paths = PathsOfAllTemplates();
    // The bundle's names are in lower case, unlike those in the code. This check also fails if the
    // cutting of the paths goes wrong.
    ASSERT_THAT(paths, testing::Contains("krel/2.0_mainhub/8.0_settings"));
    for (const std::string& path : paths) {
        SCOPED_TRACE(path);
        // The handle is asked again after two frames, because a template may have destroyed itself
        // by then and must not be destroyed twice.
        const Engine::Handle made = UIPrefabsManager::Load(path, WindowsManager::GetLayer(Krel::UI::UILayer::POPUP));
        EXPECT_TRUE(made);
        player.Step();
        player.Step();
        if (made)
            made.Get()->Destroy();
        // Errors that come from the destruction itself show up in this frame, while SCOPED_TRACE
        // still names the template.
        player.Step();
    }
}

// Leaving the menu must also close windows that the player can't close yet.
TEST(Wiring, EveryWindowGoesWithTheMenu)
{
    using namespace Krel::UI;
    using namespace Tzor::Trevane;
    TestPlayer player;
    player.StartInMenu();
    // The frames of the game aren't windows that a player opens: the hub, the global HUD, the
    // loading screen and the title. The search accepts these words anywhere in a path, so they
    // also rule out templates in folders of that name.
    const std::regex frames("mainhub/mainhub|globalhud|loading|titlescreen");
    for (const std::string& path : PathsOfAllTemplates())
        if (UIPrefabsManager::LoadTemplate(path)->Root().Get<WindowController>() && !std::regex_search(path, frames)) {
            // The windows pile up and none is closed, so that all of them are open when the mode
            // changes.
            EXPECT_TRUE(WindowsManager::Open(path, UILayer::POPUP)) << path;
            player.Step();
        }
    // Without enough open windows the loop at the end would have nothing to prove.
    EXPECT_GT(WindowsManager::GetWindowCountForLayer(UILayer::POPUP), 40);

    // Leads from the menu into the menu, which has to clear the layer just as the way into a
    // battle does.
    GameModeManager::Instance().SetMode(GameModeType::KrelMenuMode, {}, {}, true);
    // IsInMenu() can still be true for the old menu. This moment lets the change begin, so that
    // the wait below is for the new one.
    player.Wait(0.1);
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    // A window may still be there if it is on its way out. Children that aren't windows don't
    // count.
    for (const Engine::SceneObject* left : WindowsManager::GetLayer(UILayer::POPUP)->Children()) {
        const auto* window = left->Get<WindowController>();
        EXPECT_TRUE(!window || window->IsClosing()) << left->name;
    }
}

} // namespace Journeys
