#pragma once
// What screens write on and about cards and decks, in the player's language. All of it is rich text.

#include "ui/cards/CardRules.h"

namespace Krel::UI::UICardUtility {

// These two log what they have no word for, and give an empty text.
std::string GetLocalizedRarity(GameplayCommon::RarityTypes rarity);
std::string GetLocalizedCardType(CardTypes type);
std::string CardTypeName(CardTypes type); // "TOWER", as keys of texts end

std::string GetLocalizedName(const CardModel& card);
std::string GetLocalizedDescription(const CardModel& card);
std::string GetTournamentName(const CardModel& card); // behind the sign of tournaments

std::string LevelText(int level);                  // "Level 7"
std::string LevelOrMaxText(int level, int rarity); // the same, but a word for the rarity's highest level
std::string ShortLevelText(int level);             // "Lv. 7"
std::string ArenaText(int league);                 // "League 3", from which a card is found
std::string PriceText(int softCurrency);           // behind its coin
std::string AverageCostText(std::span<const std::string> cardIds);

// The name as the player typed it, so not rich; for an empty one the deck's number.
std::string DeckName(int deckId, std::string_view name);

} // namespace Krel::UI::UICardUtility
