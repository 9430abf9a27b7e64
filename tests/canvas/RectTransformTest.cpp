#include "CanvasScene.h"
#include "animation/AnimatedProperty.h"
#include "engine/scene/Template.h"

using namespace Engine;

struct Rectangles : CanvasScene
{
};

TEST_F(Rectangles, TheCanvasShowsAtLeastItsReferenceSizeAndStaysSmallInTheWorld)
{
    for (const auto& [pixels, units] : std::vector<std::pair<glm::ivec2, glm::vec2>>{
             {{400, 800}, {200, 400}}, {{900, 900}, {300, 300}}, {{100, 150}, {200, 300}}}) {
        Screen::SetNativeSize(pixels);
        Step();
        EXPECT_THAT(RectTransform::Of(root).Size(), IsAt(units.x, units.y));
        const glm::vec3 corner = RectTransform::Of(root).WorldCorners()[2];
        EXPECT_THAT(canvas.camera.Get()->WorldToScreenPoint(corner), IsAt(pixels.x, pixels.y));
        EXPECT_THAT(canvas.WorldToScreen(canvas.ScreenToWorld({30, 70})), IsAt(30, 70));
        EXPECT_FLOAT_EQ(corner.y, 5);
    }
}

TEST_F(Rectangles, ChildrenFollowTheirAnchorsAtOnce)
{
    RectTransform& parent = Box(root, {100, 60});
    RectTransform& bar = Box(parent.Object(), {-20, 10}, {0, -5});
    bar.SetAnchors({0, 1}, {1, 1});
    bar.SetPivot({0.5f, 1});
    RectTransform& knob = Box(bar.Object(), {4, 4});
    knob.PinTo({1, 0});
    int resized = 0;
    bar.onResized.Add({&bar, [&] { resized++; }});

    parent.SetSizeDelta({200, 80});
    EXPECT_THAT(bar.Size(), IsAt(180, 10));
    EXPECT_THAT(bar.Object().Position(), IsAt(0, 35));
    EXPECT_THAT(knob.RectIn(parent.Object()).Min(), IsAt(86, 25));
    parent.SetSizeDelta({200, 20});
    EXPECT_EQ(resized, 1);
}

TEST_F(Rectangles, WritingThePositionChangesTheAnchoredOne)
{
    RectTransform& left = Box(root, {40, 40}, {-50, 0});
    RectTransform& right = Box(root, {80, 80}, {50, 0});
    RectTransform& token = Box(left.Object(), {10, 10}, {3, -3});
    token.PinTo({0, 1});

    token.Object().SetParent(&right.Object(), Placement::LOCAL);
    EXPECT_THAT(token.AnchoredPosition(), IsAt(3, -3));
    EXPECT_THAT(token.Object().Position(), IsAt(-37, 37));

    token.Object().SetParent(&left.Object(), Placement::WORLD);
    EXPECT_THAT(token.AnchoredPosition(), IsAt(83, 17));

    token.Object().SetWorldPosition(left.Object().WorldPosition());
    EXPECT_THAT(token.AnchoredPosition(), IsAt(20, -20));
}

TEST_F(Rectangles, ATemplateKnowsItsSizesAndItsCopiesTakeTheirPlaces)
{
    const Template cell(
        Json::Parse<Json::Value>(R"({"components": [{"type_name": "RectTransform", "sizeDelta": [80, 30]}],
        "children": [{"name": "Half", "active": false, "components": [
            {"type_name": "RectTransform", "anchorMin": [0.5, 0], "anchorMax": [1, 1]}]}]})"));
    EXPECT_THAT(RectTransform::Of(*cell.Root().Find("Half")).Size(), IsAt(40, 30));
    EXPECT_THAT(cell.Instantiate(&root).Find("Half")->Position(), IsAt(20, 0));
}

TEST_F(Rectangles, ComeHomeFromAnOffsetAlsoIfTheWindowHasANewSize)
{
    RectTransform& parent = Box(root, {100, 60});
    RectTransform& bar = Box(parent.Object(), {100, 10}, {0, 5});
    bar.SetAnchors({0, 0}, {1, 0});
    const auto moveAway = [offset = AnimatedProperty::Of(bar.Object(), "offset")](float y) {
        offset.first->set(*offset.second, {0, y, 0, 0});
    };

    moveAway(-30);
    EXPECT_THAT(bar.Object().Position(), IsAt(0, -55));
    parent.SetSizeDelta({100, 200});
    moveAway(0);
    EXPECT_THAT(bar.Object().Position(), IsAt(0, -95));
}
