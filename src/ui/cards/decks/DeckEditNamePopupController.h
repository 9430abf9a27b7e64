#pragma once
// The popup that renames a deck. Deck names follow the rules of guild names. The popup stays open if the server refuses
// the name.

#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/controls/TextInputController.h"
#include "ui/framework/widgets/TextValidationController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class DeckEditNamePopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/3.0_DeckManagement/3.0.4_NameDeck";

    using OnNameSelected = std::function<void(const std::string& name)>;

    // Calls back once the name is stored, and not at all if the popup is just closed. The callback may be empty.
    void Init(int deck, std::string currentName, OnNameSelected onSelected);
    void OnConfirmText();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("confirm", &DeckEditNamePopupController::confirmButton);
        f("field", &DeckEditNamePopupController::textInputField);
        f("validator", &DeckEditNamePopupController::textValidator);
        f.Method("OnConfirmText", &DeckEditNamePopupController::OnConfirmText);
    }

private:
    void TextValueChanged();
    void OnTextValidated(const std::string& name);
    void ShowEmptyAlert();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> confirmButton;
    Engine::Handle<TextInputController> textInputField;
    Engine::Handle<TextValidationController> textValidator;

    int deckId = 0;
    std::string previousText;
    OnNameSelected onTextSelected;
    ServerRequest rename{this};
};

} // namespace Krel::UI
