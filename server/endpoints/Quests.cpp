// Quests and achievements, and their rewards.

#include "server/rules/Quests.h"
#include "model/player/Quest.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"

namespace Tzor::Server {

// Lists achievements and pays out finished ones, leaving the rules to ClaimQuest and
// ListAchievements.
Reply GetAchievements(Call& call)
{
    return ListAchievements(call.world, call.Player());
}

Reply ClaimAchievement(Call& call)
{
    const auto drops = ClaimQuest(call.world, call.Player(), call.Text("a_id"));
    if (!drops)
        return Refuse();
    // The list is built after the claim, so it shows the state that the claim left behind.
    return Model::ClaimQuestResponse{Model::ProductDropWrapper{.drops = drops},
                                     ListAchievements(call.world, call.Player())};
}

} // namespace Tzor::Server
