/*
 * Tracks what has changed in a graphic, so that only the needed work is repeated. A changed look
 * gets a new version number, a changed mesh is also marked as not built, and a changed size goes
 * to the layout. Enabling enters the graphic in its RectTransform's parts, and disabling takes it
 * out.
 */
#include "canvas/Graphic.h"

#include "canvas/Canvas.h"
#include "canvas/drawing/CanvasChanges.h"
#include "canvas/layout/Layout.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<HitArea> graphicClasses;

void Graphic::SetColor(const Color& value)
{
    if (std::exchange(color, value) != value)
        MarkLookDirty();
}

void Graphic::SetAlpha(float value)
{
    SetColor(color.WithAlpha(value));
}

void Graphic::SetBottomColor(const std::optional<Color>& value)
{
    if (std::exchange(bottomColor, value) != value)
        MarkLookDirty();
}

void Graphic::SetGrey(float value)
{
    if (std::exchange(grey, value) != value)
        MarkLookDirty();
}

void Graphic::SetMaterial(AssetRef<Material> value)
{
    material = std::move(value);
    MarkLookDirty();
}

RectTransform& Graphic::GetRect() const
{
    return RectTransform::Of(Object());
}

float Graphic::ScaleFactor() const
{
    const Canvas* canvas = Canvas::RootOf(Object());
    return canvas ? canvas->ScaleFactor() : 1;
}

void Graphic::MarkLookDirty()
{
    // The version changes even while the graphic is inactive, so that the change still shows once
    // it is enabled.
    version = CanvasChanges::NewVersion();
    if (IsActive())
        CanvasChanges::Note();
}

void Graphic::MarkMeshDirty()
{
    isBuilt = false;
    MarkLookDirty();
}

void Graphic::MarkLayoutDirty()
{
    // An inactive graphic can skip this, because OnEnable marks the layout of a measured graphic
    // anyway.
    if (IsActive())
        Layout::MarkDirty(GetRect());
}

void Graphic::OnEnable()
{
    RectTransform& rect = GetRect();
    if (rect.parts.graphic && rect.parts.graphic != this)
        LogError("{} has more than one graphic; only the last is drawn", Object().Path());
    rect.parts.graphic = this;
    rect.parts.measuredGraphic = dynamic_cast<ILayoutSource*>(this);
    if (rect.parts.measuredGraphic)
        Layout::MarkDirty(rect);
    CanvasChanges::Note();
}

void Graphic::OnDisable()
{
    CanvasChanges::Note();
    RectTransform* rect = RectTransform::On(Object());
    // A graphic enabled later may have replaced this one, and its entries must stay.
    if (!rect || rect->parts.graphic != this)
        return;
    rect->parts.graphic = nullptr;
    if (std::exchange(rect->parts.measuredGraphic, nullptr))
        Layout::MarkDirty(*rect);
}

} // namespace Engine
