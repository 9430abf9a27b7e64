/*
 * Runs a projectile from launch to removal. Initialize fixes the place and duration, Launch starts
 * the flight piece, and each Refresh then makes one step: Fly until currentTime reaches totalTime,
 * Land once, then the hit piece until both pieces are over. Refresh is driven by the battle's
 * ticks or, with forceStandardUpdate, by frames. inFlight tells the two phases apart and also
 * keeps the Move's reports of created and destroyed projectiles in pairs.
 */
#include "fx/projectiles/ProjectileFlight.h"

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/FXManager.h"
#include "fx/FXPoolManager.h"
#include "fx/IFXBattle.h"
#include "fx/projectiles/FXKrelParticleSplash.h"
#include "fx/projectiles/ProjectileAim.h"
#include "fx/props/FXPropTrack.h"
#include "render/materials/MaterialOverrideMixer.h"

using namespace Engine;

namespace {

constexpr float LOOK_AHEAD = 0.1f; // a piece on an arc points to where it will be after these seconds

bool IsOver(const Handle<FXProjectile>& piece)
{
    // A missing piece counts as finished, so a projectile without a hit piece can still be
    // removed.
    return !piece || piece.Get()->HasFinished();
}

void AdvancePiece(const Handle<FXProjectile>& piece, float dt)
{
    if (piece)
        piece.Get()->UpdateState(dt);
}

} // namespace

SceneObject& FXProjectileTest::TakeBlank(std::string_view poolKey, std::string plainName)
{
    return FXManager::usePooling ? FXPoolManager::Instance().Get(poolKey)
                                 : World::Instance().Create(std::move(plainName));
}

void FXProjectileTest::Initialize(const ProjectileInfo& projectile)
{
    IFXBattle* battle = IFXBattle::Existing();
    if (battle && battle->IsFastUpdating())
        return;
    if (battle && Setup::fromMenu)
        battle->RegisterTickUpdate({this, &FXProjectileTest::UpdateTicks});

    info = projectile;
    const auto& others = info.hitData.secondaryTargetList;
    // An index outside the list, such as -1, selects the primary target.
    const bool isSecondary = info.secondaryTargetIndex >= 0 && info.secondaryTargetIndex < std::ssize(others);
    targetEntity = isSecondary ? others[info.secondaryTargetIndex] : info.hitData.target;

    const SceneObject* impact = info.impact.Get();
    // Read once at the launch, so a unit that walks on doesn't take this point with it.
    impactPos = (impact ? impact->WorldPosition() : info.target) + info.impactOffset;
    Object().SetWorldRotation(impact && info.useImpactOrientation ? impact->WorldRotation()
                                                                  : LookRotation(info.target - info.src));
    hitEntity = &TakeBlank("hitentity", "hit_" + (targetEntity ? targetEntity.Get()->name : std::string()));

    // A distance of 10 at speed 5 takes 2 seconds. A speed of 0 gives a time of 0 instead of a
    // division by zero.
    if (info.pType == ProjectileType::TIME)
        totalTime = info.timeBasedTotalTime;
    else
        totalTime = info.speed > 0 ? glm::distance(info.src, info.target) / info.speed : 0;
    Launch();
    // Places the piece without letting time pass. If totalTime is 0 or less, the projectile
    // already lands here.
    Refresh(0);
}

void FXProjectileTest::Launch()
{
    const Template* source = flightPrefab.Get();
    SceneObject& object =
        source ? FXPoolManager::Take(*source) : TakeBlank("basic_projectile", "basic_projectile_nonpooled");
    if (source && info.useTeamColor)
        for (Renderer* renderer : object.GetAllBelow<Renderer>(Search::ALL))
            MaterialOverrideMixer::SetTeam(renderer, info.teamId);
    object.SetWorldPosition(info.src);
    object.SetWorldRotation(Object().WorldRotation());

    auto& piece = object.GetOrAdd<FXProjectile>();
    flightInstance = &piece;
    piece.SetTarget(&object, nullptr);
    // Must be set before SetFXState(PLAYING) below, which copies it into fxLength.
    piece.projectileLength = totalTime;
    piece.FXPropCreatedCallback = srcFX ? srcFX.Get()->FXPropCreatedCallback : nullptr;
    LoadPiece(piece);
    piece.ForEachTrack([&](const FXTrack& track) {
        if (auto* splash = track.OnInstance<FXKrelParticleSplash>())
            splash->Initialize(object, info.target, totalTime, info.splashDamageRange);
    });
    piece.SetFXState(FXBase::FXState::PLAYING);

    inFlight = true;
    // LeaveFlight makes the matching call to ProjectileDestroyed.
    if (auto* move = dynamic_cast<Move*>(srcFX.Get()))
        move->ProjectileCreated();
}

void FXProjectileTest::LoadPiece(FXProjectile& piece) const
{
    piece.currentTime = 0;
    piece.FXECStart = srcFX ? srcFX.Get()->FXECStart : nullptr;
    piece.SerializeIn(piece.Object().name);
    piece.InitializeAssets();
}

glm::vec3 FXProjectileTest::CalculateFlightProjectilePosition(float t) const
{
    // Avoids dividing by zero, and keeps the look-ahead of PlaceFlightPiece from going past the
    // target.
    if (totalTime == 0 || t >= totalTime)
        return info.target;
    const glm::vec3 straight = Lerp(info.src, info.target, t / totalTime);
    // gravity points down, so subtracting it lifts the path. The lift is 0 at both ends and
    // greatest halfway: with totalTime 2, t 1 and a multiplier of 1 it is 9.8 * 0.5 * 1 * 1 = 4.9.
    return info.calculateTrajectory ? straight - gravity * (0.5f * t * (totalTime - t) * info.trajectoryMultiplier)
                                    : straight;
}

void FXProjectileTest::PlaceFlightPiece() const
{
    SceneObject& piece = flightInstance.Get()->Object();
    const glm::vec3 place = CalculateFlightProjectilePosition(currentTime);
    piece.SetWorldPosition(place);
    // At the end both points are the target and give no direction, so the piece keeps its last
    // rotation. Straight flights keep the rotation from the launch.
    if (const glm::vec3 ahead = CalculateFlightProjectilePosition(currentTime + LOOK_AHEAD);
        info.calculateTrajectory && ahead != place)
        piece.LookAt(ahead);
}

void FXProjectileTest::UpdateTicks(float dt)
{
    // Tests the opposite of OnUpdate's condition, so that a projectile isn't advanced by ticks and
    // frames at once.
    if (!FXGlobals::isAuthoring && !forceStandardUpdate)
        Refresh(dt);
}

void FXProjectileTest::OnUpdate()
{
    if (forceStandardUpdate)
        Refresh(static_cast<float>(Clock::Instance().FrameTime()));
}

void FXProjectileTest::Refresh(float dt)
{
    if (!flightInstance)
        return;
    // The last step can overshoot: 0.6 of 0.5 seconds becomes 0.5, so that Fly ends exactly on the
    // target.
    currentTime = std::min(currentTime, totalTime);
    if (info.pType == ProjectileType::DISTANCE && (inFlight || !info.stopOnHit))
        PlaceFlightPiece();

    // Holds the state before this step, so the object is destroyed one step after the hit piece is
    // found to be over, at the earliest.
    const bool wasShuttingDown = shutdownInProgress;
    if (inFlight) {
        Fly();
    } else {
        AdvancePiece(hitInstance, dt);
        shutdownInProgress = shutdownInProgress || IsOver(hitInstance);
    }
    // The flight piece advances after landing too, because removal waits until its tracks have
    // stopped playing.
    AdvancePiece(flightInstance, dt);
    currentTime += dt;
    if (wasShuttingDown && IsOver(hitInstance) && IsOver(flightInstance))
        Object().Destroy();
}

void FXProjectileTest::Fly()
{
    // Covers zero and negative times, by which the Lerp below must not divide. With DISTANCE, this
    // object follows the straight line while the piece may fly an arc; with TIME, only the piece
    // moves.
    if (totalTime <= std::numeric_limits<float>::denorm_min())
        Object().SetWorldPosition(info.target);
    else if (info.pType == ProjectileType::DISTANCE)
        Object().SetWorldPosition(Lerp(info.src, info.target, currentTime / totalTime));
    else
        PlaceFlightPiece();
    if (currentTime >= totalTime)
        Land();
}

void FXProjectileTest::LeaveFlight()
{
    // The exchange clears inFlight even without a Move. Land and OnDestroy both come here, and
    // only the first call after a launch reports to the Move.
    if (auto* move = dynamic_cast<Move*>(srcFX.Get()); std::exchange(inFlight, false) && move)
        move->ProjectileDestroyed();
}

glm::vec3 FXProjectileTest::ImpactPoint() const
{
    const SceneObject* bone = info.useImpactRadius ? info.impact.Get() : nullptr;
    // The ring is taken around the bone's parent where it stands at the landing, and impactOffset
    // isn't added; impactPos dates from the launch and includes it.
    return bone && bone->Parent() ? ProjectileAim::OnRing(bone->Parent()->WorldPosition(), bone->Position(), info.src)
                                  : impactPos;
}

void FXProjectileTest::Land()
{
    FXProjectile& flown = *flightInstance.Get();
    if (info.clearPropsOnHit)
        flown.ClearInstances(&typeid(FXPropTrack));
    flown.Stop();
    LeaveFlight();
    // hitInstance stays null here, so only the flight piece still delays the removal.
    if (!hitPrefab || !hitEntity)
        return;

    auto& piece = FXPoolManager::Take(*hitPrefab.Get()).GetOrAdd<FXProjectile>();
    hitInstance = &piece;
    for (SceneObject* object : {&piece.Object(), hitEntity.Get()}) {
        object->SetWorldPosition(ImpactPoint());
        object->SetRotation(flown.Object().Rotation());
    }
    piece.SetTarget(hitEntity.Get(), targetEntity.Get());
    LoadPiece(piece);
    piece.SetFXState(FXBase::FXState::PLAYING);
}

void FXProjectileTest::OnDestroy()
{
    if (IFXBattle* battle = IFXBattle::Existing())
        battle->UnregisterTickUpdate({this, &FXProjectileTest::UpdateTicks});
    // Reports a projectile that is destroyed before it lands; after a landing this does nothing.
    LeaveFlight();
    for (FXProjectile* piece : {flightInstance.Get(), hitInstance.Get()}) {
        if (piece) {
            piece->DestroyAssets();
            FXPoolManager::GiveBack(&piece->Object());
        }
    }
    FXPoolManager::GiveBack(hitEntity.Get());
}
