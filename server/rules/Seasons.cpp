/*
 * Numbers the seasons by calendar month and moves accounts from one to the next. No timer runs
 * here: both forms of CatchUpWithSeason compare the season stored in the accounts with the current
 * one, and call BeginSeason if they differ. That freezes the trophies of the old season, ranks
 * everyone by them, and then mails rewards, resets trophies and stores the new season for each
 * account.
 */
#include "server/rules/Seasons.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Mailbox.h"

#include <chrono>

namespace Tzor::Server {

namespace {

// The months from January 1970 to January 2017, 564 in all. Season 1 is therefore January 2017,
// and season 13 is January 2018.
constexpr int FIRST_SEASON_MONTH = (2017 - 1970) * 12;

int64_t StartOfSeason(int season)
{
    using namespace std::chrono;
    const sys_days day = year(1970) / January / 1 + months(FIRST_SEASON_MONTH + season - 1);
    return sys_seconds(day).time_since_epoch().count();
}

int CurrentSeason()
{
    // The inverse of StartOfSeason; both must use the same offset.
    return MonthOf(UtcSeconds()) - FIRST_SEASON_MONTH + 1;
}

// Expects lastSeasonTrophies and lastSeasonRank to be set already, and the account's pvpSeason
// still to be the season that ended.
void MailSeasonReward(World& world, Account& account)
{
    const auto& gamedata = world.content.Gamedata();
    const Model::UserPVP& pvp = account.pvp;
    const auto* tier = GetTierByTrophies(gamedata, pvp.lastSeasonTrophies);
    Model::Gift gift{.id = "season",
                     .subject = "ID_SEASON_GIFT_SUBJECT",
                     .from = "ID_GIFT_FROM",
                     .productId = tier ? tier->reward : fmt::format("star_chest_{}", account.stat->league),
                     .timeStamp = StartOfSeason(account.stat->pvpSeason + 1),
                     .type = "pvp_seasons",
                     .payload = Model::GiftMessagePayload{
                         .userRank = pvp.lastSeasonRank,
                         .pvpSeason = account.stat->pvpSeason,
                         .seasonTrophies = pvp.lastSeasonTrophies,
                         .highestTrophies = std::max(pvp.currentSeasonHighestTrophies, pvp.lastSeasonTrophies)}};
    // Both ends of a row's range count: a row from 11 to 20 covers ranks 11 and 20.
    for (const auto& row : gamedata.pvpSeasonRewards.items)
        if (row.level <= pvp.lastSeasonRank && pvp.lastSeasonRank <= row.levelTo)
            for (const auto& reward : row.soloRewards)
                gift.items.push_back({reward.key, GetValue(reward)});
    SendMail(world, account, std::move(gift));
}

void EndSeason(World& world, Account& account)
{
    const auto& gamedata = world.content.Gamedata();
    // The mail goes first, because it reports the season's highest trophies, which are overwritten
    // below. Players in league 0 get no mail, but the reset still applies to them.
    if (account.stat->league > 0)
        MailSeasonReward(world, account);
    Model::UserStat& stat = account.stat.Change();
    // Without a tier, or with a reset value of 0 or less, the trophies stay as they are.
    if (const auto* tier = GetTierByTrophies(gamedata, stat.trophies))
        if (const int value = GetSeasonResetValue(gamedata, *tier, stat.level); value > 0)
            stat.trophies = value;
    account.pvp.currentSeasonHighestTrophies = stat.trophies;
}

bool HasPlayedBefore(const Account& account, int season)
{
    // Season 0 marks an account that hasn't entered any season, so it has nothing to be rewarded
    // for.
    return account.stat->pvpSeason > 0 && account.stat->pvpSeason < season;
}

void BeginSeason(World& world, int season)
{
    std::vector<const Account*> ranking;
    for (const auto& [id, account] : world.accounts.All()) {
        ranking.push_back(&account);
        // All trophies are copied before anyone is ranked, since EndSeason lowers the current ones
        // later on.
        if (HasPlayedBefore(account, season))
            world.accounts.Change(id)->pvp.lastSeasonTrophies = account.stat->trophies;
    }
    std::ranges::stable_sort(ranking, std::ranges::greater(),
                             [](const Account* account) { return account->pvp.lastSeasonTrophies; });

    int rank = 0;
    for (const Account* ranked : ranking) {
        // Players without trophies get 0, meaning no rank: 300, 120 and 0 trophies give ranks 1, 2
        // and 0. Equal trophies still get different ranks, in the order of the accounts.
        const int place = ranked->pvp.lastSeasonTrophies > 0 ? ++rank : 0;
        if (ranked->stat->pvpSeason == season && ranked->pvp.lastSeasonRank == place)
            continue; // nothing to change: this function also runs for each new player
        Account& account = *world.accounts.Change(ranked->id);
        Model::UserPVP& pvp = account.pvp;
        pvp.lastSeasonRank = place;
        // bestSeasonRank is the rank in the season with the most trophies, not the best rank ever
        // held.
        if (pvp.lastSeasonTrophies > pvp.bestSeasonTrophies) {
            pvp.bestSeasonTrophies = pvp.lastSeasonTrophies;
            pvp.bestSeasonRank = pvp.lastSeasonRank;
        }
        // Must come before the new season is stored, as both this check and the mail read the old
        // number.
        if (HasPlayedBefore(account, season))
            EndSeason(world, account);
        if (account.stat->pvpSeason != season)
            account.stat.Change().pvpSeason = season;
    }
}

} // namespace

int RankByTrophies(const World& world, const Account& player)
{
    // Only players with strictly more trophies count, so equals share a rank: 300, 200, 200 and
    // 100 give 1, 2, 2 and 4.
    return 1 + static_cast<int>(std::ranges::count_if(world.accounts.All(), [&](const auto& other) {
               return other.second.stat->trophies > player.stat->trophies;
           }));
}

void CatchUpWithSeason(World& world)
{
    const int season = CurrentSeason();
    // New accounts at season 0 don't set this off; the form below enters them when it is called
    // for them.
    if (std::ranges::any_of(world.accounts.All(),
                            [&](const auto& entry) { return HasPlayedBefore(entry.second, season); }))
        BeginSeason(world, season);
}

Model::PVPSeasonInfo CatchUpWithSeason(World& world, const Account& player)
{
    const int season = CurrentSeason();
    if (player.stat->pvpSeason != season)
        BeginSeason(world, season);
    // The rank is taken after the catch-up, so it reflects trophies that have been reset.
    return {.currentSeason = season,
            .startTime = StartOfSeason(season),
            .endTime = StartOfSeason(season + 1),
            .userRank = RankByTrophies(world, player)};
}

} // namespace Tzor::Server
