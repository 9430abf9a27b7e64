#include "graphics/Quality.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr QualityLevel QualityLevels[] = {
    {"Fastest", 1, true, false}, {"Fast", 1, true, true},       {"Simple", 1, false, true},
    {"Good", 2, false, true},    {"Fantastic", 4, false, true}, {"Ultra2x", 4, false, true},
};

int selectedQualityLevel = Quality::DefaultLevel;

} // namespace

std::span<const QualityLevel> Quality::Levels()
{
    return QualityLevels;
}

int Quality::Level()
{
    return selectedQualityLevel;
}

void Quality::SetLevel(int index)
{
    selectedQualityLevel = std::clamp(index, 0, static_cast<int>(Levels().size()) - 1);
    samples = QualityLevels[selectedQualityLevel].samples;
    lowDetailMeshes = QualityLevels[selectedQualityLevel].lowDetailMeshes;
    smoothsEdges = QualityLevels[selectedQualityLevel].smoothsEdges;
}

} // namespace Engine
