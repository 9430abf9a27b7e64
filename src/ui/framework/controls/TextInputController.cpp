/*
 * Passes calls on to the TextField on its own object; without one, setters do nothing and the text
 * reads as empty. OnAttach subscribes to two events of the field, whose handlers drop the text
 * they are given and call the registered callback.
 */
#include "ui/framework/controls/TextInputController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/NamePattern.h"

static const Engine::ComponentClasses<TextInputController> textInputClasses;

Engine::TextField* TextInputController::Field() const
{
    return Object().Get<Engine::TextField>();
}

void TextInputController::OnAttach()
{
    // The field must be on the object by now, since this class subscribes nowhere else.
    if (Engine::TextField* field = Field()) {
        field->onValueChanged.Add({this, &TextInputController::ValueHasChanged});
        field->onEndEdit.Add({this, &TextInputController::OnEndEditText});
    }
}

std::string TextInputController::GetCurrentText() const
{
    return Field() ? Field()->Text() : std::string();
}

std::string TextInputController::GetName() const
{
    return Tzor::Trevane::TrimName(GetCurrentText());
}

void TextInputController::SetCurrentText(std::string_view text)
{
    if (Engine::TextField* field = Field())
        field->SetText(text);
}

void TextInputController::SetMaxText(int units)
{
    if (Engine::TextField* field = Field())
        field->SetCharacterLimit(units);
}

void TextInputController::FocusOnInputField()
{
    if (Engine::TextField* field = Field())
        field->Focus();
}

void TextInputController::ValueHasChanged(std::string)
{
    // Calls a copy, because the callback may register another one and so replace the member while
    // it runs.
    if (const Callback callback = onValueChanged)
        callback();
}

void TextInputController::OnEndEditText(std::string)
{
    if (const Callback callback = onEndEdit; callback && !Field()->WasCancelled())
        callback();
}
