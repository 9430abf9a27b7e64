#pragma once
// Random decks for the bots of our other games; this game's bots have ready-made decks.

#include "data/player/CardManager.h"

namespace Krel {

UserCards GetRandomCardsForDeck(const CardManager& cards);
UserCards GetRandomTowersForDeck(const CardManager& cards, int playerLevel);
UserCards GetRandomAbilitiesForDeck(const CardManager& cards, int playerLevel);

} // namespace Krel
