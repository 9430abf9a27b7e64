// The client without a screen at a server of another maker (tests/net/socketio/game.js), which shows where the client
// relies on more than the protocol.

#include "../net/transport/SocketIoPeer.h"
#include "app/Core.h"
#include "app/console/ConsoleGame.h"
#include "data/gamedata/LoadContent.h"
#include "data/player/SelectedDeck.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "net/match/MatchSearch.h"
#include "net/transport/NetworkThread.h"
#include "net/transport/ReadyWork.h"
#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <gtest/gtest.h>

using namespace Tzor;
using Client::ClientManager;

namespace {

// A console game that collects alerts in a text, so that a test can require that there were none.
struct WatchedGame : Krel::ConsoleGame
{
    std::string alerts; // the errors that the player was told of
    void ShowAlert(const Client::ClientAlert& alert) override { alerts += alert.message + " "; }
};

class ForeignServer : public testing::Test
{
protected:
    static constexpr double FRAME_SECONDS = 0.1;
    static constexpr double PATIENCE = 120; // seconds on the replaced clock; a battle lasts half a minute

    ForeignServer()
    {
        const auto gamedata = folder.path / "gamedata.json";
        Trevane::WriteFile(gamedata, Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
        // The path is written as JSON text, which is also a valid JavaScript string with its
        // quotes and escapes. The gamedata file has to exist before this, as the server is given
        // its path.
        peer.Run(fmt::format("game = require({})(io, server, '{}')",
                             Json::ToText(Json::Value(SourcePath("tests/net/socketio/game.js"))), gamedata.string()));
    }

    ~ForeignServer() override { Quit(); }

    void Quit()
    {
        // Does nothing if no program runs, so Start and the destructor can both call it at any
        // time.
        if (core)
            core->world.Quit();
        core.reset();
    }

    // Starts the program, each time with the same installation.
    WatchedGame& Start()
    {
        // The old program has to be gone before the next one opens the same data folder.
        Quit();
        core.emplace(Trevane::Core::Settings{
            .dataFolder = folder.path,
            .offlineTexts = SourcePath("content/offline"),
            .addresses = {.contentNetwork = peer.Address() + "/", .defaultServer = peer.Address()}});
        return core->world.Create("ConsoleGame").Add<WatchedGame>();
    }

    // Before each frame, downloads are read and messages arrive in both directions. Otherwise the clock would run ahead
    // of the other threads and of the server.
    void Frame()
    {
        core->Downloads().AwaitWorker();
        boost::asio::io_context& network = ClientManager::Instance().Network().Context();
        Client::AwaitReadyWork(network);
        // Gives the server the client's time, in whole milliseconds, so that both agree on when a
        // match began and how far it is.
        peer.Run(fmt::format("game.now = {:.0f}", clock.UtcTime() * 1000));
        Client::AwaitReadyWork(network);
        clock.Advance(FRAME_SECONDS);
        core->world.Step();
    }

    template <class Condition> bool Await(const Condition& condition)
    {
        // The condition is tested before the first frame and again after each one, ahead of the
        // time limit. With frames of 0.1 seconds, the wait gives up after about 1200 of them.
        for (const double end = clock.RealTime() + PATIENCE; !condition(); Frame())
            if (clock.RealTime() > end)
                return false;
        return true;
    }

    void FightToTheEnd()
    {
        // Start ends a program that still runs, so a battle left open by the test goes on in a new
        // one. The server must have received exactly one result in the end, also after such a
        // restart.
        WatchedGame& game = Start();
        game.Begin();
        EXPECT_TRUE(Await([&] { return game.ExitCode().has_value(); }));
        EXPECT_EQ(game.ExitCode(), 0);
        EXPECT_EQ(game.alerts, "");
        EXPECT_TRUE(IsTrue("game.results.length === 1"));
    }

    bool IsTrue(const std::string& expression) { return peer.Evaluate(expression) == true; }

    const Trevane::TemporaryFolder folder;
    SocketIoPeer peer;
    Engine::ManualClock clock;
    // Declared last and therefore destroyed first, while the clock, the server and the folder that
    // it uses still exist.
    std::optional<Trevane::Core> core;
};

} // namespace

TEST_F(ForeignServer, ANewPlayerCanFightTheBotAlsoAfterARestart)
{
    Start().Begin();
    // Existing is asked first, because there is no battle to take ticks from until the match has
    // begun. After 300 ticks the program is ended in the middle of the battle.
    ASSERT_TRUE(
        Await([] { return Krel::KrelGame::Existing() && Krel::KrelGame::Instance().Simulation().TotalTicks() > 300; }));
    FightToTheEnd();
}

TEST_F(ForeignServer, ARankedBattleBeginsAndEnds)
{
    peer.Run("game.opponent = 'rival'");
    FightToTheEnd();
    EXPECT_TRUE(IsTrue("game.match.plays.filter((play) => play.tick < 300).length > 2")) << "it begins at once";
}

TEST_F(ForeignServer, ASearchIsOverIfItIsCancelledBeforeItsAnswer)
{
    // Without an opponent the server can't answer the search with a match, so only the cancelling
    // can end it.
    peer.Run("game.opponent = null");
    const WatchedGame& game = Start();
    ClientManager::Instance().Connect();
    ASSERT_TRUE(Await([] { return ClientManager::Instance().IsClientReady(); }));
    auto& search = ClientManager::Instance().Get<Client::MatchSearch>();
    search.SendMatchRequest(Krel::MatchRequestForSelectedDeck(), [](const auto&, const auto&) {});
    // No frame runs between the two requests, so the cancelling is sent before an answer to the
    // search can be handled.
    search.SendMatchRequestCancel([](const auto&) {});
    EXPECT_TRUE(Await([&] { return IsTrue("game.searches === 1 && !game.search"); }));
    EXPECT_EQ(game.alerts, "");
}
