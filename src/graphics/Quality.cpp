/*
 * Holds the table of quality levels and the selected index; SetLevel copies the chosen row into
 * the static fields that rendering code reads directly.
 */
#include "graphics/Quality.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr QualityLevel QUALITY_LEVELS[] = {
    {"Fastest", 1, true, false}, {"Fast", 1, true, true},       {"Simple", 1, false, true},
    {"Good", 2, false, true},    {"Fantastic", 4, false, true}, {"Ultra2x", 4, false, true},
};

int selectedQualityLevel = Quality::DEFAULT_LEVEL;

} // namespace

std::span<const QualityLevel> Quality::Levels()
{
    return QUALITY_LEVELS;
}

int Quality::Level()
{
    return selectedQualityLevel;
}

void Quality::SetLevel(int index)
{
    // With six levels, -1 selects 0 and 9 selects 5, so the table lookups below stay in range.
    selectedQualityLevel = std::clamp(index, 0, static_cast<int>(Levels().size()) - 1);
    samples = QUALITY_LEVELS[selectedQualityLevel].samples;
    lowDetailMeshes = QUALITY_LEVELS[selectedQualityLevel].lowDetailMeshes;
    smoothsEdges = QUALITY_LEVELS[selectedQualityLevel].smoothsEdges;
}

} // namespace Engine
