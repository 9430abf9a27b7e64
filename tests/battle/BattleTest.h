#pragma once
// A battle against another player, played by hand: the test moves the clock and says which plays arrive when, and what
// the server's list of them holds. Each battle lasts half a minute.

#include "../net/ClientFixture.h"
#include "battle/game/KrelGame.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/simulation/MatchSetUp.h"
#include "foundation/Providers.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/transport/Client.h"
#include "support/Folders.h"

#include <string>
#include <vector>

class BattleTest : public ClientFixture
{
protected:
    using GameTypes = Tzor::Client::Model::GameTypes;
    using Action = Tzor::Client::Model::KrelMatchAction;

    static constexpr double TICK = 1.0 / 30;
    static constexpr int END = 2000; // ticks; more than a battle has
    static constexpr const char* DECK[] = {"card_thornguard", "card_acorn_slingers", "card_dusk_moths",
                                           "card_mossback",   "card_shellwright",    "card_bogleech",
                                           "card_emberants",  "card_fenlurker"};

    void SetUp() override
    {
        using namespace Tzor::Client::Gamedata;
        static const auto content = LoadGamedata(LoadContent(SourcePath("content")).gamedata);
        tables.root = content;
        tables.SetConstant("socket_reconnect_wait_count", "1000000"); // there is no socket (see ClientFixture)
        tables.SetConstant("battle_restore_on_missed_action", "false");
        tables.SetConstant("battle_restore_on_invalid_tick", "true");
        tables.SetConstant("actor_manager_enable_tick_latency", "false");
        LogIn();
        client.Session().stat.emplace().league = 1;
        ServerKnows({});
    }

    static Krel::KrelData Record(GameTypes type = GameTypes::PVP)
    {
        Krel::KrelData record = Krel::NewBattleRecord();
        record.gameType = type;
        record.battleMode = Tzor::Client::Gamedata::DataBattleMode::TESTING_1;
        record.matchId = "match";
        record.forceClientSlot = true; // skips the intro, so the battle begins at once
        for (const char* id : DECK)
            record.player.cards.push_back(
                std::make_shared<Tzor::Client::Model::UserCard>(Tzor::Client::Model::UserCard{id, 1}));
        record.opponent.cards = record.player.cards;
        return record;
    }

    Krel::KrelGame& Start(Krel::KrelData record = Record())
    {
        auto& battle = world.Create("KrelGame").Add<Krel::KrelGame>();
        EXPECT_TRUE(battle.Init(std::move(record)));
        // The test's server opens no socket, so the battle would wait for one forever.
        Tzor::Trevane::GameEventsManager::Instance().UnregisterListener(
            Tzor::Trevane::GameEventsConstants::ON_SOCKET_DISCONNECTED,
            Engine::Listener<>(&battle.Clock(), &Krel::ActorManager::OnConnectionDropped));
        battle.StartIntro();
        return battle;
    }

    // Stops the game's clock until the server has answered all requests, then plays one frame. After the match it
    // doesn't wait for answers, since the report of the result gets none without a socket.
    void Step(const Krel::KrelGame& battle, double seconds = TICK)
    {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!battle.MatchEnded() && client.CurrentClient()->GetActiveRequestCount() > 0) {
            ASSERT_LT(std::chrono::steady_clock::now(), deadline) << Seen().back();
            Frame(0);
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        Frame(seconds);
    }

    void PlayTo(Krel::KrelGame& battle, int tick)
    {
        for (int i = 0; i < END && battle.Simulation().TotalTicks() < tick && !battle.Simulation().MatchOver(); ++i)
            ASSERT_NO_FATAL_FAILURE(Step(battle));
    }

    // Plays until the match has ended for good. At its end, the server's list may still set it back a few times.
    void PlayToEnd(Krel::KrelGame& battle)
    {
        for (int i = 0; i < 5 && !battle.MatchEnded(); ++i) {
            ASSERT_NO_FATAL_FAILURE(PlayTo(battle, END));
            Step(battle);
        }
        EXPECT_TRUE(battle.MatchEnded()) << "tick " << battle.Simulation().TotalTicks();
    }

    void Leave(Krel::KrelGame& battle)
    {
        battle.CleanUp();
        if (const auto connection = client.CurrentClient()) // null if a failure has ended the login
            connection->CancelPendingRequests();
        Frame(0);
    }

    // Plays the battle to its end, and returns the digest of its last state.
    uint64_t Finish(Krel::KrelGame& battle)
    {
        PlayToEnd(battle);
        const uint64_t digest = battle.Simulation().Digest();
        Leave(battle);
        return digest;
    }

    // A play as the server passes it on.
    static Action Play(const std::string& id, int tick, const std::string& previous = "", int slot = 1)
    {
        const auto command = std::make_shared<Tzor::Simulation::UseCardAISystemCommand>();
        command->slot = slot;
        command->cardId = DECK[0];
        command->level = 1;
        command->spawnTick = tick - 30;
        command->spawnDelay = 30;
        command->tick = tick;
        command->positionX = 3500;
        command->positionY = 12500;
        command->actionID = id;
        command->lastActionID = previous;
        return {.matchId = "match", .actionId = id, .lastActionId = previous, .command = command};
    }

    // Sets what the server answers when it is asked for the plays so far.
    void ServerKnows(const std::vector<Action>& plays)
    {
        Tzor::Client::Model::GetMatchCommandsResponse list;
        for (const Action& play : plays)
            list.useCardCommands.push_back(play.command);
        Answer("/match/get-match-commands", R"({"result":)" + Json::WriteText(list) + "}");
    }

    // The digest of the last state of a battle that gets all these commands at its start.
    uint64_t Replay(const Tzor::Simulation::AISystemCommands& commands)
    {
        using namespace Tzor::Client::Gamedata;
        Krel::KrelData record = Record();
        record.serializedCommands = commands;
        const auto match = CreateReplay(*tables.root, "", record);
        while (RunTick(*match))
            ;
        return match->Digest();
    }

    uint64_t PlainReplay(const std::vector<Action>& plays)
    {
        Krel::KrelGame& battle = Start();
        auto commands = battle.Simulation().GetSerializedCommands(); // so far, these only add the towers
        Leave(battle);
        for (const Action& play : plays)
            commands.emplace_back(play.command);
        return Replay(commands);
    }

    std::function<void(bool)> Note(std::string name)
    {
        return [this, name = std::move(name)](bool tookPlace) { answers += name + (tookPlace ? "+ " : "- "); };
    }

    std::string answers; // which of the noted plays took place (+) or failed (-): "1+ 2- "
};
