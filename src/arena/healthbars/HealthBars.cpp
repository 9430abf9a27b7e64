/*
 * Keeps the list of bars in use and ties them to the course of the match. AddHealthBar takes a bar
 * from the pool, puts it on the canvas and fills it from the actor; RemoveHpBar hands it back.
 * Changes of the game's state hide or show the bars together, and the end of the match destroys
 * them. New bars take over the current hidden state from areHidden.
 */
#include "arena/healthbars/HealthBars.h"

#include "arena/actors/KrelActor.h"
#include "arena/healthbars/HealthBarController.h"
#include "battle/events/EventManager.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXPoolManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<HealthBars> healthBarsClass;

void HealthBars::OnCreate()
{
    BecomeInstance();
    EventManager::Instance().RegisterListener<KrelGameEvent>({this, &HealthBars::OnGameEvent});
}

void HealthBars::OnGameEvent(const KrelGameEvent& event)
{
    if (event.eventType != KrelGameEvent::EventTypes::GAME_STATE_CHANGE)
        return;
    if (KrelGame::Instance().MatchEnded())
        CleanUp();
    else
        RefreshHealthBars(KrelGame::Instance().GameState() != KrelGame::GameStates::RUNNING);
}

HealthBarBaseController* HealthBars::AddHealthBar(KrelActor& actor)
{
    const auto original =
        UIPrefabsManager::LoadTemplate(HealthBarBaseController::GetHealthBarPrefabForObjective(actor.Objective()));
    // Checked before the pool is asked, so a refusal leaves no object taken out of it.
    if (!original || !original->Root().Get<HealthBarBaseController>() || KrelGame::Instance().MatchEnded())
        return nullptr;
    Engine::SceneObject& object = FXPoolManager::Instance().Get(*original, actor.Data().dataID);
    WindowsManager::AddToCanvas(object, UILayer::BATTLE);
    auto* bar = object.Get<HealthBarBaseController>();
    bar->Init(actor);
    // Init assumes full values, so the actual ones must follow it. An actor that starts with 200
    // of 300 health gets a bar at two thirds that already counts as hit.
    bar->OnHpUpdate(actor.Agent().Shield(), actor.Agent().Health());
    bar->RefreshPosition(areHidden);
    bars.emplace_back(bar);
    return bar;
}

void HealthBars::RemoveHpBar(HealthBarBaseController& bar)
{
    // A bar that isn't in the list is left alone, which keeps it from being released to the pool
    // twice.
    if (std::erase(bars, Engine::Handle(&bar)) == 0)
        return;
    // The canvas outlasts the battle. Without a parent, the bar is destroyed with the battle's scene.
    bar.Object().SetActive(false);
    bar.Object().SetParent(nullptr, Engine::Placement::LOCAL);
    // Existing can return null, for instance once the pool is gone; the bar then just stays
    // inactive and detached.
    if (FXPoolManager* pool = FXPoolManager::Existing())
        pool->Release(bar.Object());
}

void HealthBars::RefreshHealthBars(bool hide)
{
    areHidden = hide;
    for (const auto& bar : bars)
        if (bar)
            bar.Get()->RefreshPosition(hide);
}

// Destroys the bars rather than pool them: a pooled bar could serve a new actor while the old one still updates it.
void HealthBars::CleanUp()
{
    // The list is emptied before the first bar is destroyed, so a later RemoveHpBar finds nothing
    // to release, and a second CleanUp does nothing.
    for (const auto& bar : std::exchange(bars, {}))
        if (bar)
            bar.Get()->Object().Destroy();
}

} // namespace Krel::UI
