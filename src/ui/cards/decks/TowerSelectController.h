#pragma once
// The window for choosing a deck's tower or ability. It shows the current card, the player's other cards of that type,
// and those still to be found. The chosen card flies to the current card's slot, and the window closes.

#include "ui/cards/collection/CardMenuHost.h"
#include "ui/cards/collection/CardRows.h"
#include "ui/cards/decks/TowerDeckSlotController.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/cards/views/UICharacterCardController.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class TowerSelectController : public WindowController,
                              public Tzor::Trevane::UI::IScrollViewDelegate,
                              public LoadoutSlotController::ISlotEventListener,
                              public CardMenuController::ICardMenuListener
{
public:
    static constexpr char PATH[] = "Krel/3.0_DeckManagement/3.4_SelectTower";

    // The callback gets the chosen card as soon as the card begins to fly. The callback may be empty.
    void Init(UserCardPtr current, int slotIndex, CardPopups::CardAction onEquip);

    int CellCount() const override { return static_cast<int>(cellConfigs.size()); }
    std::string GetCellPath(int index) const override { return cellConfigs.at(index).prefab; }
    void SetCell(int index, ScrollViewCell& cell) override { cellConfigs.at(index).Fill(cell, this); }

    void OnClickSlot(LoadoutSlotController* slot) override;
    void OnEquipCard(UserCardPtr card) override;
    void OnClickInfo(UserCardPtr card) override;
    void OnClick() override { menu.Release(); }

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("header", &TowerSelectController::headerText);
        f("scrollView", &TowerSelectController::scrollView);
        f("towerSlot", &TowerSelectController::towerSlot);
        f("swapCard", &TowerSelectController::swapCard);
        f("whenEmpty", &TowerSelectController::whenEmpty);
        f("swapTime", &TowerSelectController::swapTime);
        f.Method("OnClick", &TowerSelectController::OnClick);
    }

private:
    void BuildCells();
    void FinishSwap(const UserCardPtr& card);

    // The template sets these handles, so none of them is null.
    Engine::Handle<Engine::Label> headerText;
    Engine::Handle<Tzor::Trevane::UI::SimpleScrollView> scrollView;
    Engine::Handle<TowerDeckSlotController> towerSlot;
    Engine::Handle<UICharacterCardController> swapCard;
    Engine::Handle<Engine::SceneObject> whenEmpty;
    float swapTime = 0.6f; // seconds

    CardTypes cardType = CardTypes::TOWER;
    int deckSlot = 0;
    CardPopups::CardAction equipCallback;
    std::vector<CellConfig> cellConfigs;
    CardMenuHost menu;
    Engine::Handle<LoadoutSlotController> lastSelectedSlot; // the last one tapped; the chosen card flies from there
    std::shared_ptr<void> inputBlock;                       // blocks input while the chosen card flies
};

} // namespace Krel::UI
