#pragma once
// Small components for the scenes of battles.

#include "animation/Animator.h"
#include "audio/AudioEvent.h"
#include "engine/scene/Template.h"

#include <any>

namespace Engine {
class ParticleSystem;
}

namespace Krel {

// Plays its animator's state "Train_Loop" now and then, with a sound.
class SimpleAnimationPlayback : public Engine::Component
{
public:
    AudioEventRef sound;
    float longestPause = 15; // seconds; the shortest is 5

    template <class F> static void Fields(F& f)
    {
        f("sound", &SimpleAnimationPlayback::sound);
        f("longestPause", &SimpleAnimationPlayback::longestPause);
    }

private:
    void OnEnable() override { StartRoutine(Play()); }
    void OnDisable() override { StopRoutines(); }
    Engine::Routine Play();
};

// The fireworks of spectators who cheer a side.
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

// Tells where the pointer is, in pixels, whatever lies below it.
class BattleInput : public Engine::Component
{
public:
    Engine::Listeners<glm::vec2> onScreenInputDown;
    Engine::Listeners<glm::vec2> onScreenInput; // in each further frame in which it is held
    Engine::Listeners<glm::vec2> onScreenInputUp;

private:
    void OnUpdate() override;
};

// A plain shot for trying things out: flies straight, bursts, and destroys itself.
class ProtoProjectile : public Engine::Component
{
public:
    Engine::Handle<Engine::SceneObject> startFX, idleFX, deathFX;
    float deathTime = 0; // seconds from the burst to its end
    Engine::Listeners<> onComplete;

    void Init(const glm::vec3& start, const glm::vec3& end, float seconds); // only the first call counts

    template <class F> static void Fields(F& f)
    {
        f("startFX", &ProtoProjectile::startFX);
        f("idleFX", &ProtoProjectile::idleFX);
        f("deathFX", &ProtoProjectile::deathFX);
        f("deathTime", &ProtoProjectile::deathTime);
    }

private:
    Engine::Routine Fly(glm::vec3 end, float seconds);

    bool isLaunched = false;
};

} // namespace Krel
