#pragma once
// The cells of the cards page, made of what the card manager holds at the moment.

#include "ui/cards/collection/CollectionCells.h"

namespace Krel::UI::CardCollectionAdapter {

enum class Sections
{
    DECK_HEADER, // has no cell, like the footer
    DECK_CARDS,
    DECK_FOOTER,
    COLLECTION_HEADER,
    COLLECTION_CARDS, // owned, and not in the selected deck
    NOT_FOUND_HEADER, // left out if its cards are none, like the next header
    NOT_FOUND_CARDS,
    UNRELEASED_HEADER,
    UNRELEASED_CARDS,
};
JSON_ENUM(Sections, DECK_HEADER, DECK_CARDS, DECK_FOOTER, COLLECTION_HEADER, COLLECTION_CARDS, NOT_FOUND_HEADER,
          NOT_FOUND_CARDS, UNRELEASED_HEADER, UNRELEASED_CARDS)

enum class SortMode
{
    RARITY, // then league and cost
    LEAGUE, // then rarity, cost and name
    COST,   // then rarity and league
};
inline constexpr std::array SORT_MODE_NAMES{"RARITY", "LEAGUE", "COST"};

std::vector<CellConfig> GetConfigs(const std::vector<Sections>& layout, SortMode mode, bool isWide);
void SortUserCardList(UserCards& cards, SortMode mode); // ascending

} // namespace Krel::UI::CardCollectionAdapter
