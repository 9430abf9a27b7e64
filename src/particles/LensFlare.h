#pragma once
// The glare of a bright place: sprites on the line from that place through the middle of the picture. A LensFlare marks
// the place. A LensFlareBatch draws all enabled flares over its camera's scene; without a batch, no flare is seen.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Camera.h"
#include "particles/QuadRenderer.h"

namespace Engine {

class LensFlare final : public Component
{
public:
    struct Element
    {
        AssetRef<Sprite> sprite;
        float along = 0;   // place on the line: 0 at the bright place, 1 in the middle of the picture, 2 as far beyond
        float size = 0.1f; // as a share of the picture's height
        float aspect = 1;
        float angle = 0;
        Color color;

        template <class F> static void Fields(F& f)
        {
            f("sprite", &Element::sprite);
            f("along", &Element::along);
            f("size", &Element::size);
            f("aspect", &Element::aspect);
            f("angle", &Element::angle);
            f("color", &Element::color);
        }
    };

    std::vector<Element> elements;
    float globalScale = 1;
    float globalBrightness = 1;
    Color globalTint;

    template <class F> static void Fields(F& f)
    {
        f("elements", &LensFlare::elements);
        f("globalScale", &LensFlare::globalScale);
        f("globalBrightness", &LensFlare::globalBrightness);
        f("globalTint", &LensFlare::globalTint);
    }

private:
    void OnEnable() override;
    void OnDisable() override;
};

class LensFlareBatch final : public QuadRenderer
{
public:
    Handle<Camera> gameCamera;  // sees the objects of the flares; none: the main camera
    Handle<Camera> flareCamera; // draws the flares; none: the game camera

    LensFlareBatch();

    // If flareCamera is null, sets it to the nearest camera on this object or above it.
    void Refresh();

    template <class F> static void Fields(F& f)
    {
        QuadRenderer::Fields(f);
        f("gameCamera", &LensFlareBatch::gameCamera);
        f("flareCamera", &LensFlareBatch::flareCamera);
    }

private:
    void Collect(DrawList& list) override;
    bool IsSeenBy(const Camera& camera) const override;
    const Camera* GameCamera() const;
};

} // namespace Engine
