/*
 * Merges cards and decks from replies into the held ones, matching them by id and changing known
 * objects in place, so that pointers to them stay valid and show the new values.
 */
#include "data/player/CollectionUpdates.h"

#include "data/gamedata/TableLookup.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/IBadges.h"

#include <algorithm>

namespace Tzor::Client::Model {

namespace {

void AddNewCard(Card& held, std::shared_ptr<UserCard> card)
{
    // The badge needs the id, so it is stored before the card is moved away.
    Neighbour<IBadges>().StoreNewNotification(Events::NotificationType::NEW_CARDS, card->id, nullptr);
    held.userCards.push_back(std::move(card));
}

} // namespace

std::shared_ptr<UserCard> AtLevel(const UserCard& card, int level)
{
    auto copy = std::make_shared<UserCard>(card);
    copy->level = level;
    return copy;
}

std::shared_ptr<UserCard> FindCard(const Card& collection, std::string_view id)
{
    for (const auto& card : collection.userCards)
        if (card && card->id == id)
            return card;
    return nullptr;
}

void CopyCard(Card& held, const Card& update)
{
    std::erase_if(held.userCards, [&](const std::shared_ptr<UserCard>& card) {
        return !card || (!card->id.empty() && !FindCard(update, card->id));
    });
    for (const auto& card : update.userCards) {
        if (!card || card->id.empty())
            continue;
        // Only the level and the amount are taken over for a known card; a new one is added as the
        // update's own object.
        if (const auto owned = FindCard(held, card->id)) {
            owned->level = card->level;
            owned->accumulated = card->accumulated;
        } else {
            AddNewCard(held, card);
        }
    }
}

void UpdateCardAmounts(Card& held, const std::map<std::string, int>& amounts)
{
    for (const auto& [id, amount] : amounts) {
        // Example: 5 held and 3 won give 8, whereas an unknown card starts with 3.
        if (const auto owned = FindCard(held, id))
            owned->accumulated += amount;
        else
            AddNewCard(held, std::make_shared<UserCard>(UserCard{.id = id, .level = 1, .accumulated = amount}));
    }
}

void CopyDeck(Deck& held, const Deck& update)
{
    held.selectedDeckId = update.selectedDeckId;
    for (const auto& deck : update.userDecks) {
        if (!deck)
            continue;
        // Unlike cards in CopyCard, decks that the update lacks are kept.
        const auto known = std::ranges::find_if(held.userDecks, [&](const auto& own) { return own->id == deck->id; });
        if (known != held.userDecks.end())
            **known = *deck;
        else
            held.userDecks.push_back(deck);
    }
}

} // namespace Tzor::Client::Model
