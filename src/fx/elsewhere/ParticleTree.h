#pragma once
// Components for particles of another of the house's games: its gem tree, and effects that its code picks by name. Here
// no template carries them.

#include "particles/ParticleSystem.h"

// Hangs the particles of the scene's "fx_p_emeralds_full", whose space must be the world's, on the objects below its
// own that have "GemLocator" in their name.
class ParticleTreeMeshUpdater final : public Engine::Component
{
public:
    int MaxParticles = 18;

    void PopulateTree(bool subscribed); // a subscriber's tree is fuller
    void ClearParticles();
    int NumLocators() const { return static_cast<int>(gemLocators.size()); }

    template <class F> static void Fields(F& f)
    {
        f("MaxParticles", &ParticleTreeMeshUpdater::MaxParticles);
        f.Method("PopulateTree", &ParticleTreeMeshUpdater::PopulateTree);
        f.Method("ClearParticles", &ParticleTreeMeshUpdater::ClearParticles);
    }

private:
    void OnStart() override;
    void OnLateUpdate() override;
    void FindLocators(Engine::SceneObject& object);

    Engine::Handle<Engine::ParticleSystem> ps;
    std::vector<Engine::Handle<Engine::SceneObject>> gemLocators;
    bool requestPopulateTree = false;
};

class ParticleLibrary final : public Engine::Component
{
public:
    std::vector<Engine::Handle<Engine::SceneObject>> ParticleList;

    Engine::SceneObject* GetParticle(std::string_view id) const; // the first of this name, or null

    template <class F> static void Fields(F& f) { f("ParticleList", &ParticleLibrary::ParticleList); }
};
