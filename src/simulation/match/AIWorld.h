#pragma once
// The arena: a field of 18 by 32 cells with two lanes, a river across the middle with a bridge on each lane, and the
// towers. It tells which part of the arena a point is in, where a player may put a card, and which cells buildings
// occupy. Only the occupied cells change; they belong to the state of the match.
//
// A position is in simulation units, 1000 to a cell; a cell is a pair of indices. Team 0 plays from small y upward,
// team 1 from large y downward. For team 1, the rules for placing cards first mirror the point, so that they are the
// same for both players.

#include "simulation/maths/IntVector2.h"

#include <string_view>
#include <vector>

namespace Tzor::Simulation {

inline constexpr int KING_TOWER_OBJECTIVE = 4; // side towers are 1 and 2

class AIWorld
{
public:
    static constexpr int GRID_RESOLUTION = 1000;
    static constexpr int GRID_HALF_RESOLUTION = 500;
    static constexpr int SIZE_TO_GRID_RADIUS = 250; // turns an agent's size, a diameter in half tiles, into a radius
    static constexpr int SNAP_RESOLUTION = 32;

    static constexpr int GRID_WIDTH = 18;
    static constexpr int GRID_HEIGHT = 32;
    static constexpr int GRID_HALF_WIDTH = 9;
    static constexpr int GRID_HALF_HEIGHT = 16;
    static constexpr int SIM_WIDTH = 18000;
    static constexpr int SIM_HEIGHT = 32000;
    static constexpr int SIM_HALF_WIDTH = 9000;
    static constexpr int SIM_HALF_HEIGHT = 16000;

    static constexpr int GRID_KING_TOWER_POSITION_Y = 3;
    static constexpr int SIM_KING_TOWER_POSITION_Y = 3000;
    static constexpr int GRID_BLACK_HOLE_POSITION_Y = 21;

    static constexpr int GRID_LANE_A_X_LEFT = 3;
    static constexpr int GRID_LANE_A_X_RIGHT = 4;
    static constexpr int GRID_LANE_B_X_LEFT = 14;
    static constexpr int GRID_LANE_B_X_RIGHT = 15;
    static constexpr int SIM_LANE_A_X_LEFT = 3000;
    static constexpr int SIM_LANE_A_X_CENTER = 3500;
    static constexpr int SIM_LANE_A_X_RIGHT = 4000;
    static constexpr int SIM_LANE_B_X_LEFT = 14000;
    static constexpr int SIM_LANE_B_X_CENTER = 14500;
    static constexpr int SIM_LANE_B_X_RIGHT = 15000;

    static constexpr int GRID_TOWER_TEAM_0_Y = 6;
    static constexpr int GRID_TOWER_TEAM_1_Y = 25;
    // TEAM_0 and TEAM_1 in a name mean the edge of the side towers' cells, TEAM0 and TEAM1 the middle, where the towers
    // stand.
    static constexpr int SIM_TOWER_TEAM_0_Y = 6000;
    static constexpr int SIM_TOWER_TEAM_1_Y = 25000;
    static constexpr int SIM_TOWER_TEAM0_Y = 6500;
    static constexpr int SIM_TOWER_TEAM1_Y = 25500;
    static constexpr int SIM_TOWER_A_X = 3500;
    static constexpr int SIM_TOWER_B_X = 14500;

    static constexpr int GRID_BRIDGE_WIDTH = 3;
    static constexpr int SIM_BRIDGE_WIDTH = 3000;
    static constexpr int SIM_BRIDGE_HALF_WIDTH = 1500;
    static constexpr int GRID_BRIDGE_A_X = 3;
    static constexpr int GRID_BRIDGE_B_X = 14;
    static constexpr int SIM_BRIDGE_A_X_LEFT = 1500;
    static constexpr int SIM_BRIDGE_A_X_RIGHT = 5500;
    static constexpr int SIM_BRIDGE_B_X_LEFT = 12500;
    static constexpr int SIM_BRIDGE_B_X_RIGHT = 16500;
    static constexpr int GRID_RIVER_Y_BOTTOM = 15;
    static constexpr int GRID_RIVER_Y_TOP = 16;
    static constexpr int SIM_RIVER_Y_BOTTOM = 14500;
    static constexpr int SIM_RIVER_Y_TOP = 17500;

    // Slot 0 can place troops in the rows below PLAYER_*_Y, slot 1 in the rows from OPPONENT_*_Y up. EXPANDED applies
    // to the half of the field in which the enemy's side tower has fallen.
    static constexpr int PLAYER_NORMAL_Y = 15;
    static constexpr int PLAYER_EXPANDED_Y = 22;
    static constexpr int OPPONENT_NORMAL_Y = 17;
    static constexpr int OPPONENT_EXPANDED_Y = 10;

    static constexpr std::string_view POSITION_CENTER = "center";
    static constexpr std::string_view POSITION_MAIN_TOWER = "maintower";
    static constexpr std::string_view POSITION_BLACK_HOLE = "blackhole";

    // A card that a player puts on the field. `cardType` is a GameplayCommon::CardTypes. Its number is also the margin
    // that the card needs around its own cell, in cells: 0 for a troop, 1 for a building.
    struct Placement
    {
        int slot;
        int cardType;
        int objective = 0;      // destroyed side towers: 1 opens the left of the enemy's half, 2 the right, 3 both
        bool freeSpawn = false; // may be placed anywhere
    };

    static constexpr IntVector2 SnapToGrid(IntVector2 cell)
    {
        return cell * GRID_RESOLUTION + IntVector2{GRID_HALF_RESOLUTION, GRID_HALF_RESOLUTION};
    }
    // The cell whose centre is at this position. Between two centres, x and y are rounded down to the lower one.
    static constexpr IntVector2 GridToSnap(IntVector2 position)
    {
        return (position - IntVector2{GRID_HALF_RESOLUTION, GRID_HALF_RESOLUTION}) / GRID_RESOLUTION;
    }

    static constexpr bool InBounds(int x, int y) { return 0 <= x && x < SIM_WIDTH && 0 <= y && y < SIM_HEIGHT; }
    static constexpr bool InBounds(IntVector2 position) { return InBounds(position.x, position.y); }
    static void ClampInBounds(int& x, int& y);

    static constexpr int GetClosestCenterLaneXOffset(int x)
    {
        return x < SIM_HALF_WIDTH ? SIM_LANE_A_X_CENTER : SIM_LANE_B_X_CENTER;
    }
    static int GetClosestLaneXOffset(int x);

    static constexpr bool InDefensiveEnd(int team, int, int y)
    {
        return team == 0 ? y < SIM_HALF_HEIGHT : y > SIM_HALF_HEIGHT;
    }
    static constexpr bool BeforeEnemyTowers(int team, int, int y) { return team == 0 ? y < 24000 : y > 8000; }
    static constexpr bool BeforeAllyTowers(int team, int, int y)
    {
        return team == 0 ? 0 < y && y < 7000 : 25000 < y && y < SIM_HEIGHT;
    }
    static constexpr bool InLane(int x)
    {
        return (SIM_BRIDGE_A_X_LEFT < x && x < SIM_BRIDGE_A_X_RIGHT) ||
               (SIM_BRIDGE_B_X_LEFT < x && x < SIM_BRIDGE_B_X_RIGHT);
    }
    static constexpr bool OnRiver(int x, int y) { return InRiverBand(y) && !InLane(x); }

    // Moves a point in the river onto a bridge, if one is near, or back to the bank where previousY lies.
    static void ClampToBridges(int& x, int& y, int previousY);
    // The step from the river to the nearer bank; (0, 0) on land and on the bridges. The radius is ignored.
    static IntVector2 GetRiverAvoidVector(int x, int y, int radius);
    // Moves a position into the area in which the team may place this kind of card.
    static void ClampInSpawnableArea(int& x, int& y, int team, int cardType, int objective);

    // The cell that a card's spawnAt names, such as "center"; `position` if it names none.
    static IntVector2 OverrideSnap(IntVector2 position, std::string_view label);
    // Despite its name it isn't random: `agentIndex` chooses one of the points on a diamond around (x, y).
    static IntVector2 GetRandomPointInArea(int agentIndex, int team, int size, int x, int y);

    static bool IsInSpawnArea(int x, int y, const Placement& placement);
    static bool IsInBounds(int x, int y, const Placement& placement);
    static bool CheckKingTowerInterference(int x, int y, const Placement& placement);
    bool CheckBuildingInterference(int x, int y, int cardType) const;
    bool CheckValidGrid(int x, int y, const Placement& placement) const;
    static IntVector2 SnapIntoBounds(int x, int y, const Placement& placement);
    IntVector2 FindNearestValidPoint(int x, int y, const Placement& placement) const;
    // The cell on which a card is placed when it is dropped on (x, y).
    IntVector2 SnapInSpawnableArea(int x, int y, const Placement& placement) const;

    // Adding a cell again changes nothing.
    void AddBuildingToOccupied(IntVector2 cell);
    void RemoveBuildingFromOccupied(IntVector2 cell);

    std::vector<IntVector2> occupiedCoords;

private:
    static constexpr bool InRiverBand(int y) { return SIM_RIVER_Y_BOTTOM < y && y < SIM_RIVER_Y_TOP; }
};

// A point as the other side sees it.
constexpr IntVector2 Mirrored(IntVector2 position)
{
    return IntVector2{AIWorld::SIM_WIDTH, AIWorld::SIM_HEIGHT} - position;
}
constexpr IntVector2 MirroredCell(IntVector2 cell)
{
    return IntVector2{AIWorld::GRID_WIDTH - 1, AIWorld::GRID_HEIGHT - 1} - cell;
}

} // namespace Tzor::Simulation
