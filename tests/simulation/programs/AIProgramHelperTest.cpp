/*
 * Tests how a unit's stats and a list of modules are turned into one program for each state. The
 * helper picks the modules whose conditions fit the unit, reads their text as instructions, and
 * joins them into one list with adjusted jumps. Without a list it uses built-in modules. The
 * expected programs are written out, so a jump parameter can be checked by counting from index 0.
 */
#include "simulation/programs/AIProgramHelper.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/data/AgentData.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

using enum InstructionCode;

namespace {

// All states are built, but only the program for ACT is returned.
AIProgram ActOf(const std::vector<AIProgramData>& modules, const AgentData& data = {})
{
    return AIProgramHelper(modules).BuildPrograms(data)[AIAgent::ACT];
}

// The module has no conditions, so it fits a unit unless the test adds some.
AIProgramData Act(std::vector<std::string> commands)
{
    return {.state = AIAgent::ACT, .commands = std::move(commands)};
}

// The program of a state for which no module fits.
const AIProgram nothing = {{CHANGEPROG, AIAgent::DEATH}};

} // namespace

// Blanks around a parameter are ignored, but a name must match exactly: a blank before the colon
// or small letters give ERR. If the only instruction is left out, the state gets the same program
// as one without modules. For WAIT, a rest of 16 milliseconds counts as a whole tick: 48 = 33 + 15
// gives 1, and 49 = 33 + 16 gives 2.
TEST(AIProgramHelperTest, ReadsTheTextOfInstructions)
{
    AgentData data;
    data.deployTime = 50;
    data.range = 7;
    for (const auto& [text, expected] : std::vector<std::pair<const char*, AIProgram>>{
             {"INT:5", {{INT, 1}}},
             {"GOTO:", {{GOTO, 0}}},
             {"GOTO: +3 ", {{GOTO, 3}}},
             {"GOTO : 3", {{ERR}}},
             {"goto:3", {{ERR}}},
             {"JMP:3", {{ERR}}},
             {"RESET_PROG:0", {{ERR}}},
             {"GO\nTO:3", {{GOTO, 3}}},
             {"SPAWN:1:2", nothing}, // malformed instructions are left out
             {"SPAWN", nothing},
             {"INRANGE:hrn", {{INRANGE, 7}}},
             {"INRANGE:nonsense", {{INRANGE, 0}}},
             {"SET_SUB:sdt", {{SET_SUB, 1}}}, // the stat is in milliseconds; a tick takes 33
             {"CHECK_TIMER:1000", {{CHECK_TIMER, 30}}},
             {"WAIT:sdt", {{WAIT, 2}}}, // waits are rounded, other times truncated
             {"WAIT:15", {{WAIT, 0}}},
             {"WAIT:16", {{WAIT, 1}}},
             {"WAIT:48", {{WAIT, 1}}},
             {"WAIT:49", {{WAIT, 2}}},
             {"WAIT:500", {{WAIT, 15}}},
         })
        EXPECT_EQ(ActOf({Act({text})}, data), expected) << text;
}

TEST(AIProgramHelperTest, ChainsTheModulesThatFitTheUnit)
{
    AIProgramData movement = Act({"GOTO:2", "LABL:0"});
    movement.bypass = true;
    AIProgramData special = Act({"KILL:0"});
    special.special = 4;
    AIProgramData second = Act({"TARG:0"});
    // The count is that of the instructions already in the program, so this module never fits in
    // first place.
    second.orConditions = {"count>=1"};

    // The first two modules don't fit. Jumps are written relative to their module: the last
    // movement starts at index 3, so its GOTO:2 becomes 5. The first movement opens the program,
    // and its leading jump turns into LABL, since it would otherwise skip the movement.
    EXPECT_EQ(ActOf({second, special, movement, second, movement}),
              (AIProgram{{LABL}, {LABL}, {TARG}, {GOTO, 5}, {LABL}}));
    // With a special behaviour of 4 the ordinary module no longer fits, and the special one takes
    // its place.
    EXPECT_EQ(ActOf({movement, special}, {.specialBehaviorAct = 4}), AIProgram{{KILL}});
    EXPECT_EQ(ActOf({movement}, {.specialBehaviorAct = 4}), nothing);
}

TEST(AIProgramHelperTest, GameDataMayAddStates)
{
    const AIProgramData sleep = {.state = 5, .commands = {"INT:0"}};
    // The huge state must be dropped rather than given a place, since the result is a vector
    // indexed by state.
    const AIProgramData absurd = {.state = 2'000'000'000, .commands = {"INT:0"}};
    const std::vector<AIProgram> programs = AIProgramHelper(std::vector{sleep, absurd}).BuildPrograms({});
    EXPECT_EQ(programs.at(5), (AIProgram{{INT, 1}}));
    // State 4 lies between the used ones and has no module, so its program stays empty.
    EXPECT_TRUE(programs.at(4).empty());
    EXPECT_LT(programs.size(), 100U);
}

TEST(AIProgramHelperTest, ConditionsAreReadToTheLetter)
{
    const AgentData data = {.moveType = 1, .range = 5};
    for (const auto& [text, holds] : std::vector<std::pair<const char*, bool>>{
             {"bmv==1", true},
             {"bmv!=1", false},
             {"hrn>=5", true},
             {"hrn<=4", false},
             {"hrn>5", false},
             {"hrn<6", true},
             {"hrn >= 5", false}, // there is no stat whose name ends in a blank
             {"count>0", false},  // no instructions precede the module
             {"bmv=2", true},     // not a comparison: ignored
             {"bmv==two", true},  // compares with a word: ignored
             {"bmv==2==2", true}, // two comparisons: ignored
         }) {
        AIProgramData module = Act({"TARG:0"});
        module.andConditions = {text};
        EXPECT_EQ(ActOf({module}, data) == AIProgram{{TARG}}, holds) << text;
        // A single condition must mean the same in either list, so each text is tried in both.
        std::swap(module.andConditions, module.orConditions);
        EXPECT_EQ(ActOf({module}, data) == AIProgram{{TARG}}, holds) << text;
    }
    AIProgramData module = Act({"TARG:0"});
    module.andConditions = {"bmv==1", "hrn==5"};
    // All of the first list must hold, but one of the second is enough: bmv==2 fails here and
    // hrn==5 carries it. Once bmv==2 joins the first list, the module is left out.
    module.orConditions = {"bmv==2", "hrn==5"};
    EXPECT_EQ(ActOf({module}, data), AIProgram{{TARG}});
    module.andConditions.push_back("bmv==2");
    EXPECT_NE(ActOf({module}, data), AIProgram{{TARG}});
}

TEST(BuiltInModulesTest, UnitsWithoutModulesGetAProgramMadeOfTheirStats)
{
    const auto build = [](const AgentData& data, int state) { return AIProgramHelper().BuildPrograms(data)[state]; };

    const AIProgram walker = build({.moveType = 1, .hitSpeed = 1000, .sight = 11, .range = 2}, AIAgent::ACT);
    // The attack fills indexes 0 to 12 and the movement begins at 14. The jump at 13 leads to 21,
    // the size of the program, and so past the movement. The jumps to 14 are the way from the
    // attack into the movement.
    EXPECT_EQ(walker, (AIProgram{{LABL},       {TARG},       {INRANGE, 11},   {GOTONZ, 6}, {CLEAR_TARG}, {GOTO, 14},
                                 {INRANGE, 2}, {GOTO_Z, 14}, {REG_DAMAGE, 2}, {ATK_DELAY}, {GOTO_Z, 13}, {ATK_END},
                                 {GOTO, 13},   {GOTO, 21},   {LABL},          {HAS_TARG},  {GOTONZ, 18}, {GETOBJ},
                                 {GETMOVE},    {ADDMOVE},    {GOTO, 22}}));

    // Without an attack the program begins with the movement. With both a charge time and a stealth time the unit
    // neither charges nor hides.
    const AIProgram both = build({.moveType = 1, .chargeTime = 500, .stealthTime = 500}, AIAgent::ACT);
    EXPECT_EQ(both.size(), 8u);
    EXPECT_EQ(both.front().code, LABL);
    const AIProgram hider =
        build({.moveType = 2, .stealthTime = 1000, .hitSpeed = 1000, .moveDamage = 3}, AIAgent::ACT);
    ASSERT_EQ(hider.size(), 34u);
    EXPECT_EQ(hider[13], (Instruction{GOTO, 34}));
    EXPECT_EQ(hider[20], (Instruction{GET_PARAM, 3}));
    EXPECT_EQ(hider[25].code, GET_STEALTH);
    // The stealth time of 1000 milliseconds becomes 1000 / 33 = 30 ticks.
    EXPECT_EQ(hider[27], (Instruction{CHECK_TIMER, 30}));
    EXPECT_EQ(hider[31], (Instruction{SET_STEALTH, 1}));
    EXPECT_EQ(hider[33], (Instruction{GOTO, 35}));

    // This unit has no range, so the splash diameter of 5 serves as one. The jump to 8 passes over
    // the damage and the waits that follow it, but not over the interaction.
    EXPECT_EQ(build({.moveType = 3, .canPush = 1, .splashDiameter = 5, .damage = 9}, AIAgent::ACT),
              (AIProgram{{TARG},
                         {INRANGE, 5},
                         {GOTO_Z, 8},
                         {REG_DAMAGE, 2},
                         {WAIT, 0},
                         {WAIT_PRJTL},
                         {EVENT, 13},
                         {WAIT, 0},
                         {SET_INTERACT, 1},
                         {WAIT, 0},
                         {SET_INTERACT, 0},
                         {KILL},
                         {CHANGEPROG, 3}}));
    EXPECT_EQ(build({.lifetime = 1}, AIAgent::ACT), AIProgram{{LABL}});
    EXPECT_EQ(build({.deployTime = 1000}, AIAgent::DEPLOY), (AIProgram{{EVENT, 4}, {WAIT, 30}, {CHANGEPROG, 1}}));
    // This unit strikes when it appears. Its spawn damage, 70, is also the range of that strike.
    EXPECT_EQ(
        build(
            {.canPush = 1, .lifetime = 5, .spawnDamage = 70, .spawnDamageDiameter = 4, .spawnOnSpawnUnitID = {"guard"}},
            AIAgent::SPAWN),
        (AIProgram{{EVENT, 8},
                   {SPAWN, 1},
                   {TARG},
                   {EVENT, 22},
                   {INRANGE, 70},
                   {GOTO_Z, 7},
                   {REG_DAMAGE, 1},
                   {SET_INTERACT, 1},
                   {CHANGEPROG, 2}}));
    EXPECT_EQ(build({}, AIAgent::DEATH), (AIProgram{{EVENT, 2}, {DEACTIVATE}, {DESTROY}}));
    // The times of 33 and 66 milliseconds become waits of 1 and 2 ticks. The first comes before
    // the strike and the second between DEACTIVATE and DESTROY. The jump to 8 skips only the
    // damage, so the unit is removed in either case.
    EXPECT_EQ(build({.removeTime = 33, .destroyTime = 66, .spawnOnDeathUnitID = {"guard"}, .transformationSchedule = 3},
                    AIAgent::DEATH),
              (AIProgram{{EVENT, 2},
                         {SPAWN, 3},
                         {WAIT, 1},
                         {TARG},
                         {EVENT, 23},
                         {INRANGE, 0},
                         {GOTO_Z, 8},
                         {REG_DAMAGE, 3},
                         {DEACTIVATE},
                         {WAIT, 2},
                         {DESTROY}}));
}

} // namespace Tzor::Simulation
