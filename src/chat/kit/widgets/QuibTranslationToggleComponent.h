#pragma once
// The mark next to a message that says whether it is shown as it was written, or translated.

#include "canvas/Image.h"
#include "chat/kit/messages/QuibMessageCellModel.h"

namespace Quib::UI {

class QuibTranslationToggleComponent : public Engine::Component
{
public:
    void Configure(Model::QuibChatCellTranslationState state);

    template <class F> static void Fields(F& f)
    {
        f("orignalImage", &QuibTranslationToggleComponent::orignalImage);
        f("translateImage", &QuibTranslationToggleComponent::translateImage);
    }

private:
    Engine::Handle<Engine::Image> orignalImage;
    Engine::Handle<Engine::Image> translateImage;
};

} // namespace Quib::UI
