/*
 * Finds a formation by name and turns its offsets into positions in the arena. Offsets are small
 * whole steps, written for the side that looks toward larger y; GetLayout turns them for team 1,
 * and ApplyLayout then scales them and moves them to the drop point. The order of the offsets is
 * kept throughout.
 */
#include "simulation/data/AILayouts.h"

namespace Tzor::Simulation::AILayouts {
namespace {

struct Formation
{
    std::string_view id;
    std::vector<IntVector2> offsets;
};

const std::vector<Formation>& Formations()
{
    // Built on the first call and never changed, so the spans that GetOffsets returns stay valid.
    static const std::vector<Formation> formations = {
        {"three_forward", {{0, 2}, {3, 2}, {-3, 2}}},
        {"line", {{0, 1}, {0, 2}, {0, 3}}},
        {"three", {{0, 0}, {3, 0}, {-3, 0}}},
        {"three_backward", {{0, 2}, {3, -2}, {-3, -2}}},
        {"two_forward", {{2, 2}, {-2, 2}}},
        {"two", {{2, 0}, {-2, 0}}},
        {"two_backward", {{2, -2}, {-2, -2}}},
        {"one_spawn", {{0, 4}}},
        {"two_spawn", {{2, 4}, {-2, 4}}},
        {"three_spawn", {{0, 4}, {3, 4}, {-3, 4}}},
        {"four_forward", {{2, 4}, {-2, 4}, {2, 0}, {-2, 0}}},
        {"four", {{2, 2}, {-2, 2}, {2, -2}, {-2, -2}}},
        {"four_backward", {{2, 0}, {-2, 0}, {2, -4}, {-2, -4}}},
        {"five", {{0, 0}, {3, 3}, {-3, 3}, {3, -3}, {-3, -3}}},
        {"six", {{0, 3}, {0, -3}, {3, 1}, {3, -1}, {-3, 1}, {-3, -1}}},
        {"triangle", {{0, 2}, {2, -1}, {-2, -1}}},
        {"mummyhorde",
         {{0, 2},
          {0, -2},
          {2, 0},
          {-2, 0},
          {2, 4},
          {-2, 4},
          {2, -4},
          {-2, -4},
          {4, 2},
          {-4, 2},
          {4, -2},
          {-4, -2},
          {6, 0},
          {-6, 0},
          {8, 0},
          {-8, 0}}},
    };
    return formations;
}

} // namespace

std::span<const IntVector2> GetOffsets(std::string_view id)
{
    for (const Formation& formation : Formations())
        if (formation.id == id)
            return formation.offsets;
    return {};
}

std::vector<IntVector2> GetLayout(std::string_view id, int x, int y, int team)
{
    const auto offsets = GetOffsets(id);
    if (offsets.empty())
        return {{x, y}};
    // Both branches make a vector, which lives until ApplyLayout has returned. For team 1,
    // "two_forward" at (9000, 10000) starts with {2, 2}, turned to {-2, -2}, which gives (8334,
    // 9334).
    return ApplyLayout(x, y, team == 1 ? FlipLayout(offsets) : std::vector(offsets.begin(), offsets.end()));
}

// Negates x as well as y: a half turn, not a reflection, so left and right swap too.
std::vector<IntVector2> FlipLayout(std::span<const IntVector2> offsets)
{
    std::vector<IntVector2> flipped;
    for (IntVector2 offset : offsets)
        flipped.push_back(offset * -1);
    return flipped;
}

std::vector<IntVector2> ApplyLayout(int x, int y, std::span<const IntVector2> offsets)
{
    std::vector<IntVector2> positions;
    // Positions aren't limited to the arena here.
    for (IntVector2 offset : offsets)
        positions.push_back(IntVector2{x, y} + offset * Spacing);
    return positions;
}

} // namespace Tzor::Simulation::AILayouts
