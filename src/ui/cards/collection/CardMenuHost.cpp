/*
 * Shows one card menu over a scrolling list and decides when it opens and closes. Attach connects
 * the list and the listener; after that Toggle opens the menu for a tapped slot, and a drag, a
 * second tap or ReleaseIfStale closes it. The selected slot is remembered together with its card's
 * id, because a slot can be given another card while the menu is open.
 */
#include "ui/cards/collection/CardMenuHost.h"

#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

void CardMenuHost::Attach(Tzor::Trevane::UI::SimpleScrollView* scrollView,
                          CardMenuController::ICardMenuListener* menuListener, Kind menuKind)
{
    list = scrollView;
    listener = menuListener;
    kind = menuKind;
    if (scrollView)
        scrollView->isDragging.Add({this, &CardMenuHost::OnDrag});
}

void CardMenuHost::Toggle(LoadoutSlotController* slot)
{
    // A null slot is a plain request to close. The ids are compared, not the slots, so a tap on
    // the card whose menu is open closes it.
    if (!list || !slot || !slot->Card() || (selectedSlot && slot->Card()->id == selectedCardId))
        return Release();
    // Loaded on the first tap and then kept; Release merely hides it.
    if (!menu)
        menu = UIPrefabsManager::Load<CardMenuController>(kind == Kind::DECK
                                                              ? "Krel/3.0_DeckManagement/CharacterCardMenu"
                                                              : "Krel/3.0_DeckManagement/CharacterCardMenuNoCanvas",
                                                          &list.Get()->Object());
    if (!menu)
        return;
    selectedSlot = slot;
    selectedCardId = slot->Card()->id;
    SafeSetActive(menu, true);
    if (kind == Kind::DECK)
        menu.Get()->Init(slot->Card(), listener.Get());
    else
        menu.Get()->InitRequestable(slot->Card(), listener.Get());
    menu.Get()->SetTransformToFollow(slot->menuContainer.Get());
    // Comes last, since the range to show depends on the size of the menu.
    ScrollIntoView(slot->scrollIndex);
}

void CardMenuHost::ScrollIntoView(int cellIndex) const
{
    const glm::vec2 cell = glm::abs(list.Get()->GetCellPosition(cellIndex));
    // With a cell at 200, 30 of room above and a menu 300 high, the range is 170 to 500. A cell at
    // 10 would start at -20, so the start is held at 0.
    const glm::vec2 start = glm::max(cell - glm::vec2(0, roomAbove), 0.f);
    const glm::vec2 end = cell + Engine::RectTransform::Of(menu.Get()->Object()).Size();
    if (!list.Get()->IsRangeVisible(start, end))
        list.Get()->ScrollToRange(start, end, false);
}

void CardMenuHost::Release()
{
    // selectedCardId may keep its old value, as Toggle looks at it only while a slot is selected.
    selectedSlot = nullptr;
    SafeSetActive(menu, false);
}

void CardMenuHost::ReleaseIfStale()
{
    // Besides a slot that is gone or inactive, this catches one that a refresh has filled with
    // another card.
    if (const LoadoutSlotController* slot = selectedSlot.Get();
        !slot || !slot->IsActive() || slot->Card()->id != selectedCardId)
        Release();
}

void CardMenuHost::OnDrag(bool isDragging)
{
    // Only the start of a drag closes the menu; its end needs nothing.
    if (isDragging)
        Release();
}

} // namespace Krel::UI
