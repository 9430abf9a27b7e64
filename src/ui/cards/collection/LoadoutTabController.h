#pragma once
// The hub's page of cards: the deck editor over the collection. It carries out what the player chooses in the card
// menu, and the whole upgrade of a card: from the card's popup to the experience that flies into the top bar.

#include "ui/cards/collection/CardCollectionScrollViewController.h"
#include "ui/cards/collection/CardMenuHost.h"
#include "ui/framework/tabs/TabView.h"

namespace Krel::UI {

class LoadoutTabController : public Tzor::Trevane::UI::TabViewCell,
                             public LoadoutSlotController::ISlotEventListener,
                             public CardMenuController::ICardMenuListener
{
public:
    // The experience for all levels above the old one, up to the new one.
    static int CalculateXpGained(int oldLevel, int newLevel, int rarity);

    void OnTabWillBecomeActive() override;
    void OnTabDidBecomeInactive() override;

    void OnClickSlot(LoadoutSlotController* slot) override;
    void OnEquipCard(UserCardPtr card) override;
    void OnClickInfo(UserCardPtr card) override;
    void OnClick() override { menu.Release(); }
    void OnInputAreaClicked();

    void CardPopupStartUpgrade(UserCardPtr card);

    template <class F> static void Fields(F& f)
    {
        f("layoutSections", &LoadoutTabController::layoutSections);
        f("collection", &LoadoutTabController::collection);
        f.Method("OnInputAreaClicked", &LoadoutTabController::OnInputAreaClicked);
    }

private:
    void OnCreate() override;
    void OnDecksUpdateEvent();
    void RefreshCollection();

    std::vector<CardCollectionAdapter::Sections> layoutSections;
    Engine::Handle<CardCollectionScrollViewController> collection; // never null: the template sets it

    CardMenuHost menu;
    glm::vec3 lastSelectedSlotPos{0}; // the world position of the slot that was selected last
    bool introPlayed = false;
    bool inView = false;
};

} // namespace Krel::UI
