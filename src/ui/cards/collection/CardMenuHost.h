#pragma once
// The card menu of a list, which opens over one slot at a time. A screen has it as a member:
//
//     menu.Attach(list, this);
//     void OnClickSlot(LoadoutSlotController* slot) override { menu.Toggle(slot); }
//     void OnClick() override { menu.Release(); }
//
// Dragging the list closes the menu.

#include "ui/cards/collection/CardMenuController.h"
#include "ui/cards/views/LoadoutSlotController.h"
#include "ui/framework/lists/SimpleScrollView.h"

namespace Krel::UI {

class CardMenuHost : public Engine::Tracked
{
public:
    enum class Kind
    {
        DECK,    // buttons to use, inspect and upgrade the card
        REQUEST, // buttons to inspect the card and to ask the guild for it
    };

    float roomAbove = 0; // canvas units above the slot's row that are scrolled into view together with the menu

    void Attach(Tzor::Trevane::UI::SimpleScrollView* scrollView, CardMenuController::ICardMenuListener* menuListener,
                Kind menuKind = Kind::DECK);

    // Opens the menu over the slot, and scrolls it into view. Closes the menu instead if the slot is null or its card's
    // menu is already open.
    void Toggle(LoadoutSlotController* slot);
    void Release();
    void ReleaseIfStale(); // after the list was filled again: closes the menu if its slot shows another card

private:
    void ScrollIntoView(int cellIndex) const;
    void OnDrag(bool isDragging);

    Engine::Handle<Tzor::Trevane::UI::SimpleScrollView> list;
    Engine::Handle<CardMenuController::ICardMenuListener> listener;
    Kind kind = Kind::DECK;
    Engine::Handle<CardMenuController> menu;
    Engine::Handle<LoadoutSlotController> selectedSlot;
    std::string selectedCardId;
};

} // namespace Krel::UI
