#pragma once
// Plays the real client against the real local server, on a replaced clock and without a window:
//
//     TEST(Shop, BuysAChest)
//     {
//         TestPlayer player;
//         player.StartInMenu();                   // as the veteran
//         player.Tap("ID_TAB_STORE");
//         player.Tap("ChestCell/Buy");
//         player.WaitFor("ChestOpening");
//         player.Picture("shop-chest");           // build/screens/shop-chest.png
//     }
//
// What is on the screen is named by an object's name or the end of its path (one * stands for any letters), by the key
// of a label's text, or by that text. If several match, an action takes the last one drawn that a finger can reach.
//
// Each action waits by itself until its target is there, stands still and isn't covered. If that doesn't happen, the
// journey ends with a failure and build/screens/failed-TEST.png. It also fails on every error in the log. Each tap and
// picture also checks for raw text keys, missing glyphs, and texts that don't fit, are tiny or run together. One
// player at a time.

#include "app/Game.h"
#include "engine/device/Input.h"
#include "engine/time/Clock.h"
#include "graphics/driver/HeadlessContext.h"
#include "server/GameServer.h"
#include "support/TemporaryFolder.h"

namespace Journeys {

struct PlayerOptions
{
    bool veteran = true; // the player of server/sample/Veteran.h; else a new one, who is asked for consent
    std::string language = "en";
    glm::ivec2 screen{450, 975};
    Tzor::Server::GameServer::Settings server{}; // by default with the game's own content
    bool inhabited = true;                       // by the players and guilds of server/sample/SampleWorld.h
    bool draws = true;                           // else there is no graphics driver, and no picture is taken
};

// The given devices, and then a narrow phone for each of the game's languages that none of them speaks. Those phones
// draw nothing, which is quick: on them a journey only checks that the texts are there and fit.
std::vector<PlayerOptions> AndOtherLanguages(std::vector<PlayerOptions> devices);

class TestPlayer
{
public:
    static const double FRAME_SECONDS;     // a 30th, unless the environment variable FPS sets another rate
    static constexpr double PATIENCE = 30; // seconds on the replaced clock

    // Starts the server only, so that a test can prepare it.
    explicit TestPlayer(PlayerOptions options = {});
    ~TestPlayer();

    Tzor::Server::GameServer& Server() { return server; }
    Engine::ManualClock& Clock() { return clock; }
    // Fails for a new player before the first login, which makes the account.
    void EditAccount(const std::function<void(Tzor::Server::Account&)>& change);

    // These start and end the program, each time with the same installation.
    void Start();
    void StartInMenu();
    void WaitForOpenHub(); // and closes the popups that greet the player: the daily reward, the news
    void Quit();
    bool IsInMenu() const; // with nothing fading or loading

    void Step(double seconds = FRAME_SECONDS); // one frame
    void Wait(double seconds);
    void WaitUntil(const std::function<bool()>& condition, std::string_view what, double seconds = PATIENCE);
    Engine::SceneObject& WaitFor(std::string_view what, double seconds = PATIENCE);
    void WaitUntilGone(std::string_view what, double seconds = PATIENCE);

    // These look at the current frame and don't wait. An object counts as seen even if a popup covers it.
    std::vector<Engine::SceneObject*> FindAll(std::string_view what) const; // in the order of drawing
    Engine::SceneObject* Find(std::string_view what) const;
    bool Sees(std::string_view what) const { return Find(what); }
    bool CanTap(std::string_view what) const;
    std::string TextOf(std::string_view what); // of all labels on and below it, with a blank between them
    int OpenAlerts() const;                    // includes those below another

    // Positions are in pixels from the bottom left, distances in canvas units with y upwards.
    void Tap(std::string_view what);
    void Tap(Engine::SceneObject& object);
    void TapAt(glm::vec2 pixel);
    void Drag(std::string_view what, glm::vec2 distance); // and lets go without swing
    void DragBetween(glm::vec2 from, glm::vec2 to);
    void ScrollTo(std::string_view what, std::string_view list, glm::vec2 step = {0, 150}); // until it can be tapped
    glm::vec2 PlaceOf(std::string_view what);

    // The parts of a gesture, for looking at what happens in between.
    void Press(glm::vec2 pixel);
    void MoveTo(glm::vec2 pixel);
    void Release();

    void Type(std::string text); // into the field that has the focus
    void PressKey(Engine::Key key);
    void PressBack() { PressKey(Engine::Key::ESCAPE); }

    // Takes the picture after `delay` seconds, in which intros can end.
    void Picture(const std::string& name, double delay = 0.5);

    // Errors in the log that contain this are expected from now on.
    void AllowError(std::string part);

protected:
    [[noreturn]] void GiveUp(const std::string& reason);

private:
    Engine::SceneObject& Reach(const std::function<std::vector<Engine::SceneObject*>()>& candidates,
                               std::string_view what);
    void WaitForOtherThreads();
    void CheckLog();
    void CheckTexts();

    PlayerOptions options;
    Tzor::Trevane::TemporaryFolder folder;
    Engine::ManualClock clock;
    std::optional<Engine::HeadlessContext> context;
    Tzor::Server::GameServer server;
    std::optional<Tzor::Trevane::Game> game;
    glm::vec2 finger{0};

    Engine::LogSink previousSink;
    std::mutex logLock;
    std::vector<std::string> errors; // guarded by logLock
    std::vector<std::string> allowedErrors;
    std::set<std::string> complaints; // the faults reported so far, so that none is reported twice
};

// Waits for a chest to be opened, and taps until it is empty.
void TapThroughChest(TestPlayer& player);

// Waits until the store has looked at its offers anew, as it does within a second after a refused purchase, and within
// three after midnight. It then asks for their prices, and for a moment nothing takes input.
void WaitForNewOffers(TestPlayer& player);

} // namespace Journeys
