#pragma once
// For modes of other games of the house that lead back to where the player came from.

#include "modes/GameModeManager.h"

namespace Tzor::Trevane {

struct BaseModeConfig
{
    GameModeType PrevModeType = GameModeType::Undefined;
    ModeData PrevModeData;
};

} // namespace Tzor::Trevane
