/*
 * Turns a pointer position into a value and the value into anchors. Presses and drags both go
 * through FollowPointer, which calls SetValue. SetValueSilently is where the value is rounded and
 * limited, and it redraws through ShowState before any listener hears of the change.
 */
#include "canvas/controls/Slider.h"

#include "canvas/Canvas.h"
#include "canvas/Image.h"
#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Slider> sliderClasses;

void Slider::SetValue(float wanted)
{
    const float before = value;
    SetValueSilently(wanted);
    // Compared after rounding and limiting, so dragging on beyond the end of the track raises no
    // further events.
    if (value != before)
        onValueChanged.Call(value);
}

void Slider::SetValueSilently(float wanted)
{
    value = std::max(minValue, std::min(wholeNumbers ? std::round(wanted) : wanted, maxValue));
    ShowState();
}

float Slider::NormalizedValue() const
{
    return InverseLerp(minValue, maxValue, value);
}

void Slider::SetRange(float min, float max)
{
    minValue = min;
    maxValue = max;
    // Brings the old value within the new limits. Even if it stays the same, the handle moves,
    // since its share of the range has changed.
    SetValue(value);
}

void Slider::OnPointerDown(PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    FollowPointer(event);
}

bool Slider::WantsDrag(glm::vec2) const
{
    return IsInteractable();
}

void Slider::OnDrag(PointerEvent& event)
{
    FollowPointer(event);
}

void Slider::FollowPointer(const PointerEvent& event)
{
    const Canvas* canvas = Canvas::RootOf(Object());
    const RectTransform* moving = handle ? handle.Get() : fill.Get();
    const RectTransform* track = moving ? moving->ParentRect() : RectTransform::On(Object());
    if (!canvas || !track || !IsInteractable())
        return;
    const Rect area = track->LocalRect();
    const float place = canvas->ScreenToLocal(event.position, track->Object())[axis];
    // On a track from -100 to 100, a press at 50 gives 0.75. With limits 0 and 10 that is 7.5, or
    // 8 in whole numbers.
    SetValue(Lerp(minValue, maxValue, InverseLerp(area.Min()[axis], area.Max()[axis], place)));
}

void Slider::ShowState()
{
    Selectable::ShowState();
    const auto setAnchors = [this](RectTransform& rect, float from, float to) {
        glm::vec2 min = rect.AnchorMin(), max = rect.AnchorMax();
        min[axis] = from;
        max[axis] = to;
        rect.SetAnchors(min, max);
    };
    if (RectTransform* rect = handle.Get())
        setAnchors(*rect, NormalizedValue(), NormalizedValue());
    if (RectTransform* rect = fill.Get()) {
        if (Image* image = rect->Object().Get<Image>(); image && image->Type() == ImageType::FILLED)
            image->SetFillAmount(NormalizedValue());
        else
            setAnchors(*rect, 0, NormalizedValue());
    }
}

} // namespace Engine
