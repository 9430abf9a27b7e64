#pragma once
// The popup that sells one sticker. Open it on the POPUP layer and call Init; whoever opened it closes it, when it
// calls back.

#include "canvas/Image.h"
#include "model/gamedata/Chat.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class QuibChatStickerCheckoutPopupController : public WindowController
{
public:
    using ChatStickersData = Tzor::Client::Gamedata::ChatStickersData;

    static constexpr char PATH[] = "Krel/1.1_QuibChat/1.0_ChatStickerCheckout";

    // Calls back when the server has answered the purchase, even with an error. Ask QuibManager whether the sticker is
    // unlocked.
    void Init(const ChatStickersData& offered, std::function<void()> completion);
    void SetView();
    void OnClickBuySticker();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("stickerImage", &QuibChatStickerCheckoutPopupController::stickerImage);
        f("buyButton", &QuibChatStickerCheckoutPopupController::buyButton);
        f.Method("OnClickBuySticker", &QuibChatStickerCheckoutPopupController::OnClickBuySticker);
    }

private:
    Engine::Handle<Engine::Image> stickerImage;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> buyButton;
    ChatStickersData sticker;
    std::function<void()> onComplete;
    ServerRequest purchase{this};
};

} // namespace Krel::UI
