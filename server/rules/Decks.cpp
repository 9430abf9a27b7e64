#include "server/rules/Decks.h"

#include "data/gamedata/TableLookup.h"
#include "server/rules/Rewards.h"
#include "simulation/match/AICardLoadout.h"

#include <set>

namespace Tzor::Server {

using GameplayCommon::CardTypes;

bool IsPlayable(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const Model::UserDeck& deck)
{
    constexpr size_t MAX_TOWERS = 3;
    constexpr size_t MAX_ABILITIES = 4;
    const auto belongs = [&](const std::vector<std::string>& ids, size_t most, auto condition) {
        return ids.size() <= most && std::ranges::all_of(ids, [&](const std::string& id) {
                   const auto* model = Client::Gamedata::FindByPK(gamedata.cards, id);
                   return model && FindCard(account, id) && condition(model->cardType);
               });
    };
    const auto isDistinct = [](const std::vector<std::string>& ids) {
        return std::set(ids.begin(), ids.end()).size() == ids.size();
    };
    const bool hasOneKing =
        deck.towers.empty() || (deck.towers.front() == KING_TOWER && std::ranges::count(deck.towers, KING_TOWER) == 1);
    return isDistinct(deck.cards) && isDistinct(deck.abilities) && hasOneKing &&
           belongs(deck.cards, Simulation::AICardLoadout::MAX_CARD_COUNT,
                   [](CardTypes type) { return type != CardTypes::TOWER && type != CardTypes::SPECIAL; }) &&
           belongs(deck.towers, MAX_TOWERS, [](CardTypes type) { return type == CardTypes::TOWER; }) &&
           belongs(deck.abilities, MAX_ABILITIES, [](CardTypes type) { return type == CardTypes::SPECIAL; });
}

} // namespace Tzor::Server
