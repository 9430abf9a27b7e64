/*
 * Passes a click to the function in OnPhraseClick, along with this view; without one, nothing
 * happens.
 */
#include "extras/chat/kit/QuibPredefinedPhraseView.h"

#include "engine/scene/ComponentClass.h"

namespace Quib::UI {

static const Engine::ComponentClasses<QuibPredefinedPhraseView> phraseViewClass;

void QuibPredefinedPhraseView::OnClick()
{
    if (OnPhraseClick)
        OnPhraseClick(*this);
}

} // namespace Quib::UI
