// Leaderboards, computed when a client asks for them.

#include "model/events/Leaderboard.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Guilds.h"
#include "server/rules/Seasons.h"

namespace Tzor::Server {

namespace {

using Score = int (*)(const Account&);

int Trophies(const Account& account)
{
    return account.stat->trophies;
}

int LastSeasonTrophies(const Account& account)
{
    return account.pvp.lastSeasonTrophies;
}

// The number of wins with three stars, by which the rainbow road ranks players.
int FlawlessWins(const Account& account)
{
    return account.stat->totalThreeStarWins;
}

// Sorts all accounts that pass takesPart by score, highest first. The result holds the top
// BOARD_ROWS rows and, separately, the asking player's own row, which stays at its defaults if
// they don't take part.
Model::UserLeaderboardResponse RankPlayers(Call& call, const std::function<bool(const Account&)>& takesPart,
                                           Score score = Trophies)
{
    // Runs before any score is read, so that the ranking counts whatever it changes.
    CatchUpWithSeason(call.world, call.Player());
    // Holds pointers into the stored accounts, which must stay in place until the rows are made.
    std::vector<const Account*> ranking;
    for (const auto& [id, account] : call.world.accounts.All())
        if (takesPart(account))
            ranking.push_back(&account);
    // The sort is stable, so equal scores keep the order of the accounts. They don't share a rank:
    // two players with 900 trophies get positions 1 and 2.
    std::ranges::stable_sort(ranking, std::ranges::greater(), [&](const Account* account) { return score(*account); });

    Model::UserLeaderboardResponse response;
    for (size_t i = 0; i < ranking.size(); ++i) {
        const Account& account = *ranking[i];
        const auto row = MakeBoardRow(account, static_cast<int>(i + 1), score(account));
        // The loop runs past BOARD_ROWS to find this row, so a player far below the visible board
        // still learns their position.
        if (&account == call.account)
            response.user = row;
        if (i < BOARD_ROWS)
            response.topLeaderboardList.push_back(row);
    }
    return response;
}

// Leaves out players whose score is 0, who therefore get no position either.
Model::UserLeaderboardResponse RankScorers(Call& call, Score score)
{
    return RankPlayers(
        call, [score](const Account& account) { return score(account) > 0; }, score);
}

// Takes the guilds in the order of RankGuilds and numbers only those it lists, so a regional board
// also starts at 1. A player without a guild gets the guilds of all regions.
Model::GuildsLeaderboardResponse ListGuilds(Call& call, bool inOwnRegion)
{
    const GuildRecord* own = FindGuild(call.world, call.Player());
    Model::GuildsLeaderboardResponse response;
    for (const Model::Guild& guild : RankGuilds(call.world)) {
        if ((inOwnRegion && own && guild.region != own->guild.region) ||
            response.topGuildsLeaderboardList.size() == BOARD_ROWS)
            continue;
        const int position = static_cast<int>(response.topGuildsLeaderboardList.size() + 1);
        // Guild trophies are stored as text, which must be present; text that doesn't start with a
        // number counts as 0.
        const auto row = MakeBoardRow(guild, position, std::atoi(guild.trophies->c_str()));
        response.topGuildsLeaderboardList.push_back(row);
    }
    return response;
}

// Adds up the three-star wins of each guild's members, then puts these sums in place of the
// trophies on the board of all guilds.
Model::GuildsLeaderboardResponse ListRainbowGuilds(Call& call)
{
    std::map<std::string, int> scores;
    for (const auto& [id, account] : call.world.accounts.All())
        scores[account.stat->guildId] += FlawlessWins(account);
    Model::GuildsLeaderboardResponse response = ListGuilds(call, false);
    auto& rows = response.topGuildsLeaderboardList;
    for (auto& row : rows)
        row.trophies = scores[row.id];
    // The rows still have the order and positions that ListGuilds gave them by trophies, so they
    // must be ranked again by the new scores.
    RankRows(rows, &Model::GuildsLeaderboardInfo::trophies);
    return response;
}

} // namespace

// The row's id is the nickname, while refId carries the account's id.
Model::UserLeaderboardInfo MakeBoardRow(const Account& account, int position, int score)
{
    Model::UserLeaderboardInfo row;
    row.id = account.user->nickname.value_or("");
    row.refId = account.id;
    row.position = position;
    row.trophies = score;
    row.level = account.stat->level;
    row.guildId = account.stat->guildId;
    row.guildName = account.stat->guildName;
    row.guildIcon = account.stat->guildIcon;
    return row;
}

Model::GuildsLeaderboardInfo MakeBoardRow(const Model::Guild& guild, int position, int score)
{
    Model::GuildsLeaderboardInfo row;
    row.id = guild.id.value_or("");
    row.position = position;
    row.trophies = score;
    row.level = guild.level;
    row.guildIcon = guild.icon;
    row.totalMembers = guild.totalUsers;
    row.maxMembers = guild.maxUsers;
    row.guildName = guild.name;
    return row;
}

Reply RankAllPlayers(Call& call)
{
    Model::UserSeasonLeaderboard boards{RankPlayers(call, [](const Account&) { return true; }),
                                        RankScorers(call, LastSeasonTrophies)};
    auto& podium = boards.previous.topLeaderboardList;
    // Taking the smaller size matters, as resizing a shorter list to 3 would pad it with empty
    // rows.
    podium.resize(std::min<size_t>(podium.size(), 3));
    return boards;
}

Reply RankPreviousSeason(Call& call)
{
    return RankScorers(call, LastSeasonTrophies);
}

Reply RankRainbowPlayers(Call& call)
{
    return RankScorers(call, FlawlessWins);
}

Reply RankRainbowGuilds(Call& call)
{
    return ListRainbowGuilds(call);
}

// The ranks of the player and of their guild; 0 for one that isn't on the board.
Reply GetRainbowPositions(Call& call)
{
    const auto guilds = ListRainbowGuilds(call).topGuildsLeaderboardList;
    const auto own = std::ranges::find(guilds, call.Player().stat->guildId, &Model::GuildsLeaderboardInfo::id);
    return Model::RainbowRoadLeaderboardPositions{
        {.user = RankScorers(call, FlawlessWins).user.position, .guild = own == guilds.end() ? 0 : own->position}};
}

Reply GetSeason(Call& call)
{
    return Model::GetPVPSeasonInfoResponse{CatchUpWithSeason(call.world, call.Player())};
}

Reply RankLocalPlayers(Call& call)
{
    // The asking player matches their own country, so their own row is filled as well.
    return RankPlayers(call, [&](const Account& other) { return other.user->country == call.Player().user->country; });
}

// This server has no social network, so all players who have linked an account count as friends.
Reply RankFriends(Call& call)
{
    return RankPlayers(call, [](const Account& other) { return other.user->facebook.has_value(); }).topLeaderboardList;
}

Reply RankAllGuilds(Call& call)
{
    return ListGuilds(call, false);
}

Reply RankLocalGuilds(Call& call)
{
    return ListGuilds(call, true);
}

} // namespace Tzor::Server
