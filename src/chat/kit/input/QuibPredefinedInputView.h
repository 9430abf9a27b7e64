#pragma once
// The text input with a panel of stickers below it: a tab for each pack of the channel, one for the stickers last used,
// and a wait after each sticker that was sent. A sticker that must be bought leads to its checkout. QuibChatView opens
// the panel by raising the view and calling LoadView.

#include "canvas/controls/ScrollRect.h"
#include "chat/kit/input/QuibInputView.h"
#include "chat/kit/input/StickerPickerParts.h"
#include "engine/scene/Template.h"
#include "model/Consumables.h"
#include "ui/framework/widgets/ProgressBarController.h"

namespace Quib::UI {

class QuibPredefinedInputView : public QuibKeyboardInputView
{
public:
    using ChatStickersData = Tzor::Client::Gamedata::ChatStickersData;

    void LoadView() override;
    void CloseStickers() override;
    void SetChannel(const std::string& channelId) override;

    void LoadTagTabs();
    void OnTagTabSelected(QuibPredefinedTagTabView& tab);
    void OnRecentButtonClicked();
    void LoadStickers(bool loadRecent);
    void OnStickerClicked(QuibPredefinedStickerView& view);
    static bool CanBuySticker(Tzor::Client::Consumables::Types currency, int amount);
    void PublishSticker(const ChatStickersData& sticker);
    void AdjustGridSize();

    template <class F> static void Fields(F& f)
    {
        using This = QuibPredefinedInputView;
        QuibKeyboardInputView::Fields(f);
        f("stickerButton", &This::stickerButton);
        f("stickerPanel", &This::stickerPanel);
        f("recentButton", &This::recentButton);
        f("packs", &This::packsScroll);
        f("stickers", &This::stickersScroll);
        f("noStickers", &This::noStickers);
        f("timerSlider", &This::timerSlider);
        f("tagTabViewPrefab", &This::tagTabViewPrefab);
        f("stickerViewPrefab", &This::stickerViewPrefab);
        f.Method("OnRecentButtonClicked", &This::OnRecentButtonClicked);
    }

private:
    using Button = Tzor::Trevane::UI::ButtonBaseController;

    void OnCreate() override;
    void OnEnable() override;

    void RefreshStickerButton();
    void SelectTab(QuibPredefinedTagTabView* tab); // null selects the stickers that were used last
    QuibPredefinedStickerView& StickerViewAt(int index);
    void OfferSticker(QuibPredefinedStickerView& view);
    void StartCooldown();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Button> stickerButton;
    Engine::Handle<Engine::SceneObject> stickerPanel;
    Engine::Handle<Button> recentButton;
    Engine::Handle<Engine::ScrollRect> packsScroll;    // its content holds the tabs
    Engine::Handle<Engine::ScrollRect> stickersScroll; // its content is a grid; surplus cells are inactive
    Engine::Handle<Engine::SceneObject> noStickers;
    Engine::Handle<Krel::UI::ProgressBarController> timerSlider;
    Engine::AssetRef<Engine::Template> tagTabViewPrefab;
    Engine::AssetRef<Engine::Template> stickerViewPrefab;

    Engine::Handle<QuibPredefinedTagTabView> selectedTab;
    float stickerCooldownTime = 5; // how many seconds the player waits after a sticker
    double cooldownEnd = 0;        // in the clock's real time
};

} // namespace Quib::UI
