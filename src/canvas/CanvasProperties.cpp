// The properties that clips and tweens can drive on a canvas.

#include "animation/AnimatedProperty.h"
#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/layout/LayoutElement.h"

namespace Engine {

static const AnimatedProperties<RectTransform> rectProperties = {
    {"anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition},
    {"sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta},
    {"pivot", &RectTransform::Pivot, &RectTransform::SetPivot},
    {"anchorMin", &RectTransform::AnchorMin,
     [](RectTransform& rect, glm::vec2 value) { rect.SetAnchors(value, rect.AnchorMax()); }},
    {"anchorMax", &RectTransform::AnchorMax,
     [](RectTransform& rect, glm::vec2 value) { rect.SetAnchors(rect.AnchorMin(), value); }},
};

// Alpha and grey apply to the object and all below it. Driving them adds a CanvasGroup if the object has none.
static const AnimatedProperties<CanvasGroup> groupProperties = {
    {"alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, {.priority = -1, .addsOwner = true}},
    {"grey", &CanvasGroup::Grey, &CanvasGroup::SetGrey, {.priority = -1, .addsOwner = true}},
};

static const AnimatedProperties<Graphic> graphicProperties = {
    {"color", &Graphic::GetColor, &Graphic::SetColor},
    {"bottomColor", [](Graphic& graphic) { return graphic.BottomColor().value_or(graphic.GetColor()); },
     &Graphic::SetBottomColor},
};

static const AnimatedProperties<Image> imageProperties = {
    {"sprite", &Image::GetSprite, &Image::SetSprite},
    {"fill", &Image::FillAmount, &Image::SetFillAmount},
};

static const AnimatedProperties<LayoutElement> elementProperties = {
    {"preferred", &LayoutElement::Preferred,
     [](LayoutElement& element, glm::vec2 value) {
         element.SetPreferred(HORIZONTAL, value.x);
         element.SetPreferred(VERTICAL, value.y);
     }},
};

} // namespace Engine
