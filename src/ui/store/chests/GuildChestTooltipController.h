#pragma once
// What the chest of a guild's quest holds, under the experience that the guild gains with it.

#include "ui/store/chests/ChestTooltips.h"

namespace Krel::UI {

class GuildChestTooltipController : public ChestContentsTooltipController
{
public:
    static constexpr char TEMPLATE[] = "Krel/Tooltips/GuildQuestRewardTooltip";

    void Init(const std::string& chestId, const std::optional<ChestData>& data, int guildXp);
};

} // namespace Krel::UI
