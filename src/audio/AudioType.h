#pragma once
// The six categories of sound. A value is the category's place in the mix template.

#include "json/Fields.h"

enum class AudioType
{
    UI,            // follows the player's volume of effects
    AMBIENCE,      // of ambience
    MUSIC,         // of music
    SFX,           // of effects
    AMBIENCEFX,    // of ambience
    SFX_IMPORTANT, // of effects
};
JSON_ENUM(AudioType, UI, AMBIENCE, MUSIC, SFX, AMBIENCEFX, SFX_IMPORTANT)

constexpr int AudioTypeCount = 6;
