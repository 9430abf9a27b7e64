/*
 * Feeds short hand-written programs to the interpreter and checks which registers they leave
 * behind, above all pc, timer and interrupt. Most tests add a unit through Acting and step it with
 * Run, which leaves out the rest of the match's tick. COUNT_TIMER serves as a probe there: timer
 * tells how often that spot in a program was passed. Where deaths, commands or several units
 * matter, a test ticks a whole match instead.
 */
#include "simulation/programs/AIProgram.h"

#include "../TestField.h"

namespace Tzor::Simulation {

using enum InstructionCode;

struct AIProgramTest : TestField
{
    // The order of the list matters: the third program is the one for AIAgent::ACT and the fourth
    // the one for AIAgent::DEATH.
    static AgentData Acting(AIProgram act, AIProgram death = {})
    {
        return {.health = 100, .programs = {{}, {}, std::move(act), std::move(death)}};
    }
    void Run(AIRegisters& unit, int ticks = 1)
    {
        for (int i = 0; i < ticks; ++i)
            ExecuteProgram(match, unit);
    }
};

TEST_F(AIProgramTest, AWaitEndsInTheTickInWhichTheProgramGoesOn)
{
    AIRegisters& unit = Add(Acting({{INT, 3}, {COUNT_TIMER}, {INT, 2}}));
    // INT 3 sets interrupt to 300 in the first tick and the next two bring it down to 100, so
    // COUNT_TIMER isn't reached before the fourth.
    Run(unit, 3);
    EXPECT_EQ(unit.timer, 0);
    unit.interruptOverflow = 120;
    Run(unit);
    EXPECT_EQ(unit.timer, 1);
    EXPECT_EQ(unit.interrupt, 100); // one of INT's two ticks; interruptOverflow has paid for the other
    EXPECT_EQ(unit.interruptOverflow, 20);
}

TEST_F(AIProgramTest, RelativeJumpsCountFromTheNextInstruction)
{
    // The result is always 0, so the first two jumps skip their COUNT_TIMER and the third doesn't.
    AIRegisters& unit = Add(Acting(
        {{JMP, 1}, {COUNT_TIMER}, {JMPZ, 1}, {COUNT_TIMER}, {JMPNZ, 1}, {COUNT_TIMER}, {RESET_PROG}, {DESTROY}}));
    // In each tick JMP goes from index 0 to 2 and JMPZ from 2 to 4, so only the COUNT_TIMER at 5
    // runs. RESET_PROG ends the tick with pc at 0, which keeps DESTROY out of reach.
    Run(unit, 3);
    EXPECT_EQ(unit.timer, 3);
    EXPECT_EQ(unit.pc, 0);
    EXPECT_FALSE(unit.destroy);
}

TEST_F(AIProgramTest, AProgramWithoutAWaitIsCutOffAndGoesOn)
{
    AIRegisters& endless = Add(Acting({{COUNT_TIMER}, {SET_CHARGE, 0}, {GOTO, 0}}));
    // A tick ends after 50 instructions, here 17 COUNT_TIMER, 17 SET_CHARGE and 16 GOTO. The next
    // tick goes on with the GOTO at index 2, and again 17 of its 50 instructions are COUNT_TIMER.
    Run(endless);
    EXPECT_EQ(endless.timer, 17);
    EXPECT_EQ(endless.pc, 2);
    Run(endless);
    EXPECT_EQ(endless.timer, 34);

    AIRegisters& ending = Add(Acting({{COUNT_TIMER}, {SET_SUB, 2}}));
    ending.freezeFrame = true;
    // Running off the end of a program ends the tick too, and the next one starts it from the top,
    // so timer rises by one per Run.
    Run(ending);
    EXPECT_EQ(ending.timer, 1);
    EXPECT_EQ(ending.subroutine, 1);
    EXPECT_TRUE(ending.freezeFrame);
    Run(ending);
    EXPECT_EQ(ending.timer, 2);
    EXPECT_FALSE(ending.freezeFrame);
}

TEST_F(AIProgramTest, NothingMovesWithoutAProgramOrBeforeTheUnitIsReady)
{
    AIRegisters& idle = Add(Acting({}));
    AIRegisters& early = Add({.programs = {{{COUNT_TIMER}}, {}, {{COUNT_TIMER}}, {}}});
    // stoneCount shows whether a tick gets as far as the countdowns: it stays at 5 if the unit has
    // no program to run or isn't ready for it.
    idle.stoneCount = early.stoneCount = 5;
    early.ready = false;
    Run(idle);
    Run(early);
    EXPECT_EQ(idle.stoneCount, 5);
    EXPECT_EQ(early.stoneCount, 5);
    EXPECT_EQ(early.timer, 0);
    // The deploy program runs although ready is still false, and the countdown goes with it.
    early.programIndex = AIAgent::DEPLOY;
    Run(early);
    EXPECT_EQ(early.stoneCount, 4);
    EXPECT_EQ(early.timer, 1);
}

TEST_F(AIProgramTest, ADeathInTheMiddleOfAProgramRunsAtOnce)
{
    AIRegisters& unit = Add(Acting({{COUNT_TIMER}, {KILL}, {DESTROY}}, {{CLEAR_TIMER}, {INT, 2}, {COUNT_TIMER}}));
    unit.immuneCount = 50;
    // KILL starts the death program within the same tick, in spite of immuneCount. CLEAR_TIMER
    // wipes the 1 that COUNT_TIMER left, and INT 2 waits with pc already on the instruction after
    // it, index 2.
    Run(unit);
    EXPECT_EQ(unit.programIndex, AIAgent::DEATH);
    EXPECT_EQ(unit.timer, 0);
    EXPECT_EQ(unit.pc, 2);
    EXPECT_EQ(unit.interrupt, 200);
    EXPECT_FALSE(unit.destroy);
}

// The unit dies whenever it acts, and its death program revives it. Game data may contain that, and the match must
// still go on.
TEST_F(AIProgramTest, AUnitThatAlwaysComesBackToLifeDoesNotHoldUpTheTick)
{
    AgentData data = Acting({{LABL}}, {{COUNT_TIMER}, {CHANGEPROG, AIAgent::ACT}});
    data.agentType = 2;
    data.lifetime = 33;
    const AIRegisters& unit = Add(data);
    TickTo(3);
    EXPECT_GE(unit.timer, 3);
    EXPECT_EQ(match.TotalTicks(), 3);
}

TEST_F(AIProgramTest, JumpsClearTheConditionWhetherTheyJumpOrNot)
{
    // No jump is taken: 7 isn't below 5, and in the second program GOTO_Z clears the condition for GOTONZ.
    AIRegisters& unit = Add(Acting({{GET_PARAM, 7}, {ISLT, 5}, {GOTONZ, 5}, {GOTONZ, 5}, {COUNT_TIMER}, {INT, 1}}));
    // A jump that was taken would land on the INT at index 5, past COUNT_TIMER, and timer would
    // stay 0.
    Run(unit);
    EXPECT_EQ(unit.timer, 1);
    AIRegisters& other = Add(Acting({{GET_PARAM, 7}, {ISGT, 5}, {GOTO_Z, 5}, {GOTONZ, 5}, {COUNT_TIMER}, {INT, 1}}));
    Run(other);
    EXPECT_EQ(other.timer, 1);
}

TEST_F(AIProgramTest, AUnitChangesItsOwnProgramAndThatOfItsTarget)
{
    AIRegisters& target = Add({.programs = {{}, {}, {}, {{COUNT_TIMER}, {INT, 1}}}}, 1);
    AIRegisters& unit =
        Add(Acting({{CHANGETARGPROG, AIAgent::DEATH}, {CHANGEPROG, AIAgent::DEATH}}, {{COUNT_TIMER}, {INT, 1}}));
    unit.targetID = target.agentIndex;
    // This pc lies past both instructions of the death program, so the change has to put it back
    // to the start for COUNT_TIMER to run in the next tick.
    target.pc = 5;
    Run(unit);
    for (AIRegisters* changed : {&unit, &target}) {
        // Neither death program has run yet: CHANGEPROG ends the tick, whereas KILL goes straight
        // on.
        EXPECT_EQ(changed->timer, 0);
        Run(*changed);
        EXPECT_EQ(changed->timer, 1);
    }
}

TEST_F(AIProgramTest, EventsOfAUnitsState)
{
    AIRegisters& unit = Add({});
    const auto run = [&](InstructionCode code, int parameter) {
        // Calls the instruction's function without the interpreter, so pc and waits play no part,
        // and returns only the events of this one call.
        Instruction{code, parameter}.Info().execute(match, unit, parameter);
        return TakeEvents();
    };
    using Events = std::vector<AIEventTypes>;
    using enum AIEventTypes;
    unit.aiState = 0;
    EXPECT_EQ(run(SETAISTATE, 1), Events{AWAKE});
    EXPECT_EQ(run(SETAISTATE, 2), Events{});
    EXPECT_EQ(run(SET_CHARGE, 1), Events{CHARGE_START});
    EXPECT_EQ(run(SET_STEALTH, 1), Events{STEALTH_START});
    EXPECT_EQ(run(SET_STEALTH, 0), Events{});
    unit.moveX = unit.moveY = 7;
    EXPECT_EQ(run(InstructionCode::EVENT, static_cast<int>(ATTACK)), Events{ATTACK});
    EXPECT_EQ(unit.moveX + unit.moveY, 0);
    unit.targetID = 3;
    // Both enums have a DEACTIVATE, and the using enum in this function hides the instruction's,
    // so that one must be qualified.
    EXPECT_EQ(run(InstructionCode::DEACTIVATE, 0), Events{AIEventTypes::DEACTIVATE});
    EXPECT_FALSE(unit.active || unit.ready || unit.interactable || unit.targetID != 0);
}

// No program that game data can contain breaks a match.
TEST_F(AIProgramTest, AnyProgramRuns)
{
    SeededRandom random(5);
    const auto number = [&] {
        // The smallest int is written as a difference because 2147483648 doesn't fit into an int.
        constexpr int ODD[] = {-2147483647 - 1, 2147483647, -1, 99, 100000};
        return random.Next(4) == 0 ? ODD[random.Next(5)] : random.Next(8);
    };
    const auto program = [&] {
        AIProgram result;
        for (int i = 0; i < 8; ++i)
            result.push_back({static_cast<InstructionCode>(random.Next(static_cast<int>(ERR) + 1)), number()});
        // Gives a program that gets this far a wait, so that it doesn't depend on the instruction
        // limit to end its tick.
        result.push_back({INT, 1});
        return result;
    };
    for (int round = 0; round < 50; ++round) {
        Match field(gameData, {.matchID = "any"});
        for (int i = 0; i < 8; ++i) {
            AgentData data = {.targetFriendly = random.Next(3),
                              .targetType = random.Next(5),
                              .moveType = random.Next(4),
                              .attackOriginOnSelf = random.Next(2),
                              .lifetime = number(),
                              .health = number(),
                              .hitSpeed = random.Next(2) * 500,
                              .sight = 14,
                              .range = random.Next(14),
                              .splashDiameter = random.Next(9),
                              .separateKnockback = random.Next(3),
                              .targetCount = random.Next(4),
                              .separateDamageOrders = random.Next(2),
                              .damage = random.Next(300) - 50,
                              .knockbackForce = random.Next(900),
                              .spawnUnitID = {"guard"},
                              .spawnCount = {1},
                              .gridSpeed = number()};
            data.programs = {program(), program(), program(), program()};
            AIAgent& agent = field.state.agents.Create();
            // Both sides share a band from 14000 to 17999 in y, so that the units come near each
            // other.
            agent.registers.ApplyData(i % 2, random.Next(18000), 14000 + random.Next(4000),
                                      std::make_shared<const AgentData>(std::move(data)));
            agent.registers.programIndex = random.Next(4);
            field.AddAISystemCommand(0, CreateAgentAISystemCommand{agent.place});
        }
        while (field.TotalTicks() < 40 && field.ShouldTick())
            field.Tick();
        // A match may be over before tick 40, so the test asks only that it got going; the real
        // check is that the loop ends at all.
        EXPECT_GT(field.TotalTicks(), 0);
    }
}

TEST(InstructionTest, ListingsShowParametersAndStates)
{
    EXPECT_EQ((Instruction{GOTO, 13}).ToString(), "GOTO - 13");
    EXPECT_EQ((Instruction{CHANGEPROG, 3}).ToString(), "CHANGEPROG - DEATH");
    EXPECT_EQ((Instruction{CHANGETARGPROG, 9}).ToString(), "CHANGEPROG _ 9");
    EXPECT_EQ((Instruction{KILL}).ToString(), "KILL");
    EXPECT_EQ((Instruction{SPAWN_RAND_OP_CARD}).ToString(), "NOOP");
}

} // namespace Tzor::Simulation
