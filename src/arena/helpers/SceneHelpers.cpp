/*
 * Four independent components for the battle's scene: a looping animation with a sound and random
 * pauses, fireworks for the cheers of spectators, a relay for pointer input, and a simple
 * projectile. The animation and the projectile run as routines that span many frames, while the
 * fireworks answer an event and the input is polled at each update.
 */
#include "arena/helpers/SceneHelpers.h"

#include "animation/Tween.h"
#include "audio/AudioManager.h"
#include "engine/Random.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "particles/ParticleSystem.h"

namespace Krel {

using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<SimpleAnimationPlayback, SpectateFX, BattleInput, ProtoProjectile>
    sceneHelperClasses;

Engine::Routine SimpleAnimationPlayback::Play()
{
    constexpr float SOUND_AT = 0.3f; // of the clip
    constexpr float SHORTEST_PAUSE = 5;
    const Engine::Handle animator = Object().Get<Engine::Animator>();
    const auto hasPlayed = [animator](float share) {
        // A vanished animator ends the wait as well; otherwise the routine would hang here. That
        // is why the animator is tested again after the waits.
        return Engine::Until([=] { return !animator || animator.Get()->CurrentState().normalizedTime >= share; });
    };
    while (animator && animator.Get()->Play("Train_Loop")) {
        animator.Get()->speed = 1;
        co_await hasPlayed(SOUND_AT);
        AudioManager::PlayIfPresent(sound);
        co_await hasPlayed(1);
        // Speed 0 holds the last pose during the pause. The next round sets it back to 1.
        if (animator)
            animator.Get()->speed = 0;
        co_await Engine::Seconds(Engine::Random::Range(SHORTEST_PAUSE, longestPause));
    }
}

void SpectateFX::OnCreate()
{
    for (const int team : {0, 1})
        if (const Engine::Template* original = (team == 0 ? blueTeamFXPrefab : redTeamFXPrefab).Get())
            for (int i = 0; i < MAX_FIREWORKS_PER_SIDE; ++i)
                if (auto* firework = original->Instantiate(&Object()).Get<Engine::ParticleSystem>()) {
                    // Stopped and cleared, so a firework that starts by itself shows nothing
                    // before a cheer.
                    firework->Stop();
                    firework->Clear();
                    fireworks[team].emplace_back(firework);
                }
    GameEventsManager::Instance().RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SPECTATOR_CHEER,
                                                   GameEventsManager::PayloadListener(this, &SpectateFX::OnCheer));
}

void SpectateFX::OnCheer(const std::any& team)
{
    // A payload that isn't an int is ignored, as are cheers while the component is inactive.
    if (const int* cheered = std::any_cast<int>(&team); cheered && IsActive())
        PlayFreeFX(*cheered);
}

bool SpectateFX::PlayFreeFX(int team)
{
    // Any team other than 0 uses the second set. If all fireworks of the side are playing, the
    // cheer is dropped rather than cutting one short.
    for (const auto& firework : fireworks[team == 0 ? 0 : 1])
        if (firework && !firework.Get()->IsPlaying()) {
            firework.Get()->Play();
            return true;
        }
    return false;
}

void BattleInput::OnUpdate()
{
    using Engine::Input;
    // The frame of the press calls only onScreenInputDown; onScreenInput follows from the next
    // frame on while the pointer is held. The release is tested separately, so a press and a
    // release within one frame are both reported.
    if (Input::WasPointerPressed())
        onScreenInputDown.Call(Input::PointerPosition());
    else if (Input::IsPointerDown())
        onScreenInput.Call(Input::PointerPosition());
    if (Input::WasPointerReleased())
        onScreenInputUp.Call(Input::PointerPosition());
}

void ProtoProjectile::Init(const glm::vec3& start, const glm::vec3& end, float seconds)
{
    // Only the first call launches the projectile; later ones change neither its path nor its
    // time.
    if (std::exchange(isLaunched, true))
        return;
    Object().SetWorldPosition(start);
    StartRoutine(Fly(end, seconds));
}

Engine::Routine ProtoProjectile::Fly(glm::vec3 end, float seconds)
{
    for (const auto* effect : {&startFX, &idleFX})
        if (*effect)
            effect->Get()->SetActive(true);
    co_await Engine::Tween::Move(Object(), end, seconds);
    // Called on arrival, while the object still exists; it is destroyed deathTime seconds later.
    onComplete.Call();
    // The effects are stopped but not cleared or deactivated, so particles already in the air can
    // fade out during deathTime.
    for (const auto* effect : {&startFX, &idleFX})
        if (auto* particles = *effect ? effect->Get()->GetBelow<Engine::ParticleSystem>() : nullptr)
            particles->Stop();
    if (deathFX)
        deathFX.Get()->SetActive(true);
    co_await Engine::Seconds(deathTime);
    Object().Destroy();
}

} // namespace Krel
