#include "canvas/RectMask.h"

#include "canvas/RectTransform.h"
#include "canvas/drawing/CanvasChanges.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<RectMask> rectMaskClasses;

void RectMask::OnEnable()
{
    RectTransform::Of(Object()).parts.mask = this;
    CanvasChanges::Note();
}

void RectMask::OnDisable()
{
    if (RectTransform* rect = RectTransform::On(Object()); rect && rect->parts.mask == this)
        rect->parts.mask = nullptr;
    CanvasChanges::Note();
}

} // namespace Engine
