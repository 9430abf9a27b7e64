#include "chat/popups/QuibChatStickerCheckoutPopupController.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Tables.h"
#include "engine/ComponentClass.h"
#include "store/ProductsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/store/StoreUtilities.h"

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
    if (const KrelSpriteManager* sprites = KrelSpriteManager::Existing()) {
        const auto picture = sprites->GetSprite("KrelAtlas_Stickers", sticker.stickerImage);
        stickerImage.Get()->SetSprite(picture.IsSet() ? picture : sprites->GetSprite("KrelAtlas_Global", "icon_hub"));
    }

    Tzor::Trevane::UI::ButtonBaseController& buy = *buyButton.Get();
    buy.Object().SetActive(Price() > 0);
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    if (Price() == 0 || !gamedata)
        return;
    if (const auto* currency = Tzor::Client::Gamedata::FindByPK(gamedata->items, sticker.cost.front().key)) {
        buy.SetText(
            fmt::format("<sprite=\"currency\" index={}> {}", GetInlineCurrencySpriteIndex(currency->type), Price()));
        buy.SetState(Tzor::Trevane::UI::ButtonState::ACTIVE);
    }
}

void QuibChatStickerCheckoutPopupController::OnClickBuySticker()
{
    if (Price() == 0)
        return;
    const auto complete = [this] {
        if (const auto completion = onComplete)
            completion();
    };
    ProductsManager::Instance().PurchaseSticker(sticker.id, sticker.cost.front().key, Price(),
                                                purchase.Expect(complete, [complete](const auto&) { complete(); }));
}

int QuibChatStickerCheckoutPopupController::GetInlineCurrencySpriteIndex(int consumableType)
{
    const auto type = static_cast<ConsumableType>(consumableType);
    return type == ConsumableType::HARD_CURRENCY ? 2 : type == ConsumableType::SOFT_CURRENCY ? 0 : -1;
}

int QuibChatStickerCheckoutPopupController::Price() const
{
    return sticker.purchaseable == 1 && !sticker.cost.empty() ? std::max(0, GetValue(sticker.cost.front())) : 0;
}

} // namespace Krel::UI
