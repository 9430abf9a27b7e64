/*
 * Exercises materials, masks and atlases on images in a bare world with a hand-driven clock. The
 * material controller and the masks do their work in the world's steps, so a test changes a field,
 * steps and then looks at the result. The atlas works at once but in a fixed order: init, add,
 * create, replace.
 */
#include "assets/AssetLibrary.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "extras/ui/framework/DynamicAtlasManager.h"
#include "extras/ui/framework/SuperRectMask2D.h"
#include "extras/ui/framework/UIMaterialController.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct UIMaterials : testing::Test
{
    // Members are destroyed in reverse order, so the world goes before the clock and the assets.
    ManualClock clock;
    AssetLibrary assets;
    World world;

    void Step(int frames = 1)
    {
        for (; frames > 0; --frames) {
            // The clock moves before the world does, so each frame sees 0.05 seconds pass.
            clock.Advance(0.05);
            world.Step();
        }
    }

    Image& AddImage(SceneObject* parent = nullptr) { return world.Create("Image", parent).Add<Image>(); }
};

TEST_F(UIMaterials, AControllerGreysItsImagesAndThoseOfConnectorsWhileTheyLast)
{
    Image& own = AddImage();
    auto& controller = own.Object().Add<UIMaterialController>();
    Step();
    // Added after the controller has already run, so it is the connector that has to bring this
    // image in.
    Image& later = AddImage(&own.Object());
    auto& connector = later.Object().Add<UIMaterialConnector>();
    controller.desaturation = 0.3f;
    controller.tint = {1, 0, 0, 1};
    Step(2);
    EXPECT_EQ(later.GetMaterial().Get()->GetShader().Name(), "Tzor/UI/Desaturate");
    EXPECT_EQ(later.GetColor(), controller.tint);

    connector.Destroy();
    // Values below 0 count as no greying, and the controller's own image returns to the regular
    // shader.
    controller.desaturation = -0.5f;
    Step();
    EXPECT_EQ(own.GetMaterial().Get()->GetShader().Name(), "Tzor/UI/Regular");
    // Without its connector the image no longer follows the controller and keeps the material it
    // had.
    EXPECT_EQ(later.GetMaterial().Get()->GetShader().Name(), "Tzor/UI/Desaturate");
}

TEST_F(UIMaterials, AThirdMaskSharesTheDefaultSlotAndNeverFreesIt)
{
    // The return type is spelled out because a lambda would otherwise drop the reference and
    // return a copy.
    const auto addMask = [&]() -> SuperRectMask2D& {
        auto& mask = world.Create("Mask").Add<SuperRectMask2D>();
        Step();
        return mask;
    };
    SuperRectMask2D& first = addMask();
    EXPECT_EQ(addMask().GlobalMaskIndex(), 2);
    SuperRectMask2D& third = addMask();
    // Slots 1 and 2 are taken, so the third mask gets 0, the slot that can be shared.
    EXPECT_EQ(third.GlobalMaskIndex(), 0);
    third.Destroy();
    first.Destroy();
    // Slot 1 came back from the first mask. The third one's 0 must not be handed out as if it had
    // been freed.
    EXPECT_EQ(addMask().GlobalMaskIndex(), 1);
}

TEST_F(UIMaterials, AnAtlasTakesThePlaceOfSeparateTexturesAndShrinksWhatDoesNotFit)
{
    const auto red = std::make_shared<Texture>(Picture(40, 20, {255, 0, 0, 255}), "red");
    const auto blue = std::make_shared<Texture>(Picture(100, 60, {0, 0, 255, 255}), "blue");
    Image& image = AddImage();
    image.SetSprite(Sprite::Whole(blue));
    // At 256 both textures fit and blue keeps its 100 by 60. At 64 it is too large and is halved
    // to 50 by 30.
    for (const auto& [largest, width] : {std::pair{256, 100}, {64, 50}}) {
        DynamicAtlasManager atlas;
        atlas.Init("atlas", largest);
        atlas.AddTexture(red);
        atlas.AddTexture(blue);
        // The name "blue" is already taken, so this red texture must not replace the blue one
        // under it.
        atlas.AddTexture(red, "blue");
        // There are no sprites to ask for until the atlas has been created.
        EXPECT_THROW(atlas.GetSpriteFromIndex(0), std::out_of_range);
        atlas.CreateAtlas();
        // In the second round the image still shows a sprite of the first atlas, and that has to
        // be replaced as well.
        atlas.ReplaceImageSprites(image.Object());

        const Sprite& sprite = *image.GetSprite().Get();
        EXPECT_EQ(sprite.texture->name, "atlas");
        // The texture is one flat colour, so even the shrunken copy must match pixel for pixel,
        // and any red from a neighbour would show.
        EXPECT_EQ(sprite.texture->Pixels().Cut(sprite.area), Picture(width, width * 6 / 10, {0, 0, 255, 255}));
    }
}

} // namespace
