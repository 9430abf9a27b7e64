#pragma once
// The engine's quality levels, of which one is selected at a time. The game's render profile chooses a level by its
// name.

#include <span>
#include <string_view>

namespace Engine {

struct QualityLevel
{
    std::string_view name;
    int samples;          // for each pixel, against jagged edges
    bool lowDetailMeshes; // see MeshRenderer
    bool smoothsEdges;    // smooths edges in the finished picture if there is only one sample
};

class Quality
{
public:
    static constexpr int DEFAULT_LEVEL = 3;

    static std::span<const QualityLevel> Levels(); // from the quickest to the finest
    static int Level();
    static void SetLevel(int index); // clamped; also sets the values below

    static inline int samples = 1;
    static inline bool lowDetailMeshes = false;
    static inline bool smoothsEdges = false;
};

} // namespace Engine
