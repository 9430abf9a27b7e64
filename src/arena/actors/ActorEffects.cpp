/*
 * Runs two kinds of effects on actors. Aggro markers and pulses are requested anew in every frame:
 * each request renews a Lease, and OnLateUpdate ends the effect once that has expired. Hits and
 * deaths are started once and run by themselves. Markers and the carriers of death effects come
 * from FXPoolManager and have to be released to it, whichever way they end.
 */
#include "arena/actors/ActorEffects.h"

#include "arena/BattleStage.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/FindObject.h"
#include "fx/FXManager.h"
#include "fx/FXPoolManager.h"
#include "graphics/cameras/Renderer.h"
#include "render/Layers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel {

void KrelUtils::ToggleRenders(Engine::SceneObject& object, bool show)
{
    // Character renderers switch between their own pair of layers, the others between Default and
    // DoNotRender. Showing touches only renderers on a hidden layer, but one that was hidden from
    // some third layer comes back on Default.
    for (const auto* renderer : object.GetAllBelow<Engine::Renderer>(Engine::Search::ALL)) {
        int& layer = renderer->Object().layer;
        if (layer == Layers::Character || layer == Layers::DoNotRenderCharacter)
            layer = show ? Layers::Character : Layers::DoNotRenderCharacter;
        else if (!show || layer == Layers::DoNotRender)
            layer = show ? Layers::Default : Layers::DoNotRender;
    }
}

void StopEffect(Engine::Handle<FX>& effect)
{
    if (FX* running = std::exchange(effect, {}).Get())
        running->StopForGood();
}

void Lease::Renew()
{
    time = Engine::Clock::Instance().GameTime();
    frame = Engine::Clock::Instance().FrameCount();
}

bool Lease::HasExpired() const
{
    const Engine::Clock& clock = Engine::Clock::Instance();
    // Both conditions must hold: a single frame without a request doesn't end the effect while
    // less than two fixed steps have passed.
    return clock.FrameCount() != frame && clock.HasReached(time + 2 * Engine::World::FIXED_STEP_SECONDS);
}

void KrelAgro::StartAgro()
{
    // Renewed before the early return, since repeated calls only have to keep a marker alive that
    // is already shown.
    lease.Renew();
    Engine::SceneObject* layer = BattleStage::Existing() ? BattleStage::Existing()->AgroUILayer() : nullptr;
    if (marker || !layer)
        return;
    const auto original = UIPrefabsManager::LoadTemplate("Krel/1.0_Battle/Indicators/AggroTest");
    if (!original)
        return;
    marker = &FXPoolManager::Instance().Get(*original, "aggro");
    marker.Get()->SetParent(layer, Engine::Placement::LOCAL);
    // The anchor is looked up once and kept for later markers. Without one, OnLateUpdate uses the
    // unit's own position.
    if (!anchor)
        anchor = Tzor::Trevane::Utils::FindGameObject("HealthBarLocation", &Object());
}

void KrelAgro::OnLateUpdate()
{
    if (!marker)
        return;
    if (lease.HasExpired())
        return Hide();
    const glm::vec3 point = (anchor ? *anchor.Get() : Object()).WorldPosition();
    marker.Get()->SetWorldPosition(UI::WindowsManager::SuperCamToUICam(point) + glm::vec3(0, yOffset, 0));
}

void KrelAgro::Hide()
{
    // The handle is emptied first, so hiding again, as OnDestroy may do after an expiry, releases
    // nothing twice.
    Engine::SceneObject* shown = std::exchange(marker, {}).Get();
    if (shown && FXPoolManager::Existing())
        FXPoolManager::Existing()->Release(*shown);
}

void KrelFXStateTracker::Play(FXStateType state)
{
    lease.Renew();
    // Repeating a state only renews the lease, unless its effect has meanwhile gone; then it is
    // started again.
    if (state == currentState && currentFX)
        return;
    StopEffect(currentFX);
    // Set before the return below, so that Play(UNKNOWN) ends the pulse just as Stop does.
    currentState = state;
    if (state == FXStateType::UNKNOWN)
        return;
    const char* hit = team == 1 ? "ec_pulse_red_default" : "ec_pulse_blue_default";
    currentFX = FXManager::Instance().LoadFX(state == FXStateType::HIT ? hit : "ec_pulse_white_default", Object());
    if (FX* pulse = currentFX.Get()) {
        pulse->loop = true;
        pulse->Play();
    }
}

void KrelFXStateTracker::Stop()
{
    StopEffect(currentFX);
    currentState = FXStateType::UNKNOWN;
}

void KrelFXStateTracker::OnLateUpdate()
{
    if (currentState != FXStateType::UNKNOWN && lease.HasExpired())
        Stop();
}

// Shows the hit in the colour of the attacker's team; `team` is that of the actor that was hit.
void KrelFXStateTracker::PlayRealHit()
{
    if (FX* hit = FXManager::Instance().LoadFX(team == 1 ? "ec_hit_small_default" : "ec_hit_small_team1", Object())) {
        hit->loop = false;
        hit->Play();
    }
}

FX* KrelFXStateTracker::PlayCustomHit(const std::string& id, bool loop)
{
    FX* effect = FXManager::Instance().LoadFX(id, Object(), Tzor::AssetStorage::TEMPORARY, !loop);
    if (effect) {
        effect->loop = loop;
        effect->Play();
    }
    return effect;
}

void KrelDeath::PlayAt(const Engine::SceneObject& place, std::string_view id, std::optional<int> team)
{
    // The effect hangs on a carrier of its own, not on `place`, so it plays on when that object
    // disappears.
    auto& carrier = FXPoolManager::Instance().Get<KrelDeath>("death");
    carrier.Object().SetWorldPosition(place.WorldPosition());
    carrier.currentFx = FXManager::Instance().LoadFX(id, carrier.Object(), Tzor::AssetStorage::TEMPORARY, false, team);
    if (FX* effect = carrier.currentFx.Get()) {
        effect->useStandardUpdate = true;
        effect->loop = false;
        effect->Play();
    }
}

void KrelDeath::OnUpdate()
{
    FX* effect = currentFx.Get();
    // An effect that didn't load also sends the carrier back, at its first update; otherwise it
    // would never return to the pool.
    if (!effect || (effect->currentState != FX::FXState::PLAYING && effect->HasFinished()))
        FXPoolManager::Instance().Release(Object());
}

} // namespace Krel
