#pragma once
// Draws the particles of the system on its object, each as one sprite that is as high as the particle's size. Nested
// systems are drawn in the order of their objects. To be drawn over a canvas, the object must be on a layer that the
// canvas's camera sees; `sortingOrder` is then compared with those of the canvases.

#include "particles/ParticleSystem.h"
#include "particles/QuadRenderer.h"

#include <array>

namespace Engine {

// How sprites are turned. A sprite points towards its upper edge.
enum class ParticleFacing
{
    CAMERA,
    GROUND,    // lies flat, pointing to +z
    UPRIGHT,   // stands, turned to the camera
    STRETCHED, // points the way that it moves, and extends backwards from its position
    FREE,      // like GROUND, then turned by all three of its angles
};
JSON_ENUM(ParticleFacing, CAMERA, GROUND, UPRIGHT, STRETCHED, FREE)

class ParticleRenderer final : public QuadRenderer
{
public:
    AssetRef<Sprite> sprite;
    ParticleFacing facing = ParticleFacing::CAMERA;
    float aspect = 1;  // widens the sprite
    float foot = 0.5f; // the share of the sprite below the particle's position; STRETCHED ignores it
    float flutter = 0; // turns a second about the sprite's long axis, like a falling leaf
    float nearer = 0;  // moves particles this far towards the camera, to show them in front of a figure around them

    // The length of a stretched particle: lengthScale times its size, plus the way that it moves in speedScale seconds.
    // With a negative length, the particle extends forwards from its position.
    float lengthScale = 1;
    float speedScale = 0;

    template <class F> static void Fields(F& f)
    {
        f("sprite", &ParticleRenderer::sprite);
        QuadRenderer::Fields(f);
        f("facing", &ParticleRenderer::facing);
        f("aspect", &ParticleRenderer::aspect);
        f("foot", &ParticleRenderer::foot);
        f("flutter", &ParticleRenderer::flutter);
        f("nearer", &ParticleRenderer::nearer);
        f("lengthScale", &ParticleRenderer::lengthScale);
        f("speedScale", &ParticleRenderer::speedScale);
    }

private:
    // Colour and size at one age. They are read from the system's curves at the first draw, since evaluating the curves
    // for every particle in every frame would be slow.
    struct Stage
    {
        glm::vec4 color;
        float size;
    };
    static constexpr int STAGE_COUNT = 64;

    void Collect(DrawList& list) override;
    bool FindSystem();
    template <ParticleFacing> void Build(const ParticleSystem& system, const Camera& camera);

    Handle<ParticleSystem> system;
    Handle<SceneObject> topLayer; // the outermost of nested systems; all of them are sorted by its position
    std::array<Stage, STAGE_COUNT + 1> stages{};
};

} // namespace Engine
