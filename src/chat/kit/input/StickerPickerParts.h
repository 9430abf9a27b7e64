#pragma once
// The parts of the sticker picker. The template of each binds its button to OnClick.

#include "canvas/Image.h"
#include "chat/kit/input/BuiltInPhrases.h"
#include "model/gamedata/Chat.h"
#include "ui/framework/controls/ButtonBaseController.h"

namespace Quib::UI {

// The tab for a pack of stickers. Its tag is the pack's id, which is also the key of its title.
class QuibPredefinedTagTabView : public Engine::Component
{
public:
    std::function<void(QuibPredefinedTagTabView&)> OnTabClick;

    const std::string& Tag() const { return tabTag; }
    void SetTag(std::string tag);
    void SetSelected(bool selected); // a selected tab ignores taps

    template <class F> static void Fields(F& f)
    {
        f("button", &QuibPredefinedTagTabView::button);
        f.Method("OnClick", &QuibPredefinedTagTabView::OnClick);
    }

private:
    void OnClick();

    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;
    std::string tabTag;
};

// A sticker in the picker. It shows its price until the player has bought it.
class QuibPredefinedStickerView : public Engine::Component
{
public:
    using ChatStickersData = Tzor::Client::Gamedata::ChatStickersData;

    std::function<void(QuibPredefinedStickerView&)> OnStickerClick;

    const ChatStickersData& StickerData() const { return data; }
    void SetStickerData(ChatStickersData sticker);

    template <class F> static void Fields(F& f)
    {
        f("stickerImage", &QuibPredefinedStickerView::stickerImage);
        f("buyText", &QuibPredefinedStickerView::buyText);
        f.Method("OnClick", &QuibPredefinedStickerView::OnClick);
    }

private:
    void OnClick();

    Engine::Handle<Engine::Image> stickerImage;
    Engine::Handle<Engine::Label> buyText; // its parent is the price tag; may be null
    ChatStickersData data;
};

} // namespace Quib::UI
