#pragma once
// The popup that sells one sticker. Open it on the POPUP layer and call Init; whoever opened it closes it, when it
// calls back.

#include "model/gamedata/Chat.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class QuibChatStickerCheckoutPopupController : public WindowController
{
public:
    using ChatStickersData = Tzor::Client::Gamedata::ChatStickersData;

    static constexpr char PATH[] = "Krel/1.1_QuibChat/1.0_ChatStickerCheckout";

    // Calls back when the server has answered a purchase, also with an error: QuibManager knows what is unlocked.
    void Init(const ChatStickersData& offered, std::function<void()> completion);
};

} // namespace Krel::UI
