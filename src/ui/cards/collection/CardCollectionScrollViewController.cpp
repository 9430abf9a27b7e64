/*
 * Runs the scrolling list of the cards page as the delegate of its scroll view. RefreshCollection
 * makes the cell configs, and the view reads them back through CellCount, GetCellPath and SetCell.
 * The deck editor is itself one of these cells, so the controller only gets hold of it in SetCell,
 * and calls that need it check for it or wait. Changes of deck, slot or sort mode come in as
 * callbacks and end in another RefreshCollection. Init has to come first, since it supplies the
 * layout and the listener.
 */
#include "ui/cards/collection/CardCollectionScrollViewController.h"

#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

using CardCollectionAdapter::SORT_MODE_NAMES;

static const Engine::ComponentClasses<CardCollectionScrollViewController> collectionListClasses;

void CardCollectionScrollViewController::Init(std::vector<CardCollectionAdapter::Sections> sections,
                                              LoadoutSlotController::ISlotEventListener* listener)
{
    layout = std::move(sections);
    slotEventListener = listener;
    // The layout and the listener are stored before this, because from here on the view may ask
    // for cells.
    ScrollView()->SetDelegate(this);
    RefreshCollection();
}

// A server's reply can come at any moment, so the existing cells are filled again if possible: a new layout would end a
// drag or a press.
void CardCollectionScrollViewController::RefreshCollection()
{
    isWide = HasWideRows();
    // The new configs are stored even if the view isn't ready, so that it finds them when it first
    // asks for cells.
    const auto previous =
        std::exchange(cellConfigs, CardCollectionAdapter::GetConfigs(layout, currentSortMode, isWide));
    if (!ScrollView()->Ready())
        return;
    // Cells can be reused only if the prefabs match in number and order. One more row of cards
    // makes the lists differ, and the view is laid out again from its present position.
    if (!std::ranges::equal(previous, cellConfigs, {}, &CellConfig::prefab, &CellConfig::prefab))
        return ScrollView()->Sort(ScrollView()->GetMinVisibleBound());
    for (int index = 0; index < CellCount(); index++)
        if (ScrollViewCell* cell = ScrollView()->CellAt(index))
            SetCell(index, *cell);
}

// Fills the list again if the game's window has changed its shape.
void CardCollectionScrollViewController::OnUpdate()
{
    // Without a listener, as before Init, nothing is done. RefreshCollection updates isWide, so
    // one change of shape causes one refill.
    if (slotEventListener && isWide != HasWideRows()) {
        CloseMenu();
        CancelEquipping();
        RefreshCollection();
    }
}

bool CardCollectionScrollViewController::HasWideRows() const
{
    constexpr float WIDE_ROW_AND_MENU = 470; // canvas units
    return Engine::RectTransform::Of(ScrollView()->Object()).Size().x >= WIDE_ROW_AND_MENU;
}

// Runs again for the same cell on each refresh, so whatever is set here must bear being set
// repeatedly.
void CardCollectionScrollViewController::SetCell(int index, ScrollViewCell& cell)
{
    cellConfigs.at(index).Fill(cell, slotEventListener.Get());
    if (auto* header = dynamic_cast<LoadoutCollectionHeaderController*>(&cell))
        header->SetOnClickSort(SORT_MODE_NAMES[static_cast<size_t>(currentSortMode)], [this] { NextSortMode(); });
    if (auto* decks = dynamic_cast<LoadoutDecksController*>(&cell)) {
        decksController = decks;
        decks->Init({[this](int deckId) { OnActiveDeckChange(deckId); },
                     [this](int slotIndex, const UserCardPtr& card) { OnCardEquipped(slotIndex, card); }},
                    slotEventListener.Get());
        // The flag is cleared as it is read, so an intro that was asked for early plays once and
        // not on later refreshes.
        if (std::exchange(owesIntro, false))
            decks->PlayIntro();
    }
}

void CardCollectionScrollViewController::NextSortMode()
{
    // LEAGUE (1) goes to COST (2), and COST wraps around to RARITY (3 % 3 = 0). SORT_MODE_NAMES
    // must keep the order and the length of SortMode.
    const size_t next = (static_cast<size_t>(currentSortMode) + 1) % SORT_MODE_NAMES.size();
    currentSortMode = static_cast<CardCollectionAdapter::SortMode>(next);
    CloseMenu();
    RefreshCollection();
}

void CardCollectionScrollViewController::Reset()
{
    CancelEquipping();
    if (ScrollView()->Ready()) {
        ScrollView()->ScrollRect()->StopMovement();
        ScrollView()->SetAnchoredPosition(0);
    }
}

void CardCollectionScrollViewController::PlayIntro()
{
    // Before the first layout there is no editor to animate, so the wish is noted for SetCell.
    owesIntro = !decksController;
    if (decksController)
        decksController.Get()->PlayIntro();
}

void CardCollectionScrollViewController::PlayIdle()
{
    if (decksController)
        decksController.Get()->PlayIdle();
}

void CardCollectionScrollViewController::StartCardEquipping(UserCardPtr card)
{
    if (!decksController)
        return;
    decksController.Get()->OnStartEquip(std::move(card));
    ScrollView()->ScrollToPosition(equipPosition, false, [this] {
        // The state is read when the callback runs, not when the scroll starts. If equipping has
        // ended by then, the list must not be locked, as nothing would be left to unlock it.
        ScrollView()->ToggleScrolling(!decksController || !decksController.Get()->EquipState());
    });
}

void CardCollectionScrollViewController::CancelEquipping()
{
    // Scrolling is restored even if there is no editor, so that the list can't stay locked.
    ScrollView()->ToggleScrolling(true);
    if (decksController)
        decksController.Get()->CancelEquipping();
}

void CardCollectionScrollViewController::OnActiveDeckChange(int deckId)
{
    CloseMenu();
    // If the manager refuses the change, the list stays as it is and only the menu has closed. The
    // refresh comes before the animation, so that the editor already has the new deck's cards.
    if (CardManager::Instance().ChangeSelectedDeck(deckId)) {
        RefreshCollection();
        decksController.Get()->PlayChangeDeckAnim();
    }
}

void CardCollectionScrollViewController::OnCardEquipped(int slotIndex, const UserCardPtr& card)
{
    CancelEquipping();
    CardManager& cards = CardManager::Instance();
    // Without a selected deck or a card, the call only ends equipping. Otherwise the refresh takes
    // the equipped card out of the collection rows.
    if (const auto deck = cards.SelectedDeck(); deck && card) {
        cards.EquipCardInDeck(deck->id, slotIndex, card->id);
        RefreshCollection();
    }
}

void CardCollectionScrollViewController::CloseMenu() const
{
    if (slotEventListener)
        slotEventListener.Get()->OnClickSlot(nullptr);
}

} // namespace Krel::UI
