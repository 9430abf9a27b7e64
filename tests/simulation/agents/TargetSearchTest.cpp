/*
 * Checks how a unit finds something to attack or to walk to. The first test goes through the
 * position tree and looks at distance, sight and ties. The second asks directly whether one agent
 * is a valid target for another, with one changed property per case. The third looks at the
 * towers, which give a unit its way when it has no enemy to fight. The fixture keeps a list of all
 * agents, because the tree is built from it.
 */
#include "../TestField.h"

#include <functional>

namespace Tzor::Simulation {
namespace {

struct TargetSearchTest : TestField
{
    std::vector<AIAgent*> agents;

    // Adds a ground unit that can attack ground and air. Its index is its place in the order of
    // adding, starting at 1, which the tests use to name the expected target.
    AIRegisters& Add(int slot, int x, int y, int moveType = 1)
    {
        AIRegisters& unit = TestField::Add(
            {.targetType = 2, .moveType = moveType, .size = 2, .sight = 10, .range = 2, .targetCount = 1}, slot,
            {x, y});
        agents.push_back(match.GetAgentFromID(unit.agentIndex));
        return unit;
    }
    AIRegisters& AddTower(int slot, int objective, int x, int y)
    {
        AIRegisters& tower = Add(slot, x, y, 0);
        tower.objective = objective;
        // Add has just appended the tower, so the last agent is the right one. Towers are looked
        // up by their place in this list, and setting the objective alone would not enter them.
        match.state.towers[slot].push_back(agents.back()->place);
        return tower;
    }
    int Closest(AIRegisters& unit)
    {
        // The tree is built anew for every question, since the tests move and add units in
        // between.
        match.targets.BuildPlayerAndOpponentAgentsPositionsTree(agents);
        const AIRegisters* closest = match.targets.GetClosestTargetAndDistance(unit);
        // No agent has the index 0, so it can stand for "nobody".
        return closest ? closest->agentIndex : 0;
    }
};

// Lets a case change a stat after the unit was created, although units see their data as constant.
// The change reaches everybody who shares the same data.
AgentData& Stats(AIRegisters& unit)
{
    return const_cast<AgentData&>(*unit.data);
}

} // namespace

TEST_F(TargetSearchTest, TakesTheNearestEnemyInSightAndTheOlderOfTwo)
{
    AIRegisters& unit = Add(0, 3000, 10000);
    // The own unit is only 100 away and must be passed over. The enemies 3 and 4 are both 3000
    // away, so the lower index wins.
    Add(0, 3000, 10100);
    Add(1, 3000, 13000);
    Add(1, 3000, 7000);
    EXPECT_EQ(Closest(unit), 3);
    EXPECT_EQ(unit.closestID, 3);
    // One unit closer than the other two: 2999.
    Add(1, 5999, 10000);
    EXPECT_EQ(Closest(unit), 5);

    // A unit sees 10 tiles (10000) far, plus its own radius.
    AIRegisters& watcher = Add(1, 3000, 20600);
    EXPECT_EQ(Closest(watcher), 2);
    watcher.posY += 1;
    EXPECT_EQ(Closest(watcher), 0);
}

TEST_F(TargetSearchTest, RefusesWhatCannotBeAttacked)
{
    struct Case
    {
        const char* what;
        std::function<void(AIRegisters& unit, AIRegisters& target)> change;
        bool valid;
    };
    // Every case starts with a valid pair, a ground unit and an enemy 1000 in front of it, and
    // changes only what it names. A case that is expected to be valid shows that the refusal
    // before or after it comes from one particular condition.
    const Case cases[] = {
        {"nothing special", [](auto&, auto&) {}, true},
        {"not active", [](auto&, auto& target) { target.active = false; }, false},
        {"not ready", [](auto&, auto& target) { target.ready = false; }, false},
        {"untargettable", [](auto&, auto& target) { target.untargettable = true; }, false},
        {"a special agent", [](auto&, auto& target) { Stats(target).agentType = 4; }, false},
        {"two towers", [](auto& unit, auto& target) { unit.objective = target.objective = 1; }, false},
        {"never targettable", [](auto&, auto& target) { Stats(target).notTargettable = 1; }, false},
        {"only in ACT, and it is", [](auto&, auto& target) { Stats(target).notTargettable = 2; }, true},
        {"only in ACT",
         [](auto&, auto& target) {
             Stats(target).notTargettable = 2;
             target.programIndex = AIAgent::SPAWN;
         },
         false},
        {"in stealth",
         [](auto&, auto& target) {
             Stats(target).notTargettable = 3;
             target.stealth = 1;
         },
         false},
        {"in stealth, but seen",
         [](auto& unit, auto& target) {
             Stats(target).notTargettable = 3;
             target.stealth = 1;
             Stats(unit).canTargetStealth = 1;
         },
         true},
        {"already among the targets",
         [](auto& unit, auto& target) {
             Stats(unit).targetCount = 3;
             unit.multiTargetIDs.Add(target.agentIndex);
         },
         false},
        {"out of reach in the air",
         [](auto& unit, auto& target) {
             Stats(unit).targetType = 1;
             Stats(target).moveType = 2;
         },
         false},
        {"in the air, caught in a web",
         [](auto& unit, auto& target) {
             // The web brings the flier within reach of a unit that can attack only the ground.
             Stats(unit).targetType = 1;
             Stats(target).moveType = 2;
             target.webCount = 1;
         },
         true},
        {"a building for a hunter of troops",
         [](auto& unit, auto& target) {
             Stats(unit).targetType = 4;
             Stats(target).moveType = 0;
         },
         false},
        {"as good as dead",
         [](auto& unit, auto& target) {
             // The target dies before a hit of this slow attacker could land, so attacking it
             // would be wasted. The king tower below is exempt from this.
             Stats(unit).hitSpeed = 2000;
             target.killFrame = 3;
         },
         false},
        {"doomed, but not before this attack", [](auto&, auto& target) { target.killFrame = 1000; }, true},
        {"a king tower as good as dead",
         [](auto& unit, auto& target) {
             Stats(unit).hitSpeed = 2000;
             target.objective = 4;
             target.killFrame = 3;
         },
         true},
        {"across the river, beside the lanes", [](auto&, auto& target) { target.posX = 6000, target.posY = 17000; },
         false},
        {"across the river, for an archer out of range",
         [](auto& unit, auto& target) {
             // The target is about 4123 away, across (1000, 4000). A range of 5 doesn't reach that
             // far, and one of 9 does.
             target.posX = 6000, target.posY = 17000;
             unit.attackType = AIRegisters::RANGED;
             Stats(unit).range = 5;
         },
         false},
        {"across the river, for an archer in range",
         [](auto& unit, auto& target) {
             target.posX = 6000, target.posY = 17000;
             unit.attackType = AIRegisters::RANGED;
             Stats(unit).range = 9;
         },
         true},
        {"across the river, from the air",
         [](auto& unit, auto& target) {
             target.posX = 6000, target.posY = 17000;
             Stats(unit).moveType = 2;
         },
         true},
    };
    for (const Case& c : cases) {
        // A new pair for each case, so no change carries over to the next one. The check gets both
        // agents directly and needs no tree.
        AIRegisters& unit = Add(0, 5000, 13000);
        AIRegisters& target = Add(1, 5000, 14000);
        c.change(unit, target);
        EXPECT_EQ(match.targets.KDTreeIsValidNode(&unit, &target), c.valid) << c.what;
    }
}

TEST_F(TargetSearchTest, WalksToTheTowerOfItsLane)
{
    int distance = 0;
    const auto objective = [&](int slot, int x, int y) {
        // A copy is enough here, since the search only reads the unit. Each call adds another one
        // to the match.
        const AIRegisters unit = Add(slot, x, y);
        const AIRegisters* tower = match.targets.GetClosestObjectiveAndDistance(unit, distance);
        return tower ? tower->objective : 0;
    };
    // Without towers there is no objective, and the distance must be set to its special value
    // instead of keeping an old one.
    EXPECT_EQ(objective(0, 3000, 10000), 0);
    EXPECT_EQ(distance, AIRegisters::NO_DISTANCE);

    AIRegisters* towers[2][2];
    for (int slot : {0, 1}) {
        const int y = slot == 0 ? 6500 : 25500;
        // Tower 1 is on the attacker's left.
        towers[slot][0] = &AddTower(slot, 1, slot == 0 ? 14500 : 3500, y);
        towers[slot][1] = &AddTower(slot, 2, slot == 0 ? 3500 : 14500, y);
        AddTower(slot, 4, 9000, slot == 0 ? 3000 : 29000);
    }
    struct Case
    {
        int slot, x, y;
        int objective;
        int afterItFell;
    };
    // On the enemy's half, the nearer of the remaining towers comes next. From (8000, 20000) the
    // other side tower is about 8515 away and the king tower 9055; from (6000, 20000) it is 10124
    // against 9487.
    const Case cases[] = {
        {0, 3000, 10000, 1, 4}, // on its own half, so the king tower is next
        {0, 8000, 20000, 1, 2}, // in the middle of the enemy's half, so the other side tower is next
        {0, 6000, 20000, 1, 4}, {0, 9001, 20000, 2, 1}, {1, 15000, 22000, 1, 4}, {1, 9000, 12000, 2, 1},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(objective(c.slot, c.x, c.y), c.objective) << c.x << "," << c.y;
        // The enemy's towers, where the objectives 1 and 2 are at the indexes 0 and 1. The cases
        // therefore can't expect the king tower first.
        AIRegisters& tower = *towers[1 - c.slot][c.objective - 1];
        tower.active = false;
        EXPECT_EQ(objective(c.slot, c.x, c.y), c.afterItFell) << c.x << "," << c.y;
        // The cases share the towers, so the fallen one has to stand again.
        tower.active = true;
    }
}

} // namespace Tzor::Simulation
