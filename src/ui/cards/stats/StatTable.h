#pragma once
// Every stat that a card can show: its key in the game data, how its value is written, and its icon. The keys are those
// of the units' stats (simulation/data/AgentData.def), so a line reads the very member that a match plays with.

#include "simulation/agents/AgentUtility.h"

#include <span>

namespace Krel::UI {

using Tzor::Simulation::AgentData;
using Tzor::Simulation::AgentDataPtr;
using Tzor::Simulation::StatTypes;

enum class StatFormat
{
    NUMBER,
    DAMAGE_RANGE, // from the weakest blow to the strongest, if they differ
    SPEED_WORD,
    SECONDS,
    RANGE_OR_MELEE,
    RADIUS, // of a diameter
    TARGET_WORD,
    MOVEMENT_WORD,
    UNIT_LIST,  // a line for each unit of a list
    UNIT_COUNT, // the same, named after the unit
    UNIT_LEVEL,
};

struct StatRow
{
    StatTypes type;
    std::string_view name; // its text is "ID_STAT_CARD_" and this
    std::string_view key;  // empty if no card can ask for it
    StatFormat format;
    std::string_view icon; // after "pf_icon_stat_"
};

namespace StatTable {

std::span<const StatRow> Rows();
const StatRow* Find(std::string_view key); // null for an unknown key
StatRow Of(StatTypes type);                // for a type without a row, a nameless number

int ValueOf(StatTypes type, const AgentData& unit);

} // namespace StatTable
} // namespace Krel::UI
