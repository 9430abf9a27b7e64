#pragma once
// The chat's text field. While it is edited it shows what was typed; otherwise, if its label is a TextWithEmoji, it
// shows the text as the others will see it. Its text is always what was typed. Templates use the piece `emoji_field`.

#include "canvas/text/TextField.h"

namespace Quib::UI {

class InputFieldWithEmoji : public Engine::TextField
{
public:
    bool checkEmoji = true; // if false, the field behaves like a plain text field

    Engine::Listeners<> onSelect;
    Engine::Listeners<> onDeselect;
    Engine::Listeners<> onDone; // called for the keyboard's Enter, but not for a cancelled edit

    void ForceUpdate(); // shows the text as others will see it
    void ResetText() { SetText({}); }

    void OnSelect() override;
    void OnDeselect() override;

    template <class F> static void Fields(F& f)
    {
        TextField::Fields(f);
        f("checkEmoji", &InputFieldWithEmoji::checkEmoji);
    }

private:
    void OnCreate() override;
};

} // namespace Quib::UI
