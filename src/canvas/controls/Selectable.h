#pragma once
// The base of the plain controls: knows whether it may be used and whether it is held down, and tints a graphic
// accordingly. It needs a hit target on or below its object.

#include "canvas/Graphic.h"
#include "canvas/pointer/PointerEvent.h"

namespace Engine {

class Selectable : public Component,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public IPointerEnterHandler,
                   public IPointerExitHandler
{
public:
    bool IsInteractable() const; // whether its own switch and the groups above it allow its use
    void SetInteractable(bool value);
    bool IsPressed() const { return down && inside; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        f("interactable", &Selectable::interactable);
        f("target", &Selectable::target);
    }

protected:
    // Called when the control was switched on or off, pressed or released.
    virtual void ShowState();

    // Subclasses that override OnEnable or OnDisable must call this class's version.
    void OnEnable() override;
    void OnDisable() override;

private:
    bool interactable = true;
    Handle<Graphic> target;            // darker while pressed, grey while switched off; may be none
    std::optional<Color> restingColor; // the target's normal colour; set only while it is pressed
    bool down = false;
    bool inside = false;
};

} // namespace Engine
