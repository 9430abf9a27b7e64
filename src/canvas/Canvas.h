#pragma once
// Draws the graphics on and below its object: parents before children, a later sibling over an earlier one.
//
// The topmost canvas of a tree is its root. It puts its object in front of its camera and makes its rectangle as large
// as the camera's picture. A canvas further down can override the sorting: its branch is then drawn in the order of its
// SortingOrder(), and the masks above don't cut it. A graphic takes hits only if its nearest canvas has a Raycaster. A
// disabled canvas hides its branch.
//
// A canvas in which nothing has changed does no layout and builds no mesh, and a graphic that changes rebuilds only
// itself.

#include "canvas/RectTransform.h"
#include "graphics/cameras/Renderer.h"

#include <memory>

namespace Engine {

class CanvasBatch;

class Canvas final : public Renderer
{
public:
    // Used only by a root canvas. Without a camera, the canvas has the size of the screen and takes hits, but isn't
    // drawn.
    Handle<Camera> camera;
    float planeDistance = 10;

    Canvas();
    ~Canvas() override;

    static Canvas* RootOf(const SceneObject& object); // null if it is on no canvas
    static const std::vector<Canvas*>& All();         // only enabled canvases
    bool IsRoot() const;

    // A canvas with a higher number is drawn later and hit first. The camera sorts its other transparent renderers by
    // the same number.
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);

    // The functions below use the root canvas, whichever canvas they are called on. Pixels count from the bottom left
    // of the screen.
    glm::vec2 Size() const; // in canvas units
    Rect PixelRect() const;
    float ScaleFactor() const;                      // pixels for each canvas unit
    glm::vec3 ScreenToWorld(glm::vec2 pixel) const; // on the plane of the canvas
    glm::vec2 WorldToScreen(const glm::vec3& point) const;
    glm::vec2 ScreenToLocal(glm::vec2 pixel, const SceneObject& space) const; // a position in that object's own space

    // The part of an active rectangle that isn't cut off by masks or the screen's edge, in pixels. Empty if a
    // ScrollOcclusion hides the rectangle, or a group has faded it out.
    Rect VisiblePixels(const RectTransform& rect) const;

    template <class F> static void Fields(F& f)
    {
        f("camera", &Canvas::camera);
        f("planeDistance", &Canvas::planeDistance);
        f("sortingOrder", &Canvas::sortingOrder);
        f("overrideSorting", &Canvas::overrideSorting);
    }

private:
    using Renderer::sortingOrder;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    bool IsSeenBy(const Camera& asking) const override;
    void Collect(DrawList& list) override;

    const Canvas& Root() const;
    void OnLayout();
    void FitToCamera();

    bool overrideSorting = false;
    std::unique_ptr<CanvasBatch> batch; // null unless this is a root canvas that has been drawn
};

// Scales the root canvas on its object so that at least referenceSize is in view, whatever the shape of the screen.
// Without a scaler, a canvas unit is a pixel.
class CanvasScaler final : public Component
{
public:
    glm::vec2 referenceSize{337, 640};

    template <class F> static void Fields(F& f) { f("referenceSize", &CanvasScaler::referenceSize); }
};

// While it is enabled, the graphics of the canvas on its object take hits.
class Raycaster final : public Component
{
};

} // namespace Engine
