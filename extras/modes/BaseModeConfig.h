#pragma once
// For modes of our other games that lead back to the mode from which the player came.

#include "modes/GameModeManager.h"

namespace Tzor::Trevane {

struct BaseModeConfig
{
    GameModeType PrevModeType = GameModeType::Undefined;
    ModeData PrevModeData;
};

} // namespace Tzor::Trevane
