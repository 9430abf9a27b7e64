/*
 * Passes a cell's card and its clicks on to the UICharacterCardController, which must be on the
 * same object.
 */
#include "extras/ui/events/ArenaUnlocksCellController.h"

#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "ui/cards/views/UICharacterCardController.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ArenaUnlocksCellController> arenaUnlocksCellClass;

void ArenaUnlocksCellController::Init(const std::string& cardId, int playerLeague)
{
    // The league is captured by value, so the test doesn't depend on Init's parameter. A released
    // card with arenaUnlock 3 is active from league 3 on.
    const auto isActive = [playerLeague](const CardModel& card) {
        return card.arenaUnlock <= playerLeague && CardRules::IsReleased(card);
    };
    Object().Get<UICharacterCardController>()->Init(cardId, -1, isActive, false, true, true);
}

void ArenaUnlocksCellController::OnClick()
{
    Object().Get<UICharacterCardController>()->OnClick();
}

} // namespace Krel::UI
