/*
 * Keeps a list of the enabled flares in the world and draws their elements as quads close to a
 * camera. LensFlare objects enter and leave the list; LensFlareBatch walks it in Collect. The game
 * camera decides where a flare appears and how bright it is, while the camera being drawn decides
 * where the quads lie in the world.
 */
#include "particles/LensFlare.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

const ComponentClasses<LensFlare, LensFlareBatch> lensFlareClasses;

constexpr int FLARE_ORDER = 3;      // flares are drawn over the scene's particles
constexpr float FLARE_FADE = 0.15f; // beyond the picture's edge, a flare fades out over this share of the picture

struct EnabledFlares : std::vector<const LensFlare*>
{
};

float VisibilityAt(const glm::vec3& viewportPoint)
{
    const glm::vec2 fromMiddle = glm::abs(glm::vec2(viewportPoint) - 0.5f);
    // A point at x = 1.075 is 0.575 from the middle, so 1 - 0.075 / 0.15 leaves half the
    // brightness. Inside the picture the result is clamped to 1. Points behind the camera have no
    // meaningful place in the picture and give 0.
    return viewportPoint.z <= 0 ? 0 : Clamp01(1 - (std::max(fromMiddle.x, fromMiddle.y) - 0.5f) / FLARE_FADE);
}

} // namespace

void LensFlare::OnEnable()
{
    World::Instance().System<EnabledFlares>().push_back(this);
}

void LensFlare::OnDisable()
{
    // The list holds bare pointers, so a flare has to leave it before it is destroyed.
    std::erase(World::Instance().System<EnabledFlares>(), this);
}

LensFlareBatch::LensFlareBatch()
{
    glow = 1;
    sortingOrder = FLARE_ORDER;
}

void LensFlareBatch::Refresh()
{
    if (!flareCamera)
        flareCamera = Object().GetAbove<Camera>();
}

const Camera* LensFlareBatch::GameCamera() const
{
    return gameCamera ? gameCamera.Get() : Camera::Main();
}

bool LensFlareBatch::IsSeenBy(const Camera& camera) const
{
    // Without either camera, this compares with null and no camera sees the batch.
    return &camera == (flareCamera ? flareCamera.Get() : GameCamera());
}

void LensFlareBatch::Collect(DrawList& list)
{
    const Camera* game = GameCamera();
    const auto& flares = World::Instance().System<EnabledFlares>();
    if (!game || flares.empty())
        return;

    // The flares are just beyond the near plane, where nothing hides them.
    const Camera& camera = list.GetCamera();
    const float distance = camera.nearClip * 1.05f + 0.01f;
    const glm::vec3 middle = camera.ViewportToWorldPoint({0.5f, 0.5f, distance});
    // From the middle to the top edge is half the picture, hence the doubling. The vector to the
    // right gets the same length, so that sizes are shares of the height in both directions.
    const glm::vec3 up = (camera.ViewportToWorldPoint({0.5f, 1, distance}) - middle) * 2.f;
    const glm::vec3 right = camera.Object().Right() * glm::length(up);

    size_t count = 0;
    for (const LensFlare* flare : flares) {
        const glm::vec3 seen = game->WorldToViewportPoint(flare->Object().WorldPosition());
        const float brightness = VisibilityAt(seen) * flare->globalBrightness;
        if (brightness <= 0)
            continue;
        // The screen point carries the place from one camera to the other, which may stand
        // elsewhere.
        const glm::vec2 onScreen = game->ViewportToScreenPoint(seen);
        const glm::vec3 place = camera.ScreenToWorldPoint({onScreen, distance});
        for (const LensFlare::Element& element : flare->elements) {
            // Has to be unclamped: an along of 2 gives 2 * middle - place, the mirrored point.
            const glm::vec3 centre = LerpUnclamped(place, middle, element.along);
            const float half = element.size * flare->globalScale / 2, angle = glm::radians(element.angle);
            // At an angle of 90, across points down and along points right, so sprites turn
            // clockwise.
            const glm::vec3 across = (right * std::cos(angle) - up * std::sin(angle)) * (half * element.aspect);
            const glm::vec3 along = (right * std::sin(angle) + up * std::cos(angle)) * half;
            const Color tinted = element.color * flare->globalTint;
            const Rect uv = UvOf(element.sprite.Get());

            // The pointer is taken afresh after each growth, since the vertices may have moved.
            // Four vertices belong to a quad.
            Vertex* vertex = ResizeQuads(count + 1) + count * 4;
            for (const glm::vec2 corner : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0)})
                *vertex++ = {.position = centre + across * (corner.x * 2 - 1) + along * (corner.y * 2 - 1),
                             .uv = uv.Min() + uv.Size() * corner,
                             .color = ToPixel(tinted.WithAlpha(tinted.a * brightness)),
                             .surface = Surface()};
            // One quad at a time, because the next element may have another sprite.
            AddQuads(list, count++, 1, element.sprite.Get(), middle);
        }
    }
}

} // namespace Engine
