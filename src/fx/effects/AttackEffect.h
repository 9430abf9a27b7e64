#pragma once
// The effect of a unit's attack or ability. It lasts as long as the clip `targetAnim`. FXManager doesn't advance it:
// the code that loads it must set its targets, play it and advance it. It destroys its object once its particles are
// gone and its projectiles have landed.

#include "animation/Clip.h"
#include "fx/effects/FXBase.h"

// One target of a move.
struct FXHitData
{
    Engine::Handle<Engine::SceneObject> target;
    std::vector<Engine::Handle<Engine::SceneObject>> secondaryTargetList;
    int HitID = 0;
    int SecondaryID = -1;
    int hitEventIndex = 0; // which of the move's hits has struck this target; set when that hit fires
};

struct FXCustomInfo
{
    virtual ~FXCustomInfo() = default;
};

struct FXKrelCustomInfo : FXCustomInfo
{
    float ProjectileSpeed = -1;
    float ProjectileTime = -1; // the tick in which the simulation applies the hit; -1: unknown
    int TeamId = 0;
};

class Move : public FXBase
{
public:
    Engine::AssetRef<Engine::Clip> targetAnim;
    std::vector<FXHitData> targetList;
    int currentHitEventIndex = 0;

    void SetTargets(std::vector<FXHitData> targets) { targetList = std::move(targets); }
    const FXHitData* ProjectileTarget() const; // the target of the next projectile; null if there is none

    const FXCustomInfo* CustomInfo() const { return customInfo.get(); } // may be null
    void SetCustomInfo(std::shared_ptr<const FXCustomInfo> info) { customInfo = std::move(info); }

    void Play() override; // does nothing if the move has projectiles but no targets
    void Play(float delaySeconds);
    Engine::Routine PlayDelayed(int fixedSteps);
    void UpdateState(float dt) override;
    bool HasFinished() override;

    // Tells the listener that a target has been hit: the next one, or that of `hit`.
    void FireHitEvent();
    void FireHitEvent(FXHitData& hit);

    void ProjectileCreated() { projectilesInFlight++; }
    void ProjectileDestroyed() { projectilesInFlight = std::max(projectilesInFlight - 1, 0); }

    template <class F> static void Fields(F& f)
    {
        FXBase::Fields(f);
        f("targetAnim", &Move::targetAnim);
    }

private:
    float OwnLength() const override;

    std::shared_ptr<const FXCustomInfo> customInfo;
    int projectilesInFlight = 0;
};
