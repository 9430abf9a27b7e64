/*
 * Judges whether a player's deck follows the rules, and builds one from the cards the player has.
 * IsPlayable checks a deck as it stands, while MakeDeck sorts wanted and owned cards into slots in
 * a single pass. Both look for a card in the account and in the game data, so an id that either
 * one lacks doesn't count.
 */
#include "server/rules/Decks.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/TableLookup.h"
#include "server/rules/Rewards.h"
#include "simulation/match/AICardLoadout.h"

#include <set>

namespace Tzor::Server {

using Client::Gamedata::CardModel;
using Client::Gamedata::FindByPK;
using Client::Gamedata::GamedataWrapper;
using GameplayCommon::CardTypes;
using Simulation::AICardLoadout;

namespace {

// The least number of cards in the player's decks. A card with a release date doesn't count, since the client fills up
// decks with it only from that date on.
size_t DeckSize(const Account& account, const GamedataWrapper& gamedata)
{
    const auto isForDecks = [&](const auto& owned) {
        const CardModel* card = owned ? FindByPK(gamedata.cards, owned->id) : nullptr;
        return card && IsDeckCard(*card) && GetAvailableType(*card) == Client::Gamedata::AvailableType::AVAILABLE;
    };
    // With 12 such cards the least is 8, and with 5 it is 5.
    return std::min<size_t>(AICardLoadout::MAX_CARD_COUNT, std::ranges::count_if(account.cards->userCards, isForDecks));
}

} // namespace

bool IsPlayable(const Account& account, const GamedataWrapper& gamedata, const Model::UserDeck& deck)
{
    constexpr size_t MAX_TOWERS = 3;
    constexpr size_t MAX_ABILITIES = 4;
    // An empty list passes, so a deck without abilities is fine. Too many ids fail before any is
    // looked up.
    const auto belongs = [&](const std::vector<std::string>& ids, size_t most, auto condition) {
        return ids.size() <= most && std::ranges::all_of(ids, [&](const std::string& id) {
                   const CardModel* model = FindByPK(gamedata.cards, id);
                   return model && FindCard(account, id) && condition(model->cardType);
               });
    };
    const auto isDistinct = [](const std::vector<std::string>& ids) {
        return std::set(ids.begin(), ids.end()).size() == ids.size();
    };
    // Towers may be missing altogether. Otherwise the king comes first and once: king, a, a
    // passes, while a, king fails.
    const bool hasOneKing =
        deck.towers.empty() || (deck.towers.front() == KING_TOWER && std::ranges::count(deck.towers, KING_TOWER) == 1);
    return deck.cards.size() >= DeckSize(account, gamedata) && isDistinct(deck.cards) && isDistinct(deck.abilities) &&
           hasOneKing &&
           belongs(deck.cards, AICardLoadout::MAX_CARD_COUNT,
                   [](CardTypes type) { return type != CardTypes::TOWER && type != CardTypes::SPECIAL; }) &&
           belongs(deck.towers, MAX_TOWERS, [](CardTypes type) { return type == CardTypes::TOWER; }) &&
           belongs(deck.abilities, MAX_ABILITIES, [](CardTypes type) { return type == CardTypes::SPECIAL; });
}

Model::UserDeck MakeDeck(const Account& account, const GamedataWrapper& gamedata, const Model::UserDeck& wanted)
{
    // The order of ids is the order of preference: the collection comes last and fills only what
    // the wanted cards leave free. If 6 cards are wanted and one isn't owned, 5 go in and the
    // collection gives up to 3 more.
    std::vector<std::string> ids = wanted.cards;
    ids.insert(ids.end(), wanted.abilities.begin(), wanted.abilities.end());
    ids.insert(ids.end(), wanted.towers.begin(), wanted.towers.end());
    for (const auto& card : account.cards->userCards)
        if (card)
            ids.push_back(card->id);

    Model::UserDeck deck{.id = wanted.id, .name = wanted.name};
    std::string arenaTower;
    for (const std::string& id : ids) {
        const CardModel* model = FindCard(account, id) ? FindByPK(gamedata.cards, id) : nullptr;
        if (!model)
            continue;
        if (IsDeckCard(*model) && deck.cards.size() < AICardLoadout::MAX_CARD_COUNT &&
            std::ranges::find(deck.cards, id) == deck.cards.end())
            deck.cards.push_back(id);
        else if (model->cardType == CardTypes::SPECIAL && deck.abilities.empty())
            deck.abilities.push_back(id);
        else if (model->cardType == CardTypes::TOWER && id != KING_TOWER && arenaTower.empty())
            arenaTower = id;
    }
    // The arena tower stands twice, which IsPlayable allows because it looks for duplicates among
    // cards and abilities only. A king among the wanted towers was passed over above, since it is
    // added here.
    deck.towers = {KING_TOWER, arenaTower, arenaTower};
    return deck;
}

} // namespace Tzor::Server
