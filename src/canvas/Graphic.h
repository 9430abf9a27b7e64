#pragma once
// The base of everything that a canvas draws or that takes hits. An object has at most one graphic, which adds a
// RectTransform if there is none.
//
// A subclass builds its quads in BuildMesh and calls MarkMeshDirty when they would change. A new size of the rectangle
// or a new scale factor of the canvas rebuilds them without that call. Colour, gradient, grey, groups and masks are
// applied afterwards and need no new mesh.

#include "canvas/QuadMesh.h"
#include "canvas/RectTransform.h"
#include "graphics/materials/Material.h"

#include <optional>

namespace Engine {

class Graphic : public Component
{
public:
    bool hitTarget = false; // whether the pointer stops at its rectangle, whatever its alpha

    Color GetColor() const { return color; }
    void SetColor(const Color& value);
    void SetAlpha(float value);

    // If set, the rectangle shows a gradient from GetColor() at its top to this colour at its bottom. The alpha of
    // GetColor() fades the bottom as well.
    const std::optional<Color>& BottomColor() const { return bottomColor; }
    void SetBottomColor(const std::optional<Color>& value);

    float Grey() const { return grey; }
    void SetGrey(float value); // 1 takes all colour away

    // Without a material, the graphic is drawn with the shader of the canvas. A material of its own costs a draw call.
    const AssetRef<Material>& GetMaterial() const { return material; }
    void SetMaterial(AssetRef<Material> value);

    RectTransform& GetRect() const;

    template <class F> static void Fields(F& f)
    {
        f("color", &Graphic::color);
        f("bottomColor", &Graphic::bottomColor);
        f("grey", &Graphic::grey);
        f("additive", &Graphic::additive);
        f("opaque", &Graphic::opaque);
        f("material", &Graphic::material);
        f("hitTarget", &Graphic::hitTarget);
    }

protected:
    // Adds the quads to an empty mesh. Called just before the graphic is drawn, and never while it is hidden.
    virtual void BuildMesh(QuadMesh& mesh) = 0;

    void MarkMeshDirty();
    void MarkLayoutDirty();    // to be called when the size that it asks for as an ILayoutSource has changed
    float ScaleFactor() const; // pixels for each canvas unit; 1 without a canvas

    // Subclasses that override OnEnable or OnDisable must call this class's version.
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasBatch;
    friend class QuadWriter;

    void MarkLookDirty();

    Color color;
    std::optional<Color> bottomColor;
    float grey = 0;
    bool additive = false; // adds its light to what lies behind, as a glow does
    bool opaque = false;   // a promise that nothing shows through: while it fills the screen, nothing behind is drawn
    AssetRef<Material> material;

    uint64_t version = 0; // changes with the graphic's look; no other graphic ever has the same number
    QuadMesh built;
    bool isBuilt = false;
    Rect builtFor;
    float builtAtScale = 0;
    Rect builtBounds;
    int spareQuads = 0; // quads that CanvasBatch leaves free behind this graphic's own; 0 until it first needs more
};

// Draws nothing and takes hits: the touch area around a small button, or a blocker over the screen.
class HitArea : public Graphic
{
public:
    HitArea() { hitTarget = true; }

private:
    void BuildMesh(QuadMesh&) override {}
};

} // namespace Engine
