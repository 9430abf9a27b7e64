/*
 * Picks targets from a Move and launches projectiles at them. StartEvent collects the hits,
 * LaunchAt splits them by spawn mode, and ProcessProjectile works out the aim and the start and
 * hands both to a new FXProjectileTest, which runs on its own from there. The settings travel in
 * the event's own fields: TakeCustomInfo overwrites some of them, and FlightSettings copies them
 * afterwards.
 */
#include "fx/projectiles/FXProjectileTrack.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/FindObject.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/FXManager.h"
#include "fx/IFXBattle.h"

using namespace Engine;

namespace {

const ComponentClasses<FXProjectileTrack> projectileTrackClass;
const FXEventRegistration<FXSpawnProjectileEvent, FXProjectileTrack> spawnProjectileEventClass;

// A little less than a tick, so that rounding never makes a flight a tick too long.
constexpr float FLIGHT_SECONDS_PER_TICK = 0.033f;

// Where projectiles start: one row for each ProjectileSource, in their order.
struct SourceRule
{
    std::string_view arenaPoint; // the named point of the arena where they start

    // In a real battle, they start at this king tower instead. OWN is the tower on the target's side.
    std::optional<IFXBattle::Side> king;

    std::string_view targetBone; // the target's bone where they start; without bone and arenaPoint, the target itself
};
// Indexed by the enum's value, so a new ProjectileSource needs its row at the same position.
// ENEMY_TARGETBONE is 6, for example, and finds the bone "target". Row 5, for ENEMY_IMPACT, names
// nothing, which makes FindSource return the target itself.
const SourceRule SOURCE_RULES[] = {
    {}, // not read: with PLAYER, they start at the track's bone
    {.arenaPoint = "enemy_center_ground"},
    {.arenaPoint = "enemy_center_air"},
    {.arenaPoint = "friendly_center_ground"},
    {.arenaPoint = "friendly_center_air"},
    {},
    {.targetBone = "target"},
    {.targetBone = "fx_Root"},
    {.arenaPoint = "friendly_king_tower", .king = IFXBattle::Side::OTHER},
    {.arenaPoint = "enemy_king_tower", .king = IFXBattle::Side::OWN},
};

ProjectileAim::Scene DescribeLaunch(const FXTransformInfo& track, SceneObject& aimed)
{
    ProjectileAim::Scene scene{.aimed = aimed.WorldMatrix(),
                               .hasFxRoot = FXTrack::FindBone("fx_Root", &aimed) != nullptr,
                               .launchesFromRoot = track.attachmentBone == "Object_Root"};
    if (const SceneObject* bone = FXTrack::FindBone("target", &aimed)) {
        scene.targetBone = bone->WorldMatrix();
        scene.targetBoneLocal = bone->Position();
    }
    // The launcher is the track's bone even where FindSource picks another start, so
    // "Target_Radius" aims at the side that faces this bone.
    if (const SceneObject* launcher = track.parentObject.Get())
        scene.launcher = launcher->WorldPosition();
    return scene;
}

} // namespace

void FXProjectileTrack::Preload()
{
    for (const Template* piece : {hitProjectile.Get(), flightProjectile.Get()})
        if (piece)
            FXManager::Instance().PreloadProjectile(piece->Root().name);
}

void FXSpawnProjectileEvent::StartEvent()
{
    const IFXBattle* battle = IFXBattle::Existing();
    auto* move = dynamic_cast<Move*>(parentTrack->parentContainer.Get());
    if (!move || (battle && battle->IsFastUpdating()))
        return;

    // Stays empty without fromMenu: nothing is launched then, but the index below can still move
    // on.
    std::vector<FXHitData> hits;
    if (Setup::fromMenu && currentSpawnMode == ProjectileSpawnMode::ALL)
        hits = move->targetList;
    else if (Setup::fromMenu && move->ProjectileTarget())
        hits = {*move->ProjectileTarget()};
    else if (Setup::fromMenu)
        return;

    parentTrack->RefreshBoneId(move->targetEntity.Get(), parentTrack->transformInfo.attachmentBone);
    for (const FXHitData& hit : hits)
        LaunchAt(hit, dynamic_cast<const FXKrelCustomInfo*>(move->CustomInfo()));
    // Once for each event, not for each projectile: ALL with three targets still makes one call.
    if (advanceProjectileCounter)
        move->AdvanceProjectileIndex();
}

void FXSpawnProjectileEvent::LaunchAt(const FXHitData& hit, const FXKrelCustomInfo* custom)
{
    if (currentSpawnMode != ProjectileSpawnMode::SECONDARY) {
        ProcessProjectile(hit, std::nullopt, custom);
        return;
    }
    // No custom info is passed on, so these use the event's own projectileType, timeBasedTotalTime
    // and teamId.
    for (int i = 0; i < std::ssize(hit.secondaryTargetList); i++)
        ProcessProjectile(hit, i, nullptr);
}

void FXSpawnProjectileEvent::TakeCustomInfo(const FXKrelCustomInfo& custom)
{
    if (const IFXBattle* battle = IFXBattle::Existing();
        battle && useProjectileGameData && custom.ProjectileTime >= 0) {
        projectileType = ProjectileType::TIME;
        // With ProjectileTime 40 at tick 18, 40 - (18 + 2) leaves 20 ticks, or 0.66 seconds. If
        // the hit is two ticks away or less, the result is zero or negative, and the flight lands
        // in its first Refresh.
        timeBasedTotalTime = (custom.ProjectileTime - static_cast<float>(battle->TotalTicks() + PROJECTILE_BUFFER)) *
                             FLIGHT_SECONDS_PER_TICK;
    }
    if (useTeamColor)
        teamId = custom.TeamId;
}

SceneObject* FXSpawnProjectileEvent::FindSource(SceneObject& target) const
{
    const auto index = static_cast<size_t>(projectileSource);
    // The range check keeps a value beyond the table from reading past its end.
    if (projectileSource == ProjectileSource::PLAYER || index >= std::size(SOURCE_RULES))
        return parentTrack->transformInfo.parentObject.Get();
    const SourceRule& rule = SOURCE_RULES[index];
    // Without a battle this gives null, and ProcessProjectile then launches nothing. Without
    // fromMenu, the row's arenaPoint is used instead.
    if (rule.king && Setup::fromMenu)
        return IFXBattle::Existing() ? IFXBattle::Existing()->KingTower(target, *rule.king) : nullptr;
    if (!rule.arenaPoint.empty())
        return FXGlobals::FindArenaPoint(rule.arenaPoint);
    SceneObject* bone = rule.targetBone.empty() ? nullptr : FXTrack::FindBone(rule.targetBone, &target);
    return bone ? bone : &target;
}

FXProjectileTest::ProjectileInfo FXSpawnProjectileEvent::FlightSettings() const
{
    return {.impactOffset = ImpactOffset,
            .pType = projectileType,
            .timeBasedTotalTime = timeBasedTotalTime,
            .speed = Speed,
            .stopOnHit = StopOnHit,
            .calculateTrajectory = CalculateTrajectory,
            .trajectoryMultiplier = TrajectoryMultiplier,
            .clearPropsOnHit = ClearPropOnHit,
            .useImpactOrientation = UseImpactRotation,
            .useTeamColor = useTeamColor,
            .teamId = teamId};
}

void FXSpawnProjectileEvent::ProcessProjectile(const FXHitData& hit, std::optional<int> secondaryIndex,
                                               const FXKrelCustomInfo* custom)
{
    const auto* track = dynamic_cast<const FXProjectileTrack*>(parentTrack);
    SceneObject* primary = hit.target.Get();
    SceneObject* aimed = secondaryIndex ? hit.secondaryTargetList.at(*secondaryIndex).Get() : primary;
    if (!track || !primary || !aimed)
        return;
    // Must come before FlightSettings, which copies the fields that this changes.
    if (custom)
        TakeCustomInfo(*custom);

    const FXTransformInfo& placement = track->transformInfo;
    const auto aim = ProjectileAim::Find(DescribeLaunch(placement, *aimed), TargetArea, TargetOffset, impactBone);
    // The start is looked up on the primary target even if a secondary one is aimed at, so with
    // ENEMY_IMPACT the projectile flies from the primary target to the secondary one. Without a
    // parentObject there is no lookup, and src becomes the world's origin.
    const SceneObject* source = placement.parentObject ? FindSource(*primary) : nullptr;
    if (!aim || (placement.parentObject && !source))
        return;

    FXProjectileTest::ProjectileInfo info = FlightSettings();
    info.src = source ? source->ToWorld(placement.position) : glm::vec3(0);
    info.target = aim->point;
    // The array follows the order of ProjectileAim::Impact: NONE is 0 and gives null, AIMED is 1,
    // TARGET_BONE is 2. Reordering the enum alone would show hits at the wrong object.
    info.impact = std::array<SceneObject*, 3>{nullptr, aimed,
                                              FXTrack::FindBone("target", aimed)}[static_cast<size_t>(aim->impact)];
    info.useImpactRadius = aim->useImpactRadius;
    info.hitData = hit;
    info.secondaryTargetIndex = secondaryIndex.value_or(-1);
    if (const IFXBattle* battle = IFXBattle::Existing(); battle && Setup::fromMenu)
        info.splashDamageRange = battle->SplashDiameter(*primary) / 2;

    auto& flight = World::Instance().Create("Projectile").Add<FXProjectileTest>();
    // The prefabs and srcFX must be set before Initialize, because it launches at once and reads
    // them.
    flight.flightPrefab = track->flightProjectile;
    flight.hitPrefab = track->hitProjectile;
    flight.srcFX = track->parentContainer;
    flight.Initialize(info);
}
