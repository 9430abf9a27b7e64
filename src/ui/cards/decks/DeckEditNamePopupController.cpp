/*
 * Lets the player edit a deck's name, checks it while it is typed, and sends it to the server on
 * confirmation. Init must run first, since it sets the rules, the old name and the callback that
 * the other steps use. Each change of the text decides whether the confirm button is active. A
 * name that is accepted or left unchanged goes to the callback, and then the popup closes.
 */
#include "ui/cards/decks/DeckEditNamePopupController.h"

#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/popups/Alert.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;
using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<DeckEditNamePopupController> deckNameClasses;

void DeckEditNamePopupController::Init(int deck, std::string currentName, OnNameSelected onSelected)
{
    deckId = deck;
    previousText = std::move(currentName);
    onTextSelected = std::move(onSelected);

    const auto rules = TextValidationController::RulesForGuildNames();
    textValidator.Get()->Init(rules);

    TextInputController& input = *textInputField.Get();
    // An old name may be longer than the rules allow, and must still fit into the field. With a
    // limit of 12 and an old name of 15 UTF-16 units, the field takes 15.
    input.SetMaxText(std::max(rules.maxCharacters, static_cast<int>(Tzor::Trevane::Utf16Length(previousText))));
    input.SetCurrentText(previousText);
    input.RegisterOnValueChanged([this] { TextValueChanged(); });
    input.FocusOnInputField();
    // Sets the button for the initial text, which was put in before the callback was registered.
    TextValueChanged();
}

void DeckEditNamePopupController::TextValueChanged()
{
    const std::string text = textInputField.Get()->GetName();
    TextValidationController& validator = *textValidator.Get();
    // The old name counts as valid even if it breaks the rules, so that the player can keep it.
    if (text == previousText)
        validator.OverrideValid(true);
    else
        validator.OnValueChanged(text);
    confirmButton.Get()->SetState(validator.IsValid() && !text.empty() ? ButtonState::ACTIVE : ButtonState::DISABLED);
}

void DeckEditNamePopupController::OnConfirmText()
{
    const std::string text = textInputField.Get()->GetName();
    // The order matters: an empty text gets its own alert even if the old name was empty too, and
    // an unchanged name is accepted without a request or a look at the rules.
    if (text.empty())
        ShowEmptyAlert();
    else if (text == previousText)
        OnTextValidated(text);
    else if (!textValidator.Get()->IsValid())
        Alert::Show({.title = Localize("ID_DECK_NAME_INVALID_HEADER"),
                     .message = Localize("ID_DECK_NAME_INVALID_TEXT"),
                     .uiLayer = UILayer::POPUP});
    else
        CardManager::Instance().ChangeNameForDeck(deckId, text, rename.Expect([this, text] { OnTextValidated(text); }));
}

void DeckEditNamePopupController::ShowEmptyAlert()
{
    // Continuing from the warning closes this popup as well, and the deck keeps its name. The
    // handle covers the case that the popup is already gone.
    const auto giveUp = [self = Engine::Handle(this)] {
        if (self)
            self.Get()->Close();
    };
    Alert::Show({.title = Localize("ID_GLOBAL_WARNING_TITLE"),
                 .message = Localize("ID_17_NAME_WARNING_EMPTY_MESSAGE"),
                 .windowActions = {giveUp},
                 .buttonInfo = {Localize("ID_BUTTON_CONTINUE")},
                 .uiLayer = UILayer::POPUP});
}

void DeckEditNamePopupController::OnTextValidated(const std::string& name)
{
    if (onTextSelected)
        onTextSelected(name);
    Close();
}

} // namespace Krel::UI
