#pragma once
// Counts every change that may alter the picture of any canvas. While the count stays the same, canvases draw the mesh
// that they have. Main thread only.

#include <cstdint>

namespace Engine {

class CanvasChanges
{
public:
    static void Note() { count++; }
    static uint64_t Count() { return count; }

    static uint64_t NewVersion() { return ++lastVersion; } // a new number for a graphic whose look has changed

private:
    static inline uint64_t count = 1;
    static inline uint64_t lastVersion = 0;
};

} // namespace Engine
