#pragma once
// One line of an effect's timeline: timed events, and perhaps one instance of a template that it keeps at a bone of the
// effect's target. A component on the effect's object or on one below it; the kinds are in tracks/. The instance lives
// from Initialize until ClearPrefab, and usually comes from the pool.

#include "engine/scene/Template.h"
#include "fx/components/FXTransform.h"
#include "fx/effects/FXEvent.h"

class FXBase;

class FXTrack : public Engine::Component
{
public:
    // Which parts UpdateFromTransformInfo sets.
    struct Parts
    {
        bool position = true;
        bool rotation = true;
        bool scale = true;
        bool posOffset = true;
    };

    Engine::AssetRef<Engine::Template> srcPrefab;
    Engine::Handle<Engine::SceneObject> prefabInstance;
    Engine::Handle<FXBase> parentContainer;
    bool isActive = true; // an inactive track does nothing
    FXTransformInfo transformInfo;
    FXTrackData eventJson;
    FXEventList eventList;

    virtual bool UsesPrefab() const { return true; }
    virtual void Reset();      // sets parentContainer again
    virtual void Initialize(); // makes the instance
    virtual void Begin();      // called when the effect starts playing
    virtual void UpdateTrack(float time);
    virtual void Stop() {}
    virtual void ClearPrefab(); // gives up the instance, and undoes what the track has changed in the world
    virtual void FinalizeTransformInfo(FXTransformInfo& /*info*/) {} // called just before the instance is placed
    virtual void Preload() {}                                        // on a template: loads what the track will need

    virtual bool UpdatesWhileIdle() const { return false; }
    virtual bool NeedsHitTargets() const { return false; }
    virtual bool HasLiveParticles() const { return false; }
    virtual bool IsPlaying() const { return false; } // while this is true, an FXProjectile doesn't end
    virtual void TakeTeam(int /*team*/) {}

    // Sets the track's time to 0, and reads its events or copies them from FXManager's cache. With an index of -1, they
    // are always read.
    void SerializeEventsIn(int trackIndex, std::string_view effectId);

    // Starts, updates, ends or resets the event, as the last time step requires. An event starts when the time reaches
    // its trigger, and is updated from the next step until its duration is over. If one step skips the whole event, it
    // starts but never ends. When the time goes back to before the trigger, the event is reset and can start again. So
    // an event at 0 isn't repeated when the effect loops.
    void ProcessEvent(FXEvent& event);

    // The events of exactly this class, without those of derived ones.
    template <class T> std::vector<T*> GetEventsFromTrack() const
    {
        std::vector<T*> found;
        for (const auto& event : eventList)
            if (FXEventClass::Of(*event)->type == &Json::TypeOf<T>())
                found.push_back(static_cast<T*>(event.get()));
        return found;
    }

    // The active object of this name below the root, or null if there is none. "Object_Root", "Object_Center" and
    // "FX_Root" stand for the root itself.
    static Engine::SceneObject* FindBone(std::string_view bone, Engine::SceneObject* root);

    // Finds the bone below the root, and lets the instance follow it.
    void SetupAsset(Engine::SceneObject* root);

    // Finds the bone, and places the instance there once, as its child.
    void UpdateFromTransformInfo(Engine::SceneObject* root, const Parts& parts);
    void RefreshBoneId(Engine::SceneObject* root, std::string bone);

    // A component of the instance. Null if there is no instance, or if it lacks that component.
    template <class T> T* OnInstance() const { return prefabInstance ? prefabInstance.Get()->Get<T>() : nullptr; }

    template <class F> static void Fields(F& f)
    {
        f("prefab", &FXTrack::srcPrefab);
        f("isActive", &FXTrack::isActive);
        f("place", &FXTrack::transformInfo);
        f("events", &FXTrack::eventJson);
    }

protected:
    void OnCreate() override;
    void OnDestroy() override { ClearPrefab(); }

    virtual FXTransform& AddPlacement(Engine::SceneObject& instance) const;
    virtual bool TracksVisibility() const;
    void MakeInstance(std::string_view poolName = {});

    // The time as a share of the effect's length, not clamped. Nothing if there is no effect, or if it has no length.
    std::optional<float> Progress(float time) const;

private:
    float lastTime = 0;
    float runningTime = 0;
};

// The base of tracks that have no instance.
class FXPlainTrack : public FXTrack
{
public:
    bool UsesPrefab() const final { return false; }
};
