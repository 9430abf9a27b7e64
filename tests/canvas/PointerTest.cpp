/*
 * Feeds finger events to a canvas and checks what is hit, who is told and in which order. The
 * painted face is the fixture's one graphic, and what it catches goes up the tree to handlers on
 * the button and the list. The logging handlers share pointerLog, which Stroke empties before and
 * after a gesture; controls are checked through their own callbacks. Time passes by 0.02 s a frame
 * and a tap takes two frames, which matters to the double-tap test.
 */
#include "CanvasScene.h"
#include "canvas/CanvasGroup.h"
#include "canvas/RectMask.h"
#include "canvas/controls/Button.h"
#include "canvas/controls/Slider.h"
#include "canvas/controls/Toggle.h"
#include "canvas/pointer/EventSystem.h"

using namespace Engine;

namespace {

std::string pointerLog;

// Overrides the handlers without calling the base, so the log gets entries in place of what Button
// would do.
struct Pressable : Button
{
    void OnPointerDown(PointerEvent&) override { pointerLog += "down "; }
    void OnPointerUp(PointerEvent&) override { pointerLog += "up "; }
    void OnPointerEnter(PointerEvent&) override { pointerLog += "enter "; }
    void OnPointerExit(PointerEvent&) override { pointerLog += "exit "; }
    void OnPointerClick(PointerEvent&) override { pointerLog += "click "; }
};

struct Draggable : Component, IDragHandler
{
    std::string name;
    // Unset, any drag is wanted; set, only one that has moved along this axis.
    std::optional<Axis> only;
    SceneObject* heir = nullptr;

    bool WantsDrag(glm::vec2 travel) const override { return !only || travel[*only] != 0; }
    void OnBeginDrag(PointerEvent& event) override
    {
        pointerLog += name + "begin ";
        // The heir gets the drags that follow and the end, but no begin of its own.
        if (heir)
            event.dragTarget = heir;
    }
    void OnDrag(PointerEvent&) override { pointerLog += name + "drag "; }
    void OnEndDrag(PointerEvent&) override { pointerLog += name + "end "; }
};

struct Pointers : CanvasScene
{
    RectTransform& list = Box(root, {100, 100});
    RectTransform& button = Box(list.Object(), {40, 40});
    Image& face = Paint(Box(button.Object(), {40, 40}));

    static std::string Take() { return std::exchange(pointerLog, {}); }
    static Graphic* HitAt(glm::vec2 point) { return EventSystem::HitTest(PixelOf(point)); }

    std::string Stroke(std::vector<glm::vec2> points)
    {
        Take();
        Press(points.front());
        // Starts with the pressed point again, a move without travel, which must not count as a
        // drag.
        for (const glm::vec2 point : points)
            MoveTo(point);
        Release(points.back());
        return Take();
    }
};

} // namespace

TEST_F(Pointers, EventsComeInTheirOrder)
{
    button.Object().Add<Pressable>();
    EXPECT_EQ(Stroke({{0, 0}}), "enter down up click exit ");
    // The button ends at x 20, so the finger leaves it while down, and the release makes no click.
    EXPECT_EQ(Stroke({{0, 0}, {40, 0}}), "enter down exit up ");

    list.Object().Add<Draggable>();
    // Four units of travel still pass for a tap; the six of the next stroke make a drag.
    EXPECT_EQ(Stroke({{0, 0}, {4, 0}}), "enter down up click exit ");
    // The list takes the drag, so the pressed button is let go at once with an up and gets no
    // click.
    EXPECT_EQ(Stroke({{0, 0}, {6, 0}, {8, 0}}), "enter down begin up drag drag end exit ");

    button.Object().Add<Draggable>().name = "own-";
    // A button that is itself dragged stays pressed and is still clicked on release.
    EXPECT_EQ(Stroke({{0, 0}, {6, 0}}), "enter down own-begin own-drag up click own-end exit ");
}

TEST_F(Pointers, ADragGoesToWhoWantsItAndCanBeHandedOn)
{
    auto& inner = button.Object().Add<Draggable>();
    inner.only = VERTICAL;
    // The handler does not want a sideways drag, but gets it as long as no other one does.
    EXPECT_EQ(Stroke({{0, 0}, {9, 0}}), "begin drag end ");

    auto& outer = list.Object().Add<Draggable>();
    outer.name = "outer-";
    // A parent that wants the drag goes before a child that does not.
    EXPECT_EQ(Stroke({{0, 0}, {9, 0}}), "outer-begin outer-drag outer-end ");

    inner.heir = &list.Object();
    EXPECT_EQ(Stroke({{0, 0}, {0, 9}}), "begin outer-drag outer-end ");
}

TEST_F(Pointers, WhatIsHit)
{
    Image& cover = Paint(Box(root, {20, 20}), Color::Clear());
    // Being seen is no condition for being hit: neither a clear colour nor, below, a group's alpha
    // of 0 lets the finger through.
    EXPECT_EQ(HitAt({0, 0}), &cover);
    EXPECT_EQ(HitAt({15, 15}), &face);

    CanvasGroup::Of(cover.Object()).SetAlpha(0);
    EXPECT_EQ(HitAt({0, 0}), &cover);
    CanvasGroup::Of(cover.Object()).blocksHits = false;
    EXPECT_EQ(HitAt({0, 0}), &face);
    CanvasGroup::Of(cover.Object()).blocksHits = true;

    button.Object().SetEulerAngles({0, 0, 45});
    // Turned by 45 degrees, the button holds points whose |x| + |y| is below 28. (18, 18) has 36
    // and is out, while (26, 0) is in, until the mask ends the list at 22.
    EXPECT_EQ(HitAt({18, 18}), nullptr);
    EXPECT_EQ(HitAt({26, 0}), &face);
    list.SetSizeDelta({44, 44});
    list.Object().Add<RectMask>();
    EXPECT_EQ(HitAt({26, 0}), nullptr);

    // A canvas of its own lifts the button over the cover and out of the mask.
    auto& lift = button.Object().Add<Canvas>();
    lift.SetOverrideSorting(true);
    lift.SetSortingOrder(4);
    // A canvas without a Raycaster catches nothing. The point is 15 and not 0, where the cover
    // would answer.
    EXPECT_EQ(HitAt({15, 0}), nullptr);
    button.Object().Add<Raycaster>();
    EXPECT_EQ(HitAt({0, 0}), &face);
    EXPECT_EQ(HitAt({26, 0}), &face);
    canvas.SetEnabled(false); // the button's canvas must not become the root, which would resize the button
    Step();
    EXPECT_THAT(button.Size(), IsAt(40, 40));
    EXPECT_EQ(HitAt({0, 0}), nullptr);
    canvas.SetEnabled(true);
    lift.SetEnabled(false);
    // A disabled canvas takes its content out of reach; the button returns to the root canvas,
    // under the cover, once the component is destroyed.
    EXPECT_EQ(HitAt({15, 0}), nullptr);
    lift.Destroy();
    EXPECT_EQ(HitAt({0, 0}), &cover);
}

TEST_F(Pointers, ASecondFingerCountsOnlyWithMultiTouch)
{
    int clicks = 0;
    button.Object().Add<Button>().onClick.Add({&button, [&] { clicks++; }});
    for (const bool multiTouch : {false, true}) {
        EventSystem::Instance().multiTouch = multiTouch;
        // The first finger rests beside the list, on nothing, and stays down while the second taps
        // the button.
        Press({90, 90});
        Touch(InputEvent::POINTER_DOWN, {0, 0}, 1);
        Touch(InputEvent::POINTER_UP, {0, 0}, 1);
        Release({90, 90});
        // The rounds run with false and then true, so the count is 0 and then 1.
        EXPECT_EQ(clicks, multiTouch);
    }
}

TEST_F(Pointers, AButtonObeysItsGroupsAndMayDestroyItself)
{
    int clicks = 0;
    button.Object().Add<Button>().onClick.Add({&root, [&] {
                                                   clicks++;
                                                   // Destroys the button while its own click is being
                                                   // delivered. The last tap then finds nothing to
                                                   // click.
                                                   list.Object().Destroy();
                                               }});
    CanvasGroup::Of(list.Object()).interactable = false;
    Tap({0, 0});
    EXPECT_EQ(clicks, 0);
    CanvasGroup::Of(list.Object()).interactable = true;
    Tap({0, 0});
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Pointers, ADoubleTapReachesNeitherWhatLayBehindNorWhatHasOpened)
{
    int clicks = 0;
    button.Object().Add<Button>().onClick.Add({&button, [&] { clicks++; }});
    const auto closeAPopup = [&] {
        RectTransform& popup = Box(root, {80, 80});
        Paint(popup);
        popup.Object().Add<Button>().onClick.Add({&popup, [&popup] { popup.Object().Destroy(); }});
        Tap({0, 0});
    };
    closeAPopup();
    // Right after the popup has gone and close to the tap that closed it, so it does not count for
    // the button behind.
    Tap({2, 1});
    EXPECT_EQ(clicks, 0);
    Tap({18, 18});
    EXPECT_EQ(clicks, 1) << "aimed at something else";
    closeAPopup();
    for (int i = 0; i < 2; ++i) {
        // Taps about 0.4 and 0.9 s after the popup closed are still swallowed; the one at about
        // 1.3 s counts.
        Step(20);
        Tap({0, 0});
    }
    EXPECT_EQ(clicks, 1) << "two more impatient taps";
    Step(20);
    Tap({0, 0});
    EXPECT_EQ(clicks, 2) << "after a while";
    Tap({0, 0});
    EXPECT_EQ(clicks, 3) << "a double tap on what stays";

    RectTransform& opened = Box(root, {80, 80});
    Paint(opened);
    // Sets the count to 0, so a 3 that stays shows that the tap did not get through.
    opened.Object().Add<Button>().onClick.Add({&opened, [&] { clicks = 0; }});
    Tap({0, 0});
    EXPECT_EQ(clicks, 3) << "a popup that the first tap has opened";
    Step(30);
    Tap({0, 0});
    EXPECT_EQ(clicks, 0) << "the popup after a while";
    opened.Object().Destroy();
    Step(30);

    list.Object().Add<Draggable>();
    closeAPopup();
    // Clicks are held back after a popup closes, but a drag may begin at once.
    EXPECT_EQ(Stroke({{0, 0}, {9, 0}}), "begin drag end ");
}

TEST_F(Pointers, TogglesAndSlidersReportChangesOfFingerAndCode)
{
    std::vector<float> values;
    auto& toggle = button.Object().Add<Toggle>();
    toggle.onValueChanged.Add({&root, [&](bool on) { values.push_back(on); }});
    Tap({0, 0});
    toggle.SetOn(true);
    toggle.SetOn(false);
    // Setting the state it already has reports nothing, so three actions give two entries.
    EXPECT_THAT(values, testing::ElementsAre(1, 0));

    toggle.Destroy();
    values.clear();
    auto& slider = button.Object().Add<Slider>();
    slider.SetRange(0, 8);
    slider.onValueChanged.Add({&root, [&](float value) { values.push_back(std::round(value)); }});
    Stroke({{-10, 0}, {10, 0}, {90, 0}, {95, 0}});
    slider.SetValue(-3);
    // The slider spreads 0 to 8 over 40 units: -10 gives (20 - 10) / 5 = 2, 10 gives 6, and beyond
    // 20 it is held at 8. The move to 95 changes nothing and is not reported; -3 is held at 0.
    EXPECT_THAT(values, testing::ElementsAre(2, 6, 8, 0));
}
