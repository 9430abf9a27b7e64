#pragma once
// The player's ear: what holds for all sound at once. Main thread only.

#include "engine/scene/SceneObject.h"

namespace Engine {

struct AudioListener
{
    static inline float volume = 1;
    static inline bool paused = false; // all sources stand still, and none counts as playing

    // The object at whose place positional sources are heard. Without it they sound like all others.
    static inline Handle<SceneObject> place;
};

} // namespace Engine
