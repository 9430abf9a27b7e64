/*
 * Fills the header's title and controls what is shown of it: the buttons are switched by
 * activating their objects, the header as a whole only by its alpha.
 */
#include "chat/kit/QuibHeaderView.h"

#include "canvas/CanvasGroup.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/layout/UIUtility.h"

namespace Quib::UI {

static const Engine::ComponentClasses<QuibHeaderView> headerViewClasses;

void QuibHeaderView::SetTitleText(std::string_view title)
{
    titleLabel.Get()->SetPlainText(TextWithEmoji::Tame(title, TextWithEmoji::LONGEST_NAME));
}

void QuibHeaderView::SetVisibility(bool visible)
{
    // Hides by alpha alone, so the object stays active and the component isn't disabled.
    Engine::CanvasGroup::Of(Object()).SetAlpha(visible ? 1 : 0);
}

void QuibHeaderView::SetChannelButtonVisibility(bool visible)
{
    SafeSetActive(channelsButton, visible);
}

void QuibHeaderView::SetCloseButtonVisibility(bool visible)
{
    SafeSetActive(closeButton, visible);
}

} // namespace Quib::UI
