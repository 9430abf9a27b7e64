#pragma once
// The button of nearly every screen. A template binds its click to a method by name, or code listens:
//
//     buy.Get()->onClick.Add({this, &Shop::OnBuy});
//     buy.Get()->SetState(canPay ? ButtonState::ACTIVE : ButtonState::DISABLED);
//
// The clip player on its object shows its states by the clips "Idle", "Down", "Up", "Disabled" and "Selected". Any of
// them may be missing.

#include "canvas/pointer/PointerEvent.h"
#include "canvas/text/Label.h"
#include "engine/events/Event.h"
#include "ui/framework/UIComponentBase.h"
#include "ui/framework/controls/ButtonState.h"
#include "ui/framework/text/MaterialPresetAnimation.h"

namespace Tzor::Trevane::UI {

class ButtonBaseController : public UIComponentBase,
                             public Engine::IPointerDownHandler,
                             public Engine::IPointerUpHandler,
                             public Engine::IPointerClickHandler,
                             public Engine::IPointerExitHandler
{
public:
    enum class AnimIndex
    {
        IDLE,
        DOWN,
        UP,
        DISABLED,
        GLOW, // the clip "Selected"
    };

    Engine::Event<> onClick;
    bool interactable = true;       // whether it can be clicked; SetState sets it, and code may change it afterwards
    bool transitions = false;       // whether "Down", "Up" and "Disabled" wait for the end of the current clip
    std::string sound = "ui_click"; // played at a click: an id in a sound bank; empty for none
    Engine::Handle<Engine::Label> buttonText;

    // The state is NONE until it is first set, and again after the button was hidden. With setMaterial the label takes
    // the style of the state.
    ButtonState State() const { return state; }
    void SetState(ButtonState newState, bool setMaterial = true);

    bool IsLocked() const; // whether a CanvasGroup blocks its input, as in a window that is closing

    void SetText(std::string text);
    void SetColor(const Engine::Color& color); // of the label
    void SetTextMaterial(MaterialPresetAnimation::MaterialStyles style);
    void PlayAnim(AnimIndex index);
    void PlayAudio();

    // A press ends when the pointer leaves the button, and is no click even if the pointer returns.
    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnPointerExit(Engine::PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        f("onClick", &ButtonBaseController::onClick);
        f("interactable", &ButtonBaseController::interactable);
        f("transitions", &ButtonBaseController::transitions);
        f("sound", &ButtonBaseController::sound);
        f("label", &ButtonBaseController::buttonText);
        f("presets", &ButtonBaseController::presetAnimators);
    }

protected:
    void OnDisable() override; // subclasses that override it must call it

private:
    bool Release();

    std::vector<Engine::Handle<MaterialPresetAnimation>> presetAnimators;
    ButtonState state = ButtonState::NONE;
    bool pointerIn = false;  // the button is pressed, and the pointer hasn't left it
    bool wasPressed = false; // since the button was last shown
};

} // namespace Tzor::Trevane::UI
