#pragma once
// The fireworks of spectators who cheer a side. On an arena's scene, whose template names them.

#include "engine/scene/Template.h"

#include <any>

namespace Engine {
class ParticleSystem;
}

namespace Krel {

class SpectateFX : public Engine::Component
{
public:
    static constexpr int MAX_FIREWORKS_PER_SIDE = 5;

    Engine::AssetRef<Engine::Template> blueTeamFXPrefab; // each with a particle system on its root
    Engine::AssetRef<Engine::Template> redTeamFXPrefab;

    bool PlayFreeFX(int team); // false while all of that colour are playing

    template <class F> static void Fields(F& f)
    {
        f("blueTeamFXPrefab", &SpectateFX::blueTeamFXPrefab);
        f("redTeamFXPrefab", &SpectateFX::redTeamFXPrefab);
    }

private:
    void OnCreate() override;
    void OnCheer(const std::any& team);

    std::array<std::vector<Engine::Handle<Engine::ParticleSystem>>, 2> fireworks;
};

} // namespace Krel
