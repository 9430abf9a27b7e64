/*
 * Keeps quest logs, badges and quest events in step with what the server says. OnStart subscribes
 * the two push handlers, while GetAchievements and ClaimAchievement handle replies. A log from
 * either way goes through UpdateActiveQuest, which decides anew which quest has badges. The badges
 * and logs themselves are held by the neighbours, not here.
 */
#include "net/services/AchievementService.h"

#include "engine/Log.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IAchievements.h"
#include "net/neighbours/IBadges.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IQuests.h"
#include "net/requests/Endpoints.h"
#include "net/services/Drops.h"

namespace Tzor::Client {

namespace {

using Events::NotificationType;

// A guild's quest gets no badges: badges lead to the battle page, but the guild's quest is on the guild's page.
void AddBadges(const std::string& achievementId)
{
    const NotificationType badge = Neighbour<IAchievements>().BadgeOf(achievementId);
    if (badge == NotificationType::NONE) {
        Engine::LogWarning("no achievement {}", achievementId);
        return;
    }
    if (badge == NotificationType::GUILD_QUEST)
        return;
    // The badge is stored under the general type as well as its own: a daily quest gets QUESTS and
    // DAILY_QUESTS. RemoveBadges must therefore clear both.
    for (const NotificationType type : {NotificationType::QUESTS, badge})
        Neighbour<IBadges>().StoreNewNotification(type, achievementId, nullptr);
}

// Tries all three types instead of asking BadgeOf, so it also works for an id that has no badge or
// is unknown.
void RemoveBadges(const std::string& achievementId)
{
    for (const NotificationType type :
         {NotificationType::QUESTS, NotificationType::DAILY_QUESTS, NotificationType::STORY_QUESTS})
        Neighbour<IBadges>().RemoveNotification(type, achievementId);
}

// In each quest log, the player sees the first quest that isn't claimed. Only that quest has badges, and only while its
// reward waits.
void UpdateActiveQuest(const Model::AchievementsQuestsResponse& response, bool isGuild)
{
    if (response.quests.empty())
        return;
    const Model::Quest& log = response.quests.front();
    Neighbour<IQuests>().UpdateActiveQuest(log, isGuild);
    // Finds the first quest whose claimed is false. With the quests claimed, completed, completed,
    // the second gets badges and the third loses any it had. If the second weren't completed, none
    // would have badges. If all are claimed, active is the end, and the loop only removes.
    const auto active = std::ranges::find(log.achievements, false, &Model::Achievement::claimed);
    for (auto quest = log.achievements.begin(); quest != log.achievements.end(); ++quest)
        if (quest == active && quest->completed)
            AddBadges(quest->id);
        else
            RemoveBadges(quest->id);
}

// Doesn't know the order of the log, so a quest that isn't the active one may get badges here. The
// next UpdateActiveQuest whose log holds that quest removes them.
void OnAchievementReceived(const AchievementsWrapper& received)
{
    if (received.items.empty())
        return;
    for (const Model::AchievementReceived& achievement : received.items) {
        Neighbour<IAchievements>().UpdateAchievement(achievement.id, 100);
        if (!Neighbour<IQuests>().IsClaimed(achievement.id)) // the server repeats a lost push, which may then be late
            AddBadges(achievement.id);
    }
    // Sent once per push, after the loop, so that listeners find the progress and badges of all
    // its achievements stored.
    Trevane::GameEventsManager::Instance().BroadcastMessage(Trevane::GameEventsConstants::QUEST_RECEIVED);
}

void OnAchievementUpdate(const Model::AchievementsQuestsResponse& update)
{
    if (update.quests.empty())
        return;
    // This push is always taken as the player's own log, never as the guild's.
    UpdateActiveQuest(update, false);
    Trevane::GameEventsManager::Instance().BroadcastMessage(Trevane::GameEventsConstants::QUEST_UPDATED);
}

} // namespace

void AchievementService::OnStart()
{
    Listen<AchievementsWrapper>("achievementReceived", OnAchievementReceived);
    Listen<Model::AchievementsQuestsResponse>("achievementUpdate", OnAchievementUpdate);
}

// The callback is called without a check, so callers must pass one.
void AchievementService::GetAchievements(bool isGuild, Answer<Model::AchievementsQuestsResponse> callback)
{
    Members body;
    if (const Model::UserStat* stat = ClientManager::Instance().UserStat(); isGuild && stat)
        body["guildId"] = stat->guildId;
    Send(isGuild ? Endpoints::GUILD_ACHIEVEMENTS : Endpoints::ACHIEVEMENTS, body,
         [isGuild, callback = std::move(callback)](const Error& error,
                                                   const Model::AchievementsQuestsResponse& response) {
             // Runs before the callback, which can thus rely on the new log. A reply without a
             // result gives an empty response, and the old log and badges stay.
             UpdateActiveQuest(response, isGuild);
             callback(error, response);
         });
}

void AchievementService::ClaimAchievement(const std::string& achievementId, bool isGuild,
                                          Answer<Model::ClaimQuestResponse> callback)
{
    // Must come before Send: the reply's envelope changes the cards before the handler runs, when
    // the earlier ids could no longer be taken.
    Neighbour<ICards>().StorePreviousCardIds();
    Send(isGuild ? Endpoints::CLAIM_GUILD_ACHIEVEMENT : Endpoints::CLAIM_ACHIEVEMENT, {achievementId},
         [=, this, callback = std::move(callback)](const Error& error, const Model::ClaimQuestResponse& response) {
             // Comes first so that the drops count on both ways out. When the log is fetched
             // again, the callback waits for it but still gets the claim's response, without an
             // error even if the fetch failed, since the claim itself succeeded.
             if (response.rewards && response.rewards->drops)
                 UpdateClientWithDrops(*response.rewards->drops);
             // Without the new log, the claimed quest would stay on the screen, and no other could be claimed.
             if (!error && (!response.achievements || response.achievements->quests.empty()))
                 return GetAchievements(isGuild, [=](const Error&, const auto&) { callback({}, response); });
             if (response.achievements)
                 UpdateActiveQuest(*response.achievements, isGuild);
             callback(error, response);
         });
}

// Looks only at completed, not at claimed or the order, so several quests of one list can get
// badges.
void UpdateAchievementNotifications(const std::vector<Model::Achievement>& achievements)
{
    for (const Model::Achievement& achievement : achievements)
        if (achievement.completed)
            AddBadges(achievement.id);
}

} // namespace Tzor::Client
