#include "TestPlayer.h"

#include "Sight.h"
#include "app/startup/BootSequence.h"
#include "canvas/Canvas.h"
#include "canvas/text/Label.h"
#include "engine/Random.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "foundation/Setup.h"
#include "graphics/Graphics.h"
#include "modes/GameModeManager.h"
#include "peers/Messages.h"
#include "server/Chance.h"
#include "server/sample/Veteran.h"
#include "support/Folders.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/popups/AlertController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/hub/frame/MainHubController.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <thread>

namespace Journeys {

using namespace Engine;
using Tzor::Client::ClientManager;
using Tzor::Trevane::GameModeManager;
using Tzor::Trevane::GameModeType;

namespace {

constexpr char VETERAN_TOKEN[] = "the-veteran-of-the-journeys";
constexpr double DRAG_SECONDS = 0.2;
constexpr double TOUCHES_PER_SECOND = 30; // at least: a long frame brings several, as from a real finger
constexpr double REST_SECONDS = 0.2;      // of the finger at the end of a drag, so that the list doesn't glide on
constexpr double STILL_SECONDS = 0.03;    // after which an object that hasn't moved counts as standing still
constexpr int MOST_SCROLLS = 60;
constexpr uint32_t LUCK = 1; // the random seed: the same in every run, so that a failure can be repeated

Tzor::Server::GameServer::Settings ServerSettings(const PlayerOptions& options)
{
    Tzor::Server::GameServer::Settings settings = options.server;
    settings.inhabited = options.inhabited;
    if (!settings.content && settings.contentFolder.empty())
        settings.contentFolder = SourcePath("content");
    return settings;
}

std::filesystem::path PicturePath(const std::string& name)
{
    std::filesystem::create_directories(BuildPath("screens"));
    return BuildPath("screens/" + name + ".png");
}

double FrameSeconds()
{
    const char* rate = std::getenv("FPS");
    return 1 / (rate ? std::stod(rate) : 30);
}

} // namespace

const double TestPlayer::FRAME_SECONDS = FrameSeconds();

std::vector<PlayerOptions> AndOtherLanguages(std::vector<PlayerOptions> devices)
{
    for (const auto& folder : std::filesystem::directory_iterator(SourcePath("content/localisation")))
        if (const std::string language = folder.path().filename();
            std::ranges::count(devices, language, &PlayerOptions::language) == 0)
            devices.push_back({.language = language, .screen = {420, 980}, .draws = false});
    return devices;
}

TestPlayer::TestPlayer(PlayerOptions chosen) : options(std::move(chosen)), server(ServerSettings(options))
{
    Random::Seed(LUCK);
    Tzor::Server::SeedChance(LUCK);
    if (options.draws)
        context.emplace();
    previousSink = SetLogSink([this](LogLevel level, std::string_view text) {
        const std::lock_guard lock(logLock);
        if (level == LogLevel::ERROR)
            errors.emplace_back(text);
    });
    EXPECT_EQ(server.Start(), "");
    if (options.veteran)
        server.AddVeteran(VETERAN_TOKEN);
    Graphics::skipsFrames = true;
}

TestPlayer::~TestPlayer()
{
    Quit();
    server.Stop();
    SetLogSink(previousSink);
    CheckLog();
    Graphics::skipsFrames = false;
    Setup::DebugLocale.clear();
    Screen::Reset();
}

void TestPlayer::EditAccount(const std::function<void(Tzor::Server::Account&)>& change)
{
    const auto* user = game ? ClientManager::Instance().User() : nullptr;
    if (!server.Edit(user ? user->id.value_or("") : Tzor::Server::VETERAN_NAME, change))
        GiveUp("the server doesn't know this player yet");
}

void TestPlayer::Start()
{
    Quit();
    Input::Reset();
    Screen::Reset();
    Screen::SetNativeSize(options.screen);
    Setup::DebugLocale = options.language;
    game.emplace(Tzor::Trevane::Core::Settings{
        .dataFolder = folder.path,
        .offlineTexts = SourcePath("content/offline"),
        .addresses = {.contentNetwork = server.Address() + "/", .defaultServer = server.Address()},
        .guestToken = options.veteran ? VETERAN_TOKEN : ""});
    if (options.veteran)
        Preferences::Instance().SetInt(Tzor::Trevane::BootSequence::CONSENT_KEY, 1);
}

void TestPlayer::StartInMenu()
{
    Start();
    WaitForOpenHub();
}

void TestPlayer::WaitForOpenHub()
{
    WaitUntil([this] { return IsInMenu(); }, "the menu");
    WaitUntil(
        [] {
            using namespace Krel::UI;
            const auto* hub = WindowsManager::GetLayerComponent<MainHubController>(UILayer::SCREEN);
            if (!hub || hub->IsIntroOver())
                return true;
            WindowsManager::CloseAllOnLayer(UILayer::POPUP);
            return false;
        },
        "the end of the hub's greetings");
    Wait(0.5);
}

void TestPlayer::Quit()
{
    if (game)
        game->World().Quit();
    game.reset();
}

bool TestPlayer::IsInMenu() const
{
    const GameModeManager* modes = GameModeManager::Existing();
    return modes && modes->CurrentModeType == GameModeType::KrelMenuMode && !modes->IsBusy() &&
           !Krel::UI::WindowsManager::IsFading() && !LoadingScreenManager::Instance().IsOpen();
}

// A frame without a picture takes microseconds, so the clock would run minutes ahead of a thread that waits for the
// disk or a processor. So each frame first waits until downloaded documents are read, and messages have arrived
// in both directions.
void TestPlayer::WaitForOtherThreads()
{
    game->Downloads().AwaitWorker();
    AwaitMessages(ClientManager::Instance(), &server);
}

void TestPlayer::Step(double seconds)
{
    WaitForOtherThreads();
    clock.Advance(seconds);
    game->World().Step();
    CheckLog();
}

void TestPlayer::Wait(double seconds)
{
    for (const double end = clock.RealTime() + seconds; clock.RealTime() < end - 1e-6;)
        Step();
}

void TestPlayer::WaitUntil(const std::function<bool()>& condition, std::string_view what, double seconds)
{
    // The condition may depend on another program or on the timers' thread, for which Step doesn't wait. So the last
    // second runs in real time, to give them a chance.
    for (const double end = clock.RealTime() + seconds; !condition(); Step()) {
        if (clock.RealTime() > end)
            GiveUp(fmt::format("waited in vain for {}", what));
        if (clock.RealTime() > end - 1)
            std::this_thread::sleep_for(std::chrono::duration<double>(FRAME_SECONDS));
    }
}

SceneObject& TestPlayer::WaitFor(std::string_view what, double seconds)
{
    WaitUntil([&] { return Sees(what); }, what, seconds);
    return *Find(what);
}

void TestPlayer::WaitUntilGone(std::string_view what, double seconds)
{
    WaitUntil([&] { return !Sees(what); }, fmt::format("{} to go", what), seconds);
}

std::vector<SceneObject*> TestPlayer::FindAll(std::string_view what) const
{
    return VisibleMatches(what);
}

SceneObject* TestPlayer::Find(std::string_view what) const
{
    const std::vector<SceneObject*> all = FindAll(what);
    const auto reachable =
        std::find_if(all.rbegin(), all.rend(), [](SceneObject* object) { return IsReachable(*object); });
    return reachable != all.rend() ? *reachable : all.empty() ? nullptr : all.back();
}

bool TestPlayer::CanTap(std::string_view what) const
{
    SceneObject* object = Find(what);
    return object && IsReachable(*object);
}

std::string TestPlayer::TextOf(std::string_view what)
{
    std::vector<std::string> texts;
    for (const Label* label : WaitFor(what).GetAllBelow<Label>())
        if (std::string text = label->ShownText(); !text.empty())
            texts.push_back(std::move(text));
    return fmt::to_string(fmt::join(texts, " "));
}

int TestPlayer::OpenAlerts() const
{
    return std::ssize(Krel::UI::WindowsManager::Instance()->Object().GetAllBelow<AlertController>());
}

// Waits until one of the candidates can be tapped and stands still, or has been within reach for a second.
SceneObject& TestPlayer::Reach(const std::function<std::vector<SceneObject*>()>& candidates, std::string_view what)
{
    SceneObject* target = nullptr;
    glm::vec2 place(-1);
    double reached = clock.RealTime(), stopped = reached;
    WaitUntil(
        [&] {
            target = nullptr;
            for (SceneObject* candidate : candidates())
                target = IsReachable(*candidate) ? candidate : target;
            const double now = clock.RealTime();
            const glm::vec2 center = target ? VisiblePixels(*target).Center() : glm::vec2(-1);
            if (!target)
                reached = now;
            if (!target || glm::distance(place, center) >= 0.5f) {
                place = center;
                stopped = now;
            }
            return target && (now - stopped > STILL_SECONDS || now - reached > 1);
        },
        fmt::format("{} to be there and not covered", what));
    CheckTexts();
    return *target;
}

glm::vec2 TestPlayer::PlaceOf(std::string_view what)
{
    return VisiblePixels(Reach([&] { return FindAll(what); }, what)).Center();
}

void TestPlayer::Tap(std::string_view what)
{
    TapAt(PlaceOf(what));
}

void TestPlayer::Tap(SceneObject& object)
{
    const auto living = [handle = Handle(&object)] {
        return handle ? std::vector{handle.Get()} : std::vector<SceneObject*>();
    };
    TapAt(VisiblePixels(Reach(living, PathOf(object))).Center());
}

void TestPlayer::TapAt(glm::vec2 pixel)
{
    Press(pixel);
    Release();
}

void TestPlayer::Press(glm::vec2 pixel)
{
    Input::Feed({.kind = InputEvent::POINTER_DOWN, .position = finger = pixel});
    Step();
}

void TestPlayer::MoveTo(glm::vec2 pixel)
{
    const glm::vec2 from = finger;
    const long frames = std::max(std::lround(DRAG_SECONDS / FRAME_SECONDS), 2l);
    const long touchesInFrame = std::max(std::lround(TOUCHES_PER_SECOND * FRAME_SECONDS), 1l);
    const long touches = frames * touchesInFrame;
    for (long touch = 1; touch <= touches; ++touch) {
        finger = glm::mix(from, pixel, static_cast<float>(touch) / static_cast<float>(touches));
        Input::Feed({.kind = InputEvent::POINTER_MOVE, .position = finger});
        if (touch % touchesInFrame == 0)
            Step();
    }
}

void TestPlayer::Release()
{
    Input::Feed({.kind = InputEvent::POINTER_UP, .position = finger});
    Step();
}

void TestPlayer::DragBetween(glm::vec2 from, glm::vec2 to)
{
    Press(from);
    MoveTo(to);
    Wait(REST_SECONDS);
    Release();
}

void TestPlayer::Drag(std::string_view what, glm::vec2 distance)
{
    const SceneObject& object = Reach([&] { return FindAll(what); }, what);
    const glm::vec2 from = VisiblePixels(object).Center();
    DragBetween(from, from + distance * Canvas::RootOf(object)->ScaleFactor());
}

void TestPlayer::ScrollTo(std::string_view what, std::string_view list, glm::vec2 step)
{
    for (int scrolls = 0; !CanTap(what); ++scrolls) {
        if (scrolls == MOST_SCROLLS)
            GiveUp(fmt::format("{} isn't in {}", what, list));
        Drag(list, step);
    }
}

void TestPlayer::Type(std::string text)
{
    if (!Input::wantsText)
        GiveUp("no field has the focus");
    Input::Feed({.kind = InputEvent::TEXT, .text = std::move(text)});
    Step();
}

void TestPlayer::PressKey(Key key)
{
    for (const InputEvent::Kind kind : {InputEvent::KEY_DOWN, InputEvent::KEY_UP}) {
        Input::Feed({.kind = kind, .key = key});
        Step();
    }
}

void TestPlayer::Picture(const std::string& name, double delay)
{
    Wait(delay);
    if (options.draws) {
        EXPECT_TRUE(Graphics::TakePicture().SavePng(PicturePath(name)));
    }
    CheckTexts();
    CheckLog();
}

void TestPlayer::AllowError(std::string part)
{
    allowedErrors.push_back(std::move(part));
}

void TestPlayer::CheckLog()
{
    const std::lock_guard lock(logLock);
    for (const std::string& error : std::exchange(errors, {})) {
        const auto isPart = [&](const std::string& part) { return error.find(part) != error.npos; };
        if (std::ranges::none_of(allowedErrors, isPart) && complaints.insert(error).second)
            ADD_FAILURE() << "in the log: " << error;
    }
}

void TestPlayer::CheckTexts()
{
    for (const std::string& fault : FaultyTexts())
        if (complaints.insert(fault).second)
            ADD_FAILURE() << fault;
}

void TestPlayer::GiveUp(const std::string& reason)
{
    std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
    std::ranges::replace(test, '/', '-');
    const std::filesystem::path picture = PicturePath("failed-" + test);
    Graphics::TakePicture().SavePng(picture);
    const GameModeManager* modes = GameModeManager::Existing();
    const std::string state = !modes ? "before the first mode"
                                     : fmt::format("in {}, switching: {}, fading: {}", modes->CurrentModeName(),
                                                   modes->IsBusy(), Krel::UI::WindowsManager::IsFading());
    throw std::runtime_error(fmt::format("{} ({}); see {}", reason, state, picture.string()));
}

void TapThroughChest(TestPlayer& player)
{
    player.WaitFor("*ChestOpening");
    for (int taps = 0; taps < 60 && player.Sees("*ChestOpening"); ++taps) {
        player.TapAt({225, 300});
        player.Wait(0.5);
    }
    player.WaitUntilGone("*ChestOpening");
}

void WaitForNewOffers(TestPlayer& player)
{
    player.Wait(4);
}

} // namespace Journeys
