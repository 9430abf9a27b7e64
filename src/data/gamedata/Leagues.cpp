/*
 * Maps trophies, numbers and ids to rows of the league, tier and event tables. Leagues and tiers
 * both go through FindRange, which picks a row by trophy thresholds, while GetLeagueByIndex
 * compares the stored number. The functions for the signed-in player get their UserStat from the
 * ServiceLocator and pass its values on to the general look-ups. Returned pointers lead into the
 * game data that the caller passed in and must not outlive it.
 */
#include "data/gamedata/Leagues.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/RandomUtility.h"
#include "foundation/ServiceLocator.h"
#include "model/player/UserStat.h"

namespace Tzor::Client::Gamedata {

namespace {

// Null both when no provider is registered and when the provider has no player yet, so callers
// need just one test.
const Model::UserStat* Player()
{
    const auto* provider = Trevane::Services::ServiceLocator::Get<Trevane::Services::IUserStatProvider>();
    return provider ? provider->UserStat() : nullptr;
}

// The row whose range includes the trophies. A range goes from the row's threshold to that of the next row. The last
// row has no end, and also stands for trophies below the first threshold.
template <class T> const T* FindRange(const std::vector<T>& rows, int trophies)
{
    // Relies on rows in ascending order of threshold. With thresholds 0, 100 and 200, 100 trophies
    // give the second row and 199 still do. Writing i + 1 < size() also keeps an empty table from
    // wrapping around, as size() - 1 would.
    for (size_t i = 0; i + 1 < rows.size(); ++i)
        if (rows[i].trophiesForPromo <= trophies && trophies < rows[i + 1].trophiesForPromo)
            return &rows[i];
    return rows.empty() ? nullptr : &rows.back();
}

} // namespace

std::vector<std::string> GetCardUnlocks(const GamedataWrapper& gamedata, const PvpLeagueData& league)
{
    std::vector<std::string> cards;
    // Matches the league's own number exactly, so cards of earlier leagues aren't included.
    for (const CardModel& card : gamedata.cards.items)
        if (card.arenaUnlock == league.number && GetAvailableType(card) != AvailableType::HIDDEN)
            cards.push_back(card.id);
    return cards;
}

std::vector<std::string> GetAllLevelIDs(const GamedataWrapper& gamedata)
{
    // A level that several leagues share is listed once for each of them, and so has more entries
    // to be drawn from in GetRandomLevelID.
    std::vector<std::string> levels;
    for (const PvpLeagueData& league : gamedata.pvpLeaguesData.items)
        if (!league.levelId.empty())
            levels.push_back(league.levelId);
    return levels;
}

std::string GetRandomLevelID(const GamedataWrapper& gamedata)
{
    const std::vector<std::string> levels = GetAllLevelIDs(gamedata);
    // Must come before the draw, whose upper bound would be -1 for an empty list.
    if (levels.empty())
        return "sc_lvl_arena_merged";
    return levels[Trevane::RandomUtility::RandRange(0, static_cast<int>(levels.size()) - 1)];
}

const PvpLeagueData* GetLeagueByIndex(const GamedataWrapper& gamedata, int number)
{
    return FindFirst(gamedata.pvpLeaguesData, [&](const PvpLeagueData& league) { return league.number == number; });
}

std::string GetNameForLeagueNumber(const GamedataWrapper& gamedata, int number)
{
    const PvpLeagueData* league = GetLeagueByIndex(gamedata, number);
    return league ? league->locId : std::string();
}

int GetLastLeagueIndex(const GamedataWrapper& gamedata)
{
    // This is the highest number in the table, not a row position, and 0 if there are no leagues.
    return GetMaxLevel(gamedata.pvpLeaguesData, &PvpLeagueData::number);
}

const PvpLeagueData* GetLeagueByTrophies(const GamedataWrapper& gamedata, int trophies)
{
    return FindRange(gamedata.pvpLeaguesData.items, trophies);
}

const SeasonTiersData* GetTierByTrophies(const GamedataWrapper& gamedata, int trophies)
{
    const std::vector<SeasonTiersData>& tiers = gamedata.seasonTiersData.items;
    // FindRange would give the last tier for trophies below the first threshold, so that case is
    // caught here.
    return tiers.empty() || trophies < tiers.front().trophiesForPromo ? nullptr : FindRange(tiers, trophies);
}

int GetLeagueIndexForTierId(const GamedataWrapper& gamedata, std::string_view tierId)
{
    const std::vector<SeasonTiersData>& tiers = gamedata.seasonTiersData.items;
    const auto tier = std::ranges::find(tiers, tierId, &SeasonTiersData::id);
    // An empty or unknown id takes position 0, the same as the first tier.
    const auto position = tierId.empty() || tier == tiers.end() ? 0 : tier - tiers.begin();
    // If the last league is number 10, the third tier has position 2 and gets 10 + 1 + 2 = 13.
    return GetLastLeagueIndex(gamedata) + 1 + static_cast<int>(position);
}

int GetSeasonResetValue(const GamedataWrapper& gamedata, const SeasonTiersData& tier, int level)
{
    const int fromLevel8[] = {tier.resetValueLevel8,  tier.resetValueLevel9,  tier.resetValueLevel10,
                              tier.resetValueLevel11, tier.resetValueLevel12, tier.resetValueLevel13};
    // The limits must match the array above: level 10 reads index 2, which is resetValueLevel10.
    // Levels outside 8 to 13 would read past it and take the tier's general value instead, as all
    // levels do while the check is off.
    const bool byLevel = ConstantWrapper(gamedata).GetSeasonResetLevelCheck() && level >= 8 && level <= 13;
    return byLevel ? fromLevel8[level - 8] : tier.trophiesResetValue;
}

const PvpLeagueData* GetPlayerLeague(const GamedataWrapper& gamedata)
{
    const Model::UserStat* player = Player();
    // Uses the league stored with the player, whereas GetPlayerTier works the tier out from the
    // trophies.
    return player ? GetLeagueByIndex(gamedata, player->league) : nullptr;
}

const SeasonTiersData* GetPlayerTier(const GamedataWrapper& gamedata)
{
    const Model::UserStat* player = Player();
    return player ? GetTierByTrophies(gamedata, player->trophies) : nullptr;
}

std::vector<const LiveOpsEventRewardData*> GetRewardsForEventId(const GamedataWrapper& gamedata, std::string_view id)
{
    std::vector<const LiveOpsEventRewardData*> rewards;
    for (const LiveOpsEventRewardData& row : gamedata.liveOpsEventsRewards.items)
        if (row.id == id)
            rewards.push_back(&row);
    // Sorts the pointers, not the table. Rows with the same from keep their table order because
    // the sort is stable.
    std::ranges::stable_sort(rewards, {}, &LiveOpsEventRewardData::from);
    return rewards;
}

std::vector<const EventInfoData*> GetEventInfo(const GamedataWrapper& gamedata, std::string_view prefix)
{
    std::vector<const EventInfoData*> pages;
    // Pages stay in table order; an empty prefix matches all of them.
    for (const EventInfoData& page : gamedata.eventInfo.items)
        if (page.id.starts_with(prefix))
            pages.push_back(&page);
    return pages;
}

} // namespace Tzor::Client::Gamedata
