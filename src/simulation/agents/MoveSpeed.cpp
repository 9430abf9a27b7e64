/*
 * Reads the whole speed table in the constructor; afterwards the getters only look ids up in the
 * map. An unknown id gives the defaults, so callers can't tell it from a row that holds the
 * default values.
 */
#include "simulation/agents/MoveSpeed.h"

#include "json/Find.h"
#include "json/Json.h"

#include <vector>

namespace Tzor::Simulation {

namespace {

struct SpeedRow
{
    int id = -1; // a row without an id is skipped
    int speed = MoveSpeed::DEFAULT_SPEED;
    std::string locID{MoveSpeed::DEFAULT_LOC};

    template <class F> static void Fields(F& f)
    {
        f("id", &SpeedRow::id);
        f("ms", &SpeedRow::speed);
        f("lc", &SpeedRow::locID);
    }
};

struct SpeedTable
{
    std::vector<SpeedRow> rows;

    // The rows are read from the key "ms_json" inside the parsed text, not from its top level.
    template <class F> static void Fields(F& f) { f("ms_json", &SpeedTable::rows); }
};

} // namespace

MoveSpeed::MoveSpeed(std::string_view json)
{
    try {
        // If an id occurs twice, try_emplace keeps the first row and ignores the later one.
        for (SpeedRow& row : Json::Parse<SpeedTable>(json).rows)
            if (row.id != -1)
                entries.try_emplace(row.id, Entry{row.speed, std::move(row.locID)});
    } catch (const Json::Error&) {
        entries.clear();
    }
}

int MoveSpeed::GetGridSpeed(int moveSpeedID) const
{
    const auto* found = Json::FindValue(entries, moveSpeedID);
    return found ? found->gridSpeed : DEFAULT_SPEED;
}

std::string MoveSpeed::GetLocID(int moveSpeedID) const
{
    const auto* found = Json::FindValue(entries, moveSpeedID);
    // Returns a copy, so the text doesn't depend on the life of this table.
    return found ? found->locID : std::string(DEFAULT_LOC);
}

} // namespace Tzor::Simulation
