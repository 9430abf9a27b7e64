#include "server/matches/RivalDecks.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Tables.h"
#include "server/Chance.h"
#include "server/records/Account.h"

namespace Tzor::Server {

using Client::Gamedata::FindByPK;
using Client::Gamedata::GamedataWrapper;
using Client::Gamedata::PvpDecksData;

static bool WasMetLately(const PvpDecksData& deck, const Account& player, size_t battles)
{
    const auto wasMetIn = [&](const auto& match) {
        return std::ranges::all_of(deck.cards, [&](const std::string& id) {
            return std::ranges::any_of(match.opponentCards, [&](const auto& card) { return card && card->id == id; });
        });
    };
    const auto first = player.matches.begin();
    return std::any_of(first, first + std::min(battles, player.matches.size()), wasMetIn);
}

const PvpDecksData* DrawRivalDeck(const GamedataWrapper& gamedata, const Account& player)
{
    if (const auto* lesson = FindByPK(gamedata.fteBattles, player.stat->totalWins + 1))
        return FindByPK(gamedata.pvpDecksData, lesson->deckId);

    std::vector<const PvpDecksData*> decks;
    for (const PvpDecksData& deck : gamedata.pvpDecksData.items) {
        if (deck.leagueRequired > player.stat->league)
            continue;
        if (!decks.empty() && deck.leagueRequired > decks.front()->leagueRequired)
            decks.clear();
        if (decks.empty() || deck.leagueRequired == decks.front()->leagueRequired)
            decks.push_back(&deck);
    }
    const size_t battles = decks.size() * 2 / 3;
    std::erase_if(decks, [&](const PvpDecksData* deck) { return WasMetLately(*deck, player, battles); });
    return decks.empty() ? nullptr : decks[RandomBetween(0, static_cast<int>(decks.size()) - 1)];
}

// The rarer cards are some levels behind.
Client::Model::UserCards DealRivalCards(const GamedataWrapper& gamedata, const std::vector<std::string>& cardIds,
                                        int trophies)
{
    constexpr int TROPHIES_FOR_A_LEVEL = 400;
    constexpr int LEAD = 150; // in trophies, by which the bot's cards may be ahead or behind
    const int level = 1 + std::max(trophies + RandomBetween(-LEAD, LEAD), 0) / TROPHIES_FOR_A_LEVEL;
    Client::Model::UserCards cards;
    for (const std::string& id : cardIds) {
        const auto* model = FindByPK(gamedata.cards, id);
        const int rarity = model ? model->rarity : 0;
        const int highest = Client::Gamedata::MaxLevelForRarity(gamedata.cardLevelRequirements, rarity);
        cards.push_back(std::make_shared<Client::Model::UserCard>(
            Client::Model::UserCard{id, std::clamp(level - 2 * rarity, 1, std::max(highest, 1))}));
    }
    return cards;
}

} // namespace Tzor::Server
