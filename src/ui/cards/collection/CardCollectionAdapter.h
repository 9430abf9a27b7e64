#pragma once
// The cells of the cards page, made from the card manager's current cards.

#include "ui/cards/collection/CardRows.h"

namespace Krel::UI::CardCollectionAdapter {

// The page's template lists the sections in the order in which they are shown (`layoutSections`).
enum class Sections
{
    DECK_HEADER, // the deck's header and footer have no cells
    DECK_CARDS,
    DECK_FOOTER,
    COLLECTION_HEADER,
    COLLECTION_CARDS, // cards that the player owns and that aren't in the selected deck
    NOT_FOUND_HEADER, // left out if no cards follow it; so is UNRELEASED_HEADER
    NOT_FOUND_CARDS,
    UNRELEASED_HEADER,
    UNRELEASED_CARDS,
};
JSON_ENUM(Sections, DECK_HEADER, DECK_CARDS, DECK_FOOTER, COLLECTION_HEADER, COLLECTION_CARDS, NOT_FOUND_HEADER,
          NOT_FOUND_CARDS, UNRELEASED_HEADER, UNRELEASED_CARDS)

enum class SortMode
{
    RARITY, // by rarity, then league and cost
    LEAGUE, // by league, then rarity, cost and name
    COST,   // by cost, then rarity and league
};
inline constexpr std::array SORT_MODE_NAMES{"RARITY", "LEAGUE", "COST"};

std::vector<CellConfig> GetConfigs(const std::vector<Sections>& layout, SortMode mode, bool isWide);
void SortUserCardList(UserCards& cards, SortMode mode); // in ascending order

} // namespace Krel::UI::CardCollectionAdapter
