/*
 * Plays effects on the screen and checks what they take and when they give it back: lifted
 * objects, shared textures and the instances of their prefabs. A controller plays either straight
 * in the scene or through a texture, for which UIFXManager keeps groups that controllers can
 * share. Time passes in frames through Step, and the end of an effect is seen by its callback in
 * calls.
 */
#include "ScreenEffects.h"
#include "fx/effects/FXTrack.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"

using Krel::UI::UIFXController;
using Krel::UI::UIFXManager;
using testing::ElementsAre;

TEST_F(ScreenEffects, BothWaysLightTheScreen)
{
    const Engine::HeadlessContext context;
    auto& direct = Make<UIFXController>(screen, LOOPING);
    // The two effects are kept apart, one above and one below the middle, so that neither lights
    // the pixel of the other.
    direct.Object().SetPosition({0, 180, 0});
    direct.PlayEC();
    auto& shared = ThroughTexture(LOOPING, 256);
    Engine::RectTransform::Of(shared.Object()).SetSizeDelta({256, 256});
    shared.Object().SetPosition({0, -180, 0});
    Engine::Graphics::skipsFrames = true;
    Step(50);
    // Has to be off again before the picture is taken. The flag isn't part of the scene, so it
    // would also last into the tests after this one.
    Engine::Graphics::skipsFrames = false;

    const Engine::Picture picture = Engine::Graphics::TakePicture();
    for (const UIFXController* controller : {&direct, &shared}) {
        const glm::ivec2 pixel = PixelOf(controller->Object());
        // The picture and PixelOf count their rows from opposite ends, so y is turned round.
        EXPECT_GT(picture.At(pixel.x, picture.height - pixel.y).x, 40) << controller->isRenderTexture;
    }
}

TEST_F(ScreenEffects, OccludersAreLiftedUntilTheLastPlayHasFinished)
{
    auto& controller = Make<UIFXController>(screen, BURST);
    Engine::SceneObject &first = world.Create("First", &screen), &second = world.Create("Second", &screen);
    // The null in the middle must be passed over; the object after it is lifted all the same.
    controller.occludingObjects = {&first, nullptr, &second};
    controller.RegisterCallback({&controller, Note("finished")});
    controller.PlayEC();
    Step(10);
    // Starts again before the first play has ended. The objects must stay lifted and the callback
    // must wait, or they would drop behind the effect in the middle of it.
    controller.PlayEC();
    Step();
    EXPECT_EQ(second.Get<Engine::Canvas>()->SortingOrder(), 6);
    EXPECT_TRUE(calls.empty());

    Step(200);
    EXPECT_EQ(first.Get<Engine::Canvas>(), nullptr);
    controller.PlayEC();
    controller.StopEC();
    // Three plays give one call: the first two end together, and the third is stopped before its
    // end.
    EXPECT_THAT(calls, ElementsAre("finished"));
}

TEST_F(ScreenEffects, AMissingEffectFinishesAtOnceAndLeavesNoGroup)
{
    EXPECT_TRUE(UIFXController::ECExists(BURST));
    EXPECT_FALSE(UIFXController::ECExists("ec_nothing"));
    auto& controller = ThroughTexture("", 64);
    controller.RegisterCallback({&controller, Note("finished")});
    controller.PlayEC();
    EXPECT_TRUE(calls.empty());
    // A name that no effect has still calls back, and at once. Otherwise whoever waits for the end
    // would wait for ever.
    controller.ecString = "ec_nothing";
    controller.PlayEC();
    EXPECT_THAT(calls, ElementsAre("finished"));
    EXPECT_TRUE(GroupHeights().empty());
}

TEST_F(ScreenEffects, GroupsAreSharedAndEndWithTheirLastController)
{
    auto &first = ThroughTexture(LOOPING, 64), &second = ThroughTexture(LOOPING, 64);
    auto& finer = ThroughTexture(LOOPING, 128);
    // Two controllers of resolution 64 share a group, and 128 needs one of its own. The groups
    // stand 100 apart in height.
    EXPECT_THAT(GroupHeights(), ElementsAre(100, 200));
    EXPECT_EQ(first.rawImage.Get()->GetTexture(), second.rawImage.Get()->GetTexture());

    // Stopping one controller takes its image away but leaves the group to the other, which plays
    // on.
    first.StopEC();
    EXPECT_FALSE(first.rawImage);
    EXPECT_TRUE(Plays(second));
    second.StopEC();
    // The last controller still has its image and texture just after it stops, though its group is
    // already gone.
    EXPECT_TRUE(second.rawImage.Get()->GetTexture());
    EXPECT_THAT(GroupHeights(), ElementsAre(200));

    ThroughTexture(BURST, 64); // this effect destroys itself at its end
    // The new group takes the free height of 100, but it comes last in the list because it was
    // made last.
    EXPECT_THAT(GroupHeights(), ElementsAre(200, 100));
    Step(200);
    // Destroying the object must free the group as StopEC does, for a window can go without
    // stopping its effects.
    finer.Object().Destroy();
    EXPECT_TRUE(GroupHeights().empty());
}

TEST_F(ScreenEffects, ALoopingEffectPausesWhileItsWindowIsCovered)
{
    const char* path = "Krel/0.0_Global/GlobalPopup";
    auto& controller = Make<UIFXController>(*Windows::Open(path, UILayer::POPUP), LOOPING);
    controller.PlayEC();
    Settle();
    auto* cover = Windows::Open<Krel::UI::WindowController>(path, UILayer::POPUP);
    Settle();
    EXPECT_FALSE(Plays(controller));
    cover->Close();
    Settle();
    EXPECT_TRUE(Plays(controller));

    Windows::FadeOut();
    // Opens and closes while the screen is dark, so no window covers the effect when the fade
    // ends.
    Windows::Open<Krel::UI::WindowController>(path, UILayer::POPUP)->Close();
    Step(60);
    EXPECT_FALSE(Plays(controller));
    Windows::FadeIn();
    Step(60);
    EXPECT_TRUE(Plays(controller)) << "the end of the fade is the only news";
}

TEST_F(ScreenEffects, ABurstDoesntRainOnThePopupThatCoversItsWindow)
{
    const char* path = "Krel/0.0_Global/GlobalPopup";
    auto& controller = Make<UIFXController>(*Windows::Open(path, UILayer::POPUP), BURST);
    controller.PlayEC();
    Step();
    // Counts the tracks that have an instance of their prefab at this moment. It looks below all
    // roots of the world, so it doesn't matter where the effect hangs.
    const auto shown = [&] {
        size_t count = 0;
        for (const Engine::SceneObject* root : world.Roots())
            count += std::ranges::count_if(root->GetAllBelow<FXTrack>(), [](const FXTrack* track) {
                return static_cast<bool>(track->prefabInstance);
            });
        return count;
    };
    EXPECT_GT(shown(), 0U);
    Windows::Open(path, UILayer::POPUP);
    Step(2);
    EXPECT_EQ(shown(), 0U);
    // The instances are gone, but the burst isn't finished: its time still runs, hidden under the
    // popup.
    EXPECT_TRUE(Plays(controller));
    controller.PlayEC();
    Step();
    EXPECT_EQ(shown(), 0U) << "it has begun under the popup";
}
