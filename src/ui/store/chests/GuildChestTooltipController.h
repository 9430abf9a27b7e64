#pragma once
// The contents of the chest for a guild's quest, below the experience that the guild gains for the quest.

#include "ui/store/chests/ChestTooltips.h"

namespace Krel::UI {

class GuildChestTooltipController : public ChestContentsTooltipController
{
public:
    static constexpr char TEMPLATE[] = "Krel/Tooltips/GuildQuestRewardTooltip";

    void Init(const std::string& chestId, const std::optional<ChestData>& data, int guildXp);
};

} // namespace Krel::UI
