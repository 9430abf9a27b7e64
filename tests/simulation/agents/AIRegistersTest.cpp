/*
 * Checks how a unit's registers pass events to the match and how they count down waits. Units join
 * a small match, SendEvent or the wait methods are called on them directly, and the events or
 * counters that result are compared with fixed values.
 */
#include "../TestField.h"

namespace Tzor::Simulation {

using enum AIEventTypes;
using AIRegistersTest = TestField;

TEST_F(AIRegistersTest, RepeatedEventsAreDropped)
{
    using Events = std::vector<AIEventTypes>;
    // A repeated ATTACK passes, while a repeated MOVE, IDLE or DEATH does not. IDLE after ATTACK
    // or ATTACK_END first brings an ATTACK_COMPLETE that the test did not send; after MOVE it
    // brings none.
    for (const auto& [sent, heard] : std::vector<std::pair<Events, Events>>{
             {{MOVE, MOVE}, {MOVE}},
             {{MOVE, ATTACK, MOVE}, {MOVE, ATTACK, MOVE}},
             {{ATTACK, ATTACK}, {ATTACK, ATTACK}},
             {{DEATH, DEATH, DEATH_DAMAGE, DEATH_DAMAGE}, {DEATH, DEATH_DAMAGE}},
             {{ATTACK, IDLE, IDLE}, {ATTACK, ATTACK_COMPLETE, IDLE}},
             {{ATTACK_END, IDLE}, {ATTACK_END, ATTACK_COMPLETE, IDLE}},
             {{MOVE, IDLE}, {MOVE, IDLE}},
         }) {
        AIRegisters& unit = Add({.moveType = 1});
        for (AIEventTypes type : sent)
            unit.SendEvent(match, type);
        EXPECT_EQ(TakeEvents(), heard);
        EXPECT_EQ(unit.attacking, heard.back() == ATTACK);
    }

    Add({.moveType = 3}).SendEvent(match, HEALTH_UPDATED, 7);
    match.state.agents.Create().registers.SendEvent(match, ATTACK);
    EXPECT_EQ(TakeEvents(), Events{}) << "spells have no health to show, and who isn't in the match is silent";
}

TEST_F(AIRegistersTest, EventsCarryTheAgentUnlessTheyHaveAnArgument)
{
    AIRegisters& unit = Add({.specialIdentifier = 12});
    std::vector<AIEventArg> arguments;
    // Takes the place of the former handler, so this test reads its own list of arguments instead
    // of calling TakeEvents.
    match.onEvent = [&](const AIEvent& event) { arguments.push_back(event.arg); };
    unit.SendEvent(match, ATTACK);
    unit.SendEvent(match, HEALTH_UPDATED, 7);
    // The unit's specialIdentifier 12 wins over the 7 that is passed.
    unit.SendEvent(match, SPAWN_SPECIAL, 7);
    EXPECT_EQ(std::get<AgentArg>(arguments.at(0)), AgentArg{unit.agentIndex});
    EXPECT_EQ(std::get<int>(arguments.at(1)), 7);
    EXPECT_EQ(std::get<int>(arguments.at(2)), 12);
}

TEST_F(AIRegistersTest, WaitsFollowTheProgramSpeed)
{
    AIRegisters& unit = Add({});
    const auto count = [&] {
        unit.CountInterrupt(match);
        return std::pair(unit.interrupt, unit.interruptOverflow);
    };
    unit.boostCount = 10;
    // Two ticks are a wait of 200. A boosted count takes 130 off: 200 - 130 = 70, and the next one
    // leaves 0 with 60 to spare.
    unit.AddInterrupt(2);
    EXPECT_EQ(count(), std::pair(70, 0));
    EXPECT_EQ(count(), std::pair(0, 60));
    // 200 - 120 would be 80, but the wait stays at 100 at least. So 100 of the spare points are
    // used and 20 remain.
    unit.interruptOverflow = 120;
    unit.AddInterrupt(2);
    EXPECT_EQ(unit.interrupt, 100) << "what was too much shortens a later wait";
    EXPECT_EQ(unit.interruptOverflow, 20);

    // Boost and slow together cancel out: 100 + 30 - 30.
    unit.slowCount = 1;
    EXPECT_EQ(unit.GetProgramSpeed(match), 100);
    unit.boostCount = 0;
    EXPECT_EQ(unit.GetProgramSpeed(match), 70);
    unit.freezeCount = 1;
    EXPECT_EQ(count(), std::pair(100, 20)) << "nothing moves in a frozen unit";
}

} // namespace Tzor::Simulation
