#pragma once
// Tells which badge an achievement has, and reports the player's achievements to the phone's platform.

#include "model/player/Notification.h"

#include <string>

namespace Tzor::Client {

class IAchievements
{
public:
    virtual ~IAchievements() = default;

    // DAILY_QUESTS, STORY_QUESTS or GUILD_QUEST; NONE for an unknown achievement.
    virtual Events::NotificationType BadgeOf(const std::string& /*achievementId*/) const { return {}; }

    // Tells the platform how much of an achievement the player has done.
    virtual void UpdateAchievement(const std::string& /*achievementId*/, double /*percent*/) {}
};

} // namespace Tzor::Client
