/*
 * Renders small scenes and compares pixels or draw counts with what the scene should give. A test
 * fills the world of Stage, takes a picture, which renders a frame and reads it back, then changes
 * one thing and takes another. Drawing adds a context without a window, which some tests replace
 * to see that textures survive it. The last two tests use Stage itself, since counting draws and
 * converting points need no context.
 */
#include "Stage.h"

#include "graphics/driver/Driver.h"
#include "graphics/driver/HeadlessContext.h"
#include "graphics/images/AtlasPage.h"
#include "support/Allocations.h"

namespace Engine {
namespace {

class Drawing : public Stage
{
protected:
    // Goes before the members of Stage when a test ends, so the world, its textures and its meshes
    // are destroyed without a context.
    std::optional<HeadlessContext> context{std::in_place};
};

// Hands over draws as the test wrote them, to set what AddQuad doesn't, such as a scissor or
// joinable. The draws point to meshes and materials of the test, which must outlive the frames
// taken.
struct Strokes : Renderer
{
    std::vector<Draw> draws;

    void Collect(DrawList& list) override
    {
        for (const Draw& draw : draws)
            list.Add(draw);
    }
};

TEST_F(Drawing, ShowsATextureUprightAndFollowsItsChangesIntoAnotherContext)
{
    Picture corners(2, 2, BLACK);
    corners.At(0, 0) = RED;
    corners.At(1, 1) = GREEN;
    const auto texture = std::make_shared<Texture>(corners);
    // Without blending between texels, each of the four fills a block of 16 x 16 pixels, and
    // shrinking gives back the exact colours.
    texture->filter = TextureFilter::POINT;
    AddQuad(Color::White()).properties.SetTexture("_MainTex", texture);
    EXPECT_EQ(Graphics::TakePicture().Shrunk(2, 2), corners);

    // The texture has been drawn by now, so the change has to reach the copy that the driver
    // holds.
    texture->Write(Picture(1, 1, BLUE), 1, 0);
    corners.At(1, 0) = BLUE;
    EXPECT_EQ(Graphics::TakePicture().Shrunk(2, 2), corners);

    // The new context knows nothing of the old one's textures, so this one must be uploaded again,
    // with the blue texel.
    context.reset();
    context.emplace();
    EXPECT_EQ(Graphics::TakePicture().Shrunk(2, 2), corners);
}

TEST_F(Drawing, UnpacksAPageOnlyForTheDriverAndDrawsItLikeItsPicture)
{
    Picture picture(12, 75); // AtlasPage packs 32 rows at a time, so its last band is shorter
    // Columns differ in red, rows in green, and alpha runs through 255, 170, 85 and 0, so a
    // swapped row, column or channel would show.
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            picture.At(x, y) = Pixel(x * 20, y * 3, 200, 255 - x % 4 * 85);
    const std::string file = AtlasPage::Encode(picture);
    // The page calls this to get its file again whenever it has to be unpacked.
    const auto reread = [&] { return file; };
    const std::shared_ptr<Texture> page = AtlasPage::FromFile(file, reread), plain = std::make_shared<Texture>(picture);
    ASSERT_TRUE(page);
    EXPECT_EQ(PixelsOf(*page), picture);
    EXPECT_FALSE(AtlasPage::FromFile("\x0d" + file.substr(1), reread)) << "its width doesn't fit its pixels";
    EXPECT_FALSE(AtlasPage::FromFile(file.substr(0, 5), reread));

    page->filter = plain->filter = TextureFilter::ATLAS;
    MeshRenderer& quad = AddQuad(Color::White());
    quad.properties.SetTexture("_MainTex", plain);
    const Picture expected = Graphics::TakePicture();
    quad.properties.SetTexture("_MainTex", page);
    EXPECT_EQ(Graphics::TakePicture(), expected);
    // Eviction and then a new context each take the driver's copy away, so the page has to be
    // unpacked anew both times.
    Driver::Evict(*page);
    EXPECT_EQ(Graphics::TakePicture(), expected);
    context.reset();
    context.emplace();
    EXPECT_EQ(Graphics::TakePicture(), expected);
    // Even after three drawings the page holds no unpacked pixels of its own.
    EXPECT_TRUE(page->Pixels().pixels.empty());
}

TEST_F(Drawing, DrawsAVeilForAPageThatIsDamaged)
{
    Picture veil(12, 75);
    std::ranges::fill(veil.pixels, Pixel(128, 128, 128, 128));
    const std::string file = AtlasPage::Encode(Picture(12, 75));
    // The page is created from the whole file, and the damage shows when it is read again for
    // drawing.
    const std::shared_ptr<Texture> page = AtlasPage::FromFile(file, [&] { return file.substr(0, 8); });
    MeshRenderer& quad = AddQuad(Color::White());
    quad.properties.SetTexture("_MainTex", std::make_shared<Texture>(veil));
    const Picture expected = Graphics::TakePicture();
    quad.properties.SetTexture("_MainTex", page);
    EXPECT_EQ(Graphics::TakePicture(), expected);
}

TEST_F(Drawing, SortsByOrderThenQueueThenDistance)
{
    MeshRenderer& red = AddQuad({1, 0, 0, 1});
    MeshRenderer& green = AddQuad({0, 1, 0, 1});
    // With order, queue and distance equal, the quad added later is on top.
    EXPECT_EQ(Middle(), GREEN);
    // Red is now 9 from the camera and green 10. The farther one is drawn first, so red covers it.
    red.Object().SetPosition({0, 0, -1});
    EXPECT_EQ(Middle(), RED);
    // The higher queue is drawn later, although green is farther away. AddQuad gives each quad its
    // own material, so red keeps its queue.
    green.FirstMaterial()->queue = 3001;
    EXPECT_EQ(Middle(), GREEN);
    red.sortingOrder = 1;
    EXPECT_EQ(Middle(), RED);
    // A mask of 1 has just the bit of layer 0, so the camera no longer sees layer 5.
    red.Object().layer = 5;
    camera.cullingMask = 1;
    EXPECT_EQ(Middle(), GREEN);
}

TEST_F(Drawing, HidesBacksAndWhatIsBehindButNotWhatIsMirrored)
{
    // Green is added later but lies behind, so it is depth and not the order of adding that hides
    // it.
    MeshRenderer& near = AddQuad({1, 0, 0, 1}, "Tzor/Environment/UnlitMobile");
    AddQuad({0, 1, 0, 1}, "Tzor/Environment/UnlitMobile").Object().SetPosition({0, 0, 1});
    EXPECT_EQ(Middle(), RED);
    // A negative scale turns the corners the other way round on the screen. The quad still faces
    // the camera and must not be taken for a back.
    near.Object().SetScale({-2, 2, 2});
    EXPECT_EQ(Middle(), RED);
    near.Object().SetEulerAngles({0, 180, 0});
    EXPECT_EQ(Middle(), GREEN);
}

TEST_F(Drawing, TakesAValueFromTheBlockThenTheMaterialThenTheGlobals)
{
    const Shader& shader =
        Shader::Add("@name Test/Paint\n@pass PAINT\n@include blit.glsl\n@global vec4 _Paint #000000\n"
                    "#ifdef FRAGMENT\nvoid main() { fragment = _Paint; }\n#endif\n");
    // The shader's default is black, so a white background tells a black quad from a missing one.
    camera.backgroundColor = Color::White();
    MeshRenderer& quad = AddQuad({}, shader.Name());
    EXPECT_EQ(Middle(), BLACK);
    // Values are added and none is removed, so each new colour shows that its source outranks
    // those before it.
    ShaderGlobals::Instance().SetColor("_Paint", {1, 0, 0, 1});
    EXPECT_EQ(Middle(), RED);
    quad.FirstMaterial()->SetColor("_Paint", {0, 1, 0, 1});
    EXPECT_EQ(Middle(), GREEN);
    quad.properties.SetColor("_Paint", {0, 0, 1, 1});
    EXPECT_EQ(Middle(), BLUE);
}

TEST_F(Drawing, KeepsToTheViewportAndTheScissorWithAndWithoutMultisampling)
{
    camera.rect = {0, 0.5f, 1, 0.5f};
    camera.backgroundColor = {0, 0, 1, 1};
    const auto material = Material::Create("Tzor/UI/Regular");
    material->SetColor("_Color", {1, 0, 0, 1});
    const Mesh& quad = *Mesh::Quad();
    // Nine units wide, the quad reaches far beyond the viewport, so nothing but the viewport and
    // the scissor can end it.
    world.Create("Strokes").Add<Strokes>().draws = {{.mesh = &quad,
                                                     .range = quad.All(),
                                                     .material = material.get(),
                                                     .toWorld = Compose({}, NO_ROTATION, glm::vec3(9)),
                                                     .scissor = Rect{0.5f, 0, 0.5f, 1}}};
    for (const int samples : {1, 4}) {
        Quality::samples = samples;
        const Picture picture = Graphics::TakePicture();
        // Row 0 is at the top. Column 14 is left of the scissor's edge at 16 and shows the
        // background, column 17 is inside it, and row 17 is below the viewport, which ends at row
        // 16.
        EXPECT_EQ((std::vector{picture.At(14, 8), picture.At(17, 8), picture.At(17, 17)}),
                  (std::vector{BLUE, RED, BLACK}))
            << samples;
    }
}

TEST_F(Drawing, SoftensSlantedEdgesInSpaceByEitherMeans)
{
    camera.orthographic = false;
    // At a distance of 10 the view reaches 10 * tan(6°), about 1.05, up and down, so all four
    // slanted edges are in the picture.
    camera.fieldOfView = 12;
    SceneObject& quad = AddQuad({1, 0, 0, 1}).Object();
    quad.SetScale({1, 1, 1});
    quad.SetEulerAngles({0, 0, 20});
    for (const auto& [samples, smoothsEdges, isSoft] :
         std::vector<std::tuple<int, bool, bool>>{{1, false, false}, {1, true, true}, {4, false, true}}) {
        Quality::samples = samples;
        Quality::smoothsEdges = smoothsEdges;
        const Picture picture = Graphics::TakePicture();
        EXPECT_EQ(picture.At(16, 16), RED);
        // Pixels that are neither pure red nor pure black are blended edges.
        EXPECT_EQ(std::ranges::count_if(picture.pixels, [](Pixel p) { return p != RED && p != BLACK; }) > 10, isSoft)
            << samples << smoothsEdges;
    }
}

TEST_F(Drawing, JoinsNeighboursOfOneMaterial)
{
    Mesh left = *Mesh::Quad(), right = left;
    for (int corner = 0; corner < 4; ++corner) {
        // The material is shared, so the colours have to be in the corners. The quads now span x
        // from -1 to 0 and from 0 to 1.
        left.vertices[corner] = {.position = left.vertices[corner].position - glm::vec3(0.5f, 0, 0), .color = RED};
        right.vertices[corner] = {.position = right.vertices[corner].position + glm::vec3(0.5f, 0, 0), .color = GREEN};
    }
    const Material* material = Material::Shared("Tzor/Particles/Alpha Blended").get();
    for (const Mesh* mesh : {&left, &right})
        world.Create("Strokes").Add<Strokes>().draws = {
            {.mesh = mesh, .range = mesh->All(), .material = material, .joinable = true}};

    const Picture picture = Graphics::TakePicture();
    EXPECT_EQ(picture.At(8, 16), RED);
    EXPECT_EQ(picture.At(24, 16), GREEN);
    EXPECT_EQ(Graphics::Counts().drawCalls, 1);
    EXPECT_EQ(Graphics::Counts().triangles, 4);
}

TEST_F(Drawing, RunsEffectsAndLetsAHookChooseTheTarget)
{
    struct Capture : Component, CameraHooks, ImageEffect
    {
        std::shared_ptr<RenderTexture> texture = RenderTexture::Temporary({.size = {8, 8}});

        // The target is chosen while the camera is already about to render, and must hold for this
        // very frame, including the effect's output.
        void OnPreRender() override { Object().Get<Camera>()->target = texture; }
        void OnPostRender() override { Object().Get<Camera>()->target = nullptr; }
        void OnRenderImage(RenderTexture& source, RenderTexture& destination) override
        {
            Graphics::Blit(source, destination);
        }
    };
    const auto texture = camera.Object().Add<Capture>().texture;
    // Colour isn't cleared, so the blue put into the texture must remain wherever the quad isn't.
    camera.clear = CameraClear::DEPTH;
    Graphics::Clear(*texture, {0, 0, 1, 1});
    AddQuad({1, 0, 0, 1}).Object().SetPosition({1, 1, 0});

    // Middle() also renders the frame that the next line reads. The quad covers x and y from 0 to
    // 2, which is the upper right quarter of the view.
    EXPECT_EQ(Middle(), BLACK);
    EXPECT_EQ(texture->Read().Shrunk(2, 2).pixels, (std::vector{BLUE, RED, BLUE, BLUE}));
}

TEST_F(Drawing, SkipsFramesUnlessOneIsKept)
{
    AddQuad({1, 0, 0, 1});
    Graphics::skipsFrames = true;
    world.Step();
    // A skipped frame is still collected and counted, but its pixels don't reach the screen.
    EXPECT_EQ(Graphics::Counts().drawCalls, 1);
    EXPECT_NE(Graphics::ScreenTarget().Read().At(16, 16), RED);
    Graphics::KeepNextFrame();
    world.Step();
    EXPECT_EQ(Graphics::ScreenTarget().Read().At(16, 16), RED);
}

TEST_F(Drawing, BendsASkinnedMeshWithItsBones)
{
    auto mesh = std::make_shared<Mesh>(*Mesh::Quad());
    mesh->skin.resize(4);
    mesh->bindPoses = {glm::mat4(1)};
    SceneObject& bone = world.Create("Bone");
    auto& skinned = world.Create("Skinned").Add<SkinnedMeshRenderer>();
    skinned.mesh = mesh;
    skinned.bones = {&bone};
    skinned.SetMaterial(Material::Shared("Tzor/UI/Regular"));
    // The material is shared, so the colour goes into the renderer's own block.
    skinned.properties.SetColor("_Color", {1, 0, 0, 1});
    EXPECT_EQ(Middle(), RED);

    // The quad is one unit wide, so this puts it exactly on the upper left quarter.
    bone.SetPosition({-0.5f, 0.5f, 0});
    EXPECT_EQ(Graphics::TakePicture().Shrunk(2, 2).pixels, (std::vector{RED, BLACK, BLACK, BLACK}));
    // The renderer's object stays at the origin, so it is left out only if its bounds follow the
    // bone.
    bone.SetPosition({5, 0, 0});
    Graphics::RenderCameras();
    EXPECT_EQ(Graphics::Counts().drawCalls, 0);
}

TEST_F(Drawing, CompilesEveryShaderWithNoneAndWithAllOfItsFeatures)
{
    std::string errors;
    const LogSink previous = SetLogSink([&](LogLevel, std::string_view text) { errors += text; });
    const Keywords features{"TEXTURED",   "NORMALMAP_ON", "REFLECTION_ON", "LIGHTMAP_ON", "SHOW_GRID",
                            "TEAM_COLOR", "SELF_SHADOW",  "HUE_SHIFT",     "RING",        "LIGHTWRAP_ON"};
    const Keywords savings{"CHR_FRESNEL_OFF", "ENV_FRESNEL_OFF", "ENV_FOG_OFF", "ENV_SPECULAR_OFF", "UI_LIGHT"};
    for (const Shader* shader : Shader::All()) {
        // The second set replaces the shader's default keywords instead of adding to them.
        for (const Keywords& keywords : {shader->DefaultKeywords() | features, savings}) {
            Material material(*shader);
            material.keywords = keywords;
            for (int pass = 0; pass < static_cast<int>(shader->Passes().size()); ++pass)
                Graphics::Blit(*Texture::White(), Graphics::ScreenTarget(), material, pass);
        }
    }
    // The sink writes to a local string, so it must be gone before the test returns.
    SetLogSink(previous);
    EXPECT_EQ(errors, "");
}

TEST_F(Stage, CountsPassesByLevelOfDetailWithoutAContextOrAllocations)
{
    AddQuad({}, "Tzor/Character/Character Ultimate");
    // At x = 9 this quad is outside the view and must add no draws: level 101 gives a single one
    // for both.
    AddQuad({}, "Tzor/Character/Character Ultimate").Object().SetPosition({9, 0, 0});
    ShaderGlobals& globals = ShaderGlobals::Instance();
    globals.keywords.Set("SHADOWS_ON", true);
    // A higher level doesn't always mean more passes: 601 gives four, 1001 two.
    for (const auto& [level, passes] : {std::pair{101, 1}, {201, 1}, {601, 4}, {1001, 2}, {1401, 5}}) {
        globals.maximumLod = level;
        world.Step();
        EXPECT_EQ(Graphics::Counts().drawCalls, passes) << level;
    }
    // Counted after five frames, so what the first ones allocate doesn't matter.
    const int64_t before = AllocationCount();
    Graphics::RenderCameras();
    EXPECT_EQ(AllocationCount(), before);
}

TEST_F(Stage, ConvertsBetweenTheWorldAndTheScreen)
{
    Screen::SetNativeSize({200, 400});
    camera.orthographic = false;
    camera.fieldOfView = 90;
    // At distance 10 and 90 degrees the view reaches 10 up and, at half the width, 5 sideways. The
    // point is thus the upper right corner, with its distance as z.
    EXPECT_LT(glm::distance(camera.WorldToScreenPoint({5, 10, 0}), glm::vec3(200, 400, 10)), 0.01f);

    camera.rect = {0, 0.2f, 1, 0.8f};
    camera.Object().SetPosition({3, 20, -12});
    camera.Object().LookAt({0, 0, 0});
    for (const bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        // With y = 0 the point lies on the plane that the ray is tested against.
        const glm::vec3 point(0.4f, 0, -0.3f);
        const glm::vec3 onScreen = camera.WorldToScreenPoint(point);
        EXPECT_LT(glm::distance(camera.ScreenToWorldPoint(onScreen), point), 0.001f);
        EXPECT_LT(glm::distance(*camera.ScreenPointToRay(onScreen).HitPlane({}, {0, 1, 0}), point), 0.001f);
    }
}

} // namespace
} // namespace Engine
