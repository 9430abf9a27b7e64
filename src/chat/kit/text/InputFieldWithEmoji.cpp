#include "chat/kit/text/InputFieldWithEmoji.h"

#include "chat/kit/text/TextWithEmoji.h"
#include "engine/scene/ComponentClass.h"

namespace Quib::UI {

static const Engine::ComponentClasses<InputFieldWithEmoji> emojiFieldClasses;

void InputFieldWithEmoji::OnCreate()
{
    onEndEdit.Add({this, [this](const std::string&) { ForceUpdate(); }});
    onSubmit.Add({this, [this](const std::string&) { onDone.Call(); }});
}

// The field puts the typed text back into its label when the next edit begins.
void InputFieldWithEmoji::ForceUpdate()
{
    if (auto* finished = Object().GetBelow<TextWithEmoji>(); finished && checkEmoji && !IsFocused())
        finished->SetPlayerText(Text());
}

void InputFieldWithEmoji::OnSelect()
{
    TextField::OnSelect();
    onSelect.Call();
}

void InputFieldWithEmoji::OnDeselect()
{
    TextField::OnDeselect();
    onDeselect.Call();
}

} // namespace Quib::UI
