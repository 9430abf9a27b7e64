#pragma once
// Starts other effects. An event may give an effect a name, by which another event stops it. Effects with a name also
// stop when the track's own effect ends.

#include "fx/effects/FX.h"

#include <map>

class FXECTrack final : public FXPlainTrack
{
public:
    void RegisterFXInstance(const std::string& instanceId, FX& child); // if the name is in use, nothing changes
    void UnRegisterFXInstance(const std::string& instanceId);          // stops the effect with this name

    void ClearPrefab() override;
    void Preload() override;

private:
    std::map<std::string, Engine::Handle<FX>> activeFX;
};

enum class ECSource
{
    SOURCE, // plays on the effect's own target; for a projectile's hit, on the unit that was hit
    TARGET, // plays on the target of the move's next projectile
};
JSON_ENUM(ECSource, SOURCE, TARGET)

class FXSpawnECEvent final : public FXEvent
{
public:
    using EC_SOURCE = ECSource;

    std::string EC_ID;
    std::string instanceId;
    EC_SOURCE instanceTransform = EC_SOURCE::SOURCE;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("EC_ID", &FXSpawnECEvent::EC_ID);
        f("instanceId", &FXSpawnECEvent::instanceId);
        f("instanceTransform", &FXSpawnECEvent::instanceTransform);
    }

private:
    Engine::SceneObject* FindTarget(const FXBase& effect) const;
};

class FXStopECEvent final : public FXEvent
{
public:
    std::string instanceId;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("instanceId", &FXStopECEvent::instanceId);
    }
};
