/*
 * Finds a chest's opening animation and art by looking for known words in its id. Both lookups by
 * id use FindChestKind, so they agree on the row, and the lookup by number searches the same
 * table. Whatever matches no row gets the row of "bronze".
 */
#include "ui/store/chests/ChestArt.h"

#include <algorithm>

namespace Krel::UI {

namespace {

struct ChestKind
{
    std::string_view text;
    int number;
    std::string_view art;
};

// An id belongs to the first row whose text it contains.
constexpr ChestKind CHEST_KINDS[] = {
    {"quest_bronze", 13, "bark"},
    {"quest_silver", 14, "amber"},
    {"quest_gold", 15, "moon"},
    {"season_bronze", 16, "season"},
    {"season_silver", 17, "season"},
    {"season_gold", 18, "season"},
    {"bronze", 1, "free"},
    {"silver", 2, "amber"},
    {"gold", 3, "moon"},
    {"giant", 4, "star"},
    {"super", 6, "star"},
    {"magical", 5, "moon"},
    {"epic", 7, "moon"},
    {"legendary", 8, "star"},
    {"generic_blue", 9, "daily"},
    {"generic_pink", 10, "free"},
    {"guild", 11, "amber"},
    {"tournament", 12, "tournament"},
    {"blinddraft", 19, "tournament"},
    {"energyx2", 20, "tournament"},
    {"energyx3", 21, "tournament"},
    {"suddendeath", 22, "tournament"},
    {"premadedeck", 23, "tournament"},

    // These chests are named after their art.
    {"bark", 13, "bark"},
    {"amber", 2, "amber"},
    {"moon", 3, "moon"},
    {"star", 4, "star"},
    {"daily", 9, "daily"},
    {"season", 16, "season"},
};
// Index 6 is the "bronze" row. A row added or removed above it would change the default.
constexpr ChestKind DEFAULT_CHEST_KIND = CHEST_KINDS[6];

const ChestKind& FindChestKind(std::string_view chestId)
{
    // The order of the rows matters: "quest_gold_x" also contains "gold", but the earlier row
    // "quest_gold" wins and gives 15 instead of 3. An empty id contains none of the texts.
    const auto found = std::ranges::find_if(
        CHEST_KINDS, [&](const ChestKind& kind) { return chestId.find(kind.text) != std::string_view::npos; });
    return found == std::end(CHEST_KINDS) ? DEFAULT_CHEST_KIND : *found;
}

} // namespace

int GetToasterNumber(std::string_view chestId)
{
    return FindChestKind(chestId).number;
}

std::string_view GetToasterIdFromNumber(int number)
{
    // Numbers can repeat, and the first row wins: 13 gives "quest_bronze", not "bark".
    const auto found = std::ranges::find(CHEST_KINDS, number, &ChestKind::number);
    return found == std::end(CHEST_KINDS) ? DEFAULT_CHEST_KIND.text : found->text;
}

std::string_view GetChestArt(std::string_view chestId)
{
    return FindChestKind(chestId).art;
}

} // namespace Krel::UI
