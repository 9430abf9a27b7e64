/*
 * Keeps a list of the enabled canvases and lets the root of each tree work for the canvases below
 * it. In the layout phase a root fits its rectangle to its camera's picture and then flushes the
 * layout; when it is drawn, it updates its batch and hands over the draws. Sizes and coordinate
 * conversions go through the root too, so a nested canvas gives the same answers as its root.
 */
#include "canvas/Canvas.h"

#include "canvas/drawing/CanvasBatch.h"
#include "canvas/drawing/CanvasChanges.h"
#include "canvas/layout/Layout.h"
#include "canvas/pointer/EventSystem.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "graphics/cameras/Camera.h"

namespace Engine {

static const ComponentClasses<Canvas, CanvasScaler, Raycaster> canvasClasses;

static std::vector<Canvas*> enabledCanvases;

// Defined here and not in the header, where CanvasBatch is only declared: the unique_ptr needs the
// whole type to destroy it.
Canvas::Canvas() = default;

Canvas::~Canvas()
{
    std::erase(enabledCanvases, this);
}

const std::vector<Canvas*>& Canvas::All()
{
    return enabledCanvases;
}

// Goes through the enabled canvases in any order and moves up whenever one lies above the best so
// far, which ends at the topmost.
Canvas* Canvas::RootOf(const SceneObject& object)
{
    Canvas* root = nullptr;
    for (Canvas* canvas : enabledCanvases)
        if (object.IsBelow(canvas->Object()) && (!root || root->Object().IsBelow(canvas->Object())))
            root = canvas;
    return root;
}

// Unlike RootOf, this also counts disabled canvases above, since parts.canvas stays set from
// OnCreate to OnDestroy.
bool Canvas::IsRoot() const
{
    for (const SceneObject* above = Object().Parent(); above; above = above->Parent())
        if (const RectTransform* rect = RectTransform::On(*above); rect && rect->parts.canvas)
            return false;
    return true;
}

const Canvas& Canvas::Root() const
{
    const Canvas* root = RootOf(Object());
    return root ? *root : *this;
}

void Canvas::SetSortingOrder(int value)
{
    sortingOrder = value;
    CanvasChanges::Note();
}

void Canvas::SetOverrideSorting(bool value)
{
    overrideSorting = value;
    CanvasChanges::Note();
}

Rect Canvas::PixelRect() const
{
    const Camera* own = Root().camera.Get();
    return own ? own->PixelRect() : Rect::Between({0, 0}, Screen::Size());
}

// The smaller factor wins, so that the whole reference size fits. A picture of 1080 by 1920 with a
// reference of 337 by 640 gives 3.2 and 3, so the factor is 3 and the canvas measures 360 by 640
// units. An empty picture gives 1, which keeps Size from dividing by 0.
float Canvas::ScaleFactor() const
{
    const auto* scaler = Root().Object().GetExact<CanvasScaler>();
    if (!scaler || PixelRect().IsEmpty())
        return 1;
    const glm::vec2 factors = PixelRect().Size() / glm::max(scaler->referenceSize, 1.f);
    return std::min(factors.x, factors.y);
}

glm::vec2 Canvas::Size() const
{
    return PixelRect().Size() / ScaleFactor();
}

// The root's origin lies at the centre of the picture: at a factor of 3, a pixel 300 to the right
// of the centre is 100 units along x. WorldToScreen does the reverse.
glm::vec3 Canvas::ScreenToWorld(glm::vec2 pixel) const
{
    return Root().Object().ToWorld({(pixel - PixelRect().Center()) / ScaleFactor(), 0});
}

glm::vec2 Canvas::WorldToScreen(const glm::vec3& point) const
{
    return PixelRect().Center() + glm::vec2(Root().Object().ToLocal(point)) * ScaleFactor();
}

glm::vec2 Canvas::ScreenToLocal(glm::vec2 pixel, const SceneObject& space) const
{
    return space.ToLocal(ScreenToWorld(pixel));
}

Rect Canvas::VisiblePixels(const RectTransform& rect) const
{
    const auto state = CanvasWalk(Root(), CanvasWalk::Faded::SKIP).StateOf(rect.Object());
    const Rect visible = state ? state->toCanvas.Box(rect.LocalRect()).Intersection(state->clip) : Rect();
    if (visible.IsEmpty())
        return {};
    const glm::vec2 middle = PixelRect().Center();
    return Rect::Between(middle + visible.Min() * ScaleFactor(), middle + visible.Max() * ScaleFactor());
}

void Canvas::OnCreate()
{
    RectTransform::Of(Object()).parts.canvas = this;
    CanvasChanges::Note();
}

void Canvas::OnEnable()
{
    Renderer::OnEnable();
    enabledCanvases.push_back(this);
    CanvasChanges::Note();
    EventSystem::Instance();
    World::Instance().At(FramePhase::LAYOUT).Add({this, &Canvas::OnLayout});
    if (IsRoot())
        FitToCamera();
}

void Canvas::OnDisable()
{
    Renderer::OnDisable();
    std::erase(enabledCanvases, this);
    CanvasChanges::Note();
}

void Canvas::OnDestroy()
{
    if (RectTransform* rect = RectTransform::On(Object()))
        rect->parts.canvas = nullptr;
    CanvasChanges::Note();
}

void Canvas::OnLayout()
{
    if (!IsActive() || !IsRoot())
        return;
    // Fitting comes first, so that the layout works with this frame's canvas size.
    FitToCamera();
    Layout::Flush();
}

void Canvas::FitToCamera()
{
    SceneObject& object = Object();
    RectTransform& rect = RectTransform::Of(object);
    const glm::vec2 size = Size();
    rect.PinTo({0.5f, 0.5f});
    rect.SetSizeDelta(size);

    const Camera* own = camera.Get();
    if (!own || size.y <= 0)
        return;
    // Half the height of the camera's view at the plane's distance. With a field of view of 60
    // degrees and a distance of 10 it is about 5.77.
    const float halfHeight =
        own->orthographic ? own->orthographicSize : planeDistance * std::tan(glm::radians(own->fieldOfView / 2));
    const SceneObject& eye = own->Object();
    const glm::vec3 outerScale = object.Parent() ? object.Parent()->WorldScale() : glm::vec3(1);
    object.SetWorldPosition(eye.WorldPosition() + eye.Forward() * planeDistance);
    object.SetWorldRotation(eye.WorldRotation());
    // Makes size.y units span the full height of the view: 11.55 / 640 is about 0.018. SetScale is
    // relative to the parent, so the parent's world scale is divided out.
    object.SetScale(2 * halfHeight / size.y / outerScale);
}

bool Canvas::IsSeenBy(const Camera& asking) const
{
    return camera.Get() == &asking && IsRoot();
}

void Canvas::Collect(DrawList& list)
{
    if (!batch)
        batch = std::make_unique<CanvasBatch>();
    batch->Update(*this);
    batch->AddDraws(list, Object().WorldMatrix());
}

} // namespace Engine
