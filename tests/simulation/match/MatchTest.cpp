// Time, mana, commands and scores.

#include "../TestMatch.h"

#include <gtest/gtest.h>

#include <map>

namespace Tzor::Simulation {

namespace {

// Records the wanted events of a match.
struct Recorder : IAIEventListener
{
    // The system must outlive the recorder, which holds a reference and unregisters itself when it
    // is destroyed. So declare it after the match.
    explicit Recorder(AISystem& system, std::vector<AIEventTypes> wanted) : system(system), wanted(std::move(wanted))
    {
        system.Events().RegisterForAllEvents(*this);
    }
    ~Recorder() override { system.Events().UnRegisterForAllEvents(*this); }
    void OnAIEvent(const AIEvent& event) override
    {
        // TotalTicks() goes up only when a tick is completed, so an event of the first tick is
        // recorded at 0.
        if (std::ranges::find(wanted, event.eventType) != wanted.end())
            events.push_back({system.TotalTicks(), event.eventType, event.Number()});
    }

    struct Entry
    {
        int tick;
        AIEventTypes type;
        int number;
        bool operator==(const Entry&) const = default;
    };
    AISystem& system;
    std::vector<AIEventTypes> wanted;
    std::vector<Entry> events;
};

using enum AIEventTypes;

std::unique_ptr<AISystem> NewMatch(const std::shared_ptr<TestGameData>& data = std::make_shared<TestGameData>())
{
    auto system = MakeMatch(data);
    AddTowers(*system);
    return system;
}

// Reduces the tower to one point of health, and plays a spell on it.
void Destroy(AISystem& system, int slot, int objective)
{
    AISystem::AISystemSnapshot state = system.CreateSnapshot();
    for (AIAgent& agent : state.agents)
        if (agent.registers.slot == slot && agent.registers.objective == objective) {
            // Both values are lowered together, so that the tower doesn't enter the next tick with
            // two different healths.
            agent.registers.health = 1;
            agent.registers.registeredHealth = 1;
        }
    system.RestoreAISystemState(state);
    // These places lie at large y, where the towers of slot 1 stand while slot 0 is the local
    // player. The callers pass no other slot.
    const int x = objective == 4 ? 9000 : objective == 1 ? 3500 : 14500;
    // The play is due at the current tick, so the next Tick() runs it. Adding the tick gives each
    // call its own action number, such as 1100 at tick 100; a repeated number would be refused.
    system.AddAISystemCommand(MakePlay(system,
                                       {system.TotalTicks(), 1 - slot, "doom", x, objective == 4 ? 29000 : 25500},
                                       1000 + system.TotalTicks()));
}

std::shared_ptr<TestGameData> DoomData()
{
    auto data = std::make_shared<TestGameData>();
    data->AddUnit("doom", R"({"bat":2,"bmv":3,"btg":2,"dbd":100,"dtc":0,"hsd":3})");
    data->AddCard({.id = "doom", .unit = {"doom"}, .freeSpawn = true, .cardType = GameplayCommon::CardTypes::SPELL});
    return data;
}

} // namespace

// A second has 30 ticks, so the mana escalates after 120 seconds and the match ends after 240.
// Nobody scores, which leaves the end to the clock.
TEST(MatchTest, TheClockEscalatesGoesIntoOvertimeAndEnds)
{
    const auto system = NewMatch();
    Recorder recorder(*system, {ENERGY_ESCALATION, TIMER_END, END_MATCH});
    Recorder seconds(*system, {ON_TICK_HIT_SECOND});
    TickTo(*system, 100);
    // Ticks 0 and 30 both report second 1. From there on the number is the tick divided by 30.
    EXPECT_EQ(seconds.events, (std::vector<Recorder::Entry>{{0, ON_TICK_HIT_SECOND, 1},
                                                            {30, ON_TICK_HIT_SECOND, 1},
                                                            {60, ON_TICK_HIT_SECOND, 2},
                                                            {90, ON_TICK_HIT_SECOND, 3}}));
    TickTo(*system, 10000);
    // Scoring gets TIMER_END first, and ends the match. So the listeners get END_MATCH before TIMER_END.
    EXPECT_EQ(recorder.events, (std::vector<Recorder::Entry>{
                                   {3600, ENERGY_ESCALATION, 42}, {7200, END_MATCH, 0}, {7200, TIMER_END, 0}}));
    EXPECT_EQ(system->TotalTicks(), 7201) << "the last tick is completed";
    EXPECT_EQ(system->CurrentState().matchEndedResult, "MATCH TIMER END - SCORE IS SLOT 0 [0] SLOT 1 [0]");
}

TEST(MatchTest, ManaGrowsAndIsReservedForPlaysOnTheirWay)
{
    const auto system = NewMatch();
    // TickTo(85) runs ticks 0 to 84. The bar starts at 5 and gets a point every 84 ticks, hence 5
    // + 2 = 7.
    TickTo(*system, 85);
    EXPECT_EQ(system->GetEnergy(0), 7) << "one at tick 0, one at 84";
    // The mana stays reserved as long as this handle lives, so the return value must be kept.
    auto reservation = system->RegisterSpendEnergy(0, 3);
    EXPECT_EQ(system->GetAvailableEnergy(0), 4);
    const auto ofOpponent = system->RegisterSpendEnergy(1, 3);
    EXPECT_EQ(system->GetAvailableEnergy(1), 7) << "only the local player's";
    // 4 points are free and 6 are wanted. The two missing ones come at ticks 168 and 252, and 252
    // - 85 = 167.
    EXPECT_EQ(system->GetTicksUntilEnoughEnergy(0, 6, false), 2 * 84 - 1);
    system->AddAISystemCommand(MakePlay(*system, {200, 1, "guard", 5000, 9000}, 2));
    EXPECT_EQ(system->GetAvailableEnergy(0), 4) << "the opponent's play, which costs as much, gives nothing back";
    EXPECT_FALSE(system->IsOnItsWay("guard")) << "the opponent's keeps nobody from playing the same card";

    // The local play is added after this snapshot. Going back doesn't make the system forget it,
    // so its 3 points are reserved again at the end.
    const AISystem::AISystemSnapshot snapshot = system->CreateSnapshot();
    system->AddAISystemCommand(MakePlay(*system, {100, 0, "guard", 5000, 9000}, 1));
    EXPECT_EQ(system->GetAvailableEnergy(0), 4) << "the answer reserves it from now on";
    // The assignment makes the new reservation before it drops the old one. The old 3 points have
    // passed to the play, so dropping that handle must give nothing back: 7 - 3 - 2 = 2.
    reservation = system->RegisterSpendEnergy(0, 2);
    EXPECT_EQ(system->GetAvailableEnergy(0), 2);
    reservation.reset();
    EXPECT_EQ(system->GetAvailableEnergy(0), 4) << "a play that is dropped on its way gives its mana back";
    TickTo(*system, 101);
    EXPECT_EQ(system->GetEnergy(0), 4);
    EXPECT_EQ(system->GetAvailableEnergy(0), 4);
    system->RestoreAISystemState(snapshot);
    EXPECT_EQ(system->GetEnergy(0), 7);
    EXPECT_EQ(system->GetAvailableEnergy(0), 4) << "it will run again";
}

// The second play names the first as its predecessor. Until the first arrives, the second is
// neither run nor paid, but its cost stays reserved.
TEST(MatchTest, APlayThatWaitsForALostOneIsStillOnItsWay)
{
    for (int known : {90, 130}) { // before the waiting play's tick, and after it
        const auto system = NewMatch();
        const AISystem::AISystemSnapshot snapshot = system->CreateSnapshot();
        const auto lost = MakePlay(*system, {100, 0, "guard", 5000, 9000}, 1);
        const auto waiting = MakePlay(*system, {120, 0, "guard", 5000, 9000}, 2);
        waiting->lastActionID = lost->actionID;
        TickTo(*system, known);
        system->AddAISystemCommand(waiting);
        // No point comes between ticks 84 and 168, so a bar of 7 at tick 140 shows that nothing
        // was paid.
        TickTo(*system, 140);
        EXPECT_EQ(system->GetEnergy(0), 7) << known;
        EXPECT_EQ(system->GetAvailableEnergy(0), 7 - waiting->cost) << known;
        EXPECT_TRUE(system->IsOnItsWay("guard")) << known;

        system->AddAISystemCommand(lost);
        // The lost play arrives after its tick, so the match goes back to tick 0 and runs both, at
        // 100 and 120. That leaves 7 - 3 - 3 = 1 point and no reservation.
        system->RestoreAISystemState(snapshot);
        TickTo(*system, 140);
        EXPECT_EQ(system->GetEnergy(0), 7 - lost->cost - waiting->cost) << known;
        EXPECT_EQ(system->GetAvailableEnergy(0), system->GetEnergy(0)) << known;
        EXPECT_FALSE(system->IsOnItsWay("guard")) << known;
    }
}

// The point of mana that comes at tick 588 is lost, since the bar is full until the first play is paid at 600. The next
// point comes at 672.
TEST(MatchTest, APlayCanBePaidThoughManaWasLostBeforeTheOneBeforeIt)
{
    const auto system = NewMatch();
    TickTo(*system, 580);
    // The 5 points at the start and those of ticks 0, 84, 168, 252 and 336 fill the bar. The
    // points of 420 and 504 are already lost.
    ASSERT_EQ(system->GetEnergy(0), 10);
    const auto first = MakePlay(*system, {600, 0, "guard", 5000, 9000}, 1);
    system->AddAISystemCommand(first);
    // The first play costs 3 and leaves 7, so this cost is 8. An estimate that counted the lost
    // point of tick 588 would answer 8 ticks instead of 92.
    const int cost = 11 - first->cost;
    EXPECT_EQ(system->GetTicksUntilEnoughEnergy(0, cost, false), 672 - 580);
    TickTo(*system, 672);
    EXPECT_EQ(system->GetEnergy(0), cost - 1);
    TickTo(*system, 673);
    EXPECT_EQ(system->GetEnergy(0), cost);
}

// All three plays are due at tick 50. Slot 0 goes before slot 1, and within a slot the ids are
// compared as numbers: 5 runs before 12, though "12" comes first as text.
TEST(MatchTest, PlaysRunBySlotAndActionNumberWheneverTheyCame)
{
    const auto system = NewMatch();
    struct Order : IAIEventListener
    {
        void OnAIEvent(const AIEvent& event) override
        {
            if (event.eventType == CARD_USED)
                cards += std::get<const AIConfig_UseCard*>(event.arg)->cardId + " ";
        }
        std::string cards;
    } order;
    system->Events().RegisterForAllEvents(order);
    system->AddAISystemCommand(MakePlay(*system, {50, 1, "wasps", 5000, 9000}, 3));
    system->AddAISystemCommand(MakePlay(*system, {50, 0, "archers", 5000, 9000}, 12));
    // Ready at tick 30 and delayed by 20, this play falls on tick 50 like the others.
    const auto delayed = system->NewUseCardCommand(0, 1, "guard", 30, 20, 5000, 9000);
    delayed->actionID = "5";
    system->AddAISystemCommand(delayed);
    TickTo(*system, 50);
    EXPECT_EQ(order.cards, "") << "the delay counts from the tick at which it could be paid";
    TickTo(*system, 51);
    EXPECT_EQ(order.cards, "guard archers wasps ");
}

TEST(MatchTest, ImplausibleAndRepeatedPlaysAreRefused)
{
    const auto system = NewMatch();
    std::string answers;
    // The callback notes each answer in order, so the text also shows how often a play was
    // answered. The cost of -1000 must have no effect.
    const auto add = [&](const TestPlay& play, int number, int level = 1) {
        const auto command = MakePlay(*system, play, number);
        command->level = level;
        command->cost = -1000;
        command->successCallback = [&](bool success) { answers += success ? "yes " : "no "; };
        system->AddAISystemCommand(command);
        return command;
    };
    // These four are refused while they are being added, before a tick has run.
    add({10, 7, "guard"}, 1);
    add({10, -1, "guard"}, 2);
    add({10, 0, "nothing"}, 3);
    add({10, 0, "guard"}, 4, 2'000'000'000);
    EXPECT_EQ(answers, "no no no no ");
    EXPECT_TRUE(system->IsDuplicateCommand("3")) << "its id is known";

    const auto good = add({10, 0, "guard", 5000, 9000}, 5);
    // The same number gives the same id. Only this second play is refused; the first stays in
    // force and leaves 5 + 1 - 3 = 3 points.
    add({10, 0, "guard", 5000, 9000}, 5);
    EXPECT_EQ(answers, "no no no no no ");
    const AISystem::AISystemSnapshot snapshot = system->CreateSnapshot();
    TickTo(*system, 20);
    EXPECT_EQ(answers, "no no no no no yes ");
    EXPECT_EQ(system->GetEnergy(0), 3) << "the card's own cost";

    system->RestoreAISystemState(snapshot);
    // The snapshot already knows this play, so adding it again must neither answer nor pay a
    // second time.
    system->AddAISystemCommand(good);
    TickTo(*system, 20);
    EXPECT_EQ(answers, "no no no no no yes ") << "a play is answered once, also when it runs again";
    EXPECT_EQ(system->GetEnergy(0), 3);
}

// Slot 1's play is due in the same tick and waits for nothing. Still no CARD_USED follows, because
// slot 0 comes first and its missing predecessor stops the tick.
TEST(MatchTest, APlayAfterAMissingOneStopsTheTick)
{
    const auto system = NewMatch();
    Recorder recorder(*system, {MISSED_ACTION, CARD_USED});
    const auto orphan = MakePlay(*system, {10, 0, "guard", 5000, 9000}, 2);
    orphan->lastActionID = "1";
    system->AddAISystemCommand(orphan);
    system->AddAISystemCommand(MakePlay(*system, {10, 1, "guard", 5000, 9000}, 3));
    TickTo(*system, 20);
    EXPECT_EQ(recorder.events, (std::vector<Recorder::Entry>{{10, MISSED_ACTION, 0}}));
}

// The 100 ticks after each Destroy() give the spell time to take effect. The tower brings one
// point, and the king raises the score from 1 to 3.
TEST(MatchTest, TowersScoreAndTheKingEndsTheMatch)
{
    const auto system = NewMatch(DoomData());
    TickTo(*system, 100);
    Destroy(*system, 1, 2);
    TickTo(*system, 200);
    EXPECT_EQ(system->Score(0), 1);
    EXPECT_EQ(system->Objective(0), 2);
    EXPECT_FALSE(system->MatchOver());
    Destroy(*system, 1, 4);
    TickTo(*system, 300);
    EXPECT_TRUE(system->MatchOver());
    EXPECT_EQ(system->CurrentState().matchEndedResult, "MATCH KING DESTROYED - SCORE IS SLOT 0 [3] SLOT 1 [0]");
}

TEST(MatchTest, ATowerLostInOvertimeEndsTheMatchAndChargesTheAbility)
{
    const auto data = DoomData();
    // These times are in seconds: regular time ends at tick 300 and overtime at 600. So tick 305
    // lies in overtime, and an end before 600 is due to the tower.
    data->regularTimer = 10;
    data->escalationTimer = 5;
    data->overtimeLength = 10;
    const auto system = NewMatch(data);
    TickTo(*system, 305);
    EXPECT_FALSE(system->MatchOver()) << "a tie goes on";
    Destroy(*system, 1, 1);
    TickTo(*system, 1000);
    const AISystemState state = system->CurrentState();
    EXPECT_EQ(state.matchEndedResult, "MATCH TOWER DESTROYED - SCORE IS SLOT 0 [1] SLOT 1 [0]");
    EXPECT_EQ(state.regularTimerResult, "SLOT 0 [0] SLOT 1 [0]");
    EXPECT_LT(state.matchEndedTick, 600);
    EXPECT_EQ(system->TotalTicks(), state.matchEndedTick + 1);
    // The cooldown of the player who took the tower is over at the current tick; the other's lasts
    // 600 ticks longer.
    EXPECT_EQ(state.players[0].specialCooldown, system->TotalTicks());
    EXPECT_EQ(state.players[1].specialCooldown, system->TotalTicks() + 600);
}

TEST(MatchTest, ThePlayedCardIsReplacedAfterTheCooldown)
{
    const auto data = std::make_shared<TestGameData>();
    data->manaInterval = 1;
    // Slot 0 plays in both rounds. Teams are counted from the local player, so slot 0 is team 0
    // when local is 0 and team 1 when local is 1.
    for (int local : {0, 1}) {
        const auto system = MakeMatch(data, local);
        Recorder recorder(*system, {CARD_LOAD});
        system->AddAISystemCommand(MakePlay(*system, {10, 0, "guard", 5000, 9000}, 1)); // this card is replaced at once
        system->AddAISystemCommand(MakePlay(*system, {20, 0, "guard", 5000, 9000}, 2));
        TickTo(*system, 21);
        EXPECT_EQ(system->CurrentState().players[0].cooldown, 49);
        EXPECT_EQ(system->CurrentState().players[0].useCount, 1);
        TickTo(*system, 100);
        EXPECT_EQ(recorder.events, (std::vector<Recorder::Entry>{{39, CARD_LOAD, local}})) << "the number is the team";
    }
}

TEST(MatchTest, GoingBackLeavesATrailForTheReport)
{
    const auto system = NewMatch();
    TickTo(*system, 300);
    const AISystem::AISystemSnapshot snapshot = system->CreateSnapshot();
    TickTo(*system, 420);
    // The texts and the pause all come after the snapshot. Restoring lifts the pause but keeps the
    // texts, and marks in each that the match went back, here from 420 to 300.
    system->AppendRestoreSimTicks("420[?310],");
    system->AppendLateUseCardCommandId("5");
    system->PauseAI();
    system->RestoreAISystemState(snapshot);
    EXPECT_TRUE(system->ShouldTick());
    EXPECT_EQ(system->TotalTicks(), 300);
    EXPECT_EQ(system->CurrentState().restoreSimTicks, "420[?310],<R>420[>300],");
    EXPECT_EQ(system->CurrentState().lateUseCardCommandIds, "5,<R>");
}

TEST(MatchTest, TheLocalPlayerStandsAtSmallY)
{
    for (int local : {0, 1}) {
        const auto system = MakeMatch(std::make_shared<TestGameData>(), local);
        AddTowers(*system);
        system->AddAISystemCommand(MakePlay(*system, {10, local, "barracks", 4500, 9500}, 1));
        // The point 4500, 9500 lies in cell 4, 9. First the play on its way claims the cell, then
        // the building stands on it.
        EXPECT_NE(system->SnapInSpawnableArea({4, 9}, 1, false), (IntVector2{4, 9})) << "reserved";
        TickTo(*system, 20);
        EXPECT_NE(system->SnapInSpawnableArea({4, 9}, 1, false), (IntVector2{4, 9})) << "taken";
        bool found = false;
        for (const AgentView& agent : system->Agents())
            if (agent.DataID() == "barracks") {
                found = true;
                EXPECT_EQ(agent.GetPosition(), (IntVector2{4500, 9500})) << local;
                EXPECT_EQ(agent.Team(), 0);
            }
        EXPECT_TRUE(found);

        struct Places : IAIEventListener
        {
            void OnAIEvent(const AIEvent& event) override
            {
                // std::get throws for an event without spawn data. So this listener is registered
                // after the ticks, just before the restore that announces the units again.
                const auto& unit = std::get<SpawnedAgentData>(event.arg);
                places[unit.data->dataID] = {unit.spawnX, unit.spawnY};
            }
            std::map<std::string, IntVector2> places;
        } spawned;
        // The opponent's tower is 1500 units from this point. The last argument decides whether it
        // counts: 2 finds it, 4 leaves it out.
        const auto inRange = system->GetAgentsFromRange({14500, 24000}, local, 2, 1, 2);
        ASSERT_EQ(inRange.size(), 1U);
        EXPECT_EQ(inRange.front().GetPosition(), (IntVector2{14500, 25500}));
        EXPECT_TRUE(system->GetAgentsFromRange({14500, 24000}, local, 2, 1, 4).empty()) << "4 spares buildings";
        system->Events().RegisterForAllEvents(spawned);
        system->RestoreAISystemState(system->CreateSnapshot());
        EXPECT_EQ(spawned.places["barracks"], (IntVector2{4500, 9500}));
        EXPECT_EQ(spawned.places["keep"], (IntVector2{0, 0})) << "towers have no place where they entered";
        EXPECT_EQ(system->GetAgentFromID(1).SpawnY(), 0);
    }
}

TEST(MatchTest, WhatAListenerAsksForWaitsForTheEndOfTheTick)
{
    const auto system = NewMatch();
    // Tick 0 reports second 1 too. It must be over before the meddler is registered, so that it
    // first reacts at tick 30.
    TickTo(*system, 10);
    struct Meddler : IAIEventListener
    {
        AISystem& system;
        AISystem::AISystemSnapshot snapshot;
        explicit Meddler(AISystem& system) : system(system), snapshot(system.CreateSnapshot()) {}
        void OnAIEvent(const AIEvent& event) override
        {
            if (event.eventType != ON_TICK_HIT_SECOND)
                return;
            // The restore waits for the end of the running tick, and the nested Tick() is dropped.
            // If it ran later, the count would be 11 instead of 10.
            if (event.Number() == 1)
                system.RestoreAISystemState(snapshot);
            system.Tick();
            if (event.Number() == 2)
                system.CleanUp();
        }
    } meddler(*system);
    system->Events().RegisterForAllEvents(meddler);
    while (system->TotalTicks() < 30)
        system->Tick();
    system->Tick();
    EXPECT_EQ(system->TotalTicks(), 10);
    // Starting at 40 skips tick 30, so the next event is second 2 in tick 60. That tick is
    // completed before the clean-up, hence 61, and the remaining calls do nothing.
    meddler.snapshot.totalTicks = 40;
    system->RestoreAISystemState(meddler.snapshot);
    for (int i = 0; i < 50; ++i)
        system->Tick();
    EXPECT_EQ(system->TotalTicks(), 61);
    EXPECT_FALSE(system->ShouldTick());
    EXPECT_EQ(AISystem::Instance(), nullptr);
}

TEST(MatchTest, GoesOnAfterAListenerHasThrown)
{
    const auto system = NewMatch();
    struct Thrower : IAIEventListener
    {
        bool isBroken = true;
        void OnAIEvent(const AIEvent& event) override
        {
            // std::exchange clears the flag before the throw and is reached only for a TICK event,
            // so just the first one fails.
            if (event.eventType == TICK && std::exchange(isBroken, false))
                throw std::runtime_error("broken");
        }
    } thrower;
    system->Events().RegisterForAllEvents(thrower);
    EXPECT_THROW(system->Tick(), std::runtime_error);
    // Whether the broken tick was counted is left open. The next one must run: a system that still
    // thought itself inside a tick would drop the call as a nested one.
    const int ticks = system->TotalTicks();
    system->Tick();
    EXPECT_EQ(system->TotalTicks(), ticks + 1);
}

TEST(MatchTest, GameDataThatCannotCarryAMatchIsRefusedAtOnce)
{
    const auto data = std::make_shared<TestGameData>();
    const auto system = MakeMatch(data);
    // A known card passes, so it is the unknown one that fails the set-up. After that, Tick()
    // leaves the count at 0.
    EXPECT_TRUE(system->AddCardsForSlot(0, {{"guard", 1}}, {}, true));
    EXPECT_FALSE(system->AddCardsForSlot(1, {{"gnome", 1}}, {}, true));
    EXPECT_FALSE(system->SetUpError().empty());
    system->Tick();
    EXPECT_EQ(system->TotalTicks(), 0);

    data->manaInterval = 0;
    EXPECT_FALSE(MakeMatch(data)->SetUpError().empty());
}

} // namespace Tzor::Simulation
