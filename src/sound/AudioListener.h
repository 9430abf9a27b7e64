#pragma once
// Volume and pause of all sound, and where it is heard. Main thread only.

#include "engine/scene/SceneObject.h"

namespace Engine {

struct AudioListener
{
    static inline float volume = 1;
    static inline bool paused = false; // all sources are paused, and none counts as playing

    // Where the listener is, for positional sources. Without an object they sound like all others.
    static inline Handle<SceneObject> place;
};

} // namespace Engine
