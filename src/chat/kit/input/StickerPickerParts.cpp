/*
 * Fills the tabs and stickers of the picker and passes taps on to the callbacks that were set on
 * them. Each part hands itself over in the call, so the receiver can read the tag or the sticker
 * data from it. A tap before a callback is set does nothing.
 */
#include "chat/kit/input/StickerPickerParts.h"

#include "chat/Stickers.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"

namespace Quib::UI {

static const Engine::ComponentClasses<QuibPredefinedTagTabView, QuibPredefinedStickerView> pickerItemClasses;

void QuibPredefinedTagTabView::SetTag(std::string tag)
{
    tabTag = std::move(tag);
    button.Get()->SetText(Tzor::Trevane::Localize(tabTag));
}

void QuibPredefinedTagTabView::SetSelected(bool selected)
{
    using enum Tzor::Trevane::UI::ButtonState;
    button.Get()->SetState(selected ? SELECTED : ACTIVE);
    button.Get()->interactable = !selected;
}

void QuibPredefinedTagTabView::OnClick()
{
    if (OnTabClick)
        OnTabClick(*this);
}

void QuibPredefinedStickerView::SetStickerData(ChatStickersData sticker)
{
    data = std::move(sticker);
    stickerImage.Get()->SetSprite(Krel::Stickers::Picture(&data));
    if (!buyText)
        return;
    const bool isLocked = Krel::Stickers::IsLocked(data);
    const auto price = Krel::Stickers::PriceOf(data);
    buyText.Get()->Object().Parent()->SetActive(isLocked);
    // A locked sticker without a price still shows its price tag, but with an empty text, as the
    // tag depends on the lock alone.
    buyText.Get()->SetText(isLocked && price ? price->Text() : "");
}

void QuibPredefinedStickerView::OnClick()
{
    if (OnStickerClick)
        OnStickerClick(*this);
}

} // namespace Quib::UI
