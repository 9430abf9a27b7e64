#pragma once
// Facts about cards, from the game data and the player's collection, for all screens that show cards. Before the login
// the functions return neutral values.

#include "model/gamedata/Cards.h"
#include "model/player/Card.h"

#include <span>

namespace Krel::UI {

using GameplayCommon::CardTypes;
using Tzor::Client::Gamedata::CardModel;
using Tzor::Client::Model::UserCard;
using Tzor::Client::Model::UserCards;
using UserCardPtr = std::shared_ptr<UserCard>;
using CardModelPtr = std::shared_ptr<const CardModel>;

struct CardProgress
{
    static CardProgress Of(const UserCard& card); // a card that the game data doesn't know is at its highest level

    int level = 0;
    int maxLevel = 0;
    int accumulated = 0;
    int required = 0;  // duplicates for the next level
    int cost = 0;      // price of the next level in soft currency
    int overdraft = 1; // how many duplicates a card of this rarity may keep at its highest level

    bool IsMax() const { return level >= maxLevel; }
    bool IsUpgradable() const { return !IsMax() && accumulated >= required; }
    bool CanPay() const;
};

namespace CardRules {

CardModelPtr Find(std::string_view cardId); // null if the game data has no such card
// A card that belongs to no player, made only to be shown.
UserCardPtr DisplayCard(std::string cardId, int level);

inline bool IsTowerOrAbility(const CardModel& card)
{
    return card.cardType == CardTypes::TOWER || card.cardType == CardTypes::SPECIAL;
}
bool IsOwned(const std::string& cardId);
bool IsEquipped(const std::string& cardId); // whether the card is in the selected deck
bool IsReleased(const CardModel& card);
int MaxLevel(int rarity);
int TournamentLevel(int rarity);

// The average cost of the cards, to one decimal; halves round to the even digit. Ignores unknown cards. 0 if no card is
// known.
double AverageCost(std::span<const std::string> cardIds);

} // namespace CardRules
} // namespace Krel::UI
