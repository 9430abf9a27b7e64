/*
 * Reads the deck from CardManager at each call and keeps nothing here, so a result describes only
 * the moment of the call.
 */
#include "data/player/SelectedDeck.h"

#include "data/player/CardManager.h"

namespace Krel {

int SelectedDeckId()
{
    const auto deck = CardManager::Instance().SelectedDeck();
    return deck ? deck->id : 0;
}

Tzor::Client::Model::MatchRequest MatchRequestForSelectedDeck()
{
    const CardManager& cards = CardManager::Instance();
    Tzor::Client::Model::MatchRequest request;
    request.cards = cards.GetEquippedCards();
    request.towers = cards.GetEquippedTowers();
    request.specials = cards.GetEquippedAbilities();
    return request;
}

} // namespace Krel
