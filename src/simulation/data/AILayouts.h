#pragma once
// The built-in formations in which a card puts several units around the drop point, by name. Game data can define more.

#include "simulation/maths/IntVector2.h"

#include <span>
#include <string_view>
#include <vector>

namespace Tzor::Simulation::AILayouts {

// Simulation units per step of a formation: a third of a cell.
inline constexpr int Spacing = 333;

// A formation's offsets in order, for the side that looks toward larger y; empty for an unknown name.
std::span<const IntVector2> GetOffsets(std::string_view id);

// The positions of a formation around (x, y), turned for team 1; the drop point alone for an unknown name.
std::vector<IntVector2> GetLayout(std::string_view id, int x, int y, int team);
std::vector<IntVector2> FlipLayout(std::span<const IntVector2> offsets);
std::vector<IntVector2> ApplyLayout(int x, int y, std::span<const IntVector2> offsets);

} // namespace Tzor::Simulation::AILayouts
