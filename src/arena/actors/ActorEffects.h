#pragma once
// Short effects of actors: marks while a card is being placed, hits, and deaths.

#include "engine/scene/SceneObject.h"

#include <optional>

class FX;

namespace Krel {

struct KrelUtils
{
    // Moves every renderer on and below the object to a layer that no camera draws, or back. Repeating a call changes
    // nothing.
    static void ToggleRenders(Engine::SceneObject& object, bool show);
};

void StopEffect(Engine::Handle<FX>& effect); // stops the effect, even one that loops, and clears the handle

// Keeps an effect going while it is requested in every frame. It ends two fixed steps after the last request, but never
// in a frame with a request, so that it doesn't flicker when frames are long.
class Lease
{
public:
    void Renew();
    bool HasExpired() const;

private:
    double time = 0;
    uint64_t frame = 0;
};

// Marks an opponent's unit that would notice the card that is being placed.
class KrelAgro : public Engine::Component
{
public:
    float yOffset = 0.1f; // height above the unit, in the world units of the UI

    void StartAgro();
    bool IsShown() const { return static_cast<bool>(marker); }

private:
    void OnLateUpdate() override;
    void OnDestroy() override { Hide(); }
    void Hide();

    Engine::Handle<Engine::SceneObject> marker; // taken from the pool while it is shown, else none
    Engine::Handle<Engine::SceneObject> anchor;
    Lease lease;
};

// A component of every actor: lets it pulse while a card is placed, and plays the effects of hits.
class KrelFXStateTracker : public Engine::Component
{
public:
    enum class FXStateType
    {
        UNKNOWN,
        HIGHLIGHT,
        HIT,
    };

    void Setup(int ownTeam) { team = ownTeam; }
    void Play(FXStateType state); // to be called in every frame in which the actor should pulse
    void Stop();
    FXStateType State() const { return currentState; }

    void PlayRealHit();
    FX* PlayCustomHit(const std::string& id, bool loop); // null if it doesn't load, or is playing and `loop` is false

private:
    void OnLateUpdate() override;
    void OnDestroy() override { Stop(); }

    int team = 0;
    FXStateType currentState = FXStateType::UNKNOWN;
    Engine::Handle<FX> currentFX;
    Lease lease;
};

// A pooled object that plays one effect where an object is about to disappear.
class KrelDeath : public Engine::Component
{
public:
    static void PlayAt(const Engine::SceneObject& place, std::string_view id, std::optional<int> team);

private:
    void OnUpdate() override;

    Engine::Handle<FX> currentFx;
};

} // namespace Krel
