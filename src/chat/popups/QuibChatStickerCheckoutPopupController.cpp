/*
 * Shows one sticker with its price and sends the purchase on a tap. Init stores the sticker and
 * the completion before it calls SetView, since both the view and the purchase read them from the
 * members.
 */
#include "chat/popups/QuibChatStickerCheckoutPopupController.h"

#include "chat/Stickers.h"
#include "engine/scene/ComponentClass.h"
#include "store/ProductsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<QuibChatStickerCheckoutPopupController> stickerCheckoutClasses;

void QuibChatStickerCheckoutPopupController::Init(const ChatStickersData& offered, std::function<void()> completion)
{
    sticker = offered;
    onComplete = std::move(completion);
    SetView();
}

void QuibChatStickerCheckoutPopupController::SetView()
{
    stickerImage.Get()->SetSprite(Stickers::Picture(&sticker));
    Tzor::Trevane::UI::ButtonBaseController& buy = *buyButton.Get();
    buy.Object().SetActive(Stickers::Cost(sticker) > 0);
    // If no price is found, the button keeps the text and state it had.
    if (const auto price = Stickers::PriceOf(sticker)) {
        buy.SetText(price->Text());
        buy.SetState(Tzor::Trevane::UI::ButtonState::ACTIVE);
    }
}

void QuibChatStickerCheckoutPopupController::OnClickBuySticker()
{
    const int cost = Stickers::Cost(sticker);
    if (cost == 0)
        return;
    const auto complete = [this] {
        // The copy keeps the function alive during the call, in which the owner may close this
        // popup.
        if (const auto completion = onComplete)
            completion();
    };
    ProductsManager::Instance().PurchaseSticker(sticker.id, sticker.cost.front().key, cost,
                                                purchase.Expect(complete, [complete](const auto&) { complete(); }));
}

} // namespace Krel::UI
