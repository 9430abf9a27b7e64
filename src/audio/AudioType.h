#pragma once
// The six categories of sound. A value is the category's index in the mix template.

#include "json/Fields.h"

enum class AudioType
{
    UI,            // follows the player's volume of effects
    AMBIENCE,      // follows the volume of ambience
    MUSIC,         // follows the volume of music
    SFX,           // follows the volume of effects
    AMBIENCEFX,    // follows the volume of ambience
    SFX_IMPORTANT, // follows the volume of effects
};
JSON_ENUM(AudioType, UI, AMBIENCE, MUSIC, SFX, AMBIENCEFX, SFX_IMPORTANT)

constexpr int AUDIO_TYPE_COUNT = 6;
