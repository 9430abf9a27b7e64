/*
 * Fills the popup from one message, keeps a single reason chosen, and sends that reason with the
 * message when the button is pressed. Init stores a copy of the message; without it the button
 * only closes the popup. Choose passes the chosen toggle on to AllowTyping, which opens the text
 * field for otherToggle alone, and Reason reads the toggles and the field at the end.
 */
#include "chat/popups/QuibChatReportPopupController.h"

#include "chat/MessageTexts.h"
#include "chat/QuibManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<QuibChatReportPopupController> reportPopupClasses;

static constexpr char OTHER_REASON[] = "ID_CHAT_REPORT_REASON_5";

void QuibChatReportPopupController::OnCreate()
{
    WindowController::OnCreate();
    // The new value is ignored: each toggle hands over itself, so Choose can switch it on again
    // after a tap has turned it off.
    for (const auto& toggle : toggleGroup)
        toggle.Get()->onValueChanged.Add({this, [this, toggle](bool) { Choose(toggle.Get()); }});
}

void QuibChatReportPopupController::Init(const Quib::Message& shown)
{
    reported = shown;
    RichTextExtension::Text(player, MessageTexts::InSendersColor(shown, MessageTexts::Nickname(shown)));
    RichTextExtension::Text(message, MessageTexts::Summary(shown));
    RichTextExtension::Text(time,
                            Tzor::Trevane::GetTimeStampInDeltaTextFormat(shown.created, LocalPlayer::ServerTime()));
    AllowTyping(false);
}

// A tap on the reason that is already chosen doesn't unselect it.
void QuibChatReportPopupController::Choose(const Engine::Toggle* chosen)
{
    for (const auto& toggle : toggleGroup)
        toggle.Get()->SetOnSilently(toggle.Get() == chosen);
    AllowTyping(chosen == otherToggle.Get());
}

void QuibChatReportPopupController::AllowTyping(bool isAllowed)
{
    Engine::TextField& field = *otherInputField.Get();
    if (!isAllowed) {
        field.Unfocus();
        field.SetText(Localize(OTHER_REASON));
    } else if (!field.IsInteractable()) {
        // Emptied only if the field was closed before, so a second tap on this reason keeps what
        // the player has typed.
        field.SetText({}); // the placeholder shows the same text until something is typed
    }
    field.SetInteractable(isAllowed);
    if (isAllowed)
        field.Focus();
}

// Takes the first toggle that is on. One without a label below it is passed over, and the result
// is empty if nothing is chosen.
std::string QuibChatReportPopupController::Reason() const
{
    for (const auto& toggle : toggleGroup) {
        if (!toggle.Get()->IsOn())
            continue;
        if (toggle == otherToggle)
            return otherInputField.Get()->Text().empty() ? Localize(OTHER_REASON) : otherInputField.Get()->Text();
        if (const auto* label = toggle.Get()->Object().GetBelow<Engine::Label>())
            return label->ShownText();
    }
    return {};
}

void QuibChatReportPopupController::OnReportButtonPressed()
{
    // A second press while the popup is closing doesn't send the report again.
    if (reported && !IsClosing())
        QuibManager::Instance().DoReportMessage(*reported, Reason());
    Close();
}

} // namespace Krel::UI
