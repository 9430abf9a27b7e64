#include "graphics/Quality.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr QualityLevel QualityLevels[] = {
    {"Fastest", 1, true}, {"Fast", 1, true},       {"Simple", 1, false},
    {"Good", 1, false},   {"Fantastic", 2, false}, {"Ultra2x", 4, false},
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
}

} // namespace Engine
