#pragma once

#include "json/Fields.h"

namespace UI {

// The argument of OnFXEvent in FXUIController and FXUIListener.
enum class FXEventType
{
    BUTTON_DOWN,
    BUTTON_UP,
    PLAY,
};
JSON_ENUM(FXEventType, BUTTON_DOWN, BUTTON_UP, PLAY)

} // namespace UI
