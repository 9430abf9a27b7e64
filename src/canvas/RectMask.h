#pragma once
// Cuts the graphics on and below its object, and their hits, to its rectangle. Masks within masks cut together. A mask
// that is turned cuts to the upright box around it. drawing/QuadWriter.h cuts the graphics.

#include "engine/scene/Component.h"

namespace Engine {

class RectMask : public Component
{
protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace Engine
