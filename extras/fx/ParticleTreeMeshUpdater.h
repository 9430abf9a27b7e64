#pragma once
// Hangs emeralds on a tree, for another of our games. The emeralds are the particles of the scene's
// "fx_p_emeralds_full", which must use world space. They move to the objects below this one whose names contain
// "GemLocator".

#include "particles/ParticleSystem.h"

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
