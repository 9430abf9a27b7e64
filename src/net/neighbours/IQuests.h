#pragma once
// The quest logs of the player and of his guild.

#include "model/player/Achievement.h"

namespace Tzor::Client {

class IQuests
{
public:
    virtual ~IQuests() = default;

    virtual void UpdateActiveQuest(const Model::Quest& /*quest*/, bool /*isGuild*/) {}
    virtual void RefreshQuestProgress() {} // applies the active quest's progress once more

    // Tells the phone's platform how far the player is, in percent.
    virtual void ReportAchievement(const std::string& /*achievementId*/, double /*percent*/) {}
};

} // namespace Tzor::Client
