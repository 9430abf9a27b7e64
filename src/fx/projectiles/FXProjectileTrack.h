#pragma once
// Launches projectiles from its bone at the targets of its Move. It launches nothing if its effect isn't a Move, while
// the battle catches up, or if an object that it needs is missing.

#include "fx/projectiles/ProjectileAim.h"
#include "fx/projectiles/ProjectileFlight.h"

class FXProjectileTrack final : public FXPlainTrack
{
public:
    Engine::AssetRef<Engine::Template> flightProjectile; // either may be missing; each has an FXProjectile on its root
    Engine::AssetRef<Engine::Template> hitProjectile;

    bool NeedsHitTargets() const override { return true; }
    void Preload() override;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("flightProjectile", &FXProjectileTrack::flightProjectile);
        f("hitProjectile", &FXProjectileTrack::hitProjectile);
    }
};

enum class ProjectileSpawnMode
{
    SINGLE,    // one projectile, at the move's next target
    ALL,       // one at each target of the move
    SECONDARY, // one at each secondary target of the move's next target
};
JSON_ENUM(ProjectileSpawnMode, SINGLE, ALL, SECONDARY)

// Where the projectile starts. ENEMY is the side of its target, FRIENDLY the other side.
enum class ProjectileSource
{
    PLAYER, // at the track's bone
    ENEMY_CENTER_GROUND,
    ENEMY_CENTER_AIR,
    FRIENDLY_CENTER_GROUND,
    FRIENDLY_CENTER_AIR,
    ENEMY_IMPACT,
    ENEMY_TARGETBONE,
    ENEMY_FX_ROOT,
    FRIENDLY_KING_TOWER,
    ENEMY_KING_TOWER,
};
JSON_ENUM(ProjectileSource, PLAYER, ENEMY_CENTER_GROUND, ENEMY_CENTER_AIR, FRIENDLY_CENTER_GROUND, FRIENDLY_CENTER_AIR,
          ENEMY_IMPACT, ENEMY_TARGETBONE, ENEMY_FX_ROOT, FRIENDLY_KING_TOWER, ENEMY_KING_TOWER)

class FXSpawnProjectileEvent final : public FXEvent
{
public:
    using ImpactBone = ProjectileImpactBone;
    using ProjectileSpawnMode = ::ProjectileSpawnMode;
    using ProjectileSource = ::ProjectileSource;

    // Launching and landing take this many ticks together. The flight gets the rest of the time until the hit.
    static constexpr int PROJECTILE_BUFFER = 2;

    ProjectileSpawnMode currentSpawnMode = ProjectileSpawnMode::SINGLE;
    bool advanceProjectileCounter = true;
    ProjectileSource projectileSource = ProjectileSource::PLAYER;

    std::string TargetArea; // the part of the target at which the projectile is aimed; see ProjectileAim
    glm::vec3 TargetOffset{0, 0, 0};
    ImpactBone impactBone = ImpactBone::FLIGHT_TARGET;
    glm::vec3 ImpactOffset{0, 0, 0};
    bool UseImpactRotation = false;

    ProjectileType projectileType = ProjectileType::DISTANCE;
    float Speed = 1;
    float timeBasedTotalTime = 0;
    bool useProjectileGameData = false; // lands in the tick of the simulation's hit, if the move knows that tick
    bool CalculateTrajectory = false;
    float TrajectoryMultiplier = 1;
    bool StopOnHit = true;
    bool ClearPropOnHit = true;

    bool useTeamColor = false; // takes the colour of the move's team or, if that is unknown, of teamId
    int teamId = 0;

    void StartEvent() override;

    // Launches one projectile: at the primary target, or at the secondary target with this index.
    void ProcessProjectile(const FXHitData& hit, std::optional<int> secondaryIndex, const FXKrelCustomInfo* custom);

    template <class F> static void Fields(F& f)
    {
        using E = FXSpawnProjectileEvent;
        FXEvent::Fields(f);
        f("Speed", &E::Speed);
        f("TargetArea", &E::TargetArea);
        f("useProjectileGameData", &E::useProjectileGameData);
        f("useTeamColor", &E::useTeamColor);
        f("teamId", &E::teamId);
        f("advanceProjectileCounter", &E::advanceProjectileCounter);
        f("projectileType", &E::projectileType);
        f("timeBasedTotalTime", &E::timeBasedTotalTime);
        f("impactBone", &E::impactBone);
        f("CalculateTrajectory", &E::CalculateTrajectory);
        f("TrajectoryMultiplier", &E::TrajectoryMultiplier);
        f("StopOnHit", &E::StopOnHit);
        f("ClearPropOnHit", &E::ClearPropOnHit);
        f("UseImpactRotation", &E::UseImpactRotation);
        f("TargetOffset", &E::TargetOffset);
        f("ImpactOffset", &E::ImpactOffset);
        f("currentSpawnMode", &E::currentSpawnMode);
        f("projectileSource", &E::projectileSource);
    }

private:
    void LaunchAt(const FXHitData& hit, const FXKrelCustomInfo* custom);
    void TakeCustomInfo(const FXKrelCustomInfo& custom);
    Engine::SceneObject* FindSource(Engine::SceneObject& target) const;
    FXProjectileTest::ProjectileInfo FlightSettings() const;
};
