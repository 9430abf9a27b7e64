/*
 * Turns a new account into one that has finished the tutorial, owns a broad set of cards and can
 * be tried out at once. MakeVeteran sets fixed numbers, has GrantAllCards fill the collection and
 * ends with CompleteTutorial, which also works alone. GiveSomeChests picks chests by the account's
 * current league, so it belongs after the league is set.
 */
#include "server/sample/Veteran.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "model/gamedata/GamedataWrapper.h"
#include "server/rules/Rewards.h"

#include <fmt/format.h>

#include <set>

namespace Tzor::Server {

using namespace Client;

namespace {

// Levels and duplicates vary, so that some cards can be upgraded and some can't.
void GrantAllCards(Model::Card& cards, const Gamedata::GamedataWrapper& gamedata)
{
    int count = 0;
    for (const Gamedata::CardModel& model : gamedata.cards.items) {
        if (model.cardType == GameplayCommon::CardTypes::SPANWED)
            continue;
        auto owned = std::ranges::find_if(cards.userCards, [&](const auto& card) { return card->id == model.id; });
        // A card that isn't available is skipped only if the player doesn't own it yet.
        if (owned == cards.userCards.end() && Gamedata::GetAvailableType(model) != Gamedata::AvailableType::AVAILABLE)
            continue;
        if (owned == cards.userCards.end())
            owned = cards.userCards.insert(owned, std::make_shared<Model::UserCard>(Model::UserCard{.id = model.id}));

        const auto needed = [&](int level) {
            return Gamedata::RequiredDuplicatesForLevel(gamedata.cardLevelRequirements, level, model.rarity);
        };
        Model::UserCard& card = **owned;
        card.level = 3 + ++count % 3;
        // Goes down until the next level asks for copies, or to level 1.
        while (card.level > 1 && needed(card.level + 1) <= 0)
            --card.level;
        // The share of the needed copies follows `count`: 2/4, 3/4, 4/4, 1/4 and so on. If 20 are
        // needed, the first card gets 10 and the third all 20, enough for its upgrade.
        card.accumulated = std::max(0, needed(card.level + 1)) * (1 + count % 4) / 4;
        if (model.cardType == GameplayCommon::CardTypes::TOWER) // towers grow with the player, not by copies
            card = {.id = card.id, .level = 1};
    }
}

} // namespace

void CompleteTutorial(Account& account, const Gamedata::GamedataWrapper& gamedata)
{
    // If several steps share an id, the set keeps it once.
    std::set<std::string> sequences;
    for (const auto& step : gamedata.fte.items)
        sequences.insert(step.id);
    account.settings.fte.emplace(sequences.begin(), sequences.end());
    Model::UserStat& stat = account.stat.Change();
    // Can only raise the wins, so the 64 from MakeVeteran stay unless there are more tutorial
    // battles than that.
    stat.totalWins = std::max(stat.totalWins, static_cast<int>(gamedata.fteBattles.items.size()));
}

void MakeVeteran(Account& account, const Gamedata::GamedataWrapper& gamedata)
{
    account.user.Change().requireConsent = false;

    Model::UserStat& stat = account.stat.Change();
    stat.level = 6;
    stat.xp = 124;
    stat.softCurrency = 24800;
    stat.premiumCurrency = 1350;
    stat.prismCurrency = 900;
    stat.totalWins = 64;
    stat.totalThreeStarWins = 21;
    stat.trophies = 860;
    account.pvp.highestTrophies = account.pvp.currentSeasonHighestTrophies = stat.trophies;
    if (const auto* league = Gamedata::GetLeagueByTrophies(gamedata, stat.trophies))
        stat.league = league->number;
    // The highest league becomes the top one in the game data, although the current league fits
    // the trophies.
    for (const auto& league : gamedata.pvpLeaguesData.items)
        stat.highestLeague = std::max(stat.highestLeague, league.number);

    for (const auto& row : gamedata.achievements.items)
        account.claimedAchievements.push_back(row.id); // so that none is left to claim
    // at() throws if there is no deck with a card, so the account must already have one.
    account.cardPlays[account.deck->userDecks.at(0)->cards.at(0)] = stat.totalWins;
    GrantAllCards(account.cards.Change(), gamedata);
    CompleteTutorial(account, gamedata);
}

void GiveSomeChests(Account& account, const Gamedata::GamedataWrapper& gamedata)
{
    const std::string prefix = Gamedata::ConstantWrapper(gamedata).GetPVPChestRecipePrefix();
    for (const char* kind : {"bark", "amber", "moon"})
        Give(account, gamedata, fmt::format("{}{}_{}", prefix, kind, account.stat->league), 1, Told::BY_SERVER);
}

} // namespace Tzor::Server
