/*
 * Keeps a list of particles that are born, move and die in steps of time. StepFrame once a frame,
 * or a loop in Simulate or Rewind, calls Advance, which first moves the live particles and then
 * lets EmitDue work out how many are due from bursts, rate and distance. Births end in Bear, which
 * gives each particle an index that no live one has. The state decides whether time runs and
 * particles are born; a stopped system still moves those it has.
 */
#include "particles/ParticleSystem.h"

#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace Engine {

namespace {

const ComponentClasses<ParticleSystem> particleSystemClass;

constexpr float LONGEST_STEP = 1.f / 30; // seconds; Simulate divides longer times into several steps
// Keeps rounds and lifetimes above zero, since EmitDue and Particle::Age divide by them.
constexpr float SHORTEST_ROUND = 0.01f;
constexpr float SWAY_TEMPO = 4;      // radians a second
constexpr float GROUND_GRIP = 0.55f; // a bouncing particle keeps this share of its sideways speed and its spin

struct Birthplace
{
    glm::vec3 position;
    glm::vec3 direction;
};

// Picks a distance between the radii so that particles spread evenly over the area between them.
float PickDistance(const FloatRange& radius)
{
    // Area grows with the square of the radius, so the squares are drawn evenly: from 0 to 2, half
    // of the picks lie below 1.41, within half of the area.
    return std::sqrt(FloatRange(radius.from * radius.from, radius.to * radius.to).Pick());
}

Birthplace PickBirthplace(const ParticleSettings& settings, float bearing)
{
    const float across = std::sin(glm::radians(bearing)), along = std::cos(glm::radians(bearing));
    switch (settings.shape) {
    case EmitterShape::DISC: {
        const float rise = glm::radians(settings.rise.Pick());
        const glm::vec3 out(across, 0, along);
        return {out * PickDistance(settings.radius), out * std::cos(rise) + glm::vec3(0, std::sin(rise), 0)};
    }
    case EmitterShape::CIRCLE:
        return {glm::vec3(across, along, 0) * PickDistance(settings.radius), {across, along, 0}};
    case EmitterShape::BOX:
        return {settings.box * (glm::vec3(Random::Value(), Random::Value(), Random::Value()) - 0.5f), {0, 1, 0}};
    case EmitterShape::SPHERE:
        break;
    }
    const glm::vec3 out = Random::OnUnitSphere();
    return {out * settings.radius.Pick(), out};
}

} // namespace

void ParticleSystem::OnCreate()
{
    World::Instance().At(FramePhase::PARTICLES).Add({this, &ParticleSystem::StepFrame});
}

void ParticleSystem::OnEnable()
{
    if (playOnAwake)
        Play();
}

void ParticleSystem::OnDisable()
{
    Stop(false);
    Clear(false);
}

void ParticleSystem::Rewind()
{
    time = 0;
    owed = 0;
    lastPlace.reset();
    if (!loop || !prewarm)
        return;
    // Advance emits nothing in a stopped system, so the state must change before the warm-up. Play
    // and Simulate set their own state afterwards.
    state = State::PAUSED;
    for (float left = delay + lifetime.Max(); left > 0; left -= LONGEST_STEP)
        Advance(LONGEST_STEP);
}

void ParticleSystem::Play(bool withChildren)
{
    const auto play = [](ParticleSystem& layer) {
        if (layer.state == State::STOPPED)
            layer.Rewind();
        layer.state = State::PLAYING;
    };
    ForEachLayer(play, withChildren);
}

void ParticleSystem::Stop(bool withChildren)
{
    ForEachLayer([](ParticleSystem& layer) { layer.state = State::STOPPED; }, withChildren);
}

void ParticleSystem::Clear(bool withChildren)
{
    const auto clear = [](ParticleSystem& layer) {
        layer.particles.clear();
        // Both lists must be emptied together, so that Bear numbers from 0 again without repeating
        // an index.
        layer.freeIndices.clear();
    };
    ForEachLayer(clear, withChildren);
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart)
{
    const auto simulate = [&](ParticleSystem& layer) {
        if (restart) {
            layer.Clear(false);
            // Must follow Clear, since a prewarmed loop fills itself with particles here.
            layer.Rewind();
        }
        layer.state = State::PAUSED;
        for (float left = seconds; left > 0; left -= LONGEST_STEP)
            layer.Advance(std::min(left, LONGEST_STEP));
    };
    ForEachLayer(simulate, withChildren);
}

bool ParticleSystem::HasFinishedEmitting() const
{
    if (loop)
        return false;
    if (time >= delay + duration)
        return true;
    // A burst due exactly now is still to come, because BurstsWithin leaves out the end of its
    // span. The opening burst is likewise over only once time is past the delay.
    const auto isAhead = [this](const ParticleBurst& later) { return time <= delay + later.time; };
    return rate <= 0 && ratePerDistance <= 0 && (burst.Max() <= 0 || time > delay) &&
           std::ranges::none_of(bursts, isAhead);
}

bool ParticleSystem::IsAlive(bool withChildren) const
{
    const bool hasSource = rate > 0 || ratePerDistance > 0 || FirstBurstMaximum() > 0;
    bool alive = !particles.empty() || (IsPlaying() && emission && hasSource && !HasFinishedEmitting());
    if (!alive && withChildren)
        ForEachBelow(Object(), [&](const ParticleSystem& layer) { alive = alive || layer.IsAlive(false); });
    return alive;
}

int ParticleSystem::FirstBurstMaximum() const
{
    return static_cast<int>(burst.Max() > 0 || bursts.empty() ? burst.Max() : bursts.front().count.Max());
}

void ParticleSystem::StepFrame()
{
    if (!IsActive() || state == State::PAUSED || (state == State::STOPPED && particles.empty()))
        return;
    // A frame that takes no time is skipped, as Move divides by the seconds.
    if (const auto seconds = static_cast<float>(Clock::Instance().FrameTime()); seconds > 0)
        Advance(seconds);
    if (IsPlaying() && HasFinishedEmitting() && !IsAlive())
        state = State::STOPPED;
}

void ParticleSystem::Advance(float seconds)
{
    Move(seconds);
    if (state != State::STOPPED)
        EmitDue(seconds);
}

void ParticleSystem::Move(float seconds)
{
    if (particles.empty())
        return;
    const bool isLocal = space == ParticleSpace::LOCAL;
    const glm::mat4& toWorld = Object().WorldMatrix();
    // World units in one unit of the object, read from its x axis. In world space, gravity 9 at
    // scale 2 pulls at 18.
    const float unit = isLocal ? 1 : glm::length(glm::vec3(toWorld[0]));
    const glm::vec3 centre = isLocal ? glm::vec3(0) : glm::vec3(toWorld[3]);
    const bool isOnScreen = shape == EmitterShape::CIRCLE;
    const glm::vec3 axis = isOnScreen ? glm::vec3(0, 0, -1) : glm::vec3(0, 1, 0);

    const float fall = gravity * unit * seconds;
    // The exponential slows particles equally however the time is divided into steps.
    const float keptSpeed = std::exp(-drag * seconds);
    const bool circles = orbit != 0 || pull != 0;
    const float turn = glm::radians(orbit) * seconds, keptDistance = std::exp(-pull * seconds);
    // Speeds that take a particle in one step to its turned and shortened spoke, so that an orbit
    // doesn't spiral outwards. A quarter turn in one second without pull gives -1 and 1: the old
    // spoke is cancelled and the one at right angles takes its place.
    const float outward = (std::cos(turn) * keptDistance - 1) / seconds,
                around = std::sin(turn) * keptDistance / seconds;

    bool anyDied = false;
    for (Particle& particle : particles) {
        particle.remainingLifetime -= seconds;
        anyDied |= particle.remainingLifetime <= 0;
        particle.velocity.y -= fall;
        particle.velocity *= keptSpeed;
        particle.motion = particle.velocity;
        if (circles) {
            glm::vec3 spoke = particle.position - centre;
            // Without its part along the axis, the spoke leaves the particle's height unchanged.
            spoke -= axis * glm::dot(spoke, axis);
            particle.motion += spoke * outward + glm::cross(axis, spoke) * around;
        }
        if (sway != 0) {
            const float phase =
                particle.remainingLifetime * SWAY_TEMPO * (0.6f + particle.chance) + particle.chance * 40;
            particle.motion += glm::vec3(std::sin(phase), 0, isOnScreen ? 0 : std::cos(phase * 0.7f)) * (sway * unit);
        }
        particle.position += particle.motion * seconds;
        particle.rotation.z += particle.spin * seconds;
        // Only falling particles bounce; one that already rises below the ground is left to come
        // up. With bounce 0.5, a fall at 4 becomes a rise at 2.
        if (bounce && particle.position.y < 0 && particle.velocity.y < 0) {
            particle.position.y = 0;
            particle.velocity *= glm::vec3(GROUND_GRIP, -*bounce, GROUND_GRIP);
            particle.spin *= GROUND_GRIP;
        }
    }
    if (anyDied)
        RemoveDead();
}

void ParticleSystem::RemoveDead()
{
    freeIndices.reserve(particles.capacity());
    std::erase_if(particles, [this](const Particle& particle) {
        if (particle.remainingLifetime > 0)
            return false;
        // Live and free indices together are the numbers from 0 up to the highest count reached,
        // each once.
        freeIndices.push_back(particle.index);
        return true;
    });
}

// How many particles the bursts emit between two times, given in seconds since the current round began.
int ParticleSystem::BurstsWithin(float from, float to) const
{
    const auto countOf = [&](float at, const FloatRange& count) {
        // The span includes its start but not its end, so a burst on the border of two steps is
        // emitted once, in the later one.
        return from <= at && at < to ? static_cast<int>(std::lround(count.Pick())) : 0;
    };
    int count = countOf(0, burst);
    for (const ParticleBurst& later : bursts)
        count += countOf(later.time, later.count);
    return count;
}

void ParticleSystem::EmitDue(float seconds)
{
    const float round = std::max(duration, SHORTEST_ROUND);
    const float from = time - delay;
    const float to = loop ? from + seconds : std::min(from + seconds, round);
    time += seconds;
    // Only the round is wrapped, so the delay isn't repeated: with delay 0.5 and duration 1,
    // reaching 1.05 sets time to 0.55.
    if (loop && to >= round)
        time = delay + std::fmod(to, round);

    const glm::vec3 place = Object().WorldPosition();
    const glm::vec3 wayBack = lastPlace.value_or(place) - place;
    // Recorded even when nothing is emitted, so that distance covered during the delay isn't made
    // up for later.
    lastPlace = place;
    if (!emission || to <= 0 || from >= to)
        return;

    // Each pass covers one round. A step from 0.95 to 1.05 with duration 1 gives 0.95 to 1, then
    // -0.05 to 0.05, which contains the next opening burst.
    for (float start = 0; start < to; start += round)
        Emit(BurstsWithin(from - start, std::min(to - start, round)));

    // A steady stream is spread over the distance that the object has moved, so that a fast object leaves no gaps.
    const float unit = glm::length(glm::vec3(Object().WorldMatrix()[0]));
    // Time before the end of the delay doesn't count. At rate 30, a step of 1/60 s adds 0.5, so
    // every second step bears a particle.
    owed += rate * (to - std::max(from, 0.f)) + (unit > 0 ? ratePerDistance * glm::length(wayBack) / unit : 0);
    const int due = static_cast<int>(std::min(owed, static_cast<float>(maxParticles)));
    // Keeps the fraction alone; births beyond maxParticles are dropped, not postponed.
    owed -= std::floor(owed);
    // The first is born furthest back and the last at the present place: four particles lie at
    // 3/4, 1/2, 1/4 and 0 of the way.
    for (int i = 0; i < due && Count() < maxParticles; i++)
        Bear(Random::Value(), wayBack * (static_cast<float>(due - 1 - i) / static_cast<float>(due)));
}

void ParticleSystem::Emit(int count)
{
    for (int i = 0; i < count && Count() < maxParticles; i++)
        Bear(even ? (static_cast<float>(i) + 0.5f) / static_cast<float>(count) : Random::Value(), {0, 0, 0});
}

void ParticleSystem::Bear(float arcShare, const glm::vec3& worldShift)
{
    const float bearing = LerpUnclamped(arc.from, arc.to, arcShare);
    const Birthplace birthplace = PickBirthplace(*this, bearing);

    Particle born;
    born.position = birthplace.position;
    born.velocity = birthplace.direction * speed.Pick() + velocity;
    born.lifetime = born.remainingLifetime = std::max(lifetime.Pick(), SHORTEST_ROUND);
    born.rotation.z = angle.Pick() + (outward ? bearing : 0);
    born.spin = spin.Pick();
    born.size = size.Pick();
    born.color = colors.empty() ? color : colors[Random::Range(0, static_cast<int>(colors.size()))];
    born.chance = Random::Value();
    if (space == ParticleSpace::WORLD) {
        const glm::mat4& toWorld = Object().WorldMatrix();
        born.position = glm::vec3(toWorld * glm::vec4(born.position, 1)) + worldShift;
        born.velocity = toWorld * glm::vec4(born.velocity, 0);
        born.size *= glm::length(glm::vec3(toWorld[0]));
    }
    born.motion = born.velocity;

    // Must be read before the particle joins the list. If 1 of 0, 1 and 2 has died, the next birth
    // takes 1; the one after finds no free index and takes the count, 3.
    born.index = freeIndices.empty() ? Count() : freeIndices.back();
    if (!freeIndices.empty())
        freeIndices.pop_back();
    particles.push_back(born);
}

} // namespace Engine
