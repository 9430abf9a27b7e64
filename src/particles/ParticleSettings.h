#pragma once
// What a particle system emits and how its particles move, as templates write it. Lengths are the units of the system's
// object, times are seconds and angles degrees. If a field is a FloatRange, each particle gets a random value from it:
// `life: 0.5` or `life: [0.4, 0.7]`.
//
//     Sparks:
//       emit: {burst: 12, shape: disc, rise: [20, 70], speed: [3, 6], gravity: 9, life: [0.3, 0.5], size: 0.3}
//       draw: {sprite: spark, facing: stretched, glow: 1}
//
// `draw` is the ParticleRenderer's (particles/ParticleRenderer.h).

#include "animation/Curve.h"
#include "animation/Gradient.h"
#include "engine/scene/Codecs.h"

#include <optional>
#include <vector>

namespace Engine {

struct FloatRange
{
    float from = 0;
    float to = 0;

    FloatRange(float both = 0) : from(both), to(both) {}
    FloatRange(float from, float to) : from(from), to(to) {}

    float Pick() const;
    float Max() const { return std::max(from, to); }
    bool operator==(const FloatRange&) const = default;
};

} // namespace Engine

template <> struct Json::Codec<Engine::FloatRange>
{
    static void Read(const Value& json, Engine::FloatRange& into, const ReadOptions& options);
    static Value Write(const Engine::FloatRange& range, const WriteOptions& options);
};

namespace Engine {

// Where particles are born, and in which direction they move.
enum class EmitterShape
{
    SPHERE, // `radius` from the centre; outward
    DISC,   // `radius` from the centre on the ground (x, z); outward, and upward by `rise`
    CIRCLE, // `radius` from the centre on a screen (x, y); outward
    BOX,    // within `box`; upward
};
JSON_ENUM(EmitterShape, SPHERE, DISC, CIRCLE, BOX)

enum class ParticleSpace
{
    LOCAL, // particles move with their object
    WORLD, // particles stay behind
};
JSON_ENUM(ParticleSpace, LOCAL, WORLD)

struct ParticleBurst
{
    float time = 0;
    FloatRange count = 1;

    template <class F> static void Fields(F& f)
    {
        f("time", &ParticleBurst::time);
        f("count", &ParticleBurst::count);
    }
};

struct ParticleSettings
{
    // When particles are born.
    bool playOnAwake = false; // plays whenever the object becomes active; off in systems that an effect's track plays
    bool emission = true;
    bool loop = false;
    bool prewarm = false; // a loop begins as if it had already been running
    float delay = 0;
    float duration = 1;
    float rate = 0;                    // particles a second
    float ratePerDistance = 0;         // particles for each unit that the object moves
    FloatRange burst;                  // particles at the beginning of each round
    std::vector<ParticleBurst> bursts; // bursts at later times
    int maxParticles = 256;

    // Where particles are born.
    ParticleSpace space = ParticleSpace::LOCAL;
    EmitterShape shape = EmitterShape::SPHERE;
    FloatRange radius;
    FloatRange arc{0, 360}; // clockwise from +z on a disc, from +y on a circle
    FloatRange rise;        // 0 along the ground, 90 straight up
    glm::vec3 box{1, 1, 1};
    bool even = false; // spreads a burst evenly over the arc

    // What each particle begins with.
    FloatRange lifetime = 1;
    FloatRange speed;
    glm::vec3 velocity{0, 0, 0}; // added to the speed
    FloatRange size = 1;
    FloatRange angle;     // degrees, clockwise
    bool outward = false; // on a disc or a circle, the angle counts from the outward direction
    FloatRange spin;      // degrees a second
    Color color;
    std::vector<Color> colors; // each particle takes one of them, in place of `color`

    // How each particle moves and changes in its life.
    float gravity = 0;           // negative: it rises
    float drag = 0;              // how quickly it slows down: at 5, most of its speed is gone after 0.3 s
    float orbit = 0;             // degrees a second around the shape's axis, clockwise
    float pull = 0;              // how quickly it nears the shape's axis, on the scale of `drag`; negative: moves away
    float sway = 0;              // the speed at which it wanders to and fro
    std::optional<float> bounce; // the share of its vertical speed that it keeps on hitting y = 0
    Curve sizeOverLife = Curve::Constant(1);
    Curve alphaOverLife = Curve::Constant(1);
    Gradient colorOverLife;

    template <class F> static void Fields(F& f)
    {
        using S = ParticleSettings;
        f("playOnAwake", &S::playOnAwake);
        f("emission", &S::emission);
        f("loop", &S::loop);
        f("prewarm", &S::prewarm);
        f("delay", &S::delay);
        f("duration", &S::duration);
        f("rate", &S::rate);
        f("ratePerDistance", &S::ratePerDistance);
        f("burst", &S::burst);
        f("bursts", &S::bursts);
        f("maxParticles", &S::maxParticles);
        f("space", &S::space);
        f("shape", &S::shape);
        f("radius", &S::radius);
        f("arc", &S::arc);
        f("rise", &S::rise);
        f("box", &S::box);
        f("even", &S::even);
        f("life", &S::lifetime);
        f("speed", &S::speed);
        f("velocity", &S::velocity);
        f("size", &S::size);
        f("angle", &S::angle);
        f("outward", &S::outward);
        f("spin", &S::spin);
        f("color", &S::color);
        f("colors", &S::colors);
        f("gravity", &S::gravity);
        f("drag", &S::drag);
        f("orbit", &S::orbit);
        f("pull", &S::pull);
        f("sway", &S::sway);
        f("bounce", &S::bounce);
        f("sizeOverLife", &S::sizeOverLife);
        f("alphaOverLife", &S::alphaOverLife);
        f("colorOverLife", &S::colorOverLife);
    }
};

} // namespace Engine
