#pragma once
// Plays one effect on a figure as the game would, with ticks as in a battle. A Move, which is the effect of an attack
// or ability, is played by the unit after which it is named, and aims at the figure.

#include "fx/IFXBattle.h"
#include "fx/effects/AttackEffect.h"
#include "look/Options.h"

namespace Engine {
class Camera;
}

namespace Look {

class EffectRehearsal final : public Engine::Component, public IFXBattle
{
public:
    static bool IsForScreens(const Engine::Template& effect);

    // These throw std::runtime_error if the effect can't be played by itself.
    void Play(const Engine::Template& effect, Engine::SceneObject& target);
    Engine::Camera& PlayOnLawn(const Engine::Template& effect, const Options& options); // seen as in a battle

    std::vector<float> Moments() const { return moments; } // the times at which to draw the effect, in seconds

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void RegisterTickUpdate(const TickUpdate& handler) override { ticks.Add(handler); }
    void UnregisterTickUpdate(const TickUpdate& handler) override { ticks.Remove(handler); }
    bool IsFastUpdating() const override { return false; }
    int TotalTicks() const override { return tickCount; }
    Engine::SceneObject* KingTower(const Engine::SceneObject&, Side) const override { return thrower.Get(); }
    float SplashDiameter(const Engine::SceneObject&) const override { return 0; }

    void PlayMove(const Engine::Template& source, const Options& options);

    Engine::Listeners<float> ticks;
    int tickCount = 0;
    double secondsToTick = 0;
    Engine::Handle<Move> move;
    Engine::Handle<Engine::SceneObject> thrower;
    std::vector<float> moments;
};

} // namespace Look
