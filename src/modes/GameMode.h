#pragma once
// One of the game's top-level states: title, menu, battle. Each is the built-in template "GameMode/NAME" with one such
// component on its root, and lives from the switch to it until the next switch. Only the GameModeManager calls it.

#include "engine/scene/Component.h"

#include <any>
#include <memory>

namespace Tzor::Trevane {

// What a switch hands to the new mode: a std::shared_ptr to that mode's configuration, or nothing.
using ModeData = std::any;

// Null if the data is of another type.
template <class T> std::shared_ptr<T> ModeDataAs(const ModeData& data)
{
    const auto* held = std::any_cast<std::shared_ptr<T>>(&data);
    return held ? *held : nullptr;
}

class GameMode : public Engine::Component
{
public:
    ModeData Data;

    // Called in this order. FadeOut runs twice: right after the mode's creation, and again before OnUnload. A forced
    // switch can end any of these routines at any co_await, so what they must undo belongs in the destructor of a local
    // variable.
    virtual Engine::Routine FadeOut() = 0;
    virtual Engine::Routine OnLoad() = 0;
    virtual Engine::Routine FadeIn() = 0;
    virtual void OnReady() {}
    virtual Engine::Routine OnUnload() = 0;
};

} // namespace Tzor::Trevane
