#pragma once
// A battle against another player, played by hand: the test moves the clock and
// says which plays arrive when, and what the server's list of them holds. Each
// lasts half a minute.

#include "../net/ClientFixture.h"
#include "battle/KrelGame.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "foundation/GameEventsConstants.h"
#include "foundation/GameEventsManager.h"
#include "foundation/Providers.h"
#include "net/transport/Client.h"

#include <string>
#include <vector>

struct TestGamedata : Tzor::Trevane::Services::IGamedataProvider
{
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> Gamedata() const override
    {
        using namespace Tzor::Client::Gamedata;
        static const auto gamedata = LoadGamedata(LoadContent(SOURCE_FOLDER "/content").gamedata);
        return gamedata;
    }
    bool Initialized() const override { return true; }
};

class BattleTest : public ClientFixture
{
protected:
    using GameTypes = Tzor::Client::Model::GameTypes;
    using Action = Tzor::Client::Model::KrelMatchAction;

    static constexpr double TICK = 1.0 / 30;
    static constexpr int END = 2000; // ticks; more than a battle has
    static constexpr const char* TROOP = "card_thornguard";

    void SetUp() override
    {
        constants.values["battle_restore_on_invalid_tick"] = "true";
        constants.values["actor_manager_enable_tick_latency"] = "false";
        LogIn();
        client.Session().stat.emplace().league = 1;
        ServerKnows({});
    }

    static Tzor::Client::Model::UserCards Deck()
    {
        Tzor::Client::Model::UserCards deck;
        for (const char* id : {TROOP, "card_acorn_slingers", "card_dusk_moths", "card_mossback", "card_shellwright",
                               "card_bogleech", "card_emberants", "card_fenlurker"})
            deck.push_back(std::make_shared<Tzor::Client::Model::UserCard>(id, 1));
        return deck;
    }

    static Krel::KrelData Record(GameTypes type = GameTypes::PVP)
    {
        Krel::KrelData record = Krel::NewBattleRecord();
        record.gameType = type;
        record.battleMode = Tzor::Client::Gamedata::DataBattleMode::TESTING_1;
        record.matchId = "match";
        record.forceClientSlot = true; // begins at once
        record.player.cards = record.opponent.cards = Deck();
        return record;
    }

    Krel::KrelGame& Start(Krel::KrelData record = Record())
    {
        auto& battle = world.Create("KrelGame").Add<Krel::KrelGame>();
        EXPECT_TRUE(battle.Init(std::move(record)));
        // This server opens no socket, for which the battle would wait.
        Tzor::Trevane::GameEventsManager::Instance().UnregisterListener(
            Tzor::Trevane::GameEventsConstants::ON_SOCKET_DISCONNECTED,
            Engine::Listener<>(&battle.Clock(), &Krel::ActorManager::OnConnectionDropped));
        battle.StartIntro();
        return battle;
    }

    // No time passes while the server is asked, however busy this machine is.
    void Step()
    {
        while (client.CurrentClient()->GetActiveRequestCount() > 0) {
            Frame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Frame(TICK);
    }

    void PlayTo(Krel::KrelGame& battle, int tick)
    {
        for (int i = 0; i < END && battle.Simulation().TotalTicks() < tick && !battle.Simulation().MatchOver(); ++i)
            Step();
    }

    // The server's list may take it back from its end a few times.
    void PlayToEnd(Krel::KrelGame& battle)
    {
        for (int i = 0; i < 5 && !battle.MatchEnded(); ++i) {
            PlayTo(battle, END);
            Step();
        }
        EXPECT_TRUE(battle.MatchEnded()) << "tick " << battle.Simulation().TotalTicks();
    }

    // The digest of its last state.
    uint64_t Finish(Krel::KrelGame& battle)
    {
        PlayToEnd(battle);
        const uint64_t digest = battle.Simulation().Digest();
        battle.CleanUp();
        Frame(0);
        return digest;
    }

    // A play of the opponent, as the server hands it on.
    static Action Play(const std::string& id, int tick, const std::string& previous = "")
    {
        const auto command = std::make_shared<Tzor::Simulation::UseCardAISystemCommand>();
        command->slot = 1;
        command->cardId = TROOP;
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

    // What it answers when it is asked for the plays so far.
    void ServerKnows(const std::vector<Action>& plays)
    {
        Tzor::Client::Model::GetMatchCommandsResponse list;
        for (const Action& play : plays)
            list.useCardCommands.push_back(play.command);
        Answer("/match/get-match-commands", R"({"result":)" + Json::WriteText(list) + "}");
    }

    std::function<void(bool)> Note(std::string name)
    {
        return [this, name = std::move(name)](bool tookPlace) { answers += name + (tookPlace ? "+ " : "- "); };
    }

    std::string answers; // to callbacks: "1+ 2- "
    Registered<Tzor::Trevane::Services::IGamedataProvider, TestGamedata> gamedata;
};
