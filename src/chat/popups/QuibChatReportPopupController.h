#pragma once
// The popup that shows one message of the channel chat and reports it to the moderators, for a reason that the player
// picks or types. Open it on the POPUP layer and call Init; it closes itself.

#include "canvas/controls/Toggle.h"
#include "canvas/text/TextField.h"
#include "model/guild/ChannelMessage.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class QuibChatReportPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/1.1_QuibChat/1.2_QuibChatReportPopup";

    void Init(const Quib::Message& shown);
    void OnReportButtonPressed();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("player", &QuibChatReportPopupController::player);
        f("message", &QuibChatReportPopupController::message);
        f("time", &QuibChatReportPopupController::time);
        f("toggleGroup", &QuibChatReportPopupController::toggleGroup);
        f("otherToggle", &QuibChatReportPopupController::otherToggle);
        f("otherInputField", &QuibChatReportPopupController::otherInputField);
        f.Method("OnReportButtonPressed", &QuibChatReportPopupController::OnReportButtonPressed);
    }

private:
    void OnCreate() override;
    void Choose(const Engine::Toggle* chosen);
    void AllowTyping(bool isAllowed);
    std::string Reason() const;

    Engine::Handle<Engine::Label> player;
    Engine::Handle<Engine::Label> message;
    Engine::Handle<Engine::Label> time;
    std::vector<Engine::Handle<Engine::Toggle>> toggleGroup; // one for each reason; its label is a child
    Engine::Handle<Engine::Toggle> otherToggle;              // also in toggleGroup; for a reason that the player types
    Engine::Handle<Engine::TextField> otherInputField;
    std::optional<Quib::Message> reported;
};

} // namespace Krel::UI
