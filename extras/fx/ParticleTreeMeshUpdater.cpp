/*
 * Pins particles to locators by index. OnStart collects the locators before it sizes the system by
 * their number. PopulateTree only leaves a request, which the next OnLateUpdate turns into one
 * emission, however many calls came before it.
 */
#include "extras/fx/ParticleTreeMeshUpdater.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

using namespace Engine;

static const ComponentClasses<ParticleTreeMeshUpdater> particleTreeMeshUpdaterClass;

static constexpr int SUBSCRIBER_GEMS = 35;

void ParticleTreeMeshUpdater::OnStart()
{
    FindLocators(Object());
    const SceneObject* gems = World::Instance().Find("fx_p_emeralds_full");
    if (ParticleSystem* system = (ps = gems ? gems->Get<ParticleSystem>() : nullptr).Get()) {
        system->emission = true;
        system->maxParticles = NumLocators();
    }
}

void ParticleTreeMeshUpdater::FindLocators(SceneObject& object)
{
    // An inactive object ends the search for its whole subtree, so locators that are switched off
    // at the start get no emerald.
    if (!object.IsActiveSelf())
        return;
    if (object.name.find("GemLocator") != std::string::npos)
        gemLocators.emplace_back(&object);
    for (int i = 0; i < object.ChildCount(); i++)
        FindLocators(object.Child(i));
}

void ParticleTreeMeshUpdater::PopulateTree(bool subscribed)
{
    if (subscribed)
        MaxParticles = SUBSCRIBER_GEMS;
    requestPopulateTree = true;
}

void ParticleTreeMeshUpdater::ClearParticles()
{
    if (ps)
        ps.Get()->Clear();
}

void ParticleTreeMeshUpdater::OnLateUpdate()
{
    if (!ps)
        return;
    if (std::exchange(requestPopulateTree, false))
        ps.Get()->Emit(MaxParticles);
    // Positions are set again at each late update, so the emeralds follow a moving tree. With 18
    // locators the indices 0 to 17 are placed; a particle with a higher index, or whose locator is
    // gone, is left where it is.
    for (Particle& particle : ps.Get()->Particles())
        if (const SceneObject* locator = particle.index < NumLocators() ? gemLocators[particle.index].Get() : nullptr)
            particle.position = locator->WorldPosition();
}
