#pragma once
// The tooltip for the reward of a guild's quest: the experience for the guild, and below it the contents of the chest.

#include "ui/store/chests/ChestTooltips.h"

namespace Krel::UI {

class GuildChestTooltipController : public ChestContentsTooltipController
{
public:
    static constexpr char TEMPLATE[] = "Krel/Tooltips/GuildQuestRewardTooltip";

    void Init(const std::string& chestId, const std::optional<ChestData>& data, int guildXp);
};

} // namespace Krel::UI
