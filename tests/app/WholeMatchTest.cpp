// Runs whole clients against the local server, for faults that only show when everything runs together. To play more
// matches: MATCHES=50 build/bin/app-tests

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/simulation/MatchSetUp.h"
#include "server/GameServer.h"
#include "support/ConsolePlayer.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "json/Json.h"

#include <boost/algorithm/string/replace.hpp>
#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

using namespace Tzor;

namespace {

class WholeMatch : public testing::Test
{
protected:
    static std::unique_ptr<Server::GameServer> StartServer(const std::filesystem::path& store = {})
    {
        // Gives new players matches of half a minute.
        Tzor::Client::Gamedata::Content content = Tzor::Client::Gamedata::LoadContent(SourcePath("content"));
        // Matches the text exactly, spaces included. If the gamedata were written in another form,
        // nothing would be replaced and the matches would keep their regular length.
        boost::replace_all(content.gamedata, R"("gamemode":"REGULAR")", R"("gamemode":"TESTING_1")");
        // The bot waits for a minute, which gives two clients started together the time to be
        // matched with each other.
        auto started = std::make_unique<Server::GameServer>(
            Server::GameServer::Settings{.storeFile = store, .content = std::move(content), .secondsUntilBot = 60});
        // A check that ends the function, such as ASSERT_EQ, can't be used here, since the
        // function returns a value.
        EXPECT_EQ(started->Start(), "");
        return started;
    }

    Trevane::TemporaryFolder folder;
    std::unique_ptr<Server::GameServer> server = StartServer();
};

// How the match of a saved replay ends, in the client's words.
std::string PlayAgain(const std::filesystem::path& file)
{
    const auto gamedata = Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    const auto match =
        Client::Gamedata::CreateReplay(*gamedata, "", Json::Parse<Client::Model::KrelData>(Trevane::ReadFile(file)));
    // RunTick does all the work in the condition and returns false once the match is over.
    while (Client::Gamedata::RunTick(*match))
        ;
    // Has to have the same form as the end that the clients report, because the two texts are
    // compared.
    return fmt::format("tick {}, digest {:016x}", match->TotalTicks(), match->Digest());
}

} // namespace

TEST_F(WholeMatch, BothClientsSeeTheSameBattleOverABadNetwork)
{
    const char* wanted = std::getenv("MATCHES");
    const int matches = wanted ? std::atoi(wanted) : 2;
    constexpr int SIDE_BY_SIDE = 4; // matches; more would make the programs wait for processors
    int played = 0;
    while (played < matches) {
        // Ten matches, for example, are played in rounds of 4, 4 and 2.
        const int now = std::min(SIDE_BY_SIDE, matches - played);
        std::vector<std::unique_ptr<ConsolePlayer>> players;
        // Names go on from round to round: with 4 matches played, the next ones start at player8.
        // So no player returns with the data of an earlier round.
        for (int i = 0; i < 2 * now; ++i)
            players.push_back(std::make_unique<ConsolePlayer>(server->Address(), folder.path,
                                                              fmt::format("player{}", 2 * played + i)));
        // All players have to be in a match before the network gets bad, so that the faults hit
        // battles and not the login.
        for (const auto& player : players)
            ASSERT_TRUE(player->Says("against", 60)) << player->Log();
        // Harms each request only once: if one is lost twice, its player waits for two minutes.
        server->SetHostility({.lost = 0.05, .repeated = 0.05, .delayMs = 150, .jitterMs = 50, .perRequest = 1});
        // Cuts every connection after about 7 and 14 seconds, while the matches of half a minute
        // are still being played.
        for (int cuts = 0; cuts < 2; ++cuts) {
            std::this_thread::sleep_for(std::chrono::seconds(7));
            server->CutSockets();
        }
        std::map<std::string, int> ends;
        for (const auto& player : players) {
            EXPECT_EQ(player->Wait(), 0) << player->Log();
            ++ends[player->End()];
        }
        // Each end must be reported by exactly two clients. A count of 1 means that the two sides
        // of a match saw different battles.
        for (const auto& [end, count] : ends)
            EXPECT_EQ(count, 2) << end;
        // The next round logs in over a good network again.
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
    ConsolePlayer one(server->Address(), folder.path, "one");
    auto other = std::make_unique<ConsolePlayer>(server->Address(), folder.path, "other");
    ASSERT_TRUE(other->Says("plays", 60)) << other->Log();
    other->Kill();
    // The same name and folder make this the same player, started anew after the kill.
    ConsolePlayer again(server->Address(), folder.path, "other");
    ASSERT_TRUE(again.Says("back in the match", 60)) << again.Log();
    server->FailNext("/match/act", {.message = "expired", .statusCode = 420}); // one of the clients has to log in again
    EXPECT_EQ(one.Wait(), 0);
    EXPECT_EQ(again.Wait(), 0);
    EXPECT_NE(again.Log().find("back in the match"), std::string::npos) << again.Log();
    EXPECT_EQ(again.End(), one.End()) << again.Log();
    // Two clients that report nothing would also be equal, so the end must not be empty.
    EXPECT_NE(one.End(), "");
    // The saved replay, simulated here without a server, has to reach the same last tick and
    // digest.
    EXPECT_EQ(PlayAgain(one.ReplayFile()), one.End());
}

TEST_F(WholeMatch, ABattleOutlivesItsServer)
{
    // Has a store file, unlike the fixture's server, so that the match can be taken up again after
    // Stop and Start.
    const auto stored = StartServer(folder.path / "players.db");
    ConsolePlayer one(stored->Address(), folder.path, "one");
    ConsolePlayer other(stored->Address(), folder.path, "other");
    for (const int seconds : {3, 9}) {
        ASSERT_TRUE(one.Says("plays", 60)) << one.Log();
        std::this_thread::sleep_for(std::chrono::seconds(seconds));
        stored->Stop();
        std::this_thread::sleep_for(std::chrono::seconds(1));
        // The clients only know the address they were started with, so the server has to come back
        // at the same one.
        ASSERT_EQ(stored->Start(), "");
    }
    EXPECT_EQ(one.Wait(), 0) << one.Log();
    EXPECT_EQ(other.Wait(), 0) << other.Log();
    EXPECT_EQ(one.End(), other.End()) << one.Log() << other.Log();
    const auto verdicts = stored->Verdicts();
    // One verdict shows that the battle went on as the same match. The check also guards the
    // access to the first element below.
    ASSERT_EQ(verdicts.size(), 1u);
    EXPECT_TRUE(verdicts[0].agreed);
}

TEST_F(WholeMatch, AClientFailsIfItsReplayOrItsResultIsLost)
{
    std::filesystem::create_directory(folder.path / "unsaved.replay"); // so that no file can have this name
    ConsolePlayer unsaved(server->Address(), folder.path, "unsaved");
    ConsolePlayer saved(server->Address(), folder.path, "saved");

    // A server of its own keeps the refusals away from the pair above, which plays at the same
    // time.
    const auto refusing = StartServer();
    // Refuses two requests, one for the result of each client.
    refusing->FailNext("/match/complete", {.message = "refused", .statusCode = 400}, 2);
    ConsolePlayer one(refusing->Address(), folder.path, "one");
    ConsolePlayer other(refusing->Address(), folder.path, "other");

    // The opponent of the client that can't save still ends well: the failure stays with the one
    // it happens to.
    EXPECT_EQ(saved.Wait(), 0) << saved.Log();
    for (const auto& [player, words] : {std::pair{&unsaved, "the replay can't be written"},
                                        {&one, "didn't take the result"},
                                        {&other, "didn't take the result"}}) {
        const int status = player->Wait();
        // Here Wait gives a process status, from which the exit code has to be taken. Elsewhere it
        // is compared with 0, which means a normal end with code 0.
        EXPECT_EQ(WEXITSTATUS(status), 1) << player->Log();
        EXPECT_TRUE(player->HasSaid(words)) << player->Log();
    }
}
