/*
 * Turns a button's state into animator flags and its presses into effects and telemetry. SetState
 * decides whether the button takes input, and the pointer handlers all go through ShowPress, which
 * turns them away while it doesn't. The Button and Animator are looked up at each use, so a
 * missing one is logged at creation and skipped later.
 */
#include "extras/ui/framework/QuaxButtonController.h"

#include "animation/Animator.h"
#include "canvas/text/Label.h"
#include "engine/scene/ComponentClass.h"
#include "extras/ui/framework/FXEventType.h"
#include "net/telemetry/TelemetryManager.h"

namespace Quax::UI {

static const Engine::ComponentClasses<ButtonBaseController> quaxButtonClasses;

Engine::Button* ButtonBaseController::Button() const
{
    return Object().Get<Engine::Button>();
}

void ButtonBaseController::OnCreate()
{
    if (!Button())
        Engine::LogError("Base button does not have a button component.");
    if (!Object().Get<Engine::Animator>())
        Engine::LogError("Base button does not have an animator component.");
}

void ButtonBaseController::SetState(ButtonState newState)
{
    // The state is stored even when nothing else happens. OnDisable resets it to NONE, so the
    // first real state set afterwards is applied again, even if it is the same as before.
    if (std::exchange(state, newState) == newState || state == ButtonState::NONE)
        return;
    if (Engine::Button* button = Button())
        button->SetInteractable(state != ButtonState::DISABLED && state != ButtonState::OFF);
    // OFF gives IconOn false and Active true; DISABLED gives the reverse. GLOW and SELECTED have
    // both true, plus their own flag.
    if (auto* animator = Object().Get<Engine::Animator>()) {
        animator->SetBool("IconOn", state != ButtonState::OFF);
        animator->SetBool("Active", state != ButtonState::DISABLED);
        animator->SetBool("Selected", state == ButtonState::SELECTED);
        animator->SetBool("Glow", state == ButtonState::GLOW);
    }
}

// False if the button takes no input.
bool ButtonBaseController::ShowPress(bool pressed)
{
    if (!Button() || !Button()->IsInteractable())
        return false;
    if (auto* animator = Object().Get<Engine::Animator>())
        animator->SetBool("Press", pressed);
    return true;
}

void ButtonBaseController::OnPointerDown(Engine::PointerEvent&)
{
    // The leading "::" is needed, since a plain UI would mean Quax::UI here.
    if (ShowPress(true))
        Object().SendMessage("OnFXEvent", ::UI::FXEventType::BUTTON_DOWN);
}

void ButtonBaseController::OnPointerUp(Engine::PointerEvent&)
{
    if (!ShowPress(false))
        return;
    if (const auto* label = Object().GetBelow<Engine::Label>())
        Tzor::Client::TelemetryManager::Instance().ButtonPressed(label->Text());
    Object().SendMessage("OnFXEvent", ::UI::FXEventType::BUTTON_UP);
}

void ButtonBaseController::OnPointerExit(Engine::PointerEvent&)
{
    // Leaving the button only lifts it: no effect is played and no press is reported.
    ShowPress(false);
}

} // namespace Quax::UI
