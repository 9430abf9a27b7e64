/*
 * Passes each TICK event of the game on to the registered handlers with a step of TICK_SECONDS,
 * and answers effects' questions about the battle. Init subscribes to the game's events, so no
 * handler runs before it. The queries read the actor on the given object, and give null or 0 where
 * there is none.
 */
#include "arena/KrelTickManager.h"

#include "arena/actors/ActorRegistry.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXManager.h"

namespace Krel {

using Tzor::Trevane::Services::ServiceLocator;

static const Engine::ComponentClasses<KrelTickManager> tickManagerClass;

void KrelTickManager::OnCreate()
{
    BecomeInstance();
    ServiceLocator::Register<IFXBattle>(*this);
}

void KrelTickManager::OnDestroy()
{
    ServiceLocator::Unregister<IFXBattle>(*this);
}

Engine::Routine KrelTickManager::Init()
{
    KrelGame::Instance().onAIEvent.Add({this, &KrelTickManager::OnAIEvent});
    FXManager::Instance().RegisterTickUpdate();
    co_return;
}

void KrelTickManager::UnregisterTickUpdate(const TickUpdate& handler)
{
    // The search runs backwards, so the latest of several equal registrations goes: A, B, A
    // becomes A, B. base() points one past the element found, hence std::prev.
    const auto last = std::find(handlers.rbegin(), handlers.rend(), handler);
    if (last != handlers.rend())
        handlers.erase(std::prev(last.base()));
}

void KrelTickManager::OnAIEvent(const Tzor::Simulation::AIEvent& event)
{
    if (event.eventType != Tzor::Simulation::AIEventTypes::TICK)
        return;
    std::erase_if(handlers, [](const TickUpdate& handler) { return !handler.Object(); });
    // Handlers may register or unregister while they run, which would invalidate a loop over the
    // list itself. Such changes take effect from the next tick.
    called = handlers;
    for (const TickUpdate& handler : called)
        handler.Call(TICK_SECONDS);
}

bool KrelTickManager::IsFastUpdating() const
{
    return ActorManager::IsCatchingUp();
}

int KrelTickManager::TotalTicks() const
{
    KrelGame* game = KrelGame::Existing();
    return game && game->IsRunning() ? game->Simulation().TotalTicks() : 0;
}

Engine::SceneObject* KrelTickManager::KingTower(const Engine::SceneObject& object, Side side) const
{
    const KrelActor* actor = object.Get<KrelActor>();
    const ActorRegistry* registry = ActorRegistry::Existing();
    if (!actor || !registry)
        return nullptr;
    // Teams are 0 and 1, so 1 - team is the other side.
    const KrelActor* tower = registry->GetKingTowerActor(side == Side::OWN ? actor->Team() : 1 - actor->Team());
    return tower ? &tower->Object() : nullptr;
}

float KrelTickManager::SplashDiameter(const Engine::SceneObject& object) const
{
    const KrelActor* actor = object.Get<KrelActor>();
    return actor ? static_cast<float>(actor->Data().splashDiameter) : 0;
}

} // namespace Krel
