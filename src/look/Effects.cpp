/*
 * Starts an effect by one of two routes: a root with an FX component is loaded through the effect
 * manager onto a new object, while a template that merely contains particle systems is
 * instantiated and each system is started by itself.
 */
#include "look/Effects.h"

#include "engine/World.h"
#include "fx/FXManager.h"
#include "modes/Setup.h"
#include "particles/ParticleSystem.h"

namespace Look {

Engine::SceneObject* StartEffect(const Engine::Template& original, int team)
{
    if (original.Root().Get<FX>()) {
        Setup::fromMenu = true; // without it the manager advances nothing
        Engine::SceneObject& target = Engine::World::Instance().Create("Target");
        if (FX* effect = FXManager::Instance().LoadFX(original, target, false, team))
            effect->Play();
        return &target;
    }
    if (!original.Root().GetBelow<Engine::ParticleSystem>())
        return nullptr;
    Engine::SceneObject& copy = original.Instantiate();
    for (Engine::ParticleSystem* particles : copy.GetAllBelow<Engine::ParticleSystem>())
        particles->Play(false);
    return &copy;
}

} // namespace Look
