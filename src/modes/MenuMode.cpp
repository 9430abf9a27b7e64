/*
 * Finds the menu's component and data through the GameModeManager, and copes with there being no
 * manager yet.
 */
#include "modes/MenuMode.h"

#include "modes/GameModeManager.h"

namespace Krel {

using Tzor::Trevane::GameModeManager;

MenuMode* MenuMode::Current()
{
    const GameModeManager* modes = GameModeManager::Existing();
    return modes && modes->GameModeObject() ? modes->GameModeObject()->Get<MenuMode>() : nullptr;
}

// Null too if the current mode's data is of another type, which makes LoginFlow false.
std::shared_ptr<MenuConfig> MenuMode::CurrentConfig()
{
    const GameModeManager* modes = GameModeManager::Existing();
    return modes ? Tzor::Trevane::ModeDataAs<MenuConfig>(modes->CurrentModeData) : nullptr;
}

bool MenuMode::LoginFlow()
{
    const auto config = CurrentConfig();
    return config && config->LoggingIn;
}

} // namespace Krel
