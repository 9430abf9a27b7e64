/*
 * Builds a bot opponent from three independent choices: a sample account to pose as, a ready-made
 * deck, and levels for a list of card ids. The first two read the player's match history from its
 * front, so that recent opponents and decks are put off. Nothing here changes the world or the
 * player; chance enters through `RandomBetween`, whose upper bound is inclusive.
 */
#include "server/matches/BotOpponents.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/TableLookup.h"
#include "server/Chance.h"
#include "server/World.h"

namespace Tzor::Server {

using Client::Gamedata::FindByPK;
using Client::Gamedata::GamedataWrapper;
using Client::Gamedata::PvpDecksData;

const Account* FindRival(const World& world, const Account& player)
{
    constexpr int RIVALS = 10; // how many rivals to draw from, and how many battles pass before a rival returns
    constexpr int BATTLES_BETWEEN_GUILDMATES = 3;
    std::vector<const Account*> rivals;
    for (const auto& [id, account] : world.accounts.All())
        if (account.sampleWinsPerWeek > 0 &&
            (account.stat->guildId.empty() || account.stat->guildId != player.stat->guildId))
            rivals.push_back(&account);
    if (rivals.empty())
        return nullptr;
    // Looks at no more matches than the history holds, so a new player has met nobody.
    const auto wasMet = [latest = player.matches.begin(), &player](size_t battles, const auto& isSame) {
        return std::any_of(latest, latest + std::min(battles, player.matches.size()), isSame);
    };
    std::ranges::sort(rivals, {}, [&](const Account* rival) {
        const Model::UserStat& stat = *rival->stat;
        const bool hasJustFought =
            wasMet(RIVALS, [&](const Model::MatchInfo& match) { return match.opponentName == rival->user->nickname; });
        const bool isGuildmate = !stat.guildId.empty() && wasMet(BATTLES_BETWEEN_GUILDMATES, [&](const auto& match) {
            return match.opponentGuildName == stat.guildName;
        });
        // Tuples compare from left to right and false sorts before true, so closeness in trophies
        // only decides between rivals with equal flags. The id settles ties.
        return std::tuple(hasJustFought, isGuildmate, std::abs(stat.trophies - player.stat->trophies), rival->id);
    });
    return rivals[RandomBetween(0, std::min<int>(std::ssize(rivals), RIVALS) - 1)];
}

// A match counts if its opponent held the whole deck, even among further cards.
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
    // Without a win the player gets lesson 1. A loss leaves `totalWins` as it was, so the same
    // lesson comes again.
    if (const auto* lesson = FindByPK(gamedata.fteBattles, player.stat->totalWins + 1))
        return FindByPK(gamedata.pvpDecksData, lesson->deckId);

    std::vector<const PvpDecksData*> decks;
    for (const PvpDecksData& deck : gamedata.pvpDecksData.items) {
        if (deck.leagueRequired > player.stat->league)
            continue;
        // Keeps only the highest requirement that the player meets: in league 5, requirements 1,
        // 3, 3 and 6 leave the two decks with 3.
        if (!decks.empty() && deck.leagueRequired > decks.front()->leagueRequired)
            decks.clear();
        if (decks.empty() || deck.leagueRequired == decks.front()->leagueRequired)
            decks.push_back(&deck);
    }
    // Nine decks bar those of the last six matches; a single deck gives 0 and is never barred.
    const size_t battles = decks.size() * 2 / 3;
    std::erase_if(decks, [&](const PvpDecksData* deck) { return WasMetLately(*deck, player, battles); });
    return decks.empty() ? nullptr : decks[RandomBetween(0, static_cast<int>(decks.size()) - 1)];
}

// Rarer cards get lower levels.
Model::UserCards DealRivalCards(const GamedataWrapper& gamedata, const std::vector<std::string>& cardIds, int trophies)
{
    constexpr int TROPHIES_FOR_A_LEVEL = 400;
    constexpr int LEAD = 150; // how many trophies the bot's cards may be ahead or behind
    // One roll serves all the cards. With 1100 trophies it yields 950 to 1250, hence level 3 or 4;
    // a card of rarity 1 then gets 1 or 2.
    const int level = 1 + std::max(trophies + RandomBetween(-LEAD, LEAD), 0) / TROPHIES_FOR_A_LEVEL;
    Model::UserCards cards;
    for (const std::string& id : cardIds) {
        const auto* model = FindByPK(gamedata.cards, id);
        const int rarity = model ? model->rarity : 0;
        const int highest = Client::Gamedata::MaxLevelForRarity(gamedata.cardLevelRequirements, rarity);
        // `std::clamp` needs an upper bound no lower than 1, hence the inner `max`. An unknown id
        // stays in the list, with rarity 0.
        cards.push_back(std::make_shared<Model::UserCard>(
            Model::UserCard{id, std::clamp(level - 2 * rarity, 1, std::max(highest, 1))}));
    }
    return cards;
}

} // namespace Tzor::Server
