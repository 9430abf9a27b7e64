#pragma once
// The emblems of guilds.

#include "graphics/images/Sprite.h"

#include <string_view>

namespace Krel::UI {

// The badge with this id, or the default badge if the id is unknown. An empty id gives the badge that stands for no
// guild.
Engine::AssetRef<Engine::Sprite> LoadGuildBadge(std::string_view iconId);

} // namespace Krel::UI
