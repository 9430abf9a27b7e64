/*
 * Draws a scene without a window at a fixed size and checks that two pictures of it differ enough.
 * The constructor opens the scene and sets up camera and quality, Take draws a picture, and
 * ExpectChange compares two and adds the later one to the sheet. The destructor saves the sheet
 * under the test's name.
 */
#pragma once
// Pictures of the sample glade, which a test compares. The sheet of all of them is left in build/screens.

#include "RenderScene.h"
#include "assets/AssetLibrary.h"
#include "engine/scene/Template.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "support/Folders.h"

struct Pictures : RenderScene
{
    static constexpr glm::ivec2 SIZE{240, 300};

    Engine::HeadlessContext context;
    Engine::AssetLibrary assets;
    // Room for 24 pictures, six in a row.
    Engine::Picture sheet{SIZE.x * 6, SIZE.y * 4};
    int onSheet = 0;

    Pictures()
    {
        Engine::Screen::SetNativeSize(SIZE);
        const auto glade = assets.Load<Engine::Template>("samples_bundle/sampleglade.scene");
        world.scenes.Open(*glade, "SampleGlade", Engine::SceneMode::REPLACE);
        Engine::Camera::Main()->fieldOfView = 11;
        RenderProfile profile = RenderProfile::Preset(RenderPreset::HIGHEST);
        profile.SetupShaders();
        Engine::Quality::lowDetailMeshes = true;
        Engine::Graphics::skipsFrames = true;
    }

    ~Pictures() override
    {
        // This flag is static and would outlast the test.
        Engine::Graphics::skipsFrames = false;
        const char* name = testing::UnitTest::GetInstance()->current_test_info()->name();
        sheet.SavePng(BuildPath(fmt::format("screens/render_{}.png", name)));
    }

    static PostEffectsController& Effects() { return *Engine::Camera::Main()->Object().Get<PostEffectsController>(); }

    Engine::Picture Take()
    {
        // No time passes, so pictures differ by what the test changed and not by animation.
        Step(0);
        return Engine::Graphics::TakePicture();
    }

    // Compares with the picture before, and counts the pixels whose colour clearly differs.
    void ExpectChange(const Engine::Picture& before, const Engine::Picture& after, std::string_view what)
    {
        int changed = 0;
        for (size_t index = 0; index < before.pixels.size(); ++index)
            changed += glm::distance(glm::vec4(before.pixels[index]), glm::vec4(after.pixels[index])) > 8;
        EXPECT_GT(changed, 60) << what;
        // Picture number 7, counted from 0, goes to column 1 of row 1, at (240, 300).
        sheet.Paste(after, onSheet % 6 * SIZE.x, onSheet / 6 * SIZE.y);
        ++onSheet;
    }
};
