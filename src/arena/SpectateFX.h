#pragma once
// The fireworks by which spectators cheer for a side. A component in an arena's scene.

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

    Engine::AssetRef<Engine::Template> blueTeamFXPrefab; // both templates have a particle system on their root
    Engine::AssetRef<Engine::Template> redTeamFXPrefab;

    bool PlayFreeFX(int team); // false if all fireworks of that team's colour are playing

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
