#pragma once
// Shows one of the player's decks, below a row of buttons to choose another. Templates use the piece `deck_picker`. It
// only remembers the choice, for its window to read.

#include "ui/framework/controls/ButtonBaseToggleGroup.h"

namespace Krel::UI {

class PlayerDeckDisplayController;
class PulseTextController;

class DeckPicker : public Engine::Component, public Tzor::Trevane::UI::IButtonBaseToggleGroupDelegate
{
public:
    void Init(); // shows the deck that is selected at the moment
    int SelectedDeck() const { return selectedDeck; }

    bool ValidateSelection(int index, Tzor::Trevane::UI::ButtonBaseController& button) override;
    void OnButtonSelected(int index, Tzor::Trevane::UI::ButtonBaseController& button) override;

    template <class F> static void Fields(F& f)
    {
        f("deckNameText", &DeckPicker::deckNameText);
        f("deckToggleGroup", &DeckPicker::deckToggleGroup);
        f("deckDisplay", &DeckPicker::deckDisplay);
    }

private:
    void ShowDeck(int deckId, bool animate);
    void PlayChangeDeckAnim();

    Engine::Handle<PulseTextController> deckNameText;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseToggleGroup> deckToggleGroup;
    Engine::Handle<PlayerDeckDisplayController> deckDisplay;
    int selectedDeck = -1; // the id of the deck that is shown; -1 before Init
};

} // namespace Krel::UI
