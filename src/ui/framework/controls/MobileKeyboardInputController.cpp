#include "ui/framework/controls/MobileKeyboardInputController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"

static const Engine::ComponentClasses<MobileKeyboardInputController> mobileKeyboardClasses;

void MobileKeyboardInputController::OpenKeyboard()
{
    keyboard = Engine::Keyboard::Open(keyboardText);
}

void MobileKeyboardInputController::CloseKeyboard()
{
    if (keyboard)
        keyboard->Hide();
}

void MobileKeyboardInputController::SubmitText()
{
    if (const OnSubmit submit = onSubmit)
        submit(myText ? myText.Get()->ShownText() : keyboardText);
}

void MobileKeyboardInputController::Show(std::string text)
{
    keyboardText = std::move(text);
    Engine::Label* label = myText.Get();
    if (!label)
        return;
    label->SetPlainText(keyboardText);

    // Moves the label to the left in its mask, so that the end of a long line is visible.
    Engine::RectTransform& rect = label->GetRect();
    rect.SetAnchoredPosition({std::min(rect.Size().x - label->PreferredWidth(), 0.f), rect.AnchoredPosition().y});
}

void MobileKeyboardInputController::OnUpdate()
{
    if (!keyboard)
        return;

    // Takes the text over before submitting it, so that letters typed in the same frame as Enter aren't lost.
    std::string typed = keyboard->Text();
    if (static_cast<int>(Tzor::Trevane::Utf16Length(typed)) >= maxLength)
        keyboard->SetText(keyboardText);
    else if (typed != keyboardText)
        Show(std::move(typed));

    if (!keyboard->IsDone() || keyboard->WasCancelled())
        return;
    keyboard = nullptr;
    std::string line = keyboardText;
    std::ranges::replace_if(
        line, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    Show(std::move(line));
    SubmitText();
    Show({});
}
