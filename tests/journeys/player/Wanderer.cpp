#include "Wanderer.h"

#include "Sight.h"
#include "canvas/CanvasGroup.h"
#include "canvas/Graphic.h"
#include "canvas/pointer/EventSystem.h"
#include "data/gamedata/Gamedata.h"
#include "data/player/PlayerRecords.h"
#include "engine/Random.h"
#include "engine/device/Screen.h"
#include "net/client/ClientManager.h"
#include "net/transport/Client.h"
#include "server/Chance.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Journeys {

using namespace Engine;
using Krel::UI::UILayer;
using Krel::UI::WindowController;
using Krel::UI::WindowsManager;

namespace {

// The three attempts of a request wait 40, 64 and 141 seconds.
constexpr double LONGEST_WAIT_SECONDS = 260;
constexpr double WAY_HOME_SECONDS = 1800; // in which a veteran must get back to the hub
constexpr double QUIET_SECONDS = 6;       // without a request before balances are compared
constexpr int MOST_FLIGHT_SECONDS = 30;   // until the icons of a purchase have arrived in the top bar
constexpr int ACTIONS_BETWEEN_COMPARISONS = 100;
constexpr int AIM_ATTEMPTS = 10;
constexpr size_t TRAIL_LINES = 40;

bool IsVeteranSeed(uint32_t seed)
{
    return seed % 5 != 0;
}

PlayerOptions WandererOptions(uint32_t seed, const std::filesystem::path& serverFolder, bool draws)
{
    return {.veteran = IsVeteranSeed(seed),
            .server = {.storeFile = serverFolder / "players.db", .saveSeconds = 1e9, .secondsUntilBot = 0.7},
            .draws = draws};
}

const SceneObject* WindowOf(const SceneObject& object)
{
    const auto* window = object.GetAbove<WindowController>();
    return window ? &window->Object() : nullptr;
}

bool HasPopups()
{
    return WindowsManager::GetWindowCountForLayer(UILayer::POPUP) > 0 ||
           WindowsManager::GetWindowCountForLayer(UILayer::CRITICAL) > 0;
}

// While a loading view is open, the back key doesn't work. One also opens without a request to the game server, such as
// while the phone's store is asked for the prices of the new day's offers. The tutorial's blocker doesn't count, since
// it waits for a tap on its target.
bool IsLoading()
{
    const auto* loading = WindowsManager::Existing()->LoadingLayer();
    return !loading->View(LoadingViewType::FTE) && (loading->Showing() || loading->HasAnyView());
}

bool TakesInput(const Component& component, bool wantsDrag)
{
    return dynamic_cast<const IDragHandler*>(&component) ||
           (!wantsDrag && (dynamic_cast<const IPointerClickHandler*>(&component) ||
                           dynamic_cast<const IPointerDownHandler*>(&component)));
}

// Where to look for targets. While a popup covers the hub, the hub is left out, since its many objects take time.
std::vector<SceneObject*> TreesInFront()
{
    if (!WindowsManager::Existing() || !HasPopups())
        return World::Instance().Roots();
    std::vector<SceneObject*> layers;
    for (const UILayer layer : {UILayer::POPUP, UILayer::DIALOGUE, UILayer::LOADING, UILayer::CRITICAL})
        layers.push_back(WindowsManager::GetLayer(layer));
    return layers;
}

// What is on the screen and answers a finger, though it may be covered.
std::vector<SceneObject*> InputTargets(bool wantsDrag)
{
    // Asking a component for its interfaces is slow, and all components of one class give the same answer.
    static std::unordered_map<const std::type_info*, bool> known[2];
    std::vector<SceneObject*> targets;
    for (const SceneObject* root : TreesInFront())
        for (const Component* component : root->GetAllBelow<Component>()) {
            const auto [kind, isNew] = known[wantsDrag].try_emplace(&typeid(*component));
            if (isNew)
                kind->second = TakesInput(*component, wantsDrag);
            if (!kind->second || !component->IsActive())
                continue;
            if (const Rect pixels = VisiblePixels(component->Object()); pixels.width > 0 && pixels.height > 0)
                targets.push_back(&component->Object());
        }
    return targets;
}

// The object that would receive a press on this graphic, or null.
SceneObject* ReceiverOf(SceneObject& hit)
{
    SceneObject* receiver = EventSystem::FindHandler<IPointerClickHandler>(&hit);
    receiver = receiver ? receiver : EventSystem::FindHandler<IPointerDownHandler>(&hit);
    receiver = receiver ? receiver : EventSystem::FindHandler<IDragHandler>(&hit);
    return receiver && CanvasGroup::AllowsInteraction(*receiver) ? receiver : nullptr;
}

std::string KindOf(const SceneObject& target)
{
    return (target.Parent() ? target.Parent()->name : "") + '/' + target.name;
}

} // namespace

int NumberFromEnvironment(const char* name, int otherwise)
{
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

Wanderer::Wanderer(uint32_t seed, const std::filesystem::path& serverFolder, bool draws)
    : Fighter({.seconds = 20, .overtime = 5, .botPlays = IsVeteranSeed(seed)},
              WandererOptions(seed, serverFolder, draws)),
      random(seed), isVeteran(IsVeteranSeed(seed))
{
    Random::Seed(seed);
    Tzor::Server::SeedChance(seed);
    AllowError("Error getting gifts and news");
    AllowError("No player gfx level setting found"); // on a slow network the settings open before the profile comes
    if (isVeteran && seed % 2 == 1)
        Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD,
                            OneIn(2) ? Tzor::Client::Model::GuildUserStatus::MEMBER
                                     : Tzor::Client::Model::GuildUserStatus::LEADER);
    Start();
}

void Wanderer::Wander(int actions)
{
    static constexpr Action MISHAPS[] = {
        {12, &Wanderer::ChangeNetwork}, {4, &Wanderer::CutSockets},    {4, &Wanderer::Pause},
        {1, &Wanderer::Restart},        {1, &Wanderer::RestartServer},
    };
    while (actionsTaken < actions) {
        for (const int end = std::min(actionsTaken + ACTIONS_BETWEEN_COMPARISONS, actions); actionsTaken < end;) {
            // No mishaps once the screen takes no input: a restart or a new login would hide that it is stuck.
            if (Clock().RealTime() - lastInputTime < 15 && OneIn(30))
                Act(MISHAPS);
            UseTheScreen();
        }
        CalmDown();
    }
}

void Wanderer::UseTheScreen()
{
    static constexpr Action INPUTS[] = {
        {66, &Wanderer::TapTarget},  {16, &Wanderer::DragTarget}, {2, &Wanderer::HoldTarget},
        {7, &Wanderer::TapAnywhere}, {2, &Wanderer::TurnWheel},   {5, &Wanderer::GoBack},
    };
    if (Input::wantsText && OneIn(2))
        TypeSomething();
    else
        Act(INPUTS);
    Linger();
    if (World::Instance().IsQuitting())
        Restart();
}

void Wanderer::Act(std::span<const Action> actions)
{
    int drawn = 0;
    for (const Action& action : actions)
        drawn += action.weight;
    drawn = Below(drawn);
    (this->*std::ranges::find_if(actions, [&](const Action& action) { return (drawn -= action.weight) < 0; })->act)();
}

// Often doesn't wait at all, so that the next action meets the animations and requests of the last one.
void Wanderer::Linger()
{
    static constexpr double SECONDS[] = {0, 0, 0, 0.1, 0.3, 0.3, 0.3, 0.9};
    Pass(SECONDS[Below(std::size(SECONDS))]);
}

// Steps through the seconds in as few frames as possible, to be quick. A frame can't be longer than MAX_FRAME_TIME.
void Wanderer::Pass(double seconds)
{
    for (; seconds > 1e-6 && !World::Instance().IsQuitting(); seconds -= Engine::Clock::MAX_FRAME_TIME)
        Step(std::min(seconds, Engine::Clock::MAX_FRAME_TIME));
}

// Counts and logs an action. Waiting for something to tap doesn't count.
void Wanderer::Note(std::string line)
{
    static const bool isPrinted = NumberFromEnvironment("WANDER_TRACE", 0);
    ++actionsTaken;
    trail.push_back(fmt::format("{:8.2f} {}", Clock().RealTime(), line));
    if (isPrinted)
        fmt::print(stderr, "{}\n", trail.back());
    if (trail.size() > TRAIL_LINES)
        trail.pop_front();
}

std::string Wanderer::Trail() const
{
    std::vector<std::string> open;
    if (const WindowsManager* windows = WindowsManager::Existing())
        for (const WindowController* window : windows->Object().GetAllBelow<WindowController>(Search::ALL))
            open.push_back(window->Object().name);
    return fmt::format("{}\nopen windows: {}", fmt::join(trail, "\n"), fmt::join(open, ", "));
}

glm::vec2 Wanderer::Anywhere()
{
    const glm::ivec2 size = Screen::Size();
    const int x = Below(size.x);
    return {x, Below(size.y)};
}

// The more often a kind of target was touched, the later it is tried. The way into a battle is always tried early.
int Wanderer::Reluctance(const std::string& kind)
{
    constexpr int MOST = 12;
    return kind == "Bottom/Battle" || kind.ends_with("/ConfirmButton") ? 2 : std::min(1 + touches[kind], MOST);
}

// Finds a place that takes input, preferably of a kind that was seldom touched. If there is none, waits a moment.
std::optional<glm::vec2> Wanderer::Aim(std::string_view verb, bool wantsDrag)
{
    std::vector<std::pair<int, SceneObject*>> targets; // tried from the last to the first
    for (SceneObject* target : InputTargets(wantsDrag))
        targets.emplace_back(Below(1000) * Reluctance(KindOf(*target)), target);
    std::ranges::stable_sort(targets, std::greater(), [](const auto& entry) { return entry.first; });

    for (int attempt = 0; attempt < AIM_ATTEMPTS && !targets.empty(); ++attempt) {
        const SceneObject& target = *targets.back().second;
        targets.pop_back();
        const glm::vec2 place = VisiblePixels(target).Center();
        Graphic* hit = EventSystem::HitTest(place);
        if (!hit)
            continue;
        const SceneObject* receiver = ReceiverOf(hit->Object());
        const SceneObject* window = WindowOf(hit->Object());
        if (receiver && receiver->IsBelow(target)) {
            ++touches[KindOf(target)];
            ++visits[window ? window->name : "(no window)"];
            lastInputTime = Clock().RealTime();
            Note(fmt::format("{} {}", verb, PathOf(*receiver)));
            return place;
        }
        // From now on, tries the targets in the front window first or, if a dimmer was hit, those in its layer.
        const SceneObject* front = window ? window : hit->Object().Parent();
        std::stable_partition(targets.begin(), targets.end(),
                              [&](const auto& entry) { return !entry.second->IsBelow(*front); });
    }
    if (wantsDrag)
        return Aim(verb);
    if (Clock().RealTime() - lastInputTime > LONGEST_WAIT_SECONDS)
        GiveUp("the screen takes no input");
    Pass(0.6);
    return std::nullopt;
}

void Wanderer::TapTarget()
{
    if (const auto place = Aim("tap"))
        TapAt(*place);
}

void Wanderer::HoldTarget()
{
    if (const auto place = Aim("hold")) {
        Press(*place);
        Pass(1.3);
        Release();
    }
}

// Drags from a target to anywhere, and lets go without stopping first.
void Wanderer::DragTarget()
{
    const auto from = Aim("drag", true);
    if (!from)
        return;
    const glm::vec2 to = Anywhere();
    Press(*from);
    for (const float share : {0.5f, 1.0f}) {
        Input::Feed({.kind = InputEvent::POINTER_MOVE, .position = glm::mix(*from, to, share)});
        Step(0.1);
    }
    Input::Feed({.kind = InputEvent::POINTER_UP, .position = to});
    Step();
}

void Wanderer::TapAnywhere()
{
    const glm::vec2 place = Anywhere();
    const Graphic* hit = EventSystem::HitTest(place);
    Note(fmt::format("tap by chance {}", hit ? PathOf(hit->Object()) : "nothing"));
    TapAt(place);
}

void Wanderer::TurnWheel()
{
    Note("wheel");
    Input::Feed({.kind = InputEvent::WHEEL, .position = Anywhere(), .wheel = {0, Below(21) - 10}});
    Step();
}

void Wanderer::TypeSomething()
{
    static const std::string TEXTS[] = {
        "Moss", "Fern Folk", "a",         " ",        "12345",        "Grüße, мир",         "🌲🌲",
        "<b>x", "{0} %s {",  "\"\\'; --", "one\ntwo", "ID_TAB_STORE", std::string(400, 'W')};
    const std::string& text = TEXTS[Below(std::size(TEXTS))];
    Note(fmt::format("type {:.20}", text));
    Type(text);
    if (OneIn(4))
        PressKey(Key::BACKSPACE);
    if (OneIn(2))
        PressKey(Key::ENTER);
}

// With no popup open, the back key offers to quit. That is rarely tried, since a new start takes as long as a hundred
// taps.
void Wanderer::GoBack()
{
    if (!(WindowsManager::Existing() && HasPopups()) && !OneIn(8))
        return;
    Note("back");
    PressBack();
}

void Wanderer::ChangeNetwork()
{
    using Tzor::Server::Hostility;
    static const std::pair<const char*, Hostility> NETWORKS[] = {
        {"sound", {}},
        {"slow", {.delayMs = 300, .jitterMs = 1500}},
        {"losing", {.lost = 0.1, .cut = 0.03, .delayMs = 100}},
        {"repeating", {.repeated = 0.5, .jitterMs = 400}},
        {"refusing for a while", {.refused = 0.3, .garbage = 0.05, .delayMs = 100}},
        {"refusing for good",
         {.refused = 0.3, .delayMs = 100, .error = {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 400}}},
    };
    auto [name, hostility] = NETWORKS[Below(std::size(NETWORKS))];
    hostility.seed = random();
    Note(fmt::format("the server is {}", name));
    Server().SetHostility(hostility);
}

void Wanderer::CutSockets()
{
    Note("the socket is cut");
    Server().CutSockets();
}

void Wanderer::Pause()
{
    static constexpr double SECONDS[] = {1, 5, 30, 80, 200, 26 * 3600};
    const double seconds = SECONDS[Below(std::size(SECONDS))];
    Note(fmt::format("pause of {} s", seconds));
    World::Instance().SetPaused(true);
    Clock().Advance(seconds);
    lastInputTime += seconds;
    World::Instance().SetPaused(false);
    Step();
}

void Wanderer::Restart()
{
    Note("restart");
    Start();
}

void Wanderer::RestartServer()
{
    Note("the server stops");
    Server().Stop();
    for (int actions = Below(30); actions > 0; --actions)
        UseTheScreen();
    Note("the server starts");
    if (const std::string failure = Server().Start(); !failure.empty())
        GiveUp(failure);
}

// Plays on, with a server that works well, until the hub is open and the balances were compared. A new player may not
// get that far.
void Wanderer::CalmDown()
{
    Note("calm");
    Server().SetHostility({});
    const double end = Clock().RealTime() + (isVeteran ? WAY_HOME_SECONDS : 10);
    while (!CompareBalances()) {
        if (Clock().RealTime() > end)
            return isVeteran ? GiveUp("no way leads back to the hub") : void();
        if (IsInMenu() && OneIn(2))
            GoBack();
        Pass(0.3);
        if (!IsInTheOpenHub())
            UseTheScreen();
    }
}

bool Wanderer::IsInTheOpenHub() const
{
    return IsInMenu() && Tzor::Client::ClientManager::Instance().User() && Krel::UI::GlobalHudController::Find() &&
           !HasPopups();
}

// False if the hub isn't open, so that nothing was compared.
bool Wanderer::CompareBalances()
{
    const auto& client = Tzor::Client::ClientManager::Instance();
    for (double quiet = 0; IsInTheOpenHub() && quiet < QUIET_SECONDS; Pass(1)) {
        quiet = client.CurrentClient()->HasRequests() || IsLoading() ? 0 : quiet + 1;
        if (Clock().RealTime() - lastInputTime > 2 * LONGEST_WAIT_SECONDS)
            GiveUp("a request never ends, or a loading view stays");
    }
    if (!IsInTheOpenHub())
        return false;
    lastInputTime = Clock().RealTime();

    const auto describe = [](int level, int xp, int soft, int hard) {
        return fmt::format("level {}, {} xp, {} soft, {} hard", level, xp, soft, hard);
    };
    const auto describeStat = [&](const Tzor::Client::Model::UserStat& stat) {
        return describe(stat.level, stat.xp, stat.softCurrency, GetTotalPremiumCurrency(stat));
    };
    std::string shown, owned;
    for (int seconds = 0; seconds < MOST_FLIGHT_SECONDS; ++seconds, Pass(1)) {
        const auto& bar = Krel::UI::GlobalHudController::TopBar()->ShownStats();
        shown = describe(bar.level, bar.xp, bar.softCurrency, bar.hardCurrency);
        EditAccount([&](const Tzor::Server::Account& account) { owned = describeStat(*account.stat); });
        if (shown == owned) {
            ++comparisons;
            return true;
        }
    }
    GiveUp(fmt::format("the top bar shows {}; the client knows {}; the server has {}", shown,
                       describeStat(*client.UserStat()), owned));
}

} // namespace Journeys
