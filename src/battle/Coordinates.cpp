#include "battle/Coordinates.h"

#include <algorithm>

namespace Krel {

using Tzor::Simulation::IntVector2;

namespace {

constexpr float STEPS_PER_TILE = 1000;
constexpr int HALF_COLUMNS = BOARD_COLUMNS / 2;
constexpr int HALF_ROWS = BOARD_ROWS / 2;

// Limits the value, since a ray that grazes the ground can hit it farther away than an int can hold.
int Truncated(float value)
{
    return static_cast<int>(std::clamp(value, -1e9f, 1e9f));
}

// A point between two negative cells belongs to the lower one: -2.0 is in cell -3.
int CellFromMiddle(float coordinate)
{
    return Truncated(coordinate) - (coordinate < 0 ? 1 : 0);
}

} // namespace

glm::vec3 PositionToWorld(IntVector2 position)
{
    return {position.x / STEPS_PER_TILE - HALF_COLUMNS, 0, position.y / STEPS_PER_TILE - HALF_ROWS};
}

IntVector2 WorldToPosition(const glm::vec3& point)
{
    return {Truncated((point.x + HALF_COLUMNS) * STEPS_PER_TILE), Truncated((point.z + HALF_ROWS) * STEPS_PER_TILE)};
}

IntVector2 WorldToGrid(const glm::vec3& point)
{
    return {CellFromMiddle(point.x) + HALF_COLUMNS, CellFromMiddle(point.z) + HALF_ROWS};
}

glm::vec3 GridToWorld(IntVector2 cell, float worldOffset)
{
    return {cell.x - HALF_COLUMNS + worldOffset, 0, cell.y - HALF_ROWS + worldOffset};
}

} // namespace Krel
