#pragma once
// The views in which the player writes a post. They only announce it by an event, and QuibChatView publishes it.

#include "chat/kit/QuibBaseComponent.h"
#include "chat/kit/text/InputFieldWithEmoji.h"
#include "model/guild/ChannelMessage.h"

namespace Quib::UI {

class QuibInputView : public QuibBaseComponent
{
public:
    Engine::Listeners<const std::string&> OnSendMessage; // called with the text of a post, which may be empty
    Engine::Listeners<const MessageData&> OnSendData;

    virtual void ClearText() {}
    virtual void LoadView() {} // opens the view's panel of stickers; the typed text stays
    virtual void CloseStickers() {}
    virtual void SetChannel(const std::string& channelId) { currentChannelId = channelId; }
    const std::string& CurrentChannelId() const { return currentChannelId; }

    // Both need a CanvasGroup on the view's object. An invisible view stays active.
    void SetInteractable(bool interactable);
    void SetVisibility(bool visible);

private:
    std::string currentChannelId;
};

// A text field and a button, which its template binds to HandleOnSend.
class QuibKeyboardInputView : public QuibInputView
{
public:
    void UpdatePlaceholderText(std::string placeholder);
    void HandleOnSend();
    void OnDoneButtonPress(const std::string& text); // sends the text without the spaces around it
    void ClearText() override;                       // also ends the editing

    template <class F> static void Fields(F& f)
    {
        QuibInputView::Fields(f);
        f("messageInputField", &QuibKeyboardInputView::messageInputField);
        f.Method("HandleOnSend", &QuibKeyboardInputView::HandleOnSend);
    }

protected:
    // Subclasses that override these must call them.
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void CloseKeyboard();

private:
    void OnPause(bool paused) override;

    Engine::Handle<InputFieldWithEmoji> messageInputField; // never null: the template sets it
};

} // namespace Quib::UI
