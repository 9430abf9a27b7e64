/*
 * Lets the player edit the nickname, confirm it in an alert and send it to the server. Each edit
 * goes through TextValueChanged, which validates the text and sets the confirm button.
 * OnConfirmUsername asks for confirmation, Submit decides whether a request is needed, and Finish
 * reports the result and closes the window. An unchanged name skips the server and is reported as
 * no name.
 */
#include "ui/hub/prompts/EditAccountNameController.h"

#include "canvas/text/Markup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/UserService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/popups/Alert.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<EditAccountNameController> editAccountNameClass;

void EditAccountNameController::OnStart()
{
    WindowController::OnStart();
    previousUsername = Tzor::Client::Model::GetDisplayName(LocalPlayer::User().nickname.value_or(""));

    const Tzor::Client::Gamedata::ConstantWrapper constants;
    TextValidationController::Config rules{.regexPattern = constants.GetUsernameRegexExpression(),
                                           .minCharacters = constants.GetUsernameMinLength(),
                                           .emptyFieldMessageId = "ID_17_NAME_WARNING_EMPTY"};
    // A limit of zero or less in the game data leaves the validator's default in place.
    if (constants.GetUsernameMaxLength() > 0)
        rules.maxCharacters = constants.GetUsernameMaxLength();
    validator.Get()->Init(rules);
    // The field must hold the present name even if it is longer than the rules allow: with a limit
    // of 12 and a name of 15 UTF-16 units, the field takes 15.
    input.Get()->SetMaxText(
        std::max(rules.maxCharacters, static_cast<int>(Tzor::Trevane::Utf16Length(previousUsername))));

    // A name that starts with "Guest" counts as no name, so the field starts empty. This comes
    // after the length above, which still includes it.
    if (previousUsername.starts_with("Guest"))
        previousUsername.clear();
    input.Get()->SetCurrentText(previousUsername);
    input.Get()->RegisterOnValueChanged([this] { TextValueChanged(); });
    input.Get()->FocusOnInputField();
    // The first call is made by hand, so that the button has the right state before the first
    // edit.
    TextValueChanged();
}

void EditAccountNameController::TextValueChanged()
{
    using Tzor::Trevane::UI::ButtonState;
    const std::string name = input.Get()->GetName();
    // An empty or unchanged text isn't checked against the rules, so it shows no warning. The
    // button below still refuses the empty one.
    if (name.empty() || name == previousUsername)
        validator.Get()->OverrideValid(true);
    else
        validator.Get()->OnValueChanged(name);
    confirmButton.Get()->SetState(!name.empty() && validator.Get()->IsValid() ? ButtonState::ACTIVE
                                                                              : ButtonState::DISABLED);
}

void EditAccountNameController::OnEnter()
{
    // Enter doesn't go through the button, so the button's state is checked here.
    if (confirmButton.Get()->interactable)
        OnConfirmUsername();
}

void EditAccountNameController::OnConfirmUsername()
{
    const std::string name = input.Get()->GetName();
    // The alert can outlive this window, so the action holds a handle and its own copy of the
    // name.
    const auto submit = [popup = Engine::Handle(this), name] {
        if (popup)
            popup.Get()->Submit(name);
    };
    // Only the text in the alert is escaped. The server gets the name as it was typed.
    const std::string shownName = Engine::EscapeMarkup(name);
    if (name.empty())
        Alert::Show({.title = Localize("ID_GLOBAL_WARNING_TITLE"),
                     .message = Localize("ID_17_NAME_WARNING_EMPTY_MESSAGE"),
                     .windowActions = {submit},
                     .buttonInfo = {Localize("ID_BUTTON_CONTINUE")},
                     .uiLayer = UILayer::POPUP});
    else
        Alert::Show({.title = Localize("ID_CONFIRM_NICKNAME_TITLE"),
                     .message = Localize("ID_CONFIRM_NICKNAME_DESC_FORMAT", {shownName}),
                     .windowActions = {submit, nullptr},
                     .buttonInfo = {Localize("ID_BUTTON_YES"), Localize("ID_BUTTON_NO")},
                     .uiLayer = UILayer::POPUP});
}

void EditAccountNameController::Submit(const std::string& name)
{
    // An unchanged name is let through before the validity check, so an old name that breaks the
    // present rules can be kept.
    if (name.empty() || name == previousUsername)
        Finish(std::nullopt);
    else if (!validator.Get()->IsValid())
        Alert::Show({.title = Localize("ID_17_USERNAME_INVALID_TITLE"),
                     .message = Localize("ID_17_USERNAME_INVALID_TEXT"),
                     .uiLayer = UILayer::POPUP});
    else
        Tzor::Client::ClientManager::Instance().Get<Tzor::Client::UserService>().SetNickname(
            name, renaming.Expect([this, name] { Finish(name); }));
}

void EditAccountNameController::Finish(const std::optional<std::string>& name)
{
    // The callback is optional, as the window also works without Init.
    if (onUsernameSelected)
        onUsernameSelected(name);
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::FTE_PVP_USERNAME_CONFIRMED);
    Close();
}

} // namespace Krel::UI
