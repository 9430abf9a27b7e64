#pragma once
// Turns the ticks of the simulation into calls with a fixed step, for things that move in the battle's time: they stop
// when the battle does, and speed up when it catches up. Also tells effects what they need to know of the battle. One
// of the managers on the battle's object.

#include "battle/game/KrelManager.h"
#include "engine/scene/Singleton.h"
#include "fx/IFXBattle.h"
#include "simulation/match/AIEvent.h"

namespace Krel {

class KrelTickManager : public Engine::Singleton<KrelTickManager, KrelManager>, public IFXBattle
{
public:
    using Singleton::Existing;

    static constexpr float TICK_SECONDS = 1.f / 30;

    // Handlers are called in the order of their registration, once for each registration. Those of destroyed objects
    // are dropped.
    void RegisterTickUpdate(const TickUpdate& handler) override { handlers.push_back(handler); }
    void UnregisterTickUpdate(const TickUpdate& handler) override;

    bool IsFastUpdating() const override;
    int TotalTicks() const override;
    Engine::SceneObject* KingTower(const Engine::SceneObject& actor, Side side) const override;
    float SplashDiameter(const Engine::SceneObject& actor) const override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    Engine::Routine Init() override;
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);

    std::vector<TickUpdate> handlers;
    std::vector<TickUpdate> called; // the handlers of the current tick; a member so that a tick allocates nothing
};

} // namespace Krel
