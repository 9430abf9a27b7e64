#pragma once
// Fills the list of the cards page, whose first cell is the deck editor, and carries out what the editor asks for.

#include "ui/cards/collection/CardCollectionAdapter.h"
#include "ui/cards/decks/LoadoutDecksController.h"
#include "ui/framework/lists/SimpleScrollView.h"

namespace Krel::UI {

class CardCollectionScrollViewController : public Engine::Component, public Tzor::Trevane::UI::IScrollViewDelegate
{
public:
    float scrollHiddenTopOffset = 30; // canvas units left free above a card whose menu is scrolled into view

    // The listener is notified of taps on all slots. OnClickSlot gets null if the listener should close its menu.
    void Init(std::vector<CardCollectionAdapter::Sections> sections,
              LoadoutSlotController::ISlotEventListener* listener);
    Tzor::Trevane::UI::SimpleScrollView* ScrollView() const { return scrollView.Get(); }

    void RefreshCollection(); // fills the list again without scrolling it
    void NextSortMode();
    void Reset(); // scrolls to the top, and stops equipping a card

    void PlayIntro();
    void PlayIdle();

    // The list scrolls to the deck, and stays there until a slot of the deck is chosen or equipping is cancelled.
    void StartCardEquipping(UserCardPtr card);
    void CancelEquipping();

    int CellCount() const override { return static_cast<int>(cellConfigs.size()); }
    std::string GetCellPath(int index) const override { return cellConfigs.at(index).prefab; }
    void SetCell(int index, ScrollViewCell& cell) override;

    template <class F> static void Fields(F& f)
    {
        f("scrollView", &CardCollectionScrollViewController::scrollView);
        f("scrollHiddenTopOffset", &CardCollectionScrollViewController::scrollHiddenTopOffset);
        f("equipPosition", &CardCollectionScrollViewController::equipPosition);
    }

private:
    void OnUpdate() override;
    bool HasWideRows() const;
    void OnActiveDeckChange(int deckId);
    void OnCardEquipped(int slotIndex, const UserCardPtr& card);
    void CloseMenu() const;

    Engine::Handle<Tzor::Trevane::UI::SimpleScrollView> scrollView; // never null: the template sets it
    float equipPosition = 140;                                      // list position while equipping, in canvas units

    std::vector<CardCollectionAdapter::Sections> layout;
    CardCollectionAdapter::SortMode currentSortMode = CardCollectionAdapter::SortMode::LEAGUE;
    std::vector<CellConfig> cellConfigs;
    Engine::Handle<LoadoutSlotController::ISlotEventListener> slotEventListener;
    Engine::Handle<LoadoutDecksController> decksController; // null until the list is first laid out
    bool owesIntro = false;
    bool isWide = false; // whether the cells were made for a wide screen
};

} // namespace Krel::UI
