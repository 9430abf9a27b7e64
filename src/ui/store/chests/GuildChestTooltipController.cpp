/*
 * Puts the guild's experience in the tooltip's own text, then leaves the chest's contents to the
 * base class, whose Init doesn't touch that text.
 */
#include "ui/store/chests/GuildChestTooltipController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"

namespace Krel::UI {

static const Engine::ComponentClasses<GuildChestTooltipController> guildChestTooltipClasses;

void GuildChestTooltipController::Init(const std::string& chestId, const std::optional<ChestData>& data, int guildXp)
{
    SetText(Constants::INLINE_ICON_GUILD_XP + std::to_string(guildXp));
    ChestContentsTooltipController::Init(chestId, data);
}

} // namespace Krel::UI
