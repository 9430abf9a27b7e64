/*
 * Turns taps on the header's buttons into events, so that the header needn't know what they open
 * or close; its owner listens and sets the title.
 */
#pragma once
// The top of a QuibChatView: the channel's name between two buttons, which its template binds to OnClickChannel and
// OnClickClose.

#include "canvas/text/Label.h"
#include "chat/kit/QuibBaseComponent.h"
#include "engine/events/Event.h"

namespace Quib::UI {

class QuibHeaderView : public QuibBaseComponent
{
public:
    // QuibChatView hands out a reference to this event through its onClose(), so it must live as
    // long as the header.
    Engine::Event<> OnClose;
    Engine::Event<> OnChannel;

    void SetTitleText(std::string_view title); // plain text
    void SetVisibility(bool visible);
    void SetChannelButtonVisibility(bool visible);
    void SetCloseButtonVisibility(bool visible);
    // Empties only the title; listeners and the visibility of the parts stay as they are.
    void Reset() { SetTitleText({}); }

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("title", &QuibHeaderView::titleLabel);
        f("channelsButton", &QuibHeaderView::channelsButton);
        f("close", &QuibHeaderView::closeButton);
        f("onClose", &QuibHeaderView::OnClose);
        f.Method("OnClickChannel", &QuibHeaderView::OnClickChannel);
        f.Method("OnClickClose", &QuibHeaderView::OnClickClose);
    }

private:
    void OnClickChannel() { OnChannel.Call(); }
    void OnClickClose() { OnClose.Call(); }

    Engine::Handle<Engine::Label> titleLabel;
    Engine::Handle<Engine::SceneObject> channelsButton;
    Engine::Handle<Engine::SceneObject> closeButton;
};

} // namespace Quib::UI
