#pragma once
// The view of a phrase in a picker. This game's picker has only stickers.

#include "chat/kit/input/BuiltInPhrases.h"
#include "engine/scene/Component.h"

#include <functional>

namespace Quib::UI {

class QuibPredefinedPhraseView : public Engine::Component
{
public:
    std::function<void(QuibPredefinedPhraseView&)> OnPhraseClick;
    QuibPredefinedPhraseDataItem data;

    template <class F> static void Fields(F& f) { f.Method("OnClick", &QuibPredefinedPhraseView::OnClick); }

private:
    void OnClick();
};

} // namespace Quib::UI
