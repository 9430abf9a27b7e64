#pragma once
// Which cards there are, and how the units of a card are placed.

#include "model/gamedata/GamedataWrapper.h"
#include "simulation/maths/IntVector2.h"

namespace Tzor::Client::Gamedata {

enum class AvailableType
{
    HIDDEN = -2,
    UNRELEASED,
    AVAILABLE,
    RELEASE_DATE, // available from the hour that the card names
};

AvailableType GetAvailableType(const CardModel& card);

// Whether the card can fill a deck. Towers, abilities and cards that only other cards bring into play can't.
bool IsDeckCard(const CardModel& card);

// The ids of all cards, in the order of the table.
std::vector<std::string> GetCardKeys(const GamedataWrapper& gamedata);

// Offsets from where the card was dropped, in steps of AILayouts::Spacing. Entries that aren't points are left out.
std::vector<Simulation::IntVector2> ParseLayout(const LayoutData& layout);

} // namespace Tzor::Client::Gamedata
