/*
 * Answers where agents may walk and where cards may be placed, partly in simulation units and
 * partly in grid cells. Limits on placement are written once, for a player whose own side is at
 * small y; positions of the other player are turned before the check and turned back if they are
 * returned. SnapInSpawnableArea ties the cell functions together: it keeps or clamps a cell, then
 * searches for another if a tower or building is in the way. The occupied cells are the only state
 * here, and they must be kept up to date as buildings come and go.
 */
#include "simulation/match/AIWorld.h"

#include "simulation/data/GameplayCommon.h"

#include <algorithm>
#include <cstdlib>

namespace Tzor::Simulation {
namespace {

// Plain ints, because a placement's cardType is also used in arithmetic, as a margin in cells.
// Other numbers in the enum would shift the limits below.
constexpr int TROOP = static_cast<int>(GameplayCommon::CardTypes::TROOP);
constexpr int BUILDING = static_cast<int>(GameplayCommon::CardTypes::BUILDING);

// Turns a cell to the player's own view, or back.
IntVector2 Turn(int slot, int x, int y)
{
    return slot == 1 ? MirroredCell({x, y}) : IntVector2{x, y};
}

bool IsRiverCell(int x, int y)
{
    return (y == AIWorld::GRID_RIVER_Y_BOTTOM || y == AIWorld::GRID_RIVER_Y_TOP) && x != AIWorld::GRID_BRIDGE_A_X &&
           x != AIWorld::GRID_BRIDGE_B_X;
}

bool InField(int x, int y, int margin)
{
    return margin <= x && x < AIWorld::GRID_WIDTH - margin && margin <= y && y < AIWorld::GRID_HEIGHT - margin;
}

} // namespace

void AIWorld::ClampInBounds(int& x, int& y)
{
    x = std::clamp(x, 0, SIM_WIDTH);
    y = std::clamp(y, 0, SIM_HEIGHT);
}

int AIWorld::GetClosestLaneXOffset(int x)
{
    // An x that is already on a bridge comes back unchanged, which the callers use to tell whether
    // a point is on one.
    return x < SIM_HALF_WIDTH ? std::clamp(x, SIM_BRIDGE_A_X_LEFT, SIM_BRIDGE_A_X_RIGHT)
                              : std::clamp(x, SIM_BRIDGE_B_X_LEFT, SIM_BRIDGE_B_X_RIGHT);
}

void AIWorld::ClampToBridges(int& x, int& y, int previousY)
{
    constexpr int REACH = 250; // simulation units; a point within this distance of a bridge is moved onto it
    if (!InRiverBand(y))
        return;
    const int onBridge = GetClosestLaneXOffset(x);
    // Too far from a bridge, the point goes back to the bank it came from, judged by previousY, so
    // that a long step can't carry it across. At 251 units it is sent back; at 250 it is moved to
    // the bridge's edge instead, on the bank nearer to its present y.
    if (std::abs(x - onBridge) > REACH)
        y = previousY < SIM_HALF_HEIGHT ? SIM_RIVER_Y_BOTTOM : SIM_RIVER_Y_TOP;
    else if (x != onBridge) {
        x = onBridge;
        y = y <= SIM_HALF_HEIGHT ? SIM_RIVER_Y_BOTTOM : SIM_RIVER_Y_TOP;
    }
}

IntVector2 AIWorld::GetRiverAvoidVector(int x, int y, int)
{
    constexpr int REACH = 25; // simulation units; an agent this close to a bridge is also moved sideways onto it
    if (!OnRiver(x, y))
        return {0, 0};
    const int toBridge = GetClosestLaneXOffset(x) - x;
    // The result is an offset to add, not a position. An agent 24 units from the bridge gets a
    // sideways part of 24, one 25 units away gets none; both are also led to the bank on their
    // half.
    return {std::abs(toBridge) < REACH ? toBridge : 0,
            (y < SIM_HALF_HEIGHT ? SIM_RIVER_Y_BOTTOM : SIM_RIVER_Y_TOP) - y};
}

void AIWorld::ClampInSpawnableArea(int& x, int& y, int team, int cardType, int objective)
{
    const auto turn = [&] {
        if (team != 1)
            return;
        x = SIM_WIDTH - x;
        y = SIM_HEIGHT - y;
    };
    // Turning twice gives back the original frame, so the limits in between hold for both teams.
    turn();
    const int margin = cardType * GRID_RESOLUTION;
    const int high = 21000 + margin;
    const int low = 14000 + margin;
    // Between x 7000 and 11000, either side tower opens the area. With objective 1 and cardType 0,
    // the point (12000, 22000) isn't open and becomes (8000, 21000), while (12000, 20000) keeps
    // its x and drops to y 14000.
    const bool isOpen = objective == 3 || (objective == 1 && x < 11000) || (objective == 2 && x >= 7000);
    if (!isOpen && y > high && (objective == 1 || objective == 2))
        x = (objective == 1 ? 8000 : 9000) + margin; // this far up the field, move sideways to the open half
    else if (!isOpen)
        y = std::min(y, low);
    y = std::min(y, high);
    turn();
}

IntVector2 AIWorld::OverrideSnap(IntVector2 position, std::string_view label)
{
    if (label == POSITION_CENTER)
        return {GRID_HALF_WIDTH, GRID_HALF_HEIGHT};
    if (label == POSITION_MAIN_TOWER)
        return {GRID_HALF_WIDTH, GRID_KING_TOWER_POSITION_Y};
    if (label == POSITION_BLACK_HOLE)
        return {GRID_HALF_WIDTH, GRID_BLACK_HOLE_POSITION_Y};
    return position;
}

IntVector2 AIWorld::GetRandomPointInArea(int agentIndex, int team, int size, int x, int y)
{
    // No random numbers are used: the same agentIndex gives the same point on every device. The
    // two parts of the offset add up to the radius. For size 6 and agentIndex 7, an across of 1
    // gives along 2 and the offset (-1, -2), which team 1 turns into (1, 2).
    const int radius = size / 2;
    const int across = Remainder(agentIndex, radius);
    const int along = radius - across;
    const int quadrant = agentIndex % 4;
    IntVector2 offset = {quadrant % 2 == 0 ? across : -across, quadrant < 2 ? along : -along};
    if (team == 1)
        offset = offset * -1;
    return SnapToGrid(GridToSnap({x, y}) + offset);
}

bool AIWorld::IsInSpawnArea(int x, int y, const Placement& placement)
{
    // Holds even for a free spawn. Negative cells and x beyond the field aren't caught here;
    // callers combine this with InField.
    if (y >= GRID_HEIGHT || IsRiverCell(x, y))
        return false;
    if (placement.freeSpawn)
        return true;
    const IntVector2 own = Turn(placement.slot, x, y);
    // Numbered like the objective, so a destroyed side tower opens just its own half.
    const int half = own.x < GRID_HALF_WIDTH ? 1 : 2;
    const bool isExpanded = placement.objective == 3 || placement.objective == half;
    return own.y < (isExpanded ? PLAYER_EXPANDED_Y : PLAYER_NORMAL_Y) - placement.cardType;
}

bool AIWorld::IsInBounds(int x, int y, const Placement& placement)
{
    // A free spawn needs a margin only for buildings, of one cell.
    const int margin = placement.freeSpawn ? placement.cardType == BUILDING : placement.cardType;
    return InField(x, y, margin) && IsInSpawnArea(x, y, placement);
}

bool AIWorld::CheckKingTowerInterference(int x, int y, const Placement& placement)
{
    // Only the player's own king tower is checked. A building keeps one cell more distance than a
    // troop to the sides and above, and is also barred from the rows below the tower.
    const IntVector2 own = Turn(placement.slot, x, y);
    if (placement.cardType == BUILDING)
        return own.y <= 5 && 6 <= own.x && own.x <= 11;
    return placement.cardType == TROOP && 7 <= own.x && own.x <= 10 && 1 <= own.y && own.y <= 4;
}

bool AIWorld::CheckBuildingInterference(int x, int y, int cardType) const
{
    // With cardType 1 the distance is 3: a cell two columns and two rows away is blocked, one
    // three columns away is free whatever its row.
    const int distance = cardType + 2;
    return std::ranges::any_of(occupiedCoords, [&](IntVector2 cell) {
        return std::abs(cell.x - x) < distance && std::abs(cell.y - y) < distance;
    });
}

bool AIWorld::CheckValidGrid(int x, int y, const Placement& placement) const
{
    // Other card types are valid anywhere, even outside the field, so for them
    // FindNearestValidPoint returns its starting cell at once.
    if (placement.cardType != TROOP && placement.cardType != BUILDING)
        return true;
    return InField(x, y, placement.cardType) && !CheckKingTowerInterference(x, y, placement) &&
           IsInSpawnArea(x, y, placement) && !CheckBuildingInterference(x, y, placement.cardType);
}

IntVector2 AIWorld::SnapIntoBounds(int x, int y, const Placement& placement)
{
    const int margin = placement.cardType == BUILDING;
    x = std::clamp(x, margin, GRID_WIDTH - 1 - margin);
    y = std::max(y, margin);
    // Moves the cell off the river to the nearer bank, in the bridge columns too.
    if (y == GRID_RIVER_Y_BOTTOM)
        y = GRID_RIVER_Y_BOTTOM - 1;
    else if (y == GRID_RIVER_Y_TOP)
        y = GRID_RIVER_Y_TOP + 1;
    y = std::min(y, GRID_HEIGHT - 1 - margin);
    if (placement.freeSpawn)
        return {x, y};

    IntVector2 own = Turn(placement.slot, x, y);
    // The limits in IsInSpawnArea are exclusive, hence the 1.
    const int high = PLAYER_EXPANDED_Y - 1 - margin;
    const int low = PLAYER_NORMAL_Y - 1 - margin;
    const bool leftOpen = placement.objective == 1;
    const bool rightOpen = placement.objective == 2;
    // A point up to two columns beyond the open half, or far up the field, still counts as aimed at the open half.
    const bool isOpen = placement.objective == 3 || (leftOpen && (own.x <= 10 || own.y > high)) ||
                        (rightOpen && (own.x > 6 || own.y > high));
    // Only an open point is pulled sideways. With objective 1, column 11 at row `high` or lower
    // keeps its column and is held to `low`.
    if (isOpen && leftOpen && own.x >= GRID_HALF_WIDTH)
        own.x = GRID_HALF_WIDTH - 1 - margin;
    if (isOpen && rightOpen)
        own.x = std::max(own.x, GRID_HALF_WIDTH + margin);
    own.y = std::min(own.y, isOpen ? high : low);
    return Turn(placement.slot, own.x, own.y);
}

IntVector2 AIWorld::FindNearestValidPoint(int x, int y, const Placement& placement) const
{
    if (CheckValidGrid(x, y, placement))
        return {x, y};

    // Searches the cells around this one in diamonds of growing size, each clockwise from its lowest corner.
    constexpr IntVector2 CORNERS[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
    constexpr int MAX_TRIES = 1000;
    const IntVector2 centre = {x, y};
    // At the left or lower edge of the field, part of the smallest diamond is searched first, then all of it.
    int firstCorner = x == 0 ? 2 : y == 0 ? 1 : 0;
    int radius = 1;
    for (int tries = 0;;) {
        for (int corner = firstCorner; corner < 4; ++corner)
            for (int step = 0; step < radius; ++step) {
                // Radius 2 starts at (0, -2), (-1, -1), (-2, 0), (-1, 1), relative to the centre.
                // After 1000 failed tries the next cell is returned unchecked, so the search ends
                // even on a full field, but its result may be invalid.
                const IntVector2 cell = centre + CORNERS[corner] * (radius - step) + CORNERS[(corner + 1) % 4] * step;
                if (++tries > MAX_TRIES || CheckValidGrid(cell.x, cell.y, placement))
                    return cell;
            }
        // A partial diamond doesn't count, so the same radius is searched again in full.
        radius += firstCorner == 0;
        firstCorner = 0;
    }
}

IntVector2 AIWorld::SnapInSpawnableArea(int x, int y, const Placement& placement) const
{
    const IntVector2 cell = IsInBounds(x, y, placement) ? IntVector2{x, y} : SnapIntoBounds(x, y, placement);
    // Needed for cells that were in bounds as well, since neither IsInBounds nor SnapIntoBounds
    // looks at towers or buildings. A free spawn doesn't lift this check.
    if (CheckKingTowerInterference(cell.x, cell.y, placement) ||
        CheckBuildingInterference(cell.x, cell.y, placement.cardType))
        return FindNearestValidPoint(cell.x, cell.y, placement);
    return cell;
}

void AIWorld::AddBuildingToOccupied(IntVector2 cell)
{
    // Each cell is listed once, so a single removal frees it.
    if (std::ranges::find(occupiedCoords, cell) == occupiedCoords.end())
        occupiedCoords.push_back(cell);
}

void AIWorld::RemoveBuildingFromOccupied(IntVector2 cell)
{
    const auto found = std::ranges::find(occupiedCoords, cell);
    if (found != occupiedCoords.end())
        occupiedCoords.erase(found);
}

} // namespace Tzor::Simulation
