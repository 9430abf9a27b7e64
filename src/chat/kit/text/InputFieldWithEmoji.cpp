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

// Changes only the label. When the next edit begins, the field puts the typed text into the label again.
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
