#include "canvas/controls/ScrollRect.h"
#include "CanvasScene.h"
#include "canvas/RectMask.h"
#include "canvas/controls/Button.h"

using namespace Engine;

struct Scrolling : CanvasScene
{
    RectTransform& view = Box(root, {100, 200});
    RectTransform& content = Box(view.Object(), {100, 1000});
    ScrollRect& scroll = view.Object().Add<ScrollRect>();

    Scrolling()
    {
        view.Object().Add<HitArea>();
        view.Object().Add<RectMask>();
        content.PinTo({0, 1});
        scroll.content = &content;
    }

    float Offset() const { return content.AnchoredPosition().y; }
};

TEST_F(Scrolling, TheNormalisedPositionCanBeWrittenWhileDisabled)
{
    EXPECT_EQ(scroll.NormalizedPosition(), glm::vec2(0, 1));
    scroll.SetEnabled(false);
    scroll.SetNormalizedPosition(VERTICAL, 0.25f);
    EXPECT_NEAR(Offset(), 600, 0.01);
    EXPECT_NEAR(scroll.NormalizedPosition().y, 0.25, 1e-5);
    scroll.SetNormalizedPosition(VERTICAL, 0);
    EXPECT_EQ(scroll.NormalizedPosition().y, 0);

    content.SetSizeDelta({100, 50});
    EXPECT_EQ(scroll.NormalizedPosition(), glm::vec2(0, 1));
    scroll.SetEnabled(true);
    Step(60);
    EXPECT_NEAR(Offset(), 0, 0.02);
}

TEST_F(Scrolling, ContentFollowsTheFingerThenGlidesAndRests)
{
    int changes = 0;
    Step();
    scroll.onValueChanged.Add({&root, [&](glm::vec2) { changes++; }});
    const glm::vec2 end = Pull({0, -50}, {0, 100}, 10);
    EXPECT_THAT(content.AnchoredPosition(), IsAt(0, 100));
    EXPECT_EQ(changes, 10);
    EXPECT_NEAR(scroll.velocity.y, 500, 10);

    Release(end);
    Step(200);
    EXPECT_NEAR(Offset(), 100 + 500 / 2, 15);
    changes = 0;
    Step(5);
    EXPECT_EQ(changes, 0);
}

TEST_F(Scrolling, AFingerThatRestsBeforeItLiftsDoesNotThrow)
{
    const glm::vec2 end = Pull({0, -50}, {0, 100}, 5);
    Step(20);
    Release(end);
    Step(50);
    EXPECT_NEAR(Offset(), 100, 0.1);
}

TEST_F(Scrolling, TheFingersLastSpeedTellsHowFarItGlidesAtAnyFrameRate)
{
    constexpr int TOUCHES = 50, TOUCHES_A_SECOND = 125;
    constexpr float SPEED = 400; // canvas units a second, in the first half of the drag
    for (const double rate : {10, 12, 20, 30, 60, 144})
        for (const float lastSpeed : {SPEED, 0.f, -SPEED})
            for (const double firstTouch : {0.1, 0.4, 0.7}) { // the share of a frame that has passed by then
                scroll.SetNormalizedPosition(VERTICAL, 0.5f);
                const float start = Offset();
                float way = 0;
                for (int frame = 1, touch = 0; frame < 6 * rate; frame++) {
                    for (; touch <= TOUCHES && firstTouch + touch * rate / TOUCHES_A_SECOND < frame; touch++) {
                        way += (touch <= TOUCHES / 2 ? SPEED : lastSpeed) / TOUCHES_A_SECOND;
                        Input::Feed({.kind = touch == 0         ? InputEvent::POINTER_DOWN
                                             : touch == TOUCHES ? InputEvent::POINTER_UP
                                                                : InputEvent::POINTER_MOVE,
                                     .position = PixelOf({0, way - 80})});
                    }
                    clock.Advance(1 / rate);
                    world.Step();
                }
                EXPECT_NEAR(Offset() - start - way, lastSpeed / 2, 40) << rate << " Hz, first touch at " << firstTouch;
            }
}

TEST_F(Scrolling, AFingerMaySpeedUpOrTurnInTheFrameInWhichItLifts)
{
    // In each frame before, the finger has moved by 10 units.
    for (const auto& [way, speed] : {std::pair{0.f, 500.f}, {3, 500}, {20, 700}, {-5, 200}}) {
        scroll.SetNormalizedPosition(VERTICAL, 0.5f);
        Release(Pull({0, -50}, {0, 100}, 10) + glm::vec2(0, way));
        EXPECT_NEAR(scroll.velocity.y, speed, 35) << way;
    }

    Input::Feed({.kind = InputEvent::POINTER_DOWN, .position = PixelOf({0, 0})});
    Input::Feed({.kind = InputEvent::POINTER_MOVE, .position = PixelOf({0, 10})});
    Release({0, 40});
    EXPECT_GT(scroll.velocity.y, 500) << "the whole flick was in one frame";
}

TEST_F(Scrolling, TheEdgeGivesAndSpringsBack)
{
    const glm::vec2 end = Pull({0, 50}, {0, -100}, 5);
    EXPECT_THAT(Offset(), testing::AllOf(testing::Lt(-20), testing::Gt(-60)));
    Release(end);
    Step(60);
    EXPECT_NEAR(Offset(), 0, 0.02);
    EXPECT_EQ(scroll.velocity, glm::vec2(0));

    scroll.movement = ScrollMovement::CLAMPED;
    Pull({0, 50}, {0, -100}, 5);
    EXPECT_NEAR(Offset(), 0, 0.02);
}

TEST_F(Scrolling, ATapStopsAFlyingListWithoutClickingAndTheWheelStopsAtTheEdge)
{
    int clicks = 0;
    Paint(content).Object().Add<Button>().onClick.Add({&root, [&] { clicks++; }});
    scroll.velocity = {0, 900};
    Tap({0, 0});
    EXPECT_EQ(scroll.velocity, glm::vec2(0));
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);

    for (const auto& [notches, offset] : {std::pair{-2.f, 120.f}, {9.f, 0.f}}) {
        InputEvent wheel;
        wheel.kind = InputEvent::WHEEL;
        wheel.wheel = {0, notches};
        Input::Feed(wheel);
        Step();
        EXPECT_NEAR(Offset(), offset, 0.02);
    }
}

TEST_F(Scrolling, OcclusionHidesWholeCellsButLeavesThemActive)
{
    RectTransform& cell = Box(content.Object(), {100, 40});
    RectTransform& stray = Box(cell.Object(), {10, 10}, {0, 400});
    EXPECT_FALSE(canvas.VisiblePixels(stray).IsEmpty());
    view.Object().Add<ScrollOcclusion>();
    EXPECT_TRUE(canvas.VisiblePixels(stray).IsEmpty());
    EXPECT_TRUE(stray.IsActive());

    content.SetAnchoredPosition({0, 300});
    EXPECT_THAT(canvas.VisiblePixels(cell).Size(), IsAt(200, 40));
}
