#pragma once
// A ribbon along the path of its object, turned to the camera. The sprite's top is at the object, its bottom at the
// oldest end. Switching the trail off clears it.

#include "animation/Curve.h"
#include "animation/Gradient.h"
#include "engine/scene/Codecs.h"
#include "particles/QuadRenderer.h"

namespace Engine {

class TrailRenderer final : public QuadRenderer
{
public:
    AssetRef<Sprite> sprite;
    bool emit = true;      // if false, the ribbon isn't extended, and fades away
    float lifetime = 0.5f; // seconds
    float width = 0.2f;
    float minDistance = 0.1f; // between two points of the ribbon
    Color color;
    Curve widthOverLife = Curve::Linear(0, 1, 1, 0);
    Gradient colorOverLife;

    void Clear() { points.clear(); } // the ribbon begins again at the object's next position
    int PointCount() const { return static_cast<int>(points.size()); }

    template <class F> static void Fields(F& f)
    {
        f("sprite", &TrailRenderer::sprite);
        QuadRenderer::Fields(f);
        f("emit", &TrailRenderer::emit);
        f("lifetime", &TrailRenderer::lifetime);
        f("width", &TrailRenderer::width);
        f("minDistance", &TrailRenderer::minDistance);
        f("color", &TrailRenderer::color);
        f("widthOverLife", &TrailRenderer::widthOverLife);
        f("colorOverLife", &TrailRenderer::colorOverLife);
    }

private:
    struct Point
    {
        glm::vec3 position;
        float seconds = 0;     // since the point was added
        bool isJoined = false; // joined to the point before
    };

    void OnCreate() override;
    void OnDisable() override;
    void Collect(DrawList& list) override;
    void StepFrame();

    std::vector<Point> points; // oldest first
    bool wasEmitting = false;
};

} // namespace Engine
