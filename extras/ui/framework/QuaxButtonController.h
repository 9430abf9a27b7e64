#pragma once
// The button of an earlier framework. Its object also has a Button and an Animator. New screens use
// Tzor::Trevane::UI::ButtonBaseController. A flying effect on the same object hears of presses through its method
// "OnFXEvent".

#include "canvas/controls/Button.h"

namespace Quax::UI {

enum class ButtonState
{
    NONE,
    IDLE,
    DISABLED,
    OFF,
    GLOW,
    SELECTED,
};

class ButtonBaseController : public Engine::Component,
                             public Engine::IPointerDownHandler,
                             public Engine::IPointerUpHandler,
                             public Engine::IPointerExitHandler
{
public:
    Engine::Button* Button() const; // null if the template lacks it
    void SetState(ButtonState newState);

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerExit(Engine::PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override { state = ButtonState::NONE; }

private:
    bool ShowPress(bool pressed);

    ButtonState state = ButtonState::IDLE;
};

} // namespace Quax::UI
