/*
 * Runs the cards page: it connects the collection, the card menu and the popups, and leads a card
 * through its upgrade. Taps on slots open the menu, whose choices come back here as calls to equip
 * or inspect the card. An upgrade starts in the info popup, goes through the level-up screen and
 * ends with the experience flying into the top bar from the slot that was tapped last. The bar is
 * locked at the start of that path and has to be unlocked at its end. Refreshes caused by events
 * are skipped while the page is out of view.
 */
#include "ui/cards/collection/LoadoutTabController.h"

#include "data/gamedata/CardLevels.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/cards/popups/CardLevelUpScreenController.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/common/hud/GlobalTopBarController.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<LoadoutTabController> cardsPageClasses;

// Lets the experience fly into the top bar, then unlocks the bar.
static void ShowUpgradeXpGained(int xp, const glm::vec3& origin, const std::function<void()>& onComplete)
{
    GlobalTopBarController* bar = GlobalHudController::TopBar();
    // Without experience or a bar there is nothing to animate, but the lock must still be lifted
    // and the caller must still be told.
    if (xp <= 0 || !bar) {
        GlobalHudController::LockTopBar(false);
        return onComplete();
    }
    const Engine::Color color =
        ::UI::UIColorsHelper::GetCurrencyColor(Tzor::Client::Consumables::Types::TEAM_XP, Engine::Color::White());
    bar->UpdateSoftCurrency(false, 0);
    // The bar may be gone when the flight ends, so it is held by a handle. onComplete runs either
    // way.
    bar->PlayCurrencyFlySequence(xp, color, origin, FXStatType::XP, [onComplete, unlocked = Engine::Handle(bar)] {
        if (unlocked)
            unlocked.Get()->LockUpdates(false);
        onComplete();
    });
}

static void ShowPlayerLevelUp(int oldLevel, int newLevel)
{
    if (GlobalHudController* hud = GlobalHudController::Find(); hud && newLevel > oldLevel)
        hud->AddLevelUpConfig({oldLevel, newLevel});
}

int LoadoutTabController::CalculateXpGained(int oldLevel, int newLevel, int rarity)
{
    const auto data = Tzor::Client::Gamedata::CurrentGamedata();
    int xp = 0;
    // Going from level 3 to 5 adds the rewards of levels 4 and 5, but not that of 3. The sum is 0
    // if the level hasn't risen or the gamedata isn't there.
    for (int level = oldLevel + 1; data && level <= newLevel; level++)
        xp += GetXpReward(*data, level, rarity);
    return xp;
}

void LoadoutTabController::OnCreate()
{
    collection.Get()->Init(layoutSections, this);
    menu.Attach(collection.Get()->ScrollView(), this);
    menu.roomAbove = collection.Get()->scrollHiddenTopOffset;
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(Tzor::Trevane::GameEventsConstants::ON_DECKS_UPDATED,
                                                                  {this, &LoadoutTabController::OnDecksUpdateEvent});
}

void LoadoutTabController::OnDecksUpdateEvent()
{
    // A hidden page can ignore the event, since it is refreshed anyway when it becomes active.
    if (inView)
        RefreshCollection();
}

void LoadoutTabController::RefreshCollection()
{
    // The collection goes first: the menu is checked against the card that its slot shows after
    // the refill.
    collection.Get()->RefreshCollection();
    menu.ReleaseIfStale();
}

void LoadoutTabController::OnTabWillBecomeActive()
{
    inView = true;
    RefreshCollection(); // other pages change the cards, the gold, and the deck to fight with
    collection.Get()->Reset();
    // The intro plays only the first time this page is shown. After that, exchange returns true
    // and the page goes straight to its idle state.
    if (std::exchange(introPlayed, true))
        collection.Get()->PlayIdle();
    else
        collection.Get()->PlayIntro();
}

void LoadoutTabController::OnTabDidBecomeInactive()
{
    menu.Release();
    collection.Get()->CancelEquipping(); // its cancel button would take the back key from the other pages
    inView = false;
    CardManager::Instance().CallUpdateSelectedDeck(false);
}

void LoadoutTabController::OnClickSlot(LoadoutSlotController* slot)
{
    // Kept for a later upgrade, whose experience flies from this position. A null slot leaves the
    // last position as it is, and makes Toggle close the menu.
    if (slot)
        lastSelectedSlotPos = slot->Object().WorldPosition();
    menu.Toggle(slot);
}

void LoadoutTabController::OnEquipCard(UserCardPtr card)
{
    menu.Release();
    collection.Get()->StartCardEquipping(std::move(card));
}

void LoadoutTabController::OnClickInfo(UserCardPtr card)
{
    // Wraps a method of this page as a callback for the popup. The handle turns the call into a
    // no-op if the page is destroyed before the player chooses.
    const auto onPage = [self = Engine::Handle(this)](void (LoadoutTabController::*action)(UserCardPtr)) {
        return [self, action](const UserCardPtr& chosen) {
            if (self)
                (self.Get()->*action)(chosen);
        };
    };
    menu.Release();
    CardPopups::ShowInfo(card, onPage(&LoadoutTabController::CardPopupStartUpgrade),
                         onPage(&LoadoutTabController::OnEquipCard));
}

void LoadoutTabController::OnInputAreaClicked()
{
    menu.Release();
    collection.Get()->CancelEquipping();
}

void LoadoutTabController::CardPopupStartUpgrade(UserCardPtr card)
{
    const CardModelPtr model = CardRules::Find(card->id);
    auto* screen = WindowsManager::Open<CardLevelUpScreenController>(CardLevelUpScreenController::PATH, UILayer::POPUP);
    if (!screen)
        return;
    // Locked only once the screen is open, because the unlocking hangs on its onClose. Locking
    // before the early return above would leave the bar locked.
    GlobalHudController::LockTopBar(true);

    const auto onReply = [self = Engine::Handle(this)] {
        if (self)
            self.Get()->RefreshCollection();
    };
    // The old levels, the rarity and the position are copied now, before the upgrade changes them.
    // The card is shared instead, and its level is read again on closing, so the difference is
    // what was gained in between. If the level is still the same, the experience is 0 and the bar
    // is just unlocked. Rarity falls back to 0 for a card without a model.
    const auto onClose = [card, rarity = model ? model->rarity : 0, oldCardLevel = card->level,
                          oldPlayerLevel = LocalPlayer::Stat().level, origin = lastSelectedSlotPos] {
        ShowUpgradeXpGained(
            CalculateXpGained(oldCardLevel, card->level, rarity), origin,
            [oldPlayerLevel, newLevel = LocalPlayer::Stat().level] { ShowPlayerLevelUp(oldPlayerLevel, newLevel); });
    };
    screen->Init(card, onReply, onClose);
}

} // namespace Krel::UI
