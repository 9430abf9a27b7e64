#include "simulation/programs/Instructions.h"

#include "../TestField.h"

namespace Tzor::Simulation {

struct MovementInstructionsTest : TestField
{
    // The step toward a target at that position.
    IntVector2 Step(AIRegisters& unit, IntVector2 target, int objective = 0)
    {
        AIRegisters& other = Add({}, 1 - unit.slot, target);
        other.objective = objective;
        unit.targetID = other.agentIndex;
        unit.result = 5;
        AICommand_GetMove(match, unit, 0);
        return {unit.moveX, unit.moveY};
    }
};

TEST_F(MovementInstructionsTest, SpeedDependsOnStateAndEffects)
{
    const AgentData data = {.moveType = 2, .gridSpeed = 60, .chargeGridSpeed = 120, .stealthGridSpeed = 90};
    struct Case
    {
        int AIRegisters::*first;
        int AIRegisters::*second;
        int step;
    };
    for (const auto& [first, second, step] : std::vector<Case>{
             {&AIRegisters::result, &AIRegisters::result, 60},
             {&AIRegisters::charge, &AIRegisters::charge, 120},
             {&AIRegisters::charge, &AIRegisters::stealth, 90}, // stealth wins
             {&AIRegisters::boostCount, &AIRegisters::boostCount, 78},
             {&AIRegisters::tailwindCount, &AIRegisters::boostCount, 96},
             {&AIRegisters::tailwindCount, &AIRegisters::slowCount, 60},
             {&AIRegisters::stunCount, &AIRegisters::boostCount, 0},
         }) {
        AIRegisters& unit = Add(data);
        unit.*first = unit.*second = 1;
        EXPECT_EQ(Step(unit, {9000, 9512}), (IntVector2{0, step}));
        EXPECT_EQ(unit.result, 5);
    }
    AIRegisters& charging = Add(data, 1);
    charging.charge = charging.boostCount = 1;
    AICommand_GetMoveStraight(match, charging, 0); // this instruction ignores the boost
    EXPECT_EQ(charging.moveY, -120);
}

TEST_F(MovementInstructionsTest, ArrivesAtItsTargetOrFixedPoint)
{
    AIRegisters& unit = Add({.moveType = 1, .gridSpeed = 60});
    TakeEvents();
    EXPECT_EQ(Step(unit, {9001, 8999}), (IntVector2{0, 0}));
    EXPECT_EQ(unit.result, 0);
    EXPECT_EQ(TakeEvents(), std::vector{AIEventTypes::MOVE});
    unit.staticTargetY = 5000; // a fixed point without its x counts as none
    EXPECT_EQ(Step(unit, {9512, 9000}), (IntVector2{60, 0}));
    unit.staticTargetX = 9000;
    EXPECT_EQ(Step(unit, {9512, 9000}), (IntVector2{0, -60}));
    unit.targetID = 0;
    AICommand_GetMove(match, unit, 0);
    EXPECT_EQ(unit.moveY, 0);
}

TEST_F(MovementInstructionsTest, GroundUnitsWalkAlongTheLanesToATower)
{
    const AgentData data = {.moveType = 1, .gridSpeed = 1000};
    // The unit heads for a point that is 2000 ahead in y. In x, the point is halfway to the nearest lane (750 of 1500)
    // if the target is the king tower, or halfway to the target (2000 of 4000) if that is a side tower.
    const IntVector2 toKing = Step(Add(data, 0, {2000, 9000}), {9000, 29000}, 4);
    EXPECT_EQ(toKing.y / 8, toKing.x * 2000 / 750 / 8);
    EXPECT_GT(toKing.x, 0);
    EXPECT_EQ(Step(Add(data, 1, {16000, 23000}), {9000, 3000}, 4), toKing * -1);
    const IntVector2 toSide = Step(Add(data, 0, {10500, 9000}), {14500, 25500}, 1);
    EXPECT_EQ(toSide.x, toSide.y);
    // Past the towers, and in the air, a unit goes straight.
    EXPECT_EQ(Step(Add(data, 0, {9000, 24000}), {14000, 24000}, 4).y, 0);
    EXPECT_EQ(Step(Add({.moveType = 2, .gridSpeed = 1000}, 0, {2000, 9000}), {9000, 9000}, 4).y, 0);
}

TEST_F(MovementInstructionsTest, JumpersCrossTheRiverStraight)
{
    AIRegisters& unit = Add({.moveType = 1, .canJumpRiver = 1, .gridSpeed = 100}, 0, {9000, 14450});
    unit.tailwindCount = unit.boostCount = 1;
    TakeEvents();
    EXPECT_EQ(Step(unit, {12000, 17450}), (IntVector2{0, 130})); // the tailwind doesn't speed up the jump
    EXPECT_EQ(TakeEvents(), (std::vector{AIEventTypes::MOVE, AIEventTypes::JUMP_START}));
    unit.boostCount = 0;
    unit.posY = 16000;
    EXPECT_EQ(Step(unit, {12000, 17450}), (IntVector2{0, 130}));
    unit.posY = 17500;
    EXPECT_EQ(Step(unit, {12000, 17500}).y, 0);
    EXPECT_EQ(unit.riverJumpY, 0);
    EXPECT_EQ(TakeEvents().back(), AIEventTypes::JUMP_END);
}

TEST_F(MovementInstructionsTest, WhoeverWalksToAFighterCrossesOnTheBridgeOnTheirWay)
{
    struct Case
    {
        const char* where;
        IntVector2 from;
        IntVector2 to;
        IntVector2 step;
    };
    const AgentData data = {.moveType = 1, .gridSpeed = 100};
    for (const Case& c : std::vector<Case>{
             {"along the bank", {8000, 14450}, {5000, 17450}, {-99, 0}},
             {"to the bridge between them, not to the nearer one", {8000, 14450}, {12000, 17450}, {99, 0}},
             {"straight over the bridge, also on its last steps", {5440, 17400}, {8440, 17500}, {0, 99}},
             {"and back", {5440, 14600}, {8440, 14500}, {0, -99}},
         }) {
        EXPECT_EQ(Step(Add(data, 0, c.from), c.to), c.step) << c.where;
        AIRegisters& homeward = Add(data, 0, c.from); // has a tower as its target, but walks to its fixed point
        homeward.staticTargetX = c.to.x;
        homeward.staticTargetY = c.to.y;
        EXPECT_EQ(Step(homeward, {9000, 29000}, 4), c.step) << c.where;
    }
    // A unit on its way to a tower isn't turned aside at the river: its lane leads over a bridge anyway.
    EXPECT_GT(Step(Add(data, 0, {8000, 14450}), {14500, 25500}, 1).y, 0);
}

TEST_F(MovementInstructionsTest, KnowsWhenItLeavesTheField)
{
    for (const auto& [position, outside] : std::vector<std::pair<IntVector2, int>>{
             {{0, 0}, 0}, {{18000, 32000}, 0}, {{18001, 5}, 1}, {{-1, 5}, 1}, {{5, 32001}, 1}, {{5, -1}, 1}}) {
        AIRegisters& unit = Add({}, 0, position);
        AICommand_InWorld(match, unit, 0);
        EXPECT_EQ(unit.result, outside) << position.x << " " << position.y;
    }
}

TEST_F(MovementInstructionsTest, FixedPoints)
{
    AIRegisters& parent = Add({}, 0, {5000, 5000});
    AIRegisters& unit = Add({.health = 5, .programs = {{}, {}, {}, {{InstructionCode::DESTROY}}}}, 0, {6000, 6000});
    unit.spawnX = 6000;
    unit.spawnY = 6100;
    AICommand_SetStaticPositionAsOrigin(match, unit, 0);
    EXPECT_EQ(unit.staticTargetY, 6100);
    AICommand_MaxDistancetStaticPosition(match, unit, 4); // without a parent nothing happens
    EXPECT_EQ(unit.staticTargetY, 6100);

    unit.linkedParentAgentID = parent.agentIndex;
    unit.targetID = Add({}, 1, {5000, 6024}).agentIndex;
    AICommand_SetStaticPositionAsTarget(match, unit, 0);
    AICommand_GetDistanceToStatic(match, unit, 0);
    EXPECT_EQ(unit.result, 899); // the distance is 1000: FPoint::Sqrt2 makes it 999, and GridDistance takes off 100
    AICommand_MaxDistancetStaticPosition(match, unit, 4);
    // The point should now be 2000 from the spawn position. It is 2216 from it, since AIMath::WithLength takes the 1024
    // from the parent to the old point for 924: 2000 * 1024 / 924 = 2216.
    EXPECT_EQ(unit.staticTargetX, 6000);
    EXPECT_NEAR(unit.staticTargetY, 6100 + 2216, 1);
    unit.staticTargetX = unit.staticTargetY = 5000;
    AICommand_MaxDistancetStaticPosition(match, unit, 4);
    EXPECT_EQ(unit.staticTargetY, 6100);

    unit.targetID = 99;
    AICommand_SetStaticPositionAsTarget(match, unit, 0);
    EXPECT_TRUE(unit.destroy);
}

} // namespace Tzor::Simulation
