// Whole programs against the local server: what only shows when everything runs.
// More matches on request: MATCHES=50 build/bin/app-tests

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/simulation/MatchSetUp.h"
#include "server/GameServer.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <boost/algorithm/string/replace.hpp>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace Tzor;

namespace {

// A running client, whose lines go to a file.
class Player
{
public:
    Player(const Server::GameServer& server, const std::filesystem::path& folder, const std::string& name)
        : data(folder / name), log(folder / (name + ".log")), replay(folder / (name + ".replay"))
    {
        const std::string address = server.Address() + "/";
        process = fork();
        if (process != 0)
            return;
        const int file = open(log.c_str(), O_CREAT | O_WRONLY | O_APPEND, 0600);
        dup2(file, STDOUT_FILENO);
        dup2(file, STDERR_FILENO);
        execl(BuildPath("bin/vortiglade").c_str(), "vortiglade", "--console", "--server", address.c_str(), "--data",
              data.c_str(), "--replay", replay.c_str(), nullptr);
        _exit(127);
    }
    ~Player() { Kill(); }
    Player(const Player&) = delete;

    void Kill()
    {
        if (process > 0)
            kill(process, SIGKILL);
        Wait();
    }

    // A client that doesn't come to its end within the time of several matches is killed.
    int Wait()
    {
        constexpr int SECONDS = 300;
        int status = -1;
        for (int i = 0; process > 0 && i < SECONDS * 10; ++i) {
            if (waitpid(process, &status, WNOHANG) == process)
                process = 0;
            else
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        if (process > 0)
            Kill();
        return status;
    }

    std::string Log() const { return Trevane::ReadFile(log); }

    bool Says(const std::string& text, int seconds) const
    {
        for (int i = 0; i < seconds * 10; ++i) {
            if (Log().find(text) != std::string::npos)
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        return false;
    }

    const std::filesystem::path& ReplayFile() const { return replay; }

    // The last line that begins so: "tick 901, digest 98481b37b1a05640".
    std::string End() const
    {
        const std::string text = Log();
        const size_t start = text.rfind("tick ");
        return start == std::string::npos ? "" : text.substr(start, text.find('\n', start) - start);
    }

private:
    std::filesystem::path data, log, replay;
    pid_t process = 0;
};

class WholeMatch : public testing::Test
{
protected:
    WholeMatch()
    {
        // Matches of half a minute for new players.
        Tzor::Client::Gamedata::Content content = Tzor::Client::Gamedata::LoadContent(SourcePath("content"));
        boost::replace_all(content.gamedata, R"("gamemode":"REGULAR")", R"("gamemode":"TESTING_1")");
        server = std::make_unique<Server::GameServer>(
            Server::GameServer::Settings{.content = std::move(content), .secondsUntilBot = 60});
        EXPECT_EQ(server->Start(), "");
    }

    Trevane::TemporaryFolder folder;
    std::unique_ptr<Server::GameServer> server;
};

// How the match of a saved replay ends, in the client's words.
std::string PlayAgain(const std::filesystem::path& file)
{
    const auto gamedata = Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    const auto match =
        Client::Gamedata::CreateReplay(*gamedata, "", Json::Parse<Client::Model::KrelData>(Trevane::ReadFile(file)));
    while (Client::Gamedata::RunTick(*match))
        ;
    return fmt::format("tick {}, digest {:016x}", match->TotalTicks(), match->Digest());
}

} // namespace

TEST_F(WholeMatch, BothClientsSeeTheSameBattleOverABadNetwork)
{
    const char* wanted = std::getenv("MATCHES");
    const int matches = wanted ? std::atoi(wanted) : 2;
    constexpr int sideBySide = 4; // matches; more would make the programs wait for processors
    int played = 0;
    while (played < matches) {
        const int now = std::min(sideBySide, matches - played);
        std::vector<std::unique_ptr<Player>> players;
        for (int i = 0; i < 2 * now; ++i)
            players.push_back(std::make_unique<Player>(*server, folder.path, fmt::format("player{}", 2 * played + i)));
        for (const auto& player : players)
            ASSERT_TRUE(player->Says("against", 60)) << player->Log();
        // A request that is lost a second time costs its player two minutes.
        server->SetHostility({.lost = 0.05, .repeated = 0.05, .delayMs = 150, .jitterMs = 50, .perRequest = 1});
        for (int cuts = 0; cuts < 2; ++cuts) {
            std::this_thread::sleep_for(std::chrono::seconds(7));
            server->CutSockets();
        }
        std::map<std::string, int> ends;
        for (const auto& player : players) {
            EXPECT_EQ(player->Wait(), 0) << player->Log();
            ++ends[player->End()];
        }
        for (const auto& [end, count] : ends)
            EXPECT_EQ(count, 2) << end;
        server->SetHostility({});
        played += now;
    }
    const auto verdicts = server->Verdicts();
    EXPECT_EQ(verdicts.size(), static_cast<size_t>(matches));
    for (const Server::Verdict& verdict : verdicts)
        EXPECT_TRUE(verdict.agreed) << verdict.lastTicks[0] << " and " << verdict.lastTicks[1];
}

TEST_F(WholeMatch, AClientThatWasKilledComesBackIntoItsMatch)
{
    Player one(*server, folder.path, "one");
    auto other = std::make_unique<Player>(*server, folder.path, "other");
    ASSERT_TRUE(other->Says("plays", 60)) << other->Log();
    other->Kill();
    Player again(*server, folder.path, "other");
    ASSERT_TRUE(again.Says("back in the match", 60)) << again.Log();
    server->FailNext("/match/act", {.message = "expired", .statusCode = 420}); // one of them has to log in again
    EXPECT_EQ(one.Wait(), 0);
    EXPECT_EQ(again.Wait(), 0);
    EXPECT_NE(again.Log().find("back in the match"), std::string::npos) << again.Log();
    EXPECT_EQ(again.End(), one.End()) << again.Log();
    EXPECT_NE(one.End(), "");
    EXPECT_EQ(PlayAgain(one.ReplayFile()), one.End());
}
