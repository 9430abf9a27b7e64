#pragma once
// A round timer on the layer BATTLE, for the time that a card takes to deploy or a spell lasts. It drains, flashes and
// removes itself.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"

namespace Krel {

class SpawnIndicatorController : public Engine::Component
{
public:
    static constexpr std::string_view SPAWN_TIMER = "Krel/1.0_Battle/Indicators/SpawnTimer";
    static constexpr std::string_view SPELL_TIMER = "Krel/1.0_Battle/Indicators/SpellTimer";

    // Makes an indicator from one of the templates above, over a point of the arena.
    static void ShowAt(std::string_view path, const glm::vec3& point, float seconds, bool isOpponent);

    void ShowSpawn(float seconds, const Engine::Color& color);

    template <class F> static void Fields(F& f)
    {
        f("radial", &SpawnIndicatorController::radial);
        f("anim", &SpawnIndicatorController::anim);
    }

private:
    Engine::Routine Drain(float seconds);

    Engine::Handle<Engine::Image> radial;
    Engine::Handle<Engine::ClipPlayer> anim;
};

} // namespace Krel
