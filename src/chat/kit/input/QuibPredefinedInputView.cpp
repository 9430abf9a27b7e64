/*
 * Runs the sticker panel below the text field: tabs for the channel's packs, a button for recent
 * stickers and a grid of stickers. Opening the panel rebuilds the tabs, and the choice of a tab or
 * of the recent ones refills the grid. A tap on a sticker is ignored during the cooldown;
 * otherwise it offers a locked sticker for sale or announces an unlocked one through OnSendData
 * and starts the next cooldown. selectedTab is null while the recent stickers are shown.
 */
#include "chat/kit/input/QuibPredefinedInputView.h"

#include "animation/Tween.h"
#include "canvas/CanvasGroup.h"
#include "canvas/layout/LayoutGroup.h"
#include "chat/QuibManager.h"
#include "chat/Stickers.h"
#include "chat/popups/QuibChatStickerCheckoutPopupController.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/ConstantWrapper.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/upsell/UpsellPopupController.h"

namespace Quib::UI {

namespace Gamedata = Tzor::Client::Gamedata;
using Tzor::Trevane::UI::ButtonState;

namespace {

const Engine::ComponentClasses<QuibPredefinedInputView> stickerPickerClasses;

constexpr int STICKER_COLUMNS = 4;
constexpr float ALPHA_WHILE_WAITING = 0.5f;

} // namespace

void QuibPredefinedInputView::OnCreate()
{
    QuibKeyboardInputView::OnCreate();
    // The integer division drops the fraction: 2500 ms become 2 s, and anything below 1000 ms
    // becomes 0, which means no cooldown.
    const int wholeSeconds = Gamedata::ConstantWrapper().GetStickerCooldownTime() / 1000;
    stickerCooldownTime = static_cast<float>(wholeSeconds);
}

void QuibPredefinedInputView::OnEnable()
{
    QuibKeyboardInputView::OnEnable();
    RefreshStickerButton(); // a button forgets its state while it is hidden
}

void QuibPredefinedInputView::CloseStickers()
{
    SafeSetActive(stickerPanel, false);
}

void QuibPredefinedInputView::LoadView()
{
    CloseKeyboard();
    SafeSetActive(stickerPanel, true);
    AdjustGridSize();
    LoadTagTabs();
}

void QuibPredefinedInputView::SetChannel(const std::string& channelId)
{
    QuibKeyboardInputView::SetChannel(channelId);
    // The packs depend on the channel, so this must follow the base call that stores the new id.
    RefreshStickerButton();
}

void QuibPredefinedInputView::RefreshStickerButton()
{
    const bool hasPacks = !Krel::QuibManager::Instance().GetStickerPacks(CurrentChannelId()).empty();
    stickerButton.Get()->SetState(hasPacks ? ButtonState::ACTIVE : ButtonState::DISABLED);
}

void QuibPredefinedInputView::AdjustGridSize()
{
    const Engine::RectTransform& container = *stickersScroll.Get()->content.Get();
    auto& grid = *container.Object().Get<Engine::GridLayout>();
    // Makes square cells that fill the width. With a width of 340, paddings of 10 and 10 and a
    // spacing of 8, the gaps take 20 + 3 * 8 = 44, and a cell is (340 - 44) / 4 = 74 wide.
    const float gaps = grid.Padding().x + grid.Padding().z + (STICKER_COLUMNS - 1) * grid.Spacing().x;
    grid.SetColumns(STICKER_COLUMNS);
    grid.SetCellSize(glm::vec2((container.Size().x - gaps) / STICKER_COLUMNS));
}

void QuibPredefinedInputView::LoadTagTabs()
{
    packsScroll.Get()->SetNormalizedPosition(Engine::HORIZONTAL, 0);
    Engine::SceneObject& container = packsScroll.Get()->content.Get()->Object();
    container.DestroyChildren();
    for (const std::string& pack : Krel::QuibManager::Instance().GetStickerPacks(CurrentChannelId())) {
        auto& tab = *tagTabViewPrefab.Get()->Instantiate(&container).Get<QuibPredefinedTagTabView>();
        tab.SetTag(pack);
        tab.OnTabClick = [this](QuibPredefinedTagTabView& tapped) { OnTagTabSelected(tapped); };
        // The old tabs were destroyed above, so the handle is empty and the first pack gets
        // selected. Without packs it stays empty, and LoadStickers shows the note that there are
        // no stickers.
        if (!selectedTab)
            SelectTab(&tab);
    }
    LoadStickers(false);
}

void QuibPredefinedInputView::SelectTab(QuibPredefinedTagTabView* tab)
{
    // The old tab is deselected before the new one is selected, so that a second tap on the same
    // tab leaves it selected.
    if (selectedTab)
        selectedTab.Get()->SetSelected(false);
    selectedTab = tab;
    if (tab)
        tab->SetSelected(true);
    recentButton.Get()->SetState(tab ? ButtonState::ACTIVE : ButtonState::SELECTED);
}

void QuibPredefinedInputView::OnTagTabSelected(QuibPredefinedTagTabView& tab)
{
    SelectTab(&tab);
    LoadStickers(false);
}

void QuibPredefinedInputView::OnRecentButtonClicked()
{
    SelectTab(nullptr);
    LoadStickers(true);
}

void QuibPredefinedInputView::LoadStickers(bool loadRecent)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    std::vector<std::string> ids;
    // Without game data the list stays empty, so the loop below never dereferences the null
    // pointer.
    if (gamedata && (loadRecent || selectedTab))
        ids = loadRecent ? Gamedata::GetRecentStickers() : GetAllStickers(*gamedata, selectedTab.Get()->Tag());

    // Views are hidden and reused rather than destroyed. If 6 exist and 7 stickers are found, 6
    // are filled again and one is created.
    for (Engine::SceneObject* view : stickersScroll.Get()->content.Get()->Object().Children())
        view->SetActive(false);
    // Counts only ids that the game data knows, so an unknown one leaves no gap in the grid.
    int shown = 0;
    for (const std::string& id : ids)
        if (const ChatStickersData* sticker = FindByPK(gamedata->chatStickers, id))
            StickerViewAt(shown++).SetStickerData(*sticker);
    SafeSetActive(noStickers, shown == 0);
    stickersScroll.Get()->SetNormalizedPosition(Engine::VERTICAL, 1);
}

QuibPredefinedStickerView& QuibPredefinedInputView::StickerViewAt(int index)
{
    Engine::SceneObject& grid = stickersScroll.Get()->content.Get()->Object();
    Engine::SceneObject& object =
        index < grid.ChildCount() ? grid.Child(index) : stickerViewPrefab.Get()->Instantiate(&grid);
    object.SetActive(true);
    auto& view = *object.Get<QuibPredefinedStickerView>();
    // Set on each use, for new and reused views alike; the handler reads the sticker from the
    // tapped view.
    view.OnStickerClick = [this](QuibPredefinedStickerView& tapped) { OnStickerClicked(tapped); };
    return view;
}

void QuibPredefinedInputView::OnStickerClicked(QuibPredefinedStickerView& view)
{
    // A tap at exactly cooldownEnd counts again. The check also covers locked stickers, so none is
    // offered during the wait.
    if (Engine::Clock::Instance().RealTime() < cooldownEnd)
        return;
    if (Krel::Stickers::IsLocked(view.StickerData()))
        OfferSticker(view);
    else
        PublishSticker(view.StickerData());
}

bool QuibPredefinedInputView::CanBuySticker(Tzor::Client::Consumables::Types currency, int amount)
{
    using enum Tzor::Client::Consumables::Types;
    // Only these two currencies count, and a balance equal to the price is enough.
    return (currency == SOFT_CURRENCY || currency == HARD_CURRENCY) &&
           GetCurrency(Krel::LocalPlayer::Stat(), currency) >= amount;
}

// A purchase only unlocks the sticker; the player sends it with another tap.
void QuibPredefinedInputView::OfferSticker(QuibPredefinedStickerView& view)
{
    using Checkout = Krel::UI::QuibChatStickerCheckoutPopupController;
    using Krel::UI::UpsellState;
    const auto price = Krel::Stickers::PriceOf(view.StickerData());
    if (!price)
        return;
    // The popups call back later, when the view may be gone, so the callbacks hold handles and
    // test them.
    const Engine::Handle<QuibPredefinedStickerView> offered(&view);

    if (!CanBuySticker(price->currency, price->amount)) {
        const bool costsGold = price->currency == Tzor::Client::Consumables::Types::SOFT_CURRENCY;
        // Repeats the tap once the player can pay, which then leads to the checkout. The check of
        // the balance keeps the upsell from opening again at once.
        const auto tapAgain = [offered, price, self = Engine::Handle<QuibPredefinedInputView>(this)] {
            if (self && offered && CanBuySticker(price->currency, price->amount))
                self.Get()->OnStickerClicked(*offered.Get());
        };
        Krel::UI::UpsellPopupController::Open(costsGold ? UpsellState::USE_OTHER_CURRENCY
                                                        : UpsellState::BUY_HARD_CURRENCY,
                                              true, price->amount, tapAgain);
    } else if (auto* checkout = Krel::UI::OpenPopup<Checkout>()) {
        checkout->Init(view.StickerData(), [offered, window = Engine::Handle<Checkout>(checkout)] {
            if (window)
                window.Get()->Close();
            // Sets the same data again, so that the view can show the sticker as unlocked.
            if (offered)
                offered.Get()->SetStickerData(offered.Get()->StickerData());
        });
    }
}

void QuibPredefinedInputView::PublishSticker(const ChatStickersData& sticker)
{
    Gamedata::AddStickerToRecent(sticker.id);
    // The cooldown starts before the listeners are called and doesn't depend on what becomes of
    // the post.
    StartCooldown();
    MessageData data;
    data.emplace_back(DataKey::TYPE, DataType::STICKER);
    data.emplace_back(DataKey::STICKER_ID, sticker.id);
    OnSendData.Call(data);
}

void QuibPredefinedInputView::StartCooldown()
{
    if (stickerCooldownTime <= 0)
        return;
    // With a cooldown of 5 s, a sticker sent at 20.0 blocks taps until 25.0. The tween below only
    // shows the wait; this time is what decides.
    cooldownEnd = Engine::Clock::Instance().RealTime() + stickerCooldownTime;
    const auto showWait = [this](bool waits) {
        SafeSetActive(timerSlider, waits);
        Engine::CanvasGroup::Of(stickersScroll.Get()->Object()).SetAlpha(waits ? ALPHA_WHILE_WAITING : 1);
    };
    const auto showProgress = [this](float progress) { timerSlider.Get()->Set(progress); };
    showWait(true);
    showProgress(0);
    // An earlier tween must go first, or its end would hide the timer in the middle of the new
    // wait.
    Engine::Tween::CancelAll(Object());
    // Runs in real time like cooldownEnd, so that the slider and the block end together.
    Engine::Tween::Value(Object(), 0, 1, stickerCooldownTime, showProgress).InRealTime().Then([showWait] {
        showWait(false);
    });
}

} // namespace Quib::UI
