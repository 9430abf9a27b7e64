/*
 * Packs small rigs, models and pictures and checks the results: meshes and bones in the loaded
 * templates, and single pixels of the rendered sprites. Both tests then change a source file and
 * pack again, to see from the number of baked steps whether the cache notices indirect
 * dependencies such as a model's rig or a shader's include.
 */
#include "PackTest.h"
#include "graphics/cameras/MeshRenderer.h"
#include "graphics/images/AtlasPage.h"
#include "graphics/images/Sprite.h"

namespace Pack {

using ModelSteps = PackTest;

TEST_F(ModelSteps, AModelIsBakedAgainWhenWhatItUsesChanges)
{
    Write("models/rigs/stick.rig", "bone body; bone hand on=body; joint hand 1 0 0");
    Write("models/props/unused.model", "part ffffff; ball 0 0 0 1");
    Write("models/cast_bundle/ball.model", "use stick; budget 300 60; part ffffff; ball 0 0 0 1");
    ASSERT_THAT(Pack().mistakes, testing::IsEmpty());
    const auto* renderer = Root("cast_bundle/ball.glb").GetBelow<Engine::SkinnedMeshRenderer>();
    ASSERT_TRUE(renderer);
    // The second number of `budget` limits the triangles of the coarse mesh, and each triangle
    // takes three indices.
    EXPECT_LE(renderer->lowDetailMesh.Get()->indices.size(), 60u * 3);
    // The rig says 1 and the packed bone is at -1, since packing mirrors the x axis.
    EXPECT_EQ(Root("cast_bundle/ball.glb").Find("body/hand")->Position().x, -1);
    EXPECT_THAT(assets->List(""), testing::Not(testing::Contains(testing::HasSubstr("unused"))));

    Write("models/rigs/stick.rig", "bone body; bone hand on=body; joint hand 2 0 0");
    // Exactly one step is due, because the ball is the only packed model and it uses the rig that
    // changed.
    EXPECT_EQ(Pack().baked, 1);
    EXPECT_EQ(Root("cast_bundle/ball.glb").Find("body/hand")->Position().x, -2);

    Write("models/rigs/stick.rig", "bone body\njoint hand 2 0 0");
    EXPECT_THAT(Pack().mistakes, testing::Contains(testing::HasSubstr("models/rigs/stick.rig:2: there is no bone")));
}

TEST_F(ModelSteps, APictureShowsItsModelUnmirroredFittedAndInShadowWhereItIsCovered)
{
    Write("shaders/character/ultimate.shader", "@name Lit\n@include lit.glsl\n");
    Write("shaders/character/shadow_map.shader", "");
    Write("shaders/include/lit.glsl", "");
    Write("models/pair.model", "floats; part ff0000 glow=1; ball -1 0 0 .5; part 0000ff glow=1; ball 1 0 0 .5");
    Write("ui_bundle/art.pictures", R"(sprite 96 48 outline=1
        picture plain; place pair
        picture backed; place pair; backdrop 00ff00 00ff00
        picture airy; place pair; backdrop 00ff00 00ff00 sky
        picture wall; camera 0 0 span=2; floats; part c0c0c0; box 0 0 0 2 1 .1 .05
          part c0c0c0; ball -1.455 1.454 1.1 .4)");
    ASSERT_THAT(Pack().mistakes, testing::IsEmpty());
    // The sprite is a part of a larger texture, so x and y are counted from the corner of its
    // area.
    const auto pixel = [&](const std::string& name, int x, int y) {
        const auto sprite = assets->Load<Engine::Sprite>("ui_bundle/" + name + ".sprite");
        return glm::ivec4(PixelsOf(*sprite->texture).At(sprite->area.x + x, sprite->area.y + y));
    };
    // Red stands at x = -1 in the model and has to appear on the left, blue on the right. The gap
    // between them stays transparent unless there is a backdrop.
    EXPECT_EQ(pixel("plain", 12, 24), glm::ivec4(255, 0, 0, 255));
    EXPECT_EQ(pixel("plain", 84, 24), glm::ivec4(0, 0, 255, 255));
    EXPECT_EQ(pixel("plain", 48, 24).a, 0);
    EXPECT_EQ(pixel("backed", 48, 24).a, 255);
    EXPECT_LT(pixel("backed", 35, 25).g, pixel("airy", 35, 25).g) << "no shadow falls on the sky";
    EXPECT_LT(pixel("wall", 35, 27).g, pixel("wall", 70, 27).g - 25) << "the ball is out of sight, its shadow isn't";

    EXPECT_EQ(Pack().baked, 0);
    // The order matters: the include has to change while the shader still includes it, because the
    // second change overwrites the shader's `@include` line.
    for (const char* file : {"shaders/include/lit.glsl", "shaders/character/ultimate.shader"}) {
        Write(file, "// changed");
        EXPECT_GE(Pack().baked, 1) << file;
    }
}

} // namespace Pack
