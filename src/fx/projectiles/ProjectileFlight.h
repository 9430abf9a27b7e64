#pragma once
// The flight of one projectile, on an object "Projectile" of its own. It moves a flight piece from the source to the
// target, one step for each tick of the battle, plays a hit piece there, and destroys its object when both have
// finished.

#include "fx/effects/AttackEffect.h"
#include "fx/projectiles/FXProjectile.h"

enum class ProjectileType
{
    DISTANCE, // takes as long as the distance divided by the speed
    TIME,     // takes ProjectileInfo::timeBasedTotalTime seconds
};
JSON_ENUM(ProjectileType, DISTANCE, TIME)

class FXProjectileTest final : public Engine::Component
{
public:
    using ProjectileType = ::ProjectileType;

    struct ProjectileInfo
    {
        glm::vec3 src{0, 0, 0};
        glm::vec3 target{0, 0, 0};
        // The hit is shown where this object stood at the launch. Null: where the flight ends.
        Engine::Handle<Engine::SceneObject> impact;
        glm::vec3 impactOffset{0, 0, 0};
        FXHitData hitData;
        int secondaryTargetIndex = -1; // -1: the primary target
        ProjectileType pType = ProjectileType::DISTANCE;
        float timeBasedTotalTime = 0;
        float speed = 1;
        bool stopOnHit = true;
        bool calculateTrajectory = false;
        float trajectoryMultiplier = 1;
        bool clearPropsOnHit = true;
        float splashDamageRange = 0;
        bool useImpactOrientation = false;
        bool useImpactRadius = false;
        bool useTeamColor = false;
        int teamId = 0;
    };

    static constexpr glm::vec3 gravity{0, -9.8f, 0};

    Engine::AssetRef<Engine::Template> flightPrefab; // the pieces for flight and hit; either may be missing
    Engine::AssetRef<Engine::Template> hitPrefab;
    Engine::Handle<FXBase> srcFX;
    bool forceStandardUpdate = false; // advances in each frame; needed once the battle's ticks have ended

    void Initialize(const ProjectileInfo& projectile);
    void Refresh(float dt);
    void UpdateTicks(float dt);

    glm::vec3 CalculateFlightProjectilePosition(float t) const;
    float FlightTime() const { return totalTime; }
    bool IsInFlight() const { return inFlight; }

private:
    void OnUpdate() override;
    void OnDestroy() override;

    static Engine::SceneObject& TakeBlank(std::string_view poolKey, std::string plainName);
    void Launch();
    void LoadPiece(FXProjectile& piece) const;
    void PlaceFlightPiece() const;
    void Fly();
    void Land();
    void LeaveFlight();
    glm::vec3 ImpactPoint() const;

    ProjectileInfo info;
    glm::vec3 impactPos{0, 0, 0};
    float currentTime = 0;
    float totalTime = 0;
    bool inFlight = false;
    bool shutdownInProgress = false;
    Engine::Handle<FXProjectile> flightInstance;
    Engine::Handle<FXProjectile> hitInstance;
    Engine::Handle<Engine::SceneObject> hitEntity; // marks the place of the impact, and is the target of the hit piece
    Engine::Handle<Engine::SceneObject> targetEntity;
};
