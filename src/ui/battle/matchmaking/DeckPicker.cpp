/*
 * Init hands the current deck to the toggle group with this object as the delegate, or shows it
 * directly when there is no group. The group's answers come back through ValidateSelection and
 * OnButtonSelected, and both routes end in ShowDeck. ShowDeck alone changes selectedDeck, and it
 * fills the cards and the name from CardManager. The choice is never written back to CardManager
 * here.
 */
#include "ui/battle/matchmaking/DeckPicker.h"

#include "animation/Tween.h"
#include "canvas/CanvasGroup.h"
#include "canvas/text/Markup.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/cards/views/UICharacterCardController.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/PulseTextController.h"

namespace Krel::UI {

using Tzor::Trevane::UI::ButtonBaseController;

static const Engine::ComponentClasses<DeckPicker> deckPickerClasses;

void DeckPicker::Init()
{
    const CardManager& cards = CardManager::Instance();
    const auto current = cards.SelectedDeck();
    const int deckId = current ? current->id : 0;
    auto* group = deckToggleGroup.Get();
    if (!group)
        return ShowDeck(deckId, false);
    // A button's place in the row is its deck id, counted from 0. Buttons without a deck are
    // hidden, not removed, so the later ones keep their ids.
    for (int index = 0; const auto& button : group->Buttons())
        SafeSetActive(button, cards.GetDeckById(index++) != nullptr);
    group->Init(this, deckId);
}

bool DeckPicker::ValidateSelection(int index, ButtonBaseController&)
{
    return index != selectedDeck;
}

void DeckPicker::OnButtonSelected(int index, ButtonBaseController&)
{
    // selectedDeck is still -1 at the first selection, which therefore appears without the
    // animation.
    if (index != selectedDeck)
        ShowDeck(index, selectedDeck != -1);
}

void DeckPicker::ShowDeck(int deckId, bool animate)
{
    selectedDeck = deckId;
    const CardManager& cards = CardManager::Instance();
    if (auto* display = deckDisplay.Get()) {
        display->Init(cards.GetEquippedCardsForDeck(deckId), cards.GetEquippedTowersForDeck(deckId),
                      cards.GetEquippedAbilitiesForDeck(deckId), "");
        if (animate)
            PlayChangeDeckAnim();
    }
    if (auto* name = deckNameText.Get()) {
        const auto deck = cards.GetDeckById(deckId);
        name->SetText(Engine::EscapeMarkup(UICardUtility::DeckName(deckId, deck ? deck->name : "")), animate);
    }
}

// Each of the two rows fades in from its last card to its first, the lower one a step behind.
void DeckPicker::PlayChangeDeckAnim()
{
    constexpr float STEP_SECONDS = 0.1f;
    const auto& cells = deckDisplay.Get()->Cards();
    const int count = static_cast<int>(cells.size());
    const int firstRow = (count + 1) / 2;
    for (int index = 0; index < count; ++index) {
        if (!cells[index])
            continue;
        Engine::SceneObject& cell = cells[index].Get()->Object();
        // With 8 cells firstRow is 4: cells 0 to 3 wait 3, 2, 1 and 0 steps, and cells 4 to 7 wait
        // 4, 3, 2 and 1.
        const int steps = index < firstRow ? firstRow - 1 - index : count - index;
        // A fade left over from a quick earlier change would otherwise go on writing the alpha
        // that is reset next.
        Engine::Tween::CancelAll(cell);
        cell.GetOrAdd<Engine::CanvasGroup>().SetAlpha(0);
        Engine::Tween::To(cell, "alpha", 1.f, STEP_SECONDS).After(static_cast<float>(steps) * STEP_SECONDS);
    }
}

} // namespace Krel::UI
