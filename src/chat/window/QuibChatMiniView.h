#pragma once
// The hub's preview of the chat: the latest three messages of the channel that QuibManager has chosen for it. It hides
// itself while the chat is switched off.

#include "canvas/text/Label.h"
#include "model/guild/ChannelMessage.h"

namespace Krel::UI {

class QuibChatMiniView : public Engine::Component
{
public:
    template <class F> static void Fields(F& f) { f("msgLabels", &QuibChatMiniView::msgLabels); }

private:
    void OnEnable() override;
    void OnDisable() override;

    void Redraw(const std::string& channelId);
    void OnMessagePublished(const std::string& channelId, const Quib::Message& message);
    void AddLine(const Quib::Message& message);

    std::vector<Engine::Handle<Engine::Label>> msgLabels; // three or more, from the top
};

} // namespace Krel::UI
