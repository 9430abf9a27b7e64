/*
 * Checks how agents that overlap push each other apart. A field without running programs moves its
 * agents by the steps the test sets, then has the search look for overlaps and correct the
 * positions. Single cases show who gives way to whom, a second test covers turns, the river and
 * the borders, and a third runs a random crowd and compares a hash of all results. Which agents
 * look for overlaps depends on whether the tick and their index are even or odd, so the tick
 * counter and the order of adding matter.
 */
#include "../TestField.h"

namespace Tzor::Simulation {
namespace {

// Agents without programs, which move as the test tells them.
struct Field : TestField
{
    // Without a body the fixture would be abstract. With an empty one, a test can create as many
    // fresh fields as it needs.
    void TestBody() override {}

    std::vector<AIAgent*> agents;

    AIRegisters& Add(int x, int y, int slot, const AgentData& data)
    {
        AIRegisters& unit = TestField::Add(data, slot, {x, y});
        unit.interactable = true; // even if it is a spell, which by default isn't
        agents.push_back(match.GetAgentFromID(unit.agentIndex));
        return unit;
    }
    void Tick()
    {
        // The tree is built from the positions before the step and the overlaps are checked after
        // it. The tick is counted last, since its number decides whose turn it is.
        match.targets.BuildPlayerAndOpponentAgentsPositionsTree(agents);
        for (AIAgent* agent : agents) {
            agent->registers.posX += agent->registers.moveX;
            agent->registers.posY += agent->registers.moveY;
        }
        match.targets.CheckForOverlaps(agents);
        ++match.state.totalTicks;
    }
};

AgentData Unit(int moveType, int size, int weight)
{
    AgentData data;
    data.moveType = moveType;
    data.targetType = 2;
    data.size = size;
    data.weight = weight;
    return data;
}

} // namespace

TEST(TargetSearchOverlaps, PushesWhoOverlaps)
{
    // The values are used as moveType, so their order matters.
    enum
    {
        BUILDING,
        GROUND,
        AIR,
        SPELL
    };
    struct Case
    {
        const char* what;
        AgentData first; // looks for overlaps in this tick; stands at the lower x
        AgentData second;
        int distance;
        bool firstMoves;
        bool secondMoves;
    };
    // With size 2 an agent has a radius of 500, so two of them touch at a distance of 1000. The
    // results aren't symmetric: a light unit that looks for overlaps moves itself and the heavy
    // one, while a heavy one that looks moves neither. The feather and the giant overlap as well,
    // 250 + 750 against 800, and still stay.
    const Case cases[] = {
        {"equals", Unit(GROUND, 2, 4), Unit(GROUND, 2, 4), 400, true, true},
        {"equals that just touch", Unit(GROUND, 2, 4), Unit(GROUND, 2, 4), 1000, false, false},
        {"light against heavy", Unit(GROUND, 2, 2), Unit(GROUND, 2, 20), 400, true, true},
        {"heavy against light", Unit(GROUND, 2, 20), Unit(GROUND, 2, 2), 400, false, false},
        {"ground and air", Unit(GROUND, 2, 4), Unit(AIR, 2, 4), 400, false, false},
        {"both in the air", Unit(AIR, 2, 4), Unit(AIR, 2, 4), 400, true, true},
        {"a building stays", Unit(GROUND, 2, 4), Unit(BUILDING, 2, 4), 400, true, false},
        {"a building pushes", Unit(BUILDING, 2, 4), Unit(GROUND, 2, 4), 400, false, true},
        {"a feather beside a giant", Unit(GROUND, 1, 1), Unit(GROUND, 3, 1), 800, false, false},
        {"a spell over its own side", Unit(SPELL, 2, 4), Unit(GROUND, 2, 4), 400, false, false},
    };
    for (const Case& c : cases) {
        Field field;
        const int middle = 9000;
        field.match.state.totalTicks = 2; // in even ticks, agents with an odd index look for overlaps: here `first`
        AIRegisters& first = field.Add(middle, 10000, 0, c.first);
        AIRegisters& second = field.Add(middle + c.distance, 10000, 0, c.second);
        field.Tick();
        // The first stands at the lower x, so being pushed apart means a smaller x for it and a
        // larger one for the second.
        EXPECT_EQ(first.posX < middle, c.firstMoves) << c.what;
        EXPECT_EQ(second.posX > middle + c.distance, c.secondMoves) << c.what;
        // The second remembers the first exactly when the first was moved. Nobody walks here, so
        // the noted overlapX must be the whole change of position.
        EXPECT_EQ(second.overlapIDs.Contains(1), c.firstMoves) << c.what;
        EXPECT_EQ(first.overlapX, first.posX - middle) << c.what;
    }
}

TEST(TargetSearchOverlaps, TakesTurnsAndKeepsStepsAndBorders)
{
    Field field;
    // The agents get the indexes 1 to 4 in this order, so the swimmer and the last one look in the
    // first tick, and `first` and the stray in the second.
    AIRegisters& first = field.Add(9000, 10000, 0, Unit(1, 2, 4));
    AIRegisters& swimmer = field.Add(1490, 15100, 0, Unit(1, 1, 4));
    AIRegisters& stray = field.Add(5, 40, 0, Unit(2, 1, 4));
    field.Add(9300, 10200, 0, Unit(1, 2, 4));

    field.match.state.totalTicks = 1; // in odd ticks, agents with an even index look for overlaps
    stray.moveX = -20;
    field.Tick();
    EXPECT_EQ(swimmer.GetPosition(), IntVector2(1500, 14500));
    // It isn't the stray's turn, so it may stand outside the field for this tick.
    EXPECT_EQ(stray.GetPosition(), IntVector2(-15, 40));
    EXPECT_EQ(first.overlapX, 0) << "only noted in its own turn";

    stray.moveX = 0;
    first.moveX = 50;
    // Taken only now, because the first tick may have moved it already.
    const IntVector2 before = first.GetPosition();
    field.Tick();
    // In its own turn the stray is brought back to the border, from -15 to 0.
    EXPECT_EQ(stray.posX, 0);
    EXPECT_NE(first.posY, before.y);
    // At least 47 of the step of 50 must remain, although another unit stands in the way.
    EXPECT_GE(IntVector2::Dist(first.GetPosition(), before), 47) << "turned aside, not held up";
}

// Thousands of pushes of all kinds. The expected hash comes from a simple model that was written independently of the
// tested code.
TEST(TargetSearchOverlaps, MovesACrowdAlikeEverywhere)
{
    // A small generator of its own gives the same numbers on every platform; unsigned overflow
    // simply wraps. The expected hash depends on the order of the draws, so adding, removing or
    // swapping a call of random changes it.
    uint32_t state = 1;
    const auto random = [&](int limit) {
        state = state * 1103515245 + 12345;
        return static_cast<int>((state >> 16) % static_cast<uint32_t>(limit));
    };
    Field field;
    for (int i = 0; i < 60; ++i) {
        AgentData data;
        // Each digit is a move type and its frequency is its chance: 1 comes up in four of eight
        // draws, 0 and 3 in one each.
        data.moveType = "01111223"[random(8)] - '0';
        data.size = 1 + random(4);
        // From -1 to 8, so weights of zero and below are covered too.
        data.weight = random(10) - 1;
        data.targetType = random(5);
        data.targetFriendly = random(3);
        data.canPush = random(2);
        data.moveDamage = random(2);
        // Separate statements fix the order of the two draws, which function arguments would not.
        const int x = 6000 + random(6000);
        const int y = 13000 + random(6000);
        AIRegisters& unit = field.Add(x, y, i % 2, data);
        unit.attacking = random(2) == 1;
    }
    uint32_t hash = 7;
    for (int tick = 0; tick < 100; ++tick) {
        for (AIAgent* agent : field.agents)
            if (random(4) == 0) {
                // From -60 to 60. About one agent in four gets a new step per tick, and the others
                // go on with their last one.
                agent->registers.moveX = random(121) - 60;
                agent->registers.moveY = random(121) - 60;
            }
        field.Tick();
        for (AIAgent* agent : field.agents) {
            const AIRegisters& unit = agent->registers;
            // Order counts in this hash, so a difference in any tick, agent or value carries on to
            // the end. Negative values wrap to unsigned in a defined way.
            for (int value : {unit.posX, unit.posY, unit.overlapX, unit.overlapIDs.size(), unit.riverSkipCount})
                hash = hash * 31 + static_cast<uint32_t>(value);
        }
    }
    EXPECT_EQ(hash, 242689962u);
}

} // namespace Tzor::Simulation
