#pragma once
// For modes of other games of the house that lead back to the mode from which the player came.

#include "modes/GameModeManager.h"

namespace Tzor::Trevane {

struct BaseModeConfig
{
    GameModeType PrevModeType = GameModeType::Undefined;
    ModeData PrevModeData;
};

} // namespace Tzor::Trevane
