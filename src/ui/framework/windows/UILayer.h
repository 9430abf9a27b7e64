#pragma once

#include "json/Fields.h"

namespace Krel::UI {

// From the bottom up.
enum class UILayer
{
    BATTLE,   // health bars and the like
    SCREEN,   // the hub, the battle's HUD
    OVERLAY,  // the bars at the top and bottom
    POPUP,    // dims what lies below
    DIALOGUE, // tooltips, callouts and banners
    LOADING,  // loading views, the title and loading screens
    CRITICAL, // alerts; dims what lies below
    NUM_UILayer,
};
JSON_ENUM(UILayer, BATTLE, SCREEN, OVERLAY, POPUP, DIALOGUE, LOADING, CRITICAL)

} // namespace Krel::UI
