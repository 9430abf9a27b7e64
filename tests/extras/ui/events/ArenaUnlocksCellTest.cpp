/*
 * Borrows a cell from an object pool, fills it with a card and gives it back.
 */
#include "../../../ui/cards/CardScene.h"
#include "extras/ui/events/ArenaUnlocksCellController.h"
#include "ui/cards/views/UICharacterCardController.h"

using namespace Krel::UI;

using ArenaUnlocksCells = CardScene;

TEST_F(ArenaUnlocksCells, ThePoolLendsThemOut)
{
    using Cell = ArenaUnlocksCellController;
    // The pool starts with one cell, so the one released below is the one to be lent again.
    Krel::PoolManager::InitPool(Cell::POOL, 1);
    auto* cell = Krel::PoolManager::GetObject<Cell>(Cell::POOL);
    ASSERT_TRUE(cell);
    // The card has to exist before Init is given its ID.
    AddCard({.arenaUnlock = 3});
    cell->Init("card_test", 3);
    EXPECT_EQ(cell->Object().Get<UICharacterCardController>()->Card()->id, "card_test");
    Krel::PoolManager::ReleaseObject(cell);
    EXPECT_EQ(Krel::PoolManager::GetObject<Cell>(Cell::POOL), cell);
}
