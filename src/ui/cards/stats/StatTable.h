#pragma once
// Every stat that a card can show: its key in the game data, how its value is written, and its icon. The keys are those
// of the units' stats (simulation/data/AgentData.def), so a line shows the value that a match uses.

#include "simulation/agents/AgentUtility.h"

#include <span>

namespace Krel::UI {

using Tzor::Simulation::AgentData;
using Tzor::Simulation::AgentDataPtr;
using Tzor::Simulation::StatTypes;

enum class StatFormat
{
    NUMBER,
    DAMAGE_RANGE, // "40-60", from the weakest blow to the strongest; one number if the unit has no damage curve
    SPEED_WORD,
    SECONDS,
    RANGE_OR_MELEE,
    RADIUS, // the value is a diameter, of which half is shown
    TARGET_WORD,
    MOVEMENT_WORD,
    UNIT_LIST,  // one line for each unit of a list, named after the stat
    UNIT_COUNT, // one line for each unit of a list, named after the unit
    UNIT_LEVEL,
};

struct StatRow
{
    StatTypes type;
    std::string_view name; // the stat's text has the id "ID_STAT_CARD_" + name
    std::string_view key;  // the stat's key in the game data; empty if no card can ask for it
    StatFormat format;
    std::string_view icon; // the icon's template is "pf_icon_stat_" + icon
};

namespace StatTable {

std::span<const StatRow> Rows();
const StatRow* Find(std::string_view key); // null if no stat has this key
StatRow Of(StatTypes type);                // a plain number without a name if the type has no row

int ValueOf(StatTypes type, const AgentData& unit);

} // namespace StatTable
} // namespace Krel::UI
