#pragma once
// An effect: a timeline of tracks that plays on a target. The root of a template in the effects bundle has an FX, a
// Move or an FXProjectile. FXManager loads it; the caller sets its flags and calls Play.
//
// An effect only advances when UpdateState is called. Most destroy their own object when they have finished, so keep a
// Handle.

#include "fx/effects/FXTrack.h"

#include <any>
#include <functional>

class FXBase : public Engine::Component
{
public:
    enum class FXState
    {
        IDLE,
        PLAYING,
        WAIT_AFTER_PLAYING, // its time is over, but particles or projectiles may be left
    };

    enum class FXEventType
    {
        END,
        HIT,
        CUSTOM,
    };

    // Sent as a message (engine/events/Message.h) to the components of the object given to RegisterListener:
    // "OnFXEvent" with END, "OnFXHitEvent" with HIT and an FXHitData.
    struct FXEventPayload
    {
        FXEventType eventType = FXEventType::END;
        std::any val;
    };

    bool useStandardUpdate = true; // true: advances in each frame; false: in each tick of the battle
    Engine::Handle<Engine::SceneObject> targetEntity;
    Engine::Handle<Engine::SceneObject> listener;
    std::function<void(Engine::SceneObject& prop)> FXPropCreatedCallback;
    std::function<std::string(const std::string& effectId)> FXECStart; // may give a child effect another id

    std::vector<Engine::Handle<FXTrack>> fxTrackList; // if the template lists none, all tracks on its object and below
    FXState currentState = FXState::IDLE;
    float fxLength = -1; // seconds
    float currentTime = 0;
    float timeScale = 1; // the time scale that a time track has set last
    bool isPooled = false;
    bool requiredAutoVisiblity = false;

    // To be called in this order. FXManager calls SerializeIn and InitializeAssets when it loads an effect.
    void SerializeIn(std::string_view effectId);
    void InitializeAssets(std::optional<int> team = {}); // animation tracks take the team's colour
    virtual void Play();
    virtual void UpdateState(float dt);
    virtual void Stop();
    virtual void DestroyAssets();

    virtual void SetFXState(FXState state);
    virtual bool HasFinished() { return true; } // whether its particles and projectiles are gone

    void Reset();
    void UpdateTrack(float time);
    void CleanUp();                                                  // forgets tracks that have been destroyed
    void ClearInstances(const std::type_info* trackClass = nullptr); // of tracks of exactly this class; null: of all

    void RegisterListener(Engine::SceneObject* object) { listener = object; }
    void EmitEvent(std::string_view message, std::any value); // sends the listener a CUSTOM event

    // Changes the speed of the whole game, until DropTimeScale is called or the effect ends.
    void SetTimeScale(float ts);
    void DropTimeScale();

    // An effect in a preview advances even while it is idle.
    void EnablePreview(bool value) { preview = value; }
    bool IsPreview() const { return preview; }

    // The next projectile flies to the hit target with this index.
    int ProjectileIndex() const { return projectileIndex; }
    void AdvanceProjectileIndex() { projectileIndex++; }

    // The tracks of exactly this class, without those of derived ones.
    template <class T> std::vector<T*> GetTracksOfType()
    {
        std::vector<T*> found;
        ForEachTrack([&](FXTrack& track) {
            if (track.Class() == typeid(T))
                found.push_back(static_cast<T*>(&track));
        });
        return found;
    }

    template <class Work> void ForEachTrack(const Work& work)
    {
        if (!hasGatheredTracks)
            GatherTracks();
        for (size_t i = 0; i < fxTrackList.size(); i++)
            if (FXTrack* track = fxTrackList[i].Get())
                work(*track);
    }

    template <class F> static void Fields(F& f)
    {
        f("useStandardUpdate", &FXBase::useStandardUpdate);
        f("fxTrackList", &FXBase::fxTrackList);
        f("requiredAutoVisiblity", &FXBase::requiredAutoVisiblity);
    }

protected:
    void OnDestroy() override;

    virtual float OwnLength() const { return fxLength; } // fxLength is set to this when the effect becomes idle
    virtual bool StopsAtItsLength() const { return true; }

    void UpdateIdle(float dt);
    void Advance(float dt);
    bool AnyActiveTrack(bool (FXTrack::*question)() const);
    void Tell(std::string_view message, FXEventPayload payload);

private:
    void GatherTracks();
    void ForEachActiveTrack(void (FXTrack::*work)());

    bool hasGatheredTracks = false;
    bool preview = false;
    int projectileIndex = 0;
    std::string timeScaleName; // the name of this effect's factor in the game's time scale; empty: no factor
};
