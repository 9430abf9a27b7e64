#pragma once
// The input line of a chat, without a text field: a tap opens the keyboard, a label mirrors what is typed, and Enter
// submits it.

#include "canvas/pointer/PointerEvent.h"
#include "canvas/text/Keyboard.h"
#include "canvas/text/Label.h"

class MobileKeyboardInputController : public Engine::Component, public Engine::IPointerClickHandler
{
public:
    using OnSubmit = std::function<void(const std::string& text)>;

    void OpenKeyboard();                                        // the keyboard begins with what was typed so far
    void CloseKeyboard();                                       // submits nothing
    bool IsKeyboardOpen() const { return keyboard != nullptr; } // true until the text is submitted, also while hidden
    const std::string& KeyboardText() const { return keyboardText; }

    void SetMaxText(int units) { maxLength = units; } // a text must be shorter than this many UTF-16 units
    void RegisterOnSubmit(OnSubmit callback) { onSubmit = std::move(callback); }
    void SubmitText(); // submits what the label shows; the label keeps it

    void OnPointerClick(Engine::PointerEvent&) override { OpenKeyboard(); }

    template <class F> static void Fields(F& f)
    {
        f("label", &MobileKeyboardInputController::myText);
        f.Method("SubmitText", &MobileKeyboardInputController::SubmitText);
    }

private:
    void OnUpdate() override;
    void OnDisable() override { CloseKeyboard(); }
    void Show(std::string text);

    Engine::Handle<Engine::Label> myText;
    OnSubmit onSubmit;
    std::shared_ptr<Engine::Keyboard> keyboard;
    std::string keyboardText;
    int maxLength = 255;
};
