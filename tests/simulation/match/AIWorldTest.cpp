/*
 * Pins the integer geometry of the simulation: a field of 18000 by 32000 units in cells of 1000,
 * with a river across the middle, bridges and areas where each team may place cards. Positions
 * come either as grid units or as cells, and SnapToGrid turns a cell into its centre. Many rules
 * are checked for team 0 and again for team 1 with the point turned about the centre of the field.
 * The maths and layout checks fix exact truncated results, so a change in rounding shows up here.
 */
#include "simulation/match/AIWorld.h"
#include "simulation/data/AILayouts.h"
#include "simulation/maths/AIMath.h"

#include <gtest/gtest.h>

using namespace Tzor::Simulation;

namespace {

constexpr int TROOP = 0;
constexpr int BUILDING = 1;
constexpr int SPELL = 2;

} // namespace

TEST(AIWorld, KnowsItsBorders)
{
    EXPECT_FALSE(AIWorld::InBounds(-1, 0));
    EXPECT_FALSE(AIWorld::InBounds(0, -1));
    EXPECT_TRUE(AIWorld::InBounds({17999, 31999}));
    EXPECT_FALSE(AIWorld::InBounds(18000, 0));
    int x = 18000;
    int y = 32001;
    // Clamping allows the far edges themselves, while InBounds excludes them. A point clamped to x
    // = 18000 is therefore still outside for InBounds.
    AIWorld::ClampInBounds(x, y);
    EXPECT_EQ(IntVector2(x, y), IntVector2(18000, 32000));

    // The bridge begins just after x = 1500, and the bank at y = 14500 is no longer river.
    EXPECT_TRUE(AIWorld::OnRiver(1500, 16000));
    EXPECT_FALSE(AIWorld::OnRiver(1501, 16000));
    EXPECT_FALSE(AIWorld::OnRiver(9000, 14500));
    EXPECT_FALSE(AIWorld::InLane(5500));
    // Cells are found by truncation, 9500 / 1000 = 9, and the way back adds half a cell.
    EXPECT_EQ(AIWorld::GridToSnap({9500, 16500}), IntVector2(9, 16));
    EXPECT_EQ(AIWorld::GridToSnap({499, 499}), IntVector2(0, 0));
    EXPECT_EQ(AIWorld::SnapToGrid({9, 16}), IntVector2(9500, 16500));

    // These borders are equally far from each team's own edge of the field.
    for (int own = 0; own <= 32000; own += 500) {
        EXPECT_EQ(AIWorld::InDefensiveEnd(0, 0, own), AIWorld::InDefensiveEnd(1, 0, 32000 - own)) << own;
        EXPECT_EQ(AIWorld::BeforeEnemyTowers(0, 0, own), AIWorld::BeforeEnemyTowers(1, 0, 32000 - own)) << own;
        EXPECT_EQ(AIWorld::BeforeAllyTowers(0, 0, own), AIWorld::BeforeAllyTowers(1, 0, 32000 - own)) << own;
    }
}

TEST(AIWorld, LeadsOffTheRiver)
{
    struct Case
    {
        IntVector2 from;
        int previousY;
        IntVector2 to;
        IntVector2 avoid;
    };
    // Close to a bridge, ClampToBridges pulls x to its edge and sends the point on to the far
    // bank: from y 10000, (5600, 16500) becomes (5500, 17500). Away from the bridges it returns
    // the point to the bank it came from, where a previousY of 15999 counts as the lower side and
    // 16000 as the upper.
    const Case cases[] = {
        {{3000, 16000}, 10000, {3000, 16000}, {0, 0}}, // on the bridge
        {{5600, 16500}, 10000, {5500, 17500}, {0, 1000}},     {{5520, 16000}, 20000, {5500, 14500}, {-20, 1500}},
        {{12480, 15999}, 20000, {12500, 14500}, {20, -1499}}, {{8000, 15000}, 18000, {8000, 17500}, {0, -500}},
        {{8000, 17000}, 15999, {8000, 14500}, {0, 500}},      {{16751, 17499}, 16000, {16751, 17500}, {0, 1}},
        {{8000, 14500}, 18000, {8000, 14500}, {0, 0}}, // on the bank
    };
    for (const Case& c : cases) {
        IntVector2 point = c.from;
        AIWorld::ClampToBridges(point.x, point.y, c.previousY);
        EXPECT_EQ(point, c.to) << c.from.ToString();
        // The avoid vector does not depend on where the unit came from. It points to the nearer
        // bank, upwards at exactly 16000, and adds a step towards the bridge at 20 units from its
        // edge but not at 100.
        EXPECT_EQ(AIWorld::GetRiverAvoidVector(c.from.x, c.from.y, 0), c.avoid) << c.from.ToString();
    }
}

TEST(AIWorld, OpensTheFieldWithFallenTowers)
{
    struct Case
    {
        int x, y;
        AIWorld::Placement placement;
        bool allowed;
    };
    // The third value of a placement opens land beyond the river: 1 the left half, 2 the right, 3
    // both, as seen by the placing team, so for team 1 a value of 1 opens column 14 and not column
    // 3. Troops may go up to row 21 there, but a building may not. The fourth value admits row 15
    // in column 3, yet not in column 4.
    const Case cases[] = {
        {3, 14, {0, TROOP}, true},      {3, 15, {0, TROOP}, false},          {3, 21, {0, TROOP, 1}, true},
        {10, 21, {0, TROOP, 1}, false}, {10, 21, {0, TROOP, 2}, true},       {10, 21, {0, TROOP, 3}, true},
        {3, 22, {0, TROOP, 3}, false},  {3, 21, {0, BUILDING, 1}, false},    {14, 17, {1, TROOP}, true},
        {14, 10, {1, TROOP, 1}, true},  {3, 10, {1, TROOP, 1}, false},       {3, 15, {0, TROOP, 0, true}, true},
        {4, 15, {0, TROOP, 3}, false},  {4, 15, {0, TROOP, 0, true}, false}, {3, 32, {0, TROOP, 0, true}, false},
    };
    for (const Case& c : cases)
        EXPECT_EQ(AIWorld::IsInSpawnArea(c.x, c.y, c.placement), c.allowed)
            << c.x << "," << c.y << " objective " << c.placement.objective << " slot " << c.placement.slot;

    const AIWorld world;
    // Spells are accepted everywhere, even outside the field.
    EXPECT_TRUE(world.CheckValidGrid(-5, 99, {0, SPELL}));
    EXPECT_TRUE(AIWorld::CheckKingTowerInterference(8, 29, {1, TROOP}));
    EXPECT_FALSE(AIWorld::CheckKingTowerInterference(6, 2, {0, TROOP}));
    // The same cell is fine for a troop, but a building needs more room beside the king tower.
    EXPECT_TRUE(AIWorld::CheckKingTowerInterference(6, 2, {0, BUILDING}));
    EXPECT_FALSE(AIWorld::CheckKingTowerInterference(8, 2, {0, SPELL}));
}

TEST(AIWorld, MovesADroppedCardToTheNearestFreeCell)
{
    AIWorld world;
    world.AddBuildingToOccupied({3, 6});
    // Adding a building twice must store one entry, since one removal has to free the cell.
    world.AddBuildingToOccupied({3, 6});
    EXPECT_EQ(world.occupiedCoords.size(), 1u);

    struct Case
    {
        int x, y;
        AIWorld::Placement placement;
        IntVector2 cell;
    };
    // With one half open, a card dropped on the closed side is not simply moved to the nearest
    // open cell. For the left half, (10, 20) shifts sideways to (8, 20), (11, 20) falls back to
    // row 14 on the player's side, and the deeper (11, 25) goes to (8, 21).
    const Case cases[] = {
        {3, 10, {0, TROOP}, {3, 10}},          {3, 6, {0, TROOP}, {3, 4}}, // the lowest of the nearest cells
        {3, 6, {0, BUILDING}, {3, 3}},                                     // buildings keep a free cell between them
        {5, 30, {0, TROOP}, {5, 14}},                                      // back to the player's half
        {-4, -4, {0, BUILDING}, {1, 1}},                                   // moved into the field
        {9, 15, {0, TROOP, 0, true}, {9, 14}}, {9, 16, {0, TROOP, 0, true}, {9, 17}},
        {10, 20, {0, TROOP, 1}, {8, 20}}, // moved to the left half, which is open
        {11, 20, {0, TROOP, 1}, {11, 14}},     {11, 25, {0, TROOP, 1}, {8, 21}},
        {6, 20, {0, TROOP, 2}, {6, 14}},       {7, 20, {0, BUILDING, 2}, {10, 20}},
        {6, 25, {0, TROOP, 2}, {9, 21}},       {5, 30, {0, TROOP, 3}, {5, 21}},
        {12, 1, {1, TROOP}, {12, 17}},         {8, 2, {0, TROOP}, {8, 0}}, // moved off the king tower
    };
    for (const Case& c : cases)
        EXPECT_EQ(world.SnapInSpawnableArea(c.x, c.y, c.placement), c.cell)
            << c.x << "," << c.y << " slot " << c.placement.slot << " objective " << c.placement.objective << " gave "
            << world.SnapInSpawnableArea(c.x, c.y, c.placement).ToString();

    // At the left edge, the adjacent cells above and to the right are tried before the one below.
    world.occupiedCoords = {{0, 9}};
    EXPECT_EQ(world.FindNearestValidPoint(0, 9, {0, TROOP}), IntVector2(0, 7));
    EXPECT_EQ(world.FindNearestValidPoint(0, 8, {0, TROOP}), IntVector2(0, 7));
    world.occupiedCoords = {{0, 7}};
    EXPECT_EQ(world.FindNearestValidPoint(0, 8, {0, TROOP}), IntVector2(0, 9));

    world.RemoveBuildingFromOccupied({0, 7});
    // Removing a cell that is already free must do nothing.
    world.RemoveBuildingFromOccupied({0, 7});
    EXPECT_TRUE(world.occupiedCoords.empty());

    // No room anywhere: the search ends all the same.
    for (int x = 0; x < 18; ++x)
        for (int y = 0; y < 32; ++y)
            world.AddBuildingToOccupied({x, y});
    world.FindNearestValidPoint(5, 5, {0, BUILDING});
}

TEST(AIWorld, ClampsAPlayedPositionForBothTeamsAlike)
{
    struct Case
    {
        IntVector2 from;
        int objective;
        IntVector2 to;
    };
    // With objective 1, x up to 10999 still counts as the left half. From 11000 on, a point at y
    // 30000 moves to x 8000, while one at y 20000 keeps its x and drops back to 14000. Objective 2
    // mirrors this around 6999 and 7000, and 4 opens nothing.
    const Case cases[] = {
        {{9000, 20000}, 0, {9000, 14000}},   {{9000, 30000}, 3, {9000, 21000}},   {{11000, 30000}, 1, {8000, 21000}},
        {{11000, 20000}, 1, {11000, 14000}}, {{10999, 30000}, 1, {10999, 21000}}, {{6999, 30000}, 2, {9000, 21000}},
        {{6999, 21000}, 2, {6999, 14000}},   {{7000, 30000}, 2, {7000, 21000}},   {{9000, 30000}, 4, {9000, 14000}}};
    for (const Case& c : cases) {
        IntVector2 point = c.from;
        AIWorld::ClampInSpawnableArea(point.x, point.y, 0, TROOP, c.objective);
        EXPECT_EQ(point, c.to) << c.from.ToString() << " objective " << c.objective;
        // Turns the point about the centre of the field, so team 1 must get the same result once
        // it is turned back.
        point = IntVector2{18000, 32000} - c.from;
        AIWorld::ClampInSpawnableArea(point.x, point.y, 1, TROOP, c.objective);
        EXPECT_EQ(IntVector2(18000, 32000) - point, c.to) << c.from.ToString() << " objective " << c.objective;
    }
}

TEST(AIWorld, ScattersUnitsByTheirIndex)
{
    // Radius 3 around cell (9, 10).
    const std::pair<int, IntVector2> cells[] = {{4, {10, 12}}, {5, {7, 11}}, {6, {9, 7}}, {7, {8, 8}}};
    // The cell depends on the index and not on a random generator, so repeated calls agree.
    for (const auto& [agentIndex, cell] : cells) {
        EXPECT_EQ(AIWorld::GetRandomPointInArea(agentIndex, 0, 6, 9500, 10500), AIWorld::SnapToGrid(cell));
        // Turning about the centre cell (9, 10) means subtracting from twice its coordinates: (10,
        // 12) becomes (8, 8).
        const IntVector2 turned = IntVector2{18, 20} - cell;
        EXPECT_EQ(AIWorld::GetRandomPointInArea(agentIndex, 1, 6, 9500, 10500), AIWorld::SnapToGrid(turned));
    }
    EXPECT_EQ(AIWorld::GetRandomPointInArea(4, 0, 1, 9500, 10500), AIWorld::SnapToGrid({13, 6}));
    EXPECT_EQ(AIWorld::OverrideSnap({1, 2}, "blackhole"), IntVector2(9, 21));
    EXPECT_EQ(AIWorld::OverrideSnap({1, 2}, ""), IntVector2(1, 2));
}

TEST(AIMath, TruncatesAsAllRulesExpect)
{
    EXPECT_EQ(AIMath::GridDistance(1000, 0, 1, 1), 399);
    // Units whose bodies overlap have a negative distance, so callers must not assume it is at
    // least 0.
    EXPECT_EQ(AIMath::GridDistance(5000, 5000, 2, 5000, 5000, 1), -850);
    EXPECT_EQ(AIMath::RangeToGrid(0), 250);
    EXPECT_EQ(AIMath::RangeToGrid(7), 3500);
    EXPECT_EQ(AIMath::RangeToGridSquared(3), 2250000);
    // A tick is 33 ms and a started tick does not count: 32 gives 0, 66 gives 2.
    EXPECT_EQ(AIMath::MilisecondsToTicks(32), 0);
    EXPECT_EQ(AIMath::MilisecondsToTicks(66), 2);
    EXPECT_EQ(AIMath::IntDivide(1, 3), 33);
    // Division by zero is defined as 0.
    EXPECT_EQ(AIMath::IntDivide(1, 0), 0);
    EXPECT_EQ(AIMath::IntPercent(7, 50), 3);
    // Truncation goes towards zero, so -3.5 becomes -3 and not -4.
    EXPECT_EQ(AIMath::IntPercent(-7, 50), -3);
    EXPECT_EQ(AIMath::IntAddMult(5, 30), 6);
    EXPECT_EQ(AIMath::IntSubtractMult(5, 30), 3); // 5 - 1.5, truncated only at the end
    EXPECT_EQ(AIMath::GetDistanceProjectileDelay(1000, 0), 0);
}

TEST(AIMath, AimsAndPushes)
{
    // The resulting length is coarse and these values pin it: 1000 gives 3003 and 150 gives 4050
    // instead of 2700, while 100 and 60 collapse to zero.
    for (const auto& [y, length] : {std::pair(1000, 3003), {150, 4050}, {100, 0}, {60, 0}, {-1000, -3003}})
        EXPECT_EQ(AIMath::WithLength({0, y}, 2700), IntVector2(0, length)) << y;
    // The direction is truncated to whole numbers before it is scaled. 600 / 1000 and 800 / 1000
    // both become 0, so the point stays at the source, while 1000 / 1000 gives the full 250.
    EXPECT_EQ(AIMath::GetPosFromSource(0, 0, 600, 800, 250), IntVector2(0, 0));
    EXPECT_EQ(AIMath::GetPosFromSource(0, 0, 1000, 0, 250), IntVector2(250, 0));
    EXPECT_EQ(AIMath::GetPosFromSource(500, 500, 500, 500, 250), IntVector2(500, 500));
    EXPECT_EQ(AIMath::GetProjectileRadiusIntersect(500, 900, 500, 5000, 2), IntVector2(500, 4500));
    EXPECT_EQ(AIMath::GetKnockbackComponents(0, 0, 0, 0, 33), IntVector2(0, 0));
    // Here the scaling comes before the truncation: -300 * 33 / 500 = -19.8 becomes -19, and 400 *
    // 33 / 500 = 26.4 becomes 26.
    EXPECT_EQ(AIMath::GetKnockbackComponents(0, 0, -300, 400, 33), IntVector2(-19, 26));

    // The target is 1000 away after the start delay, and runs on while the projectile flies 10 ticks.
    const auto hit = AIMath::PredictProjectileTargetCoordinate(0, 0, 0, 800, 0, 20, 10, 100);
    // 1000 / 100 = 10 ticks of flight, in which the target runs 10 * 20 = 200 further. The flight
    // time is not worked out again for the new distance.
    EXPECT_EQ(hit.ticks, 10);
    EXPECT_EQ(IntVector2(hit.x, hit.y), IntVector2(0, 1200));
    // With a projectile speed of 0, just the start delay is predicted: 800 + 10 * 20.
    EXPECT_EQ(AIMath::PredictProjectileTargetCoordinate(0, 0, 0, 800, 0, 20, 10, 0).y, 1000);
}

TEST(AILayouts, PutsUnitsAroundTheDropPoint)
{
    using Positions = std::vector<IntVector2>;
    EXPECT_EQ(AILayouts::GetLayout("three", 9000, 10000, 0), (Positions{{9000, 10000}, {9999, 10000}, {8001, 10000}}));
    // The layout is turned for team 1, so the second and third unit swap sides. The order matters
    // as well as the set of positions.
    EXPECT_EQ(AILayouts::GetLayout("three", 9000, 10000, 1), (Positions{{9000, 10000}, {8001, 10000}, {9999, 10000}}));
    EXPECT_EQ(AILayouts::GetLayout("one_spawn", 3500, 6500, 1), (Positions{{3500, 5168}}));
    EXPECT_EQ(AILayouts::GetLayout("", 1, 2, 1), (Positions{{1, 2}}));
    EXPECT_EQ(AILayouts::GetLayout("mummyhorde", 0, 0, 0).size(), 16u);
}
