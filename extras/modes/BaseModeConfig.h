#pragma once
// The mode from which the player came, for modes that lead back to it. Only our other games have such modes.

#include "modes/GameModeManager.h"

namespace Tzor::Trevane {

struct BaseModeConfig
{
    GameModeType PrevModeType = GameModeType::Undefined;
    ModeData PrevModeData;
};

} // namespace Tzor::Trevane
