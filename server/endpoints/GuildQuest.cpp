// The quest of a guild's members: to destroy towers together. It starts again each week.

#include "data/gamedata/TableLookup.h"
#include "model/player/Quest.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Guilds.h"
#include "server/rules/Quests.h"

namespace Tzor::Server {

namespace {

// Without a guild or a quest, the response is empty rather than a refusal. Otherwise it holds one
// weekly group with one quest, judged for this player.
Model::AchievementsQuestsResponse ListGuildQuest(const Call& call)
{
    const GuildRecord* record = FindGuild(call.world, call.Player());
    const auto* quest = FindGuildQuest(call.world);
    if (!record || !quest)
        return {};
    return {.quests = {{Model::QuestType::WEEKLY,
                        EndOfThisWeek(),
                        {JudgeGuildQuest(call.world, *record, call.Player(), *quest)}}}};
}

} // namespace

Reply GetGuildQuest(Call& call)
{
    return ListGuildQuest(call);
}

Reply ClaimGuildQuest(Call& call)
{
    Account& player = call.Player();
    GuildRecord* record = FindGuild(call.world, player);
    const auto* quest = FindGuildQuest(call.world);
    // The client names the quest that it claims, so a claim for a quest that is no longer the
    // present one is refused.
    if (!record || !quest || quest->id != call.Text("a_id"))
        return Refuse();
    if (const auto state = JudgeGuildQuest(call.world, *record, player, *quest); !state.completed || state.claimed)
        return Refuse();

    // Counted before the reply is built, since ListGuildQuest judges the quest again and has to
    // see the claim.
    player.guildQuestClaims.Add();
    const Model::ProductDropWrapper rewards{.drops = GiveQuestRewards(call.world, player, *quest)};
    CountGuildClaims(call.world, *record, *quest, CurrentWeek(), 1);
    return Model::ClaimQuestResponse{rewards, ListGuildQuest(call)};
}

// Ranks only the members who have contributed. The client appends the others with 0 (QuestLeaderboardController).
Reply RankGuildQuest(Call& call)
{
    const GuildRecord* record = FindGuild(call.world, call.Text("guildId"));
    if (!record)
        return Refuse(404);
    auto rows = ListMembers(call.world, *record);
    // Removed before ranking, so that members without a score take up no positions. With scores 5,
    // 0 and 3, only 5 and 3 are ranked.
    std::erase_if(rows, [](const Model::GuildLeaderboard& row) { return row.score == 0; });
    RankRows(rows, &Model::GuildLeaderboard::score);
    return Model::GuildLeaderboardResponse{rows};
}

} // namespace Tzor::Server
