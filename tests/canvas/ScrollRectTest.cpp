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
