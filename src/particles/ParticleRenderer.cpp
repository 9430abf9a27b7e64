/*
 * Turns the particles of the ParticleSystem on the same object into quads for the camera being
 * drawn. Collect looks the system up when needed, runs the Build for the chosen facing and adds
 * the quads as one batch. FindSystem samples the system's curves into a table of stages, between
 * which Build interpolates. Build is a template on the facing, so its loop over the particles
 * doesn't test the facing again for each one.
 */
#include "particles/ParticleRenderer.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/Camera.h"

#include <bit>
#include <cstring>

namespace Engine {

namespace {

const ComponentClasses<ParticleRenderer> particleRendererClass;

constexpr int TURN_STEPS = 1024;
// The least width of a fluttering sprite, as a share of its full width: a leaf seen from its edge mustn't vanish.
constexpr float THINNEST_FLUTTER = 0.15f;

const std::array<glm::vec2, TURN_STEPS> COSINES_AND_SINES = [] {
    std::array<glm::vec2, TURN_STEPS> table;
    for (int i = 0; i < TURN_STEPS; i++)
        table[i] = {std::cos(2 * PI * static_cast<float>(i) / TURN_STEPS),
                    std::sin(2 * PI * static_cast<float>(i) / TURN_STEPS)};
    return table;
}();

// Exact to a third of a degree, and several times quicker than the library's functions.
inline glm::vec2 CosineAndSine(float turns)
{
    // A quarter turn is entry 256, with cosine 0 and sine 1. The mask drops whole turns and also
    // maps negative ones: -256 becomes 768. This needs TURN_STEPS to be a power of two.
    return COSINES_AND_SINES[static_cast<int64_t>(turns * TURN_STEPS) & (TURN_STEPS - 1)];
}

inline float FlutteringWidth(const Particle& particle, float turnsPerSecond)
{
    // The particle's chance shifts its phase, so that leaves of the same age don't flutter in
    // step.
    const float facingUs = CosineAndSine(particle.remainingLifetime * turnsPerSecond + particle.chance).x;
    // Keeps the sign: 0.05 becomes 0.15 and -0.05 becomes -0.15. A negative width mirrors the
    // sprite, as if seen from behind.
    return std::copysign(std::max(std::abs(facingUs), THINNEST_FLUTTER), facingUs);
}

// Four numbers that the processor works on at once, for the loop over all particles.
using Lanes = float __attribute__((vector_size(16)));
using WholeLanes = int __attribute__((vector_size(16)));

inline Lanes ToLanes(const glm::vec3& vector)
{
    return Lanes{vector.x, vector.y, vector.z, 0};
}

inline Pixel ToClampedPixel(Lanes color)
{
    // The conversion cuts off fractions, so adding a half rounds: 0.5 becomes 128. Just the upper
    // end is limited, so colours must not be negative.
    const Lanes scaled = color * 255 + 0.5f;
    const auto whole = __builtin_convertvector(scaled < 255 ? scaled : 255, WholeLanes);
    return Pixel(whole[0], whole[1], whole[2], whole[3]);
}

} // namespace

bool ParticleRenderer::FindSystem()
{
    const ParticleSystem* found = (system = Object().GetExact<ParticleSystem>()).Get();
    if (!found)
        return false;
    // Climbs while the parents have particle systems too. The layers of one effect thus find the
    // same top object, whose position Collect passes on for each of them.
    for (SceneObject* above = &Object(); above && above->GetExact<ParticleSystem>(); above = above->Parent())
        topLayer = above;
    // One entry more than there are stages, so the last stage also has an end to interpolate
    // towards.
    for (int i = 0; i <= STAGE_COUNT; i++) {
        const float age = static_cast<float>(i) / STAGE_COUNT;
        glm::vec4 color = found->colorOverLife.Evaluate(age).Rgba();
        color.a *= Clamp01(found->alphaOverLife.Evaluate(age));
        stages[i] = {color, std::max(found->sizeOverLife.Evaluate(age), 0.f)};
    }
    return true;
}

void ParticleRenderer::Collect(DrawList& list)
{
    // The search repeats until a system is found. After that the table stays as it is, so later
    // changes to the curves have no effect while the system lives.
    if ((!system && !FindSystem()) || system.Get()->Count() == 0)
        return;
    using enum ParticleFacing;
    // The order must be that of the enum's values, since the facing is used as an index.
    static constexpr std::array BUILDERS{&ParticleRenderer::Build<CAMERA>, &ParticleRenderer::Build<GROUND>,
                                         &ParticleRenderer::Build<UPRIGHT>, &ParticleRenderer::Build<STRETCHED>,
                                         &ParticleRenderer::Build<FREE>};
    const ParticleSystem& shown = *system.Get();
    (this->*BUILDERS.at(static_cast<size_t>(facing)))(shown, list.GetCamera());
    AddQuads(list, 0, shown.Particles().size(), sprite.Get(), (topLayer ? *topLayer.Get() : Object()).WorldPosition());
}

template <ParticleFacing Facing> void ParticleRenderer::Build(const ParticleSystem& shown, const Camera& camera)
{
    using enum ParticleFacing;
    // Local particles move with the object. The others already have world positions, so the
    // identity leaves them in place.
    const bool isLocal = shown.space == ParticleSpace::LOCAL;
    const glm::mat4 toWorld = isLocal ? Object().WorldMatrix() : glm::mat4(1);
    const glm::mat3 axes(toWorld);
    // The object's scale along x decides the size of the sprites, also when its axes are scaled
    // differently.
    const float unit = glm::length(axes[0]);
    const glm::quat spaceRotation = isLocal ? Object().WorldRotation() : NO_ROTATION;
    const glm::vec3 toCamera = -camera.Object().Forward();
    // Moves the whole effect towards the viewer by a distance that grows with the object's height
    // scale, even for particles in world space.
    const glm::vec3 origin =
        glm::vec3(toWorld[3]) + toCamera * (nearer * glm::length(glm::vec3(Object().WorldMatrix()[1])));

    // The sprite's axes at an angle of 0.
    const glm::vec3 right = Facing == GROUND ? spaceRotation * glm::vec3(1, 0, 0) : camera.Object().Right();
    const glm::vec3 up = Facing == GROUND      ? spaceRotation * glm::vec3(0, 0, 1)
                         : Facing == UPRIGHT   ? glm::vec3(0, 1, 0)
                         : Facing == STRETCHED ? Object().Forward()
                                               : camera.Object().Up();

    const Sprite* picture = sprite.Get();
    const Rect uv = UvOf(picture);
    // Same order as the places at the end of the loop: bottom left, top left, top right, bottom
    // right.
    const glm::vec2 corners[] = {uv.Min(), {uv.x, uv.Max().y}, uv.Max(), {uv.Max().x, uv.y}};
    // Half, because across is applied to both sides. A sprite of 64 by 32 with an aspect of 1
    // gives 1, so a particle of height 1 is 2 wide.
    const float halfWidth = aspect / 2 * (picture ? picture->Size().x / picture->Size().y : 1);
    // The share of the quad that lies below the particle's position: 0.5 centres it, 0 stands it
    // on the point. Stretched quads use 1, so they trail behind the moving particle.
    const float below = Facing == STRETCHED ? 1 : foot;
    const Pixel surface = Surface();

    const Lanes originLanes = ToLanes(origin), rightLanes = ToLanes(right), upLanes = ToLanes(up);
    const Lanes x = ToLanes(axes[0]), y = ToLanes(axes[1]), z = ToLanes(axes[2]);

    Vertex* vertex = ResizeQuads(shown.Particles().size());
    for (const Particle& particle : shown.Particles()) {
        // The upper limit keeps stage + 1 inside the table when a particle reaches the end of its
        // life.
        const float progress = std::clamp(particle.Age() * STAGE_COUNT, 0.f, STAGE_COUNT - 0.001f);
        const auto stage = static_cast<int>(progress);
        const float between = progress - static_cast<float>(stage);
        const Stage &from = stages[stage], &to = stages[stage + 1];
        const float height = particle.size * unit * LerpUnclamped(from.size, to.size, between);
        const Lanes tint = LerpUnclamped(std::bit_cast<Lanes>(from.color), std::bit_cast<Lanes>(to.color), between);
        const Pixel color = ToClampedPixel(tint * std::bit_cast<Lanes>(particle.color));

        Lanes across, along;
        if constexpr (Facing == STRETCHED) {
            const glm::vec3 motion = axes * particle.motion;
            const float speed = glm::length(motion);
            // A particle that hardly moves has no usable direction, and dividing by its speed
            // could fail, so the object's forward axis stands in.
            const glm::vec3 heading = speed > 1e-5f ? motion / speed : up;
            across = ToLanes(Normalized(glm::cross(toCamera, heading))) * height;
            // With a height of 0.2, a lengthScale of 2, a speed of 5 and a speedScale of 0.1, the
            // streak is 0.4 + 0.5 = 0.9 long.
            along = ToLanes(heading) * (height * lengthScale + speed * speedScale);
        } else if constexpr (Facing == FREE) {
            // Here the sprite lies in the x-z plane of its own rotation, and the camera has no
            // influence on it.
            const glm::quat turned = spaceRotation * FromEuler(particle.rotation);
            across = ToLanes(turned * glm::vec3(height, 0, 0));
            along = ToLanes(turned * glm::vec3(0, 0, height));
        } else {
            // The angle is in degrees and the table wants turns. Scaling the pair by the height
            // here saves scaling both axes later.
            const glm::vec2 turn = CosineAndSine(particle.rotation.z * (1.f / 360)) * height;
            across = rightLanes * turn.x - upLanes * turn.y;
            along = rightLanes * turn.y + upLanes * turn.x;
        }
        across *= flutter == 0 ? halfWidth : halfWidth * FlutteringWidth(particle, flutter);

        const glm::vec3& place = particle.position;
        // The sum over x, y and z is the matrix product with the position, written out for the
        // lanes.
        const Lanes bottom = originLanes + x * place.x + y * place.y + z * place.z - along * below,
                    top = bottom + along;
        const Lanes places[] = {bottom - across, top - across, top + across, bottom + across};
#pragma GCC unroll 4
        for (int corner = 0; corner < 4; corner++, vertex++) {
            // Copies the size of a position and not of the lanes, so the unused fourth number
            // doesn't spill over.
            std::memcpy(&vertex->position.x, &places[corner], sizeof(vertex->position));
            vertex->uv = corners[corner];
            vertex->color = color;
            vertex->surface = surface;
        }
    }
}

} // namespace Engine
