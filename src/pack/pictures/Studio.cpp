/*
 * Stages each shot's scene as one mesh in memory, draws it with the character shader and reads the
 * pixels back. Photograph prepares the meshes, draws them one after another in a headless context,
 * and shrinks the enlarged pictures at the end. StagedMesh puts the shot's subject at the origin,
 * so Expose can work with a fixed lens. Expose has the sun's depth map drawn before the picture,
 * because the picture's shadows are looked up in it.
 */
#include "pack/pictures/Studio.h"

#include "baker/Baker.h"
#include "engine/scene/World.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"
#include "graphics/driver/HeadlessContext.h"

#include <glm/gtc/matrix_transform.hpp>

#include <mutex>

namespace Pack {
namespace {

// Each scene is turned and scaled to fit the same camera, which looks at the origin from +z.
constexpr float HALF_VIEW = 10; // half the height that the camera sees at the origin
constexpr float LENS_DEGREES = 20;
// About 56.7: from there, a view of 20 degrees spans 20 units from bottom to top at z = 0.
const float LENS_DISTANCE = HALF_VIEW / std::tan(glm::radians(LENS_DEGREES / 2));
const glm::vec3 TOWARDS_SUN{0.458f, 0.733f, 0.504f}; // the direction to the character shader's own light
constexpr int SHADOW_MAP_SIDE = 768;
constexpr float OUTLINE_UNIT = 0.115f * HALF_VIEW; // how wide the shader draws an outline of thickness 1 at the origin

// Moves and scales the mesh until it fills the picture. Each move changes the perspective, so it takes a few moves.
void FitIntoView(Baker::Mesh& mesh, const Baker::Shot& shot)
{
    // The outline and the edge lie outside the mesh, so both sides keep room for them, in pixels.
    // With a height of 100, an outline of 2 and an edge of 3, the margin is 14, which leaves 86
    // pixels or 17.2 units.
    const float margin = 2 * (shot.outline + shot.edgeWidth + 2);
    const glm::vec2 room = (glm::vec2(shot.size) - margin) * (2 * HALF_VIEW / shot.size.y);
    for (int pass = 0; pass < 4; ++pass) {
        Baker::Bounds seen;
        for (const Baker::Vertex& vertex : mesh.vertices) {
            // The first pass ignores perspective, since an unscaled mesh may reach the lens, where
            // the divisor is zero or negative. Later, a vertex at z = 5 counts as 56.7 / 51.7, or
            // 1.1 times, as far from the middle.
            const float nearness = pass == 0 ? 1 : LENS_DISTANCE / (LENS_DISTANCE - vertex.position.z);
            seen.Add(vertex.position * glm::vec3(nearness, nearness, 1));
        }
        // The smaller scale is used for all axes, which keeps the proportions. If the mesh has no
        // extent along one axis, that scale is infinite and the other one decides.
        const glm::vec2 scale = room / glm::vec2(seen.high - seen.low);
        for (Baker::Vertex& vertex : mesh.vertices)
            vertex.position = (vertex.position - seen.Centre()) * std::min(scale.x, scale.y);
    }
}

std::shared_ptr<Engine::Mesh> StagedMesh(const Baker::Shot& shot)
{
    // The right factor acts first: the scene turns about its upright axis and is then tilted.
    const glm::mat4 turn(Baker::Rotation({shot.pitch, 0, 0}) * Baker::Rotation({0, shot.yaw, 0}));
    // A span of 4 gives a scale of 5, so 4 units of the scene fill the picture's height. Without a
    // span, FitIntoView finds the scale.
    const float scale = shot.span > 0 ? 2 * HALF_VIEW / shot.span : 1;
    Baker::Mesh staged;
    // The focus moves to the origin before scaling and turning, so it stays in the middle of the
    // picture.
    staged.Append(Baker::Bake(shot.scene, Baker::Level::PORTRAIT).mesh,
                  glm::translate(glm::scale(turn, glm::vec3(scale)), -shot.focus));
    if (shot.span <= 0)
        FitIntoView(staged, shot);

    Baker::Mesh mirrored; // into the engine's left-handed space
    mirrored.Append(staged, glm::scale(glm::mat4(1), {-1, 1, 1}));
    auto mesh = std::make_shared<Engine::Mesh>();
    mesh->indices = mirrored.indices;
    for (const Baker::Vertex& vertex : mirrored.vertices)
        mesh->vertices.push_back(
            {.position = vertex.position,
             .color = Engine::ToPixel(glm::vec4(vertex.colour, vertex.openness)),
             .normal = vertex.normal,
             .surface = Engine::ToPixel(glm::vec4(vertex.team, vertex.glow, vertex.gloss, vertex.outline))});
    mesh->Changed();
    return mesh;
}

Engine::Camera& AddCamera(Engine::World& world, glm::vec3 position, glm::ivec2 pixels)
{
    Engine::SceneObject& object = world.Create("Camera");
    object.SetPosition(position);
    object.SetRotation(Engine::LookRotation(-position));
    auto& camera = object.Add<Engine::Camera>();
    camera.target = std::make_shared<Engine::RenderTexture>(Engine::RenderTextureFormat{pixels, true});
    camera.allowMultisampling = false;
    return camera;
}

// Draws a shadow map, which is the scene's depth as the sun sees it, and gives it to the renderer.
void CastShadows(Engine::World& world, Engine::MeshRenderer& renderer, float radius)
{
    // The sun stands two radii away and sees depths from one to three radii, which just encloses
    // the sphere around the scene. TOWARDS_SUN must have length 1 for this.
    Engine::Camera& sun = AddCamera(world, TOWARDS_SUN * radius * 2.f, glm::ivec2(SHADOW_MAP_SIDE));
    sun.orthographic = true;
    sun.orthographicSize = sun.nearClip = radius;
    sun.farClip = radius * 3;
    sun.backgroundColor = {1, 1, 1, 1};
    sun.Render(Engine::Shader::Find("Tzor/Character/Shadow Map"));
    renderer.properties.SetTexture("_SelfShadowMap", sun.target);
    renderer.properties.SetMatrix("_WorldToSelfShadow", sun.Projection() * sun.WorldToCamera());
    renderer.properties.SetFloat("_SelfShadowLift", radius * 0.02f);
    renderer.FirstMaterial()->keywords.Set("SELF_SHADOW", true);
}

Engine::Picture Expose(const std::shared_ptr<Engine::Mesh>& mesh, const Baker::Shot& shot)
{
    if (mesh->indices.empty())
        return {shot.size.x, shot.size.y};
    float radius = 0;
    for (const Engine::Vertex& vertex : mesh->vertices)
        radius = std::max(radius, glm::length(vertex.position));

    Engine::World world;
    auto& renderer = world.Create("Scene").Add<Engine::MeshRenderer>();
    renderer.mesh = mesh;
    renderer.SetMaterial(Engine::Material::Create("Tzor/Character/Character Ultimate"));
    // Converts pixels to the shader's thickness: 2 pixels in a picture 256 high are 0.156 units,
    // which is a thickness of 0.136.
    renderer.properties.SetFloat("_CharacterOutlineThickness",
                                 shot.outline * 2 * HALF_VIEW / shot.size.y / OUTLINE_UNIT);
    if (shot.backdrop)
        renderer.properties.SetVector("_CheapFresnelColor", glm::vec4(shot.backdrop->glow, 1));
    CastShadows(world, renderer, radius);

    // Drawing larger and shrinking later smooths the edges: a height of 256 is drawn as 768, a
    // height of 512 as 1024.
    const int supersampling = shot.size.y <= 256 ? 3 : 2;
    Engine::Camera& camera = AddCamera(world, {0, 0, LENS_DISTANCE}, shot.size * supersampling);
    camera.fieldOfView = LENS_DEGREES;
    // A shot with a span may contain parts that reach the lens or lie behind it, so the near plane
    // stays at least 1 away.
    camera.nearClip = std::max(LENS_DISTANCE - radius - 1, 1.f);
    camera.farClip = LENS_DISTANCE + radius + HALF_VIEW;
    camera.backgroundColor = {0, 0, 0, 0};
    camera.Render();
    return camera.target->Read();
}

} // namespace

std::vector<Engine::Picture> Photograph(const std::vector<Baker::Shot>& shots)
{
    std::vector<std::shared_ptr<Engine::Mesh>> meshes;
    std::ranges::transform(shots, std::back_inserter(meshes), StagedMesh);

    std::vector<Engine::Picture> pictures;
    {
        static std::mutex turn;
        // The lock is declared before the context, so the context is gone before the next call may
        // create its own.
        const std::scoped_lock lock(turn);
        const Engine::HeadlessContext context;
        // Taking the mesh out of the list frees it after its picture, while the context still
        // exists.
        for (size_t i = 0; i < shots.size(); ++i)
            pictures.push_back(Expose(std::exchange(meshes[i], nullptr), shots[i]));
    }
    for (size_t i = 0; i < shots.size(); ++i)
        pictures[i] = pictures[i].Shrunk(shots[i].size.x, shots[i].size.y);
    return pictures;
}

} // namespace Pack
