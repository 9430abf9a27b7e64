/*
 * Turns a guild's icon id into its badge sprite, trying at most two paths.
 */
#include "ui/framework/images/GuildBadge.h"

#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

Engine::AssetRef<Engine::Sprite> LoadGuildBadge(std::string_view iconId)
{
    const auto load = [](std::string_view id) {
        return UIPrefabsManager::LoadSprite(fmt::format("Krel/CommonIcons/GuildIcons/{}", id));
    };
    const auto badge = load(iconId.empty() ? "guild_icon_none" : iconId);
    // The default also steps in if "guild_icon_none" doesn't load.
    return badge ? badge : load("guild_icon_default");
}

} // namespace Krel::UI
