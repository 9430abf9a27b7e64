// The stored world outlives the server, however the server ends.
//
// To kill it more often, after a larger change: KILLS=200 build/bin/server-tests --gtest_filter='*Killed*'

#include "peers/PlainClient.h"
#include "support/Folders.h"
#include "support/ServerProcess.h"
#include "support/TemporaryFolder.h"

#include "data/store/ReceiptFormats.h"
#include "engine/time/Clock.h"
#include "foundation/storage/Digest.h"
#include "foundation/text/Base64.h"
#include "model/guild/Guild.h"
#include "model/match/MatchComplete.h"
#include "model/match/MatchHistory.h"
#include "server/sample/SampleWorld.h"

#include <boost/system/system_error.hpp>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

using namespace Tzor;
using Client::Model::MatchInfo;
using Server::GameServer;
using testing::HasSubstr;

namespace {

// Gives each test a folder of its own with the path of a database in it. The tests start servers
// on that file, end them in some way and look at what the next one finds.
struct StoredWorld : testing::Test
{
    GameServer::Settings Settings() const
    {
        // Saving at intervals is put off for some thirty years, so it can't hide that a request or
        // an orderly end has failed to write something.
        return {.storeFile = file, .saveSeconds = 1e9, .contentFolder = SourcePath("content")};
    }

    // Overwrites this text in the file, as a fault of the disk could.
    void Damage(const std::string& text, const std::string& damaged) const
    {
        std::string bytes = Trevane::ReadFile(file);
        // Only the first occurrence is damaged. The server must have ended before, or it could
        // write over the damage.
        const size_t at = bytes.find(text);
        ASSERT_NE(at, std::string::npos) << text;
        // Replaces as many bytes as the new text has, so the file keeps its size: "x" written over
        // "abcdef" leaves "xbcdef".
        Trevane::WriteFile(file, bytes.replace(at, damaged.size(), damaged));
    }

    const Trevane::TemporaryFolder folder;
    // Initialized from the folder, which therefore has to be declared first.
    const std::filesystem::path file = folder.path / "players.db";
};

// A player who buys for real money and plays matches until the server is gone. Remembers what the server has confirmed.
class Customer
{
public:
    // Runs in a thread of its own and ends only when the connection breaks. An order or match is
    // noted after its answer has arrived, so what was cut off halfway is never demanded later.
    void Play(const std::string& server)
    {
        PlainClient client(server);
        try {
            client.SignUp();
            // Kept at once: with the token the account can be found again even if the server dies
            // before the first purchase.
            token = client.guestToken;
            // The key for signing test receipts comes scrambled with the answer to the login.
            billingKey =
                Client::Model::UnscrambleBillingKey(Text(client.LogIn().envelope.at("headers").at("android-key")));
            // Has no end of its own. The exception of a broken connection leaves the loop.
            for (int round = 0;; ++round) {
                const std::string order = fmt::format("order-{}", round);
                if (!client.Post("/products/buy", Purchase(order)).error)
                    orders.push_back(order);
                if (const std::string match = PlayMatch(client); !match.empty())
                    matches.push_back(match);
            }
        } catch (const boost::system::system_error&) {
            // The server has died.
        }
    }

    void FindEverything(const std::string& server) const
    {
        // The server died before signing up was done, so there is nothing that it could have lost.
        if (token.empty())
            return;
        PlainClient client(server);
        client.guestToken = token;
        const auto login = client.LogIn();
        ASSERT_FALSE(login.error) << "the account is missing";
        const auto history = Json::Read<Client::Model::GetUserReplaysResponse>(client.Get("/match/history").result);
        // Goes back from the newest match: with 25 of them it looks for the indexes 24 to 5. Each
        // has to be there exactly once, neither lost nor doubled.
        for (size_t i = 0; i < std::min<size_t>(matches.size(), 20); ++i) // the server drops older matches
            EXPECT_EQ(std::ranges::count(history.matches, matches[matches.size() - 1 - i], &MatchInfo::matchId), 1);
        for (const std::string& order : orders) {
            // Sends the same order again. Either a silent error or an answer with the same receipt
            // id is accepted.
            const auto again = client.Post("/products/buy", Purchase(order));
            EXPECT_TRUE(again.error ? again.error->silent : Text(again.result.at("receipt_id")) == order)
                << order << " is missing";
        }
    }

    // Counts pairs: five orders and three matches give 3. It stays zero until both kinds have been
    // confirmed, which keeps the test below going.
    size_t Acknowledged() const { return std::min(orders.size(), matches.size()); } // of each kind

private:
    // Builds the same purchase for the same order number, so FindEverything can repeat what Play
    // has sent.
    Json::Value Purchase(const std::string& order) const
    {
        const Client::Model::AndroidReceipt purchase{.orderId = order, .productId = "vortiglade.dew_handful.99"};
        return {{"productId", "hc_handful"},
                {"receipt", Trevane::ToBase64(Client::Model::SignTestPurchase(purchase, billingKey))}};
    }

    // Plays a match for training, which may end at once. Returns its id if the server has taken the result.
    static std::string PlayMatch(PlainClient& client)
    {
        const auto deck = Json::Read<Client::Model::Deck>(client.Get("/user/decks").result).userDecks.at(0);
        boost::json::array cards;
        for (const std::string& id : deck->cards)
            cards.push_back(boost::json::object{{"id", id}});
        // Goes over the socket, as the match that is found is announced by a push.
        client.Emit("/match/request/train", {{"cards", cards}});
        const auto found = client.Await("matchFound");
        // Confirms the push by its id before the match is completed.
        client.Emit("/user/ack", {{"_msg_id_", found.id}});
        const std::string match = Text(found.payload.at("match_id"));
        // The hash covers the match id, the result, the stars and the cards, in this order and
        // without separators: for a match "m" that is "m13{}". Whoever changes one of these fields
        // has to change the hashed text too.
        return client.Emit("/match/complete", {{"match_id", match},
                                               {"result", 1},
                                               {"stars", 3},
                                               {"cards", boost::json::object()},
                                               {"req_hash", Trevane::Sha256(match + "13{}")}})
                       .error
                   ? ""
                   : match;
    }

    // Written by the customer's thread and read only after that thread has been joined, so no lock
    // is needed.
    std::string token, billingKey;
    std::vector<std::string> orders;
    std::vector<std::string> matches;
};

} // namespace

TEST_F(StoredWorld, HasAllThatWasPaidAndWonWhenTheServerIsKilled)
{
    // The environment can ask for more kills than the usual six.
    const char* wanted = std::getenv("KILLS");
    std::mt19937 random(std::random_device{}());
    size_t acknowledged = 0;
    // A slow machine may need more kills until one comes after the first purchase and match.
    for (int kill = wanted ? std::atoi(wanted) : 6; (kill > 0 || acknowledged == 0) && !HasFailure(); --kill) {
        // Three at a time, so that the kill can hit requests that are handled side by side. The
        // threads refer to the elements, so the vector must not grow while they run.
        std::vector<Customer> customers(3);
        {
            // The inner block ends this process and its threads before the next server opens the
            // same file.
            ServerProcess server(folder.path, {"--store", file, "--world", "empty"});
            ASSERT_NE(server.Address(), "") << server.Errors();
            std::vector<std::thread> threads;
            for (Customer& customer : customers)
                threads.emplace_back([&] { customer.Play(server.Address()); });
            // Up to 0.4 seconds, so the kill comes at a different point each time: during the
            // start of the customers, a purchase or a match.
            std::this_thread::sleep_for(std::chrono::microseconds(random() % 400'000));
            server.End(SIGKILL);
            // The customers stop by themselves once the connection is gone.
            for (std::thread& thread : threads)
                thread.join();
        }
        // The store is kept from kill to kill, so later rounds also start from a file that has
        // survived earlier ones.
        ServerProcess server(folder.path, {"--store", file, "--world", "empty"});
        ASSERT_NE(server.Address(), "") << server.Errors();
        for (const Customer& customer : customers) {
            customer.FindEverything(server.Address());
            acknowledged += customer.Acknowledged();
        }
        // This server is asked to end in an orderly way, and has to report success.
        EXPECT_EQ(server.End(), 0);
    }
    RecordProperty("acknowledged", static_cast<int>(acknowledged));
}

TEST_F(StoredWorld, KnowsWhoIsInAGuildAlsoIfTheServerIsKilledAtOnce)
{
    // One way in which a player's guild changes. The function makes its preparations, sends the
    // request named by the path last and returns its answer; guildThen is the guild's name that
    // the player must have after the kill, or empty for none.
    struct Case
    {
        const char* path; // of the last request before the server is killed
        std::function<PlainClient::Reply(PlainClient& leader, PlainClient& player, const Json::Value& guild)> change;
        std::string guildThen = "Fern";
    };
    // Shared by cases that need a member first.
    const auto join = [](auto&, PlainClient& player, const Json::Value& guild) {
        return player.Post("/guild/join", {{"guild", guild}});
    };
    const Case cases[] = {
        {"/guild/join", join},
        {"/guild",
         [](auto&, PlainClient& player, const auto&) {
             player.Post("/products/essence", {{"qty", 500}});
             return player.Post("/guild", {{"name", "Moss"}});
         },
         "Moss"},
        {"/gifts/reply-to-guild-invite",
         [](PlainClient& leader, PlainClient& player, const auto&) {
             leader.Post("/guild/invite-user", {{"nickname", player.id}});
             // The letter's id is known only from the push that announces it.
             const Json::Value uid = player.Await("giftReceived").payload.at("_uid");
             return player.Post("/gifts/reply-to-guild-invite", {{"accept", true}, {"gift_uid", uid}});
         }},
        {"/guild/approve",
         [&](PlainClient& leader, PlainClient& player, const Json::Value& guild) {
             // Makes the guild one that has to be asked, so the join that follows is only an
             // application.
             leader.Post("/guild/update", {{"g_type", int(Client::Model::GuildTypes::ASK_TO_JOIN)}});
             join(leader, player, guild);
             // The leader learns the application's id from the message in the guild's chat, and
             // names it in the approval.
             const Json::Value application = leader.Await("/chat/message-received").payload.at("_t");
             return leader.Post("/guild/approve", {{"messageId", application}});
         }},
        {"/guild/leave",
         [&](PlainClient& leader, PlainClient& player, const Json::Value& guild) {
             join(leader, player, guild);
             return player.Post("/guild/leave");
         },
         ""},
        {"/guild/kick",
         [&](PlainClient& leader, PlainClient& player, const Json::Value& guild) {
             join(leader, player, guild);
             // The leader sends the request, but it is the player's account that has to have
             // changed.
             return leader.Post("/guild/kick", {{"targetId", player.id}});
         },
         ""},
    };
    for (const Case& test : cases) {
        // A new world for each case, so that the guilds and players of one can't meet those of
        // another.
        const Trevane::TemporaryFolder fresh;
        const std::filesystem::path stored = fresh.path / "players.db";
        std::string token;
        {
            ServerProcess server(folder.path, {"--store", stored, "--world", "empty"});
            PlainClient leader(server.Address()), player(server.Address());
            leader.SignUp();
            player.SignUp();
            // Copied because the clients go out of scope together with the killed server.
            token = player.guestToken;
            leader.Post("/products/essence", {{"qty", 500}});
            const Json::Value guild = leader.Post("/guild", {{"name", "Fern"}}).result.at("guild").at("_id");
            ASSERT_FALSE(test.change(leader, player, guild).error) << test.path;
            // Follows the answer directly, so whatever the request has changed must have been
            // written before it was answered.
            server.End(SIGKILL);
        }
        ServerProcess server(folder.path, {"--store", stored});
        PlainClient player(server.Address());
        player.guestToken = token;
        // Asks as the player would: the guild's name in the login has to agree with the last
        // confirmed change.
        EXPECT_EQ(Text(player.LogIn().envelope.at("stat").at("guild_name")), test.guildThen) << test.path;
    }
}

// By these requests players pay or win something, and a crash right after the answer mustn't undo it.
constexpr const char* PAID_AND_WON[] = {"/achievements/claim",
                                        "/achievements/guild-claim",
                                        "/fte/choose-card",
                                        "/gifts/claim",
                                        "/guild/donation/send",
                                        "/inventory/sell",
                                        "/products/buy",
                                        "/products/buy/stickers",
                                        "/products/chest/timer/buy",
                                        "/products/essence",
                                        "/products/prism/item/buy",
                                        "/products/prism/refresh",
                                        "/products/star-chest/claim",
                                        "/products/subscription/claim",
                                        "/products/timer/start",
                                        "/products/video-ad/ready",
                                        "/stamp-event/claim",
                                        "/tournament/claim",
                                        "/tournament/claim-one-time-reward",
                                        "/tournament/draft-card",
                                        "/tournament/join",
                                        "/user/checkDailyRewards"};

TEST_F(StoredWorld, RefusesAndUndoesPurchasesWhileTheDiskIsFull)
{
    ServerProcess server(folder.path, {"--store", file, "--world", "empty"});
    PlainClient client(server.Address());
    client.SignUp();
    const auto gold = [&] { return client.Get("/stats").result.at("soft").as_int64(); };
    // A card from the first deck, which the player therefore owns and can pay to improve.
    const Json::Value card{
        {"id", Json::Read<Client::Model::Deck>(client.Get("/user/decks").result).userDecks[0]->cards[0]}};
    const int64_t before = gold();

    constexpr rlim_t FULL = 1000; // bytes in a file: too few for the database, but enough for the error messages
    // The limit makes the running process fail to write, without filling a real disk.
    server.LimitFiles(FULL);
    EXPECT_EQ(client.Post("/user/cards/level-up", card).error->statusCode, 503);
    EXPECT_EQ(client.Post("/user/guest", boost::json::object()).error->statusCode, 503);
    // The refused purchase must be undone in memory as well, or the player would have paid for
    // nothing.
    EXPECT_EQ(gold(), before);
    EXPECT_FALSE(client.Post("/user/set-nickname", {{"nickname", "Ada"}}).error) << "what can wait goes on";
    // An empty body is enough: the refusal has to come before any complaint about the contents, so
    // no path needs valid arguments here.
    for (const char* path : PAID_AND_WON)
        EXPECT_EQ(client.Post(path, boost::json::object()).error->statusCode, 503) << path;

    // The server recovers without a restart as soon as it can write again.
    server.LimitFiles(RLIM_INFINITY);
    EXPECT_FALSE(client.Post("/user/cards/level-up", card).error);
    EXPECT_LT(gold(), before);

    // The new name is confirmed but not written at once. With the disk full again before the end,
    // the server can't save it any more, and has to say so and return 1.
    EXPECT_FALSE(client.Post("/user/set-nickname", {{"nickname", "Bob"}}).error);
    server.LimitFiles(FULL);
    EXPECT_EQ(server.End(), 1);
    EXPECT_THAT(server.Errors(), HasSubstr("lost"));
    ServerProcess later(folder.path, {"--store", file});
    PlainClient again(later.Address());
    again.guestToken = client.guestToken;
    // The earlier name was written while there was room. The file still holds that last good
    // state.
    EXPECT_EQ(again.LogIn().envelope.at("user").at("nickname"), "Ada");
}

TEST_F(StoredWorld, CarriesARepeatedRequestOutOnceAlsoAfterARestart)
{
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    // Takes the first gift of a new player's mailbox.
    const Json::Value gift{{"gift_uid", client.Get("/gifts").result.at("gifts").at(0).at("_uid")}};
    const PlainClient::Headers id{{"tzor-req-id", "1"}};
    const auto first = client.Post("/gifts/claim", gift, id);
    ASSERT_FALSE(first.error);
    // Stopping in between means that the answer can't come from memory and has to be in the file.
    ASSERT_EQ(server.Stop(), "");
    ASSERT_EQ(server.Start(), "");
    const auto again = client.Post("/gifts/claim", gift, id);
    EXPECT_EQ(again.envelope.at("res_id"), first.envelope.at("res_id"));
    // The whole answer has to be the same, the amounts included. A second claim would have failed,
    // as the gift is gone.
    EXPECT_EQ(again.result, first.result);
    EXPECT_EQ(again.envelope.at("stat"), first.envelope.at("stat"));
}

TEST_F(StoredWorld, RemembersWhoHasTakenTheTutorialsCard)
{
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server), veteran(server);
    const auto choose = [](PlainClient& player, const char* card) {
        return !player.Post("/fte/choose-card", {{"card_id", card}}).error;
    };
    boost::json::array invented;
    // Fills the list of tutorial steps with a thousand made-up entries. The server must remember
    // the chosen card nevertheless.
    for (int step = 0; step < 1000; ++step)
        invented.emplace_back(std::to_string(step));
    client.Post("/fte/batchUpdateFte", {{"fte_list", invented}});
    server.Edit(veteran.id, [](Server::Account& account) {
        account.settings.fte->push_back("chosen_card"); // as older servers noted it
    });
    EXPECT_TRUE(choose(client, "card_bogleech"));
    EXPECT_TRUE(choose(client, "card_bogleech")) << "the answer may have been lost";
    // The first round asks the running server, the second one the server that has been started
    // again at the end of the first.
    for (const bool isRestarted : {false, true}) {
        EXPECT_FALSE(choose(client, "card_fenlurker")) << isRestarted;
        EXPECT_FALSE(choose(veteran, "card_fenlurker")) << isRestarted;
        // Start is called without a Stop before it, and here has the effect of a restart.
        ASSERT_EQ(server.Start(), "");
    }
    server.Edit(client.id, [](const Server::Account& account) {
        EXPECT_EQ(account.cards->userCards.back()->id, "card_bogleech");
        // Chosen twice, but given once.
        EXPECT_EQ(account.cards->userCards.back()->accumulated, 1);
    });
}

TEST_F(StoredWorld, BelongsToOneServer)
{
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    // The first server still runs in the same process, so the claim on the file has to hold there
    // too.
    EXPECT_THAT(GameServer(Settings()).Start(), HasSubstr("another server"));
    const std::string link = folder.path / "link.db";
    // Another path to the same file, used by another process. The file itself has to be
    // recognized, not its name.
    std::filesystem::create_symlink(file, link);
    ServerProcess second(folder.path, {"--store", link});
    EXPECT_EQ(second.End(), 1);
    EXPECT_THAT(second.Errors(), HasSubstr("another server"));

    // If the database's file is removed meanwhile, the server writes a whole new one.
    std::filesystem::remove(file);
    // Signing up makes the server write, and so notice that its file is gone.
    EXPECT_FALSE(PlainClient(server).token.empty());
    ASSERT_EQ(server.Start(), "");
    // The first client signed up before the file was removed. It is found only if the new file
    // holds the whole world, not just the latest change.
    EXPECT_FALSE(client.LogIn().error);
}

TEST_F(StoredWorld, SaysWhyItCantBeKept)
{
    // Tries to start a server on this path and returns the message, which is empty on success.
    const auto failure = [&](const std::filesystem::path& path) {
        auto settings = Settings();
        settings.storeFile = path;
        return GameServer(settings).Start();
    };
    EXPECT_THAT(failure(folder.path / "unmounted" / "players.db"), HasSubstr("No such file"));
    EXPECT_NE(failure(folder.path), "");
    Trevane::WriteFile(file, std::string(5000, 'x'));
    EXPECT_NE(failure(file), "");
    // A file that isn't a database must be left as it was, since it may be somebody's data under a
    // wrong path.
    EXPECT_EQ(Trevane::ReadFile(file), std::string(5000, 'x'));
    // For old.db the server also looks at old.json beside it, the file of an older server. A
    // folder of that name has to be reported, not skipped.
    std::filesystem::create_directory(folder.path / "old.json");
    EXPECT_THAT(failure(folder.path / "old.db"), HasSubstr("Is a directory"));
    std::filesystem::remove(folder.path / "old.json");
    Trevane::WriteFile(folder.path / "old.json", R"({"acc)");
    EXPECT_THAT(failure(folder.path / "old.db"), HasSubstr("old.json"));
    // Tries again with the same names. Had the failed attempt left a database behind, this start
    // would find that and succeed with an empty world.
    EXPECT_THAT(failure(folder.path / "old.db"), HasSubstr("old.json")) << "the first attempt has left no new world";
}

TEST_F(StoredWorld, GoesOnWithoutWhatIsDamaged)
{
    auto settings = Settings();
    settings.inhabited = true;
    std::string leader, member, mistaken, otherGuild;
    size_t members = 0;
    {
        GameServer server(settings);
        ASSERT_EQ(server.Start(), "");
        server.EditGuild(Server::SAMPLE_GUILD, [&](const Server::GuildRecord& record) {
            // Assigns to one of three strings: the leader by status, the first other member to
            // mistaken, and the rest to member, where the last one stays. This needs at least two
            // members besides the leader.
            for (const auto& [id, entry] : record.members)
                (entry.status == Client::Model::GuildUserStatus::LEADER ? leader
                 : mistaken.empty()                                     ? mistaken
                                                                        : member) = id;
            members = record.members.size();
        });
        server.EditGuild("Lantern Keepers", [&](const auto& record) { otherGuild = *record.guild.id; });
        // A member whose account names a guild that doesn't list them.
        server.Edit(mistaken, [&](Server::Account& account) { account.stat.Change().guildId = otherGuild; });
    }
    // Needs the server to have ended with the block above, so that the file is complete and not in
    // use.
    Damage("{\"id\":\"" + leader, "7 ");                                // a row that can't be read
    Damage("\"" + member + "\":{\"status\"", "\"x" + member.substr(1)); // a member who isn't there
    GameServer server(settings);
    ASSERT_EQ(server.Start(), "");
    // Guilds can still be found, so the damage hasn't kept the others from being read.
    EXPECT_FALSE(
        PlainClient(server).Post("/guild/search", boost::json::object()).result.at("guilds").as_array().empty());
    EXPECT_TRUE(server.EditGuild(Server::SAMPLE_GUILD, [&](const Server::GuildRecord& record) {
        // Two are missing: the leader, whose account can't be read, and the member whose entry now
        // has an id that no account has.
        EXPECT_EQ(record.members.size(), members - 2);
    }));
    EXPECT_FALSE(server.Edit(leader, [](const auto&) {}));
    // The account itself is whole, but no guild lists it any more, so it must not name one.
    EXPECT_TRUE(server.Edit(member, [](const Server::Account& account) { EXPECT_EQ(account.stat->guildId, ""); }));
    // The account named the other guild, yet the sample guild lists this player. The guild's list
    // decides.
    server.Edit(mistaken, [](const auto& account) { EXPECT_EQ(account.stat->guildName, Server::SAMPLE_GUILD); });
}

TEST_F(StoredWorld, KnowsPlayersThoughALetterOfTheirLoginIsDamaged)
{
    std::string token, id;
    {
        GameServer server(Settings());
        ASSERT_EQ(server.Start(), "");
        const PlainClient guest(server);
        token = guest.guestToken;
        id = guest.id;
    }
    // The file holds a digest of the token instead of the token itself.
    const std::string digest = Trevane::Sha256(token);
    // Picks a digit that differs from the one in place, or nothing would be damaged if the digest
    // began with a 7.
    Damage(digest, digest[0] == '7' ? "8" : "7");
    // Damages the name of the entry as well, so the login has to be recognized although neither
    // its kind nor its digest is intact.
    Damage("{\"guest\":\"", "{\"gue5t");
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    // A client made from an address doesn't sign up by itself, which leaves room to set the old
    // token.
    PlainClient client(server.Address());
    client.guestToken = token;
    EXPECT_FALSE(client.LogIn().error);
    EXPECT_EQ(client.id, id);
    // The tolerance is for one letter of the digest, not of the token: one more letter in the
    // token changes nearly the whole digest.
    client.guestToken += "x";
    EXPECT_TRUE(client.LogIn().error);
}

TEST_F(StoredWorld, KeepsWhatIsPaidForThroughDaysWithoutAServer)
{
    Engine::ManualClock clock;
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    const auto now = static_cast<int64_t>(clock.UtcTime());
    server.Edit(client.id, [&](Server::Account& account) {
        // Would run out thirty days from now.
        account.store.subscription = {"dew_subscription", now + 30 * 86400, now + 86400, 1};
    });
    ASSERT_EQ(server.Stop(), "");
    // Sixty days go by while the server is down, twice the time that was left. The claim below has
    // to succeed all the same, so these days are not taken off.
    clock.SetUtcTime(clock.UtcTime() + 60 * 86400); // as when a clock that was behind is set right
    ASSERT_EQ(server.Start(), "");
    client.LogIn();
    EXPECT_FALSE(client.Post("/products/subscription/claim", {{"product_id", "dew_subscription"}}).error);
}

TEST_F(StoredWorld, PaysOneShareOfASubscriptionOnEachOfItsDays)
{
    constexpr double HOUR = 3600, DAY = 24 * HOUR;
    const Json::Value product{{"productId", "gold_subscription"}, {"product_id", "gold_subscription"}}; // of 7 days
    // One way in which time can pass between the purchase and the visits. The defaults describe a
    // server that runs without a break and a clock that is right.
    struct Case
    {
        const char* name;
        double boughtAt;           // hours after midnight
        int daysWithoutServer = 0; // between two visits
        bool isAsleep = false;     // on these days, with its machine, and goes on afterwards
        double wrongClock = 0;     // days by which the clock is ahead during the purchase
        bool isOld = false;        // stored by an older server, for 7 times 24 hours, which touch eight days
    };
    for (const Case& test : {Case{"early", 0.1},
                             {"late", 23.9},
                             {"a server that rests", 12, 3},
                             {"a machine that sleeps", 12, 3, true},
                             {.name = "a clock that was ahead", .boughtAt = 12, .wrongClock = 100},
                             {.name = "an older record", .boughtAt = 23.9, .isOld = true}}) {
        SCOPED_TRACE(test.name);
        // Starts from a whole number of days, so boughtAt is the time of day: 23.9 hours mean six
        // minutes before midnight.
        Engine::ManualClock clock(17'000 * DAY + test.boughtAt * HOUR);
        // The name of the case is also the name of its file, so no case sees the subscription of
        // another.
        GameServer server({.storeFile = folder.path / test.name, .contentFolder = SourcePath("content")});
        ASSERT_EQ(server.Start(), "");
        PlainClient client(server);
        server.Edit(client.id, [](Server::Account& account) { account.stat.Change().premiumCurrency = 25; });
        // The clock is ahead only during the purchase and is set back afterwards. The shares must
        // not depend on that wrong date.
        clock.SetUtcTime(clock.UtcTime() + test.wrongClock * DAY);
        ASSERT_FALSE(client.Post("/products/buy", product).error);
        clock.SetUtcTime(clock.UtcTime() - test.wrongClock * DAY);
        const auto now = static_cast<int64_t>(clock.UtcTime());
        if (test.isOld)
            server.Edit(client.id, [&](Server::Account& account) {
                account.store.subscription = {"gold_subscription", now + 7 * 86400, now + 86400, 1};
            });

        // The purchase itself pays the first share.
        int shares = 1;
        for (int day = 1; day < 10; ++day) {
            // The next midnight, later by the days without a server. From noon of day 17,000 it is
            // the start of day 17,001, or with three such days that of 17,004.
            const double midnight = std::ceil(clock.UtcTime() / DAY + test.daysWithoutServer) * DAY;
            // From 21:00 on the first visit to 5:00 on the ninth. Without days of rest the visits
            // are 22 hours apart, so a share has to depend on the calendar day and not on 24 hours
            // having passed.
            const double next = midnight + (23 - 2 * day) * HOUR; // earlier each day
            if (test.daysWithoutServer == 0 || test.isAsleep) {
                // The server isn't stopped. For a machine that sleeps the clock jumps over several
                // days at once.
                clock.Advance(next - clock.UtcTime());
            } else {
                ASSERT_EQ(server.Stop(), "");
                clock.Advance(next - clock.UtcTime());
                ASSERT_EQ(server.Start(), "");
                client.LogIn();
            }
            shares += !client.Post("/products/subscription/claim", product).error;
            // The day's share has just been asked for, so a second claim has to fail, also after
            // the subscription has ended.
            EXPECT_TRUE(client.Post("/products/subscription/claim", product).error) << day;
        }
        // Nine visits follow the purchase, more than there are shares, so a share too many would
        // show as well.
        EXPECT_EQ(shares, test.isOld ? 8 : 7);
    }
}

TEST_F(StoredWorld, PaysEachShareOfASubscriptionThatIsProlongedBeforeTheDaysShareIsTaken)
{
    Engine::ManualClock clock;
    // Without a file for the store, as nothing is restarted here.
    GameServer server({.contentFolder = SourcePath("content")});
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    std::string billingKey;
    // Read from the account directly, where Customer takes it from the login.
    server.Edit(client.id, [&](const Server::Account& account) { billingKey = account.store.billingKey; });
    const auto buy = [&](const char* order) {
        const Client::Model::AndroidReceipt purchase{.orderId = order, .productId = "vortiglade.dew_subscription.299"};
        const std::string receipt = Trevane::ToBase64(SignTestPurchase(purchase, billingKey));
        return !client.Post("/products/buy", {{"productId", "dew_subscription"}, {"receipt", receipt}}).error;
    };
    // A successful purchase counts as one share, as it pays the first day at once.
    int shares = buy("first");
    for (int day = 1; day < 70; ++day) {
        clock.Advance(86400);
        // Bought before the share of the fifth day is claimed. Neither that share nor any of the
        // days still left may be lost.
        if (day == 5)
            shares += buy("second");
        shares += !client.Post("/products/subscription/claim", {{"product_id", "dew_subscription"}}).error;
    }
    // Seventy days are enough to collect both periods of thirty and to notice any share beyond
    // them.
    EXPECT_EQ(shares, 2 * 30);
}

TEST_F(StoredWorld, OffersNoBattleThatNobodyCanAcceptAnyMore)
{
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    server.Edit(client.id, [](Server::Account& account) { account.stat.Change().softCurrency = 500; });
    ASSERT_FALSE(client.Post("/guild", {{"name", "Fern"}}).error);
    ASSERT_FALSE(client.Post("/guild/friendly/request", {{"selected_deck", 0}}).error);
    // The restart ends the connection of the player who has offered the battle, so nobody could
    // answer for it.
    ASSERT_EQ(server.Start(), "");
    EXPECT_TRUE(server.EditGuild("Fern", [](const Server::GuildRecord& record) {
        // The offer stays in the chat as its last message, but marked as withdrawn.
        EXPECT_EQ(record.messages.back().statusCounter, Client::Model::CHALLENGE_WITHDRAWN);
    }));
}

TEST_F(StoredWorld, MakesDecksWholeThatCantBePlayed)
{
    GameServer server(Settings());
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server), damaged(server);
    std::vector<std::string> cards;
    server.Edit(client.id, [&](Server::Account& account) {
        auto& decks = account.deck.Change().userDecks;
        // Two cards out of their usual order, so the test can tell whether the repair keeps the
        // places.
        cards = {decks[0]->cards[7], decks[0]->cards[4]};
        decks[0]->cards = cards;
        // A card that the player doesn't own makes the second deck unplayable, though it is full.
        decks[1]->cards[3] = "card_of_others";
        auto& loadout = account.tournament.loadout.emplace();
        for (const std::string& id : cards)
            loadout.push_back(std::make_shared<Client::Model::UserCard>(Client::Model::UserCard{id, 1}));
    });
    // This account has lost its decks altogether.
    server.Edit(damaged.id, [](Server::Account& account) { account.deck.Change().userDecks.clear(); });
    const auto canFight = [](PlainClient& player, int deck) {
        return !player.Post("/match/direct/request", {{"selected_deck", deck}}).error;
    };
    // Shows that the decks are really unplayable before the restart. Otherwise the checks after it
    // would prove nothing.
    EXPECT_FALSE(canFight(client, 0));
    EXPECT_FALSE(canFight(client, 1));
    ASSERT_EQ(server.Start(), "");
    client.LogIn();
    EXPECT_TRUE(canFight(client, 0));
    EXPECT_TRUE(canFight(client, 1));
    damaged.LogIn();
    // The third deck can be played too, so the server has made more than one new deck.
    EXPECT_TRUE(canFight(damaged, 2));
    server.Edit(client.id, [&](const Server::Account& account) {
        const auto& whole = account.deck->userDecks[0]->cards;
        // What was left of the deck stays in front, and only the missing cards are added behind
        // it.
        EXPECT_EQ(std::vector(whole.begin(), whole.begin() + 2), cards);
        // The tournament's cards are filled up in the same way, from two to ten.
        EXPECT_EQ(account.tournament.loadout->size(), 10u);
        EXPECT_EQ(account.tournament.loadout->at(1)->id, cards[1]);
    });
}

TEST_F(StoredWorld, TakesThePlayersOfAnOlderServerOverOnce)
{
    // Has the name of the database with another ending, which is how the server finds it.
    const std::filesystem::path old = folder.path / "players.json";
    // Uses the real time, as no manual clock is set in this test, and lies far enough ahead for
    // the subscription to be valid.
    const auto paidUntil = static_cast<int64_t>(Engine::Clock::Instance().UtcTime()) + 50 * 86400;
    // Besides whole records it holds an account that is a list, one in a guild that doesn't exist,
    // and a guild with a member "d" who has no account. Doubled braces stand for single ones
    // because of the formatting.
    Trevane::WriteFile(old, fmt::format(R"({{
        "accounts": {{
            "damaged": [],
            "a": {{"id": "a", "identities": {{"guest": "{}"}}, "user": {{"_id": "a", "nickname": "Ada"}},
                   "matches": [{{"id": "m"}}], "replays": {{"m": {{"game_data": "old"}}}},
                   "store": {{"subscription": {{"product": "dew_subscription", "expires_at": {}}}}}}},
            "b": {{"id": "b", "stat": {{"guild_id": "gone"}}}}
        }},
        "guilds": {{"g": {{"guild": {{"_id": "g", "name": "Moss"}}, "members": {{"a": {{"status": 4}}, "d": {{}}}}}}}},
        "channels": {{"history": {{"glade": [{{"id": 7, "to": "glade", "body": "Hi"}}]}}, "last_message_id": 9}}
    }})",
                                        Trevane::Sha256("secret"), paidUntil));
    GameServer server(Settings());
    // The first round takes the old file over. The second starts from the database and must keep
    // what has changed since.
    for (const bool isFirst : {true, false}) {
        ASSERT_EQ(server.Start(), "");
        PlainClient client(server.Address());
        client.guestToken = "secret";
        // The name set in the first round is still there in the second, so the old one hasn't been
        // read again.
        EXPECT_EQ(client.LogIn().envelope.at("user").at("nickname"), isFirst ? "Ada" : "Eve");
        client.Post("/user/set-nickname", {{"nickname", "Eve"}});
        EXPECT_TRUE(server.EditReplay("a", [](const auto& replay) { EXPECT_EQ(replay.gameData, "old"); }));
        client.Get("/products");
        server.Edit("a", [&](const auto& account) { EXPECT_EQ(account.store.subscription.expiresAt, paidUntil); });
        EXPECT_TRUE(server.EditGuild("Moss", [](const Server::GuildRecord& record) {
            // Only "a" is left in the guild, as "d" has no account.
            EXPECT_EQ(record.members.size(), 1u);
            EXPECT_EQ(record.members.at("a").status, Client::Model::GuildUserStatus::LEADER);
        }));
        server.EditChannels([&](Server::ChannelRecords& records) {
            // The old message alone at first, and then also the one that is added below.
            EXPECT_EQ(records.history["glade"].size(), isFirst ? 1u : 2u);
            // Numbers go on after the stored last id: 9 is followed by 10, and after the restart
            // by 11.
            EXPECT_EQ(records.Add({.to = "glade", .body = "new"}).id, isFirst ? 10 : 11);
        });
        // The old file must be out of the way after the first start, or its contents could be
        // taken over again.
        EXPECT_FALSE(std::filesystem::exists(old));
    }
}
