#pragma once
// A value between two limits, chosen by pressing and dragging. onValueChanged is raised by a drag and by SetValue. The
// slider sets the anchors of its handle and its fill, so their parents must be as long as the track. If the fill is an
// image of type FILLED, the slider sets its fill amount instead.

#include "canvas/controls/Selectable.h"
#include "engine/events/Event.h"

namespace Engine {

class Slider : public Selectable, public IDragHandler
{
public:
    Event<float> onValueChanged;

    float Value() const { return value; }
    void SetValue(float wanted); // kept within the limits
    void SetValueSilently(float wanted);
    float NormalizedValue() const;
    void SetRange(float min, float max);

    void OnPointerDown(PointerEvent& event) override;
    bool WantsDrag(glm::vec2 travel) const override;
    void OnDrag(PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        Selectable::Fields(f);
        f("fill", &Slider::fill);
        f("handle", &Slider::handle);
        f("axis", &Slider::axis);
        f("min", &Slider::minValue);
        f("max", &Slider::maxValue);
        f("wholeNumbers", &Slider::wholeNumbers);
        f("value", &Slider::value);
        f("onValueChanged", &Slider::onValueChanged);
    }

protected:
    void ShowState() override;

private:
    void FollowPointer(const PointerEvent& event);

    Handle<RectTransform> fill; // may be null, like the handle
    Handle<RectTransform> handle;
    Axis axis = HORIZONTAL; // the value rises to the right, or upwards
    float minValue = 0;
    float maxValue = 1;
    bool wholeNumbers = false;
    float value = 0;
};

} // namespace Engine
