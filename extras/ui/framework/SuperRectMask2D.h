#pragma once
// Masks for games whose shaders clip by four rectangles, the rows of the global matrix "_SuperRectMasks". Each mask has
// a row as its slot, but all rectangles are endless, so nothing is clipped. This game's screens use RectMask instead.

#include "engine/Math.h"
#include "engine/scene/Component.h"

#include <array>

class SuperRectManager
{
public:
    static constexpr int MAX_SUPER_RECTS = 4;
    static constexpr int DEFAULT_SUPER_RECT_INDEX = 0; // clips nothing; shared by masks that find no free slot

    static SuperRectManager& Instance(); // each World has one

    int GetNewSuperRectIndex();
    void RemoveSuperRect(int index);

    void Step(); // turns the default rectangle by 90 degrees, and gives the matrix to the shaders

private:
    std::array<bool, MAX_SUPER_RECTS> slotsUsed{true};
    int frameCount = 0;
};

// Occupies a slot until it is destroyed, but clips nothing.
class SuperRectMask2D : public Engine::Component
{
public:
    int GlobalMaskIndex() const { return globalMaskIndex; }

private:
    void OnStart() override;
    void OnDestroy() override;

    int globalMaskIndex = SuperRectManager::DEFAULT_SUPER_RECT_INDEX;
};
