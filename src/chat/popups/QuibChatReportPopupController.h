#pragma once
// The popup that shows one message of the channel chat and reports it to the moderators, for a reason that the player
// picks or types. Open it on the POPUP layer and call Init; it closes itself.

#include "model/guild/HostedMessage.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class QuibChatReportPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/1.1_QuibChat/1.2_QuibChatReportPopup";

    void Init(const Quib::Message& reported);
};

} // namespace Krel::UI
