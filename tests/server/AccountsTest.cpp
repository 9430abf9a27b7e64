#include "peers/PlainClient.h"
#include "support/Folders.h"
#include "support/ServerProcess.h"
#include "support/TemporaryFolder.h"

#include "engine/time/Clock.h"
#include "foundation/storage/CompressionHelper.h"
#include "foundation/storage/Digest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <thread>

using namespace Tzor;
using Server::GameServer;

namespace {

const std::string CONTENT = SourcePath("content");

struct AccountsTest : testing::Test
{
    AccountsTest() { EXPECT_EQ(server.Start(), ""); }

    GameServer server{{.contentFolder = CONTENT}};
};

} // namespace

TEST_F(AccountsTest, FirstLoginBringsEverythingAPlayerHas)
{
    PlainClient client(server.Address());
    EXPECT_FALSE(client.Post("/open-analytics", {{"eventType", "start"}}).error);
    client.guestToken = Text(client.Post("/user/guest", boost::json::object()).result.at("token"));
    const auto login = client.LogIn();

    for (const char* part : {"user", "stat", "inventory", "deck", "cards", "gamedata", "ts", "res_id", "headers"})
        EXPECT_TRUE(login.envelope.as_object().contains(part)) << part;
    EXPECT_EQ(login.result.at("daily_rewards"), (1000 + 14) / 15) << "each in gold, until the limit of the day";

    // Every deck can be played: full, of owned cards, with towers and an ability.
    const auto cards = Json::Read<Client::Model::Card>(login.envelope.at("cards"));
    const auto owns = [&](const std::string& id) {
        return std::ranges::any_of(cards.userCards, [&](const auto& card) { return card->id == id; });
    };
    const auto decks = Json::Read<Client::Model::Deck>(login.envelope.at("deck")).userDecks;
    EXPECT_FALSE(decks.empty());
    for (const auto& deck : decks) {
        EXPECT_EQ(deck->cards.size(), 8u);
        EXPECT_EQ(deck->towers.size(), 3u);
        EXPECT_EQ(deck->abilities.size(), 1u);
        for (const auto* list : {&deck->cards, &deck->towers, &deck->abilities})
            for (const std::string& id : *list)
                EXPECT_TRUE(owns(id)) << id;
    }

    // Records that haven't changed aren't sent again.
    const auto heartbeat = client.Get("/user/heartbeat");
    EXPECT_FALSE(heartbeat.envelope.as_object().contains("stat"));
    EXPECT_TRUE(heartbeat.envelope.as_object().contains("gamedata"));
    const auto consent = client.Post("/user/consent");
    EXPECT_EQ(consent.envelope.at("user").at("require_consent"), false);
}

TEST_F(AccountsTest, NoTextOfAClientSpoilsThePlayersFile)
{
    const Trevane::TemporaryFolder folder;
    const GameServer::Settings settings{.storeFile = folder.path / "players.db", .contentFolder = CONTENT};
    {
        GameServer first(settings);
        ASSERT_EQ(first.Start(), "");
        PlainClient client(first);
        EXPECT_TRUE(client.Get("/user/guest?country=%ff").error);
        std::string longText = "x";
        while (longText.size() < 9000)
            longText += "🙂";
        EXPECT_FALSE(client.Post("/user/guest", {{"country", longText}}).error);
    }
    EXPECT_NE(Trevane::ReadFile(settings.storeFile).find("🙂"), std::string::npos);
    EXPECT_EQ(GameServer(settings).Start(), "");
}

TEST_F(AccountsTest, TellsWhyATokenIsRefused)
{
    PlainClient client(server);
    EXPECT_FALSE(client.Post("/user/login/token", boost::json::object()).error);

    client.token = "";
    EXPECT_EQ(client.Get("/user/heartbeat").error->statusCode, 401);
    client.token = "unknown";
    EXPECT_EQ(client.Get("/user/heartbeat").error->statusCode, 420);
    EXPECT_EQ(client.Post("/user/login/token", boost::json::object()).error->statusCode, 401);
    client.guestToken = "unknown";
    EXPECT_EQ(client.LogIn().error->statusCode, 404);

    const auto lost = client.Fetch("GET", "/no/such/path");
    EXPECT_EQ(lost.result_int(), 404u);
    EXPECT_EQ(Json::ParseText(lost.body()).at("error").at("silent"), true);
}

TEST(AccountTokens, ExpireOnTheProgramsClock)
{
    Engine::ManualClock clock;
    GameServer server({.contentFolder = CONTENT});
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    const auto login = client.Post("/user/login/token", {{"_expireTokenMin", 7}});
    client.token = Text(login.envelope.at("headers").at("token"));
    EXPECT_FALSE(client.Get("/user/heartbeat").error);
    clock.Advance(7 * 60);
    EXPECT_EQ(client.Get("/user/heartbeat").error->statusCode, 420);
    EXPECT_EQ(client.Post("/user/login/token", boost::json::object()).error->statusCode, 420);
}

TEST_F(AccountsTest, LogsInByOtherServices)
{
    struct Case
    {
        const char* login;
        const char* link;
        boost::json::object loginBody;
        boost::json::object linkBody;
    };
    const Case cases[] = {
        {"/user/login/play", "/user/link/google", {{"_gpToken", "g1"}}, {{"_gpToken", "g1"}}},
        {"/user/login/facebook", "/user/connect/facebook", {{"facebook", {{"token", "f1"}}}}, {{"token", "f1"}}},
        {"/user/login/gamecenter",
         "/user/link/gamecenter",
         {{"_gcInfo", {{"playerID", "p1"}}}},
         {{"_gcInfo", {{"playerID", "p1"}}}}},
    };
    for (const Case& test : cases) {
        PlainClient guest(server);
        ASSERT_FALSE(guest.Post(test.link, test.linkBody).error) << test.link;
        const auto login = PlainClient(server.Address()).Post(test.login, test.loginBody);
        EXPECT_EQ(Text(login.envelope.at("user").at("_id")), guest.id) << test.login;
        EXPECT_EQ(PlainClient(server).Post(test.link, test.linkBody).error->statusCode, 409) << test.link;
        EXPECT_EQ(PlainClient(server.Address()).Post(test.login, boost::json::object()).error->statusCode, 401);
    }

    PlainClient client(server.Address());
    const Json::Value credentials{{"email", "a@b.example"}, {"password", "secret"}};
    EXPECT_EQ(client.Post("/user/login", credentials).error->statusCode, 401);
    const auto registered = client.Post("/user/register", credentials);
    EXPECT_EQ(client.Post("/user/register", credentials).error->statusCode, 409);
    EXPECT_EQ(client.Post("/user/login", credentials).envelope.at("user").at("_id"), registered.result.at("_id"));
    EXPECT_EQ(client.Post("/user/login", {{"email", "a@b.example"}, {"password", "guess!"}}).error->statusCode, 401);
}

TEST_F(AccountsTest, PasswordGuessesEndSoonAndHoldNobodyUp)
{
    const Json::Value credentials{{"email", "a@b.example"}, {"password", "secret"}};
    const Json::Value guess{{"email", "a@b.example"}, {"password", "guess!"}};
    PlainClient(server.Address()).Post("/user/register", credentials);
    const auto status = [&](const Json::Value& sent, const std::string& sender = "") {
        PlainClient client(server.Address());
        client.sender = sender;
        const auto reply = client.Post("/user/login", sent);
        return reply.error ? reply.error->statusCode : 200;
    };
    EXPECT_EQ(status(guess), 401);
    EXPECT_EQ(status(credentials), 200) << "which forgives the guess";
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(status(guess), 401);
    EXPECT_EQ(status(guess), 429);
    EXPECT_EQ(status(credentials), 429);
    EXPECT_EQ(status(credentials, "127.0.0.2"), 200) << "nobody keeps the owner out";
    int guesses = 11;
    while (guesses < 99 && status(guess, fmt::format("127.0.0.{}", 3 + guesses / 10)) == 401)
        ++guesses;
    EXPECT_EQ(guesses, 50) << "of all senders together";
    EXPECT_EQ(status(credentials, "127.0.0.99"), 429);
    EXPECT_EQ(status(credentials, "127.0.0.2"), 200) << "the owner has been there before";

    std::vector<std::thread> others;
    std::atomic<int> made = 0, refused = 0;
    for (int i = 0; i < 40; ++i)
        others.emplace_back([&, i] {
            const auto reply =
                PlainClient(server.Address())
                    .Post("/user/register", {{"email", fmt::format("{}@b.example", i)}, {"password", "secret"}});
            ++(reply.error ? refused : made);
        });
    for (std::thread& other : others)
        other.join();
    EXPECT_GT(made, 0);
    EXPECT_GT(refused, 0);
    EXPECT_FALSE(PlainClient(server.Address())
                     .Post("/user/register", {{"email", "late@b.example"}, {"password", "secret"}})
                     .error);
}

TEST_F(AccountsTest, EachVeteranHasAProperNameOfTheirOwn)
{
    std::set<std::string> names;
    for (const char* token : {"first", "second", "third"}) {
        names.insert(server.AddVeteran(token));
        EXPECT_EQ(server.AddVeteran(token), "") << "they are there already";
        PlainClient client(server.Address());
        client.guestToken = token;
        const std::string name = Text(client.LogIn().envelope.at("user").at("nickname"));
        EXPECT_TRUE(names.contains(name)) << name;
        EXPECT_FALSE(client.Post("/user/set-nickname", {{"nickname", name}}).error) << name;
    }
    EXPECT_EQ(names.size(), 3u);
}

TEST(AccountStore, TakesAVeteransTokenFromAFileThatAnEditorHasWritten)
{
    const Trevane::TemporaryFolder folder;
    const auto file = folder.path / "token";
    Trevane::WriteFile(file, "the-veteran\r\n");
    ServerProcess server(folder.path, {"--veteran", file});
    PlainClient client(server.Address());
    client.guestToken = "the-veteran";
    EXPECT_FALSE(client.LogIn().error);
}

TEST(AccountStore, KnowsPlayersWhoReturn)
{
    const Trevane::TemporaryFolder folder;
    const auto file = folder.path / "players.db";
    const GameServer::Settings settings{.storeFile = file, .contentFolder = CONTENT};
    std::string token, guestToken;
    {
        GameServer server(settings);
        ASSERT_EQ(server.Start(), "");
        PlainClient client(server);
        const auto newcomer = client.Post("/user/login/token", boost::json::object()).envelope.at("user");
        EXPECT_THAT(std::string(newcomer.at("nickname").as_string()), testing::MatchesRegex("Guest[0-9]+"));
        EXPECT_FALSE(client.Post("/user/set-nickname", {{"nickname", "Ünal"}}).error);
        token = client.token;
        guestToken = client.guestToken;
    }
    {
        GameServer server(settings);
        ASSERT_EQ(server.Start(), "");
        PlainClient client(server.Address());
        client.token = token;
        EXPECT_EQ(client.Post("/user/login/token", boost::json::object()).envelope.at("user").at("nickname"), "Ünal");
        client.guestToken = guestToken;
        EXPECT_EQ(client.LogIn().envelope.at("user").at("nickname"), "Ünal");
    }
    // A file that can't be read isn't overwritten.
    std::filesystem::resize_file(file, 100);
    EXPECT_NE(GameServer(settings).Start(), "");
    EXPECT_EQ(std::filesystem::file_size(file), 100u);
}

TEST_F(AccountsTest, ServesTheGameDataThatLoginsName)
{
    PlainClient client(server);
    const auto servers = client.Fetch("GET", "/servers/android/v3.0.1.json");
    EXPECT_EQ(Text(Json::ParseText(servers.body()).at("server")), server.Address());
    EXPECT_EQ(Text(Json::ParseText(client.Fetch("GET", "/production.json").body()).at("default")), server.Address());

    const auto descriptor = Json::Read<Client::ResponseGameData>(client.Get("/user/heartbeat").envelope.at("gamedata"));
    ASSERT_TRUE(descriptor.url.starts_with(server.Address()));
    const std::string path = descriptor.url.substr(server.Address().size());
    const auto packed = client.Fetch("GET", path);
    EXPECT_EQ(packed["Content-Type"], "application/x-gzip");
    EXPECT_EQ(packed.count("Content-Encoding"), 0u);
    const auto document = Trevane::CompressionHelper::DecompressString(packed.body());
    EXPECT_EQ(Trevane::Md5(document.value()), descriptor.hash);

    // A new version of the game data has its own address, and the old version stays available.
    const std::string gamedata = R"({"constant":{"pk":"id","items":[]}})";
    EXPECT_EQ(server.Publish({.gamedata = gamedata, .languages = {{"de", "{}"}}}), "");
    const auto next = Json::Read<Client::ResponseGameData>(client.Get("/user/heartbeat").envelope.at("gamedata"));
    EXPECT_NE(next.version, descriptor.version);
    EXPECT_NE(next.url, descriptor.url);
    EXPECT_EQ(client.Fetch("GET", path).result_int(), 200u);
    const std::string language =
        next.url.substr(server.Address().size(), next.url.rfind('/') - server.Address().size());
    EXPECT_EQ(client.Fetch("GET", language + "/loc_de.json.gzip").result_int(), 200u);
    EXPECT_EQ(client.Fetch("GET", "/gamedata/../../etc/passwd").result_int(), 404u);

    // What can't be read changes nothing.
    EXPECT_NE(server.Publish({.gamedata = "{"}), "");
    EXPECT_NE(
        server.Publish({.gamedata = R"({"constant":{"pk":"id","items":[{"id":"a"}]}})", .languages = {{"de", "{"}}}),
        "");
    EXPECT_EQ(Json::Read<Client::ResponseGameData>(client.Get("/user/heartbeat").envelope.at("gamedata")).url,
              next.url);
}
