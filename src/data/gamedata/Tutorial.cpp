/*
 * Picks sequences out of the tables of tutorial steps and dialogues. A sequence is the set of rows
 * that share an id, ordered by their sequence numbers. FindDueSequence goes through candidate ids
 * in the caller's order and builds on GetFTESequence.
 */
#include "data/gamedata/Tutorial.h"

#include "data/gamedata/TableLookup.h"

namespace Tzor::Client::Gamedata {

namespace {

template <class T> std::vector<const T*> GetSequence(const BaseGameData<T>& table, std::string_view id)
{
    std::vector<const T*> rows = FindMultipleByPK(table, id);
    // Rows with equal sequence numbers keep the order of the table.
    std::ranges::stable_sort(rows, {}, &T::sequence);
    return rows;
}

} // namespace

std::vector<const FTEData*> GetFTESequence(const GamedataWrapper& gamedata, std::string_view id)
{
    return GetSequence(gamedata.fte, id);
}

std::vector<const DialogueData*> GetDialogueSequence(const GamedataWrapper& gamedata, std::string_view id)
{
    return GetSequence(gamedata.dialogue, id);
}

std::vector<std::string> GetIdsFromPrefix(const GamedataWrapper& gamedata, std::string_view prefix)
{
    std::vector<std::string> ids;
    // A sequence has a row for each step, so its id can come up repeatedly; only the first is
    // taken.
    for (const FTEData& step : gamedata.fte.items)
        if (step.id.starts_with(prefix) && std::ranges::find(ids, step.id) == ids.end())
            ids.push_back(step.id);
    return ids;
}

std::vector<FTEData> FindDueSequence(const GamedataWrapper& gamedata, const std::vector<std::string>& ids,
                                     const std::function<bool(std::string_view)>& isCompleted)
{
    std::vector<FTEData> steps;
    for (const std::string& id : ids) {
        const std::vector<const FTEData*> rows = GetFTESequence(gamedata, id);
        // Only the prerequisites of the first step count for the sequence. The check for no rows
        // must come first, since front() needs one.
        if (rows.empty() || isCompleted(id) || !std::ranges::all_of(rows.front()->prereqIds, isCompleted))
            continue;
        // Copies, so the result doesn't depend on the table staying alive.
        for (const FTEData* row : rows)
            steps.push_back(*row);
        break;
    }
    return steps;
}

} // namespace Tzor::Client::Gamedata
