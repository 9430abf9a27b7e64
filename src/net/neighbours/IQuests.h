#pragma once
// The quest logs of the player and of their guild.

#include "model/player/Quest.h"

namespace Tzor::Client {

class IQuests
{
public:
    virtual ~IQuests() = default;

    virtual void UpdateActiveQuest(const Model::Quest& /*quest*/, bool /*isGuild*/) {}
    virtual bool IsClaimed(const std::string& /*questId*/) const { return false; } // as far as the player's log knows
    virtual void RefreshQuestProgress(bool /*isGuild*/) {} // marks the active quest's progress as seen by the player
};

} // namespace Tzor::Client
