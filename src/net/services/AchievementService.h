#pragma once
// The quests of the player and of their guild: lists and claims them, and hears the pushes about them.

#include "model/player/Quest.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class AchievementService : public Service
{
public:
    using Service::Service;

    void OnStart() override;

    void GetAchievements(bool isGuild, Answer<Model::AchievementsQuestsResponse> callback);
    void ClaimAchievement(const std::string& achievementId, bool isGuild, Answer<Model::ClaimQuestResponse> callback);
};

// Stores a badge for each completed achievement. Needed only for achievements that didn't come by push, since a push
// adds its badges itself.
void UpdateAchievementNotifications(const std::vector<Model::Achievement>& achievements);

} // namespace Tzor::Client
