#pragma once
// The arena is a board of 18 by 32 tiles. The simulation's positions are in thousandths of a tile from the board's
// corner, its cells in whole tiles. In the world a tile is one unit, the origin is the middle of the board's surface,
// and the local player's side lies towards -z.

#include "simulation/maths/IntVector2.h"

#include <glm/vec3.hpp>

namespace Krel {

inline constexpr int BOARD_COLUMNS = 18;
inline constexpr int BOARD_ROWS = 32;

glm::vec3 PositionToWorld(Tzor::Simulation::IntVector2 position);
Tzor::Simulation::IntVector2 WorldToPosition(const glm::vec3& point);
Tzor::Simulation::IntVector2 WorldToGrid(const glm::vec3& point);
glm::vec3 GridToWorld(Tzor::Simulation::IntVector2 cell, float worldOffset); // 0.5 gives the cell's middle

} // namespace Krel
