/*
 * Checks the blurred background behind popups, both by what is switched off and by the pixels of
 * rendered pictures. The fixture opens a scene with a camera, loads the UI bundle and creates the
 * windows; the tests then open alerts on a layer and step the clock by 0.05 seconds a frame. While
 * a popup is open, the scene's camera and the screen layer are off and a blurred picture stands in
 * for them, until the last popup has gone.
 */
#include "assets/AssetManager.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "render/post/PostEffectsController.h"
#include "support/Folders.h"
#include "ui/framework/materials/UIPostEffectsController.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gtest/gtest.h>

namespace {

using namespace Engine;
using Krel::UI::UILayer;
using Krel::UI::WindowsManager;

struct BackgroundBlur : testing::Test
{
    ManualClock clock;
    AssetLibrary assets;
    // Declared after the clock and the assets, so it is destroyed before them.
    World world;
    Camera* scene;

    BackgroundBlur()
    {
        world.scenes.Open(*assets.Load<Template>("samples_bundle/sampleglade.scene"), "SampleGlade",
                          SceneMode::REPLACE);
        scene = Camera::Main();
        scene->cullingMask = 1;
        world.Create("Core").Add<Tzor::AssetManager>().LoadBundleNow("ui_bundle");
        WindowsManager::Instance();
        Graphics::skipsFrames = true;
        Step();
    }

    // The flag is static and would stay set for the tests that follow.
    ~BackgroundBlur() override { Graphics::skipsFrames = false; }

    void Step(int frames = 1)
    {
        for (; frames > 0; --frames) {
            clock.Advance(0.05);
            world.Step();
        }
    }

    static bool IsShown(UILayer layer) { return !WindowsManager::GetLayer(layer)->Get<CanvasGroup>(); }
    static SceneObject& Open(UILayer layer) { return *WindowsManager::Open(Alert::GENERIC_ALERT_PREFAB, layer); }

    // In the rows above the popup: how much neighbouring pixels differ, and how bright they are.
    static glm::vec2 DetailAndBrightness(const Picture& picture)
    {
        // Begins at x = 1 since each pixel is compared with its left neighbour. Green values of 0,
        // 1, 0 in a row add 2 to the detail and 1 to the brightness; blurring lowers the first far
        // more than the second.
        glm::vec2 sum(0);
        for (int y = 150; y < 250; ++y)
            for (int x = 1; x < picture.width; ++x)
                sum += glm::vec2(std::abs(picture.At(x, y).g - picture.At(x - 1, y).g), picture.At(x, y).g);
        return sum;
    }
};

TEST_F(BackgroundBlur, TakesTheScenesPlaceUntilTheLastPopupHasGone)
{
    HeadlessContext context;
    // Switched off beforehand, so that the sharp picture has no effects and the check further down
    // shows that the blur doesn't switch them on.
    scene->Object().Get<PostEffectsController>()->SetEnabled(false);
    const glm::vec2 sharp = DetailAndBrightness(Graphics::TakePicture());
    SceneObject& popup = Open(UILayer::POPUP);
    Step(15);
    const Picture picture = Graphics::TakePicture();
    picture.SavePng(BuildPath("screens/background_blur.png"));
    const glm::vec2 share = DetailAndBrightness(picture) / sharp;
    EXPECT_LT(share.x, 0.2f);
    // A blank background would have no detail at all, so some has to remain.
    EXPECT_GT(share.x, 0.01f);
    EXPECT_NEAR(share.y, 0.55f, 0.2f);
    EXPECT_FALSE(scene->IsEnabled() || IsShown(UILayer::SCREEN));
    EXPECT_FALSE(scene->Object().Get<PostEffectsController>()->IsEnabled());
    EXPECT_TRUE(IsShown(UILayer::POPUP));

    SceneObject& alert = Open(UILayer::CRITICAL);
    Step(15);
    EXPECT_FALSE(IsShown(UILayer::POPUP));
    EXPECT_EQ(DetailAndBrightness(Graphics::TakePicture()), DetailAndBrightness(picture));
    WindowsManager::RemoveFromCanvas(alert);
    Step();
    EXPECT_TRUE(IsShown(UILayer::POPUP));

    WindowsManager::RemoveFromCanvas(popup);
    Step();
    EXPECT_TRUE(scene->IsEnabled() && IsShown(UILayer::SCREEN));
    EXPECT_EQ(DetailAndBrightness(Graphics::TakePicture()), sharp);
}

TEST_F(BackgroundBlur, ForgetsAPopupThatClosesInTheFrameInWhichItOpened)
{
    SceneObject& popup = Open(UILayer::POPUP);
    ASSERT_TRUE(UIPostEffectsController::Instance().BlurIsOn());
    WindowsManager::RemoveFromCanvas(popup);
    Step(3);
    EXPECT_FALSE(UIPostEffectsController::Instance().BlurIsOn());
    EXPECT_TRUE(scene->IsEnabled() && IsShown(UILayer::SCREEN) && IsShown(UILayer::POPUP));
}

} // namespace
