/*
 * Pins particles to locator objects, and looks up library objects by name. OnStart collects the
 * locators and caps the system at their number. PopulateTree only raises a flag, which
 * OnLateUpdate turns into one burst before it moves the particles to the locators of their
 * indices.
 */
#include "fx/elsewhere/ParticleTree.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

using namespace Engine;

static const ComponentClasses<ParticleTreeMeshUpdater, ParticleLibrary> particleTreeClasses;

static constexpr int SubscriberGems = 35;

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
    // An inactive object hides its whole branch, so locators below it get no particle.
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
        MaxParticles = SubscriberGems;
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
    // Positions are set anew each frame. A particle whose index has no living locator keeps its
    // own position.
    for (Particle& particle : ps.Get()->Particles())
        if (const SceneObject* locator = particle.index < NumLocators() ? gemLocators[particle.index].Get() : nullptr)
            particle.position = locator->WorldPosition();
}

SceneObject* ParticleLibrary::GetParticle(std::string_view id) const
{
    // Empty entries are skipped, so a handle whose object is gone does no harm.
    const auto found =
        std::ranges::find_if(ParticleList, [id](const auto& entry) { return entry && entry.Get()->name == id; });
    return found == ParticleList.end() ? nullptr : found->Get();
}
