// Leaderboards, computed when somebody looks.

#include "model/events/Leaderboard.h"
#include "server/Guilds.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"

namespace Tzor::Server {

namespace {

constexpr size_t ROWS = 100;

Model::UserLeaderboardResponse RankPlayers(Call& call, const std::function<bool(const Account&)>& takesPart)
{
    std::vector<Account*> ranking;
    for (auto& [id, account] : call.world.accounts.All())
        if (takesPart(account))
            ranking.push_back(&account);
    std::ranges::stable_sort(ranking, std::ranges::greater(),
                             [](const Account* account) { return account->stat->trophies; });

    Model::UserLeaderboardResponse response;
    for (size_t i = 0; i < ranking.size(); ++i) {
        const Account& account = *ranking[i];
        Model::UserLeaderboardInfo row;
        row.id = account.user->nickname.value_or("");
        row.refId = account.id;
        row.position = static_cast<int>(i + 1);
        row.trophies = account.stat->trophies;
        row.level = account.stat->level;
        row.guildId = account.stat->guildId;
        row.guildName = account.stat->guildName;
        row.guildIcon = account.stat->guildIcon;
        if (&account == call.account)
            response.user = row;
        if (i < ROWS)
            response.topLeaderboardList.push_back(row);
    }
    return response;
}

Model::GuildsLeaderboardResponse ListGuilds(Call& call, bool inHisRegion)
{
    const GuildRecord* own = FindGuild(call.world, call.Player());
    Model::GuildsLeaderboardResponse response;
    for (const Model::Guild& guild : RankGuilds(call.world)) {
        if ((inHisRegion && own && guild.region != own->guild.region) ||
            response.topGuildsLeaderboardList.size() == ROWS)
            continue;
        Model::GuildsLeaderboardInfo row;
        row.id = guild.id.value_or("");
        row.position = static_cast<int>(response.topGuildsLeaderboardList.size() + 1);
        row.trophies = std::atoi(guild.trophies->c_str());
        row.level = guild.level;
        row.guildIcon = guild.icon;
        row.totalMembers = guild.totalUsers;
        row.maxMembers = guild.maxUsers;
        row.guildName = guild.name;
        response.topGuildsLeaderboardList.push_back(row);
    }
    return response;
}

} // namespace

Reply RankAllPlayers(Call& call)
{
    return Model::UserSeasonLeaderboard{.current = RankPlayers(call, [](const Account&) { return true; })};
}

Reply RankLocalPlayers(Call& call)
{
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
