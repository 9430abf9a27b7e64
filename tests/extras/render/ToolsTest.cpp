/*
 * Runs scene tools inside a small rendered world and reads back what they leave behind. The tests
 * build objects through the fixture, step the world so that components get their updates, and then
 * look at object names, mesh data, shader keywords or triangle counts. Keywords and LOD settings
 * live in the shared globals, while input waits in a feed until a step handles it.
 */
#include "../../render/RenderScene.h"

#include "extras/render/LightmapSerializer.h"
#include "extras/render/MeshBatcher.h"
#include "extras/render/SceneParts.h"
#include "extras/render/SceneTools.h"
#include "extras/render/ShaderTools.h"
#include "graphics/Graphics.h"
#include "render/scenery/RotateTween.h"

using namespace Engine;

namespace {

using Tools = RenderScene;
constexpr std::string_view UNLIT = "Tzor/Environment/UnlitMobile";

TEST_F(Tools, TheBatcherMergesByLightmapAndMaterialAndKeepsFronts)
{
    SceneObject& level = world.Create("Level");
    SceneObject& group = world.Create("MergeGroup 1", &level);
    // The two meshes share one material but one is mirrored, the third has a material of its own,
    // and the disabled one must be left alone. That is why a plain "Mesh" is still first among the
    // children afterwards.
    MeshRenderer& plain = AddMesh(UNLIT, &group);
    MeshRenderer& mirrored = AddMesh(UNLIT, &group);
    mirrored.materials = plain.materials;
    mirrored.Object().SetScale({1, 1, -1});
    mirrored.Object().SetPosition({5, 0, 0});
    AddMesh(UNLIT, &group);
    AddMesh(UNLIT, &group).SetEnabled(false);
    // A ground of 199 by 149 cells has 200 * 150 = 30000 vertices. Two copies make 60000, and a
    // third would make 90000, more than 16 bit indices can address, so it lands in a mesh of its
    // own.
    const auto large = Mesh::Ground({1, 1}, {199, 149});
    for (int copy = 0; copy < 3; ++copy) {
        MeshRenderer& lightmapped = AddMesh(UNLIT, &group);
        lightmapped.mesh = large;
        lightmapped.lightmapIndex = 2;
    }
    MeshBatcher2::FindAndMerge(level);
    Step();

    std::vector<std::string> names;
    for (const SceneObject* child : group.Children())
        names.push_back(child->name);
    // The names end in the lightmap index and the vertex count: three quads of four corners give
    // 12 for index -1.
    EXPECT_THAT(names, testing::ElementsAre("Mesh", "MeshLightmapIndex_-1_12", "MeshLightmapIndex_2_60000",
                                            "MeshLightmapIndex_2_30000"));
    EXPECT_EQ(group.Child(1).Get<LightmapSerializer>(), nullptr);
    EXPECT_EQ(group.Child(2).Get<MeshRenderer>()->lightmapIndex, 2);

    const Mesh& merged = *group.Child(1).Get<MeshRenderer>()->mesh.Get();
    // The two quads with the shared material form one submesh of 12 indices, and the third quad
    // follows with 6.
    EXPECT_EQ(merged.subMeshes, (std::vector<SubMesh>{{0, 12}, {12, 6}}));
    // The mirrored quad sits at x = 5 and reaches half a unit further.
    EXPECT_EQ(merged.LocalBounds().max.x, 5.5f);
    EXPECT_THAT(merged.tangents[0], IsNear(1, 0, 0, -1));
    // A scale of -1 along one axis turns the winding of a triangle around. The merge has to swap
    // corners to make up for it, or the cross product would point against the normal and the face
    // would be culled.
    for (size_t first = 0; first < merged.indices.size(); first += 3) {
        const auto corner = [&](int index) { return merged.vertices[merged.indices[first + index]]; };
        const glm::vec3 front =
            glm::cross(corner(1).position - corner(0).position, corner(2).position - corner(0).position);
        EXPECT_GT(glm::dot(front, corner(0).normal), 0) << first;
    }
}

TEST_F(Tools, KeysAndFingersSwitchShaderFeaturesAndComponents)
{
    Add<ShaderSwitchingController>();
    auto& toggle = Add<ComponentToggle>();
    toggle.odd1 = &Add<RotateTween>();
    // The three keys are fed before a single step, so they have to be handled within the same
    // frame.
    for (const char key : {'5', '2', ' '})
        Input::Feed({.kind = InputEvent::KEY_DOWN, .key = Key{key}});
    Step();
    EXPECT_FALSE(globals.keywords.Has("LIGHTWRAP_ON"));
    EXPECT_TRUE(globals.keywords.Has("NORMALMAP_ON"));
    EXPECT_FALSE(toggle.odd1.Get()->IsEnabled());

    // Three fingers go down and then up, one event per frame. The check stands before the feed, so
    // the keyword must still be off after five events and come on with the sixth, when the last
    // finger lifts.
    for (const auto kind : {InputEvent::POINTER_DOWN, InputEvent::POINTER_UP}) {
        for (int finger = 0; finger < 3; ++finger) {
            EXPECT_FALSE(globals.keywords.Has("DIFFUSE_ON"));
            Input::Feed({.kind = kind, .finger = finger});
            Step();
        }
    }
    EXPECT_TRUE(globals.keywords.Has("DIFFUSE_ON"));
}

TEST_F(Tools, NormalsShowOnlyWhileEditing)
{
    Add<Camera>().Object().SetPosition({1, 0, -5});
    AddMesh(UNLIT).Object().Add<DebugNormals>();
    Step();
    EXPECT_EQ(Graphics::Counts().triangles, 2);
    globals.keywords.Set("EDITOR", true);
    Step();
    // The quad itself takes 2 triangles. The other 8 are the drawn normals, two for each of its
    // four corners.
    EXPECT_EQ(Graphics::Counts().triangles, 10);
}

TEST_F(Tools, CurvesMoveObjects)
{
    auto& mover = Add<LinearCurveAnimator>();
    mover.Object().SetPosition({2, 0, 0});
    mover.endPosition = {10, 0, 0};
    mover.translationTime = 0.5f;
    mover.loopMode = LoopMode::PINGPONG;
    // The first step still shows the start, x = 2. A step of 0.125 is a quarter of translationTime
    // and covers a quarter of the 8 units to the end, so x goes to 4 and 6, turns there, and is
    // back at 2 after 0.5 seconds.
    for (const float x : {2, 4, 6, 4, 2, 4, 6, 4}) {
        Step(0.125);
        EXPECT_NEAR(mover.Object().Position().x, x, 0.001);
    }
}

TEST_F(Tools, APersistentObjectOutlivesItsScene)
{
    const Handle kept(&Add<Persistent>());
    const Handle left(&Add<HSV>());
    world.LeaveScene();
    // A handle tests false once its object is gone, so it can be asked safely after the scene has
    // been left.
    EXPECT_TRUE(kept);
    EXPECT_FALSE(left);
}

TEST_F(Tools, ABuildKeepsTheWaterOfGoodDevices)
{
    MeshRenderer& water = AddMesh("Tzor/Environment/Environment Water", &world.Create("LevelContainer"));
    auto& scene = Add<RenderGlobals>();
    scene.lowEndWaterMaterial = Material::Create("Tzor/Environment/UnlitMobile");
    Step();
    SceneTools::PrepareForBuild();
    // Having a low end material in the scene is not enough to have it put on the water.
    EXPECT_NE(water.FirstMaterial(), scene.lowEndWaterMaterial.Get());
}

} // namespace
