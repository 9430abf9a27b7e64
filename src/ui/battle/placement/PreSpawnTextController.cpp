/*
 * Writes the name and level of a card once, in Init, and keeps the mana line up to date through a
 * listener. The listener is registered in OnEnable and removed by OnUnitPlaced, which OnDisable
 * also uses.
 */
#include "ui/battle/placement/PreSpawnTextController.h"

#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/gamedata/Cards.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<PreSpawnTextController> preSpawnTextClass;

void PreSpawnTextController::Init(const Tzor::Client::Gamedata::CardData& card)
{
    // Has to be set before CheckMana compares against it. Until then the cost is 0, so no mana
    // counts as missing.
    cost = card.model->cost;
    RichTextExtension::Text(level, fmt::format("{} {}", Localize("ID_BATTLE_HUD_LEVEL"), card.level));
    RichTextExtension::Text(unitName, Localize(card.model->localizationName));
    CheckMana();
}

void PreSpawnTextController::OnEnable()
{
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_MANA_CHANGED,
                                                   {this, &PreSpawnTextController::CheckMana});
    // The mana may have changed while no listener was registered.
    CheckMana();
}

void PreSpawnTextController::OnUnitPlaced()
{
    GameEventsManager::Instance().UnregisterListener(GameEventsConstants::ON_MANA_CHANGED,
                                                     {this, &PreSpawnTextController::CheckMana});
}

void PreSpawnTextController::CheckMana()
{
    KrelGame* game = KrelGame::Existing();
    if (!game)
        return;
    // Negative energy counts as 0. With 3 mana and a cost of 5, the group is shown and reads
    // "3/5"; with 5 mana it is hidden.
    const int mana = std::max(game->Simulation().GetEnergy(game->Player().slot), 0);
    SafeSetActive(manaGroup, mana < cost);
    RichTextExtension::Text(manaCost, fmt::format("{}/{}", mana, cost));
}

} // namespace Krel::UI
