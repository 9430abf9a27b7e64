#pragma once
// A text that the player edits. A press gives it the focus and opens the keyboard. Enter or a press elsewhere ends the
// edit; the back key cancels it and brings the earlier text back.
//
// Its label fills a parent with a mask, and is moved within it to keep the caret in view. The caret is a child of the
// label.

#include "canvas/controls/Selectable.h"
#include "canvas/text/Keyboard.h"
#include "canvas/text/Label.h"
#include "engine/events/Event.h"

namespace Engine {

class TextField : public Selectable, public ISelectHandler
{
public:
    Event<std::string> onValueChanged; // also raised when code changes the text
    Event<std::string> onEndEdit;      // raised even after a cancelled edit; see WasCancelled
    Event<std::string> onSubmit;       // raised by Enter, after onEndEdit

    const std::string& Text() const { return text; }
    void SetText(std::string_view value); // cut to the limit

    void SetCharacterLimit(int units); // in UTF-16 units; 0: no limit

    Label* Placeholder() const { return placeholder.Get(); } // shown while the text is empty; may be null

    void Focus();
    void Unfocus(); // ends the edit and keeps the text
    bool IsFocused() const { return keyboard != nullptr; }
    bool WasCancelled() const { return cancelled; } // whether the player cancelled the last edit

    void OnPointerDown(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;

    template <class F> static void Fields(F& f)
    {
        Selectable::Fields(f);
        f("value", &TextField::text);
        f("limit", &TextField::limit);
        f("multiline", &TextField::multiline);
        f("label", &TextField::label);
        f("placeholder", &TextField::placeholder);
        f("caret", &TextField::caret);
        f("whenFocused", &TextField::whenFocused);
        f("onValueChanged", &TextField::onValueChanged);
        f("onEndEdit", &TextField::onEndEdit);
        f("onSubmit", &TextField::onSubmit);
    }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void BeginEdit();
    void EndEdit();
    void Store(std::string value);
    void Show();
    void ShowCaret();
    void PlaceCaret(Label& shown, Graphic& bar) const;
    static int CaretAt(Label& shown, glm::vec2 point);

    std::string text;
    int limit = 0;
    bool multiline = false; // Enter begins a new line; whether lines wrap is up to the label
    Handle<Label> label;    // may be none, like the three below
    Handle<Label> placeholder;
    Handle<Graphic> caret;
    Handle<SceneObject> whenFocused; // active only while the field has the focus

    std::shared_ptr<Keyboard> keyboard;
    std::string textBeforeEdit;
    bool cancelled = false;
    int shownCaret = -1;
    double caretMovedAt = 0;
};

} // namespace Engine
