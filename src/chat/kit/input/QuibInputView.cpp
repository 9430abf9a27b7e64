/*
 * Takes the typed text from the field to the listeners of OnSendMessage. The field's onDone event,
 * heard only while the view is enabled, or a tap on the button leads to HandleOnSend, which sends
 * the trimmed text and then empties the field. Disabling the view or pausing also ends the
 * editing, but keeps what was typed.
 */
#include "chat/kit/input/QuibInputView.h"

#include "canvas/CanvasGroup.h"
#include "chat/kit/LocalizationService.h"
#include "engine/scene/ComponentClass.h"

#include <boost/algorithm/string/trim.hpp>

namespace Quib::UI {

static const Engine::ComponentClasses<QuibKeyboardInputView> keyboardInputClasses;

void QuibInputView::SetInteractable(bool interactable)
{
    // Without a CanvasGroup the call has no effect.
    if (auto* group = Object().Get<Engine::CanvasGroup>())
        group->interactable = interactable;
}

void QuibInputView::SetVisibility(bool visible)
{
    if (auto* group = Object().Get<Engine::CanvasGroup>())
        group->SetAlpha(visible ? 1 : 0);
}

void QuibKeyboardInputView::OnCreate()
{
    UpdatePlaceholderText(Engine::Port<IServiceLocalization>::Get()["Message_PlaceHolderTypeMsg"]);
}

void QuibKeyboardInputView::OnEnable()
{
    QuibInputView::OnEnable();
    messageInputField.Get()->onDone.Add({this, &QuibKeyboardInputView::HandleOnSend});
}

void QuibKeyboardInputView::OnDisable()
{
    QuibInputView::OnDisable();
    // The handle is tested here, unlike in OnEnable, since the field may already be gone when the
    // view is disabled.
    if (messageInputField)
        messageInputField.Get()->onDone.Remove({this, &QuibKeyboardInputView::HandleOnSend});
    CloseKeyboard();
}

void QuibKeyboardInputView::OnPause(bool paused)
{
    if (paused)
        CloseKeyboard();
}

void QuibKeyboardInputView::CloseKeyboard()
{
    if (messageInputField)
        messageInputField.Get()->Unfocus();
}

void QuibKeyboardInputView::UpdatePlaceholderText(std::string placeholder)
{
    if (Engine::Label* label = messageInputField.Get()->Placeholder())
        label->SetText(std::move(placeholder));
}

void QuibKeyboardInputView::HandleOnSend()
{
    OnDoneButtonPress(messageInputField.Get()->Text());
}

void QuibKeyboardInputView::OnDoneButtonPress(const std::string& text)
{
    // "  hi " is sent as "hi", and mere spaces as an empty text. Listeners get a copy, made before
    // the field is emptied.
    OnSendMessage.Call(boost::trim_copy(text));
    ClearText();
}

void QuibKeyboardInputView::ClearText()
{
    CloseKeyboard();
    messageInputField.Get()->ResetText();
}

} // namespace Quib::UI
