#pragma once
// Updates the player's cards and decks from replies.

#include "model/player/Card.h"
#include "model/player/Deck.h"

#include <map>
#include <string>

namespace Tzor::Client {

class ICards
{
public:
    virtual ~ICards() = default;

    virtual void UpdateCard(const Model::Card& /*collection*/) {}
    virtual void UpdateDeck(const Model::Deck& /*decks*/) {}
    virtual void UpdateCardAmounts(const std::map<std::string, int>& /*amounts*/) {} // copies won, by card id
    virtual void CheckAndUnlockTowersAndAbilitiesForLeague(int /*league*/) {}
    virtual void StorePreviousCardIds() {} // before a reward, so that screens can tell which cards are new
    virtual void ClearCardsAndDecks() {}

    // Null if the player doesn't own the card.
    virtual std::shared_ptr<Model::UserCard> GetUserCardById(const std::string& /*id*/) const { return nullptr; }
    virtual void DecrementAccumulated(const std::string& /*id*/) {}
};

} // namespace Tzor::Client
