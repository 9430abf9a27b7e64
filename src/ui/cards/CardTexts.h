#pragma once
// The texts about cards and decks, in the player's language. All but DeckName are rich text.

#include "ui/cards/CardRules.h"

namespace Krel::UI::UICardUtility {

// GetLocalizedRarity and GetLocalizedCardType log an error and return an empty text if they have no word for the value.
std::string GetLocalizedRarity(GameplayCommon::RarityTypes rarity);
std::string GetLocalizedCardType(CardTypes type);
std::string CardTypeName(CardTypes type); // the word for the type at the end of text keys: "TOWER"

std::string GetLocalizedName(const CardModel& card);
std::string GetLocalizedDescription(const CardModel& card);
std::string GetTournamentName(const CardModel& card); // the symbol of tournaments, then the card's name

std::string LevelText(int level);                  // "Level 7"
std::string LevelOrMaxText(int level, int rarity); // "Level 7", or the word for "max" if the rarity has no higher level
std::string ShortLevelText(int level);             // "Lv. 7"
std::string ArenaText(int league);                 // "League 3"
std::string PriceText(int softCurrency);           // the price with the symbol of a coin
std::string AverageCostText(std::span<const std::string> cardIds);

// The name that the owner has chosen or, if `name` is empty, "Deck 1" for the deckId 0. Plain text.
std::string DeckName(int deckId, std::string_view name);

} // namespace Krel::UI::UICardUtility
