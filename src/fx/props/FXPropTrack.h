#pragma once
// A track whose instance is hidden at first. Its events show the instance, leave copies of it behind as props
// (FXPropManager), or show, hide and copy the objects that the effect's target holds (FXPropController).

#include "fx/effects/FXTrack.h"

class FXPropTrack final : public FXTrack
{
public:
    bool restorePropsOnCleanup = false; // when the effect ends, everything that its target holds is shown again

    void Initialize() override;
    void ClearPrefab() override;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("restorePropsOnCleanup", &FXPropTrack::restorePropsOnCleanup);
    }

private:
    bool TracksVisibility() const override { return true; }
};

class FXEnablePropPrefabEvent final : public FXEvent
{
public:
    bool isEnabled = true;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("isEnabled", &FXEnablePropPrefabEvent::isEnabled);
    }
};

// The base of events that name a prop.
class FXPropIdEvent : public FXEvent
{
public:
    std::string propId;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("propId", &FXPropIdEvent::propId);
    }

protected:
    Engine::SceneObject* Spawn(const Engine::SceneObject& original) const; // places the copy like the track's instance
};

// Makes a prop from the track's instance.
class FXSpawnPropEvent final : public FXPropIdEvent
{
public:
    void StartEvent() override;
};

// Makes a prop from an object that the target's FXPropController lists: copies that object or the first one above it
// that has the tag "prop".
class FXSpawnPropFromControllerEvent final : public FXPropIdEvent
{
public:
    static constexpr std::string_view PROP_TAG = "prop";

    int propIndex = 0;

    void StartEvent() override;
    static Engine::SceneObject* FindFirstWithTag(std::string_view tag, Engine::SceneObject* object);

    template <class F> static void Fields(F& f)
    {
        FXPropIdEvent::Fields(f);
        f("propIndex", &FXSpawnPropFromControllerEvent::propIndex);
    }
};

class FXDestroyPropEvent final : public FXPropIdEvent
{
public:
    void StartEvent() override;
};

// Shows or hides an object that the target's FXPropController lists.
class FXUpdatePropControllerEvent final : public FXEvent
{
public:
    bool isEnabled = true;
    int propIndex = 0;
    bool updateChildren = false;

    void Initialize() override;
    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("isEnabled", &FXUpdatePropControllerEvent::isEnabled);
        f("propIndex", &FXUpdatePropControllerEvent::propIndex);
        f("updateChildren", &FXUpdatePropControllerEvent::updateChildren);
    }
};
