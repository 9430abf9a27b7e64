#pragma once
// The soft shadow below a fighter or a tower, with a ring in its team's colour. It stays level even if its object is
// turned, grows with the object's scale, and takes team and fading from the property block like the model above it.
// Where real shadows are drawn, it only darkens the ground a little.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Renderer.h"

class GroundDisc : public Engine::Renderer
{
public:
    float radius = 0.6f; // the radius of the ring
    bool ring = true;
    std::optional<float> height; // the disc's height in the world; none: that of its object

    template <class F> static void Fields(F& f)
    {
        Renderer::Fields(f);
        f("radius", &GroundDisc::radius);
        f("ring", &GroundDisc::ring);
        f("height", &GroundDisc::height);
    }

private:
    void OnCreate() override;
    void Collect(Engine::DrawList& list) override;

    Engine::Mesh quad; // in world coordinates
};
