// A battle on this device: its clock, its mana, its end, and the replay of it.

#include "BattleTest.h"

#include "battle/records/KrelReplayManager.h"
#include "engine/Port.h"
#include "engine/ports/Reachability.h"
#include "foundation/Neighbour.h"
#include "model/match/MatchMessage.h"
#include "net/match/KrelPVPService.h"
#include "net/neighbours/IGameMode.h"

#include <algorithm>

using namespace Krel;
using Tzor::Client::LoadingView;

// A long absence must be made up in several frames, none of which may run more than 300 ticks.
// With 3000 ticks to make up, that takes at least ten frames, and the limit of 20 ends the loop if
// the battle never catches up.
TEST_F(BattleTest, CatchesUpInSlicesUnseen)
{
    KrelData record = Record();
    record.battleMode = Tzor::Client::Gamedata::DataBattleMode::REGULAR;
    KrelGame& battle = Start(record);
    PlayTo(battle, 10);
    clock.Advance(100); // 3000 ticks
    int frames = 0;
    do {
        const int before = battle.Simulation().TotalTicks();
        Frame(0.3); // in which ActorManager is called several times
        ASSERT_LE(battle.Simulation().TotalTicks() - before, 300);
        ASSERT_LT(++frames, 20);
    } while (battle.Clock().IsFastUpdating());
    EXPECT_GE(frames, 10);
    // Time goes on during the catch-up and has to be made up as well. After 11 frames, for
    // example, 100 + 3.3 seconds have passed, which gives 10 + 3099 = 3109 ticks.
    EXPECT_NEAR(battle.Simulation().TotalTicks(), 10 + (100 + frames * 0.3) * 30, 2);
    Leave(battle);
}

// A listener that skips the events of a catch-up must still learn that a unit is charging.
TEST_F(BattleTest, AnnouncesLastingStatesAgainAfterCatchingUp)
{
    // Ignores what happens during a catch-up. Its clock must be set before it is registered,
    // because the handler reads it without a check.
    struct Onlooker : Tzor::Simulation::IAIEventListener
    {
        const ActorManager* clock = nullptr;
        int charging = 0; // index of the unit that was last seen to begin charging

        void OnAIEvent(const Tzor::Simulation::AIEvent& event) override
        {
            if (event.eventType == Tzor::Simulation::AIEventTypes::CHARGE_START && !clock->IsFastUpdating())
                charging = event.agentIndex;
        }
    } onlooker;
    KrelGame& battle = Start();
    onlooker.clock = &battle.Clock();
    battle.Simulation().Events().RegisterForAllEvents(onlooker);
    Action boar = Play("1", 60);
    boar.command->cardId = "card_bristleboar";
    battle.ProcessPvpAction(boar, {});
    // Goes on tick by tick and stops as soon as the charge begins, so the unit is still charging
    // when the late play comes.
    for (int tick = 60; tick < 400 && !onlooker.charging; ++tick)
        PlayTo(battle, tick);
    // Resetting the index to 0 makes sure that the value seen at the end comes from a second
    // announcement.
    const int charging = std::exchange(onlooker.charging, 0);
    ASSERT_NE(charging, 0);

    // Tick 70 has already passed, so this play sends the battle back. The charge then begins anew
    // within the catch-up, where the onlooker ignores it, and has to be announced once more
    // afterwards.
    battle.ProcessPvpAction(Play("2", 70), {});
    EXPECT_TRUE(battle.Clock().IsFastUpdating());
    Step(battle);
    EXPECT_FALSE(battle.Clock().IsFastUpdating());
    EXPECT_EQ(onlooker.charging, charging);
    Leave(battle);
}

// Mana is set aside as soon as a card is sent, and given back if the play is refused. Note writes
// the name of a play with + or - when it is answered, so the text also shows the order of the
// answers.
TEST_F(BattleTest, GivesManaBackForRefusedPlays)
{
    KrelGame& battle = Start(Record(GameTypes::PVE));
    PlayTo(battle, 10);
    const auto mana = [&] { return battle.Simulation().GetAvailableEnergy(0); };
    Tzor::Simulation::AICardData card = *battle.Player().Loadout().GetCardFromTray(0);
    const int before = mana();
    battle.SendSpawnCardAction(card, {3500, 12500}, Note("good"));
    // The play is still unanswered here, yet its cost is no longer available.
    EXPECT_EQ(mana(), before - card.model->cost);
    EXPECT_EQ(answers, "");

    // The copied card still shares its model with the one in the tray, so the wrong id goes into a
    // copy of the model.
    auto unknown = std::make_shared<Tzor::Simulation::AICardModel>(*card.model);
    unknown->id = "card_of_yesterday";
    card.model = unknown;
    battle.SendSpawnCardAction(card, {3500, 12500}, Note("unknown"));
    EXPECT_EQ(answers, "unknown- ");
    // Only the refused play gives its mana back; the cost of the first one stays set aside. No
    // tick has run in between, so the amounts can be compared exactly.
    EXPECT_EQ(mana(), before - card.model->cost);

    PlayTo(battle, 50);
    EXPECT_EQ(answers, "unknown- good+ ");

    // When the player leaves the battle, the open plays are answered.
    card = *battle.Player().Loadout().GetCardFromTray(1);
    // No tick follows this play before the battle is left, so it is still open then and is
    // answered with a refusal.
    battle.SendSpawnCardAction(card, {3500, 12500}, Note("left"));
    Leave(battle);
    EXPECT_EQ(answers, "unknown- good+ left- ");

    // Against another player, plays go through KrelPVPService. In this test KrelPVPService has no match, so it refuses
    // the plays.
    KrelGame& online = Start();
    PlayTo(online, 10);
    const int full = online.Simulation().GetAvailableEnergy(0);
    online.SendSpawnCardAction(*online.Player().Loadout().GetCardFromTray(0), {3500, 12500}, Note("sent"));
    EXPECT_EQ(answers, "unknown- good+ left- sent- ");
    EXPECT_EQ(online.Simulation().GetAvailableEnergy(0), full);
    Leave(online);
}

// The server would ignore a card that isn't in the hand, and its battle would differ from the player's.
TEST_F(BattleTest, PlaysNoCardThatHasLeftTheHand)
{
    ServerKnows({Play("1", 70, "", 0)}); // from before the player closed the game
    KrelData record = Record(GameTypes::PVE);
    record.forceReconnect = true;
    KrelGame& battle = Start(record);
    const auto play = [&](const char* name) {
        // Looks the card up by its id in the whole loadout, since it need not be in the tray at
        // that moment.
        battle.SendSpawnCardAction(*battle.Player().Loadout().Find(DECK[0]), {3500, 12500}, Note(name));
    };
    // At tick 10 the play of tick 70 is known but hasn't run, and it has a claim on the card, so a
    // second play of it is refused at once. By tick 80 it has run, and the card is accepted again.
    PlayTo(battle, 10);
    play("again");
    EXPECT_EQ(answers, "again- ");
    PlayTo(battle, 80);
    play("later");
    PlayTo(battle, 200);
    EXPECT_EQ(answers, "again- later+ ");

    // One big step leaves the battle behind its clock. While it catches up, the player can't see
    // what is in the hand, and plays are refused.
    Step(battle, 15);
    ASSERT_TRUE(battle.Clock().IsFastUpdating());
    play("unseen");
    EXPECT_EQ(answers, "again- later+ unseen- ");
    Leave(battle);
}

// Keeps the record instead of starting a battle, so the test can look at it first and then start
// the replay itself. An empty record means that no battle was asked for.
struct StartedBattle : Tzor::Client::IGameMode
{
    std::optional<KrelData> record;

    void StartBattle(const KrelData& data) override { record = data; }
};

// Plays a battle against the bot, takes its saved commands through the replay request, and lets
// them run again. Scores, result and the description of all agents must come out the same, so a
// difference in the simulation shows even if the score hides it.
TEST_F(BattleTest, IsShownAgainByItsReplay)
{
    Registered<Tzor::Client::IGameMode, StartedBattle> started;
    KrelGame& battle = Start(Record(GameTypes::PVE));
    for (int tick : {20, 120, 220, 320}) {
        PlayTo(battle, tick);
        battle.SendSpawnCardAction(*battle.Player().Loadout().GetCardFromTray(0), {14500, 12500}, {});
    }
    PlayToEnd(battle);
    const int score = battle.Player().Score(), opponentScore = battle.Opponent().Score();
    const auto result = battle.GameResult();
    // Everything that is compared later is read before the battle is left.
    const std::string saved = battle.SerializedGameData();
    const std::string end = battle.Simulation().DescribeAgents();
    Leave(battle);

    // The server's answer must be in place before the replay is asked for. The loading view
    // disappears whether or not the answer was usable, so waiting for it works in both cases.
    const auto show = [&](const std::string& answer) {
        Answer("/match/replay", answer);
        KrelReplayManager::StartReplay({.matchId = "match", .tournamentId = "cup"}, "level_2", false);
        EXPECT_TRUE(display.loading.contains(LoadingView::SERVER));
        EXPECT_TRUE(Await([&] { return !display.loading.contains(LoadingView::SERVER); }));
    };
    // The unusable answer comes first, because the record is never cleared and would otherwise
    // still hold the good one.
    show(R"({"result":{"game_data":""}})");
    EXPECT_FALSE(started.record);
    show(R"({"result":)" + Json::WriteText(Tzor::Client::Model::GetMatchReplayResponse{.gameData = saved}) + "}");
    ASSERT_TRUE(started.record);
    EXPECT_EQ(started.record->levelId, "level_2");
    EXPECT_EQ(started.record->tournamentGameDataId, "cup");
    KrelGame& replay = Start(*started.record);
    const int slot = replay.Player().slot;
    // A replay knows its plays from the start. They mustn't set mana aside before their time, or
    // the player would be shown less than there was.
    EXPECT_EQ(replay.Simulation().GetAvailableEnergy(slot), replay.Simulation().GetEnergy(slot)) << "plays to come";

    PlayTo(replay, 10);
    // A tick now takes twice as long, so 20 steps run about 10 ticks, from 10 to 20. The usual
    // rate is set again before the rest is played.
    replay.Clock().SetTickRate(2 * TICK);
    for (int i = 0; i < 20; ++i)
        Step(replay);
    EXPECT_NEAR(replay.Simulation().TotalTicks(), 20, 1);
    replay.Clock().SetTickRate(TICK);

    PlayToEnd(replay);
    EXPECT_EQ(replay.Player().Score(), score);
    EXPECT_EQ(replay.Opponent().Score(), opponentScore);
    EXPECT_EQ(replay.GameResult(), result);
    EXPECT_EQ(replay.Simulation().DescribeAgents(), end);
    Leave(replay);
}

// With a revenge, the next battle begins in the frame in which the last one is left.
TEST_F(BattleTest, MakesWayForTheNextOneAtOnce)
{
    // No frame runs between CleanUp and the next Start, so nothing may rely on one to put the old
    // battle away.
    Start().CleanUp();
    KrelGame& next = Start();
    PlayTo(next, 10);
    // Goes through the registered IBattle rather than through the variable. The answer shows that
    // the new battle is registered and that the end of the old one hasn't removed it.
    Tzor::Client::Neighbour<Tzor::Client::IBattle>().ProcessPvpAction(Play("1", 50), Note("1"));
    PlayTo(next, 60);
    EXPECT_EQ(answers, "1+ ");
    Leave(next);
}

// A new emote from the player replaces the answer that the bot still owes for the one before.
TEST_F(BattleTest, TheBotAnswersTheLastOfSeveralEmotes)
{
    KrelGame& battle = Start(Record(GameTypes::PVE));
    const auto emotes = [&] {
        return std::ranges::count_if(battle.Simulation().GetSerializedCommands(), [](const auto& command) {
            return std::holds_alternative<std::shared_ptr<Tzor::Simulation::PlayEmoteAISystemCommand>>(command);
        });
    };
    for (int tick : {10, 40}) { // a second apart
        PlayTo(battle, tick);
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
            Tzor::Client::KrelPVPService::EMOTE_MESSAGE,
            Tzor::Client::Model::EmoteInfo{.emoteId = "id_laugh", .isPlayer = true});
    }
    // The answer comes between 73 and 78 ticks after the last emote. Had the first emote been
    // answered too, that would have been by tick 88, and there would already be three here.
    PlayTo(battle, 40 + 73);
    EXPECT_EQ(emotes(), 2);
    PlayTo(battle, 40 + 78);
    EXPECT_EQ(emotes(), 3);
    Leave(battle);
}

TEST_F(BattleTest, WaitsForTheNetwork)
{
    // Refers to the test's flag, so the connection can be switched after the port has taken
    // ownership of the object.
    struct Phone : Engine::Reachability
    {
        explicit Phone(bool& isReachable) : isReachable(isReachable) {}
        bool IsReachable() override { return isReachable; }
        bool& isReachable;
    };
    bool isReachable = true;
    Engine::Port<Engine::Reachability>::Provide(std::make_unique<Phone>(isReachable));
    // With this constant the battle asks the server for missed plays once the connection is back,
    // which is the request that is interrupted below.
    tables.SetConstant("battle_restore_on_missed_action", "true");
    KrelGame& battle = Start();
    PlayTo(battle, 10);

    // A whole second passes without a connection, and the battle must not run any of its 30 ticks.
    isReachable = false;
    Frame(1);
    EXPECT_EQ(battle.Simulation().TotalTicks(), 10);
    EXPECT_TRUE(display.loading.contains(LoadingView::NO_CONNECTION));

    // The connection is lost once more while the server is asked what has happened.
    isReachable = true;
    Frame(TICK);
    EXPECT_TRUE(display.loading.contains(LoadingView::BLOCKING_THROBBER));
    isReachable = false;
    Frame(TICK);
    for (int i = 0; i < 5; ++i)
        Step(battle);
    // The request that was cut off must neither leave its throbber on the screen nor let the
    // battle go on while there is no connection.
    EXPECT_FALSE(display.loading.contains(LoadingView::BLOCKING_THROBBER));
    EXPECT_EQ(battle.Simulation().TotalTicks(), 10);

    isReachable = true;
    for (int i = 0; i < 5; ++i)
        Step(battle);
    EXPECT_GT(battle.Simulation().TotalTicks(), 10);
    EXPECT_FALSE(display.loading.contains(LoadingView::NO_CONNECTION));

    isReachable = false;
    Frame(TICK);
    Leave(battle);
    EXPECT_FALSE(display.loading.contains(LoadingView::NO_CONNECTION)) << "nobody else would hide it";
    // The port must let go of Phone before the flag that it refers to goes out of scope.
    Engine::Port<Engine::Reachability>::Provide(nullptr);
}

// Makes one card for each level. How many there are matters: in the cases below, a list with a
// single card doesn't decide the level of the towers.
static Tzor::Client::Model::UserCards TowerCards(const std::vector<int>& levels)
{
    Tzor::Client::Model::UserCards cards;
    for (const int level : levels)
        cards.push_back(
            std::make_shared<Tzor::Client::Model::UserCard>(Tzor::Client::Model::UserCard{"card_tower_arena", level}));
    return cards;
}

// Otherwise the players would fight different battles, and both could win.
TEST_F(BattleTest, BothPlayersMakeTheSameTowers)
{
    using Mode = Tzor::Client::Gamedata::DataBattleMode;
    using Levels = std::vector<int>;
    // The cards are those that the server names for each slot, whichever device is looking. With
    // {3, 1} the first card counts and the towers get level 3; with {7} alone, a regular battle
    // between players gives 0.
    struct Case
    {
        GameTypes type;
        Mode mode;
        Levels cards[2]; // the tower cards that the server names, by slot
        Levels towers;   // what they fight at, by slot
    };
    for (const auto& [type, mode, cards, towers] : {Case{GameTypes::PVP, Mode::REGULAR, {{7}, {4}}, {0, 0}},
                                                    Case{GameTypes::PVP, Mode::REGULAR, {{3, 1}, {12, 2}}, {3, 12}},
                                                    Case{GameTypes::PVP, Mode::TOURNAMENT, {{7}, {4, 4}}, {9, 9}},
                                                    Case{GameTypes::PVP, Mode::FRIENDLY, {{}, {12, 2}}, {0, 9}},
                                                    Case{GameTypes::PVE, Mode::REGULAR, {{7}, {4, 1}}, {5, 4}},
                                                    Case{GameTypes::PVE, Mode::TOURNAMENT, {{7}, {4}}, {9, 0}}}) {
        // Against the bot there is one device, so only slot 0 is tried.
        const int devices = type == GameTypes::PVP ? 2 : 1;
        for (int slot = 0; slot < devices; ++slot) {
            // The two devices have accounts of different levels. Only the regular battle against
            // the bot uses one, 5; between players, neither 5 nor 8 may appear, since the other
            // device couldn't know it.
            client.Session().stat->level = slot == 0 ? 5 : 8;
            KrelData record = Record(type);
            record.battleMode = mode;
            record.clientSlot = slot;
            // Each device sees itself as the player, so the second one gets the same cards the
            // other way round. The outcome is compared by slot and must not depend on that.
            record.player.towers = TowerCards(cards[slot]);
            record.opponent.towers = TowerCards(cards[1 - slot]);
            KrelGame& battle = Start(record);
            Levels made(2);
            // At this point the list may hold nothing but tower commands; std::get throws on any
            // other. A slot without a command keeps the 0 it began with, just like towers of level
            // 0.
            for (const auto& command : battle.Simulation().GetSerializedCommands()) {
                const auto& tower = std::get<std::shared_ptr<Tzor::Simulation::CreateTowerAISystemCommand>>(command);
                made[tower->slot] = tower->level;
            }
            EXPECT_EQ(made, towers) << "in slot " << slot;
            Leave(battle);
        }
    }
}

// Each record is wrong in one way only, so each check in Init has to notice its own fault. Init
// reports it by returning false, before the intro is started.
TEST_F(BattleTest, RefusesWhatGameDataDoesntKnow)
{
    KrelData unknownCard = Record(), unknownTower = Record(), noMode = Record();
    unknownCard.player.cards[0] =
        std::make_shared<Tzor::Client::Model::UserCard>(Tzor::Client::Model::UserCard{"card_of_yesterday", 1});
    // Two cards, because a single tower card can be passed over, and then its unknown id wouldn't
    // be noticed.
    unknownTower.opponent.towers = {unknownCard.player.cards[0], unknownCard.player.cards[0]};
    noMode.battleMode = Tzor::Client::Gamedata::DataBattleMode::TESTING_9;
    for (const KrelData& record : {unknownCard, unknownTower, noMode})
        EXPECT_FALSE(world.Create("KrelGame").Add<KrelGame>().Init(record));
}
