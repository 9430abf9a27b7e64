#pragma once
// Knows the badge of each achievement, and reports the player's progress to the phone's game platform. Made once at
// start-up; main thread only.

#include "net/neighbours/IAchievements.h"

#include <functional>

namespace Krel {

class AchievementsManager : public Tzor::Client::IAchievements
{
public:
    AchievementsManager();
    ~AchievementsManager() override;
    AchievementsManager(const AchievementsManager&) = delete;

    Tzor::Events::NotificationType BadgeOf(const std::string& achievementId) const override;

    // Does nothing for an achievement that the platform doesn't have.
    void UpdateAchievement(const std::string& achievementId, double percent) override;

    // Loads the platform's achievements. Answers false if the player isn't signed in there.
    void LoadAchievements(std::function<void(bool loaded)> callback) const;
};

} // namespace Krel
