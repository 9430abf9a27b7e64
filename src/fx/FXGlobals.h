#pragma once
// The arena's named points, and a switch for tools that preview effects.

#include "engine/scene/World.h"

#include <string_view>

struct FXGlobals
{
    // The object that holds the arena's named points, each at MOVELAYOUTID/stage0/NAME.
    static constexpr std::string_view MOVELAYOUTID = "default_layout";

    // A named point of the arena. Null if the scene has none of this name.
    static Engine::SceneObject* FindArenaPoint(std::string_view name)
    {
        return Engine::World::Instance().Find(fmt::format("{}/stage0/{}", MOVELAYOUTID, name));
    }

    // Set by a tool that scrubs through an effect while the game stands still. Particles then follow the effect's time
    // instead of the frame's, and effects make no sound.
    static inline bool isAuthoring = false;
};
