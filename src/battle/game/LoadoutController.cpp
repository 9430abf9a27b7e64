/*
 * Matches the cards that the simulation names by id with rows of the game data. The constructor
 * does this once for the whole loadout; GetCardFromTray and NextCard later look up the
 * simulation's current ids in that list. The pointers they return lead into the list, so it must
 * not change after construction.
 */
#include "battle/game/LoadoutController.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "json/Find.h"

#include <algorithm>

namespace Krel {

namespace Gamedata = Tzor::Client::Gamedata;

namespace {

bool IsAbility(const Gamedata::CardData& card)
{
    return card.model->cardType == GameplayCommon::CardTypes::SPECIAL;
}

} // namespace

LoadoutController::LoadoutController(Tzor::Simulation::AISystem& simulation, int slot)
    : simulation(&simulation), slot(slot)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    // A card whose id has no row in the game data is left out, so the list can be shorter than the
    // simulation's loadout.
    for (const auto& card : simulation.Loadout(slot).Cards())
        if (auto model = Gamedata::Keep(gamedata, Gamedata::FindByPK(gamedata->cards, card.model->id)))
            cards.emplace_back(simulation.GameDataProvider(), std::move(model), card.level);
    // SpecialCard relies on this order, as it looks at the first card alone. The stable form keeps
    // loadout order within both groups.
    std::stable_partition(cards.begin(), cards.end(), IsAbility);
}

std::array<const Gamedata::CardData*, LoadoutController::MAX_TRAY_COUNT> LoadoutController::Tray() const
{
    std::array<const CardData*, MAX_TRAY_COUNT> tray{};
    for (int i = 0; i < MAX_TRAY_COUNT; ++i)
        tray[i] = GetCardFromTray(i);
    return tray;
}

const Gamedata::CardData* LoadoutController::GetCardFromTray(int index) const
{
    const auto* card = simulation->Loadout(slot).GetCardFromTray(index);
    return card ? GetCardById(card->model->id) : nullptr;
}

const Gamedata::CardData* LoadoutController::NextCard() const
{
    return GetCardById(simulation->Loadout(slot).nextCard);
}

const Gamedata::CardData* LoadoutController::SpecialCard() const
{
    return !cards.empty() && IsAbility(cards.front()) ? &cards.front() : nullptr;
}

const Gamedata::CardData* LoadoutController::GetCardById(std::string_view id) const
{
    return Json::FindRowIf(cards, [&](const CardData& card) { return card.model->id == id; });
}

} // namespace Krel
