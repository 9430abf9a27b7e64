#pragma once

#include "json/Fields.h"

namespace UI {

// What the method "OnFXEvent" of a flying effect is told.
enum class FXEventType
{
    BUTTON_DOWN,
    BUTTON_UP,
    PLAY,
};
JSON_ENUM(FXEventType, BUTTON_DOWN, BUTTON_UP, PLAY)

} // namespace UI
