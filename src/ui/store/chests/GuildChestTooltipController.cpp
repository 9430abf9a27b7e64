#include "ui/store/chests/GuildChestTooltipController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Culture.h"

namespace Krel::UI {

static const Engine::ComponentClasses<GuildChestTooltipController> guildChestTooltipClasses;

void GuildChestTooltipController::Init(const std::string& chestId, const std::optional<ChestData>& data, int guildXp)
{
    SetText(Constants::INLINE_ICON_GUILD_XP + Tzor::Trevane::FormatNumber(guildXp));
    ChestContentsTooltipController::Init(chestId, data);
}

} // namespace Krel::UI
