#pragma once
// Cuts off the graphics on and below its object at the edges of its rectangle; taps beyond them don't count either. Of
// nested masks only the common area stays visible. A rotated mask cuts at the edges of the upright box around it.
// drawing/QuadWriter.h does the cutting.

#include "engine/scene/Component.h"

namespace Engine {

class RectMask : public Component
{
protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace Engine
