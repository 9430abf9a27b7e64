/*
 * Sorts cards by availability and type, lists their ids, and turns the text of a layout into
 * points.
 */
#include "data/gamedata/Cards.h"

#include "data/gamedata/TableLookup.h"

#include <unordered_set>

namespace Tzor::Client::Gamedata {

AvailableType GetAvailableType(const CardModel& card)
{
    // A positive number is a time. Checking it first also keeps a date of 1 from being cast to an
    // enum value.
    if (card.availableDate > 0)
        return AvailableType::RELEASE_DATE;
    const auto type = static_cast<AvailableType>(card.availableDate);
    // Of the numbers up to 0, -2 and -1 have a meaning of their own; 0 and anything below -2 count
    // as available.
    return type == AvailableType::HIDDEN || type == AvailableType::UNRELEASED ? type : AvailableType::AVAILABLE;
}

bool IsDeckCard(const CardModel& card)
{
    using enum GameplayCommon::CardTypes;
    return card.cardType == TROOP || card.cardType == BUILDING || card.cardType == SPELL;
}

std::vector<std::string> GetCardKeys(const GamedataWrapper& gamedata)
{
    std::vector<std::string> keys;
    // The views point into the table's ids, which stay put, and not into `keys`, whose strings
    // move when the vector grows. An id that occurs twice is listed once, at its first place.
    std::unordered_set<std::string_view> known;
    for (const CardModel& card : gamedata.cards.items)
        if (known.insert(card.id).second)
            keys.push_back(card.id);
    return keys;
}

std::vector<Simulation::IntVector2> ParseLayout(const LayoutData& layout)
{
    std::vector<Simulation::IntVector2> points;
    for (const std::string& entry : layout.layout) {
        const size_t colon = entry.find(':');
        if (colon == std::string::npos)
            continue;
        // "2:-1" becomes the point (2, -1). Both halves must parse, or the entry is dropped.
        const auto x = ParseValue<int>(std::string_view(entry).substr(0, colon));
        const auto y = ParseValue<int>(std::string_view(entry).substr(colon + 1));
        if (x && y)
            points.push_back({*x, *y});
    }
    return points;
}

} // namespace Tzor::Client::Gamedata
