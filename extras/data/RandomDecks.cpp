/*
 * Draws random ids from the card manager's lists and wraps them in new UserCard objects. Cards get
 * a random level from 1 to 3, while towers and abilities take the player's level.
 */
#include "extras/data/RandomDecks.h"

#include "foundation/RandomUtility.h"
#include "simulation/match/AICardLoadout.h"

namespace Krel {

using Tzor::Simulation::AICardLoadout;
namespace RandomUtility = Tzor::Trevane::RandomUtility;

static std::shared_ptr<UserCard> DrawCard(const std::vector<std::string>& ids, int level)
{
    // An empty list makes last -1. The card then gets an empty id, and no index is drawn.
    const int last = static_cast<int>(ids.size()) - 1;
    return std::make_shared<UserCard>(
        UserCard{.id = last < 0 ? "" : ids[RandomUtility::RandRange(0, last)], .level = level});
}

UserCards GetRandomCardsForDeck(const CardManager& cards)
{
    std::vector<std::string> ids = cards.GetAllCardsAvailable();
    UserCards drawn;
    // Removing each drawn id keeps the cards distinct. If the ids run out first, the deck stays
    // smaller than MAX_CARD_COUNT.
    while (!ids.empty() && drawn.size() < AICardLoadout::MAX_CARD_COUNT) {
        drawn.push_back(DrawCard(ids, RandomUtility::RandRange(1, 3)));
        std::erase(ids, drawn.back()->id);
    }
    return drawn;
}

UserCards GetRandomTowersForDeck(const CardManager& cards, int playerLevel)
{
    return {std::make_shared<UserCard>(UserCard{.id = "card_tower_king", .level = playerLevel}),
            DrawCard(cards.GetAllTowersAvailable(), playerLevel)};
}

UserCards GetRandomAbilitiesForDeck(const CardManager& cards, int playerLevel)
{
    return {DrawCard(cards.GetAllAbilitiesAvailable(), playerLevel)};
}

} // namespace Krel
