// Battles against the bot. The local server computes them too, and its result must agree with the client's.

#include "../net/ClientFixture.h"
#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "data/gamedata/LoadContent.h"
#include "net/transport/Client.h"
#include "server/GameServer.h"
#include "support/Folders.h"

using namespace Krel;
using Tzor::Server::GameServer;

namespace {

class BotBattle : public ClientFixture
{
protected:
    using FoundMatch = std::optional<Tzor::Client::Model::KrelMatchFoundResponse>;
    using Plays = std::vector<std::tuple<int, int, std::string>>; // tick, slot and card id of each play

    // The order matters. The server's address goes into the answer that tells the client where to
    // connect, so the server must be running first, and LogIn needs that answer.
    void SetUp() override
    {
        using namespace Tzor::Client::Gamedata;
        frameSeconds = 0.02;
        tables.root = LoadGamedata(LoadContent(SourcePath("content")).gamedata);
        ASSERT_EQ(gameServer.Start(), "");
        localServer = &gameServer;
        Answer("/servers/android/v3.0.1.json", R"({"server":")" + gameServer.Address() + "\"}");
        LogIn();
    }

    // Runs once in SetUp and again after a disconnection. The consent callback is swapped out
    // before it is called, so a repeated poll can't run the same one twice.
    void LogIn()
    {
        client.Connect();
        ASSERT_TRUE(Await([&] {
            if (const auto agree = std::exchange(display.consent, {}))
                agree();
            // Readiness is tested first, so the current client isn't asked for its socket before
            // there is one to ask.
            return client.IsClientReady() && client.CurrentClient()->IsSocketOpen();
        })) << display.Messages();
    }

    // The deck is copied from the server's own account, so the request names cards that the server
    // knows. The search must have been accepted before the clock moves on, otherwise the six
    // seconds could pass before the server begins to wait for another player.
    FoundMatch FindMatch()
    {
        Tzor::Client::Model::MatchRequest deck;
        EXPECT_TRUE(gameServer.Edit(client.User()->id.value(), [&](Tzor::Server::Account& account) {
            for (const std::string& id : account.deck->userDecks.at(0)->cards)
                deck.cards.push_back(
                    std::make_shared<Tzor::Client::Model::UserCard>(Tzor::Client::Model::UserCard{.id = id}));
        }));
        FoundMatch found;
        bool isAccepted = false;
        SearchService().SendMatchRequest(
            deck, [&](const auto&, const auto& match) { found = match; }, [&](const auto&) { isAccepted = true; });
        EXPECT_TRUE(Await([&] { return isAccepted; }));
        clock.Advance(6); // no other player is found
        EXPECT_TRUE(Await([&] { return found.has_value(); }));
        return found;
    }

    // The answer has a flag of its own because an empty match is a valid answer: it means that
    // there is nothing to rejoin. Waiting for the match itself would then never end well.
    FoundMatch Rejoin()
    {
        FoundMatch found;
        bool isAnswered = false;
        SearchService().SendMatchReconnect([&](const auto&, const auto& match) {
            found = match;
            isAnswered = true;
        });
        EXPECT_TRUE(Await([&] { return isAnswered; }));
        return found;
    }

    // Without a match, value() throws and the test fails here. The reconnect flag is given to the
    // conversion and also set on the record, before Init takes the record over.
    KrelGame& Start(const FoundMatch& match, bool isReconnect = false)
    {
        auto& battle = world.Create("KrelGame").Add<KrelGame>();
        KrelData record = BuildDataFromResponse(match.value(), isReconnect);
        record.forceReconnect = isReconnect;
        EXPECT_TRUE(battle.Init(std::move(record)));
        battle.StartIntro();
        MatchService().JoinMatchRoom();
        return battle;
    }

    // Plays up to this tick, and attacks whenever there is mana. After each frame, waits until all requests are
    // answered, except for those in the background.
    void PlayTo(KrelGame& battle, int tick)
    {
        // The limit on frames keeps a battle that has stopped from hanging the test. It also lets
        // a caller pass INT32_MAX to mean "to the end".
        for (int i = 0; i < 10'000 && battle.Simulation().TotalTicks() < tick && !battle.MatchEnded(); ++i) {
            const Tzor::Simulation::AICardData* card = battle.Player().Loadout().GetCardFromTray(i % 4);
            // Each frame tries one place of the tray, so a card that is too dear is passed over
            // until its place comes round four frames later. An empty place gives null.
            if (card && card->model->cost <= battle.Simulation().GetAvailableEnergy(0))
                battle.SendSpawnCardAction(*card, {3500, 12500}, {});
            Frame(1.0 / 30);
            EXPECT_TRUE(Await([&] { return client.CurrentClient()->GetActiveRequestCount() == 0; }));
        }
    }

    // The list also holds commands that aren't plays, which get_if skips. Sorting makes two lists
    // comparable even if the same plays were recorded in another order.
    static Plays PlaysUntil(const KrelGame& battle, int tick)
    {
        Plays plays;
        for (const auto& command : const_cast<KrelGame&>(battle).Simulation().GetSerializedCommands())
            if (const auto* play = std::get_if<ActorManager::Play>(&command); play && (*play)->tick <= tick)
                plays.emplace_back((*play)->tick, (*play)->slot, (*play)->cardId);
        std::ranges::sort(plays);
        return plays;
    }

    // The hook is set when the fixture is built, so it is in place before SetUp starts the server.
    GameServer gameServer{{.contentFolder = SourcePath("content"), .onNewAccount = [](Tzor::Server::Account& account) {
                               account.stat.Change().league = 1; // not a tutorial battle
                               account.stat.Change().level = 3;  // its towers stand until the restart
                           }}};
};

} // namespace

TEST_F(BotBattle, GoesOnAfterARestartAndEndsAsTheServerSays)
{
    constexpr int LEFT = 1200; // the tick in which the player closes the game
    KrelGame& first = Start(FindMatch());
    PlayTo(first, LEFT);
    const Plays before = PlaysUntil(first, LEFT);
    // Both sides must have played, or the comparison after the restart would prove little. Slot 0
    // is the player, slot 1 the bot.
    EXPECT_GT(std::ranges::count(before, 0, [](const auto& play) { return std::get<1>(play); }), 3);
    EXPECT_GT(std::ranges::count(before, 1, [](const auto& play) { return std::get<1>(play); }), 0);
    first.CleanUp();
    client.Disconnect();
    Frame(0);
    // Ten seconds away are 300 ticks at 30 ticks a second, so the battle has to catch up to about
    // tick 1500 after the restart.
    clock.Advance(10);
    LogIn();

    KrelGame& second = Start(Rejoin(), true);
    EXPECT_EQ(second.GameType(), Tzor::Client::Model::GameTypes::PVE);
    PlayTo(second, LEFT + 300);
    // The plays from before the restart must come back with the same ticks, slots and cards. Those
    // made since then lie after LEFT and are left out.
    EXPECT_EQ(PlaysUntil(second, LEFT), before);
    PlayTo(second, INT32_MAX);
    // The verdicts are read only once the client has its response to the finished battle.
    EXPECT_TRUE(Await([&] { return second.Response() != nullptr; })) << display.Messages();
    const auto verdicts = gameServer.Verdicts();
    ASSERT_EQ(verdicts.size(), 1u);
    EXPECT_TRUE(verdicts[0].agreed) << "tick " << verdicts[0].lastTicks[0];
    second.CleanUp();
    MatchService().LeaveMatchRoom();
    // A match that is over and left must not be offered again.
    EXPECT_FALSE(Rejoin());
}
