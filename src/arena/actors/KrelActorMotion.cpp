// An actor's position, direction and size.

#include "animation/Tween.h"
#include "arena/actors/KrelActor.h"
#include "arena/animation/KrelAnimator.h"
#include "battle/Coordinates.h"
#include "battle/game/KrelGame.h"
#include "fx/components/QuickLerp.h"
#include "render/materials/MaterialOverrideMixer.h"

#include <numeric>

namespace Krel {

using namespace Tzor::Simulation;

namespace {

// How fast an actor or its turret turns, in degrees per second.
constexpr float ATTACK_TURN = 800;
constexpr float WALK_TURN = 200;
constexpr float TURRET_RETURN = 40;

constexpr float ASIDE_SECONDS = 0.2f; // time in which an actor covers two thirds of its way to the side

constexpr float DROP_HEIGHT = 3;
constexpr float DROP_SECONDS = 0.13f;
constexpr float BOUNCE_SECONDS = 0.5f;
constexpr glm::vec3 BOUNCE{0.3f, 0.2f, 0.1f};

// The height of the ground at this z. The bridges arch over the river.
float GroundHeight(float z)
{
    // An upside-down parabola, cut off at the ground: z = 0 gives 0.33, z = 1.05 gives 0.33 * 0.75
    // = 0.2475, and from 2.1 on either side the max holds it at 0.
    constexpr float BRIDGE_HEIGHT = 0.33f, BRIDGE_REACH = 2.1f;
    return BRIDGE_HEIGHT * std::max(1 - z * z / (BRIDGE_REACH * BRIDGE_REACH), 0.f);
}

// Height is left out so that whoever turns along this way stays upright. The result isn't
// normalised, and it is zero if one object stands right above the other.
glm::vec3 LevelWay(const Engine::SceneObject& from, const Engine::SceneObject& to)
{
    return (to.WorldPosition() - from.WorldPosition()) * glm::vec3(1, 0, 1);
}

} // namespace

void KrelActor::SetLocalScale(const glm::vec3& factors)
{
    // Callers give sizes relative to the actor's normal one, so 1 is the normal size whatever
    // scaleFactor is. Code that reads Object().Scale() back must divide by scaleFactor first.
    Object().SetScale(factors * scaleFactor);
}

void KrelActor::FollowTick()
{
    // Drops the oldest of three positions and appends the newest, so it must run once per tick to
    // match the timing in UpdatePosition. Without an agent the last positions stay.
    if (agent)
        track = {track[1], track[2], PositionToWorld(agent.GetPosition())};
}

void KrelActor::UpdateActorPositionImmediate()
{
    // With three equal positions the interpolation gives this place at any time between ticks, so
    // nothing glides in from an old position. The agent must exist here.
    track.fill(PositionToWorld(agent.GetPosition()));
    UpdatePosition();
}

// Sets how far the actor is from its agent. The actor moves there smoothly, but jumps the first time: a rollback
// creates all actors again, and they must not seem to step aside then.
void KrelActor::KeepAside(const glm::vec3& distance)
{
    // An empty wantedAside marks the first call, so this test has to come before the assignment
    // below.
    if (!wantedAside)
        aside = distance;
    wantedAside = distance;
}

glm::vec3 KrelActor::Foot() const
{
    return (foot ? foot.Get() : &Object())->WorldPosition();
}

glm::vec3 KrelActor::Head() const
{
    return (head ? head.Get() : &Object())->WorldPosition();
}

// Follows up to two ticks behind the agent, so that there is always a next position to move to.
void KrelActor::UpdatePosition()
{
    // Without a manager there is no tick time, and 2 selects the newest position, track[2].
    const float ticks = ActorManager::Existing() ? ActorManager::Existing()->TicksSinceLastTick() : 2;
    // 0.5 ticks lie halfway from track[0] to track[1], and 1.25 ticks a quarter of the way from
    // track[1] to track[2]. The second stretch is used when the next tick is late; once FollowTick
    // shifts the track, the same place is reached from the first stretch again.
    const glm::vec3 place =
        ticks < 1 ? Engine::Lerp(track[0], track[1], ticks) : Engine::Lerp(track[1], track[2], ticks - 1);
    // Actors that fly or are still dropping keep the height they have, otherwise this would pull a
    // dropping actor to the ground in every frame.
    const bool walks = data->GetMoveType() == GameplayCommon::MovementTypes::GROUND && !isDropping;
    Object().SetPosition(
        {place.x + aside.x, walks ? GroundHeight(place.z + aside.z) : Object().Position().y, place.z + aside.z});
    // A flying body gets its height here, including the upward part of aside, which the object
    // itself ignores.
    if (Engine::SceneObject* body = flyingBody.Get())
        body->SetPosition({body->Position().x, flightHeight + aside.y, body->Position().z});
}

void KrelActor::UpdateActor(float dt)
{
    if (!agent)
        return;
    UpdateOpacity(dt);
    // Buildings, and actors with an objective above 0, get no new position or facing here; just
    // their turret moves.
    if (objective > 0 || data->GetMoveType() == GameplayCommon::MovementTypes::BUILDING)
        return UpdateTurret(dt);
    // The exponential makes the speed independent of the frame rate: one step of 0.2 s covers 63%
    // of the way, and so do two steps of 0.1 s. Without a wanted distance the difference is zero
    // and aside stays.
    aside += (wantedAside.value_or(aside) - aside) * (1 - std::exp(-dt / ASIDE_SECONDS));
    UpdatePosition();
    // Here rotationSpeed counts full turns per second, whereas UpdateTurret uses it as a factor on
    // ATTACK_TURN. An actor with a spinning part doesn't turn to face anything.
    if (Engine::SceneObject* spinning = animControl ? AnimControl()->rotationObject.Get() : nullptr)
        spinning->SetEulerAngles({0, spinning->EulerAngles().y + AnimControl()->rotationSpeed * dt * 360, 0});
    else if (data->IsTroop())
        UpdateFacing(dt);
}

void KrelActor::UpdateOpacity(float dt)
{
    constexpr float FADE_SECONDS = 0.2f, RETURN_SECONDS = 0.6f;
    constexpr float THIN = 0.6f; // shows who stands behind, and the actor can still be recognised
    // The whole fade spans 0.4, so 0.1 s of hiding others takes opacity from 1 to 0.8, and 0.1 s
    // of returning adds about 0.07.
    const float next =
        std::clamp(opacity + (1 - THIN) * (hidesOthers ? -dt / FADE_SECONDS : dt / RETURN_SECONDS), THIN, 1.f);
    // Stores the new opacity and compares the old one with it. The clamp yields exact end values,
    // so the materials are left alone once a fade is over.
    if (std::exchange(opacity, next) == next)
        return;
    MaterialOverrideMixer::SetOpacity(Object(), opacity);
}

void KrelActor::UpdateFacing(float dt)
{
    // A sum serves as the mean, since its length doesn't matter for a direction. It is taken
    // before this frame's sample replaces the oldest, which smooths sudden changes of direction.
    const glm::vec3 mean = std::accumulate(directions.begin(), directions.end(), glm::vec3(0));
    directionIndex = (directionIndex + 1) % directions.size();
    glm::vec3& sample = directions[directionIndex];
    float turn = 0;
    if (isAttacking) {
        const KrelActor* target = Target();
        if (!target)
            return;
        sample = Engine::Normalized(LevelWay(Object(), target->Object()));
        // During a knockback the direction is still recorded, but the actor doesn't turn.
        turn = agent.KnockbackCount() == 0 ? ATTACK_TURN : 0;
    } else if (isMoving) {
        sample = Engine::Normalized(glm::vec3(agent.MoveX(), 0, agent.MoveY()));
        turn = WALK_TURN;
    } else {
        // An idle actor fills the samples with its present facing, so its next turn starts gently
        // from there.
        sample = Object().Forward();
    }
    // Opposite samples can cancel out to zero, which gives no direction to look in.
    if (turn > 0 && mean != glm::vec3(0))
        Object().SetRotation(Engine::RotateTowards(Object().Rotation(), Engine::LookRotation(mean), turn * dt));
}

// The turret turns about the model's own upright axis, since the model leans.
void KrelActor::UpdateTurret(float dt)
{
    Engine::SceneObject* turret = cannonBase.Get();
    if (!turret)
        return;
    const KrelAnimator* rules = AnimControl();
    const auto turn = [&](const glm::vec3& way, float degreesASecond) {
        // The way is brought into the parent's frame before its height is dropped; dropping it in
        // world space would tilt the turret on a leaning model.
        const glm::vec3 local = glm::inverse(turret->Parent()->WorldRotation()) * way;
        const glm::quat wanted = Engine::LookRotation({local.x, 0, local.z});
        turretRotation = Engine::RotateTowards(turretRotation, wanted, degreesASecond * dt);
        turret->SetRotation(turretRotation);
        return Engine::Angle(turretRotation, wanted);
    };
    if (const KrelActor* target = Target()) {
        turn(LevelWay(Object(), target->Object()), ATTACK_TURN * (rules ? rules->rotationSpeed : 1));
        rotationTimer = 0;
        return;
    }
    // The timer counts the seconds without a target. With a delay of 2 s, a turret 80 degrees off
    // holds still for 2 s, then takes another 2 s to return at 40 degrees per second. A speed of 0
    // still writes the held rotation and measures the angle.
    const bool turnsBack = rotationTimer >= (rules ? rules->rotationDelay : 0);
    rotationTimer += dt;
    if (turn(Object().Forward(), turnsBack ? TURRET_RETURN : 0) <= 1)
        rotationTimer = 0;
}

void KrelActor::SpawnLerp(bool forceLerp)
{
    // Without the drop there is no landing either, so the sound is played here and no LAND event
    // follows.
    if ((!forceLerp && !data->IsTroop()) || ActorManager::IsCatchingUp())
        return PlaySpawnAudio();
    const auto card = KrelGame::Instance().Simulation().GameDataProvider().GetCardModel(data->cardID);
    const bool isHorde = card && !card->summonCount.empty() && card->summonCount.front() > 1;
    isDropping = true;
    Object().Add<QuickLerp>().Initialize(Object().WorldPosition(), DROP_SECONDS, DROP_HEIGHT, isHorde,
                                         [this] { OnLanded(); });
}

void KrelActor::OnLanded()
{
    // Cleared first, so that the next UpdatePosition puts a walking actor on the ground again.
    isDropping = false;
    PlaySpawnAudio();
    OnAIEvent({agentIndex, AIEventTypes::LAND, {}});
    Engine::Tween::Value(Object(), 0, 1, BOUNCE_SECONDS, [this](float share) {
        // One and a half sine waves that die away: at a share of 1/6 the width is 1 + 0.3 * 0.69 =
        // 1.21, at 1/2 it is 0.925, and at 1 the size is normal again.
        SetLocalScale(1.f + BOUNCE * std::sin(share * 3 * Engine::PI) * (1 - share) * (1 - share));
    });
}

void KrelActor::ApplyScaleConfig(const ScaleUnitConfig& config)
{
    // Two pulses at once would overwrite each other's scale. The new one starts from the size that
    // the old one left.
    scalePulse.Stop();
    scalePulse = StartRoutine(ScalePulse(config));
}

// The config is taken by value because the routine outlives the call that starts it.
Engine::Routine KrelActor::ScalePulse(ScaleUnitConfig config)
{
    constexpr int TICK_MS = AISystem::MILISECONDS_PER_TICK;
    int enter = static_cast<int>(config.enterSeconds * 1000 / TICK_MS);
    int exit = static_cast<int>(config.exitSeconds * 1000 / TICK_MS);
    const int hold = config.durationMs / TICK_MS - enter - exit;
    if (hold < 0) { // if enter + exit exceed the stun, both become even longer, so the squash outlasts it
        enter -= hold / 2;
        exit -= hold / 2;
    }
    const std::tuple<glm::vec3, glm::vec3, int> phases[] = {{Object().Scale() / scaleFactor, config.scale, enter},
                                                            {config.scale, config.scale, hold},
                                                            {config.scale, glm::vec3(1), exit}};
    for (const auto& [from, to, ticks] : phases) {
        const int start = AISystem::GetTotalFixedUpdateCount();
        // Time is counted in simulation ticks, not frames. A phase of zero or fewer ticks is
        // skipped without a division, and one ends early if the tick count falls below its start.
        // Either way its end scale is set afterwards.
        for (int passed = 0; passed >= 0 && passed < ticks; passed = AISystem::GetTotalFixedUpdateCount() - start) {
            SetLocalScale(Engine::Lerp(from, to, static_cast<float>(passed) / ticks));
            co_await Engine::NextFrame();
        }
        SetLocalScale(to);
    }
}

} // namespace Krel
