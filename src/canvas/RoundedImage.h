#pragma once
// An image that covers its rectangle, cropped rather than stretched, and has round corners: a portrait in an arch or a
// circle. Its edge isn't smoothed, so a frame should cover it.

#include "canvas/Image.h"

namespace Engine {

class RoundedImage : public Image
{
public:
    template <class F> static void Fields(F& f)
    {
        Image::Fields(f);
        f("topRadius", &RoundedImage::topRadius);
        f("bottomRadius", &RoundedImage::bottomRadius);
    }

protected:
    void BuildMesh(QuadMesh& mesh) override;

private:
    float topRadius = 0.5f; // both radii are shares of the shorter side
    float bottomRadius = 0.5f;
};

} // namespace Engine
