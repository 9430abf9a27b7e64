#include "assets/AssetManager.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "render/post/PostEffectsController.h"
#include "support/Folders.h"
#include "ui/framework/elsewhere/DynamicAtlasManager.h"
#include "ui/framework/elsewhere/SuperRectMask2D.h"
#include "ui/framework/elsewhere/UIMaterialController.h"
#include "ui/framework/materials/UIPostEffectsController.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gtest/gtest.h>

namespace {

using namespace Engine;
using Krel::UI::UILayer;
using Krel::UI::WindowsManager;

struct UIMaterials : testing::Test
{
    ManualClock clock;
    AssetLibrary assets;
    World world;

    void Step(int frames = 1)
    {
        for (; frames > 0; --frames) {
            clock.Advance(0.05);
            world.Step();
        }
    }

    Image& AddImage(SceneObject* parent = nullptr) { return world.Create("Image", parent).Add<Image>(); }
};

struct BackgroundBlur : UIMaterials
{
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

    ~BackgroundBlur() override { Graphics::skipsFrames = false; }

    static bool IsShown(UILayer layer) { return !WindowsManager::GetLayer(layer)->Get<CanvasGroup>(); }
    static SceneObject& Open(UILayer layer) { return *WindowsManager::Open(Alert::GENERIC_ALERT_PREFAB, layer); }

    // How much neighbouring pixels differ above the popup, and how bright they are.
    static glm::vec2 DetailAndBrightness(const Picture& picture)
    {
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
    scene->Object().Get<PostEffectsController>()->SetEnabled(false);
    const glm::vec2 sharp = DetailAndBrightness(Graphics::TakePicture());
    SceneObject& popup = Open(UILayer::POPUP);
    Step(15);
    const Picture picture = Graphics::TakePicture();
    picture.SavePng(BuildPath("screens/background_blur.png"));
    const glm::vec2 share = DetailAndBrightness(picture) / sharp;
    EXPECT_LT(share.x, 0.2f);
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

TEST_F(UIMaterials, AControllerGreysItsImagesAndThoseOfConnectorsWhileTheyLast)
{
    Image& own = AddImage();
    auto& controller = own.Object().Add<UIMaterialController>();
    Step();
    Image& later = AddImage(&own.Object());
    auto& connector = later.Object().Add<UIMaterialConnector>();
    controller.desaturation = 0.3f;
    controller.tint = {1, 0, 0, 1};
    Step(2);
    EXPECT_EQ(later.GetMaterial().Get()->GetShader().Name(), "Tzor/UI/Desaturate");
    EXPECT_EQ(later.GetColor(), controller.tint);

    connector.Destroy();
    controller.desaturation = -0.5f;
    Step();
    EXPECT_EQ(own.GetMaterial().Get()->GetShader().Name(), "Tzor/UI/Regular");
    EXPECT_EQ(later.GetMaterial().Get()->GetShader().Name(), "Tzor/UI/Desaturate");
}

TEST_F(UIMaterials, AThirdMaskSharesTheDefaultSlotAndNeverFreesIt)
{
    const auto addMask = [&]() -> SuperRectMask2D& {
        auto& mask = world.Create("Mask").Add<SuperRectMask2D>();
        Step();
        return mask;
    };
    SuperRectMask2D& first = addMask();
    EXPECT_EQ(addMask().GlobalMaskIndex(), 2);
    SuperRectMask2D& third = addMask();
    EXPECT_EQ(third.GlobalMaskIndex(), 0);
    third.Destroy();
    first.Destroy();
    EXPECT_EQ(addMask().GlobalMaskIndex(), 1);
}

TEST_F(UIMaterials, AnAtlasTakesThePlaceOfSeparateTexturesAndShrinksWhatDoesNotFit)
{
    const auto red = std::make_shared<Texture>(Picture(40, 20, {255, 0, 0, 255}), "red");
    const auto blue = std::make_shared<Texture>(Picture(100, 60, {0, 0, 255, 255}), "blue");
    Image& image = AddImage();
    image.SetSprite(Sprite::Whole(blue));
    for (const auto& [largest, width] : {std::pair{256, 100}, {64, 50}}) {
        DynamicAtlasManager atlas;
        atlas.Init("atlas", largest);
        atlas.AddTexture(red);
        atlas.AddTexture(blue);
        atlas.AddTexture(red, "blue");
        EXPECT_THROW(atlas.GetSpriteFromIndex(0), std::out_of_range);
        atlas.CreateAtlas();
        atlas.ReplaceImageSprites(image.Object());

        const Sprite& sprite = *image.GetSprite().Get();
        EXPECT_EQ(sprite.texture->name, "atlas");
        EXPECT_EQ(sprite.texture->Pixels().Cut(sprite.area), Picture(width, width * 6 / 10, {0, 0, 255, 255}));
    }
}

} // namespace
