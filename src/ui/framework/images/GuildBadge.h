#pragma once
// The emblems of guilds.

#include "graphics/images/Sprite.h"

#include <string_view>

namespace Krel::UI {

// The badge with this id, or the default one if that is unknown. An empty id gives that of no guild.
Engine::AssetRef<Engine::Sprite> LoadGuildBadge(std::string_view iconId);

} // namespace Krel::UI
