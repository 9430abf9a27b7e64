#pragma once
// Gives a screen access to the text field on the same object. A new callback replaces the one before.

#include "canvas/text/TextField.h"

class TextInputController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    std::string GetCurrentText() const;
    std::string GetName() const;                // the text without the spaces around it, as names are stored
    void SetCurrentText(std::string_view text); // also calls the callback for changes
    void ClearText() { SetCurrentText({}); }
    void SetMaxText(int units); // UTF-16 units; 0: no limit
    void FocusOnInputField();

    void RegisterOnValueChanged(Callback callback) { onValueChanged = std::move(callback); }
    void RegisterOnEndEdit(Callback callback) { onEndEdit = std::move(callback); } // not if the player cancels

    Engine::TextField* Field() const;

private:
    void OnAttach() override;
    void ValueHasChanged(std::string text);
    void OnEndEditText(std::string text);

    Callback onValueChanged;
    Callback onEndEdit;
};
